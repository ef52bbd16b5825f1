/*
 * Drives the main window with simulated keys and clicks against a test feed. The fixture logs in,
 * waits for the symbol lists and opens a page whose first two panes share a group while the third
 * stands alone; the tests then read the effect from the panes' settings, the box or the status
 * bar. Input has to be followed by Rest before the bars are looked at, since it settles the
 * messages and has the commands updated. Steps handed to input::During act while a dialog or a
 * menu holds up the one before.
 */
#include "KYSProxy/KYSProxy.h"
#include "RvProxy/testing/TestFeed.h"
#include "bars/BarCommands.h"
#include "bars/CustomizeToolBarSheet.h"
#include "bars/KYToolBar.h"
#include "bars/MainStatusBar.h"
#include "base/SysParam.h"
#include "core/File.h"
#include "edition/Edition.h"
#include "frame/MainFrame.h"
#include "menus/MainMenus.h"
#include "menus/MenuConfig.h"
#include "model/Page.h"
#include "model/PageNumbers.h"
#include "pages/Doc.h"
#include "pages/PageDocTemplate.h"
#include "pages/PageViewWnd.h"
#include "panes/PaneFrame.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tools.h"
#include "resources/dialogs/Panes.h"
#include "resources/menus/Bars.h"
#include "services/KywMgr.h"
#include "symbols/RecentSymbols.h"
#include "symbols/StockMgr.h"
#include "testing/Steps.h"
#include "testing/TestPane.h"
#include "testing/TestProgram.h"
#include "ui/MessageBox.h"

namespace
{
using Bar = CMainToolBars::Bar;

// The first two names begin alike, so that a part of them fits both. The codes 98 and 7 can also
// be read as page numbers, and CHIP is a group inside TOP.
std::shared_ptr<TestFeed> MakeFeed()
{
    auto feed = std::make_shared<TestFeed>();
    feed->symbols = {MakeStock("2330.TW", "晶圆一"), MakeStock("2303.TW", "晶圆二"), MakeStock("98.TW", "九八")};
    feed->symbols.push_back(MakeStock("7.TW", "七"));
    feed->groups = {{.info = {1, "TOP", "上市类股", true}},
                    {.info = {1, "CHIP", "半导体"}, .parent = "TOP", .symbols = {"2303.TW", "2330.TW"}}};
    return feed;
}

// A page of three places, of which the first two follow each other.
class Bars : public testing::Test
{
protected:
    Bars() { Begin(); }
    ~Bars() override
    {
        Doc().SetModifiedLevel(ModifiedLevel::None);
        // These are reached through global functions and outlive the fixture; what one test leaves
        // in them would show up in the next.
        GetSysParam() = {};
        GetRecentSymbols().Clear();
    }

    // Shared by the constructor and Restart, so that a test finds the same window size and the
    // same page after a restart.
    void Begin()
    {
        program.LogIn("2330.TW");
        // The groups arrive some time after the login, and the tests of the list boxes need them.
        EXPECT_TRUE(Await([] { return GetStockMgr()->GetSymbolListMgr()->GetGroupCount(1) > 0; }));
        Frame().SetWindowPlacement({.normal = {0, 0, 1280, 720}});
        ShowPage();
    }
    void ShowPage()
    {
        PageModel pages;
        PageData& page = *pages.pages.emplace_back();
        page.size = {300, 100};
        // Puts the panes at 1 to 99, 101 to 199 and 201 to 299 on a page 300 wide. The two with
        // group 0 follow each other; the one with kNoSync follows nobody.
        for (int left = 0; const int group : {0, 0, kNoSync}) {
            page.panes.emplace_back()->tabs.emplace_back(MakeTestTab("A", group))->rect = {left + 1, 1, left + 99, 99};
            left += 100;
        }
        Doc().SetModifiedLevel(ModifiedLevel::None);
        EXPECT_TRUE(CPageDocTemplate(Frame()).NewFromPageModel(pages));
        Frame().SetForegroundWindow();
        Rest();
        // With the focus on the frame, typed text goes to the page and not into a box that had the
        // focus before.
        Frame().SetFocus();
    }
    void Restart()
    {
        Doc().SetModifiedLevel(ModifiedLevel::None);
        program.Restart();
        Begin();
    }
    void Rest()
    {
        // The update is sent by hand because it otherwise belongs to the idle time of the message
        // loop, and a test would look at the buttons too early.
        input::Settle();
        SendMessageToDescendants(Frame().GetSafeHwnd(), WM_IDLEUPDATECMDUI());
    }

