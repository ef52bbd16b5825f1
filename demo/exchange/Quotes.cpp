/*
 * Turns a gathered quote and a moment of its day into fields, tick lists and order lists.
 * AllFields sums the day up to that moment once and passes the result to the functions for trades
 * and for the book, while odd lots bring a tape and sums of their own. Nothing is remembered
 * between calls: what is made up here is drawn from the tape's key with a place, a price or a book
 * number, so asking again gives the same answer. Places are milliseconds from midnight of the
 * trading day and are negative on the evening before.
 */
#include "exchange/Quotes.h"

#include "clock/Calendar.h"
#include "core/ClockTime.h"
#include "exchange/AfterHours.h"
#include "exchange/Auctions.h"
#include "exchange/Bills.h"
#include "exchange/Blocks.h"
#include "exchange/Brokers.h"
#include "exchange/Companies.h"
#include "exchange/Curves.h"
#include "exchange/DailyFigures.h"
#include "exchange/Digest.h"
#include "exchange/HongKong.h"
#include "exchange/Random.h"
#include "exchange/Statistics.h"
#include "exchange/Symbols.h"
#include "exchange/TradeLists.h"
#include "exchange/Valuation.h"

#include "RvProxy/BlockTrades.h"
#include "RvProxy/RvTypes.h"
#include "core/Time.h"
#include "kyStock/StockAttr.h"

#include <cmath>

