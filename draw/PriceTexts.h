// Prices as they travel, whole numbers with a scale, as text and back; and counts in few characters.
#pragma once

#include "core/Text.h"

#include <optional>

// Any other type is the denominator of a price in fractions: 8, 16, 32, 64, 128 or 256.
inline constexpr int kDecimalPrice = 10;

// The value is the price times ten to the power of the scale. "123.16", or "123*16" in fractions.
CString FormatScaledPrice(int value, int type, int scale, int decimals);
double PriceToDouble(int value, int type, int scale);
int ParsePriceText(const CString& text, int type, int scale); // -1: no number; 0 for prices in fractions
std::optional<double> ParseDoubleText(const CString& text);   // nothing but a number, between blanks

// "12K", "1.23M" in at most so many characters, where that can be; 0 is empty. A sign does not count.
CString FormatShortNumber(std::int64_t value, int width);
CString FormatShortSigned(int value, int width);
int CountDigits(int value); // with its sign

void TrimPriceText(CString& text); // of more than two decimals, up to two zeros at the end go
