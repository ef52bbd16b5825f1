// The prices of the house market, reckoned from a seed whenever they are asked for. Two models with the same seed
// and day tell the same; only what was asked for last is kept.
#pragma once

#include "exchange/Baskets.h"
#include "exchange/Dividends.h"
#include "exchange/Listing.h"
#include "exchange/Tape.h"

#include <functional>
#include <map>
#include <memory>

namespace house
{
class PriceWalk;

double WorthOf(const Security& member, const Security& basket); // what an index adds for each step of its price
double AmountUnitOf(const Security& security); // of a lot for each step of its price, in units of 10,000

class Model
{
public:
    Model(std::uint64_t seed, int tradingDay) : Model(seed, tradingDay, tradingDay) {}
    // The stock exchange's day may be the one before. Prices that another day's model has reckoned need not be again.
    Model(std::uint64_t seed, int tradingDay, int stocksDay, const Model* other = nullptr);
    ~Model();

    const Listing& GetListing() const { return listing_; }

    // The market of another day: what was listed then.
    std::shared_ptr<const Model> On(int day) const { return std::make_shared<const Model>(seed_, day, day, this); }

    // From any thread. Days are trading days; null: not listed on that day.
    std::shared_ptr<const Tape> GetTape(int security, int day) const;
    // The market of odd lots, whose volumes are shares; null where there is none.
    std::shared_ptr<const Tape> GetOddLots(int security, int day) const;
    std::vector<std::shared_ptr<const Tape>> GetTapes(int security, int from, int until) const;

    int GetVolume(int security, int day) const;
    int GetUsualVolume(int security, int day) const; // of a walk: the mean of the ten days before
    int GetClose(int security, int day) const;       // of a day on which it was listed
    // Of a company or an index of companies, for each of these days, in units of 10,000.
    std::vector<double> GetTurnovers(int security, int from, int until) const;
    // A future or an option as it was on a day: which contract, how near to its end, and how much of it was traded.
    Security GetContract(int security, int day) const;
    void SetTo(Security& contract, int day) const; // the same contract, on another day
    // Those paid on these days, the oldest first.
    std::vector<Dividend> GetDividends(int security, int from, int until) const;
    // Of an index; the first of them is that of the day `first`, perhaps an earlier one.
    std::shared_ptr<const std::vector<BasketDay>> GetBasketDays(int security, int from, int until, int& first) const;
    // Shows each option on an index as it was on each of these days.
    using OptionVisitor = std::function<void(const Security&, int day)>;
    void ForOptions(int index, int from, int until, const OptionVisitor& show) const;
    std::vector<Extremes> CountExtremes(int index, int from, int until) const; // at the end of each of these days
    // The lowest and the highest close of some days.
    std::pair<int, int> GetRange(int security, int from, int until) const;

    struct Day {
        int date = 0;
        Bar bar;
        int reference = 0; // the close before, without what is paid that day
    };
    std::vector<Day> GetDays(int security, int from, int until) const; // those with trades

private:
    struct Visitor;
    struct Memory;
    // What an index closed at, from which the terms of its options follow.
    struct Spots {
        int first = 0; // day
        std::vector<int> closes;

        int GetBefore(int day) const; // in whole points
        void SetTo(Security& option, int day) const;
    };

    void AddWarrants();
    void AddWarrant(int number, int underlying, bool isCall, bool isCertificate);
    void AddIndexOptions();
    void Adjust(Security& derivative, int day) const;
    void SetBefore(Security& derivative, int day) const;
    Dividend GetDividend(int security, int payday) const;
    Spots GetSpots(int index, int from, int until) const; // for its options on these days
    void ForOptions(int index, const Spots& spots, int from, int until, const OptionVisitor& show) const;

    // Shows the tapes of consecutive days, which is much cheaper than one after another.
    void ForDays(int security, int from, int until, const Visitor& visitor) const;
    void ForWalkedDays(int security, int from, int until, const Visitor& visitor) const;
    void ForSummedDays(int security, int from, int until, const Visitor& visitor) const;
    void ForDerivedDays(int security, int from, int until, const Visitor& visitor) const;
    void ForAveragedDays(int security, int from, int until, const Visitor& visitor) const;
    PriceWalk StartWalk(int security, int day) const;
    std::vector<BasketDay> SumMembers(const Security& basket, int from, int until) const;

    std::uint64_t seed_;
    Listing listing_;
    std::map<int, Spots> spots_; // by index
    std::unique_ptr<Memory> memory_;
};
} // namespace house
