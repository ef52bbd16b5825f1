/*
 * Turns what a CStockKey knows into what a table shows for a field: a text, an integer that gives
 * the sign, and a real number for sorting. CalcFieldValue stops at unknown symbols, then asks
 * Reckon, which handles the fields with a rule of their own; for the others ReadField takes the
 * number as the market tells it. Finish puts the field and the sign on the result. An empty Value
 * means that there is nothing to show, whereas no Value from Reckon sends the field on to
 * ReadField. Underlying and markets come in through QuoteKeys, which points to keys that its maker
 * must keep alive.
 */
#include "draw/QuoteFields.h"

#include "KYSProxy/KYSTypes.h"
#include "RvProxy/Attributes.h"
#include "RvProxy/RvProxy.h"
#include "base/LoginValues.h"
#include "draw/FieldColors.h"
#include "draw/Formats.h"
#include "draw/OddShares.h"
#include "draw/SymbolStates.h"
#include "kyStock/StockKey.h"
#include "kyStock/SymbolKinds.h"
#include "kyStock/ValidValues.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Symbols.h"

#include <cmath>

namespace
{
using Value = CQuoteFieldValue;

// Decimals outside 0 to 9 are clamped to that range, so the table is never read beyond its ends.
double GetScale(int decimals)
{
    static constexpr double kScales[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9};
    return kScales[std::clamp(decimals, 0, static_cast<int>(std::size(kScales)) - 1)];
}

// 12316 with 2 decimals gives 123.16.
double ToReal(int value, int decimals) { return value / GetScale(decimals); }

// Rounded, because 1.15 x 100 is just below 115.
int Scale(double number, int decimals)
{
    constexpr double kLargest = std::numeric_limits<int>::max();
    // Clamped before the cast, because casting a double beyond the range of int is undefined. The
    // clamp does not catch a NaN, so MakeReal turns that away beforehand.
    return static_cast<int>(std::clamp(std::round(number * GetScale(decimals)), -kLargest, kLargest));
}

// Decimals must be from 0 to 6: they pick the pattern unchecked, and callers with a symbol's own
// decimals limit them first. The integer is the rounded number, the real one stays exact for
// sorting and further reckoning. A missing or infinite number gives an empty Value.
Value MakeReal(double number, int decimals)
{
    static constexpr const char* kPatterns[] = {"%.0f", "%.1f", "%.2f", "%.3f", "%.4f", "%.5f", "%.6f"};
    if (number == kNoReal || !std::isfinite(number)) return {};
    const int value = Scale(number, decimals);
    // A number that rounds to 0 is written as 0.0, or else -0.001 with two decimals would read
    // "-0.00".
    return {.value = value, .number = number, .text = Format(kPatterns[decimals], value == 0 ? 0.0 : number)};
}

// Value and number stay unset, so such a field can be sorted only by its text.
Value MakeText(CString text) { return {.text = text.empty() ? kNoText : std::move(text)}; }

double ReadReal(const CStockKey& key, int field)
{
    CString text;
    return key.GetDoubleFieldString(field, text);
}

// kNoReal unless it is above 0.
double ReadPrice(const CStockKey& key, int field)
{
    const int price = key.GetField(field);
    return IsValidPrice(price, key.GetSymbolType(), key.GetSubType()) ? ToReal(price, key.GetDecimalPt()) : kNoReal;
}

// --- What the market tells

// Emerging stocks and those of the United States tell whole lots, and the shares beyond them in fields of their own.
bool TellsOddShares(const CStockKey& key)
{
    return key.GetSymbolType() == kTypeEmergingStock ||
           (key.GetSymbolType() == kTypeOtherStock && key.GetExchID() == kExchUS);
}

// The field with those beyond the lots of this one; 0: none.
int FindOddShares(const CStockKey& key, int field)
{
    // The five levels of a side must have consecutive field numbers, in the volumes as in the
    // rests: BidVolume + 2 belongs to BidRest + 2. Only emerging stocks have rests behind the best
    // level; for others the switch below knows the best bid and ask alone.
    constexpr int kLevels = 5;
    const bool isEmerging = key.GetSymbolType() == kTypeEmergingStock;
    const auto isLevelOf = [field](IntField best) { return field >= best && field < best + kLevels; };
    if (isEmerging && isLevelOf(field::BidVolume)) return field::BidRest + field - field::BidVolume;
    if (isEmerging && isLevelOf(field::AskVolume)) return field::AskRest + field - field::AskVolume;
    switch (field) {
    case field::BidVolume:
    case field::BestBidVolume: return field::BestBidRest;
    case field::AskVolume:
    case field::BestAskVolume: return field::BestAskRest;
    case field::YesterdayVolume: return isEmerging ? int{field::YesterdayRest} : 0;
    case field::QueueVolume:
    case field::Volume: return isEmerging ? int{field::OddShares} : 0;
    case field::TotalVolume: return isEmerging ? int{field::TotalRest} : 0;
    default: return 0;
    }
}

// A missing rest counts as 0. This relies on field 0, which stands for none, having no value above
// 0.
int GetOddShares(const CStockKey& key, int field) { return std::max(key.GetField(FindOddShares(key, field)), 0); }

// Emerging stocks count in lots, as all stocks of Taiwan do.
double ToVolume(const CStockKey& key, int field, int value)
{
    // Emerging stocks stay in lots with a fraction: 3 lots and 500 shares at 1000 to the lot are
    // 3.5. Those of the United States become shares: 3 lots at a scale of 100 and 50 more are 350.
    if (key.GetSymbolType() == kTypeEmergingStock) return AddOddShares(key, field, value);
    return double(value) * GetVolumeScale(key, field) + (TellsOddShares(key) ? GetOddShares(key, field) : 0);
}

// The book of a United States stock is written in shares, so 3 at a scale of 100 is formatted as
// 300. Elsewhere the lots remain, with the fraction that AddOddShares gives to emerging stocks.
CString FormatVolume(const CStockKey& key, int field, int value)
{
    const bool isOfShares =
        key.GetSymbolType() == kTypeOtherStock && TellsOddShares(key) && HasTrait(field, trait::OfBook);
    return isOfShares ? FormatValueWithLetterUnit(double(value) * GetVolumeScale(key, field))
                      : FormatFieldValue(key, field, AddOddShares(key, field, value));
}

// The number behind the text, in the units in which rows are compared. ReadField and GetSortNumber
// both use it, so that a row sorts alike by either way. A ratio has two decimals: 1234 is 12.34.
double ToNumber(const CStockKey& key, int field, int value)
{
    switch (GetFieldTraits(field).text) {
    case TextKind::Price:
    case TextKind::PriceChange: return ToReal(value, key.GetDecimalPt());
    case TextKind::Ratio: return ToReal(value, 2);
    default: return IsVolumeField(field) ? ToVolume(key, field, value) : value;
    }
}

// Without the right to Hong Kong in real time a customer may see the best prices, but nothing more of the book.
bool IsWithheld(const CStockKey& key, int field)
{
    return HasTrait(field, trait::OfBook | trait::BehindBest) && IsHKStockType(key.GetSymbolType(), key.GetSubType()) &&
           LacksRealTime(key);
}

// False: it means nothing for this type of symbol, whatever number the market sends in it.
bool IsFieldOfSymbol(const CStockKey& key, int field)
{
    // An index has the fields of the two sides only if its subtype is this one.
    constexpr int kSubIndexWithSides = 1;
    switch (field) {
    case field::BidOrderVolume:
    case field::BidOrders:
    case field::AskOrderVolume:
    case field::AskOrders:
    case field::TradedVolume: return key.GetSymbolType() != kTypeOptionSpot;
    case field::InnerVolume:
    case field::OuterVolume:
    case field::OuterShare: return key.GetSymbolType() != kTypeIndex || key.GetSubType() == kSubIndexWithSides;
    default: return true;
    }
}

// GetSortNumber asks this too, because its shortcut passes ReadField by and must not sort by a
// number that is withheld.
bool IsReadable(const CStockKey& key, int field) { return IsFieldOfSymbol(key, field) && !IsWithheld(key, field); }

// There is no limit, no order, or no trade yet. A spread may well cost nothing.
bool IsAbsentAtZero(const CStockKey& key, int field)
{
    // A limit of 0 is none for all types. For the other fields 0 is dropped only where
    // IsValidPrice does not accept it as a price of this type.
    return field == field::LimitUp || field == field::LimitDown ||
           (HasTrait(field, trait::NoneAtZero) && !IsValidPrice(0, key.GetSymbolType(), key.GetSubType()));
}

// The field decides on rights, absence and the way volumes are written; the source is the one that
// is read, and may differ, as when GetShownField puts another in place of the price.
Value ReadField(const CStockKey& key, int field, int source)
{
    if (!IsReadable(key, field)) return {};
    Value read{.value = key.GetField(source), .source = source};
    if (IsVolumeField(field) && TellsOddShares(key)) read.source = 0; // the text has them too
    // The market may have no integer for it: then a real number is tried, with two decimals, and
    // after that the bare text.
    if (read.value == kNoInt) {
        if (const double real = ReadReal(key, source); real != kNoReal) return MakeReal(real, 2);
        key.GetFieldString(source, read.text);
        return MakeText(std::move(read.text));
    }
    if (read.value == 0 && IsAbsentAtZero(key, field)) return {};
    // The same integer in a field of another kind is an ordinary number. The real number stays
    // unset, so that an order at market is not sorted among the prices.
    if (read.value == kAtMarket && GetFieldTraits(source).text == TextKind::Price) {
        read.text = text::MarketPrice;
        return read;
    }
    read.number = ToNumber(key, source, read.value);
    if (IsVolumeField(field)) read.text = FormatVolume(key, field, read.value);
    else key.GetFieldString(source, read.text);
    // Without a text the number goes as well, so that a row that shows nothing does not sort by a
    // hidden one.
    return read.text == kNoText ? Value() : read;
}

Value ReadField(const CStockKey& key, int field) { return ReadField(key, field, GetShownField(key, field)); }

// Where the symbol's type has its turnover shown as a volume, the number is brought to the scale
// of the total volume, so that it compares with others. The text is left to FormatTurnover.
Value ReadTurnover(const CStockKey& key)
{
    double turnover = 0;
    if (!key.GetStockValue(turnover)) return {};
    const int unit =
        CStockKey::IsShowStockValueFieldAsVol(key.GetSymbolType()) ? GetVolumeScale(key, field::TotalVolume) : 1;
    return {.number = turnover * unit, .text = FormatTurnover(key)};
}

// Its text is a pair; the first of them tells its place among others.
Value ReadRate(const CStockKey& key, int field)
{
    Value read = ReadField(key, field);
    const int price = key.GetField(field == field::Rate ? field::BestBid : field::PriceBefore);
    // Only forex has a number here of its own, the best bid for Rate and the price before for
    // RateBefore; others keep what ReadField found.
    if (key.GetSymbolType() == kTypeForex && IsValidPositive(price)) read.number = ToReal(price, key.GetDecimalPt());
    return read;
}

Value ReadOddTurnover(const CStockKey& key)
{
    const double turnover = ReadReal(key, field::OddTurnover);
    if (turnover == kNoReal) return {};
    return {.number = turnover, .text = FormatValueWithUnit(turnover)};
}

bool IsForeignFuture(const CStockKey& key)
{
    return key.GetSymbolType() == kTypeForeignFuture || key.GetSymbolType() == kTypeForeignFutureSpot;
}

// Only some markets tell at which side a trade was made.
bool HasOuterShare(const CStockKey& key)
{
    const bool isTold = key.GetSymbolType() != kTypeGeneralFuture && !IsForeignFuture(key);
    return isTold && key.GetField(field::Time) > 0;
}

// Without a ratio the text is kNoText and must not be cut, hence the test. TruncateDecimals is
// never asked for fewer than three decimals.
Value ReadExerciseRatio(const CStockKey& key)
{
    Value ratio = MakeReal(ReadReal(key, field::ExerciseRatio), 4); // many are below a hundredth
    if (ratio.value != kNoInt) TruncateDecimals(ratio.text, std::max(GetDecimalCount(ratio.text), 3));
    return ratio;
}

// It is counted in the decimals of the underlying.
Value ReadStrikePrice(const CStockKey& key)
{
    const int strike = key.GetField(field::StrikePrice);
    const CStaticKey underlying(key.GetSpotID());
    // If the underlying is not known the key's own decimals must do. A strike of 5000 with 2
    // decimals is 50.00.
    const int decimals = underlying.IsKnown() ? underlying.GetDecimalPt() : key.GetDecimalPt();
    if (strike == kNoInt) return {};
    Value read{.value = strike, .number = ToReal(strike, decimals), .text = FormatDecimal(strike, decimals)};
    if (key.GetSymbolType() == kTypeOption) TrimTrailingZeros(read.text);
    return read;
}

// Averages come with two decimals fixed, whatever the symbol's own: 250 is 2.50.
Value ReadAverage(const CStockKey& key, int field)
{
    const int average = key.GetField(field);
    return average == kNoInt ? Value() : MakeReal(ToReal(average, 2), 2);
}

bool IsWarrant(const CStockKey& key)
{
    return CWarrantCalcEngine::IsWarrantSymbol(key.GetSymbolType(), key.GetSubType());
}

// The attribute gives the style and the field gives the kind. An unknown letter leaves the style
// out, while an unknown kind leaves the whole text empty.
Value ReadWarrantKind(const CStockKey& key)
{
    if (!IsWarrant(key)) return {};
    CString letter;
    key.GetExtAttrField(attribute::Warrant, "V8", letter);
    CString style;
    if (letter == "E") style = text::EuropeanStyle;
    if (letter == "U") style = text::AmericanStyle;
    switch (key.GetField(field::WarrantKind)) {
    case 'C':
    case 'U': return MakeText(style + CString(text::CallWarrant));
    case 'P':
    case 'B': return MakeText(style + CString(text::PutWarrant));
    case 'O': return MakeText(text::OtherStyle);
    default: return {};
    }
}

// Without a name the ID stands in, and without an underlying MakeText turns the empty ID into
// kNoText.
Value ReadUnderlyingName(const CStockKey& key)
{
    const CStaticKey underlying(key.GetSpotID());
    return MakeText(underlying.GetName().empty() ? key.GetSpotID() : underlying.GetName());
}

// The number is set only for a state that has a text, so states without one count as missing when
// sorted.
Value ReadState(const CStockKey& key)
{
    const int state = key.GetField(field::State);
    Value read = MakeText(GetStateText(state));
    if (read.text != kNoText) read.number = read.value = state;
    return read;
}

// --- What is reckoned

// The candle's body, from the open to the last price.
Value ReckonDayBar(const CStockKey& key)
{
    // CalcPriceDiff yields kNoInt if there is no difference to tell, and then there is no bar.
    // High and low, the wicks' ends, come from GetFieldExtras.
    const int body = CStockAttr::CalcPriceDiff(key.GetField(field::Price), key.GetField(field::Open));
    if (body == kNoInt) return {};
    return {.value = body, .number = ToReal(body, key.GetDecimalPt()), .text = key.GetPriceString(body)};
}

Value ReckonSpread(const CStockKey& key)
{
    // A future without decimals still shows two. The upper limit is also the last pattern that
    // MakeReal has.
    constexpr int kOfIndex = 2, kMost = 6; // a future is compared with its index; bills have so many
    const int least = key.GetSymbolType() == kTypeFuture ? kOfIndex : 0;
    return MakeReal(ReadReal(key, field::Spread), std::clamp(key.GetDecimalPt(), least, kMost));
}

// The volumes of indices are amounts, in units of 10,000.
Value GetConstituentRatio(const QuoteKeys& keys)
{
    constexpr double kIndexUnit = 10'000;
    double own = 0;
    if (!keys.key.GetStockValue(own) || own <= 0) return {};
    double whole = 0;
    for (const CStockKey* const market : keys.markets) {
        // One market that could not be set up voids the result, because a smaller whole would make
        // the share too large. A market that has no volume yet counts as 0.
        if (!market) return {};
        whole += std::max(market->GetField(field::TotalVolume), 0);
    }
    if (whole == 0) return {};

    const int type = keys.key.GetSymbolType();
    // The list cannot be empty here, since a whole above 0 needs at least one market. For foreign
    // stocks the unit is that of the last one, so the order of GetMarketIDs matters.
    if (type == kTypeOtherStock) whole *= std::max(keys.markets.back()->GetField(field::VolumeUnit), 1);
    else if (!CStockKey::IsShowStockValueFieldAsVol(type)) whole *= kIndexUnit;
    // In percent: a turnover of 50,000,000 against a volume of 200,000, which is 2,000,000,000
    // once scaled by 10,000, gives 2.5.
    return MakeReal(100 * own / whole, 4);
}

// The share is in percent and the average a fraction, hence the 100: 2.5 against 0.02 is a gap of
// 0.5. It uses the share before rounding.
Value ReckonShareGap(const QuoteKeys& keys)
{
    const Value share = GetConstituentRatio(keys);
    const double usual = ReadReal(keys.key, field::AverageShare);
    return share.number == kNoReal || usual == kNoReal ? Value() : MakeReal(share.number - 100 * usual, 2);
}

// These types need no check of their underlying in HasOptionValue, unlike warrants.
bool IsOptionSymbolType(int type)
{
    constexpr int kTypes[] = {kTypeFuture,
                              kTypeFutureSpot,
                              kTypeOption,
                              kTypeOptionSpot,
                              kTypeForeignFuture,
                              kTypeForeignFutureSpot,
                              kTypeGeneralFuture,
                              kTypeGeneralFutureSpot};
    return std::ranges::count(kTypes, type) > 0;
}

// Abroad, a warrant is reckoned only with an underlying that the market relates to it, from its exchange's own source.
bool GetUnderlyingFlag(const CStockKey& key, const CStockKey& underlying)
{
    const auto isAtHome = [](int exchange) { return exchange == kExchTW || exchange == kExchTE; };
    // Both exchanges of Taiwan count as one home, so a warrant of one on a stock of the other
    // needs neither the login values nor the relations.
    if (key.GetExchID() == underlying.GetExchID() || (isAtHome(key.GetExchID()) && isAtHome(underlying.GetExchID())))
        return true;
    constexpr Relation kWarrants{2};
    const CString source = GetLoginValue(LoginValue::RealTimeExchange, std::to_string(underlying.GetExchID()));
    return ToInt(source) == 0 && !RvGetSymbolRelationID(underlying.GetID(), kWarrants).empty();
}

bool HasOptionValue(const QuoteKeys& keys, int field)
{
    // Fields with this trait are let through for symbols of all types. Otherwise a warrant must
    // have its underlying at hand.
    if (HasTrait(field, trait::OfStrike) || IsOptionSymbolType(keys.key.GetSymbolType())) return true;
    return IsWarrant(keys.key) && keys.underlying && GetUnderlyingFlag(keys.key, *keys.underlying);
}

// The order is fixed, as the values go to GetWarrantFieldString by place: volatility, price, time
// left. kNoReal marks what the customer does not assume. Without a trial the volatility goes
// alone.
std::vector<double> GetOptionParameters(const QuoteKeys& keys)
{
    if (!keys.trial) return {keys.volatility};
    const WarrantTrial& trial = *keys.trial;
    // A volatility given in the trial wins. Without an underlying there is nothing to look one up
    // for, so the trial's goes through even if it is kNoReal.
    const bool isAssumed = trial.volatility != kNoReal || !keys.underlying;
    const int days = trial.holdDays > 0 ? CWarrantCalcEngine::GetRemDay(keys.key) : kNoInt;
    // Held for 10 of 30 days, 20 remain; held for 40, the maximum makes it 0 and not -10.
    return {isAssumed ? trial.volatility : GetOptionVolatility(*keys.underlying, keys.volatility),
            trial.price,
            days == kNoInt ? kNoReal : COptCalcEngine::CalcYearPeriod(std::max(days - trial.holdDays, 0))};
}

double ReckonOptionNumber(const QuoteKeys& keys, int field)
{
    CString text;
    return keys.key.GetWarrantFieldString(field, keys.underlying, GetOptionParameters(keys), text);
}

Value ReckonOptionValue(const QuoteKeys& keys, int field)
{
    // This comes before HasOptionValue, so the historical volatility is there for symbols without
    // option values too.
    if (field == field::HistoricalVolatility)
        return MakeReal(keys.volatility != kNoReal ? keys.volatility : ReckonOptionNumber(keys, field), 2);
    if (!HasOptionValue(keys, field)) return {};
    if (field != field::VolatilityGap)
        return MakeReal(ReckonOptionNumber(keys, field), HasTrait(field, trait::Greek) ? 4 : 2);

    // The call of itself goes one step deep, since HistoricalVolatility returns at the top. With
    // 30 historical and 25 implied the gap is 5.
    const double historical = ReckonOptionValue(keys, field::HistoricalVolatility).number;
    const double implied = ReckonOptionNumber(keys, field::ImpliedVolatility);
    return historical == kNoReal || implied == kNoReal ? Value() : MakeReal(historical - implied, 2);
}

Value ReadOfUnderlying(const QuoteKeys& keys, int field)
{
    if (!keys.underlying) return {};
    Value read = ReadField(*keys.underlying, field);
    // The source would name a field of the underlying's key, not of the row's own.
    read.source = 0;
    return read;
}

// A fund and the symbol that tells its value are each other's underlying. A foreign stock's has the value abroad, in
// another currency: it is shown, and compared with nothing.
struct FundPrices {
    double price = kNoReal;
    double value = kNoReal;
    bool isLive = false; // otherwise both are of yesterday's close
};

FundPrices ReadFundPrices(const QuoteKeys& keys, int field)
{
    const CStockKey& key = keys.key;
    const bool isStock = key.GetSymbolType() == kTypeStock;
    // A foreign stock passes as a fund for EstimatedValue only; for the premium it falls through
    // to the prices of yesterday.
    const bool isFund =
        key.GetSubType() == kSubFund || (key.GetSubType() == kSubForeignStock && field == field::EstimatedValue);
    // The price is left unset on purpose of the rule above: this symbol's own price is the value,
    // so EstimatedValue is shown and no premium is reckoned.
    if (isStock && key.GetSubType() == kSubDerivedSide) return {.value = ReadPrice(key, field::Price), .isLive = true};
    if (isStock && isFund && keys.underlying)
        return {ReadPrice(key, field::Price), ReadPrice(*keys.underlying, field::Price), true};
    // A value of 0 or less counts as missing, which also keeps the premium from being divided by
    // 0.
    const double value = ReadReal(key, field::NetAssetValue);
    return {.price = ReadPrice(key, field::ReferencePrice), .value = value > 0 ? value : kNoReal};
}

Value ReckonFundValue(const QuoteKeys& keys, int field)
{
    if (field == field::NetAssetValue) {
        // The symbol that tells a fund's value has the fund as its underlying, and the net asset
        // value is read there.
        const bool isSide = keys.key.GetSubType() == kSubDerivedSide && keys.underlying;
        return MakeReal(ReadReal(isSide ? *keys.underlying : keys.key, field), 2);
    }
    const FundPrices prices = ReadFundPrices(keys, field);
    const bool isFund = keys.key.GetSymbolType() == kTypeStock && keys.key.GetSubType() == kSubFund;
    // For symbols other than funds, without live prices, the ratio is the one the market tells.
    if (field == field::PremiumRatio && !isFund && !prices.isLive) return MakeReal(ReadReal(keys.key, field), 3);
    const int decimals = std::min(keys.key.GetDecimalPt(), 4);
    if (field == field::EstimatedValue) return MakeReal(prices.isLive ? prices.value : kNoReal, decimals);
    if (prices.price == kNoReal || prices.value == kNoReal) return {};
    const double premium = prices.price - prices.value;
    // A price of 102 against a value of 100 is a premium of 2, or 2.000 percent.
    return field == field::Premium ? MakeReal(premium, decimals) : MakeReal(100 * premium / prices.value, 3);
}

// None: the field is shown as the market tells it.
std::optional<Value> Reckon(const QuoteKeys& keys, int field)
{
    const CStockKey& key = keys.key;
    // Fields named here never reach the tests by trait below, so a case goes before IsOptionField
    // and OfFund.
    switch (field) {
    case field::Name: return MakeText(key.GetName().empty() ? key.GetID() : key.GetName());
    case field::State: return ReadState(key);
    // An empty Value hides the share where the side is not told; none lets ReadField read it.
    case field::OuterShare: return HasOuterShare(key) ? std::nullopt : std::optional(Value());
    case field::Turnover: return ReadTurnover(key);
    case field::LotSize: return ReadField(key, key.GetField(field) > 0 ? field : field::OddLotUnit);
    case field::WarrantKind: return ReadWarrantKind(key);
    case field::Underlying: return ReadUnderlyingName(key);
    case field::StrikePrice: return ReadStrikePrice(key);
    case field::ExerciseRatio: return ReadExerciseRatio(key);
    case field::TurnoverShare:
    case field::TurnoverShareBar: return GetConstituentRatio(keys);
    case field::ShareGap: return ReckonShareGap(keys);
    case field::ChangeBar: return ReadField(key, field::ChangeRatio);
    case field::DayBar: return ReckonDayBar(key);
    case field::UnderlyingPrice: return ReadOfUnderlying(keys, field::Price);
    case field::UnderlyingChange: return ReadOfUnderlying(keys, field::Change);
    case field::UnderlyingChangeRatio: return ReadOfUnderlying(keys, field::ChangeRatio);
    case field::Rate:
    case field::RateBefore: return ReadRate(key, field);
    case field::Spread: return ReckonSpread(key);
    case field::PriceEarningsRatio: return IsForeignFuture(key) ? std::optional(Value()) : std::nullopt;
    case field::ClosingDelayed: return key.GetField(field::State) == '3' ? MakeText(text::ClosingDelayed) : Value();
    case field::OddTurnover: return ReadOddTurnover(key);
    case field::AverageBid:
    case field::AverageAsk:
    case field::AverageTrade:
    case field::AverageDifference: return ReadAverage(key, field);
    case field::FineRatio: return MakeReal(ReadReal(key, field), 3);
    }
    if (IsOptionField(field)) return ReckonOptionValue(keys, field);
    if (HasTrait(field, trait::OfFund)) return ReckonFundValue(keys, field);
    return std::nullopt;
}

// The helpers leave the field unset or may have read another one, so it is set here last. The sign
// follows the rounded integer, so a change that rounds to 0 is treated as 0.
Value Finish(Value value, int field)
{
    value.field = field;
    if (HasTrait(field, trait::Signed)) value.text = WithSign(std::move(value.text), value.value);
    return value;
}
} // namespace

