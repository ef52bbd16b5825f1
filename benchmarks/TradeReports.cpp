/*
 * Measures how orders and reports reach the screen: in a bare list, in the sorted trade screen, in
 * a full set of open windows, and for one cancelled order. Most of the benchmarks start with
 * MakeOrders, whose XML a local server gives as its answer. AskOrders points the trading plugin to
 * that server, asks through the test trader and returns the reply, which the benchmark hands to
 * its window. The matching of reports with orders is timed by itself, without server or window.
 */
#include "LmProxy2/LmProxy.h"
#include "benchmarks/BusyFeed.h"
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"
#include "core/HttpServer.h"
#include "testing/Steps.h"
#include "trade/frame/FrameTrading.h"
#include "trade/notices/ReportRows.h"
#include "trade/quick/QuickTradeWnd5.h"
#include "trade/reports/TradeReportPane.h"
#include "trade/testing/TestTrader.h"
#include "trade/views/QueryView.h"
#include "trade/views/QueryViews.h"

#include <chrono>

namespace
{
using namespace std::chrono_literals;
constexpr int kOrders = 10'000;

// The rows differ only in their numbers and times. An order is entered each second from 9:00:00,
// so row 3,661 has 10:01:01. The hour stays between 9 and 13, and from row 18,000 on the times
// begin again at 9:00:00, which the run with 50,000 orders reaches. The order number has five
// digits up to row 99,999.
CString MakeOrders(int count = kOrders)
{
    CString xml = "<Result ServerTime='20261228 133000'><Data>";
    for (int i = 0; i < count; ++i)
        xml += Format("<Row TDate='20261228' TT='0' StockID='2330' OT='0' PriceType='0' Price='580.5' Qoriginal='1000' "
                      "Qcurrent='1000' Qmatched='0' OrderNo='A%05d' OID='%d' AID='9A01-0000001' BS='B' CanCancel='Y' "
                      "CanModify='Y' State='30' CreateTime='20261228 %02d%02d%02d000'/>",
                      i,
                      i,
                      9 + i / 3600 % 5,
                      i / 60 % 60,
                      i % 60);
    return xml + "</Data></Result>";
}

// The report is virtual: it knows only the number of rows and asks through OnBeforeDraw for each
// cell that it is about to draw. The record fills that cell from rows_, so the cost of drawing
// depends on what is visible and not on the number of orders.
class CListWnd : public CWnd
{
public:
    CListWnd()
    {
        On(kReport, RN_BEFOREDRAW, &CListWnd::OnBeforeDraw);
        Create({.rect = {0, 0, 1280, 600}, .style = WS_POPUP | WS_VISIBLE});
        report_.Create(*this, kReport.value, GetClientRect());
        const int columns[] = {2, 3, 11, 4, 5, 6, 7, 13, 9, 10, 8, 0, 12, 16, 18};
        CCustomReportHeader::InitHeader(report_, CQuickQueryRec::MakeHeader(rows_.GetQuery(), columns));
    }
    // The window goes while the members still exist, since the body of a destructor runs before
    // they are destroyed. Drawing needs both record_ and rows_.
    ~CListWnd() override { DestroyWindow(); }

    int Show(const ResultPtr& reply)
    {
        rows_.OnQueryResult(reply, {});
        rows_.MarkNewRows();
        // The number of rows is handed over here, so this must come after OnQueryResult and again
        // for each new reply.
        report_.SetVirtualMode(record_, rows_.GetRowCount());
        report_.FitColumns(CXTPReportControl::Fit::Tight);
        input::Settle();
        // The caller compares this with the number of orders sent, so a list that stayed empty is
        // not taken for a fast one.
        return rows_.GetRowCount();
    }

private:
    static constexpr ControlId<CRevUvezudAzev> kReport{1};
    void OnBeforeDraw(const ReportCell& cell) { record_->PrepareItem(cell); }

