/*
 * Answers for a field of a symbol with what the feed told, and works it out from other fields when
 * that is missing. GetFieldValue turns to Reckon, whose helpers partly come back to GetFieldValue,
 * so derived values can rest on derived ones. Nothing stops a circle: a new rule must not lead
 * back to its own field. Missing inputs travel on as kNoInt or kNoReal, and GetFieldString tries
 * number, text and real value in that order.
 */
#include "kyStock/SymbolFields.h"

#include "core/Time.h"
#include "kyStock/FieldTraits.h"
#include "kyStock/OptionValues.h"
#include "kyStock/StockAttr.h"

#include <cmath>

namespace
{
constexpr int kLevels = 5;

bool Are(std::initializer_list<int> values) { return std::ranges::find(values, kNoInt) == values.end(); }

int Subtract(const Symbol& symbol, int from, int what)
{
    // Needs no check of its own, as CalcPriceDiff gives missing when either side is. It serves
    // volumes and counts as well as prices.
    return CStockAttr::CalcPriceDiff(GetFieldValue(symbol, from), GetFieldValue(symbol, what));
}

int GetAverage(const Symbol& symbol, int total, int count)
{
    const int sum = GetFieldValue(symbol, total);
    const int number = GetFieldValue(symbol, count);
    // The average comes x 100: 1000 over 400 orders gives 250, which means 2.5. A count of 0 gives
    // 0, not kNoInt.
    return Are({sum, number}) ? CStockAttr::CalcVolumeAverage(sum, number) : kNoInt;
}

int SumLevels(const Symbol& symbol, IntField first)
{
    // Starts as missing, so that a book without any level stays apart from one that sums to 0.
    // Levels of 10, none and 5 give 15.
    int sum = kNoInt;
    for (int level = 0; level < kLevels; ++level) {
        const int volume = symbol.GetInt(Level(first, level));
        if (volume != kNoInt) sum = volume + (sum == kNoInt ? 0 : sum);
    }
    return sum;
}

int GetOuterShare(const Symbol& symbol)
{
    const int inner = symbol.GetInt(field::InnerVolume);
    const int outer = symbol.GetInt(field::OuterVolume);
    // Added as double, since two large volumes could overflow an int.
    const double both = double{1} * inner + outer;
    // In hundredths of a percent: inner 300 and outer 100 give 2500, or 25%. Two zeros give kNoInt
    // instead of a division by zero.
    return Are({inner, outer}) && both > 0 ? static_cast<int>(std::lround(10000.0 * outer / both)) : kNoInt;
}

int GetDaysLeft(const Symbol& symbol)
{
    const int last = symbol.GetInt(field::LastTradingDate);
    // Counted from the symbol's trading date, not from the clock, so a copy of an earlier day gets
    // the days left then.
    return IsValidDate(last) && symbol.tradingDate ? CountDaysLeft(symbol.tradingDate, last) : kNoInt;
}

int GetAmplitude(const Symbol& symbol)
{
    // The day's range against the reference price: high 105, low 100 and reference 100 give 500,
    // or 5%.
    return CStockAttr::CalcPriceRatio(Subtract(symbol, field::High, field::Low), symbol.GetInt(field::ReferencePrice));
}

// The book of an emerging stock has a second set of numbers, in the same order. A feed tells either.
int ReadEmergingBook(const Symbol& symbol, int field)
{
    constexpr int kSecondSet = field::EmergingBidPrice, kValues = 4 * kLevels;
    const auto isOf = [field](int first) { return field >= first && field < first + kValues; };
    // Each set stands in for the other at the same offset. Both reads go to the symbol directly;
    // through GetFieldValue two missing values would send each other round for ever.
    if (isOf(kSecondSet)) return symbol.GetInt(field - kSecondSet + field::BidPrice);
    return isOf(field::BidPrice) ? symbol.GetInt(field - field::BidPrice + kSecondSet) : kNoInt;
}

// What the feed leaves to us.
int Reckon(const Symbol& symbol, int field)
{
    const FeedSymbol& facts = *symbol.facts;
    switch (field) {
    case field::BestBid: return symbol.GetInt(field::BidPrice);
    case field::BestAsk: return symbol.GetInt(field::AskPrice);
    case field::BestBidVolume: return symbol.GetInt(field::BidVolume);
    case field::BestAskVolume: return symbol.GetInt(field::AskVolume);
    case field::TotalBidVolume: return SumLevels(symbol, field::BidVolume);
    case field::TotalAskVolume: return SumLevels(symbol, field::AskVolume);
    case field::Change: return Subtract(symbol, field::Price, field::ReferencePrice);
    case field::ChangeRatio:
        // The change is asked for through GetFieldValue, so one told by the feed goes before one
        // worked out. Price 10100 against 10000 gives a change of 100 and a ratio of 100, or 1%.
        return CStockAttr::CalcPriceRatio(GetFieldValue(symbol, field::Change), symbol.GetInt(field::ReferencePrice));
    case field::OuterShare: return GetOuterShare(symbol);
    case field::Type: return facts.type;
    case field::SubType: return facts.subType;
    case field::Exchange: return facts.exchange;
    case field::OrderDifference: return Subtract(symbol, field::BidOrderVolume, field::AskOrderVolume);
    case field::OrderCountDifference: return Subtract(symbol, field::BidOrders, field::AskOrders);
    case field::AverageBid: return GetAverage(symbol, field::BidOrderVolume, field::BidOrders);
    case field::AverageAsk: return GetAverage(symbol, field::AskOrderVolume, field::AskOrders);
    case field::AverageTrade: return GetAverage(symbol, field::TradedVolume, field::TradeCount);
    // Both sides are averages x 100, and so is their difference.
    case field::AverageDifference: return Subtract(symbol, field::AverageBid, field::AverageAsk);
    case field::FirstDay:
    case field::SecondDay: return symbol.GetInt(field::TradingDate);
    case field::VolumeUnit: return 1;
    case field::Amplitude: return GetAmplitude(symbol);
    case field::DaysLeft: return GetDaysLeft(symbol);
    case field::QuoteDate: return symbol.tradingDate ? symbol.tradingDate : kNoInt;
    case field::OddGap: return Subtract(symbol, field::OddPrice, field::Price);
    case field::OddChange: return Subtract(symbol, field::OddPrice, field::OddReferencePrice);
    case field::OddChangeRatio:
        return CStockAttr::CalcPriceRatio(GetFieldValue(symbol, field::OddChange),
                                          symbol.GetInt(field::OddReferencePrice));
    case field::PriceDecimals: return facts.decimals;
    case field::PriceSteps: return facts.spreadRule;
    default: return facts.type == kTypeEmergingStock ? ReadEmergingBook(symbol, field) : kNoInt;
    }
}

// The way from a future to its spot is known to the feed alone.
double ReckonReal(const Symbol& symbol, int field)
{
    if (field != field::Spread || symbol.facts->type == kTypeFuture) return kNoReal;
    const int bid = GetFieldValue(symbol, field::BestBid), ask = GetFieldValue(symbol, field::BestAsk);
    // A 0 on either side counts as no price. Ask 5030 and bid 5020 with 2 decimals give 0.1.
    const int spread = bid == 0 || ask == 0 ? kNoInt : CStockAttr::CalcPriceDiff(ask, bid);
    return spread == kNoInt ? kNoReal : spread / std::pow(10.0, symbol.facts->decimals);
}

const CString& GetTextValue(const Symbol& symbol, int field)
{
    // These three are kept with the symbol's facts, not among its text fields.
    switch (field) {
    case field::ID: return symbol.GetID();
    case field::Name: return symbol.facts->name;
    case field::Underlying: return symbol.facts->underlying;
    default: return symbol.GetText(field);
    }
}
} // namespace

