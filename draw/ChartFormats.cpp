/*
 * Writes volumes and amounts by rules that depend on the symbol's type. FormatChartValue picks a
 * scale from the type and the axis's high end, then leaves the text to FormatScaledValue or
 * FormatCompactValue, of which the latter adds "K" or "M". ScalePriceRange ends there too, unless
 * its symbol is written with letter units. FormatChartFieldValue stands apart and chooses the
 * decimals by field and by yesterday's volume.
 */
#include "draw/ChartFormats.h"

#include "RvProxy/Fields.h"
#include "core/Missing.h"
#include "kyStock/StockAttr.h"
#include "resources/texts/Symbols.h"

#include <cmath>

namespace
{
// Lifts values that binary holds just below a half: 1.005 with two decimals would come out as
// 1.00, and with this as 1.01.
constexpr double kRoundingAid = 1e-8;
constexpr double kTenThousand = 1e4;
constexpr double kHundredMillion = 1e8;

// The inner call builds the format: two decimals give "%.2f".
CString Write(double value, int decimals) { return Format(Format("%%.%df", decimals), value); }

CString WriteShortest(double value)
{
    CString text = Format("%f", value);
    TrimTrailingZeros(text);
    return text;
}

CString FormatIndexField(int type, double amount, int field, int yesterdayVolume)
{
    // Must stay sorted for the binary search.
    constexpr int kOrders[] = {40, 41, 42, 43, 72, 74, 97, 98};
    constexpr int kLargeMarket = 30000;
    if (amount == 0) return "0";
    const double shown = amount / kTenThousand + kRoundingAid;
    if (std::ranges::binary_search(kOrders, field)) return Write(shown, 2);
    const bool isFine = type != kTypeMarketIndex && field == field::Volume && yesterdayVolume <= kLargeMarket;
    // An amount of 12345 is written as 1.23450 when fine, otherwise as 1.235.
    return Write(shown, isFine ? 5 : 3);
}
} // namespace

CString FormatChartFieldValue(int type, int subType, double value, int field, int yesterdayVolume, int scale)
{
    // Compared before scaling, as the product might no longer equal kNoReal.
    if (value == kNoReal) return kNoText;
    const double whole = value * scale;
    switch (type) {
    case kTypeMarketIndex:
    case kTypeSectorIndex:
    case kTypeSubIndex: return FormatIndexField(type, whole, field, yesterdayVolume);
    case kTypeIndex:
        if (!CountsMoney(subType)) return FormatValueWithLetterUnit(whole);
        if (whole == 0) return "0";
        // The cast comes before the product, which could overflow an int.
        return Write(whole / kHundredMillion + kRoundingAid, double(yesterdayVolume) * scale >= 1e9 ? 3 : 4);
    case kTypeOtherStock: return subType == 1 ? Write(whole, 1) : FormatValueWithLetterUnit(whole);
    case kTypeForex: return whole == 0 ? "0" : Write(whole, 1);
    case kTypeBill:
    case kTypeShortBill: return whole < 0 ? kNoText : Write(whole * 1e-6, 0);
    default: return Write(whole, 1);
    }
}

CString FormatLargeValue(double value, LargeUnits units, SmallValues small)
{
    if (std::abs(value) < 1e10) return FormatValueWithLetterUnit(value, small);
    const bool isHuge = value >= 1e12 || value < -1e12;
    const CString number = Write(value * (isHuge ? 1e-12 : 1e-10), small == SmallValues::Decimals ? 2 : 0);
    switch (units) {
    case LargeUnits::Words: return number + CString(isHuge ? text::Trillion : text::HundredMillion);
    case LargeUnits::Letters: return number + (isHuge ? "MM" : "HM");
    default: return number;
    }
}

