/*
 * Checks how a main window follows the connection state: which commands its menus offer, which
 * bars it shows, what its status bar says and who receives a key. The fixture starts the services
 * before the frame manager and opens one main window, which the tests reach through Frame().
 * SetState() changes the state on the manager and lets waiting events run, after which a test
 * reads menus, bars or panes. Tests that need a second window open it through the same manager.
 */
#include "frame/MainFrame.h"
#include "bars/MainStatusBar.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "edition/Edition.h"
#include "edition/Language.h"
#include "frame/ColorNews.h"
#include "menus/MainMenus.h"
#include "pages/Doc.h"
#include "panes/OwnerColors.h"
#include "program/FrameMgr.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "services/KywMgr.h"
#include "testing/Steps.h"

namespace
{
class MainFrame : public testing::Test
{
protected:
    MainFrame()
    {
        LoadLanguageLibrary(0);
        // A fatal assertion cannot be used in a constructor, so a failure is only recorded here.
        // The && stops at the first step that fails, as the later ones build on it.
        EXPECT_TRUE(services.InitPre() && frames.Init() && frames.CreateMainFrame());
    }
    ~MainFrame() override { services.Term(); }

    CMainFrame& Frame() { return *frames.GetMainFrame(0); }
    void SetState(ConnectState state)
    {
        frames.SetConnectionState(state);
        // What the change has posted must have run before a test looks at the window.
        input::Settle();
    }

