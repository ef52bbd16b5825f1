// Fields that are reckoned from a warrant or an option and what it is derived from.
#include "RvProxy/Attributes.h"
#include "kyStock/FieldTraits.h"
#include "kyStock/OptionValues.h"
#include "kyStock/StockKey.h"
#include "kyUtil/Frequency.h"

#include <cmath>

namespace
{
constexpr double kDaysOfYear = 365;
constexpr double kShortest = 1e-10; // years left on the last day

double ToReal(int price, int decimals) { return price == kNoInt ? 0 : price / std::pow(10.0, decimals); }

// The last price, before the first trade the reference price.
double GetPrice(const CStockKey& key)
{
    const int price = key.GetField(field::Price);
    return ToReal(price == kNoInt || price == 0 ? key.GetField(field::ReferencePrice) : price, key.GetDecimalPt());
}

// Of a year, in percent, from the closes of the last three months. A dividend is no move of the price, so nothing is
// reckoned before it is known whether there are adjusted closes.
double ReckonVolatility(const CStockKey& key)
{
    constexpr int kDays = 60;
    const bool isKnown =
        key.IsAdjustDataAvailable() || !CMarket::Get().GetArchive().AreBarsComing(key.GetID(), BarKind::AdjustedDays);
    const std::vector<KYHistData> days = key.GetNewHistData(kAdjustedDay, {}, kDays + 1); // asks for the plain ones too
    if (!isKnown) return kNoReal;
    std::vector<double> changes;
    for (std::size_t i = 1; i < days.size(); ++i) {
        if (days[i].close > 0 && days[i - 1].close > 0)
            changes.push_back(std::log(1.0 * days[i].close / days[i - 1].close));
    }
    const std::optional<double> volatility = GetHistoricalVolatility(changes);
    return volatility ? 100 * *volatility : kNoReal;
}

double GetVolatility(const CStockKey& key)
{
    CString text;
    const double told = key.GetDoubleFieldString(field::HistoricalVolatility, text);
    return told == kNoReal ? ReckonVolatility(key) : told;
}

bool IsCall(const CStockKey& key)
{
    const int kind = key.GetField(field::WarrantKind);
    if (kind != kNoInt) return kind == 'C' || kind == 'U';
    CString text;
    const int number = key.GetSymbolType() == kTypeStock ? attribute::Warrant : attribute::Series;
    return !key.GetExtAttrField(number, "V4", text) || text == "C";
}

// Its close of the day has been told.
bool HasClosed(const CStockKey& key)
{
    int end = -1;
    for (int session = 0; session < 4 && key.GetTradeTime(session) >= 0; ++session)
        end = key.GetTradeTime(session) % 10'000;
    const int last = key.GetField(field::Time); // seconds
    return end >= 0 && last != kNoInt && last >= (end / 100 * 60 + end % 100) * 60;
}
} // namespace

bool CWarrantCalcEngine::IsWarrantSymbol(int type, int subType) { return type == kTypeStock && subType == kSubWarrant; }

// What time is worth is reckoned from the days that are still whole.
int CWarrantCalcEngine::GetRemDay(const CStockKey& key)
{
    const int days = key.GetField(field::DaysLeft);
    return days == kNoInt ? kNoInt : std::max(days - 1, 0);
}

double COptCalcEngine::CalcYearPeriod(int days) { return days == 0 ? kShortest : days / kDaysOfYear; }

double GetOptionVolatility(const CStockKey& underlying, double historical)
{
    CString text;
    const double told = underlying.GetDoubleFieldString(field::OptionVolatility, text);
    if (underlying.GetSymbolType() == kTypeOptionSpot && told > 0) return told;
    const double percent = historical == kNoReal ? GetVolatility(underlying) : historical;
    return percent == kNoReal ? kNoReal : percent / 100;
}

