/*
 * Builds the rows of the settings page for signal marks. A row keeps no settings itself: it works
 * through a pair of functions, one that reads a value from the general CModeData and one that
 * writes it back, and Of turns that into the signals part of a quote table's settings.
 */
#include "quote/QuoteSignalRows.h"

#include "alerts/signals/SignalRows.h"
#include "quote/QuoteModeData.h"
#include "resources/texts/Signals.h"

namespace
{
// Neither cast is checked, so these rows may only be given settings that really are a
// CQuoteModeData.
CQuoteModeData::Signals& Of(CModeData& all) { return static_cast<CQuoteModeData&>(all).signals; }
const CQuoteModeData::Signals& Of(const CModeData& all) { return static_cast<const CQuoteModeData&>(all).signals; }
} // namespace

std::vector<setting::RowPtr> ListSignalRows()
{
    const SignalWishes wishes{
        {[](const CModeData& all) { return Of(all).checkedAlertID; },
         [](CModeData& all, const std::vector<CString>& lists) { Of(all).checkedAlertID = lists; }},
        {[](const CModeData& all) { return Of(all).alertCondition; },
         [](CModeData& all, const FieldListSpecs& conditions) {
             Of(all).alertCondition = conditions;
             // Runs after the conditions are stored, so that it works from the new ones.
             static_cast<CQuoteModeData&>(all).SyncBuiltInAlertIDs();
         }}};
    const setting::Value<bool> isShown([](const CModeData& all) { return Of(all).showMessageField; },
                                       [](CModeData& all, const bool& value) { Of(all).showMessageField = value; });
    // Made before the other rows because the row of alert lists takes them, though they stand
    // last, after NextColumn.
    const std::vector<setting::RowPtr> conditions = MakeConditionRows(wishes);
    std::vector<setting::RowPtr> rows = {setting::Frame(text::SignalMarks),
                                         setting::Check(text::ShowSignalMarks, isShown),
                                         setting::IfChecked(MakeAlertListRow(wishes, 8, conditions)),
                                         setting::NextColumn()};
    std::ranges::copy(conditions, std::back_inserter(rows));
    return rows;
}
