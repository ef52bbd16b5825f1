/*
 * Sends made-up bill deals through a test feed into a list that stands alone, then checks the sums
 * by minute, the filters, the day's source of rates, the rows of the list and the bar of buttons.
 * CDeals writes each Deal as a tick and waits until the view's key has counted it, so the tests
 * read results after the constructor or Add has returned. Corrections and cancellations are
 * further ticks that repeat the number of an earlier deal. What a test leaves unset comes from the
 * defaults of Deal.
 */
#include "RvProxy/testing/TestFeed.h"
#include "testing/Steps.h"
#include "tick/bills/DealFilterBar.h"
#include "tick/bills/DealSource.h"
#include "tick/bills/TickTSModuleWnd.h"
#include "tick/testing/LoneView.h"

#include <gtest/gtest.h>

namespace
{
constexpr const char* kMarket = "SIRQ.TW";
constexpr int kNine = 9 * 3600;

FeedSymbol MakeMarket()
{
    FeedSymbol market = MakeStock(kMarket, "票券成交利率");
    market.type = kTypeShortBill;
    market.decimals = 6;
    return market;
}

// One tick rather than one deal: the number ties a later tick to the deal that it changes. State 0
// is a plain deal, 1 corrects and 2 cancels. The tests name members in their initializers, which
// must follow the order declared here.
struct Deal {
    int time = kNine; // seconds of the day
    int number = 0;
    int amount = 0;
    int rate = 0;
    int state = 0;
    int days = 10;
    int bill = 1;
    int kind = 1;
};

// The list on a market that a test writes.
class CDeals : public CLoneView<CTickTSModuleWnd>
{
public:
    // The symbol is shown before the deals go in because Add asks the view for its current key.
    // OnSymbolChanged then runs once more, over a stream that is already filled.
    explicit CDeals(const std::vector<Deal>& deals) : CLoneView({MakeMarket()})
    {
        market.feed.SetQuote(kMarket, {{field::ReferencePrice, 12'000}, {field::VolumeUnit, 10'000'000}});
        Show(kMarket);
        Add(deals);
        OnSymbolChanged();
    }

    void Add(const std::vector<Deal>& deals)
    {
        // New ticks go in behind those already counted, so a second Add extends the day. With 60
        // ticks present, one more is sent at index 60 and the wait ends at 61. Without deals the
        // condition holds at once.
        const int before = GetCurrentStockAttr()->GetTickCurrentIndex(tick::Trades);
        Ticks ticks;
        for (const Deal& deal : deals)
            ticks.Add({{field::Time, deal.time},
                       {field::Price, deal.rate},
                       {field::Volume, deal.amount},
                       {field::DealNumber, deal.number},
                       {field::BillKind, deal.bill},
                       {field::DealKind, deal.kind},
                       {field::Tenor, deal.days},
                       {field::DealState, deal.state}});
        market.feed.GetReceiver().OnTicks(kMarket, tick::Trades, before, ticks);
        market.WaitFor(
            [&] { return GetCurrentStockAttr()->GetTickCurrentIndex(tick::Trades) == before + std::ssize(deals); });
        market.Settle();
    }

    // "9:00 4@175": each minute with its amount and rate.
    CString GetMinutes(const CDealFilter& filter = {}) const
    {
        std::vector<CString> minutes;
        // Times are seconds: 32,400 / 3600 is 9 and 32,400 / 60 % 60 is 0, hence 9:00. The amount
        // is a floating-point number since a minute's sum can exceed an int.
        for (const DealMinute& each : SumDeals(*GetCurrentStockAttr(), filter).minutes)
            minutes.push_back(Format("%d:%02d %.0f@%d", each.time / 3600, each.time / 60 % 60, each.amount, each.rate));
        return Join(minutes, ", ");
    }

    CString GetRows() const
    {
        std::vector<CString> rows;
        for (int row = 0; row < GetRowCount(); ++row)
            rows.push_back(GetCell(row, field::Price).text + GetCell(row, field::DealState).text);
        return Join(rows, ", ");
    }

    using CLoneView::OnKeyDown;
    CString paintedFirst; // the rate of the first deal, as the list showed it last

protected:
    void DrawList(CDC& dc) override
    {
        CLoneView::DrawList(dc);
        // Taken while painting, so it changes only when the list is really drawn again; a test can
        // tell a repaint from a mere change of data. An empty list leaves the last value in place.
        if (GetRowCount() > 0) paintedFirst = GetCell(0, field::Price).text;
    }
};

TEST(Deals, CountOnceWithWhatHoldsNow)
{
    struct Case {
        const char* what;
        std::vector<Deal> deals;
        const char* minutes;
    };
    // (1 * 100 + 3 * 200) / 4 gives 175, and second 59 still belongs to 9:00. A correction
    // replaces amount and rate but keeps the minute of the deal, so a tick of 9:01:30 changes
    // 9:00. After a cancellation the correction to 9@900 counts for nothing, and deal 2 alone
    // leaves 2@100.
    const Case cases[] = {
        {"a minute's rate is the average by amounts",
         {{.number = 1, .amount = 1, .rate = 100}, {.time = kNine + 59, .number = 2, .amount = 3, .rate = 200}},
         "9:00 4@175"},
        {"corrected, at the minute of the deal",
         {{.number = 1, .amount = 1, .rate = 100},
          {.time = kNine + 90, .number = 1, .amount = 5, .rate = 300, .state = 1}},
         "9:00 5@300"},
        {"corrected twice",
         {{.number = 1, .amount = 1, .rate = 100},
          {.time = kNine + 90, .number = 1, .amount = 5, .rate = 300, .state = 1},
          {.time = kNine + 150, .number = 1, .amount = 7, .rate = 400, .state = 1}},
         "9:00 7@400"},
        {"cancelled, and corrected too late",
         {{.number = 1, .amount = 1, .rate = 100},
          {.number = 2, .amount = 2, .rate = 100},
          {.number = 1, .amount = 1, .rate = 100, .state = 2},
          {.number = 1, .amount = 9, .rate = 900, .state = 1}},
         "9:00 2@100"},
        {"more in a minute than an int holds",
         {{.number = 1, .amount = 2'000'000'000, .rate = 100}, {.number = 2, .amount = 2'000'000'000, .rate = 200}},
         "9:00 4000000000@150"},
        {"a correction of nothing", {{.number = 4, .amount = 1, .rate = 100, .state = 1}}, ""},
        {"no number, no amount, no rate",
         {{.number = 0, .amount = 1, .rate = 1},
          {.number = 1, .amount = 0, .rate = 1},
          {.number = 2, .amount = 1, .rate = 0}},
         ""},
        {"a day without deals", {}, ""},
    };
    for (const Case& each : cases)
        EXPECT_EQ(CDeals(each.deals).GetMinutes(), each.minutes) << each.what;
}

TEST(Deals, ChoicesLetThroughWhatTheyName)
{
    // Amounts of 1, 10 and 100 let the sum tell which deals passed: 110 means the second and the
    // third. All fall into 9:00, so the last minute holds the whole sum.
    const CDeals deals({{.number = 1, .amount = 1, .rate = 1, .days = 5},
                        {.number = 2, .amount = 10, .rate = 1, .days = 30, .bill = 5},
                        {.number = 3, .amount = 100, .rate = 1, .days = 60, .bill = 2, .kind = 2}});
    const auto sum = [&deals](const char* choices) {
        CDealFilter filter;
        if (const auto parsed = ParseDealChoices(choices)) filter.Apply(*parsed);
        const DealDay day = SumDeals(*deals.GetCurrentStockAttr(), filter);
        return day.minutes.empty() ? 0 : static_cast<int>(day.minutes.back().amount);
    };
    // Between the dashes stand days, bills and kinds. "10,30" names a first day but no last, so 30
    // and 60 days pass: 10 + 100. Leaving out bill 5 drops the second deal, and kinds 2,3 keep
    // only the third.
    const std::pair<const char*, int> cases[] = {{"", 11}, // as the page begins: 1 to 30 days
                                                 {"1,2-3", 11},
                                                 {"10,1,30-1,2,3,4-1,2", 1},
                                                 {"10,1,60-1,2,3,4,5-1,2", 111},
                                                 {"10,30-1,2,3,4,5-1,2", 110}, // no last day
                                                 {"10,1,60-1,2,3,4,5-2,3", 100},
                                                 {"10,1,60-0,7-1,2", 0}};
    for (const auto& [choices, expected] : cases)
        EXPECT_EQ(sum(choices), expected) << choices;
}

TEST(Deals, TheDayIsMeasuredFromTheMiddleOfItsMinutes)
{
    CDeals deals(
        {{.number = 1, .amount = 1, .rate = 100}, {.time = kNine + 60, .number = 2, .amount = 1, .rate = 201}});
    auto key = std::make_shared<CStockKey>();
    key->Setup(kMarket);
    const CDealSource source(key, {});
    // Halfway between 100 and 201 lies 150.5, which comes out as 150. The volume at index 1
    // includes the minute before it: 1 + 1.
    EXPECT_EQ(source.GetRefPrice(), 150);
    EXPECT_EQ(source.GetTradeField(1, field::TotalVolume), 2);
}

TEST(Deals, TheListSaysWhatHasBecomeOfEach)
{
    // Deal 2 keeps its row through two corrections and shows the last rate. Deal 3 keeps its row
    // too and adds the time of its cancellation, 65 seconds after nine.
    CDeals deals({{.number = 1, .amount = 5, .rate = 12'000},
                  {.number = 2, .amount = 5, .rate = 12'100, .kind = 2},
                  {.number = 3, .amount = 5, .rate = 12'200, .days = 90},
                  {.number = 2, .amount = 5, .rate = 12'500, .state = 1},
                  {.number = 2, .amount = 5, .rate = 12'600, .state = 1},
                  {.time = kNine + 65, .number = 3, .amount = 5, .rate = 12'200, .state = 2}});
    EXPECT_EQ(deals.GetRows(), "1.2000一般, 1.2600更正, 1.2200取消(09:01:05)");
    EXPECT_EQ(deals.GetCell(0, field::Volume).text, "50.00");
    // The first number has one bit for each bill: bills 1 to 5 give 2 + 4 + 8 + 16 + 32 = 62, bill
    // 1 alone gives 2. The second is the chosen kind, or 0 when both pass.
    EXPECT_EQ(deals.GetFilterText(), "62&0");
    // In the list's choices a last number follows the kinds: 0 keeps the cancelled deals, 1 the
    // others. So "2,1" means kind 2 and not cancelled, which is why deal 1, of kind 1, is missing
    // below.
    deals.ApplyChoices("10,1,180-1,2,3,4,5-1,2,0");
    EXPECT_EQ(deals.GetRows(), "1.2200取消(09:01:05)");
    deals.ApplyChoices("10,1,90-1-2,1");
    EXPECT_EQ(deals.GetRows(), "1.2600更正");
    EXPECT_EQ(deals.GetFilterText(), "2&2");
    // Category 3 is answered with false, and yet the single row of the last choice does not
    // remain: all three are back.
    EXPECT_FALSE(deals.SetTradeCategoryFilter(3));
    EXPECT_EQ(deals.GetRowCount(), 3);
}

TEST(Deals, ACorrectionIsSeenWhereverHeHasScrolledTo)
{
    std::vector<Deal> many;
    for (int number = 1; number <= 60; ++number)
        many.push_back({.number = number, .amount = 5, .rate = 12'000});
    CDeals deals(many);
    // The limit of 60 presses ends the loop even if the list does not move; the assertion below
    // then stops the test.
    for (int page = 0; page < 60 && deals.GetVisibleTicks().front() > 0; ++page)
        deals.OnKeyDown({.code = VK_PRIOR});
    ASSERT_EQ(deals.GetVisibleTicks().front(), 0);
    // The old rate has to be painted before the correction arrives, or the last wait would prove
    // nothing. The correction is the 61st tick but changes the first row, so painting new ticks
    // alone would not be enough.
    ASSERT_TRUE(deals.market.WaitFor([&] { return deals.paintedFirst == "1.2000"; }));
    deals.Add({{.number = 1, .amount = 5, .rate = 13'000, .state = 1}});
    EXPECT_TRUE(deals.market.WaitFor([&] { return deals.paintedFirst == "1.3000"; }));
}

TEST(Deals, TheBarTellsTheListWhatIsChosen)
{
    CDeals deals({{.number = 1, .amount = 5, .rate = 12'000}, {.number = 2, .amount = 5, .rate = 12'100, .bill = 4}});
    CTickChartTSSelectWnd bar;
    bar.SetNotifyWnd(deals.GetSafeHwnd());
    ASSERT_TRUE(bar.Create({.rect = {0, 0, 900, 60}, .style = WS_POPUP | WS_VISIBLE}));
    EXPECT_LT(bar.Layout(900), bar.Layout(300));
    const auto click = [&bar](int button) {
        // The cast throws if the control is no button. Messages are handled before the caller
        // reads the rows, because the bar knows the list only by its window handle.
        dynamic_cast<CButton&>(*bar.GetDlgItem(button)).Click();
        input::Settle();
    };
    click(1105);
    EXPECT_EQ(deals.GetRows(), "1.2100一般");
    click(1101);
    EXPECT_EQ(deals.GetRowCount(), 2);
    // Both deals have the default kind 1, so choosing kind 2 leaves no row.
    click(1109);
    EXPECT_EQ(deals.GetRowCount(), 0);
    EXPECT_EQ(bar.GetChoice(1), 2);
    bar.DestroyWindow();
}
} // namespace
