/*
 * Maps the number of a view to its class, its name and its place in the order of views, and tells
 * which views need real-time quotes. The numbers are positions in one table, so the class names,
 * the texts and the kinds must keep the same order. Numbers out of range give empty answers.
 */
#include "tick/pane/ViewKinds.h"

#include "resources/texts/Tick.h"
#include "ui/Object.h"

#include <algorithm>
#include <numeric>

namespace
{
constexpr std::string_view kWebPage = "CTickHtmlSinkBaseWnd";

// Kind 1 is the first entry, so an entry put in or taken out in the middle shifts every view after
// it. Several kinds may share one class.
constexpr std::array<std::string_view, tickview::kLast> kClasses = {
    "CTickChartWnd", // 1
    "CTickQuoteWnd",
    "CTickTSWnd",
    "CTickPVHTableWnd",
    "CTickPVHChartWnd", // 5
    "CTickRSInfoWnd",
    "CTickBATableWnd",
    "CTickKWnd",
    "CTickNewsWnd",
    kWebPage, // 10
    kWebPage,
    "CTickBAChartWnd",
    "CTickOpenBAWnd",
    kWebPage,
    kWebPage, // 15
    kWebPage,
    kWebPage,
    "CTickDerivedWnd",
    "CTickCompareWnd",
    kWebPage, // 20
    "CTickPVHTableWnd1",
    "CTickBasicInfoWnd",
    kWebPage,
    kWebPage,
    kWebPage, // 25
    "CBenchMarkWnd",
    "CF10QuickWatchWnd",
    "CTickDerivedOrdersWnd",
    kWebPage,
    "CTickBestBuySellExWnd2", // 30
    "CTickOddQuoteWnd",
    kWebPage,
    kWebPage,
    kWebPage,
    kWebPage, // 35
    kWebPage,
    "CPVHAnalysisWnd",
    "CTickHKWnd",
    "CIntegratedInfoWnd",
    "CIntegratedInfoTwoWnd", // 40
    kWebPage,
    "CTickMatchStatisticsWnd",
    "CTickHTSTableWnd",
    "CTickHTCTableWnd",
    "CTickRelatedWarrant", // 45
    "CTickRelatedFuture",
    "CTickPreMarketSimWnd",
    kWebPage,
    "CTickStockSimulate",
    "CHKMarketRuleWnd", // 50
    "CHistTickChartWnd",
    "COddTickChart",
    "CTickTSOddWnd",
};

bool IsKind(int kind) { return kind > tickview::None && kind <= tickview::kLast; }
} // namespace

std::string_view GetViewClassName(int kind) { return IsKind(kind) ? kClasses[kind - 1] : std::string_view(); }

// The texts must follow ChartView without gaps: kind 3 takes the third.
CString GetViewName(int kind) { return IsKind(kind) ? CString(TextId{text::ChartView.value + kind - 1}) : CString(); }

// A kind can have a number and a name while the program has no such class.
bool HasView(int kind) { return IsKind(kind) && runtime::HasClass(GetViewClassName(kind)); }

std::vector<int> GetViewKindOrder()
{
    constexpr std::pair<int, int> kFollowers[] = {{20, 14},
                                                  {21, 5},
                                                  {22, 8},
                                                  {23, 17},
                                                  {24, 17},
                                                  {25, 17},
                                                  {30, 6},
                                                  {31, 7},
                                                  {32, 23},
                                                  {33, 32},
                                                  {34, 33},
                                                  {35, 34}};
    std::vector<int> kinds(tickview::kLast);
    std::iota(kinds.begin(), kinds.end(), int{tickview::Chart});
    // Each follower is put directly behind its leader, so later ones push earlier ones on: 23, 24
    // and 25 give 17, 25, 24, 23. The rows depend on their order: 23 has to be in place before 32
    // follows it, then 33, 34 and 35.
    for (const auto& [kind, leader] : kFollowers) {
        std::erase(kinds, kind);
        kinds.insert(std::ranges::find(kinds, leader) + 1, kind);
    }
    // Done last, because a leader that the program lacks must still be found above; searching in
    // vain would insert beyond the end.
    std::erase_if(kinds, [](int kind) { return !HasView(kind); });
    return kinds;
}

bool NeedsRealTime(int kind)
{
    using namespace tickview;
    constexpr int kKinds[] = {Trades,
                              PriceVolumeTable,
                              PriceVolumeChart,
                              BidAskTable,
                              VolumeTable,
                              BestFive,
                              PriceVolumeAnalysis,
                              HongKong,
                              Integrated,
                              IntegratedTwo};
    // Kinds that are not listed, unknown numbers among them, need no real-time quotes.
    return std::ranges::count(kKinds, kind) > 0;
}
