/*
 * Reckons what is told of Hong Kong's stocks alone, and gives other securities empty answers or
 * leaves them as they are. The session fields are worked out afresh from the day's tape for a
 * given place in the day, first all as unset and then filled by the two auctions and the
 * cooling-off period as far as the day has come. Ratings and the short pages are made from the
 * listing and from the bars of finished days. No state is kept, so a later call can repeat an
 * earlier one.
 */
#include "exchange/HongKong.h"

#include "clock/Calendar.h"
#include "exchange/Auctions.h"
#include "exchange/Brokers.h"
#include "exchange/Companies.h"
#include "exchange/DailyFigures.h"
#include "exchange/Random.h"

#include "RvProxy/Attributes.h"
#include "core/Time.h"

#include <algorithm>

namespace house
{
namespace
{
constexpr int kPages = 2, kColumns = 19, kRows = 2;
constexpr int kMinute = 60'000;

// The numbers of an auction's fields.
struct AuctionFields {
    IntField reference;
    IntField lowest;
    IntField highest;
    IntField price;
    IntField volume;
    IntField difference;
    IntField side;
    double limit; // on both sides of the reference
};
constexpr AuctionFields kOpening{field::OpeningReference,
                                 field::OpeningLowest,
                                 field::OpeningHighest,
                                 field::OpeningPrice,
                                 field::OpeningVolume,
                                 field::OpeningDifference,
                                 field::OpeningSide,
                                 0.15};
constexpr AuctionFields kClosing{field::ClosingReference,
                                 field::ClosingLowest,
                                 field::ClosingHighest,
                                 field::ClosingPrice,
                                 field::ClosingVolume,
                                 field::ClosingDifference,
                                 field::ClosingSide,
                                 0.05};

bool IsStock(const Security& security) { return security.exchange == kExchHK && security.type == kTypeOtherStock; }

// Until its auction is held, these are the figures that it would have now; afterwards the last ones stay.
void TellAuction(Fields& fields, const Tape& tape, int auction, int place, const AuctionFields& to)
{
    const auto& slots = tape.hours->slots;
    // The opening auction shows figures from 30 minutes before its slot, the closing one from the
    // end of the last minute. With trading from 9:30 to 16:00 and a close at 16:08, these are 9:00
    // and 16:00.
    const int begin = auction == 0 ? slots[0].start - 30 * kMinute : slots[auction - 1].End();
    if (place < begin) return;
    // The opening is measured against the tape's reference, the closing against the price of the
    // slot just before it.
    const int reference = auction == 0 ? tape.reference : tape.prices[auction - 1];
    // Capping the place at the start of the auction's slot is what freezes the figures afterwards:
    // each later look repeats the trial of that moment.
    const Trade trial = TrialTrade(tape, auction, std::min(place, slots[auction].start));
    // The chance hangs only on the tape's key and the place of the trial, so quotes told at
    // different times agree as long as the trial is the same.
    const std::uint64_t chance = Mix(tape.key, static_cast<std::uint64_t>(trial.place));
    const int difference = static_cast<int>(Share(chance) * trial.volume / 4);
    fields.Set({to.reference, reference});
    // The limits are rounded inwards, the lowest up and the highest down, so that the steps of the
    // ladder don't widen the band. A reference of 10000 with a limit of 0.15 gives about 8500 to
    // 11500.
    fields.Set({to.lowest, tape.ladder->RoundUp(static_cast<int>(reference * (1 - to.limit)))});
    fields.Set({to.highest, tape.ladder->RoundDown(static_cast<int>(reference * (1 + to.limit)))});
    fields.Set({to.price, trial.price});
    fields.Set({to.volume, trial.volume});
    fields.Set({to.difference, difference});
    fields.Set({to.side, difference == 0 ? 'N' : chance % 2 == 0 ? 'B' : 'S'});
}

// It begins with the first price that is too far from that of five minutes before, once a day.
void TellCoolingOff(Fields& fields, const Tape& tape, int place)
{
    constexpr int kMinutes = 5;
    constexpr double kFar = 0.015, kLimit = 0.1;
    const auto& slots = tape.hours->slots;
    // Slot 0 is the opening auction and the last slot the closing one; neither is compared. The
    // first slot looked at is 6, from 9:35 to 9:36, against slot 1, from 9:30 to 9:31. A slot
    // counts only once it has ended.
    for (int slot = kMinutes + 1; slot < tape.hours->CountSlots() - 1 && slots[slot].End() <= place; ++slot) {
        const int reference = tape.prices[slot - kMinutes];
        // With a reference of 10000 the bound is 150: a move of 100 is passed over, one of 200 up
        // or down starts the period.
        if (std::abs(tape.prices[slot] - reference) < reference * kFar) continue;
        fields.Set({field::CoolingStart, SecondOfDay(slots[slot].End())});
        fields.Set({field::CoolingEnd, SecondOfDay(slots[slot].End() + kMinutes * kMinute)});
        fields.Set({field::CoolingReference, reference});
        fields.Set({field::CoolingLowest, tape.ladder->RoundUp(static_cast<int>(reference * (1 - kLimit)))});
        fields.Set({field::CoolingHighest, tape.ladder->RoundDown(static_cast<int>(reference * (1 + kLimit)))});
        // Stopping here keeps it to one period a day. As the search starts from the morning at
        // each call, it finds the same period again without having to remember it.
        return;
    }
}
} // namespace

Fields SpecialSessionFields(const Quote& quote, int place)
{
    if (!IsStock(*quote.security) || quote.tape->levelVolume == 0) return {};
    Fields fields;
    if (const int payday = GetLatestPayday(*quote.security, ToTradingDay(quote.tape->tradingDate)); payday > 0)
        fields.Set({field::LatestPayday, WriteDay(payday)});
    // Each field of the two ranges is first set to kNoInt, so that a session that has not come yet
    // is told as unset rather than left out. The loops count from the first number to the last, so
    // the fields of a range must keep adjoining numbers. This has to come before the calls that
    // fill in real values.
    for (const auto& [first, last] : {std::pair(field::ClosingReference, field::CoolingHighest),
                                      std::pair(field::OpeningReference, field::OpeningSide)})
        for (int field = first; field <= last; ++field)
            fields.Set({IntField{field}, kNoInt});
    TellAuction(fields, *quote.tape, 0, place, kOpening);
    TellCoolingOff(fields, *quote.tape, place);
    TellAuction(fields, *quote.tape, quote.tape->hours->CountSlots() - 1, place, kClosing);
    return fields;
}

// Two of the latest day and an older one. The last text of each is for machines.
DataTable ListRatings(const Model& model, int security, int today)
{
    constexpr const char* kAdvice[] = {"买入", "增持", "中性", "减持"};
    const Security& stock = model.GetListing()[security];
    const auto close = model.GetDays(security, today - 1, today - 1);
    if (!IsStock(stock) || close.empty()) return {};
    DataTable table;
    for (const int age : {3, 12, 3}) {
        // The row number goes into the chance, because two of the rows have the same age and would
        // otherwise be alike.
        const std::uint64_t chance = Mix(stock.key, table.rows.size() + 1);
        const auto advice = chance % std::size(kAdvice);
        // The target follows the advice: for a close of 100 the four advices give 120, 108, 96 and
        // 84, before rounding to the ladder.
        const double target = close.front().bar.close * (1.2 - 0.12 * static_cast<double>(advice));
        // Dividing by 8 drops the lowest bits, which have already chosen the advice, so the broker
        // doesn't depend on it.
        table.rows.push_back({{kBrokers[chance / 8 % std::size(kBrokers)].name,
                               kAdvice[advice],
                               "目标价",
                               WritePrice(stock, Ladder::Of(stock.ladder).Round(target)),
                               std::to_string(advice)},
                              TradingDayDate(today - age)});
    }
    return table;
}

// --- Short pages

void AddHongKongFacts(FeedSymbol& symbol)
{
    if (symbol.exchange != kExchHK || symbol.type != kTypeOtherStock) return;
    // The size told here must be the one that WriteStockNote lays its text out for; both use
    // kColumns, and the note has a line for each of the kRows.
    for (int page = 1; page <= kPages; ++page)
        symbol.attributes.push_back({attribute::FirstPage + page - 1,
                                     Format(R"(Type="1" V1="%d" V2="0" V3="%d" V4="%d")", page, kColumns, kRows)});
    symbol.relations.push_back({Relation::Strip, "HSI.HK"});
    symbol.benchmarks = {{"HSI.HK", false}};
}

FixPage WriteStockNote(const Model& model, const CString& id, int page)
{
    const int place = model.GetListing().Find(id);
    if (place < 0 || !IsStock(model.GetListing()[place])) return {};
    const Security& stock = model.GetListing()[place];
    std::vector<CString> lines;
    if (page == 1) {
        // Shares are counted in lots: 2,000,000 lots of 500 are 1,000,000,000 shares, written as
        // 10.0 in units of a hundred million.
        lines = {Format("主板 每手 %d 股", stock.lotSize),
                 Format("股本 %.1f 亿股", double(stock.shares) * stock.lotSize / 1e8)};
    } else {
        // Dates are written as YYYYMMDD, so taking off 10000 goes back one year: 20240315 becomes
        // 20230315. Today is left out, as its bar is not finished.
        const int today = GetToday(stock), yearAgo = ToTradingDay(TradingDayDate(today) - 10000);
        int lowest = std::numeric_limits<int>::max(), highest = 0;
        for (const Model::Day& day : model.GetDays(place, yearAgo, today - 1)) {
            lowest = std::min(lowest, day.bar.low);
            highest = std::max(highest, day.bar.high);
        }
        lines = {"52周高 " + WritePrice(stock, highest), "52周低 " + WritePrice(stock, lowest)};
    }
    FixPage note;
    for (const CString& line : lines) {
        // The rows are joined without a line break, so each must fill its 19 columns exactly or
        // the next would begin in the wrong place. Cutting has to come first: a longer line would
        // make the number of blanks negative, and huge once converted.
        const CString cut = MbCut(line, kColumns);
        note.text += cut + CString(static_cast<std::size_t>(kColumns - MbLength(cut)), ' ');
    }
    note.text += ' ';
    return note;
}
} // namespace house
