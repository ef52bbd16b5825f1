/*
 * Draws from a security's key what it earns and pays, and on which trading days. Nothing is
 * stored: Pays decides who has paydays at all, GetPayday places them in a year, and the two
 * searches walk over the years from there. Amounts scale with the price passed in, so a price of 1
 * gives them as parts of the price.
 */
#include "exchange/Dividends.h"

#include "clock/Calendar.h"
#include "exchange/Random.h"

#include "RvProxy/RvTypes.h"

#include <limits>

namespace house
{
namespace
{
constexpr int kNever = std::numeric_limits<int>::max();

int CountPaydays(const Security& security) { return security.exchange == kExchHK ? 2 : 1; } // of a year

int YearOf(int day) { return TradingDayDate(day) / 10000; }

bool Pays(const Security& security)
{
    return IsFund(security) || (IsCompany(security) && FactsOfShare(security, 1).dividend > 0);
}

// The last one of a year is number 0.
int GetPayday(const Security& security, int year, int number)
{
    constexpr int kHalfYear = 120;
    // Moves the payday by 0 to 59 trading days from 20 June; both paydays of a year share the same
    // delay.
    const int late = static_cast<int>(Mix(security.key, static_cast<std::uint64_t>(year)) % 60);
    return ToTradingDay(year * 10000 + 620) + late - number * kHalfYear;
}
} // namespace

bool IsFund(const Security& security) { return security.netValue >= 0; }
bool IsCompany(const Security& security)
{
    return security.origin == Origin::Walk && security.shares > 0 && !IsFund(security);
}
bool IsTraded(const Security& security) { return security.dayVolume > 0 && security.board != ' '; }

ShareFacts FactsOfShare(const Security& company, double priceOfLastYear)
{
    const double earnings = priceOfLastYear * Between(Mix(company.key, 1), -0.01, 0.09);
    // A loss pays nothing. At a price of 100, earnings of 5 and a drawn part of 0.6 pay 3.
    return {.earnings = earnings,
            .assets = priceOfLastYear * Between(Mix(company.key, 3), 0.25, 1.1),
            .dividend = std::max(earnings, 0.0) * Between(Mix(company.key, 2), 0.3, 0.8)};
}

Dividend MakeDividend(const Security& payer, int day, double lastYear)
{
    const std::uint64_t chance = Mix(payer.key, static_cast<std::uint64_t>(day));
    if (IsFund(payer)) return {.day = day, .cash = Between(chance, 0.01, 0.045)};
    // As lastYear is a ratio of prices, the dividend comes out as a ratio too. The yearly sum is
    // divided among the paydays, and about one in four brings rights as well.
    return {.day = day,
            .cash = FactsOfShare(payer, lastYear).dividend / CountPaydays(payer),
            .rights = chance % 4 == 0 ? Between(Mix(chance), 0.005, 0.02) : 0};
}

double GetUsualYield(const Security& payer)
{
    // Middle values of the draws in MakeDividend: 0.0275 lies halfway between 0.01 and 0.045, and
    // 0.003 is about a quarter of 0.0125.
    constexpr double kUsualRights = 0.003, kOfFund = 0.0275;
    if (!Pays(payer)) return 0;
    return IsFund(payer) ? kOfFund : FactsOfShare(payer, 1).dividend + kUsualRights * CountPaydays(payer);
}

int GetLatestPayday(const Security& security, int today)
{
    if (!Pays(security)) return 0;
    // Begins a year ahead, because the earlier payday of Hong Kong lies 120 trading days before
    // the summer one and can fall before the turn of the year. It goes backwards, so the first hit
    // is the latest; halted paydays are passed over.
    for (int year = YearOf(today) + 1; year > YearOf(FirstDay()); --year) {
        for (int number = 0; number < CountPaydays(security); ++number) {
            if (const int day = GetPayday(security, year, number); day < today && !security.IsHalted(day)) return day;
        }
    }
    return 0;
}

int GetNextPayday(const Security& security, int today)
{
    if (!Pays(security)) return kNever;
    for (int year = std::max(YearOf(today), YearOf(FirstDay()) + 1);; ++year) {
        for (int number = CountPaydays(security) - 1; number >= 0; --number) {
            const int day = GetPayday(security, year, number);
            // A halted payday ends the search with kNever instead of leading on to the one after
            // it.
            if (day >= today) return security.IsHalted(day) ? kNever : day;
        }
    }
}
} // namespace house
