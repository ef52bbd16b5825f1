/*
 * Translates the column codes kept in the settings into fields, titles and the question whether a
 * field is text. A position becomes a code first, from the fixed columns or the settings' list,
 * and the code then becomes a field. kColumns serves both directions: it is searched by code for a
 * column of the settings and by field for a title. The name column alone takes its field from the
 * settings instead of from that table.
 */
#include "alerts/pane/NowColumns.h"

#include "RvProxy/Fields.h"
#include "alerts/pane/DUDModeData.h"
#include "resources/texts/Alerts.h"

namespace
{
constexpr int kNameCode = 1;
// settings.nameField is an index into this list, so the order is part of what stored settings
// mean: 1 gives field::ShortName.
constexpr int kNameFields[] = {
    field::Name, field::ShortName, field::FullName, field::EnglishName, field::EnglishFullName};

struct Column {
    int code;
    int field;
    TextId title;
    bool isText = false;
};
constexpr Column kColumns[] = {
    {0, field::ID, text::NowSymbol, true},
    {kNameCode, field::Name, text::NowName, true},
    {2, field::Time, text::NowTime},
    {3, field::Price, text::NowPrice},
    {4, field::Change, text::NowChange},
    {5, field::ChangeRatio, text::NowRatio},
    {6, field::Volume, text::NowVolume},
    {7, field::TotalVolume, text::NowTotalVolume},
    {8, field::BestBid, text::NowBid},
    {9, field::BestAsk, text::NowAsk},
    {10, field::Remark, text::NowRemark},
    {11, field::Exchange, text::NowMarket, true},
    {alertfield::Name, alertfield::Name, text::NowAlertName, true},
    {alertfield::Count, alertfield::Count, text::NowAlertCount},
    {alertfield::Side, alertfield::Side, text::NowAlertSide, true},
    {alertfield::BarVolume, alertfield::BarVolume, text::NowBarVolume},
    {alertfield::Ratio, alertfield::Ratio, text::NowSensorRatio},
    {alertfield::RatioChange, alertfield::RatioChange, text::NowSensorRatioChange},
    {alertfield::Message, alertfield::Message, text::NowMessage, true},
    {alertfield::Source, alertfield::Source, text::NowSource, true},
    {alertfield::MessageTime, alertfield::MessageTime, text::NowMessageTime},
};
// kColumns knows field::Name alone among the names, so the titles of the others stand here and
// GetFieldTitle looks here first.
constexpr std::pair<int, TextId> kNameTitles[] = {
    {field::ShortName, text::NowShortName},
    {field::FullName, text::NowFullName},
    {field::EnglishName, text::NowEnglishName},
    {field::EnglishFullName, text::NowEnglishFullName},
};

// The key says which member is compared, the code or the field. Null if no row has the value.
const Column* FindColumn(int Column::*key, int value)
{
    const auto found = std::ranges::find(kColumns, value, key);
    return found == std::end(kColumns) ? nullptr : found;
}
} // namespace

int GetFixedColumnCount(const DUDModeData& settings)
{
    return settings.showSymbolIDField + settings.showSymbolNameField;
}

int GetColumnFieldIndex(const DUDModeData& settings, int column)
{
    const int fixed = GetFixedColumnCount(settings);
    if (column < 0) return kNoInt;
    // With the ID shown, positions 0 and 1 equal the codes 0 and 1. Without it the only fixed
    // column is the name, at position 0.
    if (column < fixed) return settings.showSymbolIDField ? column : kNameCode;
    const std::vector<CString>& list = settings.GetColumnList();
    return column - fixed < std::ssize(list) ? ToInt(list[static_cast<std::size_t>(column - fixed)]) : kNoInt;
}

int GetNameFieldID(const DUDModeData& settings)
{
    // An index outside the list falls back to 0, which is field::Name.
    const bool isKnown = settings.nameField >= 0 && settings.nameField < std::ssize(kNameFields);
    return kNameFields[isKnown ? settings.nameField : 0];
}

int GetColumnFieldID(const DUDModeData& settings, int column)
{
    const int code = GetColumnFieldIndex(settings, column);
    if (code == kNameCode) return GetNameFieldID(settings);
    const Column* const known = FindColumn(&Column::code, code);
    return known ? known->field : kNoInt;
}

// A remark has no value of its own, so no table has a column for it.
std::vector<int> GetColumnFields(const DUDModeData& settings)
{
    std::vector<int> fields;
    // Only a position past the last column ends the walk. A code that kColumns does not know has a
    // position all the same, so it is skipped and the columns after it still count.
    for (int column = 0; GetColumnFieldIndex(settings, column) != kNoInt; ++column) {
        const int field = GetColumnFieldID(settings, column);
        // Columns of alerts have negative fields, which a table without alerts leaves out.
        const bool fits = settings.ShowsAlerts() || field >= 0;
        if (field != kNoInt && field != field::Remark && fits) fields.push_back(field);
    }
    return fields;
}

CString GetFieldTitle(int field)
{
    for (const auto& [name, title] : kNameTitles)
        if (name == field) return title;
    const Column* const known = FindColumn(&Column::field, field);
    return known ? CString(known->title) : CString();
}

CString GetCodeTitle(int code)
{
    const Column* const known = FindColumn(&Column::code, code);
    return known ? CString(known->title) : CString();
}

bool IsNowNameField(int field) { return std::ranges::count(kNameFields, field) > 0; }

bool IsNowTextField(int field)
{
    const Column* const known = FindColumn(&Column::field, field);
    return IsNowNameField(field) || (known && known->isText);
}
