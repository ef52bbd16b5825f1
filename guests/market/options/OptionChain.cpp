/*
 * Arranges option series into groups by month and by strike, and keeps the order and the visible
 * part of their rows. BuildChain parses the attributes of the symbols, sorts the series once for
 * each grouping and has MakeGroups cut the sorted list into groups and rows. COptionRows sorts a
 * list of indices and leaves the rows themselves in place. CRowView knows nothing but row numbers,
 * and keeps its top within the rows there are.
 */
#include "market/options/OptionChain.h"

#include "RvProxy/Attributes.h"
#include "RvProxy/RvProxy.h"
#include "kyStock/ExtendAttr.h"

#include <cmath>
#include <numeric>

namespace
{
constexpr const char* kRegularWeek = "W6";

int CountDecimals(const CString& number)
{
    const int point = Find(number, ".");
    return point < 0 ? 0 : static_cast<int>(number.size()) - point - 1;
}

bool IsSameMonth(const OptionSeries& first, const OptionSeries& second)
{
    return CompareNoCase(first.label, second.label) == 0;
}
bool IsSameStrike(const OptionSeries& first, const OptionSeries& second)
{
    return CompareStrikes(first.strike, second.strike) == 0;
}

// Series that belong to one row stand beside each other.
std::vector<OptionGroup> MakeGroups(const std::vector<OptionSeries>& sorted, bool isByStrike)
{
    std::vector<OptionGroup> groups;
    const OptionSeries* before = nullptr;
    for (const OptionSeries& series : sorted) {
        // The two tests change roles with isByStrike: one bounds the group, the other the row
        // within it. Both look only at the series just before, so an unsorted list would break a
        // group into several.
        const bool isSameGroup = before && (isByStrike ? IsSameStrike : IsSameMonth)(*before, series);
        const bool isSameRow = isSameGroup && (isByStrike ? IsSameMonth : IsSameStrike)(*before, series);
        // The first series has none before it and opens both a group and a row, so back() below
        // does not meet an empty vector. A new group also forces a new row.
        if (!isSameGroup) groups.push_back({isByStrike ? series.strike : series.label, series.isRegular, {}});
        std::vector<OptionRow>& rows = groups.back().rows;
        // Whichever side comes first opens the row, and the other fills the symbol left empty. Of
        // two calls with the same month and strike, the later one stays.
        if (!isSameRow) rows.push_back({series.month, series.label, series.strike, {}, {}});
        (series.isCall ? rows.back().call : rows.back().put) = series.symbol;
        before = &series;
    }
    return groups;
}
} // namespace

int CompareStrikes(const CString& first, const CString& second)
{
    // The larger count of decimals makes both strikes whole: 100.5 and 100.25 become 10,050 and
    // 10,025. So "100" equals "100.0", and errors of binary fractions do not tell equal strikes
    // apart.
    const double scale = std::pow(10, std::max(CountDecimals(first), CountDecimals(second)));
    const std::int64_t one = std::llround(ToDouble(first) * scale), other = std::llround(ToDouble(second) * scale);
    return (one > other) - (one < other);
}

// --- What a series is

std::optional<OptionSeries> ParseOptionSeries(const CString& symbol, const CString& attributes, int endDate)
{
    const auto get = [&](const char* name) {
        CString value;
        ParseExtAttr(attributes, name, value);
        return value;
    };
    const CString year = get("V1"), weekKind = get("V5"), weekNumber = get("V6");
    // Without a year, the month and the label come from the end date, which is then required.
    const bool isDated = year.empty();
    OptionSeries series{.symbol = symbol, .month = get("V2"), .strike = get("V3")};
    series.isCall = CompareNoCase(get("V4"), "C") == 0;
    if (series.strike.empty() || get("V4").empty() || (isDated && endDate <= 0)) return std::nullopt;
    // 20250319 / 100 is 202503, and the remainder by 100 gives "03".
    if (isDated) series.month = Format("%02d", endDate / 100 % 100);
    if (series.month.empty()) return std::nullopt;

    // A series lacking the kind or the number of its week counts as regular.
    const CString week = weekKind.empty() || weekNumber.empty() ? CString(kRegularWeek) : weekKind + weekNumber;
    series.isRegular = CompareNoCase(week, kRegularWeek) == 0;
    // The end date 20250319 gives "2025/0319", a year and a month "2025/03". A week that is not
    // regular is added behind, as in "2025/03W2", and so forms a group of its own.
    series.label = isDated ? Format("%d/%02d%02d", endDate / 10000, endDate / 100 % 100, endDate % 100)
                           : year + "/" + series.month;
    if (!series.isRegular) series.label += week;
    return series;
}

void COptionChain::BuildChain(const std::vector<CString>& symbols)
{
    std::vector<OptionSeries> series;
    // All symbols go into one request, joined by commas.
    for (const BaseAttr& symbol : RvGetBaseAttrs(Join(symbols, ","))) {
        const std::vector<CString> attributes = RvGetExtendAttr(symbol.id, attribute::Series);
        // 0 stands for no end date, and makes the parser reject a series that has no year either.
        const int endDate = symbol.isDatedSeries ? symbol.lastTradingDate : 0;
        // Symbols that have no attributes or cannot be parsed are left out, and the rest still
        // forms a chain.
        if (attributes.empty()) continue;
        if (auto parsed = ParseOptionSeries(symbol.id, attributes.front(), endDate))
            series.push_back(std::move(*parsed));
    }
    BuildChain(std::move(series));
}

