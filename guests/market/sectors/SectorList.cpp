/*
 * Gathers the sectors of the chosen category from the MoneyFlow table, reads a row of figures for
 * each from its quote, and keeps them sorted. Load subscribes the sectors and their market, fills
 * rows_ and sorts; after that OnDataNotify reads rows again and tells the caller how much has
 * changed. rows_ stays in the order of the table, while order_ holds indices into it, through
 * which GetRow and FindRow work.
 */
#include "market/sectors/SectorList.h"

#include "RvProxy/DataSets.h"
#include "draw/QuoteFields.h"
#include "kyStock/StockKey.h"
#include "market/pane/Markets.h"
#include "market/sectors/SectorModeData.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace
{
// What older pages have in place of a category.
constexpr std::pair<const char*, const char*> kOldGroups[] = {
    {"G10010020", "1,1"}, {"G10010025", "1,2"}, {"G10010030", "1,3"}, {"G10010040", "1,4"}};

// In percent, so a changeRatio of 125 gives 1.25. A missing figure stays kNoReal, which sorting
// needs; GetCompared turns it into 0.
double ReadCompared(const SectorRow& row, int type)
{
    if (type == CSectorModeData::kTurnoverShare) return row.share;
    if (type == CSectorModeData::kShareGap) return row.GetShareGap();
    return row.changeRatio == kNoInt ? kNoReal : row.changeRatio * 0.01;
}

double ReadFigure(const SectorRow& row, int column, int chartType)
{
    // One mark for what is missing, so that sorting and counting test against kNoReal alone,
    // whatever the column.
    const auto toReal = [](int value) { return value == kNoInt ? kNoReal : value; };
    switch (column) {
    case CSectorList::kTime: return toReal(row.time);
    // The index is kept as shown text: "1,234.5" has to lose its comma to be read as 1234.5.
    case CSectorList::kIndex: return row.index == kNoText ? kNoReal : ToDouble(Replace(row.index, ",", ""));
    case CSectorList::kChange: return toReal(row.changeValue);
    case CSectorList::kRatio: return toReal(row.changeRatio);
    case CSectorList::kTurnover: return toReal(row.turnover);
    case CSectorList::kShare: return row.share;
    case CSectorList::kAverageShare: return row.averageShare;
    case CSectorList::kShareGap: return row.GetShareGap();
    default: return ReadCompared(row, chartType);
    }
}
} // namespace

// Rows with the same key are gathered into one category, in the order in which the keys first
// appear. Group "1" with category "2" gives "1,2"; a group without categories gives "1,", with
// nothing after the comma.
std::vector<SectorCategory> ListSectorCategories()
{
    constexpr std::size_t kLeastTexts = 5;
    std::vector<SectorCategory> categories;
    const CStockKey::Table table = CStockKey::GetInfoData(infoset::MoneyFlow);
    for (const DataRow& row : table->rows) {
        const std::vector<CString>& texts = row.texts;
        // Texts up to index 4 are read below. Symbol and name are counted from the end, so they
        // are found in rows of any length from five on.
        if (texts.size() < kLeastTexts) continue;
        const bool hasCategories = texts[2] != "0";
        const CString key = texts[1] + "," + (hasCategories ? texts[4] : CString());
        auto known = std::ranges::find(categories, key, &SectorCategory::key);
        if (known == categories.end())
            known = categories.insert(known, {texts[1], texts[0], key, hasCategories ? texts[3] : CString(), {}});
        known->sectors.emplace_back(texts[texts.size() - 2], texts.back());
    }
    return categories;
}

// Also 0 for an empty list, so a caller must test for that before using the place.
int FindSectorCategory(const std::vector<SectorCategory>& categories, const CSectorModeData& settings)
{
    auto chosen = std::ranges::find_if(
        categories, [&](const SectorCategory& each) { return CompareNoCase(each.key, settings.groupSubIdx) == 0; });
    if (chosen == categories.end()) chosen = std::ranges::find(categories, settings.groupIdx, &SectorCategory::group);
    return chosen == categories.end() ? 0 : static_cast<int>(chosen - categories.begin());
}

