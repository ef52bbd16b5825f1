#include "frame/MainFrame.h"
#include "KYSProxy/KYSProxy.h"
#include "base/LoginInfo.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "frame/FrameMgr.h"
#include "frame/MainMenus.h"
#include "frame/MainStatusBar.h"
#include "program/Edition.h"
#include "program/Language.h"
#include "resources/Commands.h"
#include "resources/Dialogs.h"
#include "services/KywMgr.h"
#include "testing/Steps.h"

#include <filesystem>
#include <fstream>

namespace
{
constexpr const char* kMenus = R"(<Configuration>
<TopMenu>
 <Menu ID="0" name="Sites">
  <MenuItem Text="Plain" Url="ohttps://plain" Desc="About plain"/>
  <MenuItem Text="Paid" Url="ohttps://paid;FUNC:GOLD"/>
  <MenuItem Text="Of a symbol" Url="ohttps://x;HtmlKey=TW"/>
  <MenuItem Text="No link" Url="nowhere"/>
  <MenuItem Text=""/>
  <PopupMenu Text="More;FUNC:GOLD"><MenuItem Text="Deep" Url="old://deep"/></PopupMenu>
 </Menu>
 <Menu ID="2" name="After a gap"><MenuItem Text="Lost" Url="ohttp://lost"/></Menu>
</TopMenu>
<Own><TopMenu><Menu ID="0" name="Own"><MenuItem Text="Mine" Url="ohttp://mine"/></Menu></TopMenu></Own>
<ReplaceMenu><Item Text="old://" Url="ohttp://"/></ReplaceMenu>
</Configuration>)";

// "Sites: Plain, -, More: Deep", as a customer reads it.
CString ToText(const std::vector<CMenuConfigItem>& items)
{
    std::vector<CString> texts;
    for (const CMenuConfigItem& item : items) {
        const CString below = item.items.empty() ? "" : "(" + ToText(item.items) + ")";
        texts.push_back(item.text.empty() ? "-" : item.text + below);
    }
    return Join(texts, " ");
}

struct Rights {
    const char* name;
    const char* extra;
    const char* menusOfLogin;
    const char* expected;
};

TEST(MenuConfiguration, GivesEachCustomerWhatHeHasARightTo)
{
    const CTestFolder folder;
    ASSERT_TRUE(ReplaceFile(CString(kEdition.configuration), kMenus));
    constexpr Rights kCases[] = {
        {"plain", "<X/>", "", "Sites(Plain -)"},
        {"feature", "<X><Features>A;GOLD</Features></X>", "", "Sites(Plain Paid - More(Deep))"},
        {"variant", "<X><FullMenuKey>Own</FullMenuKey></X>", "", "Own(Mine)"},
        {"no such variant", "<X><FullMenuKey>a']|//*[' b</FullMenuKey></X>", "", "Sites(Plain -)"},
        {"more menus",
         "<X/>",
         "<Configuration><TopMenu><Menu ID='3' name='New'><MenuItem Text='One' Url='old://1'/></Menu></TopMenu>"
         "</Configuration>",
         "Sites(Plain -) New(One)"},
    };
    for (const Rights& each : kCases) {
        KYSSetUserExtra(each.extra);
        KYSSetUserInfo(LoginValue::TopMenus, each.menusOfLogin);
        CMenuConfig menus;
        EXPECT_TRUE(menus.Load());
        EXPECT_EQ(ToText(menus.GetTopMenus()), each.expected) << each.name;
    }
    KYSSetUserExtra("<X/>");
    KYSSetUserInfo(LoginValue::TopMenus, "");
}

TEST(MenuConfiguration, KeepsADamagedFileAsideAndTakesTheBuiltInOne)
{
    const CTestFolder folder;
    LoadLanguageLibrary(0);
    const CString name(kEdition.configuration);
    ASSERT_TRUE(ReplaceFile(name, "<Configuration><TopMenu>"));
    CMenuConfig menus;
    EXPECT_TRUE(menus.Load());
    EXPECT_FALSE(menus.GetTopMenus().empty());
    EXPECT_FALSE(FileExists(name));
    EXPECT_EQ(ListFiles(name + "*").size(), 1u);
}

