#include "quote/QuoteFields.h"

#include "draw/FieldColors.h"
#include "draw/Formats.h"
#include "draw/QuoteCell.h"
#include "draw/SymbolStates.h"
#include "kyStock/StockKey.h"
#include "kyStock/ValidValues.h"
#include "kyTitle/Title.h"
#include "kyUtil/ExchAuth.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Symbols.h"

#include <cmath>

namespace
{
using Value = CQuoteFieldValue;

constexpr int kSpread = 217;
constexpr int kPriceEarningsRatio = 302;
constexpr int kNetAssetValue = 381; // of a fund's share
constexpr int kPremiumRatio = 383;  // of its price over that
constexpr int kClosingDelayed = 393;
constexpr int kPremium = 485;
constexpr int kEstimatedValue = 486; // the net asset value at this moment
constexpr int kOddTurnover = 857;
constexpr int kOddGap = 861; // between the prices of odd lots and whole ones
constexpr int kOddChange = 863;
constexpr int kFineRatio = 976;

constexpr int kMarketsAttribute = 12;
constexpr int kWarrantAttribute = 101;

// Sets of fields, from the first to the last of each run.
struct Run {
    constexpr Run(int field) : first(field), last(field) {}
    constexpr Run(int from, int to) : first(from), last(to) {}
    int first;
    int last;
};
constexpr Run kFacts[] = {
    {1, 2}, 81, {129, 131}, {134, 136}, {155, 157}, 164, 186, {207, 212}, {323, 346}, {358, 362}, 380, 382, {385, 386}};
constexpr Run kWithoutCue[] = {{1, 2},     47,         68,         {80, 81}, {99, 100},  126,        134,
                               {155, 157}, {160, 161}, 164,        168,      {207, 208}, {211, 212}, 253,
                               380,        382,        {385, 386}, 393,      847,        862};
constexpr Run kSymbols[] = {{1, 2}, {155, 157}, 164};
constexpr Run kOfOptions[] = {114, {137, 144}, 151, {213, 214}, {261, 271}, {320, 321}, 373, {423, 425}, 476};
constexpr Run kOfVolatility[] = {{137, 141}, {143, 144}, 271, 320};
constexpr Run kGreeks[] = {{137, 140}, 144};
constexpr Run kOfFunds[] = {kNetAssetValue, kPremiumRatio, {kPremium, kEstimatedValue}};
constexpr Run kOrderBook[] = {{18, 26}, {28, 36}, 51, 72, 74, {101, 102}, 163, {180, 181}};
constexpr Run kAbsentAtZero[] = {{10, 11}, {17, 21}, {27, 31}, {49, 50}, {226, 227}}; // no limit, no order
constexpr Run kAverages[] = {{117, 120}}; // volumes of an order or a trade, x 100
constexpr Run kUsual[] = {{47, 52}, {77, 79}, {6, 11}, {13, 43}, 96, {101, 102}, {199, 204}, 225}; // read as they are
constexpr Run kWithSign[] = {38, 66, 78, 269, kOddGap, kOddChange};

bool IsIn(std::span<const Run> runs, int field)
{
    return std::ranges::any_of(runs, [field](const Run& run) { return field >= run.first && field <= run.last; });
}

double GetScale(int decimals)
{
    static constexpr double kScales[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9};
    return kScales[std::clamp(decimals, 0, static_cast<int>(std::size(kScales)) - 1)];
}

double ToReal(int value, int decimals) { return value / GetScale(decimals); }

// Rounded, because 1.15 x 100 is just below 115.
int Scale(double number, int decimals)
{
    constexpr double kLargest = std::numeric_limits<int>::max();
    return static_cast<int>(std::clamp(std::round(number * GetScale(decimals)), -kLargest, kLargest));
}

Value MakeReal(double number, int decimals)
{
    static constexpr const char* kPatterns[] = {"%.0f", "%.1f", "%.2f", "%.3f", "%.4f"};
    if (number == kNoReal || !std::isfinite(number)) return {};
    const int value = Scale(number, decimals);
    return {.value = value, .number = number, .text = Format(kPatterns[decimals], value == 0 ? 0.0 : number)};
}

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

// A stock under special trading tells its trades in fields of their own.
int GetSourceField(const CStockKey& key, int field)
{
    const int special = MapNoticeCharToField(field);
    return special != field && IsSpecialNoticeSymbol(key) ? special : field;
}

double ToNumber(const CStockKey& key, int field, int value)
{
    switch (GetTextKind(field)) {
    case TextKind::Price:
    case TextKind::PriceChange: return ToReal(value, key.GetDecimalPt());
    case TextKind::Ratio: return ToReal(value, 2);
    default: return IsVolumeField(field) ? double(value) * std::max(key.GetField(field::VolumeUnit), 1) : value;
    }
}

// Without the right to Hong Kong in real time a customer may see the best prices, but nothing more of the book.
bool IsWithheld(const CStockKey& key, int field)
{
    constexpr int kSubTypes[] = {
        kSubHongKongStock, kSubHongKongBond, kSubHongKongFund, kSubHongKongWarrant, kSubHongKongTradedFund};
    return key.GetExchID() == kExchHK && key.GetSymbolType() == kTypeOtherStock && IsIn(kOrderBook, field) &&
           std::ranges::find(kSubTypes, key.GetSubType()) != std::end(kSubTypes) &&
           !CDirectoryExchAuthUtil::IsRT(kExchHK);
}

bool IsReadable(const CStockKey& key, int field) { return IsFieldOfSymbol(key, field) && !IsWithheld(key, field); }

Value ReadField(const CStockKey& key, int field)
{
    if (!IsReadable(key, field)) return {};
    const int source = GetSourceField(key, field);
    Value read{.value = key.GetField(source), .source = source};
    if (read.value == kNoInt) {
        if (const double real = ReadReal(key, source); real != kNoReal) return MakeReal(real, 2);
        key.GetFieldString(source, read.text);
        return MakeText(std::move(read.text));
    }
    if (read.value == 0 && IsIn(kAbsentAtZero, field)) return {};
    if (read.value == kAtMarket && GetTextKind(source) == TextKind::Price) {
        read.text = text::MarketPrice;
        return read;
    }
    read.number = ToNumber(key, source, read.value);
    if (IsVolumeField(field)) read.text = FormatFieldValue(key, field, read.value);
    else key.GetFieldString(source, read.text);
    return read;
}

Value ReadTurnover(const CStockKey& key)
{
    double turnover = 0;
    if (!key.GetStockValue(turnover)) return {};
    return {.number = turnover, .text = FormatTurnover(key)};
}

Value ReadOddTurnover(const CStockKey& key)
{
    const double turnover = ReadReal(key, kOddTurnover);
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
    const int decimals = underlying.IsKnown() ? underlying.GetDecimalPt() : key.GetDecimalPt();
    if (strike == kNoInt) return {};
    Value read{.value = strike, .number = ToReal(strike, decimals), .text = FormatDecimal(strike, decimals)};
    if (key.GetSymbolType() == kTypeOption) TrimTrailingZeros(read.text);
    return read;
}

Value ReadAverage(const CStockKey& key, int field)
{
    const int average = key.GetField(field);
    return average == kNoInt ? Value() : MakeReal(ToReal(average, 2), 2);
}

Value ReadWarrantKind(const CStockKey& key)
{
    if (!CWarrantCalcEngine::IsWarrantSymbol(key.GetSymbolType(), key.GetSubType())) return {};
    CString letter;
    key.GetExtAttrField(kWarrantAttribute, "V8", letter);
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

Value ReadUnderlyingName(const CStockKey& key)
{
    const CStaticKey underlying(key.GetSpotID());
    return MakeText(underlying.GetName().empty() ? key.GetSpotID() : underlying.GetName());
}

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
    const int body = CStockAttr::CalcPriceDiff(key.GetField(field::Price), key.GetField(field::Open));
    if (body == kNoInt) return {};
    return {.value = body, .number = ToReal(body, key.GetDecimalPt()), .text = key.GetPriceString(body)};
}

Value ReckonSpread(const CStockKey& key)
{
    if (key.GetField(field::BestBid) == 0 || key.GetField(field::BestAsk) == 0) return {};
    return MakeReal(ReadReal(key, kSpread), std::min(key.GetDecimalPt(), 4));
}

// The volumes of indices are amounts, in units of 10,000.
Value GetConstituentRatio(const QuoteKeys& keys)
{
    constexpr double kIndexUnit = 10'000;
    double own = 0;
    if (!keys.key.GetStockValue(own) || own <= 0) return {};
    double whole = 0;
    for (const CStockKey* const market : keys.markets) {
        if (!market) return {};
        whole += std::max(market->GetField(field::TotalVolume), 0);
    }
    if (whole == 0) return {};

    const int type = keys.key.GetSymbolType();
    if (type == kTypeOtherStock) whole *= std::max(keys.markets.back()->GetField(field::VolumeUnit), 1);
    else if (!CStockKey::IsShowStockValueFieldAsVol(type)) whole *= kIndexUnit;
    return MakeReal(100 * own / whole, 4);
}

bool HasOptionValues(const CStockKey& key)
{
    const int type = key.GetSymbolType();
    return type == kTypeOption || CWarrantCalcEngine::IsWarrantSymbol(type, key.GetSubType());
}

double ReckonOptionNumber(const QuoteKeys& keys, int field)
{
    CString text;
    return keys.key.GetWarrantFieldString(field, keys.underlying, {keys.volatility}, text);
}

Value ReckonOptionValue(const QuoteKeys& keys, int field)
{
    if (field == field::HistoricalVolatility)
        return MakeReal(keys.volatility != kNoReal ? keys.volatility : ReckonOptionNumber(keys, field), 2);
    if (!HasOptionValues(keys.key)) return {};
    if (field != quotefield::VolatilityGap)
        return MakeReal(ReckonOptionNumber(keys, field), IsIn(kGreeks, field) ? 4 : 2);

    const double historical = ReckonOptionValue(keys, field::HistoricalVolatility).number;
    const double implied = ReckonOptionNumber(keys, field::ImpliedVolatility);
    return historical == kNoReal || implied == kNoReal ? Value() : MakeReal(historical - implied, 2);
}

Value ReadOfUnderlying(const QuoteKeys& keys, int field)
{
    if (!keys.underlying) return {};
    Value read = ReadField(*keys.underlying, field);
    read.source = 0;
    return read;
}

// A fund and the symbol that tells its value are each other's underlying.
struct FundPrices {
    double price = kNoReal;
    double value = kNoReal;
    bool isLive = false; // otherwise both are of yesterday's close
};

FundPrices ReadFundPrices(const QuoteKeys& keys)
{
    const CStockKey& key = keys.key;
    const bool isStock = key.GetSymbolType() == kTypeStock;
    const bool isFund = key.GetSubType() == kSubFund || key.GetSubType() == kSubForeignStock;
    if (isStock && key.GetSubType() == kSubDerivedSide) return {.value = ReadPrice(key, field::Price), .isLive = true};
    if (isStock && isFund && keys.underlying)
        return {ReadPrice(key, field::Price), ReadPrice(*keys.underlying, field::Price), true};
    const double value = ReadReal(key, kNetAssetValue);
    return {.price = ReadPrice(key, field::ReferencePrice), .value = value > 0 ? value : kNoReal};
}

Value ReckonFundValue(const QuoteKeys& keys, int field)
{
    if (field == kNetAssetValue) {
        const bool isSide = keys.key.GetSubType() == kSubDerivedSide && keys.underlying;
        return MakeReal(ReadReal(isSide ? *keys.underlying : keys.key, field), 2);
    }
    const FundPrices prices = ReadFundPrices(keys);
    const int decimals = std::min(keys.key.GetDecimalPt(), 4);
    if (field == kEstimatedValue) return MakeReal(prices.isLive ? prices.value : kNoReal, decimals);
    if (prices.price == kNoReal || prices.value == kNoReal) return {};
    const double premium = prices.price - prices.value;
    return field == kPremium ? MakeReal(premium, decimals) : MakeReal(100 * premium / prices.value, 3);
}

// None: the field is shown as the market tells it.
std::optional<Value> Reckon(const QuoteKeys& keys, int field)
{
    const CStockKey& key = keys.key;
    switch (field) {
    case field::Name: return MakeText(key.GetName().empty() ? key.GetID() : key.GetName());
    case field::State: return ReadState(key);
    case field::OuterShare: return HasOuterShare(key) ? std::nullopt : std::optional(Value());
    case field::Turnover: return ReadTurnover(key);
    case field::LotSize: return ReadField(key, key.GetField(field) > 0 ? field : field::OddLotUnit);
    case field::WarrantKind: return ReadWarrantKind(key);
    case field::Underlying: return ReadUnderlyingName(key);
    case field::StrikePrice: return ReadStrikePrice(key);
    case field::ExerciseRatio: return ReadExerciseRatio(key);
    case quotefield::TurnoverShare:
    case quotefield::TurnoverShareBar: return GetConstituentRatio(keys);
    case quotefield::ChangeBar: return ReadField(key, field::ChangeRatio);
    case quotefield::DayBar: return ReckonDayBar(key);
    case quotefield::UnderlyingPrice: return ReadOfUnderlying(keys, field::Price);
    case quotefield::UnderlyingChange: return ReadOfUnderlying(keys, field::Change);
    case quotefield::UnderlyingChangeRatio: return ReadOfUnderlying(keys, field::ChangeRatio);
    case kSpread: return ReckonSpread(key);
    case kPriceEarningsRatio: return IsForeignFuture(key) ? std::optional(Value()) : std::nullopt;
    case kClosingDelayed: return key.GetField(field::State) == '3' ? MakeText(text::ClosingDelayed) : Value();
    case kOddTurnover: return ReadOddTurnover(key);
    case kFineRatio: return MakeReal(ReadReal(key, field), 3);
    }
    if (IsIn(kOfOptions, field)) return ReckonOptionValue(keys, field);
    if (IsIn(kAverages, field)) return ReadAverage(key, field);
    if (IsIn(kOfFunds, field)) return ReckonFundValue(keys, field);
    return std::nullopt;
}

// Keys that subscribe nothing, for one look at a symbol's field.
Value CalcAtHand(const CStockKey& key, int field)
{
    CTAStockKey underlying;
    QuoteKeys keys{key};
    if (NeedsUnderlying(field) && underlying.Setup(key.GetSpotID())) keys.underlying = &underlying;

    const std::vector<CString> ids = NeedsMarkets(field) ? GetMarketIDs(key) : std::vector<CString>();
    std::vector<CTAStockKey> owned(ids.size());
    std::vector<const CStockKey*> markets;
    for (std::size_t place = 0; place < ids.size(); ++place)
        markets.push_back(owned[place].Setup(ids[place]) ? &owned[place] : nullptr);
    keys.markets = markets;
    return CalcFieldValue(keys, field);
}

int CountFields(const KYTitleField& column)
{
    return static_cast<int>(std::ranges::count_if(column.values, [](int field) { return field > 0; }));
}
} // namespace