    // Must stay above record_, which is built from it: members are initialised in the order of
    // their declaration.
    CQuickQueryList rows_{GetQuickQuery(AccountKind::Securities, QuickRows::Orders)};
    const std::shared_ptr<CQuickQueryRec> record_ =
        std::make_shared<CQuickQueryRec>(rows_, CQuickQueryRec::Decimals::All);
    CRevUvezudAzev report_;
};

// In a window of its own.
class Ladder : public CWnd
{
public:
    Ladder()
    {
        constexpr CRect kPlace{0, 0, 640, 690};
        Create({.rect = kPlace, .style = WS_POPUP | WS_VISIBLE});
        window_.Create(*this, 1);
        window_.MoveWindow(kPlace);
        window_.Init(CQTModeData5());
        window_.SetSymbol("2330.TW");
    }
    ~Ladder() override { DestroyWindow(); }

private:
    CQuickTradeWnd5 window_;
};

WebReply TellOrders(const WebRequest&) { return {.body = MakeOrders()}; }

ResultPtr AskOrders(CTestTrader& trader, const CHttpServer& server)
{
    // Set before the question is asked, so that it goes to the benchmark's own server.
    DealMgr()->GetTSObject()->GetPlugin().SetServers(server.GetAddress(), server.GetAddress(), {}, {});
    return trader.Ask(LmpRequest_QueryAll(*DealMgr()->GetTSObject(), AccountKind::Securities), AccountKind::Securities);
}

// From the reply to the screen.
void ListOrders(benchmark::State& state)
{
    const CHttpServer server(TellOrders);
    CTestTrader trader;
    // Asked once, before the loop. Neither the transfer nor the reading of the reply is part of
    // the time.
    const ResultPtr reply = AskOrders(trader, server);
    CListWnd list;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        if (list.Show(reply) != kOrders) state.SkipWithError("no orders");
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
}

const Comparison listing{"Reports: 10,000 orders are listed", 1, ListOrders, LetPass<100>, Comparison::Clock::Own};

// The same in the trade screen, in the order of their states or as they come.
template <bool isSorted>
void ShowOrders(benchmark::State& state)
{
    // The using declaration makes HandleResult accessible here. Taken as &View::HandleResult it is
    // still a pointer to a member of CQueryView, so it can be called on a view that is not a View.
    struct View : CQueryView {
        using CQueryView::HandleResult;
    };
    const CHttpServer server(TellOrders);
    CTestTrader trader;
    const ResultPtr reply = AskOrders(trader, server);
    const std::unique_ptr<CViewBase> made = MakeQueryView("CViewBruxQueryOrder", 0);
    auto& view = dynamic_cast<CQueryView&>(*made);
    view.Create(trader.GetFrame(), {});
    view.MoveWindow({0, 0, 1280, 600});
    view.ShowWindow(true);
    // Set once before the loop, so that each reply meets the same order: 1 sorts by the column, 0
    // leaves the rows as they come.
    view.GetReport().SetSortOrder(CQueryView::kButtons + 1, isSorted ? 1 : 0);
    for (auto _ : state) {
        (view.*&View::HandleResult)({{trader.GetAccount(AccountKind::Securities), reply}});
        input::Settle();
        if (view.GetReport().GetRowCount() != kOrders) state.SkipWithError("no orders");
    }
}

const Comparison sorting{
    "Reports: 10,000 orders in a sorted list, beside an unsorted one", 6, ShowOrders<true>, ShowOrders<false>};

// What the windows' thread works for a report, with trade screen, report bar and two ladders open.
template <int count>
double WorkForAReport()
{
    // The orders are made once and captured, so a request only copies the text.
    CHttpServer server([orders = MakeOrders(count)](const WebRequest&) { return WebReply{.body = orders}; });
    CTestTrader trader;
    DealMgr()->GetTSObject()->GetPlugin().SetServers(server.GetAddress(), server.GetAddress(), {}, {});
    CFrameTrading& trading = *CFrameTrading::Of(trader.GetFrame());
    trading.GetTradePaneManager().ShowBar(CTradePaneManager::Bar::Report, true);
    trading.ShowViewOf(Lm_DEAL::Stock, ViewKind::Query);
    const std::array<Ladder, 2> ladders;
    const AccInfo account = trader.GetAccount(AccountKind::Securities);
    // Posts the notice that the account's lists have changed, then lets the messages run so that
    // the windows can fetch and show them. A run that is not judged does not wait the 3 s.
    const auto tell = [&account] {
        LmpPostNotify({LmTradeNotify::Kind::Lists, CTestTrader::kService, account.kind, account.tradeID});
        RunFor(IsJudged() ? 3s : 0s);
    };
    // The first notice fills the windows and stays out of the count. Only the second, which meets
    // lists that are already full, is measured.
    tell();
    const double before = GetWorked(CLOCK_THREAD_CPUTIME_ID);
    tell();
    // Processor time of this thread alone, so the seconds spent waiting in tell add nothing.
    return GetWorked(CLOCK_THREAD_CPUTIME_ID) - before;
}

const Comparison growing{"Reports: one more among 50,000 orders, beside 1,000",
                         10,
                         MeasureOnce<WorkForAReport<50'000>>,
                         MeasureOnce<WorkForAReport<1'000>>,
                         Comparison::Clock::Own};

// He has cancelled all that he had, and the day's list tells of each what its report does not.
template <int count>
void CompleteReports(benchmark::State& state)
{
    ITSResultQueryOrder orders(count);
    std::vector<COrder> reports(count);
    for (int i = 0; i < count; ++i) {
        // The reports stand in the opposite order to the orders: with 2,000 of them, order 0
        // belongs to report 1,999. Looking through the list from its start for each report would
        // therefore show as time that grows with the square of the count.
        orders[i].OID = reports[count - 1 - i].OID = Format("20261228-%d", i);
        reports[i].ReportFlags = orderreport::Cancellation;
    }
    for (auto _ : state)
        CReportRows::Complete(reports, orders);
}

const Comparison completing{
    "Reports: 20,000 find their orders, beside 2,000", 30, CompleteReports<20'000>, CompleteReports<2'000>};

// From a cancellation to the row of its order, which only the pushed report can change: the middle one of some.
double CancelUntilShown()
{
    using Clock = std::chrono::steady_clock;
    constexpr int kSent = 20;
    CTestTrader trader;
    CTradePaneManager& panes = CFrameTrading::Of(trader.GetFrame())->GetTradePaneManager();
    panes.ShowBar(CTradePaneManager::Bar::Report, true);
    const auto& pane =
        dynamic_cast<const CTradeReportPane&>(*panes.GetPane(CTradePaneManager::Bar::Report)->GetChild());
    // Whether the row can be ticked tells both that a new order has arrived and that its
    // cancellation has.
    const auto isWorking = [&pane](const COrder& order) {
        return pane.GetOrders().CanTick(pane.GetOrders().FindRow(order.OID));
    };
    std::vector<double> times;
    for (int sent = 0; sent < kSent; ++sent) {
        COrder order = trader.MakeOrder("2303.TW", Lm_BS::Buy, 1000);
        // An order that is refused gives the greatest possible time, so the failure cannot pass
        // for a quick answer.
        if (CTestTrader::Send(order).accepted != 1) return std::numeric_limits<double>::max();
        // The row must be there before the clock starts, or the wait for the new order would count
        // as well.
        while (!isWorking(order))
            input::Settle();
        const auto start = Clock::now();
        CTestTrader::Send(order, AUTH_OPTION::Cancel);
        while (isWorking(order))
            input::Settle();
        times.push_back(std::chrono::duration<double>(Clock::now() - start).count());
    }
    std::ranges::sort(times);
    // The eleventh of the 20 sorted times, the upper one of the two in the middle. A single slow
    // cancellation does not change the result much.
    return times[kSent / 2];
}

const Comparison reporting{
    "Reports: a pushed report changes its row", 1, MeasureOnce<CancelUntilShown>, LetPass<250>, Comparison::Clock::Own};
} // namespace
