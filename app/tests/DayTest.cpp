// A trader's day in the real program, and what he finds when he starts it again.
#include "LmProxy2/Queries.h"
#include "RvProxy/RvProxy.h"
#include "alerts/price/KyAlertMgr.h"
#include "app/App.h"
#include "bars/LineDownWnd.h"
#include "bars/MainStatusBar.h"
#include "clock/Clock.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "customer/Customer.h"
#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"
#include "panes/ToolKinds.h"
#include "program/FrameMgr.h"
#include "quote/QuotePaneWnd.h"
#include "quote/testing/TablePage.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tools.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "ta/charts/TAChartWnd.h"
#include "ta/pane/KChartPaneWnd.h"
#include "testing/FindWindow.h"
#include "testing/Steps.h"
#include "trade/frame/FrameTrading.h"
#include "trade/login/MgrLm2.h"
#include "trade/notices/TradeStatus.h"
#include "trade/quick/QuickTradeDlg.h"
#include "trade/reports/TradeReportPane.h"
#include "ui/Popup.h"

namespace
{
constexpr const char* kStock = "2330.TW";
constexpr int kMinute = 60'000;
// Nine o'clock in milliseconds of the day: 9 * 60 * 60,000 = 32,400,000.
constexpr house::Time kOpening{20261228, 9 * 60 * kMinute};
constexpr int kOwnRow = 2;
constexpr const char* kOwnSymbol = "2501.TW";
constexpr CRect kLadderPlace{30, 40, 730, 740};

// All that must outlast the program's end.
struct Belongings {
    // The caption of the first page tab, which shows on which page the program opened.
    CString page;
    std::vector<CString> symbols;
    std::vector<int> columns;
    std::vector<CString> alerts;
    std::vector<ToolDataItem> drawings;
    std::vector<CString> orders;
    std::vector<CString> fills;
    int held = 0;
};

// Each call of Live is one run of the program, and the static methods are the steps and readings
// within it. Several steps build on earlier ones: TradeFromTheLadder counts on the order of
// BuyFromTheList, and Look on all three orders of the day.
class Day : public testing::Test
{
protected:
    // The program from its start to its end; the market stands still until he moves its clock.
    static void Live(house::Time from, const std::function<void()>& day)
    {
        // Written before the app is constructed, so that this start finds it. The clock is padded
        // to six digits, so 90000 would become 090000, and speed 0 keeps the time where it is.
        ReplaceFile("ky.ini", Format("[Demo]\nTime=%d-%06d\nSpeed=0\n", from.date, from.Clock()));
        const auto live = [&day] {
            customer::AwaitMarket();
            Frame().SetWindowPlacement({.normal = {0, 0, 1600, 900}});
            day();
            // Closing the frames lets input::Run return; without it the run would not come to its
            // end and the exit code could not be checked.
            GetFrameMgr()->CloseAllMainFrames();
        };
        CkyApp app;
        EXPECT_EQ(input::Run(app, {customer::LogIn, live}), 0);
    }

    static CMainFrame& Frame() { return customer::GetFrame(); }
    template <class Pane>
    static Pane& FindPane()
    {
        // Searched anew at each try, because the active page may still be building its panes or
        // replacing them. The search covers only the active document, so the right page must be
        // open before the call.
        Pane* pane = nullptr;
        EXPECT_TRUE(Await([&] {
            pane = FindWindow<Pane>(*Frame().GetActiveChildDocument()->GetContentWindow());
            return pane && pane->IsReady();
        }));
        return *pane;
    }
    static CQuoteGridWnd& Grid() { return FindPane<CQuotePaneWnd>().GetGrid(0); }
    static CTradeReportPane& Reports()
    {
        CTradePaneManager& panes = CFrameTrading::Of(Frame())->GetTradePaneManager();
        return dynamic_cast<CTradeReportPane&>(*panes.GetPane(CTradePaneManager::Bar::Report)->GetChild());
    }
    static const CStockKey& Key()
    {
        const CStockKey& key = *StockMgr()->GetPoolStockKey(kStock);
        // The key itself must already be in the pool, which AwaitMarket saw to; only its quote may
        // still be on its way.
        EXPECT_TRUE(Await([&key] { return key.IsQuoteValid(); }));
        return key;
    }
    static void Drag(const CWnd& window, CPoint from, CPoint to)
    {
        // The second move happens with the button held down. Without it, press and release would
        // make a click at one point instead of a drag.
        input::Move(window, from);
        input::Press(window, from);
        input::Move(window, to);
        input::Release(window, to);
    }

