#include "base/UserFolders.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "edition/Language.h"
#include "kyCommon/ErrorState.h"
#include "services/LoginServerConfig.h"
#include "services/Manager.h"

namespace
{
// Writes down what is asked of it, and whether that happened on the windows' thread.
class TestService : public CServiceMgr
{
public:
    TestService(const char* name, CString& told, InitResult result = InitResult::Ready)
        : CServiceMgr(name), told_(told), result_(result)
    {
    }
    ~TestService() override { DestroyWindow(); }

    InitResult InitPre() override
    {
        Tell("+");
        return result_;
    }
    void TermPre() override { Tell("-"); }
    void TermPos() override { Tell("."); }

private:
    void Tell(const char* step) { told_ += GetName() + step + (windows_ == pthread_self() ? "w " : "m "); }

    CString& told_;
    InitResult result_;
    pthread_t windows_ = pthread_self();
};

struct Start {
    InitResult second;
    bool isTold;
    const char* steps;
};

TEST(Services, EndInReverseHoweverTheyBegan)
{
    const Start cases[] = {
        {InitResult::Ready, false, "a+m b+m c+m c-w b-w a-w c.m b.m a.m "},
        {InitResult::Failed, true, "a+m b+m c-w b-w a-w c.m b.m a.m "},
        {InitResult::NotWanted, false, "a+m b+m c+m c-w b-w a-w c.m b.m a.m "},
    };
    LoadLanguageLibrary(0);
    for (const Start& each : cases) {
        CString told;
        TestService a("a", told);
        TestService b("b", told, each.second);
        TestService c("c", told);
        {
            CServiceList list({&a, &b, &c});
            EXPECT_EQ(list.InitPre(), each.second == InitResult::Ready);
        }
        EXPECT_EQ(told, each.steps);
        EXPECT_EQ(!kyGetErrString().empty(), each.isTold);
        kyResetErrCode();
    }
}

struct Servers {
    const char* file;
    std::vector<CString> hosts;
    bool mayChoose;
};

TEST(LoginServers, AreReadAsFarAsTheirFileIsSound)
{
    const CTestFolder folder;
    const Servers cases[] = {
        {"<Config><Server EnableHostSel='2'><Kys IP='a' Path='p'/><Kys IP='b'/><Kys Path='p'/>"
         "<Any IP='c' Path='p' Backup='1'/></Server></Config>",
         {"a", "c+"},
         true},
        {"<Config><Server/></Config>", {}, false},
        {"<Config><Ser", {"demo"}, false}, // those of the installation
    };
    for (const Servers& each : cases) {
        ReplaceFile("Kys.cfg", each.file);
        CLoginServerConfig config;
        config.Load();
        std::vector<CString> hosts;
        for (const LoginServerRecord& server : config.GetServers())
            hosts.push_back(server.host + (server.isBackup ? "+" : ""));
        EXPECT_EQ(hosts, each.hosts) << each.file;
        EXPECT_EQ(config.MayChoose(), each.mayChoose) << each.file;
    }
}

TEST(LoginServers, ThoseOfAnInstallerReplaceTheFormerOnesForGood)
{
    const CTestFolder folder;
    ReplaceFile("Kys.cfg", "<Config><Server EnableHostSel='1'><Kys IP='a' Path='p'/></Server></Config>");
    GetMachineSettings("Kys").Set("Primary", "b/path");
    for (int starts = 0; starts < 2; ++starts) {
        CLoginServerConfig config;
        config.Load();
        ASSERT_EQ(config.GetServers().size(), 1u);
        EXPECT_EQ(config.GetServers()[0].host, "b");
        EXPECT_TRUE(config.MayChoose());
    }
}
} // namespace
