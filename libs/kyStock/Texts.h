// How numbers of the market are written.
#pragma once

#include "RvProxy/Fields.h"

// An integer that stands for a decimal number: FormatDecimal(58050, 2) is "580.50". Fewer shown decimals round it.
CString FormatDecimal(int value, int decimals);
CString FormatDecimal(int value, int decimals, int shown);

// "+" before what is above 0.
CString WithSign(CString text, int value);

CString FormatTime(int secondOfDay, bool withSeconds = true); // "09:00:05"
CString FormatDate(int date);                                 // "2026/12/25"

enum class TextMode {
    Usual,
    Sign,      // price changes with "+"
    NoSeconds, // times as "09:00"
};

// The text of a field's value; kNoText when it is missing.
CString FormatField(int field, int value, int decimals, int shownDecimals, TextMode mode);