int GetFieldValue(const Symbol& symbol, int field)
{
    const int value = symbol.GetInt(field);
    return value == kNoInt ? Reckon(symbol, field) : value;
}

double GetRealValue(const Symbol& symbol, int field)
{
    const double value = symbol.GetReal(field);
    if (value != kNoReal) return value;
    // Only an integer that was told is taken, and unscaled; what Reckon could work out is not
    // looked for here.
    const int integer = symbol.GetInt(field);
    return integer == kNoInt ? ReckonReal(symbol, field) : integer;
}

int GetTickValue(const Symbol& symbol, const Ticks& ticks, int entry, int field)
{
    const int value = ticks.GetInt(entry, field);
    // Only the change and its ratio can be worked out for an entry, from its own price and the
    // symbol's one reference price.
    if (value != kNoInt || (field != field::Change && field != field::ChangeRatio)) return value;
    const int reference = symbol.GetInt(field::ReferencePrice);
    const int change = CStockAttr::CalcPriceDiff(ticks.GetInt(entry, field::Price), reference);
    return field == field::Change ? change : CStockAttr::CalcPriceRatio(change, reference);
}

int GetFieldString(const CStockAttr& attr, const Symbol& symbol, int field, CString& text, TextMode mode)
{
    const int value = GetFieldValue(symbol, field);
    if (value != kNoInt) {
        int shown = symbol.facts->decimals;
        const TextKind kind = GetFieldTraits(field).text;
        // Prices and their changes are shown with the decimals that the smallest step needs, other
        // fields with those of the symbol.
        if (kind == TextKind::Price || kind == TextKind::PriceChange) attr.FindSpread(1, &shown);
        text = FormatField(field, value, symbol.facts->decimals, shown, mode);
        return value;
    }
    if (const CString& own = GetTextValue(symbol, field); !own.empty()) {
        text = own;
        return ToInt(own);
    }
    const double real = GetRealValue(symbol, field);
    // Tiny values are set to 0 first, or -0.003 would be written as "-0.00".
    text = real == kNoReal ? kNoText : Format("%.2f", std::abs(real) < 0.005 ? 0 : real);
    // The fraction is cut off, 1.75 giving 1. Casting a value beyond the int range would be
    // undefined, so it returns kNoInt although its text is filled; only the text tells that there
    // is a value.
    return real == kNoReal || std::abs(real) > std::numeric_limits<int>::max() ? kNoInt : static_cast<int>(real);
}
