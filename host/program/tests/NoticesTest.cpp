/*
 * Shows notices through the frame manager's notices object and reads the result from the popups on
 * screen or from the status bar. CPopup::GetShown is the state that the tests share with the
 * program: its order is the stacking order, and a popup's place changes when one before it closes.
 * A warning about the quotes appears either as a banner or as a small square in the status bar,
 * depending on hasSmallWarning at the moment it is raised. For this reason the tests set that flag
 * just before Show and clear it right after.
 */
#include "resources/commands/Notices.h"
#include "RvProxy/testing/TestFeed.h"
#include "bars/MainStatusBar.h"
#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/HttpServer.h"
#include "core/testing/TestBrowser.h"
#include "frame/MainFrame.h"
#include "program/FrameMgr.h"
#include "program/MsgBoardDlg.h"
#include "program/StoreNotice.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Frame.h"
#include "resources/texts/Notices.h"
#include "resources/texts/Settings.h"
#include "resources/texts/TradeLogin.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "ui/Popup.h"
#include "ui/Screen.h"

#include <filesystem>
#include <future>

namespace
{
using Kind = DataWarning::Kind;

class Notices : public testing::Test
{
protected:
    // Uses at(), so a place that does not exist throws instead of reading past the end of the
    // list.
    static CPopup& GetShown(int place) { return *CPopup::GetShown().at(place); }
    // Polls, because popups need not have left the list by the time the click returns.
    static bool AwaitCount(std::size_t count)
    {
        return Await([count] { return CPopup::GetShown().size() == count; });
    }

