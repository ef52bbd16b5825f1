/*
 * Runs the block trade views inside a real page and checks what they show. ShowType stores a type
 * in the pane's mode data, tells the table that its settings changed and waits for rows, so a
 * check that follows can read cells at once. The other tests open a page of four tables, reverse
 * the order by the button, leave the type out, or switch the setting for makers of pages on and
 * look at both faces. Pictures are saved along the way.
 */
#include "RvProxy/BlockTrades.h"
#include "base/AppSettings.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "testing/FindWindow.h"
#include "testing/Steps.h"
#include "tick/blocks/TickHTCTableWnd.h"
#include "tick/blocks/TickHTSTableWnd.h"
#include "tick/pane/ViewKinds.h"
#include "tick/testing/TickPage.h"
#include "tick/views/DetailFields.h"

#include <gtest/gtest.h>

namespace
{
using Table = CTickHTCTableWnd;

Table& ShowType(CTickPage& page, int type)
{
    auto& table = page.Choose<Table>(tickview::CombinedBlockTrades);
    page.GetPane().GetModeData()->htType = type; // as a page stores it
    table.OnSettingsChanged();
    // Two rows at least, because the checks of orders and legs read rows 0 and 1 as soon as this
    // returns.
    EXPECT_TRUE(Await([&] { return table.GetTickCount() > 1; })) << type;
    page.SavePicture("tick_blocks_" + std::to_string(type));
    return table;
}

TEST(BlockTrades, APageShowsTheOrdersOrTradesThatItIsMadeFor)
{
    CTickPage page;
    page.Open("FITX*1.TF");
    const CStaticKey near("FITX*1.TF"), next("FITX*2.TF");

    const Table& orders = ShowType(page, Table::Orders);
    EXPECT_EQ(orders.GetCell(0, field::ID).text, near.GetName());
    EXPECT_EQ(orders.GetCell(1, field::ID).text, next.GetName());
    EXPECT_LT(orders.GetTickValue(0, field::BestBid), orders.GetTickValue(0, field::BestAsk));

    const Table& legs = ShowType(page, Table::LegOrders);
    EXPECT_EQ(legs.GetCell(0, field::QueueSide).text, "买");
    EXPECT_EQ(legs.GetCell(1, field::QueueSide).text, "卖");
    // Ticks 0 and 1 share a ground, 2 and 3 have the other, 4 and 5 the first again. Read
    // backwards, 5 and 4 still stay together.
    EXPECT_EQ(legs.GetBands({0, 1, 2, 3, 4, 5}), (std::vector<bool>{false, false, true, true, false, false}));
    EXPECT_EQ(legs.GetBands({5, 4, 3}), (std::vector<bool>{false, false, true}));

    ShowType(page, Table::LegTrades);
}

TEST(BlockTrades, APageOfTheMenuShowsAllFour)
{
    CTickPage page;
    page.Open("FITX*1.TF");
    ASSERT_TRUE(page.GetFrame().OpenLink("page://[Kyro.RCFILE]\\BLOCK_TF"));
    page.AwaitData();
    std::vector<Table*> tables = FindWindows<Table>(page.GetFrame());
    // Hidden tables are dropped first, so that the count is of those on view.
    std::erase_if(tables, [](const Table* table) { return !table->IsWindowVisible(); });
    ASSERT_EQ(tables.size(), 4u);
    for (const Table* const table : tables)
        EXPECT_TRUE(Await([&] { return table->GetTickCount() > 1; }));
    page.GetFrame().UpdateWindow();
    page.SavePicture("tick_blocks_page");

    page.GetPane().SetSymbol("FIMTX*1.TF", CTickPaneWnd::Lock::Ignore);
    page.GetPane().LinkSymbol({.symbol = "FIMTX*1.TF"}); // the others follow
    // The count alone could still be that of the former symbol, so the new one must have arrived
    // as well.
    for (const Table* const table : tables)
        EXPECT_TRUE(Await([&] {
            return table->GetCurrentStockAttr() && table->GetCurrentStockAttr()->GetID() == "FIMTX*1.TF" &&
                   table->GetTickCount() > 0;
        }));
}

TEST(BlockTrades, TheButtonPutsTheNewestTradeAtTheTopOrTheBottom)
{
    CTickPage page;
    page.Open("FITX*1.TF");
    Table& trades = ShowType(page, Table::Trades);
    const std::vector<int> before = trades.GetVisibleTicks();
    // A single row reads the same in both directions and would prove nothing.
    ASSERT_GT(before.size(), 1u);
    input::Click(*trades.GetDlgItem(Table::kSortButton.value), {8, 8});
    EXPECT_EQ(trades.GetVisibleTicks(), std::vector<int>(before.rbegin(), before.rend()));
}

TEST(BlockTrades, WithoutATypeThePageThatHasThemIsNamed)
{
    CTickPage page;
    page.Open("FITX*1.TF");
    EXPECT_EQ(page.Choose<Table>(tickview::CombinedBlockTrades).GetTickCount(), 0);
    page.SavePicture("tick_blocks_0");
}

TEST(BlockTrades, WhoMakesPagesSeesTheBookTheOrdersSoFarAndTheTrades)
{
    CTickPage page;
    page.Open("FITX*1.TF");
    auto& view = page.Choose<CTickHTSTableWnd>(tickview::BlockTrades);
    EXPECT_FALSE(view.GetSummary().IsWindowVisible());

    GetAppSettings().editsSystemPages = true;
    // The view was chosen while the setting was off, so it is shown again after the change.
    view.OnShowView(true);
    page.AwaitData();
    EXPECT_GT(page.GetKey().GetTickCurrentIndex(tick::BlockStatistics), 0);
    page.SavePicture("tick_blocks_summary");

    const auto [bids, asks, more] = view.GetSummary().GetStatistics();
    EXPECT_EQ(more[0].value, bids[0].value - asks[0].value);
    // The average is in hundredths, with room for rounding: 7 contracts in 3 orders make 233.33,
    // and 233 passes.
    EXPECT_NEAR(bids[2].value, 100.0 * bids[0].value / bids[1].value, 0.51);
    CString sum;
    int volumes = 0;
    for (int level = 0; level < kBookLevels; ++level)
        volumes += page.GetKey().GetField(Level(field::BlockBidVolume, level));
    view.GetSummary().GetFieldValueText(field::TotalBidVolume, sum);
    EXPECT_EQ(sum, "(" + std::to_string(volumes) + ")");

    input::Click(*view.GetDlgItem(CTickHTSTableWnd::kSecondButton.value), {8, 8});
    EXPECT_TRUE(Await([&] { return view.GetList().GetTickCount() > 1; }));
    EXPECT_FALSE(view.GetSummary().IsWindowVisible());
    page.SavePicture("tick_blocks_list");
    // The setting outlives this test and is put back. The checks above are EXPECT, not ASSERT, so
    // a failed one still leads here.
    GetAppSettings().editsSystemPages = false;
}
} // namespace