// Rounding comes before subtracting, so that the gap agrees with the two shares on the screen:
// 12.344 and 10.006 give 12.34 - 10.01 = 2.33, where the plain difference would show 2.34.
double SectorRow::GetShareGap() const
{
    if (share == kNoReal || averageShare == kNoReal) return kNoReal;
    return (std::round(share * 100) - std::round(averageShare * 100)) / 100;
}

double SectorRow::GetCompared(int type) const
{
    const double value = ReadCompared(*this, type);
    return value == kNoReal ? 0 : value;
}

// --- Loading

void CSectorList::Load(CSectorModeData& settings)
{
    Clear();
    for (const auto& [group, category] : kOldGroups) {
        if (CompareNoCase(settings.groupId, group) == 0) settings.groupSubIdx = category;
    }
    // The old group has just been turned into a category; left in place, it would override a later
    // choice at the next Load.
    settings.groupId.clear();

    const std::vector<SectorCategory> categories = ListSectorCategories();
    if (categories.empty()) return;
    const auto chosen = categories.begin() + FindSectorCategory(categories, settings);
    // Written back, so that the settings name the category really shown, even when the search fell
    // back to another.
    settings.groupIdx = chosen->group;
    settings.groupSubIdx = chosen->key;
    title_ = chosen->groupName + chosen->name;

    CString ids;
    for (const auto& [symbol, name] : chosen->sectors)
        ids += (ids.empty() ? "" : ",") + symbol;
    handle_ = pool_.AddQuoteListWithData(ids);
    // Must come before the rows are read, since ReadRow takes the share from the market keys. A
    // category has at least one sector, so front() exists.
    LoadMarkets(chosen->group, chosen->sectors.front().first);
    for (const auto& [symbol, name] : chosen->sectors) {
        if (pool_.GetPoolStockKey(symbol)) rows_.push_back(ReadRow({.symbol = symbol, .name = name}));
    }
    // Needed even when unsorted: Sort fills order_, and GetCount is 0 until then.
    Sort({settings.sortColumn, settings.sortType, settings.type});
}

void CSectorList::Clear()
{
    if (handle_ > 0) pool_.RemoveQuoteListWithData(std::exchange(handle_, 0));
    marketPool_.ClearPoolStockKey();
    markets_.clear();
    rows_.clear();
    order_.clear();
    title_.clear();
}

void CSectorList::LoadMarkets(const CString& group, const CString& firstSector)
{
    if (group == "1") markets_ = {CStaticKey(firstSector).GetSubExchange() == "O" ? kOtcMarket : kListedMarket};
    if (group == "2") markets_ = {"000001.SH", "399106.SZ"};
    if (group == "3") markets_ = {"HSI.HK"};
    for (const CString& market : markets_) {
        if (!marketPool_.AddPoolStockKey(market)) return markets_.clear(); // half a market has no shares
    }
    // Quotes and trades are requested only once every market has its key.
    for (const CString& market : markets_) {
        marketPool_.GetPoolStockKey(market)->UpdateQuote();
        marketPool_.GetPoolStockKey(market)->UpdateTick(tick::Trades);
    }
}

CStockKey* CSectorList::GetMarketKey(int index) const
{
    return index >= 0 && index < std::ssize(markets_)
               ? marketPool_.GetPoolStockKey(markets_[static_cast<std::size_t>(index)])
               : nullptr;
}

CString CSectorList::GetSymbols() const
{
    std::vector<CString> symbols;
    for (const SectorRow& row : rows_)
        symbols.push_back(row.symbol);
    return Join(symbols, ",");
}

// Starts from symbol and name alone, so a figure that the quote no longer has becomes missing
// again instead of keeping its old value.
SectorRow CSectorList::ReadRow(const SectorRow& before) const
{
    SectorRow row{.symbol = before.symbol, .name = before.name};
    const CStockKey* const key = pool_.GetPoolStockKey(row.symbol);
    if (!key || !key->IsQuoteValid()) return row;
    row.time = key->GetField(field::Time);
    if (key->GetField(field::Price) > 0) key->GetFieldString(field::Price, row.index);
    row.changeValue = key->GetFieldString(field::Change, row.change);
    row.changeRatio = key->GetField(field::ChangeRatio);
    row.turnover = key->GetField(field::TotalVolume);
    std::vector<const CStockKey*> markets;
    for (int market = 0; market < std::ssize(markets_); ++market)
        markets.push_back(GetMarketKey(market));
    if (!markets.empty())
        row.share = CalcFieldValue(QuoteKeys{.key = *key, .markets = markets}, field::TurnoverShare).number;
    CString text;
    const double average = key->GetDoubleFieldString(field::AverageShare, text);
    // The field is a fraction, the row holds percent: 0.0123 becomes 1.23. The mark for a missing
    // value must not be multiplied, or it would pass for a figure.
    if (average != kNoReal) row.averageShare = 100 * average;
    return row;
}

