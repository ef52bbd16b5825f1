#include "draw/FieldColors.h"

#include "base/SysParam.h"
#include "draw/ColorSet.h"
#include "draw/QuoteFields.h"
#include "kyStock/ShownField.h"
#include "kyStock/StockKey.h"
#include "kyStock/ValidValues.h"

namespace
{
// Fields of stocks under special trading that stand for others, or tell of it.
constexpr int kNoticeSide = 473;
constexpr int kOddChange = 863, kOddTrialSide = 871;

enum class Rule {
    Plain,
    Price,
    Rise,
    Fall,
    RiseAboveZero,
    FallAboveZero,
    Side,       // of the last trade
    Change,     // as the price's change
    Estimate,   // against the reference price
    Negative,   // marked below zero
    Sign,       // rise above zero, fall below
    NoticeSide, // fields that hold a side of their own
    OddSide,
    OddTrialSide,
    OddChange,
};

struct FieldRange {
    int first;
    int last;
    Rule rule;
};

// In the order of the fields; all others are plain.
constexpr FieldRange kRules[] = {
    {6, 11, Rule::Price},
    {14, 14, Rule::Fall},
    {15, 15, Rule::Rise},
    {17, 21, Rule::Price},
    {27, 31, Rule::Price},
    {39, 39, Rule::Price},
    {40, 41, Rule::Rise},
    {42, 43, Rule::Fall},
    {48, 50, Rule::Price},
    {51, 51, Rule::Side},
    {54, 54, Rule::Fall},
    {55, 56, Rule::Rise},
    {57, 57, Rule::Fall},
    {59, 59, Rule::Rise},
    {60, 60, Rule::Fall},
    {61, 61, Rule::Rise},
    {62, 62, Rule::Fall},
    {77, 77, Rule::Price},
    {78, 78, Rule::Sign},
    {79, 79, Rule::Change},
    {82, 85, Rule::Price},
    {103, 104, Rule::Estimate},
    {117, 117, Rule::RiseAboveZero},
    {118, 118, Rule::FallAboveZero},
    {122, 122, Rule::RiseAboveZero},
    {123, 123, Rule::FallAboveZero},
    {130, 130, Rule::Negative},
    {154, 154, Rule::Negative},
    {162, 162, Rule::Negative},
    {163, 163, Rule::Sign},
    {167, 167, Rule::Sign},
    {180, 180, Rule::Sign},
    {188, 188, Rule::Negative},
    {199, 204, Rule::Sign},
    {206, 206, Rule::Negative},
    {226, 228, Rule::Price},
    {229, 229, Rule::OddSide},
    {268, 268, Rule::Price},
    {269, 269, Rule::Sign},
    {270, 270, Rule::Change},
    {275, 277, Rule::Negative},
    {279, 283, Rule::Negative},
    {287, 287, Rule::Negative},
    {297, 297, Rule::Negative},
    {301, 301, Rule::Negative},
    {303, 304, Rule::Negative},
    {314, 314, Rule::Negative},
    {383, 383, Rule::Negative},
    {433, 434, Rule::Rise},
    {435, 435, Rule::RiseAboveZero},
    {436, 437, Rule::Fall},
    {438, 438, Rule::FallAboveZero},
    {442, 442, Rule::Fall},
    {443, 444, Rule::Rise},
    {445, 445, Rule::Fall},
    {447, 447, Rule::Rise},
    {448, 448, Rule::Fall},
    {449, 449, Rule::Rise},
    {450, 450, Rule::Fall},
    {468, 468, Rule::Price},
    {469, 469, Rule::NoticeSide},
    {486, 486, Rule::Price},
    {848, 848, Rule::Price},
    {849, 849, Rule::OddTrialSide},
    {851, 852, Rule::Price},
    {863, 863, Rule::Sign},
    {864, 864, Rule::OddChange},
};

Rule FindRule(int field)
{
    const auto rule = std::ranges::lower_bound(kRules, field, {}, &FieldRange::last);
    return rule != std::end(kRules) && rule->first <= field ? rule->rule : Rule::Plain;
}

// Colours that the customer's comparison leaves alone.
bool IsUncolouredField(int field)
{
    constexpr int kFields[] = {1,   2,   3,   47,  80,  81,  99,  100, 126, 129, 132, 134,
                               135, 152, 153, 155, 156, 157, 160, 161, 164, 168, 253};
    return std::ranges::binary_search(kFields, field);
}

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
        switch (FindRule(field)) {
        case Rule::Plain: return BySign(0);
        case Rule::Price: return GetPriceColor(colors, key, field, value);
        case Rule::Rise: return BySign(1);
        case Rule::Fall: return BySign(-1);
        case Rule::RiseAboveZero: return BySign(value > 0 && key.GetSymbolType() != kTypeOptionSpot ? 1 : 0);
        case Rule::FallAboveZero: return BySign(value > 0 && key.GetSymbolType() != kTypeOptionSpot ? -1 : 0);
        case Rule::Side: return OfSide();
        case Rule::Change: return GetChangeColor(colors, key.GetField(GetShownField(key, field::Change)));
        case Rule::Estimate: return ByDifference(value, key.GetField(field::ReferencePrice));
        case Rule::Negative: return colors.GetColor(ToDouble(text) < 0 ? color::Negative : color::Text);
        case Rule::Sign: return BySign(ToDouble(text));
        case Rule::NoticeSide: return BySide(key.GetField(kNoticeSide));
        case Rule::OddSide: return BySide(key.GetField(field::OddSide));
        case Rule::OddTrialSide: return BySide(key.GetField(kOddTrialSide));
        case Rule::OddChange: return BySign(key.GetField(kOddChange));
        }
        return BySign(0);
    }

    // As the last price stands, whatever the field holds.
    COLORREF ByPrice(int value, const CString& text) const
    {
        constexpr int kSigned[] = {38, 66, 114, 130, 151, 154, 162, 998};
        if (IsUncolouredField(field)) return BySign(0);
        if (IsOwnColorField(field)) return ByKind(value, text);
        if (std::ranges::binary_search(kSigned, field)) {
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

bool IsTextField(int field)
{
    constexpr int kFields[] = {1,   2,   81,  99,  100, 134, 135, 155, 156, 157,
                               164, 207, 208, 380, 382, 385, 386, 393, 981, 1000};
    return std::ranges::binary_search(kFields, field);
}

bool IsVolumeField(int field)
{
    constexpr int kFields[] = {13,  14,  15,  22,  23,  24,  25,  26,  32,  33,  34,  35,  36,  40,  41,  42,  43,  51,
                               52,  61,  62,  63,  64,  65,  72,  74,  96,  97,  98,  101, 102, 106, 107, 115, 116, 163,
                               178, 229, 433, 434, 436, 437, 439, 440, 449, 450, 451, 469, 470, 832, 842, 849, 860};
    return std::ranges::binary_search(kFields, field);
}

bool IsChangeField(int field)
{
    constexpr int kUnderlyingChange = 269;
    return field == field::Change || field == kUnderlyingChange || field == kOddChange;
}

bool IsOwnColorField(int field)
{
    constexpr std::pair<int, int> kRanges[] = {
        {6, 11}, {17, 21}, {27, 31}, {39, 39}, {48, 50}, {77, 79}, {82, 85}, {103, 103}, {268, 270}};
    return std::ranges::any_of(kRanges,
                               [&](const auto& range) { return field >= range.first && field <= range.second; });
}

int GetShownField(const CStockKey& key, int field) { return GetShownField(key, field, GetSysParam().showsTrialQuotes); }

PriceLimit GetPriceLimit(const CStockKey& key, int price)
{
    if (price == kNoInt || price == 0) return PriceLimit::None; // a limit of 0 is none
    if (price == key.GetField(field::LimitUp)) return PriceLimit::Up;
    return price == key.GetField(field::LimitDown) ? PriceLimit::Down : PriceLimit::None;
}

bool HasLimitGround(int field) { return FindRule(field) == Rule::Price || field == quotefield::Rate; }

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
