/*
 * Holds the signal pane's settings and carries them to and from attributes. Save and Load must
 * agree on the names, and ForEachLimit lists those of the market limits once for both. Column
 * widths and start columns are kept by tab, so FollowLists rebuilds them whenever the lists,
 * conditions or selected columns are set. It needs allFieldSort_ to hold all kinds already, since
 * the default start column is looked up in it; the constructor and Load therefore settle the order
 * of columns first.
 */
#include "alerts/signals/SignalModeData.h"

#include "RvProxy/RvTypes.h"
#include "symbols/StockMgr.h"

#include <numeric>

namespace
{
const RuntimeClass<CSignalModeData> record;

using namespace signalcolumn;
constexpr int kWidestColumn = 4'000;

std::vector<int> ListAllColumns()
{
    std::vector<int> kinds(kCount);
    std::iota(kinds.begin(), kinds.end(), 0);
    return kinds;
}

// Attributes name a market in two ways.
struct MarketName {
    const char* ofValues;
    const char* ofRanges;
};
constexpr MarketName kMarketNames[kSignalMarkets] = {{"ShanghaiA", "SHA"},
                                                     {"ShanghaiB", "SHB"},
                                                     {"ShenzhenA", "SZA"},
                                                     {"ShenzhenB", "SZB"},
                                                     {"HK", "HK"},
                                                     {"TWC", "TW"}};

// Each value of a market with its attribute, for saving and loading alike.
template <class Limits, class Use>
void ForEachLimit(Limits& limits, const Use& use)
{
    for (int market = 0; market < kSignalMarkets; ++market) {
        auto& of = limits[static_cast<std::size_t>(market)];
        // Market 0 gives FilterByShanghaiAPrice from the one name and FilterBySHAPriceUp from the
        // other.
        const CString values = kMarketNames[market].ofValues, ranges = kMarketNames[market].ofRanges;
        use("FilterBy" + values + "Price", of.byPrice);
        use("FilterBy" + values + "AvgVol", of.byAverageVolume);
        use(values + "Price", of.price);
        use(values + "AvgVol", of.averageVolume);
        use("FilterBy" + ranges + "PriceUp", of.rise.isOn);
        // The switch is spelled Dwn and the bounds Down; settings already saved are found by just
        // these names.
        use("FilterBy" + ranges + "PriceDwn", of.fall.isOn);
        use(ranges + "PriceUpMin", of.rise.from);
        use(ranges + "PriceUpMax", of.rise.to);
        use(ranges + "PriceDownMin", of.fall.from);
        use(ranges + "PriceDownMax", of.fall.to);
    }
}

// The usual value must be the one that Load falls back to, or a value left out would come back
// changed. Only value decides T, so that an int can be compared with an enumerator such as kList.
template <class T>
void SetUnlessUsual(CAttrSet& element, const char* name, const T& value, const std::type_identity_t<T>& usual)
{
    if (value != usual) element.SetAttr(name, value);
}

CString GetWidthName(const CString& list) { return list + "ColumnWidth"; }
} // namespace

CSignalModeData::CSignalModeData() : alertIDs_{GetDefaultAlertList()}, alertSelectIDs_(alertIDs_)
{
    allFieldSort_ = ListAllColumns();
    FollowLists();
}

bool CSignalModeData::Save(CAttrSet& element, int) const
{
    SaveChoices(element);
    element.SetAttr("AlertID", alertIDs_);
    element.SetAttr("ExchID", choice.exchanges);
    SetUnlessUsual(element, "TSE", choice.listed, true);
    SetUnlessUsual(element, "OTC", choice.overTheCounter, true);
    // These four are written even when they are true, as in new settings, because Load takes a
    // missing one as false.
    element.SetAttr("HKSTOCK", choice.hongKongStocks);
    element.SetAttr("HKFUTOPT", choice.hongKongWarrants);
    element.SetAttr("SHSHANGHAI", choice.shanghai);
    element.SetAttr("SHSHENZHEN", choice.shenzhen);
    SetUnlessUsual(element, "FilterByExch", choice.byExchange, false);
    ForEachLimit(choice.limits, [&element](const CString& name, const auto& value) { element.SetAttr(name, value); });

    SetUnlessUsual(element, "Type", type, kList);
    SetUnlessUsual(element, "Speed", speed, kMedium);
    element.SetAttr("AlertSelectID", alertSelectIDs_);
    SetUnlessUsual(element, "ShowTab", showTab, true);
    SetUnlessUsual(element, "Rotate", rotate, false);
    element.SetAttr("CycleTime", cycleTime);
    SetUnlessUsual(element, "SymbolList", choice.bySymbolList, false);
    element.SetView("WatchListID", choice.symbolList);
    element.SetAttr("AllFieldSort", allFieldSort_);
    element.SetAttr("SelectField", selectField_);

    element.SetAttr("ColumnWidth", GetColumnWidths(0));
    // Tab 0 has the plain name, and tab n belongs to list n - 1. With one list there is only tab
    // 0.
    for (int tab = 1; tab < GetTabCount(); ++tab)
        element.SetAttr(GetWidthName(alertIDs_[static_cast<std::size_t>(tab) - 1]), GetColumnWidths(tab));
    element.SetView("StartColumn", startColumns_);
    element.SetAttr("ShowDB", showDB);
    element.SetAttr("Condition", FormatFieldListSpecs(choice.conditions));
    return true;
}

