#include "quote/QuoteColumns.h"

#include "RvProxy/Fields.h"
#include "quote/QuoteFields.h"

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

int GetFixedColumnCount(const CKYTitle& title)
{
    const bool hasIDAndName =
        GetTitleFieldValue(title, 0, 0) == field::ID && IsSymbolField(GetTitleFieldValue(title, 1, 0));
    return hasIDAndName ? 2 : 1;
}

bool IsFieldShown(const CKYTitle& title, int field) { return std::ranges::count(GetTitleFields(title), field) > 0; }

bool ShowSameFields(const CKYTitle& first, const CKYTitle& second)
{
    return std::ranges::is_permutation(GetTitleFields(first), GetTitleFields(second));
}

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
    if (!IsColumn(title, column) || !IsColumn(title, to) || (column < fixed) != (to < fixed)) return title;
    std::vector<CString> columns = GetColumns(title);
    const CString moved = columns[column];
    columns.erase(columns.begin() + column);
    columns.insert(columns.begin() + to, moved);
    return WithColumns(std::move(title), columns);
}

std::vector<int> CarryWidths(const CKYTitle& before, const std::vector<int>& widths, const CKYTitle& now)
{
    const std::vector<CString> former = GetColumns(before);
    std::vector<int> carried;
    for (const CString& column : GetColumns(now)) {
        const auto place = std::ranges::find(former, column) - former.begin();
        carried.push_back(place < std::min(std::ssize(former), std::ssize(widths)) ? widths[place] : 0);
    }
    return carried;
}
