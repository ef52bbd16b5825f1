/*
 * Treats a title set as comma-separated text: an edit splits it into columns, changes that list
 * and joins it again, so fields that share a column travel together. An edit that is refused hands
 * back the set as it came. The readers further down take a column's fields turn by turn, and both
 * the fixed columns and the list of shown fields rest on them.
 */
#include "quote/QuoteColumns.h"

#include "RvProxy/Fields.h"
#include "draw/QuoteFields.h"
#include "quote/QuoteMessages.h"
#include "resources/texts/Quotes.h"
#include "symbols/StockMgr.h"

namespace
{
std::vector<CString> GetColumns(const CKYTitle& title) { return Split(title.GetFieldList(), ","); }

CKYTitle WithColumns(CKYTitle title, const std::vector<CString>& columns)
{
    title.ChangeTitleField(Join(columns, ","));
    return title;
}

bool IsColumn(const CKYTitle& title, int column) { return column >= 0 && column < title.GetCount(); }
} // namespace

CKYTitle WithMessageColumn(CKYTitle title)
{
    std::vector<CString> columns = GetColumns(title);
    columns.push_back(std::to_string(field::Message));
    return WithColumns(std::move(title), columns);
}

CKYTitle WithoutMessageColumn(CKYTitle title)
{
    std::vector<CString> columns = GetColumns(title);
    // The whole text of a column is compared, so one that holds other fields beside the message
    // stays.
    if (std::erase(columns, std::to_string(field::Message)) == 0) return title;
    return WithColumns(std::move(title), columns);
}

CString GetColumnName(int field)
{
    if (field == field::Message) return text::MessageColumn;
    CStockMgr* const stocks = GetStockMgr();
    return stocks && field > 0 ? stocks->GetTitleMgr()->GetFieldName(field) : CString();
}

int GetFixedColumnCount(const CKYTitle& title)
{
    // Just the first turn is read: id then name gives 2, and all else 1, even a set without
    // columns.
    const bool hasIDAndName =
        GetTitleFieldValue(title, 0, 0) == field::ID && IsSymbolNameField(GetTitleFieldValue(title, 1, 0));
    return hasIDAndName ? 2 : 1;
}

bool IsFieldShown(const CKYTitle& title, int field) { return std::ranges::count(GetTitleFields(title), field) > 0; }

CKYTitle InsertColumn(CKYTitle title, int after, int field)
{
    if (!IsColumn(title, after)) return title;
    std::vector<CString> columns = GetColumns(title);
    columns.insert(columns.begin() + after + 1, std::to_string(field));
    return WithColumns(std::move(title), columns);
}

CKYTitle DeleteColumn(CKYTitle title, int column)
{
    if (!IsColumn(title, column) || column == 0) return title;
    std::vector<CString> columns = GetColumns(title);
    columns.erase(columns.begin() + column);
    return WithColumns(std::move(title), columns);
}

CKYTitle MoveColumn(CKYTitle title, int column, int to)
{
    const int fixed = GetFixedColumnCount(title);
    // Both ends must lie on the same side of the border: with 2 fixed columns, 3 to 1 is refused.
    if (!IsColumn(title, column) || !IsColumn(title, to) || (column < fixed) != (to < fixed)) return title;
    std::vector<CString> columns = GetColumns(title);
    const CString moved = columns[column];
    columns.erase(columns.begin() + column);
    // `to` counts without the moved column: in A,B,C,D, moving 1 to 3 leaves A,C,D, and B goes in
    // at 3, the end.
    columns.insert(columns.begin() + to, moved);
    return WithColumns(std::move(title), columns);
}

std::vector<int> CarryWidths(const CKYTitle& before, const std::vector<int>& widths, const CKYTitle& now)
{
    const std::vector<CString> former = GetColumns(before);
    std::vector<int> carried;
    for (const CString& column : GetColumns(now)) {
        const auto place = std::ranges::find(former, column) - former.begin();
        // A column not found has place former.size(), which fails this test, as does a place
        // beyond the stored widths. With 1,2,3 at 50,60,70, the set 1,9,3 gets 50,0,70.
        carried.push_back(place < std::min(std::ssize(former), std::ssize(widths)) ? widths[place] : 0);
    }
    return carried;
}

namespace
{
int CountFields(const KYTitleField& column)
{
    return static_cast<int>(std::ranges::count_if(column.values, [](int field) { return field > 0; }));
}
} // namespace

int GetTitleFieldValue(const CKYTitle& title, int column, int kind)
{
    KYTitleField fields;
    if (!title.GetTitleField(column, fields) || CountFields(fields) == 0) return 0;
    // Columns with fewer fields start over: of two fields, turn 3 shows values[1]. The test above
    // keeps the divisor from being 0.
    return std::max(fields.values[kind % CountFields(fields)], 0);
}

int GetTitleKindCount(const CKYTitle& title)
{
    int count = 0;
    KYTitleField fields;
    for (int column = 0; title.GetTitleField(column, fields); ++column)
        count = std::max(count, CountFields(fields));
    return count;
}

std::vector<int> GetTitleFields(const CKYTitle& title)
{
    std::vector<int> fields;
    for (int kind = 0; kind < GetTitleKindCount(title); ++kind) {
        for (int column = 0; column < title.GetCount(); ++column) {
            const int field = GetTitleFieldValue(title, column, kind);
            // The first turn goes first: columns 5/7 and 6 give 5, 6, then 7; the second turn's 6
            // is there already.
            if (field > 0 && std::ranges::find(fields, field) == fields.end()) fields.push_back(field);
        }
    }
    return fields;
}
