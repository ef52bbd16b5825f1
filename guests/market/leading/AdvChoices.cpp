/*
 * Describes the leading indicators in one constant table and looks them up by number. A row says
 * whose series are read, which fields make up its lines and how many places the newest values get.
 * The drawing code asks the row, rather than the number, whether it has volumes, percents or a
 * minute chart, so what is filled in here decides how a choice is drawn.
 */
#include "market/leading/AdvChoices.h"

#include "RvProxy/Ticks.h"
#include "market/pane/Markets.h"
#include "model/MarketModeData.h"
#include "resources/texts/Market.h"

namespace
{
constexpr const char* kDigest = "TSEADV.TW";
constexpr int kLeadingLine = 11; // of the indices of mainland China
constexpr double kHundredth = 0.01, kTenThousandth = 0.0001;

// A second field in a pair turns the value into a share, which makes IsPercent true for the rows
// that use it. The unit stays at 1.
constexpr std::array kFiveLevels = {AdvValue{field::FiveBidVolume, field::FiveAskVolume},
                                    AdvValue{field::FiveBidAmount, field::FiveAskAmount}};
constexpr std::array kOfIssues = {text::AdvIssueRatio, text::AdvAmountRatio};
constexpr std::array kOfOrders = {text::AdvVolumeRatio, text::AdvOrderAmountRatio};

// A row's place is its number less one, and pages store the numbers, so rows must not be moved:
// number 7 is the seventh row, AdvBidAmount. The first row has a second value but one line, so
// HasVolumes holds and that value is drawn as bars. Rows 7 to 10 leave the second value empty and
// get no bars. The last two name no indicator; it stays null and makes them minute charts, with no
// labels and a window of 0.
constexpr AdvChoice kChoices[] = {
    {.name = text::AdvIndex,
     .index = kListedMarket,
     .indicator = kDigest,
     .indexSeries = {tick::Trades, tick::Trades},
     .indicatorSeries = {11, 11},
     .values = {{{field::Price, 0, kHundredth}, {field::Volume, 0, kTenThousandth}}},
     .lines = 1,
     .window = 80},
    {.name = text::AdvInnerOuter,
     .index = kListedMarket,
     .indicator = kDigest,
     .indexSeries = {tick::TradedIssues, tick::TradedAmounts},
     .indicatorSeries = {12, 13},
     .values = {{{field::OuterIssues, field::InnerIssues}, {field::OuterVolume, field::InnerVolume}}},
     .labels = kOfIssues,
     .lines = 2,
     .window = 30},
    {.name = text::AdvFiveLevels,
     .index = kListedMarket,
     .indicator = kDigest,
     .indexSeries = {tick::FiveLevels, tick::FiveLevels},
     .indicatorSeries = {14, 14},
     .values = kFiveLevels,
     .labels = kOfOrders,
     .lines = 2,
     .window = 30},
    {.name = text::AdvValidLevels,
     .index = kListedMarket,
     .indicator = kDigest,
     .indexSeries = {tick::FiveLevelsValid, tick::FiveLevelsValid},
     .indicatorSeries = {15, 15},
     .values = kFiveLevels,
     .labels = kOfOrders,
     .lines = 2,
     .window = 30},
    {.name = text::AdvHeavyLevels,
     .index = kListedMarket,
     .indicator = kDigest,
     .indexSeries = {tick::FiveLevelsHeavy, tick::FiveLevelsHeavy},
     .indicatorSeries = {16, 16},
     .values = kFiveLevels,
     .labels = kOfOrders,
     .lines = 2,
     .window = 30},
    {.name = text::AdvRisingFalling,
     .index = kListedMarket,
     .indicator = kDigest,
     .indexSeries = {tick::Issues, tick::IssueVolumes},
     .indicatorSeries = {17, 18},
     .values = {{{field::RisingIssues, field::FallingIssues}, {field::RisingVolume, field::FallingVolume}}},
     .labels = kOfIssues,
     .lines = 2,
     .window = 30},
    {.name = text::AdvBidAmount,
     .index = kListedMarket,
     .indicator = kDigest,
     .indexSeries = {tick::FiveLevels, tick::FiveLevels},
     .indicatorSeries = {14, 14},
     .values = {{{field::FiveBidAmount}}},
     .lines = 1,
     .window = 30},
    {.name = text::AdvAskAmount,
     .index = kListedMarket,
     .indicator = kDigest,
     .indexSeries = {tick::FiveLevels, tick::FiveLevels},
     .indicatorSeries = {14, 14},
     .values = {{{field::FiveAskAmount}}},
     .lines = 1,
     .window = 30},
    {.name = text::AdvNewHighs,
     .index = kListedMarket,
     .indicator = kDigest,
     .indexSeries = {tick::NewHighsLows, tick::NewHighsLows},
     .indicatorSeries = {23, 23},
     .values = {{{field::NewHighIssues}}},
     .lines = 1,
     .window = 30},
    {.name = text::AdvNewLows,
     .index = kListedMarket,
     .indicator = kDigest,
     .indexSeries = {tick::NewHighsLows, tick::NewHighsLows},
     .indicatorSeries = {23, 23},
     .values = {{{field::NewLowIssues}}},
     .lines = 1,
     .window = 30},
    {.name = text::AdvShanghai,
     .index = "000001.SH",
     .indexSeries = {tick::Minutes, kLeadingLine},
     .values = {{{field::MinuteClose, 0, kHundredth}, {field::Price, 0, kHundredth}}},
     .lines = 2},
    {.name = text::AdvShenzhen,
     .index = "399001.SZ",
     .indexSeries = {tick::Minutes, kLeadingLine},
     .values = {{{field::MinuteClose, 0, kHundredth}, {field::Price, 0, kHundredth}}},
     .lines = 2},
};
// Catches a row added or removed without changing the last number; it cannot notice two rows that
// changed places.
static_assert(std::size(kChoices) == CAdvModeData::kLastAdvID);
} // namespace

const AdvChoice& GetAdvChoice(int id)
{
    // Numbers come from stored pages, so both ends are checked before the array is read: 0 and 13
    // give the first row.
    const bool isThere = id >= CAdvModeData::kFirstAdvID && id <= CAdvModeData::kLastAdvID;
    return kChoices[isThere ? id - 1 : 0];
}
