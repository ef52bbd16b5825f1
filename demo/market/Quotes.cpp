/*
 * Answers what a symbol shows at a given moment: its fields, its order book and its tick lists. A
 * moment is a place in milliseconds from midnight of the trading date, negative on the evening
 * before. Nothing is stored between calls; figures are worked out from the tape up to that place,
 * and random parts are drawn from keys, so asking again gives the same answer. AllFields merges
 * the partial field sets in order, while ListTicks and ListOrders produce the series, with
 * HasTicks and HasOrderList telling beforehand which ones a symbol has.
 */
#include "market/Quotes.h"

#include "clock/Calendar.h"
#include "market/Brokers.h"
#include "market/Curves.h"
#include "market/DailyFigures.h"
#include "market/Random.h"
#include "market/Statistics.h"

#include "RvProxy/AllTrades.h"
#include "RvProxy/RvTypes.h"
#include "core/Time.h"
#include "kyStock/StockAttr.h"

#include <cmath>

namespace house
{
namespace
{
constexpr int kBookLife = 2000;          // milliseconds until the orders behind the best prices have changed
constexpr int kTrialsBefore = 1'800'000; // the opening auction shows its likely outcome half an hour long
constexpr int kTrialStep = 5000;
constexpr int kDay = 86'400'000;
// Five in the morning; a futures slot that ends by then belongs to the night session.
constexpr int kNightEnds = 5 * 3'600'000;

constexpr TextField kTrend{126};
constexpr RealField kMarketValue{132}; // in hundred millions
constexpr IntField kAverageVolume{178};
constexpr RealField kNetAssetValue{188};
constexpr RealField kDividend{189};
constexpr RealField kLatestDividend{190};
constexpr IntField kWeekChange{199}; // those of month and quarter follow
constexpr RealField kPriceEarnings{206};
constexpr RealField kSpread{217}; // the future less its spot

// While an auction collects orders, these stand in for the fields of the last trade.
constexpr IntField kTrialTime{467};
constexpr IntField kTrialPrice{468};
constexpr IntField kTrialVolume{469};
constexpr IntField kTrialTotal{470};
constexpr IntField kTrialChange{479};
constexpr IntField kTrialChangeRatio{480};

// An untraded day has zeros in its bar, which would read as real prices, so kNoInt takes their
// place.
int OrMissing(int value, bool isKnown) { return isKnown ? value : kNoInt; }

// Kinds of series of the market's digest, and of the index whose newest entries they show.
constexpr std::array<std::pair<int, int>, 9> kDigest = {{{11, tick::Trades},
                                                         {12, tick::TradedIssues},
                                                         {13, tick::TradedAmounts},
                                                         {14, tick::FiveLevels},
                                                         {15, tick::FiveLevelsValid},
                                                         {16, tick::FiveLevelsHeavy},
                                                         {17, tick::Issues},
                                                         {18, tick::IssueVolumes},
                                                         {23, tick::NewHighsLows}}};

// Gives the index's own kind for a kind of the digest, or 0 for none. Callers use the result as a
// condition, so no kind on the right of kDigest may be 0.
int OfDigest(const Quote& quote, int kind)
{
    if (quote.security->id != "TSEADV.TW") return 0;
    const auto shown = std::ranges::find(kDigest, kind, &std::pair<int, int>::first);
    return shown == kDigest.end() ? 0 : shown->second;
}

bool IsDerivative(const Security& security) { return security.exchange == kExchTF; }

// Empty levels are written too, so a level that has vanished replaces the one shown before. The
// leading colons choose the global function, because plain Level is the type in the signature.
void SetLevels(Fields& fields, const std::array<Level, kLevels>& levels, IntField price, IntField volume)
{
    for (int i = 0; i < kLevels; ++i) {
        fields.Set({::Level(price, i), levels[i].price});
        fields.Set({::Level(volume, i), levels[i].volume});
    }
}

int SumOf(const std::array<Level, kLevels>& levels)
{
    int sum = 0;
    for (const Level& level : levels)
        sum += level.volume;
    return sum;
}

// The auction that collects orders at this time, or -1.
int AuctionAt(const Tape& tape, int place)
{
    // Slot 0 is the opening auction and the last slot the closing one. With an opening at 9:00
    // orders are collected from 8:30 on. The closing auction collects from the end of the slot
    // before it until its own start; without a gap between them this range is empty. The code
    // needs at least two slots.
    const auto& slots = tape.hours->slots;
    if (place < slots.front().start) return place >= slots.front().start - kTrialsBefore ? 0 : -1;
    const int last = tape.hours->CountSlots() - 1;
    return place >= slots[last - 1].End() && place < slots[last].start ? last : -1;
}

// What the auction would do if it were held now: its final price, ever more closely.
Trade TrialTrade(const Tape& tape, int auction, int place)
{
    // The auction is held at the start of its slot, so the time left is measured towards that.
    const int until = tape.hours->slots[auction].start;
    const int length = auction == 0 ? kTrialsBefore : until - tape.hours->slots[auction - 1].End();
    // Runs from 1 when collecting begins down to 0 at the auction; 15 minutes before the opening
    // it is 0.5.
    const double left = std::clamp(static_cast<double>(until - place) / length, 0.0, 1.0);
    // One draw for each step of 5 seconds, so the trial holds still in between. The added 100,000
    // keeps the step positive for places before midnight.
    const auto step = static_cast<std::uint64_t>(place / kTrialStep + 100'000);
    const int from = auction == 0 ? tape.reference : tape.prices[auction - 1];
    // Both the way still to go and the noise shrink with the time left, so the trial ends on the
    // auction's actual price.
    const double wish =
        tape.prices[auction] + (from - tape.prices[auction]) * left + from * 0.003 * left * Bell(Mix(tape.key, step));
    Trade trade;
    trade.place = place / kTrialStep * kTrialStep;
    trade.price = tape.ladder->Round(std::max(wish, 1.0));
    // A limit of 0 means that the symbol has none, and clamping to it would force the price to 0.
    if (tape.limitUp) trade.price = std::clamp(trade.price, tape.limitDown, tape.limitUp);
    const int before = auction == 0 ? 0 : tape.totals[auction - 1];
    // Starts at a tenth of the auction's volume and grows to all of it. With 1000 lots and half
    // the time left it is 1 + 1000 * 0.55 = 551.
    trade.volume = 1 + static_cast<int>((tape.totals[auction] - before) * (1 - 0.9 * left));
    // At a price limit one side of the book has no price left to stand at, so its best price is 0.
    trade.bid = trade.price == tape.limitDown ? 0 : tape.ladder->Down(trade.price);
    trade.ask = trade.price == tape.limitUp ? 0 : tape.ladder->Up(trade.price);
    return trade;
}

// In an auction the orders stand around its likely price.
Book BookAt(const Tape& tape, const Trade& last, int place, int number)
{
    const int auction = AuctionAt(tape, place);
    return tape.GetBook(auction >= 0 ? TrialTrade(tape, auction, place) : last, number);
}

// Only the stocks of Taiwan's exchange tell it.
Fields TrialFields(const Quote& quote, const Trade& last, int place)
{
    const Tape& tape = *quote.tape;
    const int auction = AuctionAt(tape, place);
    // Empty outside an auction; AllFields has then already marked the trial time as missing, and
    // that mark stays.
    if (auction < 0 || quote.security->exchange != kExchTW || quote.security->type != kTypeStock) return {};
    const Trade trial = TrialTrade(tape, auction, place);
    const int change = trial.price - tape.reference;
    // The total is that of the last real trade, since nothing has changed hands in the auction
    // yet. The change is taken from the reference price in the closing auction too.
    return {{kTrialTime, SecondOfDay(trial.place)},
            {kTrialPrice, trial.price},
            {kTrialVolume, trial.volume},
            {kTrialTotal, last.total},
            {kTrialChange, change},
            {kTrialChangeRatio, CStockAttr::CalcPriceRatio(change, tape.reference)}};
}

// In money. Yesterday's close before the first trade.
double LastPriceAt(const Tape& tape, int place)
{
    // Starts from the close of the slot before the running one, then moves on through the trades
    // of the running slot. SlotAt gives a negative number before the first slot, which leaves the
    // reference price.
    const int slot = tape.SlotAt(place);
    int price = slot > 0 ? tape.prices[slot - 1] : tape.reference;
    std::vector<Trade> trades;
    if (slot >= 0) tape.ListTrades(slot, trades);
    for (const Trade& trade : trades) {
        // The slot is listed whole, including trades that are still to come at this place; those
        // must not count.
        if (trade.place <= place) price = trade.price;
    }
    // Prices are whole numbers of the smallest decimal: with two decimals 12345 becomes 123.45.
    return price * std::pow(10, -tape.ladder->Decimals());
}

// Both fields tell the same distance with opposite signs: a future at 100.5 over a spot at 100
// gives a spread of 0.5 and a basis of -0.5. The future has to come first, whichever of the two
// the quote belongs to.
Fields SpreadFields(const Tape& future, const Tape& spot, int place)
{
    const double spread = LastPriceAt(future, place) - LastPriceAt(spot, place);
    return {{kSpread, spread}, {field::Basis, -spread}};
}

// Bids come first with side '0', then asks with side '1', each from the best level on. A level
// with price 0 is empty and left out.
Ticks ListOrdersByPrice(const Book& book)
{
    Ticks ticks;
    const auto add = [&](const std::array<Level, kLevels>& levels, char side) {
        for (const Level& level : levels) {
            if (level.price > 0)
                ticks.Add({{field::Price, level.price}, {field::Volume, level.volume}, {field::QueueSide, side}});
        }
    };
    add(book.bids, '0');
    add(book.asks, '1');
    return ticks;
}

double TurnoverOf(const Security& security, const Tape& tape, const DaySoFar& day)
{
    // A levelVolume of 0 marks a symbol without an order book. Its volume is counted in units of
    // 10,000 in money, so no price enters here.
    if (tape.levelVolume == 0) return day.bar.volume * 10'000.0;
    // The amount is the sum of price times volume in lots. 5 lots of 1000 shares at 12345 with two
    // decimals make 61,725 * 1000 / 100 = 617,250.
    return day.amount * security.lotSize * std::pow(10, -tape.ladder->Decimals());
}

// Where each of the last minutes went: "UUED".
CString TrendOf(const Tape& tape, int place)
{
    // Compares the close of each finished slot with the one before, oldest first: closes of 100,
    // 101, 101 and 100 give "UED".
    constexpr int kMinutes = 12;
    CString trend;
    const int running = tape.SlotAt(place);
    // Slot 0 has no predecessor, so the comparison starts at 1. The running slot is left out
    // because its stored price is its close, which is not reached yet.
    for (int slot = std::max(running - kMinutes, 1); slot < running; ++slot) {
        const int step = tape.prices[slot] - tape.prices[slot - 1];
        trend += step > 0 ? 'U' : step < 0 ? 'D' : 'E';
    }
    return trend;
}

// The first earlier close is 0 for symbols without such a history. TradeFields and AllFields ask
// this before they use figures that rest on those closes.
bool IsCompany(const Quote& quote) { return quote.earlierCloses.front() > 0; }

// What a company earns, owns and pays for each share is drawn to fit its price of a quarter ago.
double InCurrency(const Quote& quote, int price) { return price * std::pow(10, -quote.tape->ladder->Decimals()); }

// Between -1 and 9 percent of the price a quarter ago: at 100 it lies between -1 and 9. The draw
// depends on the security's key alone, so CompanyFields and ValuationFields work with the same
// earnings.
double EarningsPerShare(const Quote& quote)
{
    return InCurrency(quote, quote.earlierCloses.back()) * Between(Mix(quote.security->key, 1), -0.01, 0.09);
}

Fields CompanyFields(const Quote& quote)
{
    // The second argument of Mix separates the draws: 1 is for earnings, 2 for the dividend and 3
    // for the net asset value. A new figure needs a number of its own, or it would move together
    // with an old one.
    const std::uint64_t key = quote.security->key;
    const double price = InCurrency(quote, quote.earlierCloses.back());
    const double earnings = EarningsPerShare(quote);
    // 30 to 80 percent of the earnings are paid out, and nothing after a loss.
    const double dividend = std::max(earnings, 0.0) * Between(Mix(key, 2), 0.3, 0.8);
    return {{field::EarningsPerShare, earnings},
            {kNetAssetValue, price * Between(Mix(key, 3), 0.25, 1.1)},
            {kDividend, dividend},
            {kLatestDividend, dividend / 2},
            {kAverageVolume, quote.security->dayVolume}};
}

// Must be called only for quotes that pass IsCompany, since it divides by the earlier closes.
Fields ValuationFields(const Quote& quote, int price)
{
    // Shares are counted in lots here. The conversion comes before the multiplication, so the
    // product is formed as a double and cannot overflow an integer.
    const double shares = static_cast<double>(quote.security->shares) * quote.security->lotSize;
    Fields fields{{kMarketValue, shares * InCurrency(quote, price) / 1e8}};
    // After a loss the ratio would have no meaning, so the field is left unset.
    if (const double earnings = EarningsPerShare(quote); earnings > 0)
        fields.Set({kPriceEarnings, InCurrency(quote, price) / earnings});
    // Changes are in hundredths of a percent: from 10,000 to 10,500 is 500. The closes have to be
    // in the order week, month, quarter, because each one takes the next field number.
    for (int period = 0; const int close : quote.earlierCloses)
        fields.Set(
            {IntField{kWeekChange + period++}, static_cast<int>(std::lround(10'000.0 * (price - close) / close))});
    return fields;
}

void AddTrade(Ticks& ticks, const Trade& trade)
{
    ticks.Add({{field::Time, SecondOfDay(trade.place)},
               {field::Price, trade.price},
               {field::BestBid, trade.bid},
               {field::BestAsk, trade.ask},
               {field::Volume, trade.volume},
               {field::TotalVolume, trade.total},
               {field::Side, static_cast<int>(trade.side)}});
}

// An exchange rate is what a bank bids, and it asks a little more.
void TellQuotation(const Tape& tape, const Trade& trade, const auto& use)
{
    constexpr const char* kBanks[] = {"晟岳銀行", "和昀銀行", "嶺盛銀行", "凱澄銀行"};
    // Drawn from the trade's own place, so the same trade names the same bank and ask in the
    // fields and in the tick list.
    const std::uint64_t chance = Mix(tape.key, static_cast<std::uint64_t>(trade.place));
    use({{field::Time, SecondOfDay(trade.place)},
         {field::Price, trade.price},
         {field::BestBid, trade.price},
         {field::BestAsk, tape.ladder->Up(trade.price, 2 + static_cast<int>(Share(chance) * 4))},
         {field::Bank, kBanks[chance % std::size(kBanks)]},
         {field::Volume, trade.volume},
         {field::TotalVolume, trade.total}});
}

// Hands over the trades numbered from "from" up to the place, with their number in the day,
// counted from 0. Slots that end before "from" are skipped by the count in their bar, without
// listing their trades. With 10 trades in each slot and from = 25, two slots are passed over and
// the third starts at its trade 5.
void ForEachTrade(const Tape& tape, int from, int place, const auto& take)
{
    const int last = tape.SlotAt(place);
    std::vector<Trade> trades;
    for (int slot = 0, before = 0; slot <= last; ++slot) {
        // This count has to equal the number of trades that ListTrades gives for the slot, because
        // it both bounds the index and numbers the trades after it.
        const int count = tape.GetBar(slot).trades;
        if (before + count > from) {
            trades.clear();
            tape.ListTrades(slot, trades);
            // Trades within a slot are in order of time, so the first one beyond the place ends
            // the loop.
            for (int i = std::max(from - before, 0); i < count && trades[i].place <= place; ++i)
                take(trades[i], before + i);
        }
        before += count;
    }
}

Ticks ListTrades(const Tape& tape, int from, int place)
{
    Ticks ticks;
    ForEachTrade(tape, from, place, [&](const Trade& trade, int) { AddTrade(ticks, trade); });
    return ticks;
}

// The same walk as ListTrades, with each trade told as a bank's quotation.
Ticks ListQuotations(const Tape& tape, int from, int place)
{
    Ticks ticks;
    ForEachTrade(tape, from, place, [&](const Trade& trade, int) {
        TellQuotation(tape, trade, [&](std::initializer_list<FieldValue> values) { ticks.Add(values); });
    });
    return ticks;
}

// Now and then some shares change hands beside the order book, just before a usual trade. They count in no total.
Ticks ListAllTrades(const Quote& quote, int from, int place)
{
    // Twelve usual trades and the one beside them make a group of 13 entries, which allows a jump
    // close to "from" without walking the whole day.
    constexpr int kRound = 12; // usual trades, before the last of which there is such a one
    const Tape& tape = *quote.tape;
    Ticks ticks;
    // Rounds down to the start of a group. For from = 30 this is entry 26, and the walk below
    // starts at usual trade 24; entries 26 to 29 are then counted but not added.
    int entry = from / (kRound + 1) * (kRound + 1);
    const auto add = [&](const Trade& trade, int mark, int number) {
        // The count has to go on for dropped entries too, or the numbering would shift.
        if (entry++ < from) return;
        ticks.Add({{field::Time, SecondOfDay(trade.place)},
                   {field::Price, trade.price},
                   {field::BestBid, trade.bid},
                   {field::BestAsk, trade.ask},
                   {field::Volume, trade.volume},
                   {field::TotalVolume, trade.total},
                   {field::Side, static_cast<int>(trade.side)},
                   {field::Mark, mark},
                   {field::UsualTrade, number}});
    };
    ForEachTrade(tape, from / (kRound + 1) * kRound, place, [&](const Trade& trade, int index) {
        // Holds for the usual trades 11, 23, 35 and so on, the last of each group.
        if (index % kRound == kRound - 1) {
            const std::uint64_t chance = Mix(tape.key, static_cast<std::uint64_t>(index));
            const char mark = "DMP"[chance % 3];
            const int lot = quote.security->lotSize;
            Trade beside = trade;
            // Volume beside the book is in shares, not lots. Mark D gets less than a lot, with
            // lots of 500 at most 499 shares; the other marks get the usual trade's lots turned
            // into shares.
            beside.volume = mark == 'D' ? 1 + static_cast<int>(Share(chance) * (lot - 1)) : lot * trade.volume;
            // The usual trade's total already includes its own volume, but this entry comes before
            // it.
            beside.total -= trade.volume;
            beside.side = Side::None;
            // Usual trades are numbered from 1, so 0 says that this is none of them.
            add(beside, mark, 0);
        }
        // Trades of an auction carry the mark U, those of continuous trading none.
        add(trade, tape.IsContinuous(trade.place) ? kNoInt : 'U', index + 1);
    });
    return ticks;
}

// Here "from" counts minutes with trades, not slots. How many of those came before is known only
// from the start of the day, so the list is made whole and its first part passed over.
Ticks ListMinuteTicks(const Tape& tape, int from, int place)
{
    Ticks ticks;
    const std::vector<Minute> minutes = ListMinutes(tape, place);
    for (int i = from; i < std::ssize(minutes); ++i) {
        const auto& [date, time, end, bar, trades, total] = minutes[i];
        ticks.Add({{field::Time, SecondOfDay(end)},
                   {field::MinuteTrades, trades},
                   {field::MinuteOpen, bar.open},
                   {field::MinuteHigh, bar.high},
                   {field::MinuteLow, bar.low},
                   {field::MinuteClose, bar.close},
                   {field::MinuteVolume, bar.volume},
                   {field::MinuteTotalVolume, total}});
    }
    return ticks;
}

// Numbers the trials of both auctions in one sequence, one for every 5 seconds. The opening has
// 1,800,000 / 5000 = 360 of them, numbers 0 to 359, so the closing auction goes on with 360.
Ticks ListTrials(const Tape& tape, int from, int place)
{
    Ticks ticks;
    int number = 0;
    const auto add = [&](int auction, int start) {
        // The last trial stands one step before the auction, because at its start the real trade
        // takes over.
        const int end = std::min(place, tape.hours->slots[auction].start - kTrialStep);
        for (int at = start; at <= end; at += kTrialStep) {
            // Counts every trial but works out only those that were asked for.
            if (number++ >= from) AddTrade(ticks, TrialTrade(tape, auction, at));
        }
    };
    const int last = tape.hours->CountSlots() - 1;
    add(0, tape.hours->slots[0].start - kTrialsBefore);
    add(last, tape.hours->slots[last - 1].End());
    return ticks;
}

// Tells for each finished slot how far the odd lots closed above the usual price, in money. The
// opening auction in slot 0 is left out. Both tapes are read with the same slot number, so their
// slots have to match.
Ticks ListDifferences(const Quote& quote, int from, int place)
{
    Ticks ticks;
    int number = 0;
    const double unit = std::pow(10, -quote.tape->ladder->Decimals());
    for (int slot = 1; slot < quote.tape->hours->CountSlots() && quote.tape->hours->slots[slot].End() <= place;
         ++slot) {
        const Bar odd = quote.oddLots->GetBar(slot);
        // The order of the two tests matters: a slot without odd lots must not raise the number,
        // since it gives no entry.
        if (odd.trades == 0 || number++ < from) continue;
        ticks.Add({{field::Time, SecondOfDay(quote.tape->hours->slots[slot].End())},
                   {field::Basis, (odd.close - quote.tape->prices[slot]) * unit}});
    }
    return ticks;
}
} // namespace

// Gives one entry for each finished slot with trades, together with the day's totals up to its
// end.
std::vector<Minute> ListMinutes(const Tape& tape, int until)
{
    // A night session opens on the evening of the trading day before the one it counts for.
    const int evening = TradingDayDate(ToTradingDay(tape.tradingDate) - 1);
    std::vector<Minute> minutes;
    Bar day;
    // The opening auction gets no entry of its own; its trades are added to the first minute.
    Bar bar = tape.GetBar(0);
    // The bar is emptied in the loop's step, so this happens after a skipped minute as well.
    for (int slot = 1; slot < tape.hours->CountSlots() && tape.hours->slots[slot].End() <= until; ++slot, bar = {}) {
        bar.Add(tape.GetBar(slot));
        // Comes before the test for trades, so that the totals of the day rest on every slot.
        day.Add(bar);
        if (bar.trades == 0) continue;
        const int end = tape.hours->slots[slot].End();
        const int second = SecondOfDay(end);
        // Written as digits of hours, minutes and seconds: second 34,260 becomes 93100, that is
        // 9:31:00.
        const int time = second / 3600 * 10000 + second / 60 % 60 * 100 + second % 60;
        const bool isNight = tape.hours->kind == HoursKind::FuturesWithNight && end <= kNightEnds;
        // Up to midnight a night slot is dated on the evening, afterwards on the next calendar
        // day, which need not be a trading day. For a Monday after a usual weekend these are
        // Friday and Saturday.
        const int date = !isNight ? tape.tradingDate : end <= 0 ? evening : AddDays(evening, 1);
        minutes.push_back({date, time, end, bar, day.trades, day.volume});
    }
    return minutes;
}

// The first condition that holds decides, so the order of the tests is part of the rule. Symbols
// without an order book are settled first, then those that do not trade all day, and only then
// does the time count.
char StateOf(const Quote& quote, int place)
{
    const Tape& tape = *quote.tape;
    if (tape.levelVolume == 0) return '0';
    if (tape.totals.back() == 0) return '2';
    if (place < tape.hours->slots.front().start) return AuctionAt(tape, place) == 0 ? '4' : '0';
    // A delayed symbol keeps this state through all slots until the first one with volume, even
    // when the opening auction is over.
    if (quote.security->isDelayed && tape.totals[std::max(tape.SlotAt(place), 0)] == 0) return '7';
    if (place >= tape.hours->slots.back().start) return IsDerivative(*quote.security) ? '1' : '0';
    return AuctionAt(tape, place) >= 0 ? '6' : '0';
}

// Numbers the books of the day; a new one starts every 2 seconds. The symbol's own shift of 0 to
// 1999 comes from its key. With a shift of 500 the number goes from 43,200 to 43,201 at place
// 1500.
int BookNumber(const Quote& quote, int place)
{
    const int own = static_cast<int>(quote.tape->key % kBookLife); // not all at once
    // A whole day is added because places before midnight are negative and division rounds towards
    // zero, which would make the book around zero last twice as long.
    return (place + own + kDay) / kBookLife;
}

Fields BookFields(const Quote& quote, const Trade& last, int place, int number)
{
    Fields fields;
    const Tape& tape = *quote.tape;
    // There is no book for symbols without orders or without a trade all day, nor once the closing
    // auction is held.
    if (tape.levelVolume == 0 || tape.totals.back() == 0 || place >= tape.hours->slots.back().start) return fields;
    const Book book = BookAt(tape, last, place, number);
    SetLevels(fields, book.bids, field::BidPrice, field::BidVolume);
    SetLevels(fields, book.asks, field::AskPrice, field::AskVolume);
    fields.Set({field::BestBid, book.bids[0].price});
    fields.Set({field::BestAsk, book.asks[0].price});
    fields.Set({field::BestBidVolume, book.bids[0].volume});
    fields.Set({field::BestAskVolume, book.asks[0].volume});
    fields.Set({field::TotalBidVolume, SumOf(book.bids)});
    fields.Set({field::TotalAskVolume, SumOf(book.asks)});
    fields.Set(TrialFields(quote, last, place));
    return fields;
}

// Covers what follows from the trades so far. Later sets replace earlier ones, so the symbol's own
// figures win over those of the market where both give a field.
Fields TradeFields(const Quote& quote, const DaySoFar& day, int place)
{
    const Tape& tape = *quote.tape;
    const bool isTraded = day.bar.trades > 0;
    Fields fields{{field::InnerVolume, day.innerVolume}, {field::OuterVolume, day.outerVolume}};
    if (quote.market) fields.Set(quote.market->ToFields(place));
    fields.Set({{field::Open, OrMissing(day.bar.open, isTraded)},
                {field::High, OrMissing(day.bar.high, isTraded)},
                {field::Low, OrMissing(day.bar.low, isTraded)},
                {field::Time, OrMissing(SecondOfDay(day.last.place), isTraded)},
                {field::Price, OrMissing(day.last.price, isTraded)},
                {field::Volume, OrMissing(day.last.volume, isTraded)},
                {field::TotalVolume, day.bar.volume},
                {field::Side, static_cast<int>(day.last.side)},
                {field::PriceBefore, day.before}});
    if (day.bar.volume > 0) {
        fields.Set({field::AveragePrice, static_cast<int>(std::lround(day.amount / day.bar.volume))});
        // The curve's value for the running slot is taken as the part of the day's volume that is
        // usually done by then: 300 lots at 0.25 make an estimate of 1200.
        const double usual = Curves::Of(tape.hours->kind).volumes[0][std::max(tape.SlotAt(place), 0)];
        // Early in the day the divisor can be tiny; the cap keeps the result within the range of
        // an int.
        fields.Set({field::EstimatedVolume, static_cast<int>(std::min(day.bar.volume / usual, 2e9))});
    }
    fields.Set({field::Turnover, TurnoverOf(*quote.security, tape, day)});
    fields.Set({kTrend, TrendOf(tape, place)});
    if (IsCompany(quote)) fields.Set(ValuationFields(quote, isTraded ? day.last.price : tape.reference));
    if (quote.security->type == kTypeForex && isTraded)
        TellQuotation(tape, day.last, [&](std::initializer_list<FieldValue> values) { fields.Set(Fields(values)); });
    // A future looks to its spot and a spot to its future, so both show the same spread.
    if (quote.spot) fields.Set(SpreadFields(tape, *quote.spot, place));
    if (quote.future) fields.Set(SpreadFields(*quote.future, tape, place));
    return fields;
}

// The caller makes sure that the quote has a tape of odd lots. Prices and volumes come from that
// tape, while the state and the number of the book follow the usual one, so both books change at
// the same moment.
Fields OddLotFields(const Quote& quote, int place)
{
    const Tape& tape = *quote.oddLots;
    const DaySoFar day = tape.Until(place);
    const bool isTraded = day.bar.trades > 0;
    const Book book = tape.GetBook(day.last, BookNumber(quote, place));
    Fields fields{{field::OddBid, book.bids[0].price},
                  {field::OddAsk, book.asks[0].price},
                  {field::OddPrice, OrMissing(day.last.price, isTraded)},
                  {field::OddShares, OrMissing(day.last.volume, isTraded)},
                  {field::OddReferencePrice, tape.reference},
                  {field::OddHigh, OrMissing(day.bar.high, isTraded)},
                  {field::OddLow, OrMissing(day.bar.low, isTraded)},
                  {field::OddLimitUp, tape.limitUp},
                  {field::OddLimitDown, tape.limitDown},
                  {field::OddInnerVolume, day.innerVolume},
                  {field::OddOuterVolume, day.outerVolume},
                  {field::OddTotalVolume, day.bar.volume},
                  {field::OddTime, OrMissing(SecondOfDay(day.last.place), isTraded)},
                  {field::OddSide, static_cast<int>(day.last.side)},
                  {field::OddPriceBefore, day.before},
                  {field::OddState, StateOf(quote, place)}};
    SetLevels(fields, book.bids, field::OddBidPrice, field::OddBidVolume);
    SetLevels(fields, book.asks, field::OddAskPrice, field::OddAskVolume);
    return fields;
}

Fields AllFields(const Quote& quote, int place)
{
    const Tape& tape = *quote.tape;
    const DaySoFar day = tape.Until(place);
    // These are the starting values; the sets merged below may replace them, as TrialFields does
    // with the trial time during an auction.
    Fields fields{{field::State, StateOf(quote, place)},
                  {field::ReferencePrice, tape.reference},
                  {field::LimitUp, tape.limitUp},
                  {field::LimitDown, tape.limitDown},
                  {field::MatchDelayed, quote.security->isDelayed && StateOf(quote, place) == '7' ? '2' : '0'},
                  {field::YesterdayVolume, quote.yesterdayVolume},
                  {kTrialTime, kNoInt}};
    fields.Set(TradeFields(quote, day, place));
    fields.Set(BookFields(quote, day.last, place, BookNumber(quote, place)));
    if (quote.oddLots) fields.Set(OddLotFields(quote, place));
    if (IsCompany(quote)) fields.Set(CompanyFields(quote));
    if (IsDerivative(*quote.security) && tape.levelVolume > 0) {
        const int today = ToTradingDay(tape.tradingDate);
        // Open interest is kept by the number of the trading day, so one less is the trading day
        // before, also across a weekend.
        const int interest = GetOpenInterest(*quote.security, today);
        fields.Set({field::OpenInterest, interest});
        fields.Set({field::OpenInterestChange, interest - GetOpenInterest(*quote.security, today - 1)});
        // The settlement price is the last slot's price, which must not be told before that slot
        // begins.
        if (place >= tape.hours->slots.back().start) fields.Set({field::SettlementPrice, tape.prices.back()});
    }
    return fields;
}

bool IsNewestOnly(const Quote& quote, int kind) { return OfDigest(quote, kind) != 0; }

// ListTicks relies on this answer: each kind accepted here needs a way to be listed there, as its
// default case takes what is left for the price differences of odd lots.
bool HasTicks(const Quote& quote, int kind)
{
    if (IsNewestOnly(quote, kind)) return true;
    if (quote.market && quote.market->HasTicks(kind)) return true;
    if (HasStatistics(quote, kind)) return true;
    switch (kind) {
    case tick::Trades:
    case tick::Minutes: return true;
    case tick::AllTrades: return quote.security->exchange == kExchHK && quote.security->type == kTypeOtherStock;
    // Trials are offered only to symbols with price limits; the two kinds split them into
    // derivatives and the rest.
    case tick::TrialStocks: return quote.tape->limitUp && !IsDerivative(*quote.security);
    case tick::TrialFutures: return quote.tape->limitUp && IsDerivative(*quote.security);
    case tick::OddTrades:
    case tick::OddMinutes:
    case tick::OddPriceDifference: return quote.oddLots != nullptr;
    default: return false;
    }
}

bool HasOrderList(const Quote& quote, int kind)
{
    if (quote.tape->levelVolume == 0) return false;
    if (kind == tick::OrdersByPrice) return quote.security->exchange == kExchTW;
    return kind == tick::Brokers && (quote.security->exchange == kExchHK || quote.security->type == kTypeEmergingStock);
}

// The kind has to be one that HasOrderList accepts, since it is not checked again here.
Ticks ListOrders(const Quote& quote, int kind, const Trade& last, int place)
{
    const int number = BookNumber(quote, place);
    const Book book = BookAt(*quote.tape, last, place, number);
    if (kind == tick::OrdersByPrice) return ListOrdersByPrice(book);
    // Market makers are drawn from the symbol's key alone and stay the same all day, whereas the
    // queues below add the book's number and so change with each book.
    if (quote.security->type == kTypeEmergingStock) return ListMarketMakers(book, quote.tape->key);
    return ListQueues(book, quote.tape->key + static_cast<std::uint64_t>(number));
}

Ticks ListTicks(const Quote& quote, int kind, int from, int place)
{
    if (!HasTicks(quote, kind)) return {};
    // Starts over with the index's own kind, which is checked anew. The right side of kDigest must
    // never lead back to its left side, or this would not end.
    if (const int shown = OfDigest(quote, kind)) return ListTicks(quote, shown, from, place);
    if (quote.market && quote.market->HasTicks(kind)) return quote.market->ListTicks(kind, from, place);
    if (HasStatistics(quote, kind)) return ListStatistics(quote, kind, from, place);
    switch (kind) {
    case tick::Trades:
        return (quote.security->type == kTypeForex ? ListQuotations : ListTrades)(*quote.tape, from, place);
    case tick::AllTrades: return ListAllTrades(quote, from, place);
    case tick::Minutes: return ListMinuteTicks(*quote.tape, from, place);
    case tick::TrialStocks:
    case tick::TrialFutures: return ListTrials(*quote.tape, from, place);
    case tick::OddTrades: return ListTrades(*quote.oddLots, from, place);
    case tick::OddMinutes: return ListMinuteTicks(*quote.oddLots, from, place);
    // Only the price differences of odd lots get here, because HasTicks has turned away all other
    // kinds.
    default: return ListDifferences(quote, from, place);
    }
}
} // namespace house
