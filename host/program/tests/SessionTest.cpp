/*
 * Runs a whole test program against a feed and a login directory that the tests steer, and checks
 * where it connects, what it logs and what the customer reads. Line and Session are two names for
 * the same fixture, so each test starts with a program, a feed and an empty record of connects of
 * its own. Tests push events in through the feed's receiver or the directory's, then wait for the
 * state or the notices, as the effect may come later. Faults are set up after the first login
 * where that login has to succeed, and before a restart where the program has to meet them as it
 * starts.
 */
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/Plugins.h"
#include "RvProxy/RvProxy.h"
#include "base/LoginInfo.h"
#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/HttpServer.h"
#include "frame/MainFrame.h"
#include "kyUtil/SharedFile.h"
#include "program/StoreNotice.h"
#include "program/tests/Served.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Login.h"
#include "resources/texts/Notices.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Services.h"
#include "resources/texts/Settings.h"
#include "services/LoginCache.h"
#include "testing/Boxes.h"

#include <filesystem>

namespace
{
// In milliseconds. Added to the present tick count it lets CheckHealth believe that a minute has
// passed, so that no test has to wait for one.
constexpr std::int64_t kMinute = 60'000;

using Line = Served;

TEST_F(Line, MovesToTheNextServerGroupWhenItsOwnStaysDead)
{
    program.LogIn();
    CMgrRv& data = GetServices()->GetMgrRv();
    // Set only after the login, whose own connect to north:1 has to get through. From here on such
    // a connect is still recorded but goes no further.
    feed->dead = "north";
    feed->Break();
    ASSERT_TRUE(Reaches(ConnectState::DataConnecting));
    // The break alone asks for no new connect: the single north:1 in the record is from the login,
    // and it is this check that adds south:2.
    data.CheckHealth(GetTickCount() + kMinute);
    feed->Restore();
    ASSERT_TRUE(Reaches(ConnectState::DataConnected));
    EXPECT_EQ(feed->tried, "north:1 south:2 ");
    // Once the line stands, a further minute must not move it to yet another server, so the record
    // stays as it was.
    data.CheckHealth(GetTickCount() + kMinute);
    EXPECT_EQ(feed->tried, "north:1 south:2 ");
}

TEST_F(Line, GoesOverHttpAlsoAfterARestartWhenTheCustomerChoseThat)
{
    // The choice goes through the saved settings and is loaded back before the login, as the login
    // takes the way of the data from GetLoginInfo().
    CProxySetting{.isDataAutomatic = false}.Save(GetUserSettings("Settings"));
    GetLoginInfo().Load(GetUserSettings("Settings"));
    program.LogIn();
    EXPECT_EQ(GetServices()->GetMgrRv().GetDataMode(), RvDataMode::HttpPull);
    EXPECT_EQ(GetLoginInfo().GetDataMode(), DataMode::Http);
    // Takes the choice out of the login info again, so that it does not outlast this test there.
    GetLoginInfo().proxy = {};
}

TEST_F(Line, TriesEveryGroupInEveryWayAndNeverGivesUp)
{
    program.LogIn();
    feed->dead = "";
    feed->Break();
    ASSERT_TRUE(Reaches(ConnectState::DataConnecting));
    // Each round is a minute later for the program and is good for one attempt. With the login's
    // own north:1 the four rounds give five entries, the last of which is north:1 again: after the
    // last way the list starts over.
    for (int round = 0; round < 4; ++round)
        GetServices()->GetMgrRv().CheckHealth(GetTickCount() + kMinute);
    EXPECT_TRUE(feed->tried.starts_with("north:1 south:2 southweb northweb north:1 ")) << feed->tried;
}

TEST_F(Line, LooksBrokenAsLongAsItsServerIsSilent)
{
    program.LogIn();
    CMgrRv& data = GetServices()->GetMgrRv();
    // Gives the server a time to start from. Only the later time below, 90001 after 90000, counts
    // as a sign of life.
    feed->GetReceiver().OnClock(20261224, 90000);
    feed->GetReceiver().OnState(FeedState::NoResponse);
    ASSERT_TRUE(Reaches(ConnectState::DataConnecting));
    // A health check with no time gone by must neither take the silent line for a sound one nor
    // change its state.
    data.CheckHealth(GetTickCount());
    EXPECT_EQ(GetState(), ConnectState::DataConnecting);
    feed->GetReceiver().OnClock(20261224, 90001);
    EXPECT_TRUE(Reaches(ConnectState::DataConnected));
}

TEST_F(Line, ShowsInEveryMainWindowThatItIsBrokenUntilItStandsAgain)
{
    const CFrameMgr& frames = program.GetFrames();
    // A second window beside the one that the program has from its start, made before the login so
    // that both go through the same changes.
    ASSERT_TRUE(program.GetFrames().CreateMainFrame());
    program.LogIn();
    // Taken from the first window but compared with both later on, so the two must bear the same
    // title while connected.
    const CString connected = frames.GetMainFrame(0)->GetWindowText();
    feed->Break();
    ASSERT_TRUE(Reaches(ConnectState::DataConnecting));
    for (int frame = 0; frame < 2; ++frame)
        EXPECT_NE(frames.GetMainFrame(frame)->GetWindowText(), connected);
    // The child window is there all the time and is only shown or hidden, which is why it can be
    // asked for its visibility in either state.
    const auto saysSo = [&frames](int frame) {
        return frames.GetMainFrame(frame)->GetDlgItem(CLineDownWnd::kID)->IsWindowVisible();
    };
    ASSERT_TRUE(Await([&] { return saysSo(0) && saysSo(1); }));
    input::SavePicture(*frames.GetMainFrame(0), "data-lost");
    feed->Restore();
    ASSERT_TRUE(Reaches(ConnectState::DataConnected));
    for (int frame = 0; frame < 2; ++frame)
        EXPECT_EQ(frames.GetMainFrame(frame)->GetWindowText(), connected);
    EXPECT_FALSE(saysSo(0) || saysSo(1));

    // His pages stay after a logout, with the last prices.
    LogOut();
    ASSERT_TRUE(Await([&] { return saysSo(0) && saysSo(1); }));
    input::SavePicture(*frames.GetMainFrame(0), "logged-out");
    program.LogIn();
    EXPECT_FALSE(saysSo(0) || saysSo(1));
}

TEST_F(Line, ShowsAWarningUntilItOrTheLineIsOver)
{
    program.LogIn();
    const auto shows = [](std::size_t count) { return Await([count] { return CPopup::GetShown().size() == count; }); };
    feed->GetReceiver().OnWarning(1, 5, true);
    EXPECT_TRUE(shows(1));
    // Warning 2 comes and goes again before anything is counted, so the two notices that are left
    // belong to warnings 1 and 4.
    feed->GetReceiver().OnWarning(2, 5, true);
    feed->GetReceiver().OnWarning(2, 0, false);
    feed->GetReceiver().OnWarning(4, 900, true);
    EXPECT_TRUE(shows(2)) << "the quotes are still late";
    feed->GetReceiver().OnWarning(4, 0, false);
    feed->GetReceiver().OnWarning(1, 0, false);
    EXPECT_TRUE(shows(0));
    feed->GetReceiver().OnWarning(2, 5, true);
    EXPECT_TRUE(shows(1));
    // A logout takes the open notice away, though nobody has reported that warning as over.
    LogOut();
    EXPECT_TRUE(shows(0));
    // The log tells the same story: the gap was warned of twice but ended once, because the logout
    // closes the notice without writing that the gap is over.
    const std::vector<CCommLogEntry> log = CCommLog(Connection::Quotes).Load();
    for (const auto& [text, count] : {std::pair(text::GapWarning, 2), {text::GapIsOver, 1}, {text::DelayIsOver, 1}})
        EXPECT_EQ(std::ranges::count(log, CString(text), &CCommLogEntry::text), count) << CString(text);
}

TEST_F(Line, IsTunedByTheLoginBeforeTheInstallation)
{
    // Both places name EchoPeriod, 7 here and 9 in the login's values below, and the feed must be
    // given the 9.
    ReplaceFile("ky.ini", "[RT]\nEcho=0\nEchoPeriod=7\n");
    LoginData& login = program.GetLoginData();
    login.userValues = {{"EchoPeriod", "9"}, {"Echo", ""}};
    // The place in the list is the key, counted from 1, and a negative period is left out without
    // moving the others: 3,-1,5 becomes 1 to 3 and 3 to 5.
    login.values[{LoginValue::PullPeriods, ""}] = "3,-1,5";
    login.values[{LoginValue::RealTimeExchange, "7"}] = "27";
    program.LogIn();
    EXPECT_FALSE(feed->options.echoes);
    EXPECT_EQ(feed->options.echoPeriod, 9);
    EXPECT_EQ(feed->options.pullPeriods, (std::map<int, int>{{1, 3}, {3, 5}}));
    EXPECT_EQ(feed->options.exchangeLevels, (std::map<int, int>{{7, 27}}));
}

TEST_F(Line, BringsQuotesOnlyOfTheCustomersExchanges)
{
    FeedSymbol future = MakeStock("TX.TF", "台指");
    future.exchange = kExchTF;
    feed->symbols.push_back(future);
    program.GetLoginData().values[{LoginValue::Exchanges, ""}] = "1";
    program.LogIn(kStock);
    // The symbol has to be known first. Otherwise its absence from the subscriptions could merely
    // mean that the program had not heard of it yet.
    ASSERT_TRUE(Await([] { return !RvGetSymbolInfos("TX.TF").empty(); }));
    const int list = RvAddQuote("TX.TF,2330.TW");
    // Waits until something is subscribed, as a count of zero in an empty list would prove
    // nothing.
    ASSERT_TRUE(Await([this] { return !feed->GetSubscribed().empty(); }));
    const std::vector<CString> subscribed = feed->GetSubscribed();
    EXPECT_EQ(std::ranges::count(subscribed, "TX.TF"), 0);
    RvRemoveQuote(list);
}

using Session = Served;

// One round of the test below: what happens to a session, what the directory answers if the
// program logs in again because of it, and the notice and the state that must come of it.
struct Event {
    LoginEvent event;
    LoginStatus next; // of the login that may follow
    const char* exchanges;
    TextId told;
    ConnectState state;
};

TEST_F(Session, WhateverBefallsItIsToldInWords)
{
    using enum LoginStatus;
    // RightsChanged is there twice, since its outcome hangs on the new login: accepted, the
    // session goes on with renewed rights, and expired, it ends.
    const Event cases[] = {
        {LoginEvent::LoggedInElsewhere, Accepted, "1", text::LoggedInTwice, ConnectState::LoggedOut},
        {LoginEvent::Offline, Accepted, "1", text::Maintenance, ConnectState::LoggedOut},
        {LoginEvent::RightsChanged, Accepted, "1", text::RightsRenewed, ConnectState::DataConnected},
        {LoginEvent::RightsChanged, Expired, "1", text::RightsExpired, ConnectState::LoggedOut},
        {LoginEvent::KeyRefused, Accepted, " ", text::NoRights, ConnectState::LoggedOut},
    };
    COpenDirectory& directory = program.GetDirectory();
    for (const Event& each : cases) {
        // Puts back what the round before has changed, so that every round starts with a login
        // that succeeds.
        directory.status = Accepted;
        directory.data.values[{LoginValue::Exchanges, ""}] = "1,7";
        program.LogIn();
        // Changed between the login and the event, so that the running session knows nothing of it
        // until the event makes the program ask again.
        directory.status = each.next;
        directory.data.values[{LoginValue::Exchanges, ""}] = each.exchanges;
        directory.receiver->OnEvent(each.event);
        // Also closes the notices, so the next round reads only its own.
        EXPECT_EQ(AwaitNotices(), CString(each.told));
        EXPECT_TRUE(Reaches(each.state)) << CString(each.told);
        LogOut();
    }
}

TEST_F(Session, WithAnotherDataSetNeedsARestartHoweverOftenItIsTried)
{
    program.LogIn();
    LogOut();
    program.GetLoginData().userValues["DataSet"] = "OTHER";
    CMgrKys& login = GetServices()->GetMgrKys();
    // Tried twice because the first refusal must not leave the other data set behind as the
    // current one, which would let the second attempt through.
    for (int attempt = 0; attempt < 2; ++attempt) {
        login.HandleConn("guest", "any", login);
        // The box is answered after HandleConn has returned, so that call must not wait for the
        // answer itself.
        EXPECT_EQ(input::AwaitBox(DialogResult::Ok), CString(text::RestartForRights));
        EXPECT_EQ(GetState(), ConnectState::LoggedOut);
    }
    program.Restart();
    program.LogIn();
}

TEST_F(Session, LeavesItsRightsForTheNextStartButNoKey)
{
    LoginData& login = program.GetLoginData();
    login.values[{LoginValue::RealTimeKey, ""}] = "secret";
    login.rights[RightsKind::Exchanges] = {{.id = "1", .valid = true, .exchangeTitle = "S&P #1", .realExchange = "9"},
                                           {.id = "7", .endDate = "20200101"}};
    program.LogIn();
    EXPECT_EQ(Find(SerializeLoginData(), "secret"), -1);
    // No login follows, so the rights read below can only be those that were kept from the session
    // before.
    program.Restart();
    const std::vector<RightsRecord> rights = KYSGetLoginInfoAuth(RightsKind::Exchanges);
    ASSERT_EQ(rights.size(), 2u);
    EXPECT_TRUE(rights[0].valid && !rights[1].valid);
    // Two fields in one comparison: the 9 of the first record, followed by the end date of the
    // second.
    EXPECT_EQ(rights[0].realExchange + rights[1].endDate, "920200101");
}

TEST_F(Session, ThatNeverWasHasTheInstallationsExchanges)
{
    // Blanks around an ID are cut off and an empty ID is skipped, so the first file gives 2,5. A
    // file that names no exchange, or that breaks off, gives all from 1 to 9.
    const std::pair<const char*, const char*> cases[] = {
        {"<Result><Exchange><Type ID=' 2 '/><Type ID=''/><Type ID='5'/></Exchange></Result>", "2,5"},
        {"<Result/>", "1,2,3,4,5,6,7,8,9"},
        {"<Resu", "1,2,3,4,5,6,7,8,9"},
    };
    for (const auto& [file, exchanges] : cases) {
        ReplaceFile("DefExch.xml", file);
        EXPECT_EQ(LoadDefaultExchanges(), exchanges);
    }
}

TEST_F(Session, RenewsOnlyFilesOfTheProgramAndOnlyByWholeOnes)
{
    const CHttpServer server([](const WebRequest& request) {
        // The body is well-formed on purpose: the file must be refused for its status alone, while
        // /cut comes with a good status and is refused for its contents.
        if (request.target == "/gone") return WebReply{.status = 404, .body = "<Gone/>"};
        return WebReply{.body = request.target == "/cut" ? "<Ne" : "<New/>"};
    });
    const auto entry = [&](const char* name, const char* target) {
        return UpdateEntry{.name = name, .version = "20300101000000", .address = server.GetAddress() + target};
    };
    for (const char* name : {"a.xml", "b.xml", "c.xml"})
        ReplaceFile(name, "<Old/>");
    program.GetDirectory().updates[LoginEvent::NewConfiguration] = {
        {"OTHER", {entry("\\a.xml", "new"), entry("b.xml", "gone"), entry("c.xml", "cut"), entry("../d.xml", "new")}}};
    program.LogIn();
    // The entry for ../d.xml is the last of the four, so its notice means that the others have
    // been dealt with and the files can be looked at.
    ASSERT_TRUE(Await([this] { return TakeNotices().starts_with("../d.xml"); })); // each takes the place of the last
    CString found;
    for (const char* name : {"a.xml", "Backup\\a.xml", "b.xml", "c.xml", "../d.xml"})
        if (CString contents; ReadFile(name, contents)) found += contents;
    // In the order of the names: a.xml is new and its old text is in Backup, b.xml and c.xml are
    // still old, and ../d.xml adds nothing because it was never written.
    EXPECT_EQ(found, "<New/><Old/><Old/><Old/>");
}

TEST_F(Session, TellsTheQuotePlugInWhatEachCustomerMayHave)
{
    const auto getTold = [] { return CString(FindEntry<const char*()>(LoadPlugin("RvQuoteObj"), "GetTold")()); };
    // The plug-in's record goes on growing over the tests of one process, so only what comes after
    // this text belongs to this one.
    const CString before = getTold(); // a plug-in stays loaded
    ReplaceFile("ky.ini", "[RT]\nQuoteAPI=1\n");
    program.Restart();
    program.GetLoginData().userValues = {{"RTAPI", "y"}, {"RTQuota", "50"}};
    program.LogIn();
    LogOut();
    program.GetLoginData().userValues = {};
    program.LogIn();
    // Removed before the last restart, so that the program stops the plug-in, the fini, and does
    // not start it again with a second init.
    DeleteFile("ky.ini");
    program.Restart();
    // The first login's y and 50 show as on 50. The second customer has neither value and gets off
    // and -1, not what the first one had.
    EXPECT_EQ(getTold(), before + "init serve on 50 off off -1 fini ");
}

TEST_F(Session, SaysOnceWhatIsWrongWithTheCustomersFiles)
{
    const CString folder = GetUserDataFolder();
    ReplaceFile(folder + "\\SymbolList.xml", "<SymbolList><List ID='{A}' Na");
    program.Restart();
    ReplaceFile(folder + "\\TitleList.xml", "<TitleList Version='99'/>");
    for (const char* const name : {"SysParam.xml", "PageNo.xml", "KySysFileSQLiteCN.db"})
        ReplaceFile(folder + "\\" + name, "half a fi");
    GetSysParam().LoadFromFolder(folder); // as at a start
    program.LogIn();
    input::SavePicture(*CPopup::GetShown().at(0), "damaged-lists");
    const std::pair<TextId, TextId> wanted[] = {{text::UserFileDamaged, text::SymbolListsFile},
                                                {text::UserFileNewer, text::TitleListsFile},
                                                {text::UserFileDamaged, text::SystemParameters},
                                                {text::UserFileDamaged, text::PageSettings},
                                                {text::UserFileDamaged, text::PageNumber}};
    std::vector<CString> texts, files; // in one notice, the newest first; its title names them all
    for (const auto& [pattern, file] : wanted) {
        // Put in at the front, as the newest text comes first in the notice, while the names for
        // the title stay in the order in which the files were found.
        texts.insert(texts.begin(), Format(pattern, CString(file), FindPath(folder)));
        files.push_back(file);
    }
    EXPECT_EQ(std::ranges::count(CPopup::GetShown().at(0)->GetItems(), Join(files, "、"), &PopupItem::text), 1);
    EXPECT_EQ(TakeNotices(), Join(texts, "\n\n"));
    // Both lists are read again, and the same damage must not be told a second time.
    KYSCall(ProgramEvent::TitlesChanged);
    KYSCall(ProgramEvent::SymbolListsChanged);
    EXPECT_EQ(TakeNotices(), "");

    CSharedFile orders({});
    FileTrouble trouble = FileTrouble::None;
    ASSERT_TRUE(ReplaceFile(folder + "\\Orders.xml", "<Orders/>"));
    const CXmlNode known = orders.Load(folder + "\\Orders.xml", trouble);
    // Spoils the file between the load and the save. Save must still succeed with what was loaded,
    // and the customer is told of the rescue once, though StoreWaiting runs twice.
    ASSERT_TRUE(ReplaceFile(folder + "\\Orders.xml", "half a fi"));
    EXPECT_TRUE(orders.Save(known));
    StoreWaiting(); // as each minute
    StoreWaiting();
    EXPECT_EQ(TakeNotices(), Format(text::UserFileRescued, "Orders.xml", FindPath(folder)));
}

// As with a stick that he has pulled out.
TEST_F(Session, SaysThatTheDiskOfHisFolderIsAwayWhenHeLogsInWithoutIt)
{
    program.LogIn();
    LogOut();
    // Clears the notices of the first login, so that the next text read is about the folder alone.
    TakeNotices();
    const CString folder = GetWritableFolder(), away = folder + "-away";
    std::filesystem::rename(folder, away);
    program.LogIn();
    EXPECT_EQ(TakeNotices(), Format(text::UserFolderAway, folder));
    // The login may have made the folder anew, and a rename onto a folder that is not empty fails.
    std::filesystem::remove_all(folder);
    std::filesystem::rename(away, folder);
    LogOut();
    program.LogIn();
    EXPECT_EQ(TakeNotices(), "");
}
} // namespace
