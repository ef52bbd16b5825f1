#include "protocol/RowReader.h"

#include <algorithm>

namespace
{
constexpr FieldTable kNoFields;
constexpr std::size_t kLongRecord = 2000;

std::vector<std::string_view> GetNames(const FieldTable* table)
{
    std::vector<std::string_view> names;
    if (table) std::ranges::transform(*table, std::back_inserter(names), &FieldEntry::attribute);
    return names;
}

// Deeper than this the rows came nearly sorted, which this quicksort takes badly: the rest keeps equal rows as they
// came.
constexpr int kMaxDepth = 64;

template <class Before>
void QuickSort(RowKey* first, RowKey* last, Before before, int depth)
{
    if (last - first < 2) return;
    if (depth == 0) {
        std::stable_sort(first, last, before);
        return;
    }
    const RowKey pivot = *first;
    RowKey* i = first;
    RowKey* j = last;
    while (true) {
        do
            ++i;
        while (i < last && before(*i, pivot));
        do
            --j;
        while (j > first && before(pivot, *j));
        if (i >= j) break;
        std::swap(*i, *j);
    }
    std::swap(*first, *j);
    QuickSort(first, j, before, depth - 1);
    QuickSort(j + 1, last, before, depth - 1);
}

// Servers mostly send rows in the order of time. Where no two are equal, there is only one result.
template <class Before>
void Sort(std::vector<RowKey>& rows, Before before)
{
    const auto breaks = [&](const RowKey& a, const RowKey& b) { return !before(a, b); };
    const auto breaksReverse = [&](const RowKey& a, const RowKey& b) { return !before(b, a); };
    if (std::ranges::adjacent_find(rows, breaks) == rows.end()) return;
    if (std::ranges::adjacent_find(rows, breaksReverse) == rows.end()) std::ranges::reverse(rows);
    else QuickSort(rows.data(), rows.data() + rows.size(), before, kMaxDepth);
}
} // namespace

void SortRows(std::vector<RowKey>& rows, RowOrder order)
{
    const auto before = [](const RowKey& a, const RowKey& b) { return a.first < b.first; };
    const auto after = [](const RowKey& a, const RowKey& b) { return b.first < a.first; };
    if (order == RowOrder::Ascending) Sort(rows, before);
    if (order == RowOrder::Descending) Sort(rows, after);
}

DUDRowReader::DUDRowReader(const DUDCommand& command, DUDCall& call)
    : command_(command), call_(call), fields_(command.fields ? *command.fields : kNoFields),
      rowAttributes_(GetNames(command.fields)), detailAttributes_(GetNames(command.details))
{
}

// The tree of a long reply is far larger than a processor's cache, so it is walked once, in its own order.
void DUDRowReader::SelectRows(const CXmlNode& data)
{
    const bool sorts = command_.sortKey && command_.order != RowOrder::AsReceived && !call_.keepsServerOrder;
    elements_ = data.GetChildren("Row");
    values_.resize(elements_.size() * fields_.size());
    rows_.clear();
    rows_.reserve(elements_.size());
    for (std::size_t number = 0; number < elements_.size(); ++number) {
        rowAttributes_.Read(elements_[number], GetValues(number));
        rows_.emplace_back(sorts ? command_.sortKey(rowAttributes_) : SortKey(), number);
    }
    if (sorts) SortRows(rows_, command_.order);
}

std::span<const char*> DUDRowReader::GetValues(std::size_t number)
{
    return std::span(values_).subspan(number * fields_.size(), fields_.size());
}

// Sorted rows lie all over the memory. The texts of the next one are fetched ahead, and earlier still where they stand.
void DUDRowReader::Prefetch(std::size_t index)
{
    constexpr std::size_t kFar = 4;
    if (index + kFar >= rows_.size()) return;
    const auto next = GetValues(rows_[index + 1].second), far = GetValues(rows_[index + kFar].second);
    for (std::size_t i = 0; i < next.size(); i += 2) {
        __builtin_prefetch(next[i]);
        __builtin_prefetch(&far[i]);
    }
}

bool DUDRowReader::ReadRow(std::size_t index)
{
    Prefetch(index);
    row_.Begin(static_cast<int>(index), fields_, GetValues(rows_[index].second));
    return !command_.finishRow || command_.finishRow(row_, call_);
}

// The details of the current row, one after the other.
CString DUDRowReader::ReadDetails()
{
    CString xml;
    if (!command_.details) return xml;
    const CXmlNode& element = elements_[rows_[row_.index].second];
    int index = 0;
    std::vector<CXmlNode> details;
    for (const CXmlNode& group : element.GetChildren("Detail"))
        std::ranges::copy(group.GetChildren("Subrow"), std::back_inserter(details));
    std::vector<const char*> values(command_.details->size());
    for (const CXmlNode& detail : details) {
        detailAttributes_.Read(detail, values);
        detail_.Begin(index++, *command_.details, values);
        if (command_.finishDetail && !command_.finishDetail(detail_, row_, call_)) continue;
        xml += "<Detail ";
        detail_.Write(xml);
        xml += " />";
    }
    return xml;
}

void DUDRowReader::ReadRows(const CXmlNode& data, int section, const std::function<void(const DUDRow& row)>& take)
{
    row_.section = section;
    SelectRows(data);
    for (std::size_t index = 0; index < rows_.size(); ++index) {
        if (!ReadRow(index)) continue;
        ReadDetails();
        take(row_);
    }
}

CString DUDRowReader::ReadRecords(const CXmlNode& data, int section)
{
    SelectRows(data);
    if (rows_.empty()) return {};
    row_.section = section;
    CString xml = "<Records>";
    for (std::size_t index = 0; index < rows_.size(); ++index) {
        if (!ReadRow(index)) continue;
        xml += "<Record ";
        row_.Write(xml);
        const CString details = ReadDetails();
        if (details.empty()) xml += " />";
        else xml.append(" >").append(details).append("</Record>");
        // The others are about as long, unless this is an order of a thousand fills.
        if (index == 0) xml.reserve(std::min(xml.size(), kLongRecord) * rows_.size() * 5 / 4);
    }
    xml += "</Records>";
    return xml;
}

CString DUDRowReader::ReadSummary(const CXmlNode& data)
{
    SelectRows(data);
    if (rows_.size() != 1 || !ReadRow(0)) return {};
    CString xml = "<Summary ";
    row_.Write(xml);
    return xml + " />";
}

bool ReadData(const DUDCommand&, const CXmlNode& result, DUDCall& call)
{
    const CXmlNode data = result.SelectSingleNode("Data");
    if (data) call.result.SetInfo("<Info>" + data.ToText() + "</Info>");
    return static_cast<bool>(data);
}

bool ReadPage(const DUDCommand&, const CXmlNode& result, DUDCall& call)
{
    call.result.SetRecords("<Info><Data>" + ToCharacterData(result.GetText()) + "</Data></Info>");
    return true;
}
