#include "draw/FieldColors.h"

#include "base/SysParam.h"
#include "draw/ColorSet.h"
#include "kyStock/FieldTraits.h"
#include "kyStock/ShownField.h"
#include "kyStock/StockKey.h"
#include "kyStock/ValidValues.h"

namespace
{
struct Painter {
    const CColorSet& colors;
    const CStockKey& key;
    int field;

    COLORREF BySign(double value) const
    {
        if (value == kNoInt || value == 0) return colors.GetColor(color::Text);
        return value > 0 ? colors.GetRiseColor(field) : colors.GetFallColor(field);
    }
    COLORREF ByDifference(int value, int reference) const
    {
        return value == kNoInt || reference == kNoInt ? BySign(0) : BySign(double(value) - reference);
    }
    // Sides are written '1' for the bid and '2' for the ask.
    COLORREF BySide(int side) const { return BySign(side == '2' ? 1 : side == '1' ? -1 : 0); }
    COLORREF AtLimit(PriceLimit limit) const
    {
        const bool isUp = (limit == PriceLimit::Up) != colors.IsExchanged(field);
        return colors.GetColor(isUp ? color::LimitUpText : color::LimitDownText);
    }

    COLORREF OfSide() const
    {
        switch (key.GetSymbolType()) {
        case kTypeMarketIndex:
        case kTypeSectorIndex:
        case kTypeSubIndex:
        case kTypeEmergingIndex:
        case kTypeIndex: {
            const int before = key.GetField(field::PriceBefore), last = key.GetField(field::Price);
            return before > 0 && last > 0 ? ByDifference(last, before) : BySign(0);
        }
        default: return BySide(key.GetField(GetShownField(key, field::Side)));
        }
    }

    COLORREF ByKind(int value, const CString& text) const
    {
        switch (GetFieldTraits(field).ink) {
        case FieldInk::Plain: return BySign(0);
        case FieldInk::Price: return GetPriceColor(colors, key, field, value);
        case FieldInk::Rise: return BySign(1);
        case FieldInk::Fall: return BySign(-1);
        case FieldInk::RiseAboveZero: return BySign(value > 0 && key.GetSymbolType() != kTypeOptionSpot ? 1 : 0);
        case FieldInk::FallAboveZero: return BySign(value > 0 && key.GetSymbolType() != kTypeOptionSpot ? -1 : 0);
        case FieldInk::Side: return OfSide();
        case FieldInk::Change: return GetChangeColor(colors, key.GetField(GetShownField(key, field::Change)));
        case FieldInk::Estimate: return ByDifference(value, key.GetField(field::ReferencePrice));
        case FieldInk::Negative: return colors.GetColor(ToDouble(text) < 0 ? color::Negative : color::Text);
        case FieldInk::Sign: return BySign(ToDouble(text));
        case FieldInk::TrialSide: return BySide(key.GetField(field::TrialSide));
        case FieldInk::OddSide: return BySide(key.GetField(field::OddSide));
        case FieldInk::OddTrialSide: return BySide(key.GetField(field::OddTrialSide));
        case FieldInk::OddChange: return BySign(key.GetField(field::OddChange));
        }
        return BySign(0);
    }

    // As the last price stands, whatever the field holds.
    COLORREF ByPrice(int value, const CString& text) const
    {
        if (HasTrait(field, trait::NoInk)) return BySign(0);
        if (IsOwnColorField(field)) return ByKind(value, text);
        if (HasTrait(field, trait::SignInk)) {
            const double sign = ToDouble(text);
            return colors.GetColor(sign > 0 ? color::Rise : sign < 0 ? color::Fall : color::Text);
        }
        const int last = key.GetField(GetShownField(key, field::Price));
        const PriceLimit limit = GetPriceLimit(key, last);
        if (limit != PriceLimit::None && last == value && HasLimitGround(field)) return AtLimit(limit);
        return ByDifference(last, key.GetField(field::ReferencePrice));
    }
};
} // namespace

int GetShownField(const CStockKey& key, int field) { return GetShownField(key, field, GetSysParam().showsTrialQuotes); }

PriceLimit GetPriceLimit(const CStockKey& key, int price)
{
    if (price == kNoInt || price == 0) return PriceLimit::None; // a limit of 0 is none
    if (price == key.GetField(field::LimitUp)) return PriceLimit::Up;
    return price == key.GetField(field::LimitDown) ? PriceLimit::Down : PriceLimit::None;
}

bool HasLimitGround(int field) { return GetFieldTraits(field).ink == FieldInk::Price || field == field::Rate; }

COLORREF GetPriceColor(const CColorSet& colors, const CStockKey& key, int field, int price)
{
    const Painter paint{colors, key, field};
    if (price == kNoInt || price == kAtMarket) return colors.GetColor(color::Text);
    if (const PriceLimit limit = GetPriceLimit(key, price); limit != PriceLimit::None) return paint.AtLimit(limit);
    const int last = colors.IsMainFrameStyle2() ? key.GetField(GetShownField(key, field::Price)) : price;
    const bool hasLast = IsValidPrice(last, key.GetSymbolType(), key.GetSubType());
    return paint.ByDifference(hasLast ? last : price, key.GetField(field::ReferencePrice));
}

COLORREF GetChangeColor(const CColorSet& colors, int change)
{
    if (change == kNoInt || change == 0) return colors.GetColor(color::Text);
    return change > 0 ? colors.GetRiseColor(field::ChangeRatio) : colors.GetFallColor(field::ChangeRatio);
}

COLORREF GetColorOfField(const CColorSet& colors, const CStockKey& key, int field, int value, const CString& text)
{
    const Painter paint{colors, key, field};
    switch (const std::uint32_t rule = colors.GetFieldColorRule(field)) {
    case kColorByField: return paint.ByKind(value, text);
    case kColorByPrice:
    case kColorByPriceExchanged: return paint.ByPrice(value, text);
    default: return {rule};
    }
}