    CMainFrame& Frame() { return program.GetFrame(); }
    CkyDoc& Doc() { return *Frame().GetActiveChildDocument(); }
    CKYToolBar& Get(Bar bar) { return Frame().GetToolBars().GetBar(bar); }
    // Null while no bar shows a box, which some tests rely on.
    CSymbolComboBox* Box() { return Frame().GetSymbolInput().FindSymbolEdit(); }
    CTestModeData& Settings(int place)
    {
        return GetTestSettings(*Doc().GetCurrentPage()->GetPane(place)->GetActiveTab());
    }
    // The symbols from left to right; a pane that was not reached still has its "A".
    CString GetSymbols() { return Join({Settings(0).symbol, Settings(1).symbol, Settings(2).symbol}, " "); }

    void EnterBox() { input::Click(*Box(), {20, 10}); } // no input method writes on a page
    // An empty text presses Return alone, for what has been typed already.
    void Enter(const CString& text)
    {
        input::Type(text);
        input::PressKey(VK_RETURN);
        Rest();
    }
    void Click(Bar bar, CommandId button)
    {
        const CRect rect = Get(bar).GetItemRect(button);
        // Stops here if the bar has no such button; a click at an empty rectangle would land
        // elsewhere.
        ASSERT_FALSE(rect.IsEmpty()) << button.value;
        // Near the left edge, because a button may have the arrow of its menu at the right.
        input::Click(Get(bar), {rect.left + 4, rect.CenterPoint().y});
        Rest();
    }
    static CDialog& Dialog() { return dynamic_cast<CDialog&>(*GetActiveWindow()); }