bool CSignalModeData::Load(CAttrSet& element, int)
{
    LoadChoices(element);
    element.GetAttr("AlertID", alertIDs_);
    element.GetAttr("ExchID", choice.exchanges);
    element.GetOptionalAttr("TSE", choice.listed, true);
    element.GetOptionalAttr("OTC", choice.overTheCounter, true);
    element.GetOptionalAttr("HKSTOCK", choice.hongKongStocks, false);
    element.GetOptionalAttr("HKFUTOPT", choice.hongKongWarrants, false);
    element.GetOptionalAttr("SHSHANGHAI", choice.shanghai, false);
    element.GetOptionalAttr("SHSHENZHEN", choice.shenzhen, false);
    element.GetOptionalAttr("FilterByExch", choice.byExchange, false);
    ForEachLimit(choice.limits,
                 [&element](const CString& name, auto& value) { element.GetOptionalAttr(name, value, {}); });

    element.GetOptionalAttr("Type", type, kList);
    element.GetOptionalAttr("Speed", speed, kMedium);
    // The fallback is what AlertID has just given, so that must be read before.
    element.GetOptionalAttr("AlertSelectID", alertSelectIDs_, alertIDs_);
    element.GetOptionalAttr("ShowTab", showTab, true);
    element.GetOptionalAttr("Rotate", rotate, false);
    element.GetOptionalAttr("CycleTime", cycleTime, 3);
    cycleTime = std::clamp(cycleTime, kShortestCycle, kLongestCycle);
    element.GetOptionalAttr("SymbolList", choice.bySymbolList, false);
    element.GetOptionalAttr("WatchListID", choice.symbolList, {});

    element.GetOptionalAttr("AllFieldSort", allFieldSort_, {});
    element.GetOptionalAttr("SelectField", selectField_, {Price, Change, Ratio, Volume, TotalVolume});
    // Each kind has to occur just once, because the list window indexes its table with these kinds
    // and the order with positions up to kCount. A missing or damaged order resets the selection
    // too, even if that was stored.
    if (!std::ranges::is_permutation(allFieldSort_, ListAllColumns())) {
        allFieldSort_ = ListAllColumns();
        selectField_ = {Price, Change, Ratio, Volume, TotalVolume};
    }
    CString conditions;
    element.GetOptionalAttr("Condition", conditions, {});
    choice.conditions = ParseFieldListSpecs(conditions);

    std::vector<std::vector<int>> widths(1);
    element.GetOptionalAttr("ColumnWidth", widths.front(), {});
    // Read by the lists as stored, since FollowLists may add some: three lists give four sets of
    // widths, the first for tab 0.
    for (std::size_t list = 0; alertIDs_.size() > 1 && list < alertIDs_.size(); ++list)
        element.GetOptionalAttr(GetWidthName(alertIDs_[list]), widths.emplace_back(), {});
    std::vector<int> starts;
    element.GetOptionalAttr("StartColumn", starts, {});
    FollowLists();
    // FollowLists has just emptied the widths, so stored ones go in after it. If conditions added
    // a fourth list, there are five tabs for four sets; then none is taken and the columns fit
    // themselves.
    for (int tab = 0; std::ssize(widths) == GetTabCount() && tab < GetTabCount(); ++tab) {
        SetColumnWidths(tab, widths[static_cast<std::size_t>(tab)]);
        if (starts.size() == widths.size()) SetStartColumn(tab, starts[static_cast<std::size_t>(tab)]);
    }
    element.GetOptionalAttr("ShowDB", showDB, true);
    return element.IsComplete();
}

