/*
 * Keeps the lines of a list in list order and shows them through a second vector, order_, that
 * holds their positions. Sorting and restoring change order_ alone; inserting and removing lines
 * change both vectors and then renumber the lines. Row arguments index order_, position arguments
 * index lines_, and sort keys are looked up by listIndex, which counts symbols without headings.
 * Hidden headings stay in order_, behind the rows that are shown.
 */
#include "quote/QuoteRows.h"

#include "core/Missing.h"

#include <cmath>

// Merges both lists; a section's position counts the lines before it, headings included. Symbols
// A, B, C with X at 0 and Y at 2 give X, A, Y, B, C. Headings placed beyond the last symbol follow
// at the end.
void CQuoteRows::BuildRows(const std::vector<CString>& symbols, const std::vector<Section>& sections)
{
    lines_.clear();
    auto symbol = symbols.begin();
    auto section = sections.begin();
    while (symbol != symbols.end() || section != sections.end()) {
        const bool isHeadingDue = section != sections.end() && section->first <= std::ssize(lines_);
        if (isHeadingDue || symbol == symbols.end()) lines_.push_back({.caption = (section++)->second});
        else lines_.push_back({.listIndex = 0, .symbol = *symbol++});
    }
    Renumber();
    RestoreNaturalOrder();
}

// X, A, Y, B, C get the indexes 100000, 0, 200000, 1, 2. A line keeps its kind, so this can be
// repeated after each change, as long as there are fewer symbols than kSectionIndex.
void CQuoteRows::Renumber()
{
    int symbols = 0;
    sectionCount_ = 0;
    for (int position = 0; QuoteRow & line : lines_) {
        line.position = position++;
        line.listIndex = line.IsSymbol() ? symbols++ : ++sectionCount_ * QuoteRow::kSectionIndex;
    }
}

void CQuoteRows::SetHeadings(Headings headings)
{
    headings_ = headings;
    RestoreNaturalOrder();
}

int CQuoteRows::GetCount() const
{
    // Cutting the count is enough to hide the headings, because MakeNaturalOrder puts them last in
    // this mode.
    return headings_ == Headings::Hidden ? GetSymbolCount() : static_cast<int>(lines_.size());
}

std::vector<CString> CQuoteRows::GetSymbols() const
{
    std::vector<CString> symbols;
    for (int row = 0; row < GetCount(); ++row) {
        if (IsSymbolRow(row)) symbols.push_back((*this)[row].symbol);
    }
    return symbols;
}

// --- Finding

int CQuoteRows::FindRowOfSymbol(const CString& symbol) const
{
    for (int row = 0; row < GetCount(); ++row) {
        if (IsSymbolRow(row) && (*this)[row].symbol == symbol) return row;
    }
    return -1;
}

int CQuoteRows::FindRowOfPosition(int position) const
{
    // An unknown position yields the size of order_, and a hidden heading a row past the shown
    // ones; both fail the test below.
    const auto row = std::ranges::find(order_, position) - order_.begin();
    return row < GetCount() ? static_cast<int>(row) : -1;
}

int CQuoteRows::FindSymbolRow(int from, RowStep step) const
{
    for (int row = from; row >= 0 && row < GetCount(); row += static_cast<int>(step)) {
        if (IsSymbolRow(row)) return row;
    }
    return -1;
}

int CQuoteRows::FindNearestSymbolRow(int from, RowStep step) const
{
    // In an empty table this gives 0, which FindSymbolRow rejects, so the result is -1.
    const int start = std::max(std::min(from, GetCount() - 1), 0);
    const int row = FindSymbolRow(start, step);
    return row >= 0 ? row : FindSymbolRow(start, step == RowStep::Up ? RowStep::Down : RowStep::Up);
}

// --- Order

std::vector<int> CQuoteRows::MakeNaturalOrder() const
{
    // For X, A, Y, B, C the order is 0 1 2 3 4 with headings in place, and otherwise 1 3 4 0 2.
    std::vector<int> order;
    std::vector<int> atEnd;
    order.reserve(lines_.size());
    for (const QuoteRow& line : lines_)
        (line.IsSymbol() || headings_ == Headings::InPlace ? order : atEnd).push_back(line.position);
    order.insert(order.end(), atEnd.begin(), atEnd.end());
    return order;
}

