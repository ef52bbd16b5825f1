// Rows of a pane's settings for the signals that the customer wants: the market's alert lists, and conditions whose
// numbers he sets himself.
#pragma once

#include "alerts/signals/AlertLists.h"
#include "panes/SettingsPage.h"

struct SignalWishes {
    setting::Value<std::vector<CString>> lists; // those of conditions may stand among them
    setting::Value<FieldListSpecs> conditions;
};

// A frame with two conditions for each market.
std::vector<setting::RowPtr> MakeConditionRows(const SignalWishes& wishes);
// Who has ticked one of these conditions needs no list.
setting::RowPtr MakeAlertListRow(const SignalWishes& wishes, int visibleRows, std::vector<setting::RowPtr> conditions);