class MainFrame : public testing::Test
{
protected:
    MainFrame()
    {
        LoadLanguageLibrary(0);
        EXPECT_TRUE(services.InitPre() && frames.Init() && frames.CreateMainFrame());
    }
    ~MainFrame() override { services.Term(); }

    CMainFrame& Frame() { return *frames.GetMainFrame(0); }
    void SetState(ConnectState state)
    {
        frames.SetConnectionState(state);
        input::Settle();
    }

    const CTestFolder folder;
    CKywMgr services{nullptr, {}};
    CFrameMgr frames{services};
};

TEST_F(MainFrame, OffersOnlyTheLoginTheNetworkAndTheEndBeforeTheLogin)
{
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

// A script stands in for the user's browser and writes down what it is asked for.
TEST_F(MainFrame, OpensTheLinksOfItsMenusInTheBrowser)
{
    const CString browser = folder.GetPath() + "/xdg-open";
    std::ofstream(browser) << "#!/bin/sh\necho $1 > $0.part && mv $0.part $0.asked\n";
    std::filesystem::permissions(browser, std::filesystem::perms::owner_all);
    const CString path = std::getenv("PATH");
    setenv("PATH", (folder.GetPath() + ":" + path).c_str(), 1);
    ASSERT_TRUE(ReplaceFile(CString(kEdition.configuration), kMenus));
    SetState(ConnectState::LoggedIn);
    const CWnd& explanation = *Frame().GetDlgItem(kStatusBarId);
    input::During({[] { input::PressKey(VK_DOWN); },
                   [&] { EXPECT_EQ(explanation.GetWindowText(), "About plain"); },
                   [] { input::PressKey(VK_RETURN); }},
                  [this] {
                      input::Click(*Frame().GetBars().front(), {20, 12});
                  });
    while (!std::filesystem::exists(browser + ".asked"))
        input::Settle();
    setenv("PATH", path.c_str(), 1);
    CString address;
    std::getline(std::ifstream(browser + ".asked"), address);
    EXPECT_EQ(address, "https://plain");
}

TEST_F(MainFrame, IsCompleteWhenItOpensLater)
{
    SetState(ConnectState::DataConnected);
    ASSERT_TRUE(frames.CreateMainFrame());
    CMainFrame& later = *frames.GetMainFrame(1);
    int buttons = 0;
    for (CControlBar* const bar : later.GetBars()) {
        auto* const commands = dynamic_cast<CToolBar*>(bar);
        if (commands && commands->Find(cmd::Logout) && commands->IsShown()) ++buttons;
    }
    EXPECT_EQ(buttons, 1);
}

// A sub-menu that would be empty goes, and nothing else with it.
TEST_F(MainFrame, KeepsItsOwnMenusWhenLinksOfTheConfigurationDoNotOpen)
{
    constexpr const char* kMenu = "<Configuration><TopMenu><Menu ID='0' name='Sites'>"
                                  "<MenuItem Text='a' Url='ohttp://a'/>%s</Menu></TopMenu></Configuration>";
    const auto getWidth = [&](const char* more) {
        ReplaceFile(CString(kEdition.configuration), Format(kMenu, more));
        SetState(ConnectState::LoggedIn);
        return Frame().GetBars().front()->CalcFixedLayout(true).cx;
    };
    const int width = getWidth("");
    EXPECT_EQ(getWidth("<PopupMenu Text='b'><MenuItem Text='c' Url='nobody://c'/></PopupMenu>"), width);
}

struct Use {
    CommandId command;
    std::vector<std::function<void()>> steps;
};

TEST_F(MainFrame, DoesWhatItsMenusAndButtonsSay)
{
    SetState(ConnectState::LoggedIn);
    const auto press = [](auto button) {
        return [button] { dynamic_cast<CDialog&>(*GetActiveWindow()).GetDlgItem(button)->Click(); };
    };
    const Use kUses[] = {
        {cmd::About, {[] { input::SavePicture(*GetActiveWindow(), "about"); }, press(dialog::About::Ok)}},
        {cmd::NetworkSettings, {press(dialog::NetworkSettings::Cancel)}},
        {cmd::ChangePassword, {press(dialog::ChangePassword::Cancel)}},
    };
    for (const Use& each : kUses)
        input::During(each.steps, [&] { EXPECT_TRUE(Frame().ExecuteCommand(each.command)) << each.command.value; });
    for (const CommandId log : {cmd::QuoteLog, cmd::ReportLog}) {
        EXPECT_TRUE(Frame().ExecuteCommand(log));
        input::Settle();
        ASSERT_NE(GetActiveWindow(), &Frame());
        EXPECT_NE(Find(GetActiveWindow()->GetWindowText(), "通讯记录"), -1);
        GetActiveWindow()->DestroyWindow();
    }
    EXPECT_TRUE(Frame().ExecuteCommand(cmd::NewMainWindow));
    EXPECT_EQ(frames.GetMainFrameCount(), 2);
}

// The customer's bars are gone while nobody is logged in, and stand as he left them afterwards.
TEST_F(MainFrame, RemembersWhichBarsTheCustomerWants)
{
    const auto isShown = [this](CommandId bar) { return Frame().GetCommandFace(bar).checked; };
    SetState(ConnectState::LoggedIn);
    EXPECT_TRUE(isShown(cmd::ShowStandardBar) && isShown(cmd::ShowStatusBar));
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
        explicit Listener(CFrameMgr& manager) : CMainFrame(manager)
        {
            On(cmd::UndoMove, [this] { ++commands; });
        }
        int commands = 0;
    };
    SetState(ConnectState::LoggedIn);
    Listener frame(frames);
    ASSERT_TRUE(frame.CreateOn({0, 0, 800, 600}));
    frame.SetForegroundWindow();
    input::Settle();
    input::PressKey('Z', {.control = true});
    EXPECT_EQ(frame.commands, 1);
    CEdit edit;
    edit.Create(frame, {.kind = ControlKind::Edit, .id = 1, .rect = {100, 100, 200, 120}});
    edit.SetFocus();
    input::PressKey('Z', {.control = true});
    EXPECT_EQ(frame.commands, 1);
    frame.DestroyWindow();
}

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
        EXPECT_EQ(!bar.FindPane(5075)->isDisabled, each.login) << static_cast<int>(each.state);
        EXPECT_EQ(!bar.FindPane(5065)->isDisabled, each.quotes) << static_cast<int>(each.state);
        EXPECT_EQ(bar.FindPane(5065)->toolTip, each.quotesTip);
    }
}