void CQuoteRows::RestoreNaturalOrder() { order_ = MakeNaturalOrder(); }

// The keys lie side by side while they are sorted, and the rows themselves never move.
template <class Key, class ReadKey, class IsLess>
void CQuoteRows::SortSections(SortState state, ReadKey readKey, IsLess isLess)
{
    // Starting from the list's order makes ties independent of any earlier sort. Each run of
    // symbols up to a heading is sorted by itself; with the headings at the end there is one run,
    // so all symbols are sorted together.
    RestoreNaturalOrder();
    if (state == SortState::None) return;

    using Entry = std::pair<Key, int>;
    std::vector<Entry> known;
    std::vector<int> missing;
    for (auto row = order_.begin(); row != order_.end();) {
        auto sorted = row;
        known.clear();
        missing.clear();
        for (; row != order_.end() && lines_[*row].IsSymbol(); ++row) {
            if (const std::optional<Key> key = readKey(lines_[*row].listIndex)) known.emplace_back(*key, *row);
            else missing.push_back(*row);
        }
        // Descending swaps the operands instead of reversing the result, so equal keys stay in
        // list order both ways.
        std::ranges::stable_sort(known, [&](const Entry& a, const Entry& b) {
            return state == SortState::Ascending ? isLess(a.first, b.first) : isLess(b.first, a.first);
        });
        for (const Entry& entry : known)
            *sorted++ = entry.second;
        std::ranges::copy(missing, sorted);
        if (row != order_.end()) ++row; // the heading stays
    }
}

void CQuoteRows::Sort(std::span<const double> values, SortState state)
{
    const auto readValue = [values](int index) {
        const double value = values[index];
        // NaN has no place in an ordering and would break the sort, so it counts as missing.
        return value == kNoReal || std::isnan(value) ? std::nullopt : std::optional(value);
    };
    SortSections<double>(state, readValue, std::less());
}

void CQuoteRows::Sort(std::span<const CString> texts, SortState state)
{
    const auto readText = [texts](int index) {
        // The keys are views into texts, which must therefore stay unchanged until the sort is
        // done.
        const std::string_view text = texts[index];
        return text.empty() || text == kNoText ? std::nullopt : std::optional(text);
    };
    SortSections<std::string_view>(
        state, readText, [](std::string_view a, std::string_view b) { return CompareNoCase(a, b) < 0; });
}

std::vector<int> CQuoteRows::GetListIndexes() const
{
    std::vector<int> indexes;
    for (const int position : order_)
        indexes.push_back(lines_[position].listIndex);
    return indexes;
}

bool CQuoteRows::ApplyOrder(const std::vector<int>& positions)
{
    const std::vector<int> natural = MakeNaturalOrder();
    if (positions.size() != natural.size()) return false;

    // Between two headings stand the same symbols as in the natural order, which is ascending there.
    std::vector<int> resorted = positions;
    std::size_t start = 0;
    // Runs one past the last row, so that the stretch after the last heading is sorted too. With
    // headings at 0 and 2, the order 0 1 2 4 3 is accepted, while 1 0 2 3 4 is refused because a
    // heading has moved.
    for (std::size_t row = 0; row <= natural.size(); ++row) {
        if (row < natural.size() && lines_[natural[row]].IsSymbol()) continue;
        std::sort(resorted.begin() + start, resorted.begin() + row);
        start = row + 1;
    }
    if (resorted != natural) return false;
    order_ = positions;
    return true;
}

// --- Changes

void CQuoteRows::InsertRow(int row, int position, const CString& symbol)
{
    lines_.insert(lines_.begin() + position, {.listIndex = 0, .symbol = symbol});
    // Shifts before the new entry goes in, or that one would move as well. Inserting position 1 at
    // row 0 turns 2 0 1 into 3 0 2, and then into 1 3 0 2.
    for (int& each : order_)
        each += each >= position;
    order_.insert(order_.begin() + row, position);
    Renumber();
}

void CQuoteRows::RemoveRow(int row)
{
    const int position = order_[row];
    lines_.erase(lines_.begin() + position);
    order_.erase(order_.begin() + row);
    for (int& each : order_)
        each -= each > position;
    Renumber();
}
