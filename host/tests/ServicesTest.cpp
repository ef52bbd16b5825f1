#include "kyCommon/ErrorState.h"
#include "program/Language.h"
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
} // namespace
