/*
 * Turns the rows of a reply's Data element into XML text or hands them on one by one. SelectRows
 * puts them in the command's order, ReadRow fills the one row object through the attribute reader,
 * and the command's hooks then change or refuse it. Details go the same way through a second row
 * object while their parent is still in place. Both objects are used again for the next element,
 * so a row handed to a caller holds its values only until then.
 */
#include "protocol/RowReader.h"

#include <algorithm>
#include <cstring>

namespace
{
using Entry = std::pair<SortKey, CXmlNode>;

// Deeper than this the rows came nearly sorted, which this quicksort takes badly: the rest keeps equal rows as they
// came.
constexpr int kMaxDepth = 64;

template <class Before>
void QuickSort(Entry* first, Entry* last, Before before, int depth)
{
    if (last - first < 2) return;
    if (depth == 0) {
        std::stable_sort(first, last, before);
        return;
    }
    // A copy, since the swaps below move entries about while it is compared with them.
    const Entry pivot = *first;
    Entry* i = first;
    Entry* j = last;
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
    // This swap can reorder equal rows: of two with the same key, both scans stop at the second,
    // and the two change places.
    std::swap(*first, *j);
    QuickSort(first, j, before, depth - 1);
    QuickSort(j + 1, last, before, depth - 1);
}

// Servers mostly send rows in the order of time. Where no two are equal, there is only one result.
template <class Before>
void Sort(std::vector<Entry>& rows, Before before)
{
    // Equal neighbors count as a break in both directions, so keys 1, 2, 3 stay and 3, 2, 1 are
    // reversed, but 2, 2 goes to the quicksort, whose order of equal rows is wanted.
    const auto breaks = [&](const Entry& a, const Entry& b) { return !before(a, b); };
    const auto breaksReverse = [&](const Entry& a, const Entry& b) { return !before(b, a); };
    if (std::ranges::adjacent_find(rows, breaks) == rows.end()) return;
    if (std::ranges::adjacent_find(rows, breaksReverse) == rows.end()) std::ranges::reverse(rows);
    else QuickSort(rows.data(), rows.data() + rows.size(), before, kMaxDepth);
}
} // namespace

void SortRows(std::vector<std::pair<SortKey, CXmlNode>>& rows, RowOrder order)
{
    const auto before = [](const Entry& a, const Entry& b) { return a.first < b.first; };
    // Descending has its own comparison; reversing an ascending result would leave equal rows in
    // another order.
    const auto after = [](const Entry& a, const Entry& b) { return b.first < a.first; };
    if (order == RowOrder::Ascending) Sort(rows, before);
    if (order == RowOrder::Descending) Sort(rows, after);
}

std::vector<CXmlNode> DUDRowReader::SelectRows(const CXmlNode& data) const
{
    std::vector<CXmlNode> rows = data.GetChildren("Row");
    if (!command_.sortKey || command_.order == RowOrder::AsReceived || call_.keepsServerOrder) return rows;

    std::vector<Entry> entries;
    entries.reserve(rows.size());
    for (CXmlNode& row : rows) {
        // The key is read while the row is still whole, since the next line moves it away.
        SortKey key = command_.sortKey(row);
        entries.emplace_back(std::move(key), std::move(row));
    }
    SortRows(entries, command_.order);
    std::ranges::transform(entries, rows.begin(), [](Entry& entry) { return std::move(entry.second); });
    return rows;
}

// Rows of one reply are alike, so an attribute is looked for first where the row before had it.
void AttributeReader::Read(const CXmlNode& element, const FieldTable& table, DUDRow& row)
{
    element.ReadAttributes(attributes_);
    std::size_t number = 0;
    for (const auto& [name, place] : table)
        row.Put(place, Find(name, number++));
}

std::string_view AttributeReader::Find(std::string_view name, std::size_t number)
{
    if (number >= places_.size()) places_.resize(number + 1);
    std::size_t& place = places_[number];
    const auto isWanted = [&](const Attribute& attribute) {
        // The name must end where the wanted one does, or Price would also match PriceType.
        return std::strncmp(attribute.first, name.data(), name.size()) == 0 && attribute.first[name.size()] == '\0';
    };
    // The remembered place is only a guess: it is checked against the number of attributes and the
    // name, and a wrong one costs a search.
    if (place < attributes_.size() && isWanted(attributes_[place])) return attributes_[place].second;
    const auto found = std::ranges::find_if(attributes_, isWanted);
    // A missing attribute gives an empty value and leaves the remembered place for the next row.
    if (found == attributes_.end()) return {};
    place = static_cast<std::size_t>(found - attributes_.begin());
    return found->second;
}

bool DUDRowReader::ReadRow(const CXmlNode& element, int index)
{
    // Clears the values of the row before, which would otherwise show where the command has no
    // field table.
    row_.Begin(index);
    if (command_.fields) rowAttributes_.Read(element, *command_.fields, row_);
    // False means that the hook refused the row, and the callers leave it out.
    return !command_.finishRow || command_.finishRow(row_, call_);
}

// The details of the current row, one after the other.
CString DUDRowReader::ReadDetails(const CXmlNode& element)
{
    CString xml;
    if (!command_.details) return xml;
    int index = 0;
    std::vector<CXmlNode> details;
    // The Subrows of all Detail groups form one list, so their numbers run on from group to group.
    for (const CXmlNode& group : element.GetChildren("Detail"))
        std::ranges::copy(group.GetChildren("Subrow"), std::back_inserter(details));
    for (const CXmlNode& detail : details) {
        detail_.Begin(index++);
        detailAttributes_.Read(detail, *command_.details, detail_);
        // The hook also gets the parent row. A refused detail is left out but has used up its
        // number.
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
    int index = 0;
    for (const CXmlNode& element : SelectRows(data)) {
        if (!ReadRow(element, index++)) continue;
        // Called for what the detail hook does; the XML it returns is not needed here.
        ReadDetails(element);
        take(row_);
    }
}

CString DUDRowReader::ReadRecords(const CXmlNode& data, int section)
{
    const std::vector<CXmlNode> rows = SelectRows(data);
    // No rows give an empty text, while rows that are all refused still give an empty Records
    // element.
    if (rows.empty()) return {};
    row_.section = section;
    CString xml = "<Records>";
    int index = 0;
    for (const CXmlNode& element : rows) {
        if (!ReadRow(element, index++)) continue;
        xml += "<Record ";
        // Written before the details are read, so the attributes are as finishRow left them.
        row_.Write(xml);
        const CString details = ReadDetails(element);
        if (details.empty()) xml += " />";
        else xml.append(" >").append(details).append("</Record>");
        // Done once, after the first row if it was not refused: 200 characters and 1000 rows
        // reserve 250,000.
        if (index == 1) xml.reserve(xml.size() * rows.size() * 5 / 4); // the others are about as long
    }
    xml += "</Records>";
    return xml;
}

CString DUDRowReader::ReadSummary(const CXmlNode& data)
{
    const std::vector<CXmlNode> rows = data.GetChildren("Row");
    // A single row that the hook refuses gives an empty text too.
    if (rows.size() != 1 || !ReadRow(rows[0], 0)) return {};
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
    // As character data, markup in the page cannot break the XML around it.
    call.result.SetRecords("<Info><Data>" + ToCharacterData(result.GetText()) + "</Data></Info>");
    return true;
}