    // Created before the constructor's body logs in, and still there while the destructor's body
    // uses the document.
    CTestProgram program{MakeFeed()};
};

TEST_F(Bars, WhatIsTypedOnAPageReachesAllPanesOfTheGroup)
{
    Enter("2330");
    // The third pane belongs to no group and keeps its "A".
    EXPECT_EQ(GetSymbols(), "2330.TW 2330.TW A");
    EXPECT_FALSE(Box()->IsEditing());

    EnterBox();
    input::Type("晶");
    // One character of the name is enough for suggestions, but they come later, so the test waits
    // for the four rows.
    ASSERT_TRUE(Await([this] { return Box()->GetList().GetEntries().size() == 4; }));
    input::SavePicture(Frame(), "typing on a page");
    // Row 2, counted from 0, is the second of the two stocks.
    input::Click(Box()->GetList(), Box()->GetList().GetEntryRect(2).CenterPoint());
    EXPECT_EQ(GetSymbols(), "2303.TW 2303.TW A");
    // The latest comes first.
    EXPECT_EQ(GetRecentSymbols().GetSymbols(), (std::vector<CString>{"2303.TW", "2330.TW"}));

    EnterBox();
    input::Type("晶圆一");
    // The button stands in for Return and takes a name in full as well as a code.
    Click(Bar::Standard, cmd::ChangeSymbol);
    EXPECT_EQ(GetSymbols(), "2330.TW 2330.TW A");
    EXPECT_EQ(Box()->GetWindowText(), "2330.TW");
}

TEST_F(Bars, TheButtonBesideAnEmptyBoxLeadsIntoIt)
{
    // With nothing to look up, the button puts the customer into the box instead of changing a
    // symbol.
    Box()->SetWindowText({});
    Click(Bar::Standard, cmd::ChangeSymbol);
    EXPECT_TRUE(Box()->IsEditing());
}

TEST_F(Bars, NoLetterIsLostWhileTheProgramRenewsItsLogin)
{
    CMgrKys& login = GetServices()->GetMgrKys();
    login.DoReLogin();
    // Typed while the renewal is still running; Return follows only when it is over, and the four
    // digits must still be there.
    input::Type("2303");
    ASSERT_TRUE(Await([&] { return !login.IsRenewing(); }));
    Enter({});
    EXPECT_EQ(GetSymbols(), "2303.TW 2303.TW A");
}

TEST_F(Bars, ABoxComesUpForTypingWhereNoBarShowsOne)
{
    // The command toggles, and the bar is up after a login, so this hides it and its box.
    Frame().ExecuteCommand(cmd::ShowStandardBar);
    ASSERT_FALSE(Box());
    input::Type("23");
    ASSERT_TRUE(Box());
    input::SavePicture(Frame(), "typing without bars");
    input::PressKey(VK_ESCAPE);
    EXPECT_FALSE(Box());

    // He turns to another window in the middle of it, and comes back.
    input::Type("9");
    input::During({[] { input::AnswerBox(DialogResult::Ok); }}, [this] { ShowMessage(&Frame(), "news"); });
    Rest();
    // The 9 typed before the message must be gone, or the entry would be 92303 and not find the
    // stock.
    Enter("2303");
    EXPECT_EQ(GetSymbols(), "2303.TW 2303.TW A");
    EXPECT_FALSE(Box());
}

TEST_F(Bars, WhatLeadsNowhereStaysToBeTypedOver)
{
    // One refusing pane is enough: the second pane of the group is not changed either.
    Settings(0).refused = "2330.TW";
    Enter("2330");
    EXPECT_EQ(GetSymbols(), "A A A");
    EXPECT_EQ(Frame().GetSymbolInput().GetSymbol(), "2330.TW") << "which menus and other pages take";
    EXPECT_NE(Find(Frame().GetStatusBar().GetWindowText(), "2330 晶圆一"), -1);

    const auto enterName = [this] {
        EnterBox();
        // Both names begin like this, so Return alone cannot settle which is meant; the second
        // step leaves the question with Escape.
        Enter("晶圆");
    };
    input::During({enterName, [] { input::PressKey(VK_ESCAPE); }}, [] {});
    EXPECT_EQ(Box()->GetWindowText(), "2330.TW") << "the buttons beside it are about this one";
    // Only 2330.TW is refused, and the new entry replaces what was left standing in the box.
    Enter("2303");
    EXPECT_EQ(GetSymbols(), "2303.TW 2303.TW A");

    // Another program may name symbols too.
    const auto isRefusalShown = [this] { return Find(Frame().GetStatusBar().GetWindowText(), "2330 晶圆一") >= 0; };
    // The same way in without the box: a refusal is returned as false and named in the status bar,
    // and the next success takes the text away.
    EXPECT_FALSE(Frame().GetSymbolInput().SetSymbolOnPage("2330.TW"));
    EXPECT_TRUE(isRefusalShown());
    EXPECT_TRUE(Frame().GetSymbolInput().SetSymbolOnPage("2303.TW"));
    EXPECT_FALSE(isRefusalShown());
}

TEST_F(Bars, NumbersAndCodesOpenPages)
{
    // The number is tried as a page first; as that one is missing, the symbol 98.TW is taken.
    Enter("98"); // the report that it stands for is not there
    EXPECT_EQ(Settings(0).symbol, "98.TW");
    GetPageNumbers().SetSystemEntry(7, "page://[Kyro.RCFILE]\\HOME", "Home");
    // The point makes it a symbol even though page 7 now exists.
    Enter(".7");
    EXPECT_EQ(Settings(0).symbol, "7.TW");

    Doc().SetModifiedLevel(ModifiedLevel::None);
    // Without the point the same digit opens the page, and the symbol in the box stays.
    Enter("7");
    EXPECT_TRUE(Doc().IsSystemPage());
    EXPECT_EQ(Box()->GetWindowText(), "7.TW");
    // A star turns to an open page by its place: the third has index 2.
    Enter("*3");
    EXPECT_EQ(Frame().GetActiveChildIndex(), 2);
    // The numbers are global as well, and the 7 would lead other tests to a page.
    GetPageNumbers().ClearSystemEntries();
}

TEST_F(Bars, TheMenuBesideBackLeadsToEarlierPages)
{
    Doc().SetModifiedLevel(ModifiedLevel::None);
    // Opens three pages one after the other, so that the menu has more than one entry.
    for (const char* const number : {"2", "3", "4"})
        Enter(number);
    const CRect back = Get(Bar::Standard).GetItemRect(cmd::GoBack);
    // Close to the right edge, where the arrow is; Click would hit the button itself.
    const auto open = [&] { input::Click(Get(Bar::Standard), {back.right - 3, back.CenterPoint().y}); };
    const auto chooseSecond = [] {
        // The arrow opens the menu without a choice, so two steps down reach the second entry.
        for (const int key : {VK_DOWN, VK_DOWN, VK_RETURN})
            input::PressKey(key);
    };
    input::During({open, chooseSecond}, [] {});
    EXPECT_TRUE(Doc().GetLinkPath().ends_with("QUOTE_TW")) << Doc().GetLinkPath();
}

TEST_F(Bars, TheCustomersOwnSymbolPageGivesWayWhenItIsGone)
{
    // Replaces the configuration by one that names a page for the trend of a Taiwanese stock, the
    // page to fall back on. It takes effect with the Reload below.
    ASSERT_TRUE(ReplaceFile(CString(kEdition.configuration),
                            Format("<Configuration><Urls><Item Type='%d' Url='page://[Kyro.RCFILE]\\QUOTE_HK'/></Urls>"
                                   "</Configuration>",
                                   GetSymbolUrlType(SymbolChart::Trend, kExchTW, kTypeStock, 0))));
    Frame().GetMenus().Reload();
    GetSysParam().trendPage = "User\\gone.kyp";
    Doc().SetModifiedLevel(ModifiedLevel::None);
    Rest();
    // No Return: the button takes the symbol from what stands in the box.
    input::Type("2330");
    // The first round declines and must leave page and setting as they were, which the check at
    // the start of the second round confirms. The second agrees: the setting is emptied and the
    // configured page opens.
    for (const DialogResult answer : {DialogResult::No, DialogResult::Yes}) {
        EXPECT_TRUE(Doc().IsNewPage() && !GetSysParam().trendPage.empty());
        input::During({[this] { Click(Bar::Standard, cmd::OpenSymbolTrend); }, [answer] { input::AnswerBox(answer); }},
                      [] {});
    }
    EXPECT_TRUE(Doc().GetLinkPath().ends_with("QUOTE_HK"));
    EXPECT_EQ(GetSysParam().trendPage, "");
}

TEST_F(Bars, ShowTheListOfTheActivePaneAndGiveItAnother)
{
    CComboBox& categories = Get(Bar::Standard).GetGroupChooser().GetCategoryBox();
    CComboBox& lists = Get(Bar::Standard).GetGroupChooser().GetListBox();
    CKYSymbolListMgr& manager = *GetStockMgr()->GetSymbolListMgr();
    std::vector<CKYSymbolList> own = manager.GetSymbolLists();
    own.push_back({{"MINE", "我的"}, {}});
    // The pane names the list before the manager knows it; once the list has been added and
    // announced, the box can show its name.
    Settings(0).list = {kListUser, "MINE"};
    Rest();
    ASSERT_TRUE(manager.SetSymbolLists(own));
    KYSCall(ProgramEvent::SymbolListsChanged);
    Rest();
    EXPECT_EQ(lists.GetWindowText(), "我的");

    categories.SetFocus();
    // End picks the last category, and the list box beside it follows with the group inside.
    input::PressKey(VK_END);
    Rest();
    EXPECT_EQ(categories.GetWindowText() + lists.GetWindowText(), "上市类股半导体");
    Click(Bar::Standard, cmd::ApplySymbolList);
    // Read from the second pane, which got the list through the group. The id holds the parent and
    // the group, with a comma between.
    EXPECT_EQ(Settings(1).list, CListID(kListGroup, "TOP,CHIP"));

    Settings(0).isLocked = true;
    Rest();
    // The list of a locked pane cannot be changed, so the box is disabled.
    EXPECT_FALSE(lists.IsWindowEnabled());
}

// Also where he has only looked at what it offers.
TEST_F(Bars, ACodeTypedBehindAClosedListBeginsASymbol)
{
    static constexpr std::string_view kItems[] = {"A", "B"};
    CComboBox ofPage;
    CWnd& page = *Doc().GetContentWindow();
    ASSERT_TRUE(ofPage.Create(page, {.kind = ControlKind::DropDownList, .rect = {0, 0, 100, 22}, .items = kItems}));
    CComboBox& ofBar = Get(Bar::Standard).GetGroupChooser().GetCategoryBox();
    // Once with a list on the page and once with one on the bar, as each could keep the keys for
    // itself. The second code is not in the feed, which does not matter: just the typed text is
    // compared.
    for (const auto& [list, code] : {std::pair(&ofPage, "2303"), {&ofBar, "2317"}}) {
        input::Click(*list, {50, 11});
        input::PressKey(VK_ESCAPE);
        input::Type(code);
        EXPECT_EQ(Frame().GetSymbolInput().GetSymbolText(), code);
    }
    ofPage.DestroyWindow();
}

// Each fill changes his holdings, and would take the list from under the mouse.
TEST_F(Bars, AnOpenListStaysUntilHeHasChosen)
{
    // F4 opens a combo box in Windows.
    constexpr int kF4 = VK_F1 + 3;
    CComboBox& lists = Get(Bar::Standard).GetGroupChooser().GetListBox();
    CKYSymbolListMgr& manager = *GetStockMgr()->GetSymbolListMgr();
    Get(Bar::Standard).GetGroupChooser().GetCategoryBox().SetFocus();
    // Home picks the first category, the one in which the new list will turn up.
    input::PressKey(VK_HOME);
    lists.SetFocus();
    input::PressKey(kF4);
    ASSERT_TRUE(lists.IsDropped());

    const int count = lists.GetCount();
    std::vector<CKYSymbolList> own = manager.GetSymbolLists();
    own.push_back({{"NEW", "新的"}, {}});
    ASSERT_TRUE(manager.SetSymbolLists(own));
    KYSCall(ProgramEvent::SymbolListsChanged);
    Rest();
    // The change has been announced, but the open list must not be refilled yet.
    EXPECT_EQ(lists.GetCount(), count);

    input::PressKey(VK_ESCAPE);
    Rest();
    // Once the list is closed, the held-back entry appears at the next update.
    EXPECT_EQ(lists.GetCount(), count + 1);
}

TEST_F(Bars, ShowTheKindOfTheActivePaneAndGiveItAnother)
{
    auto& kinds = dynamic_cast<CComboBox&>(*Get(Bar::Standard).GetDlgItem(cmd::PaneContent.value));
    EXPECT_EQ(kinds.GetItemData(kinds.GetCurSel()), kTestPane);
    // Splitting a place leaves one without content, found below by its mode.
    Frame().ExecuteCommand({cmd::SplitPlace.first});
    Rest();
    const std::vector<Owned<PagePane>>& places = Doc().GetCurrentPage()->panes;
    const auto isEmpty = [](const Owned<PagePane>& place) { return place->GetActiveTab()->mode == pane::None; };
    const auto empty = std::ranges::find_if(places, isEmpty);
    ASSERT_NE(empty, places.end());
    auto& view = dynamic_cast<CPageViewWnd&>(*Doc().GetContentWindow());
    // The place's position on the page is also the number of its frame.
    view.GetPaneFrame(static_cast<int>(empty - places.begin()))->ActivateFrame();
    Rest();
    // An empty place has no kind, so nothing is selected.
    EXPECT_EQ(kinds.GetCurSel(), -1);

    kinds.SetFocus();
    input::PressKey(VK_END);
    Rest();
    // The choice goes to the active place, and the focus then leaves the box, so that the next key
    // is not taken by it.
    EXPECT_EQ((*empty)->GetActiveTab()->mode, kinds.GetItemData(kinds.GetCount() - 1));
    EXPECT_FALSE(kinds.HasFocus());
}

// Each is clicked on a new page; whatever it opens is left by Escape.
TEST_F(Bars, HoldOnlyButtonsThatWork)
{
    int clicked = 0;
    const std::pair<Bar, ToolBarId> kBars[] = {{Bar::Standard, toolbar::Standard}, {Bar::Edit, toolbar::Edit}};
    for (const auto& [bar, id] : kBars) {
        for (const int command : GetBarCommands(id)) {
            // A fresh page for each button, since the one before may have changed or left it.
            ShowPage();
            // 0 names no command, so there is no button to look for.
            const BarItem* const item = command ? Get(bar).Find({command}) : nullptr;
            const bool isHandled = Frame().GetCommandFace({command}).isHandled;
            const bool isOfPanes = command >= cmd::PaneButtons.first && command <= cmd::PaneButtons.last;
            // Passes over commands that have no visible button, popup menus, and pane buttons that
            // the test pane does not handle.
            if (!item || item->isHidden || item->kind == BarItem::Kind::Popup || (isOfPanes && !isHandled)) continue;
            EXPECT_TRUE(isHandled) << command;
            bool isDone = false;
            const auto click = [&, which = bar] {
                Click(which, {command});
                isDone = true;
            };
            // Pressed only while the click has not returned, that is, while something it opened
            // still holds it. Otherwise Escape would go to the page.
            const auto escape = [&isDone] {
                if (!isDone) input::PressKey(VK_ESCAPE);
            };
            input::During({click, escape, escape}, [] {});
            ++clicked;
        }
    }
    // Without this the test would also pass if the loop skipped everything.
    EXPECT_GT(clicked, 20);
    // Nothing on this bar can be used here, so it stays down although it belongs to the bars shown
    // at first, and its command is not offered.
    EXPECT_FALSE(Get(Bar::Analysis).IsWindowVisible());
    EXPECT_FALSE(Frame().GetCommandFace(cmd::ShowAnalysisBar).isHandled);
}

TEST_F(Bars, FitTheScreen)
{
    for (const CSize size : {CSize{1280, 720}, CSize{1920, 1080}}) {
        Frame().MoveWindow({0, 0, size.cx, size.cy});
        Rest();
        input::SavePicture(Frame(), Format("tool bars %d", size.cx));
        // A bar narrower than its layout would cut off buttons.
        for (const Bar bar : {Bar::Standard, Bar::Edit})
            EXPECT_GE(Get(bar).GetClientRect().Width(), Get(bar).CalcFixedLayout(true).cx);
    }
}

TEST_F(Bars, AreTheSameAfterAFullScreenAndAfterTheNextStart)
{
    // Three departures from the defaults: one bar at another side, one hidden, and the easy menu
    // in place of the menu bar.
    Frame().DockBar(Get(Bar::Edit), CControlBar::Side::Left);
    Frame().ExecuteCommand(cmd::ShowStandardBar);
    Frame().ExecuteCommand(cmd::ShowEasyMenu);
    const auto expectAsLeft = [this] {
        EXPECT_EQ(Get(Bar::Edit).GetSide(), CControlBar::Side::Left);
        EXPECT_TRUE(Get(Bar::Edit).IsWindowVisible() && Get(Bar::EasyMenu).IsWindowVisible());
        EXPECT_FALSE(Get(Bar::Standard).IsWindowVisible() || Get(Bar::FullScreen).IsWindowVisible());
        EXPECT_FALSE(Frame().GetMenus().GetBar().IsWindowVisible());
    };
    input::SavePicture(Frame(), "easy menu");
    // Entering the full screen stores the arrangement before the bars go down.
    Frame().GetToolBars().SetFullScreen(CMainToolBars::FullScreen::WithBar);
    input::SavePicture(Frame(), "full-screen bar");
    EXPECT_FALSE(Get(Bar::Edit).IsWindowVisible());
    Frame().GetToolBars().SetFullScreen(CMainToolBars::FullScreen::No);
    expectAsLeft();

    // The program ends in a full screen this time, so the hidden bars must not be stored as his
    // choice.
    Frame().GetToolBars().SetFullScreen(CMainToolBars::FullScreen::Alone);
    Doc().SetModifiedLevel(ModifiedLevel::None);
    program.Restart();
    // Before the login the choice of the easy menu does not count yet; it comes back with Begin.
    EXPECT_TRUE(Frame().GetMenus().GetBar().IsWindowVisible()) << "it has the login";
    Begin();
    expectAsLeft();
}

TEST_F(Bars, TheCustomerMakesOneOfHisOwn)
{
    using Item = dialog::CustomBar;
    // The bar has no buttons yet, so its command is there but grey.
    EXPECT_FALSE(Frame().GetCommandFace(cmd::ShowCustomBar1).IsEnabled());
    // The sheet keeps a dialog for each page; the visible one is the page in front.
    const auto getPage = []() -> CDialog& {
        const auto isPage = [](CWnd* child) { return child->IsWindowVisible() && dynamic_cast<CDialog*>(child); };
        const std::vector<CWnd*> children = Dialog().GetChildren();
        return dynamic_cast<CDialog&>(**std::ranges::find_if(children, isPage));
    };
    const auto giveUp = [&getPage] {
        getPage().GetDlgItem(Item::Available)->SetFocus();
        input::PressKey(VK_ESCAPE); // ends the whole dialog, not its page
    };
    input::During({giveUp}, [this] { Frame().ExecuteCommand(cmd::CustomizeBars); });
    const auto edit = [&getPage] {
        const CDialog& page = getPage();
        CListBox& available = *page.GetDlgItem(Item::Available);
        const auto find = [&available](int command) {
            for (int row = 0; row < available.GetCount(); ++row)
                if (available.GetItemData(row) == command) return row;
            return -1;
        };
        EXPECT_EQ(find(cmd::TrendLine.value), -1) << "nobody draws one";
        const int place = find(cmd::LargerFont.value);
        // The 0 is added between two commands and can be added more than once.
        for (const int command : {cmd::SymbolEntryGroup.value, 0, cmd::SavePage.value, cmd::LargerFont.value}) {
            available.SetCurSel(find(command));
            page.GetDlgItem(Item::Add)->Click();
            // A command leaves the list when it is added, while 0 stays on offer.
            EXPECT_EQ(find(command) >= 0, command == 0);
        }
        page.GetDlgItem(Item::Remove)->Click();
        // Back among the others, one row higher than at first, because one of the two commands
        // still on the bar stood above it.
        EXPECT_EQ(find(cmd::LargerFont.value), place - 1);
        // The bar holds the symbol group, 0 and SavePage, with SavePage selected after the
        // removal. Two presses take it to the front; the third finds it there and changes nothing.
        for (int press = 0; press < 3; ++press)
            page.GetDlgItem(Item::Up)->Click();
        page.GetDlgItem(Item::TextBeside)->Click();
        input::SavePicture(Dialog(), "custom bars");
        Dialog().GetDlgItem(dialog::CustomizeBars::Ok)->Click();
    };
    input::During({edit}, [this] { Frame().ExecuteCommand(cmd::CustomizeBars); });
    const CustomBar expected{{cmd::SavePage.value, cmd::SymbolEntryGroup.value, 0}, CToolBar::Texts::Beside};
    // Read back from the settings, so this checks what Ok has stored and not what the sheet shows.
    EXPECT_TRUE(CustomBar::Load(Frame().GetRegConfig(), 0) == expected);

    Restart();
    input::SavePicture(Frame(), "custom bar");
    // The second bar is still empty and stays out of sight.
    EXPECT_FALSE(Get(Bar::Custom2).IsWindowVisible());
    ASSERT_TRUE(Get(Bar::Custom1).GetSymbolEditWindow());
    // The box may already hold a symbol, and the typed code has to replace it.
    Get(Bar::Custom1).GetSymbolEditWindow()->SelectAll();
    input::Type("2303");
    Click(Bar::Custom1, cmd::ChangeSymbol);
    EXPECT_EQ(GetSymbols(), "2303.TW 2303.TW A");
}
} // namespace
