// The trading server's codes and those of its callers, and small sums over texts.
#pragma once

#include "core/Text.h"

// B, S, MB, MS, OB, OS are the sides 1 to 6; anything else is empty.
CString SideToCode(std::string_view side);
CString CodeToSide(const CString& code);

// How long an order stands: R rest of day 0, F all or nothing 1, I at once 2. Unknown ones: "99", and empty.
CString PriceFlagToCode(std::string_view flag);
CString CodeToPriceFlag(const CString& code);

CString KindToSF(const CString& code); // 0 S, 1 F, others empty

// "1" once a state will not change any more.
CString StatusFlagA(const CString& state);    // orders
CString StatusFlagB(const CString& state);    // interval orders
CString StatusFlagC(const CString& state);    // strategy orders
CString OrderFinalFlag(const CString& state); // what the answer to an order calls final: 95 too

// An action that the caller does not know becomes "99".
CString CheckStatusA(const CString& action); // strategy orders
CString CheckStatusB(const CString& action); // fills

bool IsYes(std::string_view answer);
CString YesBits4(std::string_view one, std::string_view two, std::string_view eight, std::string_view four);
CString YesBits3(std::string_view one, std::string_view two, std::string_view four);

std::int64_t ParseBoardCode(const CString& code); // "A" is 10

CString Difference(const CString& a, const CString& b);
CString Sum(const CString& a, const CString& b);
CString SumMinus(const CString& a, const CString& b, const CString& c); // a + b - c
CString Product(const CString& a, const CString& b);                    // two decimals
CString RemainingByStatus(const CString& a, const CString& b, const CString& state);
CString RemainingByStatus4(const CString& a, const CString& b, const CString& c, const CString& state);

// "20261226 093015", and the long form with three digits more. Another form gives false and changes nothing.
bool SplitDateTime(const CString& text, CString& date, CString& time);
bool SplitDateTimeMs(const CString& text, CString& date, CString& time, CString& milliseconds);