void COptionChain::BuildChain(std::vector<OptionSeries> series)
{
    // "2025/03" alone would sort before "2025/03W2". Compared as "2025/03W6" it comes after it;
    // the label itself is not changed.
    const auto getMonth = [](const OptionSeries& one) { return one.isRegular ? one.label + kRegularWeek : one.label; };
    const auto compareMonths = [&](const OptionSeries& first, const OptionSeries& second) {
        return CompareNoCase(getMonth(first), getMonth(second)); // a month stands behind its weeks
    };
    const auto compareStrikes = [](const OptionSeries& first, const OptionSeries& second) {
        return CompareStrikes(first.strike, second.strike);
    };
    const auto sortBy = [&series](const auto& compare, const auto& thenCompare) {
        std::ranges::stable_sort(series, [&](const OptionSeries& first, const OptionSeries& second) {
            const int order = compare(first, second);
            return order != 0 ? order < 0 : thenCompare(first, second) < 0;
        });
    };
    // Each grouping reads the order that the sort right before it left in the same vector, so
    // these lines cannot be rearranged.
    sortBy(compareMonths, compareStrikes);
    months_ = MakeGroups(series, false);
    sortBy(compareStrikes, compareMonths);
    strikes_ = MakeGroups(series, true);
}

int COptionChain::FindGroup(bool isByStrike, const CString& name) const
{
    const auto& groups = GetGroups(isByStrike);
    const auto found =
        std::ranges::find_if(groups, [&](const OptionGroup& group) { return CompareNoCase(group.name, name) == 0; });
    return found == groups.end() ? -1 : static_cast<int>(found - groups.begin());
}

int COptionChain::GetDefaultGroup(bool isByStrike) const
{
    if (IsEmpty()) return -1;
    // Months start with the first regular one, or with the first at all if every one is a week;
    // strikes start with the first.
    const auto regular = std::ranges::find(months_, true, &OptionGroup::isRegular);
    return isByStrike || regular == months_.end() ? 0 : static_cast<int>(regular - months_.begin());
}

// --- Rows in sight

void CRowView::SetSize(int count, int page)
{
    count_ = std::max(count, 0);
    page_ = std::max(page, 0);
    // Starts from the wish and not from the present top. With 30 rows, row 25 chosen and a page of
    // 10 the top is 20; when the page shrinks to 4, it returns to 25.
    Restore(chosen_);
}

void CRowView::Restore(int chosen)
{
    chosen_ = chosen;
    top_ = std::clamp(chosen, 0, std::max(count_ - page_, 0));
}

bool CRowView::ScrollTo(int row)
{
    const int before = top_;
    Restore(row);
    // Scrolling makes the row that was reached the new wish, so a target beyond the end does not
    // come back at the next change of size.
    chosen_ = top_;
    return top_ != before;
}

// 25 rows with a page of 10 start at 0, 10 and 15, and then at 0 again: the last page is filled up
// rather than cut.
bool CRowView::TurnPage() { return ScrollTo(GetEnd() >= count_ ? 0 : top_ + page_); }

bool CRowView::CentreOn(int row) { return ScrollTo(row - page_ / 2); }

// --- The rows of a group

void COptionRows::SetRows(std::vector<OptionRow> rows)
{
    rows_ = std::move(rows);
    // Indices of the former rows could point past the end of the new ones.
    RestoreOrder();
}

void COptionRows::RestoreOrder()
{
    order_.resize(rows_.size());
    std::iota(order_.begin(), order_.end(), 0);
}

int COptionRows::FindPlace(const CString& symbol) const
{
    // An empty symbol must not be searched for: it would match the first row that lacks a call or
    // a put.
    for (int place = 0; !symbol.empty() && place < GetCount(); ++place)
        if ((*this)[place].call == symbol || (*this)[place].put == symbol) return place;
    return -1;
}

void COptionRows::SortBy(const std::vector<double>& values, Order order, bool isCall)
{
    // Equal values fall back to the order of the rows as set, not to that of an earlier sort. The
    // values are indexed by that order too, one for each row.
    RestoreOrder();
    const auto getKey = [&](int id) {
        const bool isMissing = values[id] == kNoReal;
        const double value = order == Order::Descending ? -values[id] : values[id];
        // Missing values go last in either direction, and among them those without a symbol at the
        // very end. Negating reverses only the values: 3, missing, 7 descending gives 7, 3,
        // missing. The 0 makes missing ones equal, so they keep their order.
        return std::tuple(isMissing, isMissing && rows_[id].GetSymbol(isCall).empty(), isMissing ? 0 : value);
    };
    std::ranges::stable_sort(order_, {}, getKey);
}

int COptionRows::FindAtTheMoneyRow(double price) const
{
    int nearest = -1;
    double least = 0;
    for (int place = 0; price > 0 && place < GetCount(); ++place) {
        const double distance = std::abs(price - ToDouble((*this)[place].strike));
        // The first of two equally near strikes stays: for a price of 105, the one of 100 and 110
        // that stands higher up. The result is a place in the present order, or -1 without a price
        // above 0.
        if (nearest >= 0 && distance >= least) continue;
        nearest = place;
        least = distance;
    }
    return nearest;
}