// The given lots stand in for the key's own value of the field, while the rest beyond them is
// still read from the key.
double AddOddShares(const CStockKey& key, int field, int lots)
{
    return AddOddShares(key, field, [&](int each) { return each == field ? lots : key.GetField(each); });
}

// The caller's function supplies both numbers, which need not be the key's current ones; only the
// lot's size is read from the key. With 3 lots, 250 shares and 1000 to the lot the result is 3.25.
// Missing lots come back as kNoInt, and for other than emerging stocks the lots are unchanged.
double AddOddShares(const CStockKey& key, int field, const std::function<int(int field)>& read)
{
    const int lots = read(field);
    const int lot = key.GetSymbolType() == kTypeEmergingStock ? key.GetField(field::OddLotUnit) : 0;
    return lots == kNoInt || lot <= 0 ? lots : lots + double(std::max(read(FindOddShares(key, field)), 0)) / lot;
}

CQuoteFieldValue CalcFieldValue(const CStockKey& key, int field, const WarrantTrial* trial)
{
    // Declared before keys and kept to the end of the call, because keys takes only its address.
    CTAStockKey underlying;
    QuoteKeys keys{.key = key, .trial = trial};
    if (NeedsUnderlying(field) && underlying.Setup(key.GetSpotID())) keys.underlying = &underlying;

    const std::vector<CString> ids = NeedsMarkets(field) ? GetMarketIDs(key) : std::vector<CString>();
    // Sized at once and never grown, so that the pointers taken below stay valid. A market whose
    // Setup fails gets a null in its place, which GetConstituentRatio looks for.
    std::vector<CTAStockKey> owned(ids.size());
    std::vector<const CStockKey*> markets;
    for (std::size_t place = 0; place < ids.size(); ++place)
        markets.push_back(owned[place].Setup(ids[place]) ? &owned[place] : nullptr);
    keys.markets = markets;
    return CalcFieldValue(keys, field);
}