// Exchanges that were chosen without any of their boards mean all of them.
void CSignalModeData::ApplyDefaultFonts()
{
    CModeData::ApplyDefaultFonts();
    if (CStockMgr* const stocks = GetStockMgr()) stocks->ResolveListID(choice.symbolList);
    for (const int exchange : choice.exchanges) {
        const auto switchOn = [&](std::initializer_list<bool*> boards) {
            // One board that is on counts as a choice and leaves everything, byExchange included,
            // as it is. With Hong Kong chosen and both its boards off, both go on and the filter
            // with them.
            if (std::ranges::any_of(boards, [](const bool* board) { return *board; })) return;
            for (bool* const board : boards)
                *board = true;
            choice.byExchange = true;
        };
        if (exchange == kExchHK) switchOn({&choice.hongKongStocks, &choice.hongKongWarrants});
        if (exchange == kExchSH) switchOn({&choice.shanghai});
        if (exchange == kExchSZ) switchOn({&choice.shenzhen});
    }
}

void CSignalModeData::ApplyUserFlags()
{
    CModeData::ApplyUserFlags();
    if (!useUserList) choice.symbolList = {};
}

// --- Lists

// Tabs come and go with them.
void CSignalModeData::FollowLists()
{
    // Conditions may add lists and thus tabs, so this comes before the counting. Widths and starts
    // of all tabs are lost here; whoever wants to keep them must set them again afterwards, as
    // Load does.
    ApplyConditionAlertIDs(alertIDs_, choice.conditions);
    columnWidths_.assign(static_cast<std::size_t>(GetTabCount()), {});
    startColumns_.assign(columnWidths_.size(), GetDefaultStartColumn());
}

void CSignalModeData::SetAlertIDs(std::vector<CString> lists)
{
    alertIDs_ = std::move(lists);
    // Copied before FollowLists, so it holds his own choice without the lists that conditions add.
    alertSelectIDs_ = alertIDs_;
    FollowLists();
}

void CSignalModeData::SetConditions(FieldListSpecs conditions)
{
    choice.conditions = std::move(conditions);
    FollowLists();
}

// --- Columns

void CSignalModeData::SetSelectField(std::vector<int> kinds)
{
    selectField_ = std::move(kinds);
    FollowLists();
}

bool CSignalModeData::IsColumnSelected(int position) const
{
    return position >= 0 && position < kCount &&
           std::ranges::count(selectField_, allFieldSort_[static_cast<std::size_t>(position)]) > 0;
}

// Which condition it was goes without saying where there is only one.
bool CSignalModeData::IsColumnShown(int position, int tab) const
{
    if (position < kFixed) return true;
    // Selection does not matter for the last position: it shows on tab 0 with no list or several,
    // and on no other tab.
    return position == kCount - 1 ? tab == 0 && alertIDs_.size() != 1 : IsColumnSelected(position);
}

const std::vector<int>& CSignalModeData::GetColumnWidths(int tab) const
{
    // An unknown tab reads as tab 0, which exists even without lists.
    return columnWidths_[static_cast<std::size_t>(IsTab(tab) ? tab : 0)];
}

void CSignalModeData::SetColumnWidths(int tab, std::vector<int> widths)
{
    const auto isPossible = [](int width) { return width >= 0 && width <= kWidestColumn; };
    if (!IsTab(tab)) return;
    // One width outside 0 to 4000, or a wrong number of them, discards the whole set, so the tab's
    // columns fit themselves again.
    if (std::ssize(widths) != kCount || !std::ranges::all_of(widths, isPossible)) widths.clear();
    columnWidths_[static_cast<std::size_t>(tab)] = std::move(widths);
}

int CSignalModeData::GetStartColumn(int tab) const
{
    return startColumns_[static_cast<std::size_t>(IsTab(tab) ? tab : 0)];
}

void CSignalModeData::SetStartColumn(int tab, int position)
{
    // The fixed columns do not scroll, so 0 becomes 2, and 9 becomes 7.
    if (IsTab(tab)) startColumns_[static_cast<std::size_t>(tab)] = std::clamp(position, kFixed, kCount - 1);
}

// With the columns in the order of their kinds, Price and Volume selected give 2, and Volume alone
// gives 5. With nothing selected it is kFixed.
int CSignalModeData::GetDefaultStartColumn() const
{
    for (int position = kFixed; position < kCount; ++position)
        if (IsColumnSelected(position)) return position;
    return kFixed;
}
