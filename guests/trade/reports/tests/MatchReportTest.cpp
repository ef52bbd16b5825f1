// Whoever may watch accounts sees their reports in a bar and in panes.
#include "base/AppSettings.h"
#include "base/LoginInfo.h"
#include "directory/Customers.h"
#include "frame/MainFrame.h"
#include "frame/ScreenModes.h"
#include "frame/Workspaces.h"
#include "kyTrade/OrderUtil.h"
#include "menus/MainMenus.h"
#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/PageFiles.h"
#include "pages/PageViewWnd.h"
#include "program/Customer.h"
#include "resources/commands/Frame.h"
#include "resources/commands/TradeReports.h"
#include "resources/commands/Trading.h"
#include "resources/dialogs/Panes.h"
#include "resources/dialogs/TradeReports.h"
#include "resources/texts/Frame.h"
#include "resources/texts/TradeLogin.h"
#include "resources/texts/TradeReports.h"
#include "services/KywMgr.h"
#include "testing/Steps.h"
#include "trade/login/MgrLm2.h"
#include "trade/notices/TradeStatus.h"
#include "trade/reports/match/MatchReportBarWnd.h"
#include "trade/reports/match/MatchReportColor.h"
#include "trade/reports/match/MatchReportLink.h"
#include "trade/reports/match/MatchReportModeData.h"
#include "trade/reports/match/MatchReportPaneWnd.h"
#include "trade/testing/TestTrader.h"
#include "ui/Popup.h"