    // Members are destroyed from the last to the first: the frames, then the services, then the
    // folder. Term() runs before that, in the destructor's body.
    const CTestFolder folder;
    CKywMgr services{nullptr, {}};
    CFrameMgr frames;
};

TEST_F(MainFrame, OffersOnlyTheLoginTheNetworkAndTheEndBeforeTheLogin)
{
    // Counts the entries one level below the menu bar, without separators. Each top item must have
    // a popup, since it is dereferenced unchecked.
    const auto count = [this] {
        int commands = 0;
        for (const CMenu::Item& top : Frame().GetMenus().GetMenu().GetItems())
            commands += static_cast<int>(std::ranges::count(top.popup->GetItems(), false, &CMenu::Item::IsSeparator));
        return commands;
    };
    for (const CommandId each : {cmd::Login, cmd::NetworkSettings, cmd::CloseWindow})
        EXPECT_TRUE(Frame().GetCommandFace(each).IsEnabled()) << each.value;
    EXPECT_EQ(count(), 3);
    SetState(ConnectState::LoggedIn);
    EXPECT_GT(count(), 10);
    SetState(ConnectState::LoggedOut);
    EXPECT_EQ(count(), 3);
}

TEST_F(MainFrame, IsCompleteWhenItOpensLater)
{
    SetState(ConnectState::DataConnected);
    ASSERT_TRUE(frames.CreateMainFrame());
    CMainFrame& later = *frames.GetMainFrame(1);
    int buttons = 0;
    for (CControlBar* const bar : later.GetBars()) {
        auto* const commands = dynamic_cast<CToolBar*>(bar);
        // Counts only toolbars that hold Logout and are visible, so a missing, hidden or doubled
        // bar changes the result from 1.
        if (commands && commands->Find(cmd::Logout) && commands->IsShown()) ++buttons;
    }
    EXPECT_EQ(buttons, 1);
}

// A trading window that stands by itself keeps its colors when the main window that it took them from is closed.
TEST_F(MainFrame, LeavesItsColorsToWindowsThatOutliveIt)
{
    ASSERT_TRUE(frames.CreateMainFrame());
    const CColorSet& colors = GetOwnerColorSet(frames);
    Frame().GetColorSet().LoadScheme(2);
    TellColorsChanged(frames);
    EXPECT_EQ(colors.GetColor(color::ComboGround), GetSchemeColor(color::ComboGround, 2));
    Frame().DestroyWindow();
    input::Settle();
    // Compares addresses: after the first window has gone, the owner's set must still be the very
    // same object.
    EXPECT_EQ(&GetOwnerColorSet(frames), &colors);
}

// A sub-menu that would be empty goes, and nothing else with it.
TEST_F(MainFrame, KeepsItsOwnMenusWhenLinksOfTheConfigurationDoNotOpen)
{
    constexpr const char* kMenu = "<Configuration><TopMenu><Menu ID='0' name='Sites'>"
                                  "<MenuItem Text='a' Url='ohttp://a'/>%s</Menu></TopMenu></Configuration>";
    // The first bar's width stands for the menus it shows, so an entry too many or too few would
    // change it. Each call replaces the configuration and then sets the state to LoggedIn.
    const auto getWidth = [&](const char* more) {
        ReplaceFile(CString(kEdition.configuration), Format(kMenu, more));
        SetState(ConnectState::LoggedIn);
        return Frame().GetBars().front()->CalcFixedLayout(true).cx;
    };
    const int width = getWidth("");
    EXPECT_EQ(getWidth("<PopupMenu Text='b'><MenuItem Text='c' Url='nobody://c'/></PopupMenu>"), width);
}

// The customer's bars are gone while nobody is logged in, and stand as he left them afterwards.
TEST_F(MainFrame, RemembersWhichBarsTheCustomerWants)
{
    const auto isShown = [this](CommandId bar) { return Frame().GetCommandFace(bar).checked; };
    SetState(ConnectState::LoggedIn);
    EXPECT_TRUE(isShown(cmd::ShowStandardBar) && isShown(cmd::ShowStatusBar));
    // The command toggles: the bar was shown, so this hides it.
    Frame().ExecuteCommand(cmd::ShowStandardBar);
    SetState(ConnectState::LoggedOut);
    SetState(ConnectState::LoggedIn);
    EXPECT_FALSE(isShown(cmd::ShowStandardBar));
    EXPECT_TRUE(isShown(cmd::ShowStatusBar));
}

TEST_F(MainFrame, LeavesTheKeysOfAnEditToIt)
{
    class Listener : public CMainFrame
    {
    public:
        explicit Listener(CFrameMgr& manager) : CMainFrame(manager, 1)
        {
            // Counting the calls shows whether Ctrl+Z arrived as a command of the frame.
            On(cmd::UndoMove, [this] { ++commands; });
        }
        int commands = 0;
    };
    SetState(ConnectState::LoggedIn);
    Listener frame(frames);
    ASSERT_TRUE(frame.SetupAndShow({0, 0, 800, 600}));
    frame.OpenLink(kModuleStartLink); // a page would take the command itself
    frame.SetForegroundWindow();
    input::Settle();
    input::PressKey('Z', {.control = true});
    EXPECT_EQ(frame.commands, 1);
    CEdit edit;
    edit.Create(frame, {.kind = ControlKind::Edit, .id = 1, .rect = {100, 100, 200, 120}});
    edit.SetFocus();
    input::PressKey('Z', {.control = true});
    // Still 1: with the focus in the edit, the same key no longer reaches the frame's handler.
    EXPECT_EQ(frame.commands, 1);
    frame.DestroyWindow();
}

// One state with what the panes must show in it. The flags mean lit, the opposite of a pane's
// isDisabled.
struct Lights {
    ConnectState state;
    bool login;
    bool quotes;
    const char* quotesTip;
};

TEST_F(MainFrame, ShowsItsConnectionsInTheStatusBar)
{
    constexpr Lights kCases[] = {
        {ConnectState::LoggingIn, false, false, "连线状态：未连线"},
        {ConnectState::LoggedIn, true, false, "连线状态：未连线"},
        {ConnectState::DataConnecting, true, true, "连线状态：连线中 . . .  "},
        {ConnectState::DataConnected, true, true, "连线状态：已连线"},
        {ConnectState::DataLost, true, false, "连线状态：未连线"},
        {ConnectState::LoggedOut, false, false, "连线状态：未连线"},
    };
    auto& bar = dynamic_cast<CMainStatusBar&>(*Frame().GetDlgItem(kStatusBarId));
    for (const Lights& each : kCases) {
        SetState(each.state);
        EXPECT_EQ(!bar.FindPane(statuspane::Login)->isDisabled, each.login) << static_cast<int>(each.state);
        EXPECT_EQ(!bar.FindPane(statuspane::Quotes)->isDisabled, each.quotes) << static_cast<int>(each.state);
        EXPECT_EQ(bar.FindPane(statuspane::Quotes)->toolTip, each.quotesTip);
    }
}

TEST_F(MainFrame, TellsWhereItsDataComeFromAgainAndAgain)
{
    auto& bar = dynamic_cast<CMainStatusBar&>(*Frame().GetDlgItem(kStatusBarId));
    // Counts the ticks until the timed text appears. There is no upper limit, so a text that never
    // came would keep the loop running.
    const auto countSeconds = [&bar] {
        int seconds = 0;
        for (; !bar.IsTimedTextShown(); ++seconds)
            bar.OnTick();
        return seconds;
    };
    EXPECT_NEAR(countSeconds(), 300, 2);
    const CString notice = bar.GetWindowText();
    // An empty text brings the notice back, while any other text replaces it. The count after such
    // a text is 60 ticks, not about 300 as at the beginning.
    bar.SetWindowText("");
    EXPECT_EQ(bar.GetWindowText(), notice);
    bar.SetWindowText("Opens a page");
    EXPECT_EQ(bar.GetWindowText(), "Opens a page");
    EXPECT_EQ(countSeconds(), 60);
}

} // namespace