CString FormatCompactValue(double value, const ChartValueForm& form)
{
    if (value == 0) return "0";
    const int decimals = form.decimals + (form.extraDecimal ? 1 : 0);
    const double largest = std::max(std::abs(form.high.value_or(kNoReal)), std::abs(form.low.value_or(kNoReal)));
    // Counts the characters of the larger end without decimals. With noUnit it is 0, which rules
    // out both units below.
    const std::size_t digits = form.noUnit ? 0 : Write(largest, 0).size();
    const double step = form.reference.value_or(0);
    // The step must reach the unit as well, or neighbouring labels could read alike. With a high
    // of 2000000 and a step of 500000, 1500000 becomes "1500K".
    if (digits >= 7 && step >= 1e6) return Write(value * 1e-6, decimals) + "M";
    if (digits >= 5 && step >= 1e3) return Write(value * 1e-3, decimals) + "K";
    return Write(value, decimals);
}

CString FormatScaledValue(double value, double scale, const ChartValueForm& form)
{
    const double shown = value / scale;
    if (!form.reference) {
        const CString text = WriteShortest(shown);
        // Whole numbers stay bare, others get two decimals: 12345 at a scale of 10000 is "1.23".
        return text.find('.') == CString::npos ? text : Write(shown + kRoundingAid, 2);
    }
    const double step = *form.reference / scale;
    if (scale <= 1) {
        // The form's own decimals and low end do not count here.
        return FormatCompactValue(shown, {form.high.value_or(0), 0, step, 0, form.extraDecimal, form.noUnit});
    }
    // As many decimals as the step needs: 2500 at a scale of 10000 is 0.25, so 17500 is written as
    // "1.75". Further digits are cut off, not rounded.
    const int decimals = GetDecimalCount(WriteShortest(step)) + (form.extraDecimal ? 1 : 0);
    if (decimals == 0) return Write(shown, 0);
    CString text = Format("%f", shown);
    TruncateDecimals(text, decimals);
    return text;
}

CString FormatChartValue(const CStockAttr& symbol, double value, const ChartValueForm& form)
{
    // The scale follows the axis and not the single value, so all labels with the same form get
    // the same one. A missing high counts as 0 and leads to the smaller scale.
    const double high = form.high.value_or(0);
    ChartValueForm withUnit = form;
    // The types that use this copy may show a unit even if the caller wanted none.
    withUnit.noUnit = false;
    switch (symbol.GetSymbolType()) {
    case kTypeEmergingStock: return value == 0 ? "0" : Format(symbol.GetEMGStockFormat(field::Volume, value), value);
    case kTypeMarketIndex:
    case kTypeSectorIndex:
    case kTypeSubIndex:
    case kTypeEmergingIndex:
        return high >= kTenThousand ? FormatScaledValue(value, kTenThousand, form) : FormatCompactValue(value, form);
    case kTypeForex:
        if (high >= 1) return FormatScaledValue(value, 1, form);
        return symbol.GetSubType() == 1 ? FormatScaledValue(value, kTenThousand, form)
                                        : FormatCompactValue(value, form);
    case kTypeIndex:
        if (!CountsMoney(symbol.GetSubType())) return FormatCompactValue(value, withUnit);
        return FormatScaledValue(value, high > kHundredMillion ? kHundredMillion : kTenThousand, form);
    case kTypeOtherStock: return FormatCompactValue(value, withUnit);
    default: return FormatCompactValue(value, form);
    }
}

CString ScalePriceRange(const CStockAttr& symbol, double value, double bound, int multiplier)
{
    const int type = symbol.GetSymbolType();
    const bool hasLetters = (type == kTypeIndex && !CountsMoney(symbol.GetSubType())) ||
                            (type == kTypeOtherStock && symbol.GetSubType() != 1);
    if (hasLetters) return FormatValueWithLetterUnit(value * multiplier);
    // Value and bound are multiplied alike, so the scale is chosen for what is written. Without a
    // reference no "K" or "M" appears.
    return FormatChartValue(symbol, value * multiplier, {.high = bound * multiplier});
}