CQuoteFieldValue CalcFieldValue(const QuoteKeys& keys, int field)
{
    // Without a valid quote only fields that are no market data, as IsDataField has it, are still
    // worked out.
    if (!keys.key.IsKnown() || (!keys.key.IsQuoteValid() && IsDataField(field))) return {.field = field};
    std::optional<Value> reckoned = Reckon(keys, field);
    return Finish(reckoned ? std::move(*reckoned) : ReadField(keys.key, field), field);
}

// Reads the field itself, passing by both GetShownField and Reckon, so no trial price can take the
// place of the traded one.
CQuoteFieldValue ReadTradedValue(const CStockKey& key, int field)
{
    return Finish(key.IsQuoteValid() ? ReadField(key, field, field) : Value(), field);
}

// The total volume tells a new trade at the same price.
QuoteExtras GetFieldExtras(const QuoteKeys& keys, int field)
{
    const CStockKey& key = keys.key;
    // In double, because the difference of two ints could overflow. For Volume it is cut down to
    // -1, 0 or 1.
    const auto direction = [&key] { return key.GetField(field::Price) - double(key.GetField(field::PriceBefore)); };
    switch (field) {
    case field::Price: return {key.GetField(field::TotalVolume), key.GetField(field::PriceBefore)};
    case field::Volume:
        return {0, key.GetField(GetShownField(key, field::Side)), (direction() > 0) - (direction() < 0)};
    case field::OddPrice:
        return {key.GetField(field::OddTotalVolume),
                key.GetField(field::OddPriceBefore),
                key.GetField(field::OddMatchDelayed)};
    case field::OddShares: return {0, key.GetField(field::OddSide)};
    case field::DayBar: return {0, key.GetField(field::High), key.GetField(field::Low)};
    case field::UnderlyingPrice:
        if (!keys.underlying) return {};
        return {0, keys.underlying->GetField(field::PriceBefore), keys.underlying->GetField(field::State)};
    default: return {};
    }
}