    // --- What he does
    static void ArrangeTheList()
    {
        Frame().SetForegroundWindow();
        const auto middleOf = [](int column) { return Grid().GetHeaderCellRect(column).CenterPoint(); };
        // Changes the order of the columns, which Look later records. From here on a column is
        // found by its field and not by a fixed number.
        Drag(Grid(), middleOf(6), middleOf(3));
        // The click selects the row in which the typed symbol is to be inserted, so the wait below
        // expects it at exactly kOwnRow.
        input::Click(Grid(), Grid().GetCellRect(kOwnRow, 3).CenterPoint());
        input::Type(RvGetTradeID(kOwnSymbol));
        input::PressKey(VK_INSERT);
        EXPECT_TRUE(Await([] { return FindPane<CQuotePaneWnd>().GetRows()[kOwnRow].symbol == kOwnSymbol; }));
    }

    // Sets two alerts, 2 and 50 above the price, and moves the market on until one pops up.
    // Exactly one may come, so that the next start has both a triggered alert and a waiting one to
    // bring back.
    static void SetAnAlertThatComes()
    {
        Frame().SetMenuSymbol(CString(kStock) + "|1,abc");
        const auto add = [](double price) {
            // The fraction is cut off: a price of 1000.5 and a distance of 2 type "1002".
            input::Type(std::to_string(static_cast<int>(price)));
            input::PressKey(VK_RETURN);
            input::PressKey(VK_RETURN);
        };
        const double price = COrderUtil::GetPrice(Key(), field::Price);
        // The typing is handed to During because the command opens a dialog and the keys must
        // arrive while it is up.
        for (const double wanted : {price + 2, price + 50})
            input::During({[&] { add(wanted); }}, [] { Frame().ExecuteCommand(cmd::SymbolAlert); });
        // Goes from 9:01 to 9:59 at the latest and stops at the first popup.
        for (int minute = 1; minute < 60 && CPopup::GetShown().empty(); ++minute) {
            const int total = Key().GetField(field::TotalVolume);
            house::SetClock({kOpening.date, kOpening.millisecond + minute * kMinute}, 0);
            // A changed volume shows that the data of the new minute has arrived. Without this
            // wait the clock would run ahead of the prices, and several minutes could pass before
            // the popup is noticed.
            EXPECT_TRUE(Await([&] { return Key().GetField(field::TotalVolume) != total; }));
        }
        EXPECT_EQ(CPopup::GetShown().size(), 1U);
        input::SavePicture(Frame(), "day-alert");
    }

    static void DrawOnTheChart()
    {
        EXPECT_TRUE(Frame().GetSymbolInput().OpenSymbolPage(kStock, SymbolPage::Analysis));
        // Chart waits until the bars are loaded, so the size is taken and the line drawn on a
        // finished chart.
        CTAChartWnd& chart = Chart();
        const CRect room = chart.GetClientRect();
        FindPane<CKChartPaneWnd>().SetFocus();
        input::Settle();
        Frame().ExecuteCommand({cmd::DrawingTools.first + kTrendTool});
        // In a room of 900 by 600 this draws from (300, 150) to (450, 100).
        Drag(chart, {room.right / 3, room.bottom / 4}, {room.right / 2, room.bottom / 6});
        EXPECT_EQ(chart.GetDrawings().size(), 1U);
        input::SavePicture(Frame(), "day-drawing");
    }
    static CTAChartWnd& Chart()
    {
        CTAChartWnd* chart = nullptr;
        EXPECT_TRUE(Await([&] {
            // The chart window is fetched again at each try, and it counts only with bars in it
            // and no loading under way.
            chart = dynamic_cast<CTAChartWnd*>(FindPane<CKChartPaneWnd>().GetChartWnd());
            return chart && chart->GetAnalysis().GetBarCount() > 0 && !chart->GetAnalysis().IsLoading();
        }));
        return *chart;
    }

