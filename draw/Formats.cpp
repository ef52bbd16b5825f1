#include "draw/Formats.h"

#include "draw/FieldColors.h"
#include "draw/Fonts.h"
#include "draw/QuoteFields.h"
#include "kyStock/StockKey.h"
#include "kyStock/VolumeUnits.h"
#include "resources/texts/Symbols.h"
#include "ui/DC.h"

#include <cmath>

namespace
{
// The first row that a number reaches says how it is written.
struct Unit {
    double from;
    double factor;
    int decimals;
    const char* letter = "";
};

CString WriteReal(double value, int decimals)
{
    static constexpr const char* kPatterns[] = {"%.0f", "%.1f", "%.2f", "%.3f", "%.4f"};
    return Format(kPatterns[decimals], value);
}

const Unit* FindUnit(std::span<const Unit> units, double value)
{
    const auto unit = std::ranges::find_if(units, [&](const Unit& each) { return std::abs(value) >= each.from; });
    return unit == units.end() ? nullptr : &*unit;
}

CString WriteWhole(double value) { return WriteReal(std::trunc(value), 0); }

// Some markets count these in lots.
bool IsOfBook(int field) { return HasTrait(field, trait::OfBook | trait::SumOfBook); }
bool IsTraded(int field)
{
    return field == field::YesterdayVolume || field == field::Volume || field == field::TotalVolume;
}

CString FormatIndexAmount(const CStockKey& key, int field, double amount, Decimals decimals)
{
    constexpr int kLargeMarket = 120000; // whose single trades need no more decimals
    if (amount == 0) return "0";
    const double shown = amount * 0.0001 + 1e-8;
    if (HasTrait(field, trait::OfOrders)) return WriteReal(shown, 2);
    if (key.GetSymbolType() != kTypeMarketIndex) {
        const bool isFine = field == field::Volume && key.GetField(field::YesterdayVolume) <= kLargeMarket;
        return WriteReal(shown, isFine ? 4 : 2);
    }
    if (decimals == Decimals::Fixed) return WriteReal(shown, 2);
    return WriteReal(shown, std::abs(shown) >= 10 ? 0 : std::abs(shown) >= 0.1 ? 2 : 4);
}

// Whole lots, or with the single shares of another one.
CString FormatEmergingVolume(const CStockKey& key, int field, double lots, int unit)
{
    if (!IsTraded(field) && !IsOfBook(field)) return WriteWhole(lots * unit);
    return Format(key.GetEMGStockFormat(field, lots), lots);
}

CString FormatWorldIndexVolume(const CStockKey& key, double value, int unit)
{
    const double volume = value * unit;
    if (!CountsMoney(key.GetSubType())) return FormatValueWithLetterUnit(volume);
    if (volume == 0) return "0";
    const bool isLarge = double(key.GetField(field::YesterdayVolume)) * unit >= 1e9;
    return WriteReal(volume * 1e-8, isLarge ? 2 : 4);
}

CString FormatOtherStockVolume(const CStockKey& key, int field, double value, int unit)
{
    const int subType = key.GetSubType();
    if (subType == 1) return WriteWhole(value * unit);
    const bool isOfLots = subType == 5 || (subType >= 501 && subType <= 505);
    return FormatValueWithLetterUnit(isOfLots && IsOfBook(field) ? value : value * unit);
}
} // namespace

CString FormatValueWithUnit(double value, SmallValues small)
{
    static constexpr Unit kUnits[] = {
        {1e10, 1e-8, 0}, {1e9, 1e-8, 1}, {1e8, 1e-8, 2}, {1e6, 1e-4, 0}, {1e5, 1e-4, 1}, {1e4, 1e-4, 2}};
    if (const Unit* const unit = FindUnit(kUnits, value)) {
        const TextId word = unit->factor == 1e-8 ? text::HundredMillions : text::TenThousands;
        return WriteReal(value * unit->factor, unit->decimals) + CString(word);
    }
    CString text = WriteReal(value, small == SmallValues::Decimals ? 2 : 0);
    TrimTrailingZeros(text);
    return text;
}

CString FormatValueWithLetterUnit(double value, SmallValues small)
{
    static constexpr Unit kUnits[] = {{1e14, 1e-12, 0, "T"},
                                      {1e12, 1e-12, 2, "T"},
                                      {1e11, 1e-9, 0, "B"},
                                      {1e9, 1e-9, 2, "B"},
                                      {1e8, 1e-6, 0, "M"},
                                      {1e6, 1e-6, 2, "M"},
                                      {1e5, 1e-3, 0, "K"},
                                      {1e4, 1e-3, 1, "K"}};
    const Unit* const unit = FindUnit(kUnits, value);
    if (!unit) return WriteReal(value, small == SmallValues::Decimals ? 2 : 0);
    const bool isWhole = unit->from == 1e4 && std::fmod(value, 1000) == 0;
    return WriteReal(value * unit->factor, isWhole ? 0 : unit->decimals) + unit->letter;
}