// --- News

// Shares hang on the market's turnover, so its news concern every row.
CSectorList::News CSectorList::OnDataNotify(const RvNotify& notify)
{
    if (notify.code == RvCode::ExchSymbolChange || notify.code == RvCode::GroupChange) return News::List;
    if (notify.code == RvCode::InfoDataChange && notify.GetInfoSet() == infoset::MoneyFlow) return News::List;
    // Asked ahead of the condition below, so that both pools get every notice that comes this far.
    const bool isOfMarket = marketPool_.DoRvSDataNotify(notify);
    if (!pool_.DoRvSDataNotify(notify) && !isOfMarket) return News::None;
    bool hasNews = false;
    for (SectorRow& row : rows_) {
        if (!isOfMarket && CompareNoCase(row.symbol, CString(notify.GetSymbol())) != 0) continue;
        const SectorRow before = std::exchange(row, ReadRow(row));
        hasNews = hasNews || !(row == before);
    }
    if (!hasNews) return News::None;
    // Ordinary quotes leave the rows where they stand. They are sorted again only when fewer lack
    // a figure than at the last sorting: with 20 then and 19 now, one more row can be placed.
    if (CountWithoutFigure() >= unplaced_) return News::Rows;
    Sort(sorting_);
    return News::Order;
}

// --- Order

int CSectorList::FindRow(std::string_view symbol) const
{
    // Gives the place in order_, which fits GetRow, not the index in rows_.
    const auto found = std::ranges::find_if(
        order_, [&](int row) { return CompareNoCase(rows_[static_cast<std::size_t>(row)].symbol, symbol) == 0; });
    return found == order_.end() ? -1 : static_cast<int>(found - order_.begin());
}

int CSectorList::CountWithoutFigure() const
{
    if (!sorting_.IsByFigure()) return 0;
    return static_cast<int>(std::ranges::count_if(rows_, [this](const SectorRow& row) {
        return ReadFigure(row, sorting_.column, sorting_.chartType) == kNoReal;
    }));
}

// Rows without a figure stand last. Before the first quotes these are all: they are sorted again when they have one.
void CSectorList::Sort(const Sorting& sorting)
{
    // Stored first, because CountWithoutFigure reads sorting_.
    sorting_ = sorting;
    unplaced_ = CountWithoutFigure();
    order_.resize(rows_.size());
    std::iota(order_.begin(), order_.end(), 0);
    if (sorting.sortType == CSectorModeData::kUnsorted || sorting.column < 0) return;
    const bool isDescending = sorting.sortType == CSectorModeData::kDescending;
    // Descending swaps the comparison rather than reversing the result, so equal rows keep the
    // order of the table both ways.
    const auto isBefore = [isDescending](const auto& a, const auto& b) { return isDescending ? b < a : a < b; };
    std::ranges::stable_sort(order_, [&](int left, int right) {
        const SectorRow &a = rows_[static_cast<std::size_t>(left)], &b = rows_[static_cast<std::size_t>(right)];
        if (!sorting.IsByFigure()) return isBefore(a.name, b.name);
        const double first = ReadFigure(a, sorting.column, sorting.chartType),
                     second = ReadFigure(b, sorting.column, sorting.chartType);
        // Decided before the direction is applied: 3, missing, 5 becomes 5, 3, missing or 3, 5,
        // missing. Two missing ones count as equal, which the sort requires.
        if (first == kNoReal || second == kNoReal) return first != kNoReal && second == kNoReal;
        return isBefore(first, second);
    });
}
