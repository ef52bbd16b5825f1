// The main window as it is shipped, with the home page and all its menus.
#include "RvProxy/testing/TestFeed.h"
#include "bars/BarCommands.h"
#include "base/SysParam.h"
#include "core/testing/TestBrowser.h"
#include "frame/MainFrame.h"
#include "frame/ScreenModes.h"
#include "menus/MainMenus.h"
#include "model/PaneDescriptor.h"
#include "pages/Doc.h"
#include "program/FrameMgr.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Trading.h"
#include "resources/menus/Frame.h"
#include "services/KywMgr.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

namespace
{
// Flattens the menus depth first. A submenu counts only through its items, and separators are left
// out.
void CollectItems(const CMenu& menu, std::vector<CMenu::Item>& items)
{
    for (const CMenu::Item& item : menu.GetItems()) {
        if (item.popup) CollectItems(*item.popup, items);
        else if (!item.IsSeparator()) items.push_back(item);
    }
}

bool IsAmong(CommandId command, std::initializer_list<CommandId> commands)
{
    return std::ranges::count(commands, command.value, &CommandId::value) > 0;
}

// Tells whether a disabled command is expected to be so in the state that the walk sets up: logged
// in for prices, not for trading, with a quote table active. A command that is grey for any other
// reason fails the test.
bool HasReasonToBeGrey(CommandId command)
{
    CMenu whole = GetFrameMgr()->GetMainFrame(0)->GetMenus().GetMenu();
    CMenu::Item* const trading = whole.Find(cmd::TradeMenu);
    if (trading && trading->popup && trading->popup->Find(command)) return true; // he is not logged in to trade
    if (CMenu(menu::EasyAnalysis).Find(command)) return true;                    // nothing is drawn on a table
    return IsAmong(command,
                   {
                       cmd::Login,          // he is logged in
                       cmd::ShowCustomBar1, // he has put no buttons on them
                       cmd::ShowCustomBar2,
                       cmd::UndoMove,       // he has dragged no bar between places
                       cmd::UnlinkPanes,    // nor linked any
                       cmd::ShowPageTabs,   // several pages always have theirs
                       cmd::SymbolColors,   // this market has no groups with colors
                       cmd::UserIdSettings, // he is not logged in to trade
                       cmd::NewTradeWindow,
                   });
}

// Closes each dialog that comes up, as a customer who only wanted a look.
class CDialogCloser : public CCmdTarget
{
public:
    // The timer goes on while a command waits in its dialog, so the dialog gets closed and
    // ExecuteCommand can return to the walk.
    CDialogCloser() { clock_.Start(1); }
    // Closes a dialog that is still open before it answers, and clears the flag, so each menu item
    // is judged by its own dialogs only.
    bool TakeSeen()
    {
        Close();
        return std::exchange(hasSeen_, false);
    }

private:
    void Close()
    {
        auto* const dialog = dynamic_cast<CDialog*>(GetActiveWindow());
        if (!dialog || !dialog->IsWindowVisible()) return;
        hasSeen_ = true;
        input::Close(*dialog);
    }

    bool hasSeen_ = false;
    CTimer clock_{this, &CDialogCloser::Close};
};

class MainWindow : public testing::Test
{
protected:
    // The parameters are global and would carry what a menu command changed into the next test.
    // This runs before the program member is destroyed.
    ~MainWindow() override { GetSysParam() = {}; }

    static std::shared_ptr<TestFeed> MakeFeed()
    {
        auto feed = std::make_shared<TestFeed>();
        feed->symbols = {MakeStock("2330.TW", "晶圆一"), MakeStock("2303.TW", "晶圆二")};
        return feed;
    }
    CMainFrame& Frame() const { return program.GetFrame(); }

    // Two pages of the customer's own, the first with two quote tables, on which nearly everything can be done.
    void ShowOwnPage()
    {
        // Destroys the second frame until only the first is left, as the later ones move up.
        while (program.GetFrames().GetMainFrameCount() > 1)
            program.GetFrames().GetMainFrame(1)->DestroyWindow();
        if (Frame().GetPrintPreview()) input::Close(Frame());
        Frame().GetScreenModes().SetScreenMode(ScreenMode::Normal);
        Frame().SetForegroundWindow();
        // The order matters: the home page is copied into a page of his own, its table is copied,
        // the place split and the copy pasted into the new half. Then an empty page is added, and
        // NextPage leaves it for the one with the tables.
        const CommandId steps[] = {cmd::GoHome,
                                   cmd::CopyPage,
                                   cmd::CopyPlace,
                                   {cmd::SplitPlace.first},
                                   cmd::PastePlace,
                                   cmd::InsertEmptyPage,
                                   cmd::NextPage};
        for (const CommandId each : steps) {
            Frame().ExecuteCommand(each);
            input::Settle();
        }
        // Look includes this level, so a command that marks the page as modified shows up as a
        // change.
        Frame().GetActiveChildDocument()->SetModifiedLevel(ModifiedLevel::None);
    }

