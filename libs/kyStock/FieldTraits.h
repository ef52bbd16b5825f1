// What each field is to those who show it: how it is written, how it is coloured, and what its value hangs on.
#pragma once

enum class TextKind { Plain, Price, PriceChange, Ratio, Time, CalendarDate, Date, Letter };

// Where a value gets its colour from, unless the customer chose one.
enum class FieldInk {
    Plain,
    Price,
    Rise,
    Fall,
    RiseAboveZero,
    FallAboveZero,
    Side,      // of the last trade; the next three have sides of their own
    TrialSide, // of the match that stands in for it
    OddSide,
    OddTrialSide,
    Change,    // as the price's change
    OddChange, // as that of odd lots
    Estimate,  // against the reference price
    Negative,  // marked below zero
    Sign,      // rise above zero, fall below
};

namespace trait
{
enum FieldTrait : unsigned {
    Words = 1 << 0,      // a text, shown from the left
    Naming = 1 << 1,     // the symbol's id or one of its names
    Fixed = 1 << 2,      // a fact of the symbol, which does not change with the quote
    Still = 1 << 3,      // does not light up when it changes
    Counted = 1 << 4,    // a volume, written in the units of the symbol's market
    OfBook = 1 << 5,     // volumes that wait in the order book
    BehindBest = 1 << 6, // what is known of the book and of trades beside the best prices
    NoneAtZero = 1 << 7, // 0 is no price, except for spreads
    AsTold = 1 << 8,     // shown as the market tells it
    Moving = 1 << 9,     // a change of a price, which may have a triangle
    Signed = 1 << 10,    // "+" stands before what is above 0
    Orderable = 1 << 11, // a press on it offers its price to an order

    // How it is coloured where all follows the last price.
    OwnInk = 1 << 12,
    SignInk = 1 << 13,
    NoInk = 1 << 14,

    // What it is reckoned from, beside the symbol's own quote.
    OfUnderlying = 1 << 15, // shows the underlying's quote
    OfStrike = 1 << 16,     // needs no model, only the underlying
    OfPrice = 1 << 17,      // what the price says of the volatility
    OfVolatility = 1 << 18,
    OfFund = 1 << 19,    // the price of its counterpart
    OfMarkets = 1 << 20, // their turnover
    Greek = 1 << 21,     // has four decimals

    // How its value is shown.
    Bar = 1 << 22,       // drawn against the largest of its column; it has no text
    OfOrders = 1 << 23,  // an index counts it in lots and pieces, not in money
    SumOfBook = 1 << 24, // counted as the volumes in the order book are
};
} // namespace trait

struct FieldTraits {
    int field = 0;
    TextKind text = TextKind::Plain;
    FieldInk ink = FieldInk::Plain;
    unsigned traits = 0;
    int count = 1; // with those that follow it, such as the other levels of a book

    bool Has(unsigned any) const { return (traits & any) != 0; }
};

const FieldTraits& GetFieldTraits(int field); // plain where a number has no row

inline bool HasTrait(int field, unsigned any) { return GetFieldTraits(field).Has(any); }
