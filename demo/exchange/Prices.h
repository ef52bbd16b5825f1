// Where a brokerage learns what is traded, and what it costs.
#pragma once

#include "clock/Clock.h"
#include "core/Text.h"
#include "exchange/Ladder.h"

#include <optional>

namespace house
{
using Money = std::int64_t; // thousandths of a dollar, or of a point
inline constexpr Money kDollar = 1000;

// The numbers are those of the kinds of accounts.
enum class Venue { Taiwan = 1, Futures = 2, HongKong = 3 };

enum class Product { Stock, Fund, Warrant, EmergingStock, Future, Option, HongKongStock };

struct Instrument {
    CString code; // as orders name it: "2330", "TXFN01"
    CString name;
    Product product = Product::Stock;
    int lotSize = 1;    // shares
    int multiplier = 1; // dollars for a point
    bool isOverTheCounter = false;

    // Of futures, options and warrants.
    CString family; // "FITXN", "TXO"
    CString underlying;
    int expiry = 0; // yyyymmdd
    Money strike = 0;
    bool isCall = false;
    int ratio = 0; // of a warrant: underlyings for a million
};

// One day of one order book.
struct Pit {
    Venue venue = Venue::Taiwan;
    CString code;
    int date = 0; // a trading day
    bool isOddLots = false;
};

// Volumes are shares or contracts.
struct Offer {
    Money price = 0;
    int volume = 0;
};
struct Print {
    Money price = 0;
    int volume = 0;
    Time time;
};

struct Quotation {
    Instrument instrument;
    const Ladder* ladder = &Ladder::Of(LadderKind::TaiwanStock);
    Money reference = 0; // the last day's close
    Money highest = 0;   // the day's limits; 0: it has none
    Money lowest = 0;
    Money last = 0; // before the first trade the reference
    Money underlying = 0;
    bool isHalted = false;
    std::vector<Offer> bids; // the best first; none before the opening and in auctions
    std::vector<Offer> asks;

    bool IsOnLadder(Money price) const;
};

struct PrintSearch {
    Money lowest = 0;
    Money highest = 0;
    Time after;
    Time until;
    int volume = 0; // the search ends with the trade that completes it
};

class IPrices
{
public:
    virtual ~IPrices() = default;

    virtual std::optional<Quotation> GetQuotation(const Pit& pit, Time now) = 0; // none: not listed
    virtual std::vector<Print> FindPrints(const Pit& pit, const PrintSearch& search) = 0;
    virtual Money GetClose(const CString& underlying, int date) = 0;
    virtual std::vector<Instrument>
    ListContracts() = 0; // months of futures and options; of each family the nearest first
};
} // namespace house