    // Runs an order and presses Enter while its question is open. The order has to bring up a
    // question, or the key has nothing to answer.
    static void Confirm(const std::function<void()>& order)
    {
        input::During({[] { input::PressKey(VK_RETURN); }}, order);
    }

    // At the bid of the list; then he follows the market, and has it.
    static void BuyFromTheList()
    {
        Frame().ExecuteCommand(cmd::GoHome);
        int column = 0;
        // ArrangeTheList has moved the columns, so the bid is looked up by its field. The list
        // must have such a column for the loop to end.
        while (Grid().GetColumnField(column) != field::BestBid)
            ++column;
        const double bid = COrderUtil::GetPrice(Key(), field::BestBid);
        // Double-clicks again until the order form has taken over the bid. The row is looked up by
        // symbol each time, since the inserted symbol has shifted the rows.
        EXPECT_TRUE(Await([&] { // the list may get its prices later
            const int row = FindPane<CQuotePaneWnd>().GetRows().FindRowOfSymbol(kStock);
            input::DoubleClick(Grid(), Grid().GetCellRect(row, column).CenterPoint());
            return CFrameTrading::Of(Frame())->GetVisibleTradeBar()->GetActiveTradeDlg()->GetOrder().Price == bid;
        }));
        // Two lots of 1000 shares, which is why the test expects the holding to grow by 2000.
        input::Type("2");
        // The inner Enter sends the order from the form, the one in Confirm answers the question
        // that follows.
        Confirm([] { input::PressKey(VK_RETURN); });
        EXPECT_TRUE(Await([] { return Reports().GetOrders().GetRowCount() == 1; }));

        // The waiting order is changed to a price at which a buyer is served, so it can be filled
        // although the clock stands still.
        const CString ask = std::to_string(static_cast<int>(COrderUtil::GetFitPrice(Key(), Lm_BS::Buy)));
        constexpr int kPrice = 2;
        CRevUvezudAzev& report = Reports().GetOrdersReport();
        const ReportCell cell = report.GetCell(0, Reports().GetOrders().GetQuery().Find(QuickColumn::Role::Buttons));
        const CPoint at = dynamic_cast<CVazRecItemButton&>(*cell.item).GetButtonRect(cell, kPrice).CenterPoint();
        // Two dialogs come one after the other: the first takes the new price, the second only
        // wants an Enter.
        input::During({[&ask] { input::Type(ask), input::PressKey(VK_RETURN); }, [] { input::PressKey(VK_RETURN); }},
                      [&] { input::Click(report, at); });
        EXPECT_TRUE(Await([] { // both lists
            const auto order = Reports().GetOrders().GetOrder(0);
            return order && !order->IsWorking && Reports().GetFills().GetRowCount() == 1;
        }));
        input::SavePicture(Frame(), "day-fill");
    }

    static CWnd& GetWindowOf(const CQuickTradeWnd& ladder) { return *ladder.GetParent(); }

