// The menus that the configuration has for the kinds of symbols.
#include "RvProxy/Attributes.h"
#include "RvProxy/RvTypes.h"
#include "frame/LinkTexts.h"
#include "kyStock/StockAttr.h"
#include "menus/MenuConfig.h"
#include "menus/MenuReader.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Pages.h"
#include "symbols/StockMgr.h"

#include <algorithm>

namespace
{
constexpr int kAny = -1;

struct ChartLink {
    SymbolChart chart;
    int exchange;
    int type;
    int subType;
    int urlType;
};

// The first row that fits holds.
constexpr ChartLink kChartLinks[] = {
    {SymbolChart::Trend, kExchTW, kTypeSectorIndex, 0, urltype::IndexTrend},
    {SymbolChart::Trend, kExchTW, kTypeSectorIndex, kAny, urltype::MarketTrend},
    {SymbolChart::Trend, kExchTW, kTypeMarketIndex, kAny, urltype::MarketTrend},
    {SymbolChart::Trend, kExchTW, kTypeSubIndex, kAny, urltype::MarketTrend},
    {SymbolChart::Trend, kExchTW, kAny, kAny, urltype::StockTrend},
    {SymbolChart::Trend, kExchTE, kTypeEmergingStock, kAny, urltype::EmergingTrend},
    {SymbolChart::Trend, kExchTF, kAny, kAny, urltype::FuturesTrend},
    {SymbolChart::Trend, kExchSG, kAny, kAny, urltype::FuturesTrend},
    {SymbolChart::Trend, kExchHK, kTypeOtherStock, kAny, urltype::HongKongStockTrend},
    {SymbolChart::Analysis, kExchTW, kTypeSectorIndex, 0, urltype::StockAnalysis},
    {SymbolChart::Analysis, kExchTW, kTypeSectorIndex, kAny, urltype::MarketAnalysis},
    {SymbolChart::Analysis, kExchTW, kTypeMarketIndex, kAny, urltype::MarketAnalysis},
    {SymbolChart::Analysis, kExchTW, kTypeSubIndex, kAny, urltype::MarketAnalysis},
    {SymbolChart::Analysis, kExchTW, kAny, kAny, urltype::StockAnalysis},
    {SymbolChart::Analysis, kExchTE, kTypeEmergingStock, kAny, urltype::EmergingAnalysis},
    {SymbolChart::Analysis, kExchTF, kAny, kAny, urltype::FuturesAnalysis},
    {SymbolChart::Analysis, kExchSG, kAny, kAny, urltype::FuturesAnalysis},
    {SymbolChart::Analysis, kExchHK, kTypeOtherStock, kAny, urltype::HongKongStockAnalysis},
    {SymbolChart::Analysis, kExchHK, kAny, kAny, urltype::HongKongAnalysis},
};

// Of an index; empty for every other symbol.
CString GetMembers(const CStaticKey& key, int type)
{
    constexpr int kTypesWithMembers[] = {kTypeSectorIndex, kTypeSubIndex, kTypeIndex};
    CString members;
    if (std::ranges::count(kTypesWithMembers, type) > 0) key.GetExtAttrField(attribute::Components, "V1", members);
    return members;
}

bool IsAuthorized(const CString& symbol)
{
    int isAuthorized = 0;
    return GetStockMgr() && GetStockMgr()->IsSymbolExchAuthorized(symbol, isAuthorized) && isAuthorized != 0;
}
} // namespace

int GetSymbolUrlType(SymbolChart chart, int exchange, int type, int subType)
{
    const auto fits = [](int wanted, int value) { return wanted == kAny || wanted == value; };
    for (const ChartLink& row : kChartLinks)
        if (row.chart == chart && row.exchange == exchange && fits(row.type, type) && fits(row.subType, subType))
            return row.urlType;
    return static_cast<int>(chart);
}

std::optional<std::vector<CMenuConfigItem>> CMenuConfig::BuildSymbolMenu(int type, int subType, const CString& symbol)
{
    if (CompareNoCase(symbol, CString(text::FuturesIndex)) == 0) subType = 0;
    const CXmlNode menu = FindSymbolMenu(type, subType, symbol);
    if (!menu) return std::nullopt;
    std::vector<CMenuConfigItem> items = GetChartItems(type, subType, symbol);
    const std::vector<CMenuConfigItem> more = CMenuReader(root_, GetUserHtmlKeys()).ReadItems(menu);
    items.insert(items.end(), more.begin(), more.end());
    return items;
}

// A menu without a sub-type serves all of its type.
CXmlNode CMenuConfig::FindSymbolMenu(int type, int subType, const CString& symbol) const
{
    constexpr const char* kBranch = "/SymbolMenu/Menu";
    const bool mayHaveVariant = IsAuthorized(symbol);
    const auto find = [&](const char* condition) {
        const CString ofStocks = Format(condition, 1, 1); // a variant has a menu for them, or none at all
        const CString path = mayHaveVariant ? ChooseVariant(root_, kBranch, ofStocks) : GetCommonPath(kBranch);
        return root_.SelectSingleNode(path + Format(condition, type, subType));
    };
    const CXmlNode exact = find("[@SymbolType='%d' and @SubType='%d']");
    return exact ? exact : find("[@SymbolType='%d']");
}

std::vector<CMenuConfigItem> CMenuConfig::GetChartItems(int type, int subType, const CString& symbol)
{
    const CStaticKey key(symbol);
    const CString members = GetMembers(key, type);
    std::vector<CMenuConfigItem> items;
    const auto add = [&](int urlType, const CString& caption) {
        CString link = GetMenuUrlByType(urlType);
        const bool takesMembers = urlType == urltype::IndexTrend || urlType == urltype::IndexMembers;
        if (takesMembers && !members.empty()) link = FillLink(link, {members});
        if (!link.empty()) items.push_back({.text = caption, .link = link, .explanation = caption});
    };
    add(GetSymbolUrlType(SymbolChart::Trend, key.GetExchID(), type, subType), text::SymbolTrend);
    add(GetSymbolUrlType(SymbolChart::Analysis, key.GetExchID(), type, subType), text::TechnicalAnalysis);
    if (!members.empty()) add(urltype::IndexMembers, text::Components);
    return items;
}