    // All that a command can change for the customer to see.
    CString Look(const std::vector<CMenu::Item>& items) const
    {
        const CkyDoc& page = *Frame().GetActiveChildDocument();
        // One frame and an unmodified page at level 0 begin with "1", the title and "0". Two
        // digits for each item follow, so "10" is enabled and not checked.
        CString look = Format("%d %s %d",
                              program.GetFrames().GetMainFrameCount(),
                              page.GetTitle(),
                              static_cast<int>(page.GetModifiedLevel()));
        for (const CMenu::Item& item : items) {
            const CommandFace face = Frame().GetCommandFace(item.command);
            look += Format("%d%d", face.IsEnabled(), face.checked);
        }
        for (const HWND each : message::GetDescendants(Frame().GetSafeHwnd())) {
            const CWnd* const window = FromHandle(each);
            // Only the heights of visible windows are taken, enough to notice a bar that appears,
            // goes or grows; a purely sideways move would not show.
            if (window && window->IsWindowVisible()) look += Format(" %d", window->GetWindowRect().Height());
        }
        return look;
    }

    CTestProgram program{MakeFeed()};
};

TEST_F(MainWindow, HasNoMenuItemThatLeadsNowhere)
{
    CTestBrowser browser;
    program.LogIn("2330.TW");
    std::vector<CMenu::Item> items;
    CollectItems(Frame().GetMenus().GetMenu(), items);
    // Makes sure that the collected menu includes the items that concern a page, or the walk would
    // pass without trying them.
    for (const CommandId ofPage : {cmd::DeletePlace, cmd::LargerFont})
        EXPECT_TRUE(std::ranges::any_of(items, [&](const auto& item) { return item.command.value == ofPage.value; }));

    CDialogCloser closer;
    CString before;
    for (const CMenu::Item& item : items) {
        SCOPED_TRACE(item.caption);
        // The page is built again only when the last command changed something. The empty text at
        // the start differs from every look, so the first item gets a fresh page too.
        if (Look(items) != before) {
            ShowOwnPage();
            before = Look(items);
        }
        // Forgets a dialog left from the item before or from building the page.
        closer.TakeSeen();
        input::Settle(); // the main window comes forward when a dialog has gone
        const CommandFace face = Frame().GetCommandFace(item.command);
        if (!face.IsEnabled()) {
            EXPECT_TRUE(HasReasonToBeGrey(item.command));
            continue;
        }
        EXPECT_TRUE(Frame().ExecuteCommand(item.command));
        input::Settle();
        // Either a dialog or a visible change proves that the item leads somewhere; only the
        // others need the checks below.
        if (closer.TakeSeen() || Look(items) != before) continue;
        if (Frame().GetMenus().GetExplanation(item.command)) {
            EXPECT_TRUE(browser.AwaitAddress().starts_with("https://"));
        } else {
            // A choice that holds already, and what only the clipboard or the market hears of.
            EXPECT_TRUE(face.checked || IsAmong(item.command, {cmd::DefaultFont, cmd::CopyPlace, cmd::Refresh}));
        }
    }
}

// The button is grey where a pane takes its data in one way only.
TEST_F(MainWindow, OffersThePeriodsOfTheKindOfPaneThatIsActive)
{
    program.LogIn("2330.TW");
    // Built anew at each call, because the periods depend on the pane that is active at that
    // moment.
    const auto getPeriods = [this] { return GetButtonMenu(*FindButtonMenu(cmd::DataFrequency), Frame()); };
    // For each kind of pane, a period that it must offer and one that it must not.
    const std::tuple<int, CommandId, CommandId> kinds[] = {{pane::BidAsk, cmd::EachFiveMinutes, cmd::Daily},
                                                           {pane::KChart, cmd::Weekly, cmd::EachTick}};
    ShowOwnPage();
    // The own page starts with a quote table active, which has no periods at all.
    EXPECT_TRUE(getPeriods().IsEmpty() && !Frame().GetCommandFace(cmd::DataFrequency).mayRun);
    for (const auto& [kind, offered, missing] : kinds) {
        SCOPED_TRACE(kind);
        EXPECT_TRUE(Frame().ExecuteCommand(GetPaneKindCommand(kind)));
        input::Settle();
        EXPECT_TRUE(getPeriods().Find(offered) && !getPeriods().Find(missing));
        EXPECT_TRUE(Frame().GetCommandFace(cmd::DataFrequency).mayRun);
        EXPECT_TRUE(Frame().ExecuteCommand(offered));
        EXPECT_TRUE(Frame().GetCommandFace(offered).checked);
    }
    Frame().GetActiveChildDocument()->SetModifiedLevel(ModifiedLevel::None);
    Frame().OpenLink("page://[Kyro.RCFILE]\\COMPARE");
    input::Settle();
    EXPECT_TRUE(getPeriods().Find(cmd::Daily) && !getPeriods().Find(cmd::Quarterly));
}

// Takes pictures of four states in two sizes each, eight in all. Apart from the check for a system
// page they are not compared with anything here.
TEST_F(MainWindow, LooksCalmAndShowsWhatTheCustomerCanDo)
{
    const auto save = [this](const char* state) {
        for (const CSize size : {CSize{1280, 720}, CSize{1920, 1080}}) {
            Frame().SetWindowPlacement({ShowState::Normal, {0, 0, size.cx, size.cy}});
            // Brings the bars up to date at once, so the picture shows the buttons as they are in
            // this state.
            SendMessageToDescendants(Frame().GetSafeHwnd(), WM_IDLEUPDATECMDUI());
            input::Settle();
            input::SavePicture(Frame(), Format("main-%s %d", state, size.cx));
        }
    };
    save("before-login");
    program.LogIn("2330.TW");
    ASSERT_TRUE(Frame().GetActiveChildDocument()->IsSystemPage());
    save("logged-in");
    Frame().ExecuteCommand(cmd::FullScreen);
    save("full-screen");
    GetServices()->GetMgrKys().Logout();
    save("logged-out");
}
} // namespace
