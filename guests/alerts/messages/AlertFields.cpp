/*
 * Converts the raw time, side and strategy kind of pushed alerts into the values an item holds.
 */
#include "alerts/messages/AlertFields.h"

#include "resources/texts/Alerts.h"
#include "resources/texts/Panes.h"

void ReadAlertTime(const CString& text, int& date, int& time)
{
    const std::size_t dash = text.find('-');
    if (dash == CString::npos) return;
    // "20261227 - 093015" gives 20261227 and 93015: the blanks are trimmed and the leading zero is
    // lost.
    date = ToInt(Trim(std::string_view(text).substr(0, dash)));
    time = ToInt(Trim(std::string_view(text).substr(dash + 1)));
}

AlertSide ToAlertSide(int side) { return side == 1 ? AlertSide::Long : side == 2 ? AlertSide::Short : AlertSide::None; }

CString GetStrategyName(double kind) { return kind != 0 ? text::WarrantStrategy : text::StrategySignals; }
