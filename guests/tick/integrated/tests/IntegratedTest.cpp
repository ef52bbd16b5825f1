/*
 * Drives the two integrated views on a tick page and compares what they painted with the field
 * texts of the page's symbol. The fixture supplies both sides of that comparison: one helper
 * collects the price cells of a view, the other reads the same levels from the key. Data and
 * painting lag behind the calls, so the tests wait or settle before they look.
 */
#include "frame/MainFrame.h"
#include "testing/Steps.h"
#include "tick/integrated/IntegratedInfoWnd.h"
#include "tick/integrated/PaneCharts.h"
#include "tick/integrated/PaneInfoWnd.h"
#include "tick/pane/ViewKinds.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

namespace
{
using enum CIntegratedInfoWnd::Place;

class Integrated : public testing::Test
{
protected:
    // From top to bottom, as they were last painted.
    std::vector<CString> GetPrices(CIntegratedInfoWnd& view, CIntegratedInfoWnd::Place place, IntField best)
    {
        std::vector<CString> prices;
        // Cells keep their painting order and are not sorted here, so prices in a wrong order fail
        // the comparison.
        for (const auto& cell : dynamic_cast<CTickFieldWnd&>(*view.GetView(place)).GetCells())
            if (cell.field >= best && cell.field < best + 5) prices.push_back(cell.text);
        return prices;
    }
    std::vector<CString> ReadPrices(IntField best, bool isDownwards)
    {
        std::vector<CString> prices;
        // Asks are read from level 4 to 0 and bids from 0 to 4, so the best ask comes last and the
        // best bid first.
        for (int level = 0; level < 5; ++level)
            page.GetKey().GetFieldString(Level(best, isDownwards ? level : 4 - level), prices.emplace_back());
        return prices;
    }

    CTickPage page;
};

TEST_F(Integrated, AsksBidsAndBothChartsAreThoseOfTheSymbol)
{
    page.Open("2330.TW");
    auto& view = page.Choose<CIntegratedInfoWnd>(tickview::Integrated);
    // The page already shows 2330.TW; starting with the other symbol makes both rounds a real
    // change.
    for (const char* const symbol : {"2317.TW", "2330.TW"}) {
        page.Show(symbol);
        const auto& candles = dynamic_cast<const CPaneKWnd&>(*view.GetView(UpperLeft));
        const auto& day = dynamic_cast<const CPaneChartWnd&>(*view.GetView(LowerRight));
        EXPECT_TRUE(Await([&] {
            return GetPrices(view, Asks, field::AskPrice) == ReadPrices(field::AskPrice, false) &&
                   GetPrices(view, Bids, field::BidPrice) == ReadPrices(field::BidPrice, true) &&
                   candles.GetAnalysis().GetKey().IsMyID(symbol) && candles.GetAnalysis().GetBarCount() > 100 &&
                   day.GetPlan() && day.GetDay()->GetSource().GetKey().IsMyID(symbol) &&
                   !day.GetDay()->GetMinutes().empty();
        })) << symbol;
    }
    input::Settle();
    page.SavePicture("tick_integrated");

    // The frame becomes very low and then high again; whatever the layout does in between, the
    // asks must be visible at the end.
    page.GetFrame().MoveWindow({0, 0, 1400, 150});
    input::Settle();
    page.GetFrame().MoveWindow({0, 0, 1400, 900});
    input::Settle();
    EXPECT_TRUE(view.GetView(Asks)->IsWindowVisible());
}

TEST_F(Integrated, TheSecondOneTellsFiguresInPlaceOfCharts)
{
    page.Open("2330.TW");
    auto& view = page.Choose<CIntegratedInfoWnd>(tickview::IntegratedTwo);
    CString price, high;
    page.GetKey().GetFieldString(field::Price, price);
    page.GetKey().GetFieldString(field::High, high);
    input::Settle();
    const auto& left = dynamic_cast<const CTickFieldWnd&>(*view.GetView(UpperLeft));
    const auto& right = dynamic_cast<const CTickFieldWnd&>(*view.GetView(LowerRight));
    // An assertion that ends the test, since front() below needs a cell.
    ASSERT_EQ(left.GetCells().size(), 6);
    ASSERT_EQ(right.GetCells().size(), 6);
    EXPECT_EQ(left.GetCells().front().text, price);
    EXPECT_EQ(right.GetCells().front().text, high);
    page.SavePicture("tick_integrated_two");
}
} // namespace
