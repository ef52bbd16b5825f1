// The trading server's codes and those of its callers, and small sums over texts.
#pragma once

#include "core/Text.h"

// B, S, MB, MS, OB, OS are the sides 1 to 6; anything else is empty.
CString SideToCode(std::string_view side);
CString CodeToSide(std::string_view code);

// How long an order stands: R rest of day 0, F all or nothing 1, I at once 2. Unknown ones: "99", and empty.
CString PriceFlagToCode(std::string_view flag);
CString CodeToPriceFlag(std::string_view code);

CString KindToSF(std::string_view code); // 0 S, 1 F, others empty

// "1" once a state will not change any more.
CString StatusFlagA(std::string_view state);    // orders
CString StatusFlagB(std::string_view state);    // interval orders
CString StatusFlagC(std::string_view state);    // strategy orders
CString OrderFinalFlag(std::string_view state); // what the answer to an order calls final: 95 too

// An action that the caller does not know becomes "99".
CString CheckStatusA(std::string_view action); // strategy orders
CString CheckStatusB(std::string_view action); // fills

bool IsYes(std::string_view answer);
CString YesBits4(std::string_view one, std::string_view two, std::string_view eight, std::string_view four);
CString YesBits3(std::string_view one, std::string_view two, std::string_view four);

std::int64_t ParseBoardCode(std::string_view code); // "A" is 10

CString Difference(std::string_view a, std::string_view b);
CString Sum(std::string_view a, std::string_view b);
CString SumMinus(std::string_view a, std::string_view b, std::string_view c); // a + b - c
CString Product(std::string_view a, std::string_view b);                      // two decimals
CString RemainingByStatus(std::string_view a, std::string_view b, std::string_view state);
CString RemainingByStatus4(std::string_view a, std::string_view b, std::string_view c, std::string_view state);

// "20261226 093015", and the long form with three digits more. Another form gives false and changes nothing.
bool SplitDateTime(std::string_view text, std::string_view& date, std::string_view& time);
bool SplitDateTimeMs(std::string_view text, std::string_view& date, std::string_view& time,
                     std::string_view& milliseconds);
