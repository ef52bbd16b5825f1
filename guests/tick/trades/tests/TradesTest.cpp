/*
 * Checks the order of rows in the merged list, its scrolling, and the list of trial matches.
 * CModuleList feeds trades and marks straight to the feed's receiver and turns the rows into a
 * string that tests compare, while the last test runs the whole program.
 */
#include "RvProxy/testing/TestFeed.h"
#include "testing/Steps.h"
#include "tick/testing/LoneView.h"
#include "tick/testing/TickPage.h"
#include "tick/trades/DUDBaseWnd.h"
#include "tick/trades/TickStockSimulate.h"

#include <gtest/gtest.h>

namespace
{
constexpr const char* kStock = "0005.TW";

FeedSymbol MakeHongKongStock()
{
    FeedSymbol stock = MakeStock(kStock, "滙豐控股");
    stock.type = kTypeOtherStock;
    // This type and subtype make the list request the special records along with the trades.
    stock.subType = kSubHongKongStock;
    return stock;
}

// Of each row: the number of its trade, or the mark of a record; and how it is marked.
class CModuleList : public CLoneView<DUDBaseWnd>
{
public:
    CModuleList() : CLoneView({MakeHongKongStock()})
    {
        market.feed.SetQuote(kStock, {{field::ReferencePrice, 6000}});
        Show(kStock);
    }

    void AddTrades(int count)
    {
        // Numbers go on from earlier calls: trade 3 comes at 10:00:03 with a price of 6003.
        Ticks trades;
        for (int index = trades_; index < trades_ + count; ++index)
            trades.Add({{field::Time, 36'000 + index}, {field::Price, 6000 + index}, {field::Volume, 1}});
        Tell(tick::Trades, trades_, trades);
    }
    void AddMark(char mark, int trade)
    {
        Ticks marks;
        marks.Add({{field::Time, 36'000}, {field::Price, 5000}, {field::Mark, mark}, {field::MarkedTrade, trade}});
        Tell(tick::Marks, marks_, marks);
    }

    CString GetRows() const
    {
        CString rows;
        for (int row = 0; row < GetRowCount(); ++row) {
            const auto [kind, index] = GetEntry(row);
            // A trade prints its number and then its mark, if any, as in 0U; a record prints its
            // mark alone.
            const int mark = GetTickValue(row, field::Mark);
            if (kind == tick::Trades) rows += std::to_string(index);
            if (mark != kNoInt) rows += static_cast<char>(mark);
            rows += ' ';
        }
        return rows;
    }

private:
    // told is trades_ or marks_ itself: first the index at which the entries start, then moved on
    // by their count. The key must have them before the list is told to resume, or the rows would
    // be read too early.
    void Tell(int kind, int& told, const Ticks& entries)
    {
        market.feed.GetReceiver().OnTicks(kStock, kind, told, entries);
        told += entries.GetCount();
        const int count = told;
        EXPECT_TRUE(Await([&] { return GetCurrentStockAttr()->GetTickCurrentIndex(kind) == count; }));
        OnResumeUpdate();
    }

    int trades_ = 0;
    int marks_ = 0;
};

TEST(DUDBase, SpecialTradesStandBeforeTheTradeThatTheyBelongTo)
{
    CModuleList list;
    list.AddTrades(6);
    EXPECT_EQ(list.GetRows(), "0 1 2 3 4 5 ");
    // Record 0 of trade 5 sorts before the trade's own row. The U after it only marks trade 0, and
    // M, as record 2, stands behind D.
    list.AddMark('D', 5); // of a trade that is listed already
    list.AddMark('U', 0);
    list.AddMark('M', 5);
    EXPECT_EQ(list.GetRows(), "0U 1 2 3 4 D M 5 ");
    // Trade 7 is unknown as yet, so P stands behind 5 for now.
    list.AddMark('P', 7); // and of one that is still to come
    list.AddMark('D', kNoInt);
    EXPECT_EQ(list.GetRows(), "0U 1 2 3 4 D M 5 P D ");
    // Trade 6 slips in before P and trade 7 follows it. The D without a trade stays last, behind
    // 8.
    list.AddTrades(3);
    EXPECT_EQ(list.GetRows(), "0U 1 2 3 4 D M 5 6 P 7 8 D ");
}

TEST(DUDBase, WhoeverScrolledBackKeepsHisPlace)
{
    CModuleList list;
    list.AddTrades(300);
    EXPECT_EQ(list.GetVisibleTicks().back(), 299);
    list.AddTrades(1);
    EXPECT_EQ(list.GetVisibleTicks().back(), 300);

    // Once scrolled back, the list must show the same rows although five more arrive at the
    // bottom.
    SendMessage(list.GetSafeHwnd(), WM_VSCROLL(SB_PAGEUP, 0));
    const std::vector<int> seen = list.GetVisibleTicks();
    list.AddTrades(5);
    EXPECT_EQ(list.GetVisibleTicks(), seen);
    // There are no special records here, so trade 7 is also row 7, which must come into view once.
    list.OnInspectIndex(7);
    EXPECT_EQ(std::ranges::count(list.GetVisibleTicks(), 7), 1);
}

TEST(TrialMatches, AreListedForStocksAlone)
{
    CTickPage page;
    page.Open("2330.TW");
    auto& list = page.Choose<CTickStockSimulate>(tickview::TrialMatches);
    EXPECT_TRUE(Await([&] { return list.GetTickCount() > 0; }));
    // The last trial comes five seconds before the opening, at 8:59:55.
    EXPECT_EQ(list.GetTickValue(list.GetTickCount() - 1, field::Time), 9 * 3600 - 5);
    page.SavePicture("trial-matches");

    // The pane stays the same, so list still refers to the view, which must hide its button for a
    // future.
    page.Show("FITX*1.TF");
    page.Choose<CTickStockSimulate>(tickview::TrialMatches);
    EXPECT_FALSE(list.GetDlgItem(CTickTSWnd::kSortButton.value)->IsWindowVisible());
}
} // namespace