TEST_F(MainFrame, TellsWhereItsDataComeFromAgainAndAgain)
{
    auto& bar = dynamic_cast<CMainStatusBar&>(*Frame().GetDlgItem(kStatusBarId));
    const auto countSeconds = [&bar] {
        int seconds = 0;
        for (; !bar.IsTimedTextShown(); ++seconds)
            bar.OnTick();
        return seconds;
    };
    EXPECT_NEAR(countSeconds(), 300, 2);
    const CString notice = bar.GetWindowText();
    bar.SetWindowText("");
    EXPECT_EQ(bar.GetWindowText(), notice);
    bar.SetWindowText("Opens a page");
    EXPECT_EQ(bar.GetWindowText(), "Opens a page");
    EXPECT_EQ(countSeconds(), 60);
}

TEST_F(MainFrame, LooksCalmAndShowsWhatTheCustomerCanDo)
{
    for (const CSize size : {CSize{1280, 720}, CSize{1920, 1080}}) {
        Frame().MoveWindow({0, 0, size.cx, size.cy});
        SetState(ConnectState::LoggedOut);
        input::SavePicture(Frame(), Format("main-logged-out %d", size.cx));
        SetState(ConnectState::LoggedIn);
        SetState(ConnectState::DataConnected);
        input::SavePicture(Frame(), Format("main-logged-in %d", size.cx));
    }
}
} // namespace
