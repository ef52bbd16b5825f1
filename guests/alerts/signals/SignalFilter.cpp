/*
 * Decides which signals pass a user's choice of exchanges, symbols, prices, volumes and
 * conditions. FilterSignals has Judge settle once per symbol what depends on the symbol alone,
 * then Passes tests each trade against that verdict, the list's condition and the limits of its
 * market. FindMarket supplies the index into those limits, and a negative one means that no limits
 * apply. A filter works on its own copy of the choice, so a changed choice needs a new filter.
 */
#include "alerts/signals/SignalFilter.h"

#include "kyStock/StockAttr.h"
#include "symbols/StockMgr.h"

namespace
{
constexpr int kPriceDecimals = 2; // of the settings

int GetNumber(const CStaticKey& symbol, int field)
{
    CString text;
    // The number is the return value; the text is only there because the call demands it.
    return symbol.GetFieldString(field, text);
}

int FindMarket(const CStaticKey& symbol)
{
    // The mainland boards have limits of their own, and a symbol on neither board gets -1.
    const bool isA = CompareNoCase(symbol.GetSubExchange(), "A") == 0;
    const bool isB = CompareNoCase(symbol.GetSubExchange(), "B") == 0;
    switch (symbol.GetExchID()) {
    case kExchTW: return kTaiwan;
    case kExchHK: return kHongKong;
    case kExchSH: return isA ? kShanghaiA : isB ? kShanghaiB : -1;
    case kExchSZ: return isA ? kShenzhenA : isB ? kShenzhenB : -1;
    default: return -1;
    }
}

bool PassesPriceFilter(const AlertTrade& trade, const SignalLimits& limits, int decimals)
{
    // Prices are integers scaled by their decimals. A limit of 1050 means 10.50; for a symbol with
    // three decimals it becomes 10500 before the comparison.
    return trade.price >= limits.price * std::pow(10.0, decimals - kPriceDecimals);
}

// The change in percent; a fall is given in positive numbers.
bool IsWithin(const AlertTrade& trade, const SignalLimits::Range& range, int sign)
{
    if (!range.isOn) return false;
    const int difference = CStockAttr::CalcPriceDiff(trade.price, trade.referencePrice);
    const int ratio = difference == kNoInt ? kNoInt : CStockAttr::CalcPriceRatio(difference, trade.referencePrice);
    // For a fall from 3 to 5 the sign turns the bounds into -3 and -5, and minmax puts them in
    // order again. The braces matter: this form returns values, where two plain arguments would
    // give references to temporaries.
    const auto [low, high] = std::minmax({sign * range.from, sign * range.to});
    // The ratio is in hundredths of a percent, so -412 is -4.12 and lies within a fall of 3 to 5.
    // Both ends count as inside, and a trade without a computable ratio fails.
    return ratio != kNoInt && ratio / 100.0 >= low && ratio / 100.0 <= high;
}

// No price both rises and falls, so who chooses both wants either.
bool PassesRanges(const AlertTrade& trade, const SignalLimits& limits)
{
    // With neither range chosen the change does not matter, so trades without a reference price
    // pass too.
    if (!limits.rise.isOn && !limits.fall.isOn) return true;
    return IsWithin(trade, limits.rise, 1) || IsWithin(trade, limits.fall, -1);
}
} // namespace

// At least 1, so that a missing unit does not turn each volume into zero.
int GetVolumeUnit(const CStaticKey& symbol) { return std::max(GetNumber(symbol, field::VolumeUnit), 1); }

bool PassesCondition(const FieldListSpecs& specs, const CSignalItem& signal, int volumeUnit)
{
    const std::optional<int> kind = IsBuiltInList(signal.list);
    if (!kind) return true;
    const double least = GetConditionThreshold(specs, GetMarketOfAlertList(signal.list), *kind);
    const double volume = signal.trade.volume;
    // Both comparisons are strict. With a ratio of 1.5 and a base volume of 200, a trade of 300
    // fails and 301 passes. An unset or disabled condition has the threshold 0, which any positive
    // volume exceeds.
    return *kind == kVolumeCondition ? volume * volumeUnit > least : volume > signal.baseVolume * least;
}

CSignalFilter::CSignalFilter(const SignalChoice& choice) : choice_(choice)
{
    CListID list = choice.symbolList;
    if (choice.bySymbolList) list_ = GetStockMgr()->CreateList(list);
}

// A day has many signals of few symbols, so each of these is looked up once.
Signals CSignalFilter::FilterSignals(const Signals& signals) const
{
    SymbolMap<Symbol> symbols;
    Signals passed;
    for (const SignalPtr& signal : signals) {
        // The verdicts last for one call only, so the next call sees current averages and list
        // members.
        const auto [known, isNew] = symbols.try_emplace(signal->trade.symbol);
        if (isNew) known->second = Judge(signal->trade.symbol);
        if (Passes(*signal, known->second)) passed.push_back(signal);
    }
    return passed;
}

CSignalFilter::Symbol CSignalFilter::Judge(const CString& id) const
{
    const CStaticKey key(id);
    Symbol symbol{.market = FindMarket(key), .decimals = key.GetDecimalPt(), .volumeUnit = GetVolumeUnit(key)};
    // A chosen symbol list that could not be created lets nothing pass, rather than everything.
    symbol.passes = (!choice_.byExchange || PassesExchangeFilter(key)) &&
                    (!choice_.bySymbolList || (list_ && list_->ContainsID(id))) &&
                    (symbol.market < 0 || PassesAvgVolFilter(key, choice_.limits[symbol.market]));
    return symbol;
}

bool CSignalFilter::PassesExchangeFilter(const CStaticKey& symbol) const
{
    const int exchange = symbol.GetExchID(), kind = symbol.GetSubType();
    // The exchange must be among the chosen ones, and the switches for its boards or kinds below
    // must agree as well.
    if (!symbol.IsKnown() || std::ranges::count(choice_.exchanges, exchange) == 0) return false;
    const CString board = symbol.GetSubExchange();
    switch (exchange) {
    case kExchTW: return (choice_.listed && board == "T") || (choice_.overTheCounter && board == "O");
    case kExchHK:
        return (choice_.hongKongStocks && kind == kSubHongKongStock) ||
               (choice_.hongKongWarrants && kind == kSubHongKongWarrant);
    case kExchSH: return choice_.shanghai;
    case kExchSZ: return choice_.shenzhen;
    default: return false;
    }
}

bool CSignalFilter::PassesAvgVolFilter(const CStaticKey& symbol, const SignalLimits& limits) const
{
    if (!limits.byAverageVolume) return true;
    const int volume = GetNumber(symbol, field::AverageVolume);
    // A symbol without a positive average fails even when the limit is zero.
    return volume > 0 && volume >= limits.averageVolume;
}

bool CSignalFilter::Passes(const CSignalItem& signal, const Symbol& symbol) const
{
    if (!symbol.passes || !PassesCondition(choice_.conditions, signal, symbol.volumeUnit)) return false;
    // Must stay ahead of the lookup below, since a negative market is no valid index. Conditions
    // have been tested by then, so they hold for such symbols too.
    if (symbol.market < 0) return true;
    const SignalLimits& limits = choice_.limits[symbol.market];
    return (!limits.byPrice || PassesPriceFilter(signal.trade, limits, symbol.decimals)) &&
           PassesRanges(signal.trade, limits);
}