namespace
{
using Rec = CMatchReportRec;

// Builds a stock line whose fields have fixed widths, so a longer value would shift all that
// follow. 2330 is filled with blanks to six places, a price of 58050 is written as 00058050 and
// means 580.50, and a time of 93001 becomes 093001. The side is fixed: each of these lines is
// about buying.
CString MakeStockLine(const char* event, const char* session, const char* credit, int price, int quantity, int time,
                      int number, const char* code = "2330")
{
    return Format("10%s000000100A01%s%sB%-6s%08d%08d%14s20261228%06d%08d",
                  event,
                  session,
                  credit,
                  code,
                  price,
                  quantity,
                  "",
                  time,
                  number);
}

// Builds a line with two legs, the near one sold and the far one bought, two of each. The time
// stands in it as 093000, which a test below replaces by another, so no other field may contain
// these digits.
CString MakeSpreadLine(const char* event, const char* near, const char* far, int first, int second)
{
    return Format("11F%s000000100A02BLR0%-10sS%010d%-10sB%010d%04d%5s2026122809300000000007",
                  event,
                  near,
                  first,
                  far,
                  second,
                  2,
                  "");
}

// A customer who trades as demo and, by his verification, may also watch accounts over a channel
// for stocks and one for futures.
struct Watcher : testing::Test, CTestTrader {
    Watcher() : CTestTrader("")
    {
        // The right to watch is set before Restart and LogIn, so that the program starts with it.
        GetProgram().GetLoginData().verification = {
            .branch = house::kBranch,
            .id = "sales",
            .mode = 1,
            .server = "house",
            .channels = {{.name = house::kStockChannel, .key = 1}, {.name = house::kFuturesChannel, .key = 2}}};
        GetProgram().Restart();
        GetProgram().LogIn("2330.TW");
        LogIn("demo");
    }
    // Asked for at each call, so that no test holds on to a frame from before a Restart.
    CMainFrame& Frame() { return GetProgram().GetFrame(); }
    CFrameMatchReports& Part() { return *Frame().FindPart<CFrameMatchReports>(); }
};

TEST_F(Watcher, EachLineSaysWhatHappened)
{
    GetKey("2330.TW");
    // Each row has a line and the event, side, price and quantity expected from it. 58050 is shown
    // as 580.50, 1200 with its separator as 1,200, a price of 0 as a market price, and 37 in the
    // line of session 2 as @37.
    const std::tuple<CString, CString, CString, CString, CString> lines[] = {
        {MakeStockLine("01", "0", "0", 58050, 3, 93001, 1), "委", "委买(现)", "580.50", "3"},
        {MakeStockLine("88", "0", "3", 58000, 1200, 93001, 2), "成", "买进(资)", "580.00", "1,200"},
        {MakeStockLine("04", "2", "0", 0, 37, 93001, 3), "删", "委买(现)", "市价", "@37"},
    };
    for (const auto& [line, event, side, price, quantity] : lines) {
        // The kind of line is settled first; with a wrong one the checks of its fields would mean
        // nothing.
        ASSERT_EQ(GetMatchLine(line), MatchLine::Stock);
        Rec report;
        EXPECT_TRUE(report.ParseStock(line));
        EXPECT_EQ(std::tuple(report.GetEventText(), report.sideText, report.priceText, report.quantityText),
                  std::tuple(event, side, price, quantity));
        // The builder fixes these for all three lines. In its 000000100A01 the first seven digits
        // are the account and the rest is the order number; the symbol gains its market, and 93001
        // reads 09:30:01.
        EXPECT_EQ(std::tuple(report.symbol, report.account, report.orderNo, report.timeText),
                  std::tuple("2330.TW", "0000001", "00A01", "09:30:01"));
    }
    // Two lines of equal length: session 7 makes the one broken, session 3 makes the other too
    // short.
    EXPECT_EQ(GetMatchLine(MakeStockLine("01", "7", "0", 1, 1, 1, 1)), MatchLine::Broken);
    EXPECT_EQ(GetMatchLine(MakeStockLine("01", "3", "0", 1, 1, 1, 1)), MatchLine::TooShort);

    // Half points are not lost.
    Rec spread;
    EXPECT_TRUE(spread.ParseFutOptSpread(MakeSpreadLine("88", "NEAR", "FAR", 8300, 12500)));
    // The price is that of the bought leg less that of the sold one, in thousandths: 12500 - 8300
    // = 4200, shown as 4.2.
    EXPECT_EQ(std::pair(spread.priceText, spread.name), std::pair(CString("4.2"), CString("NEAR卖/FAR买")));
}

TEST_F(Watcher, TheListKeepsTheNewestAndEachReportOnce)
{
    CMatchReportStore store;
    const auto add = [&store](int time, int number) {
        Rec report;
        report.ParseStock(MakeStockLine("88", "0", "0", 58000, 1, time, number));
        store.Add(report);
    };
    // Fills the store to its limit with one report a second from 10:00:00 on. Second 75 gives
    // 100000 + 100 + 15 = 100115, that is 10:01:15. Minutes are not carried into hours, so the
    // limit has to stay within 3600 for these times to be real ones.
    for (int second = 0; second < CMatchReportStore::kMost; ++second)
        add(100000 + second / 60 * 100 + second % 60, second);
    add(100000, 0);     // again
    add(90000, 1);      // older than all
    add(110000, 5'000); // newer
    add(110000, 5'001); // and one beside it
    // The store was full already. The repeated report and the older one change nothing, and the
    // two newer ones push out sequences 0 and 1, so the last one left is 2. Of two reports with
    // the same time the higher sequence stands in front.
    EXPECT_EQ(store.GetCount(), CMatchReportStore::kMost);
    EXPECT_EQ(std::pair(store.GetAt(0)->sequence, store.GetAt(1)->sequence), std::pair(5'001, 5'000));
    EXPECT_EQ(store.GetAt(store.GetCount() - 1)->sequence, 2);

    // One trading day has the evening before and the hours after midnight.
    store.Clear();
    for (const char* const time : {"235959", "000001"}) {
        Rec report;
        report.ParseFutOptLeg(Replace(MakeSpreadLine("88", "NEAR", "FAR", 1, 1), "093000", time), 0);
        store.Add(report);
    }
    // As a number 000001 is far below 235959, and yet it is the later report and stands in front.
    // Both lines carry sequence 7, so this also fails if the second is taken for a repetition of
    // the first.
    EXPECT_EQ(store.GetAt(0)->time, 1);
}

TEST(MatchReportColor, BuyingAndSellingDifferInEverySchemeAndOthersAreBlack)
{
    CMatchReportColor color;
    // Kinds 0 to 5 have colors of their own; 6, tried below, lies beyond them and gives black even
    // for a purchase.
    for (int kind = 0; kind < 6; ++kind) {
        color.SetColorSetKind(kind);
        EXPECT_NE(color.GetCellColor(CMatchReportColor::Kind, Rec::Bought),
                  color.GetCellColor(CMatchReportColor::Kind, Rec::Sold));
        EXPECT_EQ(color.GetCellColor(CMatchReportColor::Query, Rec::Bought), RGB(0, 0, 0));
    }
    // The last kind of the loop, 5, is still set here.
    EXPECT_EQ(color.GetCellColor(CMatchReportColor::Price, Rec::Bought), RGB(98, 98, 98));
    color.SetColorSetKind(6);
    EXPECT_EQ(color.GetCellColor(CMatchReportColor::Kind, Rec::Bought), RGB(0, 0, 0));
}

// Looks among the direct children first and then inside those that are visible, so a control on a
// hidden tab is passed over. The cast skips a window that has the id but another type. Null if
// there is none.
template <class Control>
Control* Find(CWnd& window, ControlId<Control> id)
{
    if (auto* const control = dynamic_cast<Control*>(window.GetDlgItem(id.value))) return control;
    for (CWnd* const child : window.GetChildren())
        if (Control* const found = child->IsWindowVisible() ? Find(*child, id) : nullptr) return found;
    return nullptr;
}

TEST_F(Watcher, TheirWorkspaceHasABarInsteadOfTheMenus)
{
    CWorkspaces& workspaces = Frame().GetWorkspaces();
    const auto getTools = [this]() -> CMatchReportToolBar& {
        for (CControlBar* const bar : Frame().GetBars())
            if (auto* const tools = dynamic_cast<CMatchReportToolBar*>(bar)) return *tools;
        // The lambda returns a reference and so can't answer with null; the exception ends the
        // test with a reason.
        throw std::runtime_error("there is none");
    };
    const auto click = [&](CommandId button) {
        // The buttons learn their state from this message, which otherwise comes only when the
        // program is idle; a click before it could meet a button that is still disabled.
        SendMessage(getTools().GetSafeHwnd(), WM_IDLEUPDATECMDUI());
        const CRect rect = getTools().GetItemRect(button);
        EXPECT_FALSE(rect.IsEmpty()) << button.value;
        input::Click(getTools(), rect.CenterPoint());
        input::Settle();
    };
    Frame().SetWindowPlacement({.normal = {0, 0, 1280, 720}});
    // Full screen is turned on first, to show that this workspace ends it and takes the command
    // away.
    Frame().ExecuteCommand(cmd::FullScreen);
    ASSERT_TRUE(workspaces.SwitchWorkspace(kReportSlot));
    SendMessageToDescendants(Frame().GetSafeHwnd(), WM_IDLEUPDATECMDUI());
    input::Settle();
    EXPECT_FALSE(Frame().GetScreenModes().GetScreenMode() != ScreenMode::Normal ||
                 Frame().GetCommandFace(cmd::FullScreen).IsEnabled());
    EXPECT_TRUE(getTools().IsWindowVisible() && !Frame().GetMenus().GetBar().IsWindowVisible());

    auto& view = dynamic_cast<CPageViewWnd&>(*workspaces.GetActiveContent());
    auto& pane = dynamic_cast<CMatchReportPaneWnd&>(*view.GetActivePaneWnd());
    auto& list = dynamic_cast<CMatchReportListWnd&>(*pane.GetDlgItem(9191));
    const auto mayTurn = [this](CommandId command) { return Frame().GetCommandFace(command).IsEnabled(); };
    EXPECT_FALSE(mayTurn(cmd::NextReport)) << "it shows none yet";
    // All have the same time and differ by number only; 200 are far more than the window has room
    // for, so there are pages to turn.
    for (int number = 0; number < 200; ++number) {
        Rec report;
        report.ParseStock(MakeStockLine("88", "0", "0", 58000, 1, 100000, number));
        list.GetStore().Add(report);
    }
    // The reports went straight into the store, so the list has to be told to look at it.
    list.ShowRows();
    EXPECT_TRUE(mayTurn(cmd::NextReport) && !mayTurn(cmd::PreviousReport) && !mayTurn(cmd::FirstReport));
    click(cmd::NextReport);
    // The size of a page is measured by the first click and not assumed, since it depends on font
    // and window.
    const int page = list.GetTopRow();
    click(cmd::NextReport);
    EXPECT_EQ(list.GetTopRow(), 2 * page);
    click(cmd::PreviousReport);
    EXPECT_EQ(list.GetTopRow(), page);
    // With the highest number this one goes to the front and moves all others down by one. The top
    // row has to follow from page to page + 1, so that the same report stays under his eyes.
    Rec late;
    late.ParseStock(MakeStockLine("88", "0", "0", 58000, 1, 100000, 200));
    list.GetStore().Add(late);
    list.ShowRows();
    EXPECT_EQ(list.GetTopRow(), page + 1) << "he goes on reading";
    click(cmd::FirstReport);
    // That page is above 0 is checked too, because in a list that never scrolled the jump back to
    // row 0 would prove nothing.
    EXPECT_EQ(std::pair(list.GetTopRow(), page > 0), std::pair(0, true));
    input::SavePicture(Frame(), "match-workspace");
    list.MoveWindow({0, 0, 300, 1}); // without room for a row
    list.SetFocus();
    input::PressKey(VK_END);
    // Even without room for a single row, End makes the last report the top row, and then there is
    // no next page.
    EXPECT_EQ(list.GetTopRow(), list.GetStore().GetCount() - 1);
    EXPECT_FALSE(mayTurn(cmd::NextReport));

    click(cmd::StockReport);
    EXPECT_EQ(workspaces.GetActiveChildIndex(), kReportSlot);
    // The slot is still the same, but its content is no longer a page; view, pane and list from
    // above are not used after this.
    EXPECT_FALSE(dynamic_cast<CPageViewWnd*>(workspaces.GetActiveContent()));
    input::SavePicture(Frame(), "match-workspace-report");
    // The way back is there also for a customer who does not trade himself.
    LogOut();
    input::Settle();
    EXPECT_TRUE(getTools().GetItemRect(cmd::StockReport).IsEmpty());
    EXPECT_FALSE(getTools().GetItemRect(cmd::ReportMenu).IsEmpty());
    workspaces.SwitchWorkspace(0);
    EXPECT_TRUE(!getTools().IsWindowVisible() && Frame().GetMenus().GetBar().IsWindowVisible());
}

TEST_F(Watcher, HisBarIsOfferedWithHisFirstLoginAndNotLeftToTheNextCustomer)
{
    // Menus too take their state from this message, so it is sent before the command is looked
    // for.
    SendMessageToDescendants(Frame().GetSafeHwnd(), WM_IDLEUPDATECMDUI());
    EXPECT_TRUE(CMenu(Frame().GetMenus().GetMenu()).Find(cmd::ShowMatchReportBar));
    Frame().ExecuteCommand(cmd::ShowMatchReportBar);
    input::Settle();
    EXPECT_TRUE(Part().GetBar().IsShown());
    input::SavePicture(Frame(), "match-bar-without-accounts");
    // He leaves with his bar shown and his workspace open, the state from which most could remain.
    ASSERT_TRUE(Frame().GetWorkspaces().SwitchWorkspace(kReportSlot));
    // Without verification the next customer has no right to watch, and the bar must stay away
    // although it was shown until the Restart.
    GetProgram().GetLoginData().verification = {};
    GetProgram().Restart();
    GetProgram().LogIn("2330.TW");
    EXPECT_FALSE(Part().GetBar().IsShown());
}

TEST_F(Watcher, AccountsAreVerifiedOnceForTheBarAndThePages)
{
    const std::vector<CString> accounts{"0000001"};
    const CSettingsKey settings = Frame().GetRegConfig().GetKey("Setting");
    CMatchReportModeData bar, pages;
    bar.SetAccounts(accounts);
    bar.SaveToRegistry(settings);
    // The settings of the pages are read from what the bar has saved, without its own object being
    // passed on.
    pages.LoadMatchReportSettings();
    EXPECT_EQ(pages.GetAccounts(), accounts);

    // Saving an empty list must not wipe out accounts that have been verified: a third object
    // still reads the former ones.
    bar.SetAccounts({});
    bar.SaveToRegistry(settings);
    CMatchReportModeData later;
    later.LoadFromRegistry(settings);
    EXPECT_EQ(later.GetAccounts(), accounts);

    // He sees the bar while he enters them in the page.
    CWorkspaces& workspaces = Frame().GetWorkspaces();
    ASSERT_TRUE(workspaces.SwitchWorkspace(kReportSlot));
    auto& view = dynamic_cast<CPageViewWnd&>(*workspaces.GetActiveContent());
    Frame().ExecuteCommand(cmd::ShowMatchReportBar);
    const CWnd& reports = *Part().GetBar().GetDlgItem(9231);
    EXPECT_FALSE(reports.IsWindowVisible());
    // The accounts are given to the pane alone; that the reports in the bar appear as well shows
    // that it takes them over.
    view.GetActivePaneWnd()->ApplyModeSetting(later);
    EXPECT_TRUE(reports.IsWindowVisible());
}

// It is no line of a trade login, which a representative need not have.
TEST_F(Watcher, TheLineOfWatchedAccountsHasItsLightAndItsEndIsTold)
{
    LogOut();
    const auto shows = [](TextId state) {
        // The state changes some time after its cause, so it is awaited and not read once.
        return Await([&] { return GetMgrLm2()->GetStatus().GetReportStateText() == CString(state); });
    };
    const auto isTold = [](TextId words) {
        // The words stand in a child window of the popup, not in its own title, so the children of
        // all popups are searched.
        return std::ranges::any_of(CPopup::GetShown(), [&](const CPopup* popup) {
            return std::ranges::any_of(popup->GetChildren(), [&](const CWnd* child) {
                return child->GetWindowText().find(CString(words)) != CString::npos;
            });
        });
    };
    GetBrokerage().BreakReports(600'000);
    // That something does not appear can't be awaited, so a wrong notice is given time to come up
    // before the checks.
    input::Settle();
    EXPECT_TRUE(shows(text::NotConnected)) << "he watches nobody";
    EXPECT_FALSE(isTold(text::ReportLineLost));
    GetBrokerage().BreakReports(0);

    CMatchReportModeData settings;
    settings.SetAccounts({"0000001"});
    CMatchReportLink link;
    // Connect is tried again until it succeeds.
    ASSERT_TRUE(Await([&] { return link.Connect(settings); })); // once his rights are known
    EXPECT_TRUE(shows(text::Connected));
    GetBrokerage().BreakReports(600'000);
    EXPECT_TRUE(shows(text::Connecting));
    // Not awaited: the popup has to be there as soon as the state has changed.
    EXPECT_TRUE(isTold(text::ReportLineLost));
    // With 0 the break is over, and the link has to recover without another call of Connect.
    GetBrokerage().BreakReports(0);
    EXPECT_TRUE(shows(text::Connected));
    EXPECT_TRUE(isTold(text::ReportLineIsBack));
    link.Disconnect();
    // A line ended on purpose is not connected, while a broken one above was connecting.
    EXPECT_TRUE(shows(text::NotConnected));
}

// While one account is verified another is typed: only the verified one gets in.
TEST_F(Watcher, VerifiedAccountsReportInTheBarAndInAPane)
{
    using Page = dialog::MatchAccountPage;
    // The result is dereferenced at once, so the control must be in the active window and not on a
    // hidden tab. That is why the steps below turn to the page of accounts before they use its
    // controls.
    const auto get = [](auto id) -> auto& { return *Find(*GetActiveWindow(), id); };
    const auto awaitText = [&](TextId text) {
        EXPECT_TRUE(Await([&] { return get(Page::Status).GetWindowText() == CString(text); }));
    };
    Frame().SetWindowPlacement({.normal = {0, 0, 1280, 720}});
    // These steps run while the dialog is open that the command at the end brings up; the click on
    // Ok closes it and lets the test go on.
    input::During({[&] {
                      get(dialog::PaneSettings::Tabs).SetFocus();
                      input::SavePicture(*GetActiveWindow(), "match-settings");
                      input::PressKey(VK_RIGHT);
                      GetAppSettings().edition = 4; // without this right
                      get(Page::Add).Click();
                      EXPECT_EQ(get(Page::Status).GetWindowText(), CString(text::VerifyNotOffered));
                      GetAppSettings().edition = 1;
                      get(Page::Account).SetFocus();
                      input::Type("1");
                      input::PressKey(VK_RETURN);
                      EXPECT_TRUE(get(Page::Password).HasFocus());
                      input::Type("wrong");
                      input::PressKey(VK_RETURN);
                      awaitText(text::VerifyWrongPassword);
                      get(Page::Password).SetWindowText("demo");
                      get(Page::Add).Click();
                      get(Page::Account).SetWindowText("0000002");
                      // The answer comes for the account that was sent off, though the field has
                      // held another one since.
                      EXPECT_TRUE(Await([&] { return get(Page::Accounts).GetItemCount() == 1; }));
                      // The 1 typed above has been filled up to seven digits.
                      EXPECT_EQ(get(Page::Accounts).GetItemText(0, 0), "0000001");
                      input::SavePicture(*GetActiveWindow(), "match-accounts");
                      get(dialog::PaneSettings::Ok).Click();
                  }},
                  [&] { Frame().ExecuteCommand(cmd::MatchReportBarSettings); });
    CMatchReportBarWnd& bar = Part().GetBar();
    EXPECT_TRUE(bar.IsShown());

    COrder stock = MakeOrder("2330.TW", Lm_BS::Buy, 3000, COrderUtil::GetFitPrice(GetKey("2330.TW"), Lm_BS::Buy));
    COrder future = MakeOrder(GetKey("FIMTXN*1.TF").GetReadID(), Lm_BS::Sell, 2);
    Send(stock);
    Send(future);
    // An order can report its entry and each of its fills, so the exact number is open and only a
    // least one is awaited.
    ASSERT_TRUE(Await([&] { return bar.GetStore().GetCount() >= 3; }));

    // A page with one pane is built by hand, saved and opened by its link, so that the pane gets
    // its accounts from the file and not from the dialog above.
    PageModel pages;
    CPaneDescriptor& tab = *pages.pages.emplace_back()->panes.emplace_back()->tabs.emplace_back();
    tab.rect = {1, 1, 999, 999};
    tab.mode = pane::MatchReport;
    auto& stored = static_cast<CMatchReportModeData&>(*tab.NeedModeData(pane::MatchReport));
    stored.init = true;
    stored.SetAccounts({"0000001"});
    ASSERT_TRUE(SavePageFile("User\\Page\\match.kyp", pages, PagePlace::User));
    Frame().OpenLink("page://User\\Page\\match.kyp");
    auto& view = dynamic_cast<CPageViewWnd&>(*Frame().GetActiveChildDocument()->GetContentWindow());
    auto& pane = dynamic_cast<CMatchReportPaneWnd&>(*view.GetActivePaneWnd());
    // The pane comes later than the orders and still has to catch up with all that the bar has
    // received.
    ASSERT_TRUE(Await([&] { return pane.GetStore().GetCount() == bar.GetStore().GetCount(); }));
    input::SavePicture(Frame(), "match-table");
    pane.ExecuteCommand(cmd::MatchReportsAsTicker);
    input::Settle();
    auto& ticker = dynamic_cast<CMatchReportMarqueeWnd&>(*pane.GetDlgItem(9194));
    // The ticker is moved by hand, so the test need not wait for its timer.
    for (int step = 0; step < 700; ++step)
        ticker.Tick();
    EXPECT_GE(ticker.GetItems().size(), 3U);
    input::SavePicture(Frame(), "match-ticker");

    CMsgSymbol rows({house::kStockChannel, "0000001"}, {});
    const int count = LmGetMsgSymbolCount(house::kStockChannel, "0000001");
    // Rows are counted from 1, and there must be more than one for the comparison below to say
    // anything.
    ASSERT_TRUE(count > 1 && rows.UpdateData(1, count));
    CMatchReportFeed feed;
    std::set<int> lines;
    for (int times = 0; times < 2; ++times) // another window has asked for them
        feed.ImportMessage(rows);
    for (int number = 0; number < count; ++number)
        lines.insert(feed.Next().line);
    // The set drops repeated line numbers, so its size reaches count only if that many reports
    // came from different rows.
    EXPECT_EQ(std::ssize(lines), count);

    // The server ends its channels over night, and begins the next day's without the rows of this one.
    GetServices()->GetMgrMsg().DisconnectBus();
    // Not awaited: both stores have to be empty as soon as the channels have ended.
    EXPECT_EQ(std::pair(pane.GetStore().GetCount(), bar.GetStore().GetCount()), std::pair(0, 0));

    // The page stays when he logs out. Whoever may watch the same accounts sees their reports too.
    GetServices()->GetMgrKys().Logout();
    // The name is the id from the verification in the fixture.
    GetLoginInfo().userName = "sales";
    TakeCustomer("other", {});
    // The pane is still the one from before the logout, so its window must have lived through the
    // change of customer, but without the rows of the former one.
    EXPECT_EQ(pane.GetStore().GetCount(), 0);
    GetProgram().LogIn("2330.TW");
    // The store was empty, so these reports have been fetched anew after the login.
    EXPECT_TRUE(Await([&] { return pane.GetStore().GetCount() >= 3; }));
}
} // namespace
