/*
 * Keeps the pane's settings, writes them to a page and reads them back, and answers which
 * statistics and which markets can be chosen. Save leaves out several values that equal the usual
 * ones, and Load puts the same ones in again, so both must change together. Load repairs the
 * lists, while ApplyDefaultFonts replaces single values that do not exist. Market names come from
 * the symbol lists of the stock manager, not from the settings.
 */
#include "market/bidask/BidAskModeData.h"

#include "kySymbol/SymbolList.h"
#include "resources/texts/Market.h"
#include "symbols/StockMgr.h"

#include <numeric>

namespace
{
const RuntimeClass<CBidAskModeData> record;

// Static, because GetOfferedChartIds returns a reference to this list of 0 to 9.
const std::vector<unsigned>& GetAllCharts()
{
    static const std::vector<unsigned> all = [] {
        std::vector<unsigned> ids(CBidAskModeData::kStatistics);
        std::iota(ids.begin(), ids.end(), 0u);
        return ids;
    }();
    return all;
}

// T is deduced from the value alone; the usual one is converted to it.
template <class T>
void SetUnlessUsual(CAttrSet& element, const char* name, const T& value, const std::type_identity_t<T>& usual)
{
    if (value != usual) element.SetAttr(name, value);
}
} // namespace

CBidAskModeData::CBidAskModeData() : showCol(kColumns + 1, 1), bidAskSet(kCategories) {}

bool CBidAskModeData::Save(CAttrSet& element, int) const
{
    SaveChoices(element);
    SetUnlessUsual(element, "ShowTitle", showTitle, true);
    SetUnlessUsual(element, "TopSize", topSize, 1);
    SetUnlessUsual(element, "DownSize", downSize, 1);
    element.SetView("ID", id);
    SetUnlessUsual(element, "ShowChart", showChart, true);
    SetUnlessUsual(element, "ShowTab", showTab, true);
    SetUnlessUsual(element, "ShowTable", showTable, true);
    element.SetAttr("Freq", freq);
    if (type != kUsualType) element.SetView("Type", type);
    SetUnlessUsual(element, "Rotate", rotate, false);
    element.SetAttr("CycleTime", cycleTime);
    SetUnlessUsual(element, "LineWidth", lineWidth, 2);
    element.SetAttr("DataMode", dataMode);
    element.SetAttr("DataType", dataType);
    element.SetAttr("UpDownLimit", upDownLimit);
    element.SetAttr("ChartID", chartIds);
    element.SetAttr("SelectChartID", selectChartIds);
    element.SetAttr("ShowCol", showCol);
    element.SetAttr("BidAskSet", bidAskSet);
    return true;
}

bool CBidAskModeData::Load(CAttrSet& element, int)
{
    LoadChoices(element);
    element.GetOptionalAttr("ShowTitle", showTitle, true);
    element.GetAttr("ID", id);
    element.GetOptionalAttr("ShowChart", showChart, true);
    element.GetOptionalAttr("ShowTab", showTab, true);
    element.GetOptionalAttr("ShowTable", showTable, true);
    element.GetAttr("Freq", freq);
    // 1 becomes 1 + 101 - 1 = 101 and 5 becomes 105, the numbers of kMinute and kFiveMinutes.
    if (freq == 1 || freq == 5) freq += kMinute - 1; // of older pages
    element.GetOptionalAttr("Type", type, kUsualType);
    element.GetOptionalAttr("TopSize", topSize, 1);
    element.GetOptionalAttr("DownSize", downSize, 1);
    element.GetOptionalAttr("Rotate", rotate, false);
    element.GetOptionalAttr("CycleTime", cycleTime, 5);
    element.GetOptionalAttr("LineWidth", lineWidth, 2);
    element.GetOptionalAttr("DataMode", dataMode, 1);
    element.GetOptionalAttr("DataType", dataType, 0);
    element.GetOptionalAttr("UpDownLimit", upDownLimit, true);
    element.GetOptionalAttr("ChartID", chartIds, GetAllCharts());
    element.GetOptionalAttr("SelectChartID", selectChartIds, GetAllCharts());
    element.GetOptionalAttr("ShowCol", showCol, std::vector<int>(kColumns + 1, 1));
    element.GetOptionalAttr("BidAskSet", bidAskSet, bidAskSet);
    // The settings sheet indexes showCol without a check, so a short list from a page is filled up
    // with shown columns.
    showCol.resize(kColumns + 1, 1);
    bidAskSet.resize(kCategories);
    // A chart's number plus 1 becomes the type, so numbers from 10 on would name no statistic.
    for (auto* const ids : {&chartIds, &selectChartIds})
        std::erase_if(*ids, [](unsigned chart) { return chart >= kStatistics; });
    return element.IsComplete();
}

void CBidAskModeData::ApplyDefaultFonts()
{
    CModeData::ApplyDefaultFonts();
    // With both views off the pane would be empty, so the table comes back.
    if (!showChart && !showTable) showTable = true;
    if (freq != kMinute && freq != kFiveMinutes && freq != kEachEntry) freq = kFiveMinutes;
    if (type < 1 || type > kStatistics) type = kUsualType;
    topSize = std::max(topSize, 1);
    downSize = std::max(downSize, 1);
}

void CBidAskModeData::ResetFonts()
{
    CModeData::ResetFonts();
    ApplyDefaultFonts();
}

// The result has at least one entry, which GetNextChartId needs for its remainder and the pane for
// front(). Without chartIds the selection is not looked at.
const std::vector<unsigned>& CBidAskModeData::GetOfferedChartIds() const
{
    if (chartIds.empty()) return GetAllCharts();
    return selectChartIds.empty() ? chartIds : selectChartIds;
}

unsigned CBidAskModeData::GetNextChartId(int steps) const
{
    const std::vector<unsigned>& offered = GetOfferedChartIds();
    const int count = static_cast<int>(offered.size());
    // A statistic that is not offered counts as the first place. Adding count keeps a step back
    // from going negative: with {0, 4, 6} and type 5 the place is 1, and one step back gives (1 -
    // 1 + 3) % 3 = 0. Steps must not go below -count.
    const int shown = static_cast<int>(std::ranges::find(offered, static_cast<unsigned>(type - 1)) - offered.begin());
    return offered[static_cast<std::size_t>(((shown == count ? 0 : shown) + steps + count) % count)];
}

bool CBidAskModeData::IsMarketSymbol(const CString& symbol) const { return !GetMarketName(symbol).empty(); }

// Walks the groups and their parts until a part's last symbol is the one asked for. The first
// three parts of a group are named by their place, later ones by their own name. Without a stock
// manager the result is empty, so no symbol then passes for a market.
CString GetMarketName(const CString& symbol)
{
    constexpr int kMarketGroups = 4;
    constexpr TextId kNames[] = {text::ListedMarket, text::OtcMarket, text::EmergingMarket};
    if (symbol.empty() || !GetStockMgr()) return {};
    const CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    GroupInfo group, market;
    for (int place = 0; lists.GetGroupInfo(kMarketGroups, {}, place, group); ++place) {
        const HKYGROUP parent{kMarketGroups, group.key};
        for (int part = 0; lists.GetGroupInfo(kMarketGroups, parent, part, market); ++part) {
            const std::vector<SymbolInfo> symbols = lists.GetGroupSymbols({kMarketGroups, market.key});
            if (symbols.empty() || symbols.back().id != symbol) continue;
            return part < std::ssize(kNames) ? CString(kNames[part]) : market.name;
        }
    }
    return {};
}