    CTestProgram program{std::make_shared<TestFeed>()};
    // Refers into program, so it has to be declared after it: members are initialised in the order
    // of their declaration.
    CNotices& notices = program.GetFrames().GetNotices();
};

TEST_F(Notices, OfAPartnerOpenWithTheTokenThatTheLoginEarns)
{
    CTestBrowser browser;
    // Answers with a token only when the path ends in the application's id; any other request gets
    // an empty list.
    const CHttpServer server([](const WebRequest& request) {
        return WebReply{.body = request.target == "/token/KYROBRUXAP" ? R"({"data": "T1"})" : "[]"};
    });
    // Format fills in the server's address and puts a literal "%s" back in the two other places.
    // The program thus receives a setting with its own placeholders, the first for the
    // application's id and the second for the token, which gives ?t=T1 at the end.
    program.GetLoginData().userValues["NewsEmbedAPI"] = Format(
        R"({"NewsEmbed": "%s", "TokenAPI": "[Kyro.NEWSEMBED]token/%s", "TranferWeb": "https://news.example/?t=%s"})",
        server.GetAddress(),
        "%s",
        "%s");
    program.LogIn();
    ASSERT_TRUE(program.GetFrame().ExecuteCommand(cmd::OpenNewsPage));
    // AwaitAddress blocks, so it runs on a thread of its own. This thread must stay free for the
    // program, which has to fetch the token and open the page in the meantime.
    std::future<CString> address = std::async(std::launch::async, [&] { return browser.AwaitAddress(); });
    while (address.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready)
        input::Settle();
    EXPECT_EQ(address.get(), "https://news.example/?t=T1");
}

TEST_F(Notices, StackAndAreClosedAllAtOnce)
{
    notices.Show(PushedMessage{"ROZORA", "盘後交易暂停", "今日盘後定价交易暂停。", "https://example.com/more"});
    notices.Show(DataWarning{Kind::Machine, 1200});
    notices.Show(DataWarning{Kind::Machine, 1500}); // takes the place of the other
    ASSERT_EQ(CPopup::GetShown().size(), 2u);
    // The first popup rests on the lower edge of the work area and the second stands directly on
    // it. Their places are awaited, as they need not be final when Show returns.
    ASSERT_TRUE(Await([] {
        return GetShown(0).GetWindowRect().bottom == GetMonitors().front().workArea.bottom &&
               GetShown(1).GetWindowRect().bottom == GetShown(0).GetWindowRect().top;
    }));
    EXPECT_NE(Find(GetShown(1).GetDlgItem(1)->GetWindowText(), "1500"), -1);
    input::SavePicture(GetShown(0), "notice-message");
    input::SavePicture(GetShown(1), "notice-warning");

    // Put up directly and not through the notices object, so the command that closes all warnings
    // has to leave it alone.
    const CPopup& ofOrder = CPopup::Show(std::make_unique<CPopup>(CSize{50, 50}), program.GetFrame(), {});
    const auto& items = GetShown(1).GetItems();
    // The parts of a popup are found by the id of their command, and the click goes to the middle
    // of that part's rectangle.
    input::Click(GetShown(1),
                 std::ranges::find(items, cmd::CloseAllWarnings.value, &PopupItem::id)->rect.CenterPoint());
    EXPECT_TRUE(AwaitCount(1));
    EXPECT_EQ(&GetShown(0), &ofOrder) << "he has not read it yet";
}

TEST_F(Notices, ReplaceOnlyWhatIsOfTheirKind)
{
    notices.Show(SystemNotice{"12/26 09:30  Closed today", {}, 100});
    notices.ShowUpdateNotice("1.1", "Better.", text::LoginHere, cmd::Login);
    notices.Show(PlainNotice{text::TradeLoginFailed, "wrong password"});
    // Has the title of a system notice but is a PlainNotice. What replaces what goes by the type
    // of notice, so this one stays when the next SystemNotice arrives.
    notices.Show(PlainNotice{text::SystemNotice, "new rights"});
    // Takes the place of the notice numbered 100, but not its position: the new popup comes last,
    // behind the three that were left alone.
    notices.Show(SystemNotice{"12/26 09:30  Closed today\n12/27 08:15  Open again", {}, 101});
    std::vector<CString> texts;
    for (const CPopup* const shown : CPopup::GetShown())
        texts.push_back(shown->GetDlgItem(1)->GetWindowText());
    const std::vector<CString> expected{
        "Better.", "wrong password", "new rights", "12/26 09:30  Closed today\n12/27 08:15  Open again"};
    EXPECT_EQ(texts, expected);
}

TEST_F(Notices, OfTheBrokerageThatNobodyHasClosedShareOneWithTheNewestInFront)
{
    program.LogIn();
    const auto tell = [this](const char* title, const char* text, const CTime& time) {
        notices.Show(ServerMessage{
            .text = text, .time = time, .source = "ROZORA", .title = title, .address = "https://example.com/more"});
    };
    const auto getText = [] { return GetShown(0).GetDlgItem(1)->GetWindowText(); };
    tell("盘後定价交易", "今日下午二时开始。", CTime(2026, 12, 29, 8, 15, 0));
    tell("系统维护", "本周六上午八时开始。", CTime(2026, 12, 30, 9, 0, 0));
    ASSERT_EQ(CPopup::GetShown().size(), 1u);
    // The newest text comes first without a heading. The older one follows after a blank line,
    // with its date, source, title and address, since the popup's own heading only speaks of the
    // newest.
    EXPECT_EQ(
        getText(),
        "本周六上午八时开始。\n\n12/29 08:15 [ROZORA] 盘後定价交易\n今日下午二时开始。\nhttps://example.com/more");
    input::SavePicture(GetShown(0), "notice-announcements");
    const auto& items = GetShown(0).GetItems();
    EXPECT_EQ(items[3].text, CString(text::SystemNotice) + " [ROZORA] 12/30 09:00");
    input::Click(GetShown(0), std::ranges::find(items, cmd::MessageBoard.value, &PopupItem::id)->rect.CenterPoint());
    EXPECT_TRUE(AwaitCount(0));
    EXPECT_TRUE(dynamic_cast<CMsgBoardDlg*>(GetActiveWindow()));
    // The click has closed the earlier two, so they are not carried along and the text stands
    // alone.
    tell("交易日", "明日休市。", CTime(2026, 12, 31, 8, 0, 0));
    EXPECT_EQ(getText(), "明日休市。");
}

TEST_F(Notices, AWarningAboutTheQuotesStandsUntilTheyAreRightAgain)
{
    notices.Show(DataWarning{Kind::Delay, 12});
    // Takes over the banner of the delay, so there is still one popup.
    notices.Show(DataWarning{Kind::Gap, 30});
    ASSERT_EQ(CPopup::GetShown().size(), 1u);
    EXPECT_EQ(GetShown(0).GetWindowRect().right, program.GetFrame().GetWindowRect().right);
    input::SavePicture(GetShown(0), "notice-banner");
    // Ends the warning that the banner shows, and the banner goes although the delay was never
    // reported as over.
    notices.Show(DataWarning{.kind = Kind::Gap, .isRaised = false});
    EXPECT_TRUE(CPopup::GetShown().empty());

    GetSysParam().hasSmallWarning = true;
    notices.Show(DataWarning{Kind::Delay, 12});
    GetSysParam().hasSmallWarning = false;
    EXPECT_TRUE(CPopup::GetShown().empty());
}

TEST_F(Notices, TheSmallWarningStaysUntilTheLastOneIsOverAndLeadsToTheLog)
{
    CMainStatusBar& bar = program.GetFrame().GetStatusBar();
    CWnd& square = *bar.FindPane(statuspane::Warning)->window;
    // Raised while the flag is off, so the square in the status bar stays hidden.
    notices.Show(DataWarning{Kind::Server, 1}); // as a banner
    EXPECT_FALSE(square.IsWindowVisible());

    GetSysParam().hasSmallWarning = true;
    notices.Show(DataWarning{Kind::Delay, 12});
    notices.Show(DataWarning{Kind::Gap, 30});
    GetSysParam().hasSmallWarning = false;
    // The flag is off again, but the end of a warning still reaches the square. It remains visible
    // because the delay is not over: two were raised and one has ended.
    notices.Show(DataWarning{.kind = Kind::Gap, .isRaised = false});
    ASSERT_TRUE(square.IsWindowVisible());
    ASSERT_TRUE(program.GetFrames().CreateMainFrame());
    // This window was made after the warnings were raised and must show them all the same, so
    // their state cannot belong to a single window.
    const CWnd& later = *program.GetFrames().GetMainFrame(1)->GetStatusBar().FindPane(statuspane::Warning)->window;
    EXPECT_TRUE(later.IsWindowVisible());
    input::SavePicture(bar, "notice-small");
    input::Settle(); // the new window has moved the first one
    input::Click(square, square.GetClientRect().CenterPoint());
    EXPECT_TRUE(Await([] { return dynamic_cast<CDialog*>(GetActiveWindow()) != nullptr; }));

    // The last warning ends, and the squares of both windows disappear together.
    notices.Show(DataWarning{.kind = Kind::Delay, .isRaised = false});
    EXPECT_FALSE(square.IsWindowVisible() || later.IsWindowVisible());
}

TEST_F(Notices, EachCustomerIsToldOnceWhatCannotBeStored)
{
    const auto tell = [] {
        TellNotStored(text::SettingsFile);
        return CPopup::GetShown().size();
    };
    // The folder has to exist, or there would be nothing to rename below.
    ASSERT_TRUE(CreateDirectory(GetUserDataFolder()));
    // Both calls return 1, so the order in which the arguments are evaluated does not matter: the
    // second call adds no popup.
    EXPECT_EQ(std::pair(tell(), tell()), std::pair(1UL, 1UL));
    const CString folder = GetWritableFolder(), away = folder + "-away";
    std::filesystem::rename(folder, away);
    EXPECT_EQ(tell(), 1U) << "the disk of his folder has gone, too";
    std::filesystem::rename(away, folder);
    // Once the waiting data is stored, the next failure counts as a new one and is told again. The
    // first popup is still open, which makes 2.
    StoreWaiting(); // all is stored again
    EXPECT_EQ(tell(), 2U);
    SetUserName("another");
    EXPECT_EQ(tell(), 3U);
    // The user name outlives this test's objects, so it is put back to empty.
    SetUserName({});
}
} // namespace