// Empty and repeated IDs are dropped, since a market listed twice would count its volume twice in
// GetConstituentRatio. The order stays that of the attribute.
std::vector<CString> GetMarketIDs(const CStockKey& key)
{
    CString joined;
    key.GetExtAttrField(attribute::Markets, "V1", joined);
    std::vector<CString> ids;
    for (const CString& id : Split(joined, ",")) {
        if (!id.empty() && std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
    }
    return ids;
}

// The same tests in the same order as CalcFieldValue makes, so that a table learns on which other
// symbols a field depends.
std::vector<CString> GetLinkedIDs(const CStockKey& key, int field)
{
    if (NeedsMarkets(field)) return GetMarketIDs(key);
    if (NeedsUnderlying(field) && !key.GetSpotID().empty()) return {key.GetSpotID()};
    return {};
}

double GetSortNumber(const CStockKey& key, int field, const WarrantTrial* trial)
{
    // Thousands of rows may be sorted, and the usual fields need no text for it.
    const int source = GetShownField(key, field);
    // Only a plain number takes the short way. A 0 may mean absent, and kNoInt and kAtMarket have
    // rules of their own in ReadField, so these go through CalcFieldValue.
    const int value = HasTrait(field, trait::AsTold) ? key.GetField(source) : kNoInt;
    const bool isPlain = value != kNoInt && value != 0 && value != kAtMarket && IsReadable(key, field);
    return isPlain ? ToNumber(key, source, value) : CalcFieldValue(key, field, trial).number;
}

CString GetSortText(const CStockKey& key, int field) { return CalcFieldValue(key, field).text; }
