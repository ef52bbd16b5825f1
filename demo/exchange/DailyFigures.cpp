/*
 * Makes the daily figures of a symbol, its dividends, adjusted prices and open interest.
 * ListFigures chooses the way by the type: sums and held shares build on its own results for other
 * types, trade figures are read from the tapes, and most others are computed day by day. For
 * these, ListDays turns bars into Day records, whose key and number feed the noise. The Make
 * functions for them return nothing for a type they do not handle, so that the next can be tried.
 * A figure used within another needs the key that ListFigures would give it.
 */
#include "exchange/DailyFigures.h"

#include "clock/Calendar.h"
#include "exchange/Companies.h"
#include "exchange/IndexFigures.h"
#include "exchange/Quotes.h"
#include "exchange/Random.h"
#include "exchange/Statistics.h"
#include "exchange/Valuation.h"

#include "RvProxy/DataSets.h"
#include "RvProxy/IndicatorData.h"
#include "core/Time.h"
#include "kyStock/OptionValues.h"

#include <cmath>
#include <numbers>
#include <ranges>

namespace house
{
namespace
{
using enum TADataType;
using Values = std::array<double, 4>;

constexpr const char* kEarningsPerShare = "EPS";

// Between -1 and 1, and about as far from itself after so many days as it can be.
double Wander(std::uint64_t key, int day, int days)
{
    // Each step of `days` days has one random value, and a half cosine leads from one to the next.
    // With 90 days, day 45 is the mean of steps 0 and 1, and day 90 is step 1 itself, so the
    // pieces meet without a jump.
    const auto at = [key](int step) { return Between(Mix(key, static_cast<std::uint64_t>(step)), -1, 1); };
    const double part = (1 - std::cos(std::numbers::pi * (day % days) / days)) / 2;
    return at(day / days) * (1 - part) + at(day / days + 1) * part;
}

// One day of one symbol, as the figures see it.
struct Day {
    int number = 0;
    double close = 0;
    double lastYear = 0; // its last close
    double change = 0;   // since the day before, in percent
    double volume = 0;
    std::uint64_t key = 0; // of symbol, figure and parameter

