/*
 * Turns a list's kind and id into text and back. Changes of kind or id pass through SetData, which
 * also clears name and members when the list becomes another one. Parsing therefore sets kind and
 * id first, and name and members afterwards.
 */
#include "kySymbol/ListID.h"

namespace
{
CString GetFirstPart(const CString& id) { return id.substr(0, id.find(',')); }

// A list with an id of its own, which has no "," in it.
bool HasOwnID(int type) { return type == kListUser || type == kListHoldings; }
} // namespace

CString CListID::GetSymbolList() const { return type_ == kListSymbols ? id_ : symbols_; }

void CListID::SetData(int type, const CString& id)
{
    CString wanted = id;
    // For kind 1, "1,AB" becomes "AB". Cutting two characters is enough because both kinds with an
    // own id have one digit.
    if (HasOwnID(type) && id.starts_with(std::to_string(type) + ",")) wanted = id.substr(2);
    if (HasOwnID(type)) wanted = Trim(wanted);
    // The same list given again keeps its name and members.
    if (type == type_ && wanted == id_) return;
    type_ = type;
    id_ = wanted;
    SetNameAndList({}, {});
}

void CListID::SetNameAndList(const CString& name, const CString& symbols)
{
    name_ = name;
    symbols_ = symbols;
}

CString CListID::ToString() const { return Format("%d,%s", type_, id_); }

bool CListID::FromString(const CString& text)
{
    // The comma must be the second character, so the kind is a single digit: "12,AB" is refused.
    if (Find(text, ",") != 1 || text[0] < '0' || text[0] > '9') return false;
    SetData(text[0] - '0', text.substr(2));
    return true;
}

CString CListID::ToStringForList() const
{
    CString text = ToString() + ";" + name_;
    if (!symbols_.empty()) text += "," + symbols_;
    return text;
}

bool CListID::FromStringForList(const CString& text)
{
    const auto end = text.find(';');
    if (!FromString(text.substr(0, end))) return false;
    // "1,AB;Tech,X,Y" gives the id "AB", the name "Tech" and the members "X,Y".
    const CString rest = end == CString::npos ? CString() : text.substr(end + 1);
    const auto name = rest.find(',');
    SetNameAndList(rest.substr(0, name), name == CString::npos ? CString() : rest.substr(name + 1));
    return true;
}

bool CListID::IsEqualGroup(const CListID& other) const
{
    return type_ == other.type_ && GetFirstPart(id_) == GetFirstPart(other.id_);
}

CString ToAttr(const CListID& list) { return list.ToString(); }
bool FromAttr(const CString& text, CListID& list) { return list.FromStringForList(text); }