CQuoteFieldValue CalcFieldValue(const QuoteKeys& keys, int field)
{
    if (!keys.key.IsKnown() || (!keys.key.IsQuoteValid() && IsDataField(field))) return {.field = field};
    std::optional<Value> reckoned = Reckon(keys, field);
    Value value = reckoned ? std::move(*reckoned) : ReadField(keys.key, field);
    value.field = field;
    if (IsIn(kWithSign, field)) value.text = WithSign(std::move(value.text), value.value);
    return value;
}

// The total volume tells a new trade at the same price.
QuoteExtras GetFieldExtras(const QuoteKeys& keys, int field)
{
    const CStockKey& key = keys.key;
    const auto direction = [&key] { return key.GetField(field::Price) - double(key.GetField(field::PriceBefore)); };
    switch (field) {
    case field::Price: return {key.GetField(field::TotalVolume), key.GetField(field::PriceBefore)};
    case field::Volume:
        return {0, key.GetField(GetSourceField(key, field::Side)), (direction() > 0) - (direction() < 0)};
    case field::OddPrice:
        return {key.GetField(field::OddTotalVolume),
                key.GetField(field::OddPriceBefore),
                key.GetField(field::OddMatchDelayed)};
    case field::OddShares: return {0, key.GetField(field::OddSide)};
    case quotefield::DayBar: return {0, key.GetField(field::High), key.GetField(field::Low)};
    case quotefield::UnderlyingPrice:
        if (!keys.underlying) return {};
        return {0, keys.underlying->GetField(field::PriceBefore), keys.underlying->GetField(field::State)};
    default: return {};
    }
}

