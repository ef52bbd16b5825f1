// The settings of the pane for a market's bids and asks.
#include "market/bidask/BidAskModeData.h"
#include "market/pane/Markets.h"
#include "model/Rotation.h"
#include "panes/SettingsPage.h"
#include "resources/commands/Panes.h"
#include "resources/texts/Alerts.h"
#include "resources/texts/Market.h"

namespace
{
using Data = CBidAskModeData;
using setting::Option;
using setting::Value;

const Data& Of(const CModeData& all) { return static_cast<const Data&>(all); }
// The casts are unchecked: the accessors below must be given a CBidAskModeData.
Data& Of(CModeData& all) { return static_cast<Data&>(all); }

// The order is that of the values 0 to 2 in the page's choice of market.
constexpr const char* kMarkets[] = {kListedMarket, kOtcMarket, kEmergingMarket};
// An id that is not in the list reads as 3, which matches none of the three options. Writing
// indexes the list directly, so the market must be 0 to 2.
const Value<int> kMarket(
    [](const CModeData& all) {
        return static_cast<int>(std::ranges::find(kMarkets, Of(all).id) - std::begin(kMarkets));
    },
    [](CModeData& all, const int& market) { Of(all).id = kMarkets[market]; });

// Reads what is really offered but writes the selection alone. If nothing is ticked, the selection
// is empty and GetOfferedChartIds falls back to chartIds, or to all ten, so the ticks return.
const Value<std::vector<int>> kStatistics(
    [](const CModeData& all) {
        const std::vector<unsigned>& offered = Of(all).GetOfferedChartIds();
        return std::vector<int>(offered.begin(), offered.end());
    },
    [](CModeData& all, const std::vector<int>& charts) {
        Of(all).selectChartIds.assign(charts.begin(), charts.end());
        // The keys step through this list in its own order, so it is kept in the order of the
        // statistics and not of the ticks.
        std::ranges::sort(Of(all).selectChartIds);
    });

// The digits of the stored number, from the left: ordinary stocks, calls, puts, funds. None is the whole market.
constexpr int kStockIssues = 100'000, kCallIssues = 10'000, kPutIssues = 1000, kFundIssues = 100;
// These are also the option values of the check list, so a sum of ticked options is already the
// number to store.
constexpr int kAllIssues[] = {kStockIssues, kCallIssues, kPutIssues, kFundIssues};
// Stocks and puts are stored as 100000 + 1000 = 101000. Reading it back, 101000 / 1000 % 10 = 1
// ticks the puts, and 101000 / 10000 % 10 = 0 leaves the calls out. A stored 0 ticks all four.
const Value<std::vector<int>> kIssues(
    [](const CModeData& all) {
        std::vector<int> issues;
        for (const int issue : kAllIssues) {
            if (Of(all).dataType == 0 || Of(all).dataType / issue % 10 != 0) issues.push_back(issue);
        }
        return issues;
    },
    [](CModeData& all, const std::vector<int>& issues) {
        Of(all).dataType = 0;
        // Four ticks are stored as 0, just as no tick is, so an empty list shows up as a full one
        // when it is read again.
        if (issues.size() == std::size(kAllIssues)) return;
        for (const int issue : issues)
            Of(all).dataType += issue;
    });

// Needs showCol to have at least kColumns entries, which the constructor and Load see to. It has
// one entry more, and that one is neither listed nor changed here.
const Value<std::vector<int>> kColumns(
    [](const CModeData& all) {
        std::vector<int> columns;
        for (int column = 0; column < Data::kColumns; ++column) {
            if (Of(all).showCol[static_cast<std::size_t>(column)]) columns.push_back(column);
        }
        return columns;
    },
    [](CModeData& all, const std::vector<int>& columns) {
        for (int column = 0; column < Data::kColumns; ++column)
            Of(all).showCol[static_cast<std::size_t>(column)] = std::ranges::count(columns, column) > 0;
    });

// The names must have consecutive text numbers from BidAskAverages on, in the order of the
// statistics. The option's value counts from 0, as in selectChartIds, while the stored type counts
// from 1.
std::vector<Option> ListStatistics()
{
    std::vector<Option> charts;
    for (int chart = 0; chart < Data::kStatistics; ++chart)
        charts.push_back({TextId{text::BidAskAverages.value + chart}, chart});
    return charts;
}

std::vector<Option> ListColumns()
{
    // Three groups of four: lots, number of orders, averages. Each has bids, asks, trades and
    // their relation, so one title occurs three times and the place alone tells those columns
    // apart. The place is also the index into showCol, and there must be kColumns titles.
    constexpr TextId kTitles[] = {text::BidLots,
                                  text::AskLots,
                                  text::TradedLots,
                                  text::BidAskRelation,
                                  text::BidOrderCount,
                                  text::AskOrderCount,
                                  text::BidAskTradeCount,
                                  text::BidAskRelation,
                                  text::BidAverage,
                                  text::AskAverage,
                                  text::TradeAverage,
                                  text::BidAskRelation};
    std::vector<Option> columns;
    for (int column = 0; column < Data::kColumns; ++column)
        columns.push_back({kTitles[column], column});
    return columns;
}

class CBidAskModeSheet : public CModePropertySheet
{
public:
    // The pages are members declared below, yet they are built before this body runs and so are
    // complete when they are added.
    CBidAskModeSheet() : CModePropertySheet(pane::BidAsk)
    {
        AddPage(content_);
        AddPage(table_);
    }

private:
    // Fields whose stored form suits the control are bound by member pointer. Market, statistics
    // and issues go through the Value objects above, which translate them.
    CSettingsPage content_{
        text::BidAskContentPage,
        {
            setting::Frame(text::BidAskContentPage),
            setting::Choice(text::BidAskMarket, kMarket,
                            {{text::ListedMarket, 0}, {text::OtcMarket, 1}, {text::EmergingMarket, 2}}),
            setting::Choice(text::BidAskPeriod, &Data::freq,
                            {{TextId{cmd::EachMinute.value}, Data::kMinute},
                             {TextId{cmd::EachFiveMinutes.value}, Data::kFiveMinutes},
                             {TextId{cmd::EachFill.value}, Data::kEachEntry}}),
            setting::Frame(text::BidAskIssues),
            setting::CheckList(kIssues,
                               {{text::BidAskStocks, kStockIssues},
                                {text::BidAskCalls, kCallIssues},
                                {text::BidAskPuts, kPutIssues},
                                {text::BidAskFunds, kFundIssues}},
                               4),
            setting::Check(text::BidAskWithLimits, &Data::upDownLimit),
            setting::Frame(text::NowLayout),
            setting::Check(text::NowShowTitle, &Data::showTitle),
            setting::Fonts(),
            setting::NextColumn(),
            setting::Frame(text::BidAskStatistics),
            setting::Check(text::BidAskChartShown, &Data::showChart),
            setting::Check(text::BidAskTabShown, &Data::showTab),
            setting::CheckList(kStatistics, ListStatistics(), 7),
            setting::Check(text::BidAskRotates, &Data::rotate),
            setting::IfChecked(
                setting::Number(text::MarketCycleTime, &Data::cycleTime, {rotation::kShortest, rotation::kLongest})),
            setting::Number(text::MarketLineWidth, &Data::lineWidth, {1, 5}),
        }};
    // If the table is unticked here while the chart is off too, ApplyDefaultFonts turns the table
    // on again once the pane applies the settings.
    CSettingsPage table_{
        text::BidAskTablePage,
        {
            setting::Check(text::BidAskTableShown, &Data::showTable),
            setting::Frame(text::BidAskValues),
            setting::Radios(&Data::dataMode, {{text::BidAskPeriodValues, 1}, {text::BidAskDayValues, 0}}),
            setting::NextColumn(),
            setting::Frame(text::BidAskColumns),
            setting::CheckList(kColumns, ListColumns(), 12, [] { return true; }), // the time stays
        }};
};
const RuntimeClass<CBidAskModeSheet> record;
} // namespace
