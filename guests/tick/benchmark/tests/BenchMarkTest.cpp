/*
 * Follows the benchmark view from one stock to stocks of other markets, then opens the benchmark
 * by a double click on its name.
 */
#include "testing/Steps.h"
#include "tick/benchmark/BenchMarkWnd.h"
#include "tick/pane/ViewKinds.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

namespace
{
TEST(Benchmark, ItShowsTheMarketOfTheStockAndLeadsThere)
{
    CTickPage page;
    page.Open("2330.TW");
    auto& view = page.Choose<CBenchMarkWnd>(tickview::Benchmark);
    ASSERT_TRUE(Await([&] {
        view.Refresh();
        return view.GetPlan() && !view.GetDay()->GetMinutes().empty();
    }));
    EXPECT_EQ(view.GetCurrentStockAttr()->GetID(), "TSE.TW");
    EXPECT_EQ(view.GetDay()->GetSource().GetKey().GetID(), "TSE.TW");
    page.SavePicture("tick_benchmark");
    EXPECT_FALSE(view.GetLinkRect().IsEmpty());

    // The last pair decides which symbol the double click must open.
    for (const auto& [stock, market] : {std::pair("00005.HK", "HSI.HK"), std::pair("5301.TW", "OTC.TW")}) {
        page.Show(stock);
        EXPECT_TRUE(Await([&] { return view.GetCurrentStockAttr() && view.GetCurrentStockAttr()->GetID() == market; }));
    }
    // The link rectangle is set by painting, so the new name has to be painted before its centre
    // is taken.
    input::Settle();
    view.UpdateWindow();
    input::DoubleClick(view, view.GetLinkRect().CenterPoint());
    EXPECT_TRUE(Await([&] { return page.FindPane() && page.GetPane().GetSymbolId() == "OTC.TW"; }));
}
} // namespace