bool NeedsUnderlying(int field) { return IsIn(kOfOptions, field) || IsIn(kOfFunds, field); }
bool NeedsVolatility(int field) { return IsIn(kOfVolatility, field); }
bool NeedsMarkets(int field) { return field == quotefield::TurnoverShare || field == quotefield::TurnoverShareBar; }

std::vector<CString> GetMarketIDs(const CStockKey& key)
{
    CString joined;
    key.GetExtAttrField(kMarketsAttribute, "V1", joined);
    std::vector<CString> ids;
    for (const CString& id : Split(joined, ",")) {
        if (!id.empty() && std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
    }
    return ids;
}

std::vector<CString> GetLinkedIDs(const CStockKey& key, int field)
{
    if (NeedsMarkets(field)) return GetMarketIDs(key);
    if (NeedsUnderlying(field) && !key.GetSpotID().empty()) return {key.GetSpotID()};
    return {};
}

double GetSortNumber(const CStockKey& key, int field)
{
    // Thousands of rows may be sorted, and the usual fields need no text for it.
    const int source = GetSourceField(key, field);
    const int value = IsIn(kUsual, field) ? key.GetField(source) : kNoInt;
    const bool isPlain = value != kNoInt && value != 0 && value != kAtMarket && IsReadable(key, field);
    return isPlain ? ToNumber(key, source, value) : CalcAtHand(key, field).number;
}

CString GetSortText(const CStockKey& key, int field) { return CalcAtHand(key, field).text; }

bool IsDataField(int field) { return !IsIn(kFacts, field); }
bool IsCueField(int field) { return !IsIn(kWithoutCue, field); }
bool IsSymbolField(int field) { return IsIn(kSymbols, field); }

bool IsUnderlyingField(int field)
{
    return field >= quotefield::UnderlyingPrice && field <= quotefield::UnderlyingChangeRatio;
}

int GetTitleFieldValue(const CKYTitle& title, int column, int kind)
{
    KYTitleField fields;
    if (!title.GetTitleField(column, fields) || CountFields(fields) == 0) return 0;
    return std::max(fields.values[kind % CountFields(fields)], 0);
}

int GetTitleKindCount(const CKYTitle& title)
{
    int count = 0;
    KYTitleField fields;
    for (int column = 0; title.GetTitleField(column, fields); ++column)
        count = std::max(count, CountFields(fields));
    return count;
}

std::vector<int> GetTitleFields(const CKYTitle& title)
{
    std::vector<int> fields;
    for (int kind = 0; kind < GetTitleKindCount(title); ++kind) {
        for (int column = 0; column < title.GetCount(); ++column) {
            const int field = GetTitleFieldValue(title, column, kind);
            if (field > 0 && std::ranges::find(fields, field) == fields.end()) fields.push_back(field);
        }
    }
    return fields;
}
