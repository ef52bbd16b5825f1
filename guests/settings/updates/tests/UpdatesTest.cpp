/*
 * Tests the way of an update from the check for a new version to the question before it is
 * installed, and that a program runs when the maker has signed it. Two tests call the path and
 * signature functions directly. The others share a fixture that has version 1.9 installed, offers
 * it 1.10 and serves the signed script from its own web server. An event can hold back the
 * server's answer, so that a test sees a download under way.
 */
#include "core/Certificate.h"
#include "core/HttpServer.h"
#include "kyUtil/SignedProgram.h"
#include "program/AppListKey.h"
#include "program/InstallImage.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Notices.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/Program.h"
#include "settings/updates/UpdatePart.h"
#include "testing/Boxes.h"
#include "testing/FrameFixture.h"
#include "trade/touch/TaskMgr.h"
#include "ui/Popup.h"

namespace
{
constexpr const char* kScript = "#!/bin/sh\necho ran > \"${0%/*}/ran.txt\"\nexit 0\n";

// Who signs in these tests.
struct Maker {
    Maker() { MakeCertificate({.person = "maker", .issuer = "maker", .password = "p"}, certificate, key); }
    CString Sign(const CString& program) const { return SignProgram(program, key, "p"); }
    CString certificate;
    CString key;
};
const Maker& GetMaker()
{
    static const Maker maker;
    return maker;
}
const CString& GetCertificate() { return GetMaker().certificate; }

TEST(Updates, FilesOfAServerStayInTheirFolder)
{
    const auto getPath = [](const CString& version, const CString& address) {
        return CInstalledApp{.key = "APP", .offer = {.version = version, .address = address}}.GetSetupPath();
    };
    // The name ends at the question mark, so the slash behind it does not count. An address
    // without a name gets KySetup.run.
    EXPECT_EQ(getPath("1.10", "https://h/a/Setup.run?x=/b"), "Download\\APP_1.10_Setup.run");
    EXPECT_EQ(getPath("1.10", "https://h/a/"), "Download\\APP_1.10_KySetup.run");
    for (const auto& [version, address] : std::initializer_list<std::pair<const char*, const char*>>{
             {"1/../../..", "https://h/a.run"}, {"", "https://h/a.run"}, {"1.0", "https://h/.."}, {"1.0", "h\\a b"}})
        EXPECT_EQ(getPath(version, address), "") << version << " " << address;
}

TEST(Updates, NothingRunsThatTheMakerHasNotSigned)
{
    const CTestFolder folder;
    TrustMaker(GetCertificate);
    const CString good = GetMaker().Sign(kScript);
    // Has the same names and password but a key of its own, so the names alone must not be enough.
    const Maker other;
    const auto runs = [](const CString& program) {
        // The trace of an earlier run must go first, or it would count for this one.
        DeleteFile("Download\\ran.txt");
        ReplaceFile("Download\\a.run", program);
        return RunMakersProgram("Download\\a.run") && Await([] { return FileExists("Download\\ran.txt"); });
    };
    EXPECT_TRUE(runs(good));
    // In turn: unsigned, signed with another key, changed within, lengthened at the end,
    // lengthened at the front, and empty.
    for (const CString& bad : {CString(kScript),
                               other.Sign(kScript),
                               Replace(good, "ran.txt", "bad.txt"),
                               good + "echo\n",
                               CString("#!/bin/sh\n") + good,
                               CString()})
        EXPECT_FALSE(runs(bad)) << bad;
}

struct UpdateRoad : FrameFixture {
    UpdateRoad()
    {
        TrustMaker(GetCertificate);
        // With 1.9 installed, 1.10 is newer by number though not by text, 1.2 is older, and 3 has
        // no address to fetch it from. The entry is written before the restart and the offers
        // before the login, so that the program finds them.
        CSettingsKey entry = GetAppListRoot(SettingsRoot::User).GetKey(CString(kEdition.id));
        entry.Set("Name", CString(kEdition.application));
        entry.Set("Executable", CString("/bin/sh"));
        entry.Set("Version", CString("1.9"));
        program.Restart();
        program.GetDirectory().updates[LoginEvent::NewVersion] = {
            {CString(kEdition.id),
             {{.version = "1.10", .address = server.GetAddress() + "setup.run", .text = "Better."},
              {.version = "1.2", .address = server.GetAddress() + "old.run"},
              {.version = "3", .text = "not to be had"}}}};
        LogIn();
    }
    CUpdatePart& Updates() { return *program.GetFrames().FindPart<CUpdatePart>(); }
    void Check() { GetServices()->GetMgrKys().VersionCheck(); }
    static CString GetState() { return InDialog(dialog::UserVersions::State).GetWindowText(); }