    // Two orders below the market, of which he gives one up.
    static void TradeFromTheLadder()
    {
        CQuickTradeWnd& window = customer::OpenLadder(kStock);
        CQTPriceWnd& ladder = window.GetLadder();
        EXPECT_TRUE(Await([&] { return ladder.GetRows().GetCount() > 3; }));
        input::Settle();
        const auto at = [&](LadderCell cell, int below) {
            // Rows are counted downward from the centre, and the cell is fetched anew at each call
            // because the ladder may have changed meanwhile.
            return ladder.GetGrid().GetCell(ladder.GetRows().GetCentre() + below, kLadder5.Find(cell, Lm_BS::Buy));
        };
        for (const int below : {4, 6})
            Confirm([&] { input::DoubleClick(ladder.GetGrid(), at(LadderCell::Depth, below).rect.CenterPoint()); });
        const auto canCancel = [&] {
            return dynamic_cast<CQTReportItemButton&>(*at(LadderCell::Cancel, 4).item).IsShown();
        };
        // The cancel button in the row of the first order shows that the order has arrived and can
        // be given up.
        EXPECT_TRUE(Await(canCancel));
        input::SavePicture(window, "day-ladder");
        Confirm([&] { input::Click(ladder.GetGrid(), at(LadderCell::Cancel, 4).rect.CenterPoint()); });
        // The cancelled order keeps its row, so the list holds three: the one bought from the list
        // and the two from here.
        EXPECT_TRUE(Await([&] { return !canCancel() && Reports().GetOrders().GetRowCount() == 3; }));
        // Moved away from where it opened, so that the last check of the next start can tell a
        // remembered place from a default one.
        GetWindowOf(window).MoveWindow(kLadderPlace);
    }

    // --- What he sees
    static std::vector<CString> Read(CRevUvezudAzev& report)
    {
        std::vector<CString> rows;
        for (int row = 0; row < report.GetRowCount(); ++row) {
            CString& text = rows.emplace_back();
            // Only visible columns count, in the order shown; itemIndex leads from a column's
            // place to its cell.
            for (const auto& column : report.GetColumns().GetVisible())
                text += report.GetCellText(row, column->itemIndex) + " ";
        }
        return rows;
    }

    // Asks the trade server itself instead of reading a pane, and blocks for up to a minute. A
    // stock without a record counts as 0 shares.
    static int CountHeld()
    {
        const RequestPtr request = LmpRequest_QueryHolding(*DealMgr()->GetTSObject(), AccountKind::Securities);
        request->SetAccountInfo(DealMgr()->GetLastAccount(AccountKind::Securities).value());
        const auto holdings = LmpResult_QueryHolding(request->CallAndWait(kMinute));
        const auto found = std::ranges::find(*holdings, kStock, &LMP_HOLDING_RECORD::StockID);
        return found == holdings.end() ? 0 : found->Cash.today;
    }