    // The same key, day and `which` give the same value again. Another `which` gives the day a
    // separate draw, as BuyersSellers needs.
    double Noise(std::uint64_t which = 0) const { return Bell(Mix(key + which, static_cast<std::uint64_t>(number))); }
    // Slowly up and down around a level.
    double Around(double level, double swing) const
    {
        // The weights add up to 1 and Wander stays between -1 and 1, so the result keeps within
        // `swing` of the level: 14 with a swing of 0.1 gives 12.6 to 15.4.
        return level * (1 + swing * (0.7 * Wander(key, number, 90) + 0.3 * Wander(key + 1, number, 11)));
    }
    // Buying less selling, more often than not with the price.
    double Net(double size) const { return std::round(size * (0.6 * Noise() + 0.4 * std::clamp(change, -3.0, 3.0))); }
    // The same day, as another figure sees it.
    Day Of(const Security& security, TADataType figure) const
    {
        // The new key leaves out the parameter. It equals the one ListFigures makes for that
        // figure with an empty parameter, so both come to the same value.
        Day day = *this;
        day.key = Mix(security.key, static_cast<std::uint64_t>(figure));
        return day;
    }
};

// What its own trades and orders came to.
constexpr TADataType kOfTrades[] = {
    InOut, AvgInOut, OpenBidAsk, BidAsk, AvgBidAsk, AvgTrade, TradeCount, StockValue, RealSellRatio};

Values MakeTradeFigure(TADataType type, const Security& security, const std::shared_ptr<const Tape>& tape,
                       const DaySoFar& day)
{
    // Gives 0 where nothing was counted. RealSellRatio passes the whole volume as the count: 30
    // inner and 70 outer make 30 percent.
    const auto each = [](double volume, int count) { return count > 0 ? volume / count : 0; };
    const auto [bids, asks] = CountOrders(*tape, day);
    switch (type) {
    case InOut: return {1.0 * day.innerVolume, 1.0 * day.outerVolume};
    case AvgInOut: return {each(day.innerVolume, day.innerTrades), each(day.outerVolume, day.outerTrades)};
    case OpenBidAsk: return ReadOpeningOrders({.security = &security, .tape = tape});
    case BidAsk: return {1.0 * bids.volume, 1.0 * asks.volume};
    case AvgBidAsk: return {each(bids.volume, bids.orders), each(asks.volume, asks.orders)};
    case AvgTrade: return {each(day.bar.volume, day.bar.trades)};
    case TradeCount: return {1.0 * day.bar.trades};
    case RealSellRatio: return {100 * each(day.innerVolume, day.innerVolume + day.outerVolume)};
    default: return {TurnoverOf(security, *tape, day)};
    }
}

std::vector<TAData> ListTradeFigures(const Model& model, int security, int today, TADataType type, int from)
{
    std::vector<TAData> figures;
    for (const auto& tape : model.GetTapes(security, from, today - 1)) {
        // Read up to the end of the last slot, this is the whole day. Days without trades get no
        // entry, so the dates may have gaps.
        const DaySoFar day = tape->Until(tape->hours->slots.back().End());
        if (day.bar.trades > 0)
            figures.push_back({tape->tradingDate, MakeTradeFigure(type, model.GetListing()[security], tape, day)});
    }
    return figures;
}

// A warrant has none, but what is traded of it.
double CountShares(const Security& security)
{
    return security.shares > 0 ? security.shares : 100.0 * security.dayVolume;
}

// Only companies earn. Nobody holds an index, which knows no more than who has traded its members, or a currency.
bool HasHoldingFigure(const Security& security, TADataType type)
{
    constexpr TADataType kOfCompanies[] = {
        EarningsRatio, BookRatio, Yield, Revenue, RevenueGrowth, Financial, DirectorShare};
    constexpr TADataType kOfIndices[] = {
        Offsets, ForeignNet, TrustNet, DealerNet, HedgeNet, LargeBrokerNet, MarginCover, DayTradeShare};
    // A basket gets only the types of kOfIndices, a company is refused none, and other traded
    // symbols are refused those of kOfCompanies. A new type that needs earnings or sales belongs
    // in that list.
    if (security.origin == Origin::Basket) return std::ranges::count(kOfIndices, type) > 0;
    return IsCompany(security) || (IsTraded(security) && std::ranges::count(kOfCompanies, type) == 0);
}

std::optional<Values> MakeHoldingFigure(TADataType type, const Security& security, const Day& day,
                                        const CString& parameter)
{
    if (!HasHoldingFigure(security, type)) return {};
    const double shares = CountShares(security);
    const ShareFacts share = FactsOfShare(security, day.lastYear);
    const int leastHeld = ToInt(parameter);
    // Months are counted through, so figures made from this hold still within a month and go on
    // over the new year: 20261214 gives 2026 * 12 + 12 = 24324, and January 2027 gives 24325.
    const Day month{.number = TradingDayDate(day.number) / 10000 * 12 + TradingDayDate(day.number) / 100 % 100,
                    .key = day.key};
    // Of all shares, a quarter may be bought on credit, and as many sold.
    const auto getUse = [&](TADataType loans) {
        // The quarter turns 100 into 400: 20,000 of 1,000,000 shares are 8 percent of the 250,000
        // that may be bought. Day.Of makes the use fit the amount listed for the loans themselves.
        // The inner call has a value here, because HasHoldingFigure treats the loans and the
        // figures built on them alike.
        return 400 * MakeHoldingFigure(loans, security, day.Of(security, loans), {})->front() / shares;
    };
    switch (type) {
    case MarginBuys: return Values{std::round(day.Around(shares * 0.02, 0.5))};
    case ShortSales: return Values{std::round(day.Around(shares * 0.002, 0.8))};
    case LentSales: return Values{std::round(day.Around(shares * 0.01, 0.6))};
    case Deposits: return Values{std::round(day.Around(shares * 0.9, 0.02))};
    case Offsets: return Values{std::round(day.volume * 0.01 * std::abs(day.Noise()))};
    // Zero on each day whose noise does not exceed 1.5.
    case Transfers: return Values{std::round(shares * 0.001 * std::max(day.Noise() - 1.5, 0.0))};
    case ForeignNet: return Values{day.Net(day.volume * 0.12)};
    case TrustNet: return Values{day.Net(day.volume * 0.03)};
    case DealerNet: return Values{day.Net(day.volume * 0.02)};
    case HedgeNet: return Values{day.Net(day.volume * (parameter == "1" ? 0.015 : 0.005))};
    case LargeBrokerNet: return Values{day.Net(day.volume * 0.2)};
    case BuyersSellers:
        return Values{std::round(400 - 40 * day.change + 30 * day.Noise()),
                      std::round(400 + 40 * day.change + 30 * day.Noise(1))};
    case DirectorShare: return Values{month.Around(14, 0.1)};
    case HolderShare:
        // A parameter that reads as a positive number lowers the level as it grows: 400 gives 80 -
        // 400 / 60.0, about 73.3. Otherwise the number in what Mid returns raises it: 400 there
        // gives about 23.3.
        return Values{day.Around(leastHeld > 0 ? 80 - leastHeld / 60.0 : 10 + ToInt(Mid(parameter, 2)) / 30.0, 0.06)};
    case Holders: return Values{std::round(day.Around(shares / 20, 0.3))};
    // The shares cancel out, which leaves the short sales for every 100 margin buys. The floor
    // keeps the divisor above zero when nothing is bought on credit.
    case ShortRatio: return Values{100 * getUse(ShortSales) / std::max(getUse(MarginBuys), 1e-6)};
    case MarginUse: return Values{getUse(MarginBuys)};
    case ShortUse: return Values{getUse(ShortSales)};
    case MarginCover: return Values{day.Around(165, 0.15)};
    case DayTradeShare: return Values{day.Around(28, 0.4) + 3 * day.Noise()};
    case TurnoverRate: return Values{100 * day.volume / shares};
    case MarketValue: return Values{day.close * shares * security.lotSize};
    case EarningsRatio: return Values{share.earnings > 0 ? day.close / share.earnings : kNoReal};
    case BookRatio: return Values{day.close / share.assets};
    case Yield: return Values{100 * share.dividend / day.close};
    case Revenue: return Values{std::round(GetSales(security, TradingDayDate(day.number)))};
    case RevenueGrowth:
        return Values{security.shares > 0 ? GetSalesGrowth(security, TradingDayDate(day.number)) : kNoReal};
    case Financial:
        if (parameter == kEarningsPerShare) return Values{share.earnings};
        // Dividing by 3 keeps the value for three months: 24324 to 24326 all give 8108.
        return Values{Day{.number = month.number / 3, .key = day.key}.Around(12, 0.6)};
    default: return {};
    }
}

// All symbols show the same. The change is that of Taiwan's index.
std::optional<Values> MakeMarketFigure(TADataType type, const Day& day, const ContractSums& contracts)
{
    // ListFigures also calls this with an empty day and empty sums, just to learn whether the type
    // is known. So each case has to return a value whatever the data are.
    switch (type) {
    case MarketMargin: return Values{std::round(day.Around(2.4e11, 0.25))};
    case Common: return Values{day.Around(4, 0.6)};
    case Material: return Values{day.Around(80, 0.4)};
    case PutCallVolume: return Values{100 * contracts.putsTraded / contracts.callsTraded};
    case PutCallInterest: return Values{100 * contracts.putsOpen / contracts.callsOpen};
    case CallInterest: return Values{contracts.callsOpen};
    case PutInterest: return Values{contracts.putsOpen};
    case VolatilityIndex:
    // A falling index raises it: a loss of 2 percent adds 2 points.
    case Option: return Values{day.Around(100 * kIndexVolatility, 0.2) - day.change};
    default: return {};
    }
}

std::optional<Values> MakeContractFigure(TADataType type, const Model& model, int security, const Day& day)
{
    const double interest = 0.8 * model.GetContract(security, day.number).dayVolume;
    switch (type) {
    case OpenInterest: return Values{1.0 * GetOpenInterest(model, security, day.number).contracts};
    case InterestChange: return Values{1.0 * GetOpenInterest(model, security, day.number).change};
    case RetailRatio: return Values{day.Around(25, 1) - 25};
    case ForeignContracts: return Values{day.Net(0.03 * interest)};
    case TrustContracts:
    case DealerContracts: return Values{day.Net(0.008 * interest)};
    default:
        // Relies on the order of TADataType: types from ForeignInterest to Top10Institutions
        // without a case above are handled here. With a swing of 1, Around runs from 0 to twice
        // the level, so the result lies between minus and plus 0.3 * interest.
        if (type < ForeignInterest || type > Top10Institutions) return {};
        return Values{std::round(day.Around(0.3 * interest, 1) - 0.3 * interest)};
    }
}

std::optional<Values> MakeOptionFigure(TADataType type, const OptionTerms& terms, double price, double volatility)
{
    // ListFigures leaves out a day without a value. The check also keeps zero prices out of the
    // division for Leverage.
    if (!terms.IsComplete() || price <= 0) return {};
    const OptionGreeks greeks = GetGreeks(terms, volatility);
    const double implied = FindImpliedVolatility(terms, price).value_or(volatility);
    // Dividing by the ratio gives the delta for one whole unit of the underlying: a delta of 0.05
    // with a ratio of 0.1 makes a chance of 50 percent.
    const auto getChance = [&](double with) { return 100 * std::abs(GetGreeks(terms, with).delta) / terms.ratio; };
    // The way the spot still has to go to the strike, negative once past it. A call at 4 with
    // ratio 1, strike 100 and spot 95 has a premium of 100 * (5 + 4) / 95, about 9.5 percent.
    const double moneyness = (terms.isCall ? terms.strike - terms.spot : terms.spot - terms.strike);
    switch (type) {
    case InnerValue: return Values{terms.GetIntrinsicValue()};
    case TimeValue: return Values{price - terms.GetIntrinsicValue()};
    case Premium: return Values{100 * (moneyness + price / terms.ratio) / terms.spot};
    case Leverage: return Values{std::abs(greeks.delta) * terms.spot / price};
    case Delta: return Values{greeks.delta};
    case Gamma: return Values{greeks.gamma};
    case Theta: return Values{greeks.theta};
    case Vega: return Values{greeks.vega};
    case Rho: return Values{greeks.rho};
    case TheoryPrice: return Values{GetTheoryPrice(terms, volatility)};
    case ExerciseChance: return Values{getChance(volatility)};
    case ImpliedVolatility: return Values{100 * implied};
    case ImpliedChance: return Values{getChance(implied)};
    default: return {};
    }
}

std::vector<Day> ListDays(const Model& model, int security, int today, std::uint64_t key, int from)
{
    // Bars hold prices as whole numbers of the last decimal: with two decimals, 1234 is 12.34.
    const double unit = std::pow(10, -Ladder::Of(model.GetListing()[security].ladder).Decimals());
    // A symbol listed since the end of last year has no close from then, so its first day serves
    // instead.
    const int first = std::max(FirstDay(), model.GetListing()[security].listedFrom);
    int yearEnd = -1;
    double lastYear = 0;
    std::vector<Day> days;
    for (const auto& [date, bar, reference] : model.GetDays(security, from, today - 1)) {
        const double close = bar.close * unit;
        const double change = 100 * (1.0 * bar.close / std::max(reference, 1) - 1);
        const int day = ToTradingDay(date);
        // Days of the same year share this close, so it is fetched only when the year end changes.
        if (const int end = std::max(EndOfLastYear(day), first); end != yearEnd) {
            yearEnd = end;
            lastYear = model.GetClose(security, end) * unit;
        }
        days.push_back({day, close, lastYear, change, 1.0 * bar.volume, key});
    }
    return days;
}

// From the three months before that day.
double GetVolatility(const std::vector<Day>& days, std::vector<Day>::const_iterator until)
{
    constexpr int kDays = 60;
    std::vector<double> moves;
    // Goes back 60 days, or to the first day if there are fewer, and leaves out the day itself.
    for (auto day = until - std::min<std::ptrdiff_t>(until - days.begin(), kDays); day != until; ++day)
        moves.push_back(std::log1p(day->change / 100));
    // The floor also covers the case that the moves give no value, so the option formulas get a
    // volatility above zero.
    return std::max(GetHistoricalVolatility(moves).value_or(0), 0.01);
}

// What three kinds of institutions do together.
struct FigureSum {
    TADataType type;
    std::array<TADataType, 3> parts;
};
// The parts of a sum must list the same days, as ListFigures adds them up place by place.
constexpr FigureSum kSums[] = {{InstitutionNet, {ForeignNet, TrustNet, DealerNet}},
                               {InstitutionInterest, {ForeignInterest, TrustInterest, DealerInterest}}};

// What a kind of institutions holds of all shares, in percent: as much as once, and what it bought since.
struct HeldShare {
    TADataType type;
    TADataType bought;
    double first;
};
// The last number is the share to start from, before a factor between 0.5 and 1.5 for each symbol:
// 38 becomes 19 to 57 percent.
constexpr HeldShare kHeldShares[] = {
    {ForeignShare, ForeignNet, 38}, {TrustShare, TrustNet, 3}, {DealerShare, DealerNet, 0.8}};

struct FigureName {
    int set;
    const char* key;
    const char* name;
};
constexpr FigureName kFigureNames[] = {
    {infoset::FinancialIndicators, kEarningsPerShare, "每股盈余"},
    {infoset::FinancialIndicators, "ROE", "股东权益报酬率"},
    {infoset::FinancialIndicators, "ROA", "资产报酬率"},
    {infoset::FinancialIndicators, "OPM", "营业利益率"},
    {infoset::CommonIndicators, "GDP", "经济成长率"},
    {infoset::CommonIndicators, "M1B", "M1B年增率"},
    {infoset::CommonIndicators, "UNE", "失业率"},
    {infoset::OptionIndicators, "CIV", "买权平均隐含波动率"},
    {infoset::OptionIndicators, "PIV", "卖权平均隐含波动率"},
    {infoset::MaterialIndicators, "OIL", "原油"},
    {infoset::MaterialIndicators, "COT", "棉花"},
    {infoset::MaterialIndicators, "ORE", "铁矿砂"},
};
} // namespace

double GetCash(const Model& model, int security, const Dividend& dividend)
{
    const int decimals = Ladder::Of(model.GetListing()[security].ladder).Decimals();
    // The cash is a share of the price, so the last close before its day turns it into money: 0.03
    // of 50.00 is 1.50.
    return dividend.cash * model.GetClose(security, dividend.day - 1) * std::pow(10, -decimals);
}

int CountOpen(const Security& contract, int day)
{
    // Around and Noise read no more of a Day than its number and key, so the rest can stay empty.
    const Day own{.number = day, .key = contract.key};
    return static_cast<int>(own.Around(0.95 * contract.dayVolume, 0.15) * (1 + 0.005 * own.Noise()));
}

Interest GetOpenInterest(const Model& model, int security, int day)
{
    if (model.GetListing()[security].product.empty()) return {};
    Security contract = model.GetContract(security, day);
    // Has to come before SetTo, which turns this copy into the contract of the day before.
    const int contracts = CountOpen(contract, day);
    model.SetTo(contract, day - 1);
    return {contracts, contracts - CountOpen(contract, day - 1)};
}

DataTable ListDividends(const Model& model, int security, int today)
{
    constexpr double kParValue = 10;
    DataTable table;
    for (const Dividend& dividend : model.GetDividends(security, FirstDay(), today - 1)) {
        const int date = TradingDayDate(dividend.day);
        // For example, rights of 0.05 with a yield of 0.08 give 10 * 0.05 / 0.92, about 0.54.
        const double rights = kParValue * dividend.rights / (1 - dividend.GetYield()); // new shares for each old one
        CString words = Format("现金股利 %.2f 元", GetCash(model, security, dividend));
        if (rights > 0) words += Format("，股票股利 %.2f 元", rights);
        table.rows.push_back({{Format("%d", date), words, rights > 0 ? "3" : "1"}, date});
    }
    return table;
}

std::vector<KYHistData> AdjustDays(const Model& model, int security, std::vector<KYHistData> days)
{
    // Today's price lacks what is paid today.
    std::vector<Dividend> dividends = model.GetDividends(security, FirstDay(), GetToday(model.GetListing()[security]));
    if (days.empty() || dividends.empty()) return {};
    double factor = 1;
    // Goes from the newest day back, so that the factor gathers each dividend paid after the day,
    // the latest first. Both lists must therefore run from old to new. The day of a dividend keeps
    // its price, which already lacks the payment. A price of 10000 before yields of 0.04 and 0.05
    // becomes 10000 * 0.96 * 0.95 = 9120.
    for (auto day = days.rbegin(); day != days.rend(); ++day) {
        for (; !dividends.empty() && day->date < TradingDayDate(dividends.back().day); dividends.pop_back())
            factor *= 1 - dividends.back().GetYield();
        for (int* const price : {&day->open, &day->high, &day->low, &day->close})
            *price = std::max(static_cast<int>(std::lround(*price * factor)), 1);
    }
    return days;
}

std::vector<TAData> ListFigures(const Model& model, int security, int today, int number, const CString& parameter,
                                int from)
{
    const auto type = static_cast<TADataType>(number);
    if (const auto sum = std::ranges::find(kSums, type, &FigureSum::type); sum != std::end(kSums)) {
        const auto list = [&](TADataType part) {
            return ListFigures(model, security, today, static_cast<int>(part), parameter, from);
        };
        std::vector<TAData> figures = list(sum->parts[0]);
        for (const TADataType part : {sum->parts[1], sum->parts[2]}) {
            const std::vector<TAData> more = list(part);
            for (std::size_t day = 0; day < figures.size(); ++day)
                figures[day].values[0] += more[day].values[0];
        }
        return figures;
    }
    const Listing& listing = model.GetListing();
    if (const auto held = std::ranges::find(kHeldShares, type, &HeldShare::type); held != std::end(kHeldShares)) {
        const double shares = CountShares(listing[security]);
        if (shares == 0) return {};
        double share = held->first * Between(Mix(listing[security].key, static_cast<std::uint64_t>(number)), 0.5, 1.5);
        // Asked for without `from`, and so from FirstDay on: the share is a running sum and would
        // otherwise depend on where the request begins. Earlier days are dropped only after the
        // loop. A net of 5,000 with 1,000,000 shares adds 0.5 points.
        std::vector<TAData> figures = ListFigures(model, security, today, static_cast<int>(held->bought), {});
        for (TAData& figure : figures) {
            share = std::clamp(share + 100 * figure.values[0] / shares, 0.0, 100.0);
            figure.values[0] = share;
        }
        std::erase_if(figures, [from](const TAData& figure) { return ToTradingDay(figure.date) < from; });
        return figures;
    }
    if (type == InstitutionAmount) { // the volume of Taiwan's index is money
        std::vector<TAData> figures =
            ListFigures(model, listing.Find("TSE.TW"), today, static_cast<int>(InstitutionNet), parameter, from);
        for (TAData& figure : figures)
            figure.values[0] *= 10'000;
        return figures;
    }
    const Security& asked = listing[security];
    const bool isOfTrades = std::ranges::count(kOfTrades, type) > 0;
    // A basket tries the index figures for every type that gets here. Other symbols try those of
    // their market's index, but not for trade figures. An empty answer only means that the code
    // below takes over.
    if (asked.origin == Origin::Basket || !isOfTrades) {
        const char* const market = asked.exchange == kExchHK ? "HSI.HK" : "TSE.TW";
        const int index = asked.origin == Origin::Basket ? security : listing.Find(market);
        std::vector<TAData> figures = ListIndexFigures(model, index, today, type, parameter, from);
        if (!figures.empty()) return figures;
    }
    if (isOfTrades) return ListTradeFigures(model, security, today, type, from);

    const bool isOfMarket = MakeMarketFigure(type, {}, {}).has_value();
    const bool isOfContracts =
        type == PutCallVolume || type == PutCallInterest || type == CallInterest || type == PutInterest;
    if (isOfContracts) today = listing.Day(); // which begins before that of the stocks
    const int first = std::max(from, FirstDay());
    // Must hold one entry for each day from `first` on, as the loop below looks up day.number -
    // first.
    const std::vector<ContractSums> contracts =
        isOfContracts ? SumContracts(model, first, today - 1) : std::vector<ContractSums>();
    const Security& own = isOfMarket ? listing[listing.Find("TSE.TW")] : asked;
    // Each letter of the parameter changes the key, which gives each parameter a series of its
    // own. An empty one leaves the key as Day::Of and CountForeignDays make it.
    std::uint64_t key = Mix(own.key, static_cast<std::uint64_t>(number));
    for (const char letter : parameter)
        key = Mix(key, static_cast<std::uint64_t>(letter));

    // GetVolatility needs 60 days before the first one asked for, so the lists start early and the
    // loop skips what lies before `from`.
    constexpr int kLookBack = 120; // more than any figure does
    const int place = listing.Find(own.id);
    const std::vector<Day> days = ListDays(model, place, today, key, from - kLookBack);
    const bool isDerived = own.underlying >= 0;
    const std::vector<Day> spots = isDerived ? ListDays(model, own.underlying, today, key, from - kLookBack) : days;
    // The strike is counted in the decimals of the underlying, not in those of the option.
    const double strikeUnit = std::pow(10, -Ladder::Of((isDerived ? listing[own.underlying] : own).ladder).Decimals());

    std::vector<TAData> figures;
    for (const Day& day : days) {
        if (day.number < from) continue;
        // The two lists may differ in their days, so this takes the underlying's first day not
        // before this one. If there is none, later days have none either, and the loop can end.
        const auto spot = std::ranges::lower_bound(spots, day.number, {}, &Day::number);
        if (spot == spots.end()) break;
        std::optional<Values> values;
        if (isOfMarket)
            values = MakeMarketFigure(type, day, isOfContracts ? contracts[day.number - first] : ContractSums());
        if (type == Volatility) values = Values{100 * GetVolatility(spots, spot)};
        if (type == Basis && own.type == kTypeFuture) values = Values{spot->close - day.close};
        // Tried only if nothing above gave a value. Options come last, so that they can have
        // contract or holding figures as well as those of the option formulas.
        if (!values)
            values = own.product.empty() ? MakeHoldingFigure(type, own, day, parameter)
                                         : MakeContractFigure(type, model, place, day);
        if (!values && own.origin == Origin::Option) {
            const OptionTerms terms{own.isCall,
                                    spot->close,
                                    own.strike * strikeUnit,
                                    GetYearsLeft(CountDays(TradingDayDate(day.number), TradingDayDate(own.expiry))),
                                    own.ratio};
            // An option without a product takes the volatility of its underlying before that day,
            // others the fixed kIndexVolatility.
            values = MakeOptionFigure(
                type, terms, day.close, own.product.empty() ? GetVolatility(spots, spot) : kIndexVolatility);
        }
        if (values) figures.push_back({TradingDayDate(day.number), *values});
    }
    return figures;
}

int CountForeignDays(const Model& model, int security, int today)
{
    constexpr int kMonth = 20;
    const Security& own = model.GetListing()[security];
    const std::uint64_t key = Mix(own.key, static_cast<std::uint64_t>(ForeignNet));
    int count = 0;
    // The first day only tells the change to the next.
    for (const Day& day : ListDays(model, security, today, key, today - kMonth - 1) | std::views::drop(1)) {
        const double net = MakeHoldingFigure(ForeignNet, own, day, {})->front();
        const int side = net > 0 ? 1 : net < 0 ? -1 : 0;
        // A day on the same side lengthens the run, a change of side starts a new one, and a net
        // of 0 resets it. Two days of buying and three of selling count 1, 2, -1, -2, -3.
        count = side * count > 0 ? count + side : side;
    }
    return count;
}

DataTable ListFigureNames(int set)
{
    DataTable table;
    for (const FigureName& figure : kFigureNames) {
        if (figure.set == set) table.rows.push_back({{figure.key, "", figure.key, figure.name}, 0});
    }
    return table;
}
} // namespace house