    // The script and the event stand before the server because its handler uses both: they are
    // made before it and destroyed after it.
    CString setup = GetMaker().Sign(kScript);
    CEvent mayAnswer{CEvent::Reset::ByHand, true};
    CHttpServer server{[this](const WebRequest&) {
        mayAnswer.Wait(60'000);
        WebReply reply{.body = setup};
        reply.headers.Set("Last-Modified", "Fri, 25 Dec 2026 09:30:00 GMT");
        return reply;
    }};
};

TEST_F(UpdateRoad, ANewVersionIsOfferedFetchedAndWaitsForHisWord)
{
    constexpr const char* kSetup = "Download\\KYROBRUXAP_1.10_setup.run";
    Check();
    ASSERT_TRUE(Await([] { return !CPopup::GetShown().empty(); }));
    EXPECT_EQ(CPopup::GetShown().front()->GetDlgItem(1)->GetWindowText(), "Better.");
    input::SavePicture(*CPopup::GetShown().front(), "update notice");

    SendMessage(program.GetFrames().GetSafeHwnd(), WM_COMMAND(CommandId{cmd::ContinueUpdate.first}));
    input::SavePicture(*GetActiveWindow(), "update page");
    const auto touched = CTaskMgr::Get().AddUnarmed(UnarmedOrders(1)); // it ends with the program
    // He answers No, so the fetched file stays and no install image is set. The task added above
    // is the one that the question counts.
    const CString question = input::AwaitBox(DialogResult::No);
    EXPECT_EQ(question, Format(text::LeavesTouched, 1) + CString(text::ConfirmInstall));
    EXPECT_TRUE(FileExists(kSetup));
    EXPECT_EQ(GetInstallImage(), "");
    EXPECT_EQ(Updates().GetAppList().GetFurthest(), CInstalledApp::Download::Ready);
}

TEST_F(UpdateRoad, ADownloadGoesOnWhileHeDoesSomethingElse)
{
    Check();
    ASSERT_TRUE(Await([] { return !CPopup::GetShown().empty(); }));
    CPopup::GetShown().front()->DestroyWindow();
    // The answer is held before the download is asked for, so that it is still under way when the
    // window closes.
    mayAnswer.ResetEvent();
    Updates().UpgradeContinue();
    input::Settle();
    input::Close(*GetActiveWindow());
    input::Settle();
    EXPECT_FALSE(Updates().IsInSight());
    EXPECT_TRUE(CPopup::GetShown().empty());
    mayAnswer.SetEvent();
    ASSERT_TRUE(Await([] { return !CPopup::GetShown().empty(); })); // no question that takes his keys
    input::SavePicture(*CPopup::GetShown().front(), "update ready");
    EXPECT_EQ(Updates().GetAppList().GetFurthest(), CInstalledApp::Download::Ready);
}

TEST_F(UpdateRoad, HisDetailsOpenAgain)
{
    for (int time = 0; time < 2; ++time) {
        Run(cmd::UserDetails);
        ASSERT_TRUE(GetActiveWindow()->GetDlgItem(dialog::UserDetails::Pages.value)) << time;
        input::Close(*GetActiveWindow());
        input::Settle();
    }
}

TEST_F(UpdateRoad, WhatCannotBeInstalledIsFetchedAgain)
{
    constexpr const char* kSetup = "Download\\KYROBRUXAP_1.10_setup.run";
    ReplaceFile(kSetup, kScript); // not the maker's
    Check();
    // A file of the expected name counts as ready, unsigned though it is. The refusal comes when
    // he goes on.
    ASSERT_TRUE(Await([this] { return Updates().GetAppList().GetFurthest() == CInstalledApp::Download::Ready; }));
    CString told;
    // The box is answered while UpgradeContinue still runs. Afterwards the file is gone and the
    // state is None, so that it can be fetched anew.
    input::During({[&told] { told = input::AnswerBox(DialogResult::Ok); }}, [this] { Updates().UpgradeContinue(); });
    input::Settle();
    EXPECT_GE(Find(told, "setup.run"), 0) << told;
    EXPECT_FALSE(FileExists(kSetup));
    EXPECT_EQ(Updates().GetAppList().GetFurthest(), CInstalledApp::Download::None);
}
} // namespace
