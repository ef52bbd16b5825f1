/*
 * Turns scaled integer prices and volumes into text or doubles, and typed text back into numbers.
 * GetDivisor links both directions: a decimal price is the integer divided by ten to the power of
 * scale.
 */
#include "draw/PriceTexts.h"

#include <charconv>
#include <cmath>
#include <limits>

namespace
{
std::int64_t PowerOfTen(int exponent)
{
    std::int64_t power = 1;
    while (exponent-- > 0)
        power *= 10;
    return power;
}

double GetDivisor(int scale) { return static_cast<double>(scale <= 9 ? PowerOfTen(scale) : 1); }

int GetLead(const CString& digits) { return (static_cast<int>(digits.size()) - 1) % 3 + 1; }
} // namespace

CString FormatScaledPrice(int value, int type, int scale, int decimals)
{
    const CString text = Format(Format("%%.%df", std::clamp(decimals, 0, 4)), value / GetDivisor(scale));
    return type == kDecimalPrice ? text : Replace(text, ".", "*");
}

double PriceToDouble(int value, int type, int scale)
{
    // The last digits count fractions, not decimals: 10116 of type 32 is 101 + 16/32 = 101.5.
    const auto withFraction = [=](int shift) { return value / shift + double(value % shift) / type; };
    switch (type) {
    case kDecimalPrice: return value / GetDivisor(scale);
    case 8: return withFraction(10);
    case 16:
    case 32:
    case 64: return withFraction(100);
    case 128:
    case 256: return withFraction(1000);
    default: return 0;
    }
}

// Further decimals are cut off; 1.13 is a little less than that in binary, and must not lose its last digit so.
int ParsePriceText(const CString& text, int type, int scale)
{
    if (type != kDecimalPrice) return 0;
    const std::optional<double> number = ParseDoubleText(text);
    if (!number) return -1;
    const double scaled = *number * GetDivisor(scale) + std::copysign(1e-6, *number);
    return std::abs(scaled) <= std::numeric_limits<int>::max() ? static_cast<int>(scaled) : -1;
}

std::optional<double> ParseDoubleText(const CString& text)
{
    const CString trimmed = Trim(text);
    const char* const last = trimmed.data() + trimmed.size();
    double number = 0;
    // from_chars accepts no leading plus, so it is skipped here; "+-5" would then pass and is
    // refused below.
    const auto [end, error] = std::from_chars(trimmed.data() + trimmed.starts_with('+'), last, number);
    if (trimmed.starts_with("+-") || error != std::errc() || end != last || !std::isfinite(number)) return {};
    // A zero must begin with the digit 0: "0.00" is a number, ".0" and "-0" are not.
    return number != 0 || trimmed.starts_with('0') ? std::optional(number) : std::nullopt;
}

CString FormatShortNumber(std::int64_t value, int width)
{
    if (value == 0) return {};
    const CString exact = std::to_string(value);
    const int count = static_cast<int>(exact.size());
    if (width >= count || count <= 3 || count > 12 || width <= GetLead(exact)) return exact;

    const int decimals = std::max(0, width - GetLead(exact) - 2);
    // With 1234567 and a width of 5, two decimals fit: step is 10000, the value becomes 1230000
    // and the text 1.23M.
    const std::int64_t step = PowerOfTen(count - GetLead(exact) - decimals);
    const CString digits = std::to_string((value + step / 2) / step * step);
    // Rounding can add a digit, so lead and unit come from the rounded value: 999950 at width 4
    // becomes 1.0M, not 1000K.
    const int lead = GetLead(digits);
    if (width <= lead) return exact;
    const char unit = "KMBT"[(digits.size() - 1) / 3 - 1];
    const int shown = width - lead - 2;
    return digits.substr(0, lead) + (shown > 0 ? "." + digits.substr(lead, shown) : "") + unit;
}

CString FormatShortSigned(int value, int width)
{
    // Widened before abs, since the smallest int has no positive counterpart. The sign comes on
    // top of the width.
    return (value < 0 ? "-" : "") + FormatShortNumber(std::abs(std::int64_t{value}), width);
}

int CountDigits(int value) { return static_cast<int>(std::to_string(value).size()); }

void TrimPriceText(CString& text)
{
    const std::size_t point = text.find('.');
    if (point == CString::npos || text.size() - point <= 3) return;
    // Takes off two zeros at most: 12.3400 becomes 12.34, while 12.50 has left above unchanged.
    for (int i = 0; i < 2 && text.ends_with('0'); ++i) text.pop_back();
}
