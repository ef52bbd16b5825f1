// What is listed on a trading day, with all that its prices are reckoned from.
#pragma once

#include "exchange/Hours.h"
#include "exchange/Ladder.h"

#include "core/Text.h"

#include <cstdint>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace house
{
// Where a security's prices come from.
enum class Origin {
    Walk,    // a price of its own
    Basket,  // an index: the worth of its members
    Future,  // and fund: moves with its underlying
    Option,  // and warrant
    Average, // a rate: that of the day's deals so far
};

struct Security {
    CString id; // "2330.TW"
    CString name;
    int exchange = 0;
    int type = 0;
    int subType = 0;
    Origin origin = Origin::Walk;
    HoursKind hours = HoursKind::Taiwan;
    LadderKind ladder = LadderKind::TaiwanStock;
    std::uint64_t key = 0;
    int dayVolume = 0; // usual, in lots

    int firstPrice = 0; // on the first day of all histories

    // Walk.
    int sector = 0; // the first two digits of Taiwan's codes
    double volatility = 0.015;
    double beta = 1;
    int shares = 0; // in lots
    int lotSize = 1000;
    char board = 'T';
    bool isDelayed = false;
    int haltedFrom = 0; // a trading day; 0: trades

    // Basket. Members trade in its hours.
    std::vector<int> members;
    double divisor = 1;
    bool isWholeMarket = false; // it counts the funds and warrants of its board, too

    // Average.
    int deals = -1; // the symbol that tells their rates

    // Fund. It follows an index, or has a price of its own.
    int netValue = -1; // the symbol that tells what a share is worth

    // Future, option and warrant.
    int underlying = -1;
    CString product;         // "FITX", "TXO"
    CString orderedAs;       // a future's code for the brokerage: the same contract with its nights, if it has any
    int contract = 0;        // its place among the product's months, or weeks: 1 is the nearest
    bool isRolling = false;  // it stands for whatever contract has that place
    int nearestVolume = 0;   // usual, in the product's nearest contract
    std::uint64_t chain = 0; // the key of all months of a future, with nights and without
    int daytime = -1;        // of a future with nights: the same contract without them
    int strike = 0;          // in the underlying's decimals
    bool isCall = false;
    double ratio = 1;           // underlyings for each warrant
    int firstStrike = 0;        // both before its underlying paid any dividend
    double firstRatio = 1;      //
    int termsFrom = 0;          // they stand on these days
    int termsUntil = 0;         //
    double stray = 0;           // of a future from its underlying on a usual day, as a share of its price
    bool isCertificate = false; // a bull or a bear: a warrant far in the money, which moves with its underlying
    int listedFrom = 0;         // trading days
    int expiry = 0;
    int week = 0; // of a series that ends within its month: with which week; 0: with the month

    std::string_view Code() const { return std::string_view(id).substr(0, id.rfind('.')); }
    bool IsHalted(int day) const { return haltedFrom && day >= haltedFrom; }
    bool IsWarrant() const { return origin == Origin::Option && ladder == LadderKind::TaiwanWarrant; }
};

// All histories begin on this trading day.
int FirstDay();

// Sets a contract to a trading day on which it lives: its place there, and with it how much of it is traded. Whatever
// is traded hangs on this and on its last day alone, so it is the same whoever looks, under each of its names.
void SetToDay(Security& contract, int day);
// A rolling one stands for that day's contract until it is told another day.
void Roll(Security& contract, int day);

class Listing
{
public:
    Listing(std::uint64_t seed, int tradingDay, int stocksDay);

    const std::vector<Security>& All() const { return all_; }
    const Security& operator[](int place) const { return all_[static_cast<std::size_t>(place)]; }
    int Find(std::string_view id) const; // -1: not listed; letters of any case
    int FindMarket(char board) const;    // the index of all its stocks
    std::uint64_t GetKey(std::string_view id) const;
    int Day() const { return day_; }             // of the futures exchange, which begins before all others
    int StocksDay() const { return stocksDay_; } // of all others

    int Add(Security security); // its place

private:
    void AddTaiwanStocks();
    void AddHongKongStocks();
    void AddIndices();
    void AddTaiwanFunds();
    void AddNetValue(int fund);
    void AddRates();
    void AddFutures();
    void AddEmergingStocks();
    void AddSubIndustries();

    std::uint64_t seed_;
    int day_;
    int stocksDay_;
    std::vector<Security> all_;
    std::unordered_map<std::string, int> places_;
};
} // namespace house