CString FormatFieldValue(const CStockKey& key, int field, double value, Decimals decimals)
{
    if (value == kNoReal) return kNoText;
    const int told = key.GetField(field::VolumeUnit), unit = told == kNoInt ? 1 : told;
    switch (key.GetSymbolType()) {
    case kTypeMarketIndex:
    case kTypeSectorIndex:
    case kTypeSubIndex:
    case kTypeFutureSpot:
    case kTypeOptionSpot: return FormatIndexAmount(key, field, value * unit, decimals);
    case kTypeEmergingStock: return FormatEmergingVolume(key, field, value, unit);
    case kTypeIndex: return FormatWorldIndexVolume(key, value, unit);
    case kTypeOtherStock: return FormatOtherStockVolume(key, field, value, unit);
    case kTypeBill:
    case kTypeShortBill: return value < 0 ? kNoText : WriteReal(value * unit * 1e-6, 0);
    default: return WriteWhole(value * unit);
    }
}

CString FormatTurnover(const CStockKey& key)
{
    double value = 0;
    if (!key.GetStockValue(value)) return kNoText;
    const bool isVolume = CStockKey::IsShowStockValueFieldAsVol(key.GetSymbolType());
    return isVolume ? FormatFieldValue(key, field::TotalVolume, value) : FormatValueWithUnit(value);
}

int GetVolumeScale(const CStockKey& key, int field)
{
    constexpr int kOfAmounts[] = {
        kTypeMarketIndex, kTypeSectorIndex, kTypeSubIndex, kTypeEmergingIndex, kTypeFutureSpot, kTypeOptionSpot};
    const int type = key.GetSymbolType();
    if (HasTrait(field, trait::OfOrders) && CStockKey::IsShowStockValueFieldAsVol(type)) return 1;
    return std::ranges::count(kOfAmounts, type) > 0 ? 10'000 : std::max(key.GetField(field::VolumeUnit), 1);
}

CString GetVolumeUnitText(const CStockAttr& symbol)
{
    switch (symbol.GetSymbolType()) {
    case kTypeStock:
    case kTypeEmergingStock: return text::LotUnit;
    case kTypeMarketIndex:
    case kTypeSectorIndex:
    case kTypeSubIndex:
    case kTypeFutureSpot:
    case kTypeOptionSpot: return text::HundredMillion;
    case kTypeFuture:
    case kTypeOption:
    case kTypeForeignFuture: return text::ContractUnit;
    case kTypeEmergingIndex: return text::TenThousand;
    case kTypeIndex: {
        constexpr int kAmounts[] = {1, 2, 101, 201};
        return std::ranges::binary_search(kAmounts, symbol.GetSubType()) ? CString(text::HundredMillion) : CString();
    }
    case kTypeOtherStock: return symbol.GetSubType() == 1 ? CString(text::BoardLot) : CString();
    default: return {};
    }
}

void TrimTrailingZeros(CString& text)
{
    if (text.find('.') == CString::npos) return;
    text.erase(text.find_last_not_of('0') + 1);
    if (text.size() > 1 && text.ends_with('.')) text.pop_back();
}

int GetDecimalCount(const CString& text)
{
    CString trimmed = text;
    TrimTrailingZeros(trimmed);
    const std::size_t point = trimmed.find('.');
    return point == CString::npos ? 0 : static_cast<int>(trimmed.size() - point - 1);
}

void TruncateDecimals(CString& text, int count)
{
    const std::size_t point = text.find('.');
    if (point == CString::npos || text.find_first_of("KM") != CString::npos) return;
    text.resize(count > 0 ? point + 1 + count : point, '0');
}

unsigned FitTextInRect(const CFontRef& font, CString& text, int width, int field)
{
    constexpr const char* kDots = "...";
    const bool isText = IsTextField(field);
    if (font.GetTextExtent(text).cx > width) {
        if (font.GetTextExtent(kDots).cx > width) text.clear();
        else if (!isText) text = kDots;
    }
    return isText ? DT_LEFT : DT_RIGHT;
}

void DrawTextEllipsis(const CFontRef& font, CString& text, int width)
{
    if (font.GetTextExtent(text).cx <= width) return;
    const auto beginsCharacter = [&text](std::size_t at) { return (text[at] & 0xC0) != 0x80; };
    std::size_t start = 1;
    while (start < text.size() &&
           (!beginsCharacter(start) || font.GetTextExtent("..." + text.substr(start)).cx > width))
        ++start;
    text = "..." + text.substr(start);
}