// The parameters take the place of what the market says: volatility in percent alone; or volatility as a fraction,
// price of the underlying, and years. How far it is in the money, and what buyers pay for time and volatility, is told
// by the market alone.
double CStockKey::ReckonOptionField(int field, const CStockKey* underlying, const std::vector<double>& parameters) const
{
    const bool isOfMarket = HasTrait(field, trait::OfPrice | trait::OfStrike);
    const auto given = [&](std::size_t place) {
        return isOfMarket || place >= parameters.size() ? kNoReal : parameters[place];
    };
    // The underlying of a fund only tells its value.
    const bool isDerived = GetSymbolType() != kTypeStock || GetSubType() == kSubWarrant;
    if (field == field::HistoricalVolatility) return GetVolatility(underlying && isDerived ? *underlying : *this);
    if (!underlying) return kNoReal;
    switch (field) {
    case field::UnderlyingPrice: return underlying->GetField(field::Price);
    case field::UnderlyingChange: return underlying->GetField(field::Change);
    case field::UnderlyingChangeRatio: return ToReal(underlying->GetField(field::ChangeRatio), 2);
    }

    const int days = CWarrantCalcEngine::GetRemDay(*this);
    CString text;
    const double ratio = GetDoubleFieldString(field::ExerciseRatio, text);
    OptionTerms terms{.isCall = IsCall(*this),
                      .spot = given(1) == kNoReal ? GetPrice(*underlying) : given(1),
                      .strike = ToReal(GetField(field::StrikePrice), underlying->GetDecimalPt()),
                      .years = given(2) == kNoReal ? GetYearsLeft(days) : given(2),
                      .ratio = ratio == kNoReal ? 1 : ratio};
    if ((days == kNoInt && given(2) == kNoReal) || !terms.IsComplete()) return kNoReal;

    const double price = GetPrice(*this);
    // On the last day nothing is left to come once the underlying has closed.
    const bool isOver = days == 0 && given(2) == kNoReal && HasClosed(*underlying);
    const auto orNone = [](std::optional<double> value) { return value ? *value : kNoReal; };
    switch (field) {
    case field::IntrinsicValue: return terms.GetIntrinsicValue();
    case field::TimeValue: return price > 0 ? price - terms.GetIntrinsicValue() : kNoReal;
    case field::InTheMoney:
        return 100 * (terms.isCall ? terms.spot - terms.strike : terms.strike - terms.spot) / terms.strike;
    case field::ImpliedVolatility: {
        if (isOver) return kNoReal;
        const auto implied = FindImpliedVolatility(terms, price);
        return orNone(implied ? std::optional(*implied * 100) : std::nullopt);
    }
    }

    if (isOver) {
        const double worth = terms.GetIntrinsicValue();
        return field == field::TheoryPrice               ? worth
               : field == field::ProfitRate && price > 0 ? 100 * (worth / price - 1)
                                                         : kNoReal;
    }
    const bool isTrial = parameters.size() > 1 && given(0) != kNoReal;
    const double volatility =
        isTrial ? given(0) : GetOptionVolatility(*underlying, parameters.size() == 1 ? given(0) : kNoReal);
    if (volatility <= 0) return kNoReal;
    switch (field) {
    case field::Delta: return GetGreeks(terms, volatility).delta;
    case field::Gamma: return GetGreeks(terms, volatility).gamma;
    case field::Theta: return GetGreeks(terms, volatility).theta;
    case field::Vega: return GetGreeks(terms, volatility).vega;
    case field::Rho: return GetGreeks(terms, volatility).rho;
    case field::TheoryPrice: return GetTheoryPrice(terms, volatility);
    case field::ProfitRate: return price > 0 ? 100 * (GetTheoryPrice(terms, volatility) / price - 1) : kNoReal;
    default: return kNoReal;
    }
}

double CStockKey::GetWarrantFieldString(int field, const CStockKey* underlying, const std::vector<double>& parameters,
                                        CString& text) const
{
    const double value = ReckonOptionField(field, underlying, parameters);
    const bool isPrice = field == field::UnderlyingPrice || field == field::UnderlyingChange;
    if (value == kNoReal || (isPrice && value == kNoInt)) text = kNoText;
    else if (isPrice) text = underlying->GetPriceString(static_cast<int>(value));
    else text = Format(HasTrait(field, trait::Greek) ? "%.4f" : "%.2f", value);
    return text == kNoText ? kNoReal : value;
}
