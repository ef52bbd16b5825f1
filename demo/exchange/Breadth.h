// What the issues of an index do, minute by minute: issues that rise and fall, amounts, orders.
#pragma once

#include "exchange/Model.h"

#include "RvProxy/Ticks.h"

namespace house
{
int Whole(double value); // the nearest number that a field can hold

// The state at the end of a slot. Amounts are in units of 10,000, volumes in lots; all but counts of issues and
// the five levels grow through the day.
struct Breadth {
    int rising = 0; // those at the limit included
    int falling = 0;
    int unchanged = 0;
    int atLimitUp = 0;
    int atLimitDown = 0;
    int newHighs = 0;
    int newLows = 0;
    int innerIssues = 0; // last traded at the bid
    int outerIssues = 0;
    double risingAmount = 0;
    double fallingAmount = 0;
    double unchangedAmount = 0;
    double limitUpAmount = 0;
    double limitDownAmount = 0;
    double innerAmount = 0;
    double outerAmount = 0;
    int volume = 0;
    int trades = 0;
    int bidOrderVolume = 0;
    int bidOrders = 0;
    int askOrderVolume = 0;
    int askOrders = 0;
    int limitBidVolume = 0; // of them those at a limit price
    int limitBids = 0;
    int limitAskVolume = 0;
    int limitAsks = 0;

    struct Levels {
        int bidVolume = 0;
        double bidAmount = 0;
        int askVolume = 0;
        double askAmount = 0;
    };
    Levels levels;
    Levels heavyLevels; // of the most traded issues

    void Add(const Breadth& other);
    Breadth Towards(const Breadth& next, double part) const; // so far on the way there
    double GetAmount() const { return risingAmount + fallingAmount + unchangedAmount; }
};

class MarketDay
{
public:
    enum Class { Stocks, Funds, Calls, Puts, kClasses };

    MarketDay(const Model& model, int index, int day);

    Breadth GetOpening(bool withWarrants) const;
    Breadth GetEnd(bool withWarrants) const;
    Fields ToFields(int place) const;
    Fields DivideAmount(int place, int total) const; // what each class and each side has of the market's turnover
    bool HasTicks(int kind) const;
    Ticks ListTicks(int kind, int from, int place) const; // an entry for each slot
    Ticks ListSteps(int kind, int from, int place) const; // and one every two seconds between them

private:
    void AddSecurity(const Model& model, int security, int day, std::vector<Breadth>& slots);
    void FitAmountsTo(const Tape& index);
    Breadth At(int kind, int slot) const;

    const Hours& hours_;
    std::array<std::vector<Breadth>, kClasses> classes_;
};
} // namespace house
