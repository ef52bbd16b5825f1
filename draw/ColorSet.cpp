/*
 * Reads the colour schemes from a resource into one static table, into which the colour sets
 * point. LoadScheme settles the scheme's number, which is then also the column in the customer's
 * lists: these hold kSchemeCount entries in a row for each field or group. Where such a list does
 * not fit, the default rule or colour is used.
 */
#include "draw/ColorSet.h"

#include "RvProxy/DataSets.h"
#include "base/SysParam.h"
#include "core/Resource.h"
#include "core/Xml.h"
#include "kyStock/StockKey.h"
#include "kySymbol/SymbolTable.h"
#include "kyTitle/Title.h"
#include "resources/data/Files.h"
#include "resources/pictures/Cursors.h"

namespace
{
using Colors = std::array<COLORREF, color::Count>;

bool IsScheme(int scheme) { return scheme >= 0 && scheme < kSchemeCount; }

void ReadColors(const CXmlNode& scheme, Colors& colors)
{
    for (const CXmlNode& entry : scheme.GetChildren("color")) {
        const int slot = entry.GetInt("ID", -1);
        const auto red = entry.FindAttribute("R"), green = entry.FindAttribute("G"), blue = entry.FindAttribute("B");
        // An incomplete entry is passed over, and its slot keeps the colour it had.
        if (slot < 0 || slot >= color::Count || !red || !green || !blue) continue;
        colors[slot] = RGB(ToInt(*red), ToInt(*green), ToInt(*blue));
    }
}

// Read once the language library is there. Colour sets point into them.
const std::array<Colors, kSchemeCount>& GetSchemes()
{
    static std::array<Colors, kSchemeCount> schemes{};
    static bool isRead = false;
    const FileResource* const resource = isRead ? nullptr : FindResource(file::ColorSchemes);
    // Until the resource is found the table stays zero, which is black, and each call tries again.
    // It is later filled in place, so pointers taken earlier stay right and show the new colours.
    if (!resource) return schemes;
    isRead = true;
    for (const CXmlNode& scheme : ReadXml(resource->content).SelectNodes("/Result/Colorset")) {
        const int number = scheme.GetInt("style", -1);
        if (IsScheme(number)) ReadColors(scheme, schemes[number]);
    }
    return schemes;
}

// Where the customer's colours of a group stand.
std::optional<int> FindGroup(long group)
{
    const CStockKey::Table groups = CStockKey::GetInfoData(infoset::SymbolGroups);
    const DataRow* const row = CStockKey::FindInfoRow(*groups, std::to_string(group));
    if (!row) return {};
    // The row's place in the table, not the group's number, is what the customer's list counts by.
    return static_cast<int>(row - groups->rows.data());
}
} // namespace

COLORREF GetGroupNameColor(int scheme)
{
    constexpr COLORREF kNames[kSchemeCount] = {RGB(255, 255, 255), {}, {}, RGB(255, 244, 95), {}, {}};
    // Not checked here: the scheme must be from 0 to kSchemeCount - 1, as GetKind always is.
    return kNames[scheme];
}

COLORREF GetSchemeColor(color::Slot slot, int scheme)
{
    return IsScheme(scheme) ? GetSchemes()[scheme][slot] : COLORREF{};
}

void CColorSet::LoadScheme(int scheme)
{
    kind_ = IsScheme(scheme) ? scheme : 0;
    Show(GetKind());
}

void CColorSet::Show(int scheme) { colors_ = &GetSchemes()[scheme]; }

// Rules that were stored for another number of fields would colour the wrong ones.
std::uint32_t CColorSet::GetFieldColorRule(int field) const
{
    const std::vector<unsigned>& rules = GetSysParam().fieldColors;
    if (field < 1 || field > kQuoteFieldCount || rules.size() != std::size_t{kQuoteFieldCount} * kSchemeCount) {
        return kColorByField;
    }
    // Fields count from 1: field 3 in scheme 4 stands at 2 * 6 + 4 = 16.
    return rules[(field - 1) * kSchemeCount + GetKind()];
}

std::optional<COLORREF> CColorSet::GetChosenColor(int field) const
{
    const std::uint32_t rule = GetFieldColorRule(field);
    // The rules are the three highest values and this is the lowest of them, so whatever lies
    // below is a colour.
    return rule < kColorByPriceExchanged ? std::optional(COLORREF{rule}) : std::nullopt;
}

// Schemes from 2 on share the third cursor.
CursorId CColorSet::GetPaneCursorID() const { return {cursor::PassLink.value + std::min(kind_, 2)}; }

COLORREF CColorSet::GetSymbolTextColor(const CString& symbol, const CSymbolTableMgr& table) const
{
    CString exchange;
    table.LookUpSymbolGetString(field::Exchange, symbol, {}, exchange);
    if (!table.IsAuthorizedExch(exchange)) return GetColor(color::SymbolWithoutData);

    long group = 0;
    table.LookUpSymbolGetValue(field::NameGroup, symbol, {}, group);
    if (group <= 0) return GetColor(color::SymbolName);
    const std::vector<unsigned>& chosen = GetSysParam().symbolColors;
    const std::optional<int> place = FindGroup(group);
    const std::size_t entry = place.value_or(0) * kSchemeCount + GetKind();
    // For an unknown group the entry is merely 0, so place has to be tested too.
    return place && entry < chosen.size() ? COLORREF{chosen[entry]} : GetGroupNameColor(GetKind());
}