namespace house
{
namespace
{
constexpr int kBookLife = 2000; // milliseconds until the orders behind the best prices have changed
constexpr int kDay = 86'400'000;

// A figure that does not exist yet goes out as kNoInt, so that it cannot be taken for a real 0.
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

// Only one symbol carries the digest. Its kind 11 leads to tick::Trades; another kind or another
// symbol gives 0, which the callers read as "not from the digest".
int OfDigest(const Quote& quote, int kind)
{
    if (quote.security->id != "TSEADV.TW") return 0;
    const auto shown = std::ranges::find(kDigest, kind, &std::pair<int, int>::first);
    return shown == kDigest.end() ? 0 : shown->second;
}

// Goes by the exchange alone, so an index listed there counts as well. Callers that mean contracts
// also test the level volume or the origin.
bool IsDerivative(const Security& security) { return security.exchange == kExchTF; }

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

// In money. Yesterday's close before the first trade.
double LastPriceOf(const Tape& tape, const DaySoFar& day)
{
    // Tape prices are whole numbers in the ladder's smallest decimal: with two decimals, 12350 is
    // 123.50.
    return (day.bar.trades > 0 ? day.last.price : tape.reference) * std::pow(10, -tape.ladder->Decimals());
}

// What orders for a spread between two months would do in this one.
Fields DerivedFields(const Book& book)
{
    // Taken from the second best prices with a quarter of their volume. The division drops the
    // remainder, so 10 becomes 2 and 3 becomes 0.
    const Level &bid = book.bids[1], &ask = book.asks[1];
    return {{field::DerivedBidPrice, bid.price},
            {field::DerivedBidVolume, bid.volume / 4},
            {field::DerivedAskPrice, ask.price},
            {field::DerivedAskVolume, ask.volume / 4}};
}

// The book goes on behind its best prices.
Ticks ListOrdersByPrice(const Quote& quote, const Book& book)
{
    constexpr int kPrices = 25;
    const Tape& tape = *quote.tape;
    Ticks ticks;
    const auto add = [&](const std::array<Level, kLevels>& levels, char side, int worst, auto next) {
        int price = 0;
        const auto tell = [&](int volume) {
            ticks.Add({{field::Price, price}, {field::Volume, volume}, {field::QueueSide, side}});
        };
        for (const Level& level : levels) {
            // A level without a price ends this side of the book, and then nothing is made up
            // behind it either.
            if (level.price == 0) return;
            price = level.price;
            tell(level.volume);
        }
        // The limit is tested before the step, so the limit price itself is still listed, but
        // nothing beyond it. Where no lower limit is set, the count of prices or the check for a
        // price of 0 ends the loop.
        for (int more = kLevels; more < kPrices && price != worst; ++more) {
            price = next(price);
            if (price <= 0) return;
            // The volume depends on the tape's key and the price only, so a price deep in the book
            // shows the same volume in each call. The 1 in front keeps a row from being empty.
            tell(1 + static_cast<int>(tape.levelVolume *
                                      Between(Mix(tape.key, static_cast<std::uint64_t>(price)), 0.1, 1.4)));
        }
    };
    add(book.bids, '0', tape.limitDown, [&](int price) { return tape.ladder->Down(price); });
    add(book.asks, '1', tape.limitUp, [&](int price) { return tape.ladder->Up(price); });
    return ticks;
}

// Where each of the last minutes went: "UUED".
CString TrendOf(const Tape& tape, int place)
{
    constexpr int kMinutes = 12;
    CString trend;
    const int running = tape.SlotAt(place);
    // The running minute is left out because its price may still change, and slot 0 because it has
    // no predecessor. In slot 5 the trend has four letters, for slots 1 to 4; from slot 13 on it
    // has twelve.
    for (int slot = std::max(running - kMinutes, 1); slot < running; ++slot) {
        const int step = tape.prices[slot] - tape.prices[slot - 1];
        trend += step > 0 ? 'U' : step < 0 ? 'D' : 'E';
    }
    return trend;
}

// QuoteMaker gives earlier closes only to companies, funds and indices. This test keeps other
// symbols away from the sums that divide by those closes.
bool HasHistory(const Quote& quote) { return quote.earlierCloses.front() > 0; }
bool IsCompany(const Quote& quote) { return HasHistory(quote) && IsCompany(*quote.security); }

double InCurrency(const Quote& quote, int price) { return price * std::pow(10, -quote.tape->ladder->Decimals()); }

ShareFacts FactsOfShare(const Quote& quote)
{
    // The position of last year's final close in the list that GetEarlierCloses fills. Reordering
    // that list means changing this number.
    constexpr int kLastYear = 4;
    return FactsOfShare(*quote.security, InCurrency(quote, quote.earlierCloses[kLastYear]));
}

Fields CompanyFields(const Quote& quote)
{
    const ShareFacts share = FactsOfShare(quote);
    return {{field::EarningsPerShare, share.earnings},
            {field::AssetsPerShare, share.assets},
            {field::Dividend, share.dividend},
            {field::LatestDividend, quote.latestDividend}};
}

Fields ValuationFields(const Quote& quote, int price)
{
    Fields fields;
    if (quote.security->shares > 0) {
        // Shares are counted in lots, and the product is made in double so that it cannot overflow
        // an int. A million lots of 1000 at a price of 50 make 5e10, which is told as 500 hundred
        // millions.
        const double shares = static_cast<double>(quote.security->shares) * quote.security->lotSize;
        fields.Set({field::MarketValue, shares * InCurrency(quote, price) / 1e8});
    }
    // A company that earns nothing or loses money gets no ratio, which also avoids dividing by 0.
    if (const double earnings = IsCompany(quote) ? FactsOfShare(quote).earnings : 0; earnings > 0) {
        for (const RealField& field : {field::PriceEarnings, field::PriceEarningsRatio})
            fields.Set({field, InCurrency(quote, price) / earnings});
    }
    // The periods follow the order of GetEarlierCloses. The change is in hundredths of a percent:
    // a price of 10500 against a close of 10000 gives 500, that is 5.00%.
    for (int period = 0; const int close : quote.earlierCloses)
        fields.Set({::Level(field::WeekChangeRatio, period++),
                    static_cast<int>(std::lround(10'000.0 * (price - close) / close))});
    return fields;
}

// An exchange rate is what a bank bids, and it asks a little more.
void TellQuotation(const Tape& tape, const Trade& trade, const auto& use)
{
    constexpr const char* kBanks[] = {"晟岳银行", "和昀银行", "岭盛银行", "凯澄银行"};
    const std::uint64_t chance = Mix(tape.key, static_cast<std::uint64_t>(trade.place));
    use({{field::Time, SecondOfDay(trade.place)},
         {field::Price, trade.price},
         {field::BestBid, trade.price},
         {field::BestAsk, tape.ladder->Up(trade.price, 2 + static_cast<int>(Share(chance) * 4))},
         {field::Bank, kBanks[chance % std::size(kBanks)]},
         {field::Volume, trade.volume},
         {field::TotalVolume, trade.total}});
}

Ticks ListQuotations(const Tape& tape, int from, int place)
{
    Ticks ticks;
    ForEachTrade(tape, from, place, [&](const Trade& trade, int) {
        TellQuotation(tape, trade, [&](std::initializer_list<FieldValue> values) { ticks.Add(values); });
    });
    return ticks;
}

Ticks ListMinuteTicks(const Tape& tape, int from, int place)
{
    Ticks ticks;
    const std::vector<Minute> minutes = ListMinutes(tape, place);
    // Here from counts the rows to skip. Minutes without a trade have no row, so it is not a slot
    // number.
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

// Each with its distance from the last trade of whole lots.
Ticks ListOddTrades(const Quote& quote, int from, int place)
{
    Ticks ticks;
    const double unit = std::pow(10, -quote.tape->ladder->Decimals());
    ForEachTrade(*quote.oddLots, from, place, [&](const Trade& trade, int) {
        // The whole lots' price at the moment of the odd trade, not the newest one, so a row keeps
        // its distance when it is listed again later. An odd trade at 100.50 against 100.00 gives
        // 0.50.
        const int whole = quote.tape->PriceAt(trade.place);
        AddTrade(ticks, trade, FieldValue(field::Basis, (trade.price - whole) * unit));
    });
    // Comes after the regular trades because the list runs in order of time.
    AddAfterHoursOddTrade(ticks, quote, from, place);
    return ticks;
}

Ticks ListDifferences(const Quote& quote, int from, int place)
{
    Ticks ticks;
    int number = 0;
    const double unit = std::pow(10, -quote.tape->ladder->Decimals());
    for (int slot = 1; slot < quote.tape->hours->CountSlots(); ++slot) {
        const int end = quote.tape->hours->slots[slot].End();
        if (end > place) break;
        const Bar odd = quote.oddLots->GetBar(slot);
        // The counter moves only for minutes with odd trades, since the first condition cuts the
        // second one off. So from skips rows already told, not slots, and the numbering holds from
        // call to call.
        if (odd.trades == 0 || number++ < from) continue;
        ticks.Add({{field::Time, SecondOfDay(end)}, {field::Basis, (odd.close - quote.tape->PriceAt(end)) * unit}});
    }
    return ticks;
}
} // namespace

// In an auction the orders stand around its likely price.
Book BookAt(const Tape& tape, const Trade& last, int place, int number)
{
    // Negative outside auctions. During one, the last trade says nothing about where orders stand,
    // so the trial trade takes its place as the middle of the book.
    const int auction = AuctionAt(tape, place);
    return tape.GetBook(auction >= 0 ? TrialTrade(tape, auction, place) : last, number);
}

double TurnoverOf(const Security& security, const Tape& tape, const DaySoFar& day)
{
    // Without a level volume the symbol has no book, and its volume is itself money in units of
    // ten thousand: 250 stands for 2,500,000.
    if (tape.levelVolume == 0) return day.bar.volume * 10'000.0;
    return day.amount * UnitsOf(security) * std::pow(10, -tape.ladder->Decimals());
}

EarlierCloses GetEarlierCloses(const Model& model, int place, int day)
{
    // The order is fixed: 5, 20, 60 and 120 trading days ago, the end of last year, and the same
    // date a year ago. ValuationFields numbers its periods by it and FactsOfShare picks an entry
    // by position. Taking 10000 from a yyyymmdd date goes back one year, from 20250314 to
    // 20240314.
    const int last[] = {
        day - 5, day - 20, day - 60, day - 120, EndOfLastYear(day), ToTradingDay(TradingDayDate(day) - 10000)};
    EarlierCloses closes;
    std::ranges::transform(last, closes.begin(), [&](int each) {
        // Never asks for a close before the symbol was listed or before the first day known. For a
        // young symbol several of the longer periods therefore share the same early close.
        return model.GetClose(place, std::max({each, model.GetListing()[place].listedFrom, FirstDay()}));
    });
    return closes;
}

// For a day in 2025 this looks up 20241231.
int EndOfLastYear(int day) { return ToTradingDay((TradingDayDate(day) / 10000 - 1) * 10000 + 1231); }

std::vector<Minute> ListMinutes(const Tape& tape, int until)
{
    // The night session before a trading day belongs to that day, but its clock starts on the
    // evening of the trading day before.
    const int evening = TradingDayDate(ToTradingDay(tape.tradingDate) - 1);
    std::vector<Minute> minutes;
    Bar day;
    // Slot 0 gets no row of its own; its trades go into the first minute. After that the loop
    // header empties the bar at each step, also when a minute is skipped.
    Bar bar = tape.GetBar(0);
    for (int slot = 1; slot < tape.hours->CountSlots() && tape.hours->slots[slot].End() <= until; ++slot, bar = {}) {
        bar.Add(tape.GetBar(slot));
        day.Add(bar);
        if (bar.trades == 0) continue;
        const int end = tape.hours->slots[slot].End();
        const bool isNight = tape.hours->kind == HoursKind::FuturesWithNight && end <= daytime::NightEnds;
        // Places up to 0 lie before midnight and carry the evening's date, later ones the next
        // calendar day. With no holidays between, Monday's night session starts on Friday, and its
        // hours after midnight are dated Saturday, not Monday.
        const int date = !isNight ? tape.tradingDate : end <= 0 ? evening : AddDays(evening, 1);
        minutes.push_back({date, ToClock(SecondOfDay(end)), end, bar, day.trades, day.volume});
    }
    return minutes;
}

// The order of the tests matters, as each relies on the earlier ones having failed. A symbol
// without a book is always '0', and a halted one is '2' whatever the time, before auctions or the
// close are looked at.
char StateOf(const Quote& quote, int place)
{
    const Tape& tape = *quote.tape;
    if (tape.levelVolume == 0) return '0';
    // The tape holds the whole day from the start, so a final total of 0 tells already in the
    // morning that nothing will trade.
    if (tape.totals.back() == 0) return '2';
    if (place < tape.hours->slots.front().start) return AuctionAt(tape, place) == tape.opening ? '4' : '0';
    // A delayed opening ends with the first trade: the state stays '7' as long as the total up to
    // the present slot is 0.
    if (quote.security->isDelayed && tape.totals[std::max(tape.SlotAt(place), 0)] == 0) return '7';
    if (place >= tape.hours->slots.back().start) return IsDerivative(*quote.security) ? '1' : '0';
    const int auction = AuctionAt(tape, place);
    // An auction for the last slot is the closing one and gives '6'; others give '4'. The last
    // slot itself has not begun here, as the test above has dealt with that.
    return auction < 0 ? '0' : auction == tape.hours->CountSlots() - 1 ? '6' : '4';
}

// While nobody trades, the orders stay as they were.
int BookNumber(const Quote& quote, int place)
{
    const Tape& tape = *quote.tape;
    const int slot = AuctionAt(tape, place) < 0 ? tape.SlotAt(place) : -1;
    // Within a session the place is held at the end of the slot last begun, so the number stands
    // still in a pause. In an auction it keeps running, since orders still come in.
    if (slot >= 0) place = std::min(place, tape.hours->slots[slot].End());
    const int own = static_cast<int>(tape.key % kBookLife); // not all at once
    // Adding a day keeps the sum positive for evening places, as division rounds towards 0 and
    // would stretch the book around midnight. With an own shift of 500, place 3000 gives 43201,
    // and the number moves on to 43202 at place 3500.
    return (place + own + kDay) / kBookLife;
}

Fields BookFields(const Quote& quote, const Trade& last, int place, int number)
{
    Fields fields;
    const Tape& tape = *quote.tape;
    // Symbols without a book and halted ones get no book fields at all, rather than levels of 0.
    if (tape.levelVolume == 0 || tape.totals.back() == 0) return fields;
    const Book book = BookAt(tape, last, place, number);
    SetLevels(fields, book.bids, field::BidPrice, field::BidVolume);
    SetLevels(fields, book.asks, field::AskPrice, field::AskVolume);
    fields.Set({field::BestBid, book.bids[0].price});
    fields.Set({field::BestAsk, book.asks[0].price});
    fields.Set({field::BestBidVolume, book.bids[0].volume});
    fields.Set({field::BestAskVolume, book.asks[0].volume});
    fields.Set({field::TotalBidVolume, SumOf(book.bids)});
    fields.Set({field::TotalAskVolume, SumOf(book.asks)});
    // Positive when more is bid than offered: 120 against 90 gives 30.
    fields.Set({field::VolumeGap, SumOf(book.bids) - SumOf(book.asks)});
    if (quote.security->origin == Origin::Future && IsDerivative(*quote.security)) fields.Set(DerivedFields(book));
    fields.Set(BlockBookFields(quote, book));
    fields.Set(TrialFields(quote, last, place));
    fields.Set(SpecialSessionFields(quote, place));
    return fields;
}

// Expects the day summed up to the same place. Prices and times are missing until the first trade,
// while volumes start at 0.
Fields TradeFields(const Quote& quote, const DaySoFar& day, int place)
{
    const Tape& tape = *quote.tape;
    const bool isTraded = day.bar.trades > 0;
    Fields fields{{field::InnerVolume, day.innerVolume}, {field::OuterVolume, day.outerVolume}};
    if (quote.market) fields.Set(quote.market->ToFields(place));
    if (quote.security->isWholeMarket && quote.market) fields.Set(quote.market->DivideAmount(place, day.bar.volume));
    if (IsDerivative(*quote.security) && tape.levelVolume > 0) fields.Set(ContractFields(quote, day));
    fields.Set({{field::Open, OrMissing(day.bar.open, isTraded)},
                {field::High, OrMissing(day.bar.high, isTraded)},
                {field::Low, OrMissing(day.bar.low, isTraded)},
                {field::Time, OrMissing(SecondOfDay(day.last.place), isTraded)},
                {field::Price, OrMissing(day.last.price, isTraded)},
                {field::Volume, OrMissing(day.last.volume, isTraded)},
                {field::TotalVolume, day.bar.volume},
                {field::Side, static_cast<int>(day.last.side)},
                {field::PriceBefore, day.before}});
    // An order form needs some price even before the first trade, so the reference stands in.
    if (tape.levelVolume > 0) fields.Set({field::OrderPrice, isTraded ? day.last.price : tape.reference});
    // Taken as the part of a day's volume that is usually done by this slot. If 3000 are traded
    // when it is 0.25, the day is estimated at 12000. The cap of 2e9 below keeps the result within
    // an int.
    const double usual = Curves::Of(tape.hours->kind).volumes[0][std::max(tape.SlotAt(place), 0)];
    const bool isCounted = day.bar.volume > 0;
    fields.Set(
        {{field::AveragePrice, isCounted ? static_cast<int>(std::lround(day.amount / day.bar.volume)) : kNoInt},
         {field::EstimatedVolume, isCounted ? static_cast<int>(std::min(day.bar.volume / usual, 2e9)) : kNoInt}});
    fields.Set({field::Turnover, TurnoverOf(*quote.security, tape, day)});
    fields.Set({field::Trend, TrendOf(tape, place)});
    if (HasHistory(quote)) fields.Set(ValuationFields(quote, isTraded ? day.last.price : tape.reference));
    if (quote.security->type == kTypeForex && isTraded)
        TellQuotation(tape, day.last, [&](std::initializer_list<FieldValue> values) { fields.Set(Fields(values)); });
    if (quote.options) fields.Set({field::PutCallRatio, quote.options->GetRatio(place).value_or(kNoReal)});
    return fields;
}

// Takes the day by value because the after-hours deal is added to it, and the caller's sums must
// stay as they are.
Fields OddLotFields(const Quote& quote, DaySoFar day, int place)
{
    const Tape& tape = *quote.oddLots;
    if (const auto deal = GetAfterHoursOddTrade(quote, place)) day.Add(*deal);
    const bool isTraded = day.bar.trades > 0;
    // Before the first odd trade there is no price to build a book around, so it stays empty and
    // its prices and volumes are told as 0.
    const Book book = isTraded ? BookAt(tape, day.last, place, BookNumber(quote, place)) : Book();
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
                  {field::OddTurnover, day.amount * std::pow(10, -tape.ladder->Decimals())},
                  {field::OddBidSum, SumOf(book.bids)},
                  {field::OddAskSum, SumOf(book.asks)},
                  {field::OddTime, OrMissing(SecondOfDay(day.last.place), isTraded)},
                  {field::OddSide, static_cast<int>(day.last.side)},
                  {field::OddPriceBefore, day.before},
                  {field::OddState, StateOf(quote, place)}};
    fields.Set(OddTrialFields(tape, place));
    SetLevels(fields, book.bids, field::OddBidPrice, field::OddBidVolume);
    SetLevels(fields, book.asks, field::OddAskPrice, field::OddAskVolume);
    return fields;
}

Fields SpreadFields(const Quote& quote, const DaySoFar& day, const DaySoFar& opposite)
{
    if (!quote.opposite) return {};
    if (day.bar.trades == 0) return {{field::Spread, kNoReal}, {field::Basis, kNoReal}}; // it has no price to compare
    const double ahead = LastPriceOf(*quote.tape, day) - LastPriceOf(*quote.opposite, opposite);
    // The spread is the future less the index, whichever of the two is being quoted, so the sign
    // turns for the index. With the future at 20050 and the index at 20000 both show a spread of
    // 50 and a basis of -50.
    const double spread = IsDerivative(*quote.security) ? ahead : -ahead;
    return {{field::Spread, spread}, {field::Basis, -spread}};
}

// The quote must have a tape, which one for an unlisted symbol lacks, so callers have to check
// that first.
Fields AllFields(const Quote& quote, int place)
{
    const Tape& tape = *quote.tape;
    const DaySoFar day = tape.Until(place);
    Fields fields{{field::State, StateOf(quote, place)},
                  {field::ReferencePrice, tape.reference},
                  {field::LimitUp, tape.limitUp},
                  {field::LimitDown, tape.limitDown},
                  {field::MatchDelayed, quote.security->isDelayed && StateOf(quote, place) == '7' ? '2' : '0'},
                  {field::YesterdayVolume, quote.yesterdayVolume},
                  {field::TrialTime, kNoInt}};
    if (StateOf(quote, place) == '2') fields.Set({field::Remark, "暂停交易"});
    fields.Set(TradeFields(quote, day, place));
    fields.Set(BookFields(quote, day.last, place, BookNumber(quote, place)));
    if (quote.oddLots) {
        fields.Set(OddLotFields(quote, quote.oddLots->Until(place), place));
        fields.Set({field::AfterHoursVolume, GetAfterHoursVolume(quote, place)});
    }
    if (IsCompany(quote)) fields.Set(CompanyFields(quote));
    if (quote.averageShare > 0) fields.Set({field::AverageShare, quote.averageShare});
    if (IsDerivative(*quote.security) && quote.security->origin == Origin::Basket)
        fields.Set({field::TradingDate, static_cast<int>(CTime::FromDate(tape.tradingDate).GetTime())});
    if (quote.security->type == kTypeOptionSpot)
        fields.Set({{field::IndexVolatility, 100 * kIndexVolatility}, {field::OptionVolatility, kIndexVolatility}});
    // Scaled by the fund's own ladder, so the net value's tape has to count in the same decimals.
    if (quote.netValue) fields.Set({field::NetAssetValue, InCurrency(quote, quote.netValue->reference)});
    if (IsDerivative(*quote.security) && tape.levelVolume > 0) {
        fields.Set({field::QuoteDate, tape.tradingDate});
        fields.Set({field::OpenInterest, quote.interest.contracts});
        fields.Set({field::OpenInterestChange, quote.interest.change});
        // The tape knows the final price all day, so it is held back until the last slot begins.
        const bool isSettled = place >= tape.hours->slots.back().start;
        fields.Set({field::SettlementPrice, OrMissing(tape.prices.back(), isSettled)});
    }
    return fields;
}

bool IsNewestOnly(const Quote& quote, int kind) { return OfDigest(quote, kind) != 0; }

// Tests the same groups in the same order as ListTicks. A kind added to one of them must be added
// to the other.
bool HasTicks(const Quote& quote, int kind)
{
    if (IsNewestOnly(quote, kind)) return true;
    if (quote.market && quote.market->HasTicks(kind)) return true;
    if (HasStatistics(quote, kind) || HasLeadingLine(quote, kind) || HasBlockTrades(quote, kind)) return true;
    switch (kind) {
    case tick::Trades:
    case tick::Minutes: return true;
    case tick::AllTrades:
    case tick::Marks: return HasSpecialTrades(quote);
    // An upper limit of 0 means the symbol has no limits, and then no trials are told. The
    // exchange decides which of the two kinds applies.
    case tick::TrialStocks: return quote.tape->limitUp && !IsDerivative(*quote.security);
    case tick::TrialFutures: return quote.tape->limitUp && IsDerivative(*quote.security);
    case tick::OddTrades:
    case tick::OddTrials:
    case tick::OddMinutes:
    case tick::OddPriceDifference: return quote.oddLots != nullptr;
    default: return false;
    }
}

bool HasOrderList(const Quote& quote, int kind)
{
    if (quote.tape->levelVolume == 0) return false;
    if (HasBlockOrders(quote, kind)) return true;
    if (kind == tick::OrdersByPrice) return quote.security->exchange == kExchTW;
    return kind == tick::Brokers && (quote.security->exchange == kExchHK || quote.security->type == kTypeEmergingStock);
}

// Meant for kinds that HasOrderList has accepted. It does not test again, and whatever matches no
// earlier line is answered with broker queues.
Ticks ListOrders(const Quote& quote, int kind, const Trade& last, int place)
{
    if (HasBlockOrders(quote, kind)) return ListBlockOrders(quote, kind, last);
    const int number = BookNumber(quote, place);
    const Book book = BookAt(*quote.tape, last, place, number);
    if (kind == tick::OrdersByPrice) return ListOrdersByPrice(quote, book);
    if (quote.security->type == kTypeEmergingStock) return ListMarketMakers(book, quote.tape->key);
    // The book number is added to the key so that the queues change together with the book. The
    // market makers above get the key alone.
    return ListQueues(book, quote.tape->key + static_cast<std::uint64_t>(number));
}

Ticks ListTicks(const Quote& quote, int kind, int from, int place)
{
    // Also guards the pointers used below: the odd-lot kinds are refused here when there is no
    // odd-lot tape.
    if (!HasTicks(quote, kind)) return {};
    if (const int shown = OfDigest(quote, kind)) return ListDigest(quote, shown, from, place);
    // The first group that knows the kind answers it, so an index's market sums take precedence
    // over its plain tape.
    if (quote.market && quote.market->HasTicks(kind)) return quote.market->ListTicks(kind, from, place);
    if (HasStatistics(quote, kind)) return ListStatistics(quote, kind, from, place);
    if (HasLeadingLine(quote, kind)) return ListLeadingLine(quote, from, place);
    if (HasBlockTrades(quote, kind)) return ListBlockTrades(quote, kind, from, place);
    switch (kind) {
    case tick::Trades:
        // Picks one of three functions with the same parameters, then calls it once.
        return (quote.security->type == kTypeForex ? ListQuotations
                : HasBillDeals(quote)              ? ListBillDeals
                                                   : ListTrades)(*quote.tape, from, place);
    case tick::AllTrades: return ListAllTrades(quote, from, place);
    case tick::Marks: return ListMarks(quote, from, place);
    case tick::Minutes: return ListMinuteTicks(*quote.tape, from, place);
    case tick::TrialStocks:
    case tick::TrialFutures: return ListTrials(*quote.tape, from, place);
    case tick::OddTrades: return ListOddTrades(quote, from, place);
    case tick::OddTrials: return ListOddTrials(quote, from, place);
    case tick::OddMinutes: return ListMinuteTicks(*quote.oddLots, from, place);
    // Only tick::OddPriceDifference gets here, as HasTicks has refused unknown kinds. A kind
    // accepted there without a case here would wrongly end up in this list.
    default: return ListDifferences(quote, from, place);
    }
}
} // namespace house