    // Must be called with the chart page active, since the drawings are read before GoHome leaves
    // that page. At the second start this holds only if the program has reopened the page on which
    // it was closed.
    static Belongings Look()
    {
        Belongings all{.page = Frame().GetStatusBar().GetPageTabCaption(0)};
        all.drawings = {Chart().GetDrawings().begin(), Chart().GetDrawings().end()};
        Frame().ExecuteCommand(cmd::GoHome);
        const CQuoteRows& rows = FindPane<CQuotePaneWnd>().GetRows();
        for (int row = 0; row < rows.GetCount(); ++row)
            all.symbols.push_back(rows[row].symbol);
        for (int column = 0; column < Grid().GetColumnCount(); ++column)
            all.columns.push_back(Grid().GetColumnField(column));
        for (const auto& [symbol, conditions] : GetKyAlertMgr()->GetAlerts())
            for (const AlertCondition& condition : conditions)
                all.alerts.push_back(symbol + GetAlertText(condition) + condition.triggered);
        // The reports fill in the background, so rows are read only when all three orders are
        // there and no query is running.
        EXPECT_TRUE(Await([] { return Reports().GetOrders().GetRowCount() == 3 && !Reports().IsQuerying(); }));
        all.orders = Read(Reports().GetOrdersReport());
        all.fills = Read(Reports().GetFillsReport());
        all.held = CountHeld();
        return all;
    }
};

TEST_F(Day, IsThereAgainAtTheNextStart)
{
    // Declared outside both runs, so the second one starts in the folder that the first one left
    // behind.
    const CTestFolder folder;
    Belongings before;
    house::Time end;
    Live(kOpening, [&] {
        ArrangeTheList();
        SetAnAlertThatComes();
        const int held = CountHeld();
        BuyFromTheList();
        EXPECT_EQ(CountHeld(), held + 2000);
        TradeFromTheLadder();
        DrawOnTheChart();
        before = Look();
        // Look has ended on the home page. Going back to the chart makes that the page to be found
        // again, and Chart waits until it is complete before the program closes.
        Frame().GetSymbolInput().OpenSymbolPage(kStock, SymbolPage::Analysis);
        Chart();
        end = house::Now();
    });
    // Starts at the very time at which the first run ended, so that the market and the day's
    // trades are those he left.
    Live(end, [&] {
        const Belongings after = Look();
        input::SavePicture(Frame(), "day-next-start");
        EXPECT_EQ(after.page, before.page);
        EXPECT_EQ(after.symbols, before.symbols);
        EXPECT_EQ(after.columns, before.columns);
        EXPECT_EQ(after.alerts, before.alerts);
        EXPECT_TRUE(after.drawings == before.drawings);
        EXPECT_EQ(after.orders, before.orders);
        EXPECT_EQ(after.fills, before.fills);
        EXPECT_EQ(after.held, before.held);
        EXPECT_EQ(GetWindowOf(customer::OpenLadder(kStock)).GetWindowRect(), kLadderPlace);
    });
}

// Breaks first the line of the prices and then the trading, and checks that each comes back. The
// order and the fill made before must be in the reports once and unchanged afterwards.
TEST_F(Day, ABrokenLineIsSeenAndNothingIsDoubledOnceItIsBack)
{
    const CTestFolder folder;
    const auto obey = [](const char* command) { ReplaceFile("Demo\\Commands.txt", command); };
    Live(kOpening, [&] {
        Frame().SetForegroundWindow();
        BuyFromTheList();
        const std::vector<CString> orders = Read(Reports().GetOrdersReport()), fills = Read(Reports().GetFillsReport());

        const CWnd& lineDown = *Frame().GetDlgItem(CLineDownWnd::kID);
        obey("break 600");
        EXPECT_TRUE(Await([&] { return lineDown.IsWindowVisible(); }));
        // Taken while the line is down. The clock then moves on five minutes, so a larger volume
        // after the return proves that new data flows again.
        const int total = Key().GetField(field::TotalVolume);
        house::SetClock({kOpening.date, kOpening.millisecond + 5 * kMinute}, 0);
        obey("break 1");
        EXPECT_TRUE(Await([&] { return !lineDown.IsWindowVisible(); }));
        EXPECT_TRUE(Await([&] { return Key().GetField(field::TotalVolume) > total; }));

        const auto getStatus = [] { return Reports().GetDlgItem(CTradeReportCore::kStatus.value)->GetWindowText(); };
        const auto isTradingOff = [] { return Frame().GetStatusBar().FindPane(statuspane::Trading)->isDisabled; };
        // Trading is still on here, so the change awaited below comes from the command that
        // follows.
        EXPECT_FALSE(isTradingOff());
        obey("lose everything");
        EXPECT_TRUE(Await([&] { // the house obeys a little later; another click would give up the question
            if (!Reports().IsQuerying())
                dynamic_cast<CButton&>(*Reports().GetDlgItem(CTradeReportCore::kQuery.value)).Click();
            return isTradingOff();
        }));
        EXPECT_TRUE(Await([&] { return Find(getStatus(), CString(text::TradeServerSilent)) >= 0; }));
        input::SavePicture(Frame(), "day-no-trading");
        obey("lose nothing");
        // Both must hold: trading is on again, and the status begins with the fixed part of the
        // query time text, so a query has succeeded since.
        EXPECT_TRUE(Await([&] {
            GetMgrLm2()->GetTradeData(0).WakeTradeData(); // as it does by itself within a minute
            return !isTradingOff() && getStatus().starts_with(Format(text::QueryTime, ""));
        }));

        // Compared as whole texts, so a doubled row would show as well as a changed one.
        EXPECT_EQ(Read(Reports().GetOrdersReport()), orders);
        EXPECT_EQ(Read(Reports().GetFillsReport()), fills);
    });
}
} // namespace
