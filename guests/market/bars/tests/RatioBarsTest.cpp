/*
 * Tests how shares are worked out, how bars agree with the stocks behind them, and how the pane
 * shows, toggles and refreshes its bars. The first test calls CalcRatioShares alone; the others
 * open a CMarketPage, find the bar pane in it and wait with Await or Settle before they look at
 * the readings. StockCount walks the market's listing and classes each member's price by itself,
 * so the comparison does not lean on the fields that the bars read.
 */
#include "market/bars/BarPaneWnd.h"

#include "clock/Calendar.h"
#include "kyStock/StockKey.h"
#include "market/testing/MarketPage.h"
#include "resources/commands/Market.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

namespace
{
TEST(RatioBars, DivideTheWhole)
{
    struct Case {
        RatioParts parts;
        int count;
        std::array<int, 5> shares;
    };
    // In the row of four ones and a 2 the sum is 6: the second share is 2/6, the fourth 3/6, and
    // shares 1 to 3 make 3333 + 1667 + 5000. In the last row each third rounds to 3333, and the
    // missing 1 goes to the first of them.
    const Case kCases[] = {
        {{}, 2, {}},
        {{}, 5, {}},
        {{{1, 2}}, 2, {3333, 6667}},
        {{{0, 7}}, 2, {0, 10'000}},
        {{{6'000'000'000, 2'000'000'000}}, 2, {7500, 2500}}, // far beyond 32 bits
        {{{1, 1, 1, 1, 2}}, 5, {1667, 3333, 1667, 5000, 3333}},
        {{{0, 1, 1, 1, 0}}, 5, {0, 3334, 3333, 3333, 0}},
    };
    for (const Case& each : kCases)
        EXPECT_EQ(CalcRatioShares(each.parts, each.count), each.shares) << each.parts.GetSum();
}

// What the market says of its stocks is what they do.
class StockCount
{
public:
    StockCount(house::Market& market, const CString& index, int place)
    {
        const auto model = market.GetModel();
        const house::Listing& listing = model->GetListing();
        const house::Security& of = listing[listing.Find(index)];
        const bool isMarket = of.type == kTypeMarketIndex;
        for (int each = 0; each < std::ssize(listing.All()); ++each) {
            const house::Security& stock = listing[each];
            const bool isMember =
                isMarket ? stock.type == kTypeStock && stock.board == of.board && stock.exchange == of.exchange
                         : std::ranges::count(of.members, each) > 0;
            // What is not a member gets no tape and is passed over just like a member without one.
            const auto tape =
                isMember ? model->GetTape(each, house::ToTradingDay(CMarketPage::kMorning.date)) : nullptr;
            if (!tape) continue;
            const house::DaySoFar day = tape->Until(place);
            if (day.bar.trades == 0) continue;
            const int price = day.last.price;
            // The slots are those of DivideIssues, 0 for limit down to 4 for limit up. With a
            // reference of 100 and a lower limit of 90, a price of 90 goes to 0, 95 to 1 and 100
            // to 2; a stock without trades is in none.
            if (price == tape->reference) ++counts.values[2];
            else if (price == tape->limitDown) ++counts.values[0];
            else if (price < tape->reference) ++counts.values[1];
            else if (price != tape->limitUp) ++counts.values[3];
            else ++counts.values[4];
            inner += day.innerVolume;
            outer += day.outerVolume;
        }
    }

    RatioParts counts;
    std::int64_t inner = 0;
    std::int64_t outer = 0;
};

TEST(RatioBars, AllHaveDataThatAgreeWithTheStocks)
{
    CMarketPage page;
    CBarPaneWnd& pane = page.Find<CBarPaneWnd>();
    page.Change<CBarModeData>(pane, [](CBarModeData& settings) { settings.selectIDs = settings.barIDs; });
    ASSERT_EQ(pane.GetBars().size(), 60u);
    const auto hasData = [](const CBarPaneWnd::Bar& bar) {
        return bar.reading.now.GetSum() > 0 && bar.reading.before.GetSum() > 0;
    };
    EXPECT_TRUE(Await([&] { return std::ranges::all_of(pane.GetBars(), hasData); }));
    // Asked once more bar by bar, so that a failure names the kind that stayed empty.
    for (const CBarPaneWnd::Bar& bar : pane.GetBars())
        EXPECT_TRUE(hasData(bar)) << bar.kind << " " << GetRatioBarTitle(bar.kind);

    const auto find = [&](int kind) {
        // The kind has to be among the bars, since the result is dereferenced at once.
        return std::ranges::find(pane.GetBars(), kind, &CBarPaneWnd::Bar::kind)->reading;
    };
    for (const auto& [kind, index] : {std::pair{11, "TSE.TW"},
                                      {111, "OTC.TW"},
                                      {209, "TSE23.TW"},
                                      {307, "TSE28.TW"},
                                      {407, "TW50.TW"},
                                      {603, "EMG.TW"}})
        EXPECT_EQ(find(kind).now.values,
                  StockCount(page.GetMarket(), index, CMarketPage::kMorning.millisecond).counts.values)
            << index;
    page.SavePictures(pane, {700, 1500}, "ratio-bars-all");
}

TEST(RatioBars, ShowWhatIsChosenWideAndNarrow)
{
    CMarketPage page;
    CBarPaneWnd& pane = page.Find<CBarPaneWnd>();
    ASSERT_TRUE(Await([&] { return pane.GetBars().size() == 9 && pane.GetBars().front().reading.now.GetSum() > 0; }));
    page.SavePictures(pane, {560, 260}, "ratio-bars");
    page.SavePictures(pane, {230, 260}, "ratio-bars-narrow");

    const CBarPaneWnd::Bar& bar = pane.GetBars().front();
    const CString tip = input::Rest(pane, bar.bar.CenterPoint());
    EXPECT_TRUE(tip.starts_with("＜" + GetRatioBarTitle(bar.kind) + "＞")) << tip;
    EXPECT_NE(tip.find("10:30:00"), CString::npos) << tip;

    // The bars follow the market, and the last one cannot be hidden.
    const RatioReading before = bar.reading;
    page.PassSeconds(120);
    EXPECT_TRUE(Await([&] { return !(pane.GetBars().front().reading == before); }));
    page.Change<CBarModeData>(pane, [](CBarModeData& settings) { settings.selectIDs = {2}; });
    // Command first + 1 toggles kind 2, the one bar still shown, so it stays; command first then
    // adds kind 1, which comes in front.
    pane.ExecuteCommand({cmd::ToggleRatioBar.first + 1});
    EXPECT_EQ(pane.GetBars().size(), 1u);
    pane.ExecuteCommand({cmd::ToggleRatioBar.first});
    ASSERT_EQ(pane.GetBars().size(), 2u);
    EXPECT_EQ(pane.GetBars().front().kind, 1);
}

TEST(RatioBars, AreEmptyBeforeTheOpening)
{
    // Twenty minutes before nine: 8 * 60 + 40 = 520 minutes, or 31,200,000 milliseconds.
    CMarketPage page({.date = CMarketPage::kMorning.date, .millisecond = (8 * 60 + 40) * 60'000});
    const CBarPaneWnd& pane = page.Find<CBarPaneWnd>();
    input::Settle();
    for (const CBarPaneWnd::Bar& bar : pane.GetBars()) {
        EXPECT_EQ(bar.reading.now.GetSum(), 0);
        EXPECT_NE(FormatRatioTip(bar.kind, bar.reading).find("0.00"), CString::npos);
    }
    page.SavePicture("market-before-opening");
}
} // namespace
