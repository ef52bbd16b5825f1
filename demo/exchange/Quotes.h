// The house market's days in the fields and series that the market data library shows.
#pragma once

#include "exchange/Breadth.h"
#include "exchange/DailyFigures.h"
#include "exchange/Model.h"
#include "exchange/PutsAndCalls.h"

#include "RvProxy/Ticks.h"

namespace house
{
// A week, a month, a quarter and half a year ago, at the end of last year, and a year ago.
using EarlierCloses = std::array<int, 6>;
EarlierCloses GetEarlierCloses(const Model& model, int place, int day);

// One symbol at a moment of its trading day.
struct Quote {
    const Security* security = nullptr;
    std::shared_ptr<const Tape> tape;
    std::shared_ptr<const Tape> oddLots;         // null: none
    std::shared_ptr<const Tape> opposite;        // a future's spot, or the nearest future of a market's index
    std::shared_ptr<const Tape> underlying;      // of a future or an option; of a sector, its market's index
    std::shared_ptr<const Tape> netValue;        // of a fund
    std::shared_ptr<const MarketDay> market;     // of an index
    std::shared_ptr<const PutsAndCalls> options; // of an option, and of what it is derived from
    Interest interest;                           // of a future or an option
    int yesterdayVolume = 0;
    EarlierCloses earlierCloses{}; // 0: not told
    double latestDividend = 0;     // of a company, in money
    double averageShare = 0;       // of its market's turnover
};

int EndOfLastYear(int day); // the last trading day of the year before

char StateOf(const Quote& quote, int place);

// Which of the day's order books stands at this time: until the close the volumes change every few seconds.
int BookNumber(const Quote& quote, int place);
Book BookAt(const Tape& tape, const Trade& last, int place, int number);
double TurnoverOf(const Security& security, const Tape& tape, const DaySoFar& day); // in money

// All values, those that are missing now included: a replay that begins again takes them back.
Fields AllFields(const Quote& quote, int place);
// What a trade changes, and what changes between trades. Odd lots have a day of their own.
Fields TradeFields(const Quote& quote, const DaySoFar& day, int place);
Fields BookFields(const Quote& quote, const Trade& last, int place, int book); // none: nobody orders
Fields OddLotFields(const Quote& quote, DaySoFar day, int place);
// Between a future and its spot, which are traded at different hours. None for all others.
Fields SpreadFields(const Quote& quote, const DaySoFar& day, const DaySoFar& opposite);

// The minutes in which something was traded. The opening auction belongs to the first one.
struct Minute {
    int date = 0; // of the calendar: a night session begins on the day before
    int time = 0; // of its end, hhmmss
    int place = 0;
    Bar bar;
    int trades = 0; // until its end
    int total = 0;
};
std::vector<Minute> ListMinutes(const Tape& tape, int until = 86'400'000);

// The entries of a series from the one with that number on, told until then. Other kinds have none.
Ticks ListTicks(const Quote& quote, int kind, int from, int place);
bool HasTicks(const Quote& quote, int kind);
// The market's digest ("TSEADV.TW") shows the newest entry alone.
bool IsNewestOnly(const Quote& quote, int kind);

// Series without times, told as a whole whenever the order book changes.
bool HasOrderList(const Quote& quote, int kind);
Ticks ListOrders(const Quote& quote, int kind, const Trade& last, int place);
} // namespace house
