// An order as the brokerage keeps it, with all that has happened to it.
#pragma once

#include "exchange/Prices.h"

#include <array>

namespace brokerage
{
using house::Instrument;
using house::kDollar;
using house::Money;
using house::Product;
using house::Time;
using house::Venue;

enum class Side { Buy = 1, Sell = -1 };
inline int SignOf(Side side) { return static_cast<int>(side); }
inline Side Opposite(Side side) { return side == Side::Buy ? Side::Sell : Side::Buy; }

// These numbers are those of the protocol.
enum class Session { Regular = 0, OddLotsAfterHours = 1, FixedPrice = 2, Emerging = 5, OddLots = 13 };
enum class PriceType { Limit = 0, LimitUp = 1, LimitDown = 2, Flat = 3, Market = 4, Lasting = 5, InRange = 24 };
enum class Duration { Day = 0, AtOnce = 3, AllOrNothing = 4 };
enum class Offset { New = 0, Close = 1, Automatic = 2, DayTrade = 3 };

// A stock is held apart for each; all else is cash.
enum class Credit { Cash = 0, Margin = 3, Short = 4 };
inline constexpr int kSellFirst = 16; // beside them in the protocol

struct Leg {
    Instrument instrument;
    Side side = Side::Buy;
};

struct Event {
    enum Kind { Accepted = 1, Reduced = 3, Cancelled = 4, Repriced = 6, Filled = 88 };

    struct LegFill {
        Money price = 0;
        Money fee = 0;
        Money tax = 0;
    };

    Kind kind = Accepted;
    int number = 0; // rises through the whole book
    Time time;
    int date = 0; // the trading day
    int quantity = 0;
    int dayTraded = 0; // of the stocks that a fill sells: bought on the same day
    Money price = 0;   // of a fill for the whole order, else the order's own afterwards
    std::array<LegFill, 2> legs{};
    bool isByExchange = false; // a cancellation that the customer did not ask for
    bool lostPosition = false; // such a one, as nothing was left that the order could close
};

struct Price {
    PriceType type = PriceType::Limit;
    Money shown = 0; // 0 at the market
    Money limit = 0; // the worst that it is filled at
};

struct Order {
    int number = 0; // from 1, through the whole book
    CString account;
    Venue venue = Venue::Taiwan;
    int date = 0;     // the trading day for which it is
    int lastDate = 0; // the same, unless it lasts

    // The price of a combination is the second leg's less the first one's, or their sum when both have one side.
    std::vector<Leg> legs;
    int quantity = 0; // shares or contracts
    Price price;
    Duration duration = Duration::Day;
    Session session = Session::Regular;
    int creditType = 0; // as the customer said it
    bool sellsFirst = false;
    Offset offset = Offset::Automatic;
    CString broker;     // who recommends an emerging stock
    CString settlement; // abroad: the currency in which it is paid; empty: its own
    CString customerId; // what the customer calls the order
    CString reason;     // why the brokerage itself gave it

    std::vector<Event> events;
    int filled = 0;
    int takenOff = 0;
    Time watchedUntil;   // the market's trades until then have had their chance
    bool isPast = false; // it has left the day's list for the history

    int GetOpen() const { return quantity - takenOff - filled; }
    const Instrument& GetInstrument() const { return legs.front().instrument; }
    Side GetSide() const { return legs.back().side; }
    bool IsCombination() const { return legs.size() == 2; }
    bool IsOddLots() const { return session == Session::OddLots || session == Session::OddLotsAfterHours; }
    bool ClearsLoan() const { return venue == Venue::Taiwan && offset == Offset::DayTrade; } // of the same day
    bool IsAfterHours() const { return session == Session::FixedPrice || session == Session::OddLotsAfterHours; }
    Credit GetCredit() const;
    bool IsSetOff() const; // whether what he buys and sells so on one day pays for each other
    int GetCreditCode() const { return sellsFirst ? kSellFirst : creditType; }
    Money Combine(Money first, Money second) const; // the order's price from those of its legs
    Money SumFills() const;                         // each price as often as it was paid

    CString GetID() const { return Format("%d-%d", date, number); }
    CString GetOrderNo() const; // five characters
};
} // namespace brokerage
