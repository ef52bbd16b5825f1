/*
 * Answers the brokerage side's questions about prices from the same model that the market shows. A
 * pit, meaning a code, a venue and a date, is first resolved to a security and its tape;
 * quotations and past trades are then read from that tape. Inside the model prices are whole
 * ladder units and volumes are lots, and both are converted on the way out, by unit and lot.
 * Nothing is stored here between calls.
 */
#include "exchange/MarketPrices.h"

#include "clock/Calendar.h"
#include "exchange/Quotes.h"
#include "exchange/Symbols.h"

#include "RvProxy/RvTypes.h"
#include "core/Time.h"

namespace house
{
namespace
{
// What one of the ladder's units is worth.
Money UnitOf(const Ladder& ladder)
{
    // Money counts thousandths: with two decimals a price of 310'00 units is 31'000 * 10 =
    // 310'000. Ladders with more than three decimals are treated as having three.
    constexpr Money kUnits[] = {1000, 100, 10, 1};
    return kUnits[std::min(ladder.Decimals(), 3)];
}

std::optional<Product> ProductOf(const Security& security)
{
    switch (security.type) {
    case kTypeStock:
        // A fund's net value has the type of a stock, but can't be ordered.
        if (security.subType == kSubDerivedSide) return {};
        return security.IsWarrant() ? Product::Warrant : security.subType == kSubFund ? Product::Fund : Product::Stock;
    case kTypeEmergingStock: return Product::EmergingStock;
    case kTypeFuture: return Product::Future;
    case kTypeOption: return Product::Option;
    case kTypeOtherStock: return Product::HongKongStock;
    default: return {};
    }
}

// A future has several names, but is ordered under one.
bool IsOrdered(const Security& security)
{
    // Of the names of one January future only TXFN01 passes, being its own orderedAs; TXF01 and
    // FITXN*1 don't. An empty orderedAs means that there is just one name.
    return ProductOf(security) && (security.orderedAs.empty() || security.orderedAs == security.Code());
}

// Only for what IsOrdered lets through, as the product is taken without a check.
Instrument ToInstrument(const Listing& listing, const Security& security)
{
    Instrument instrument{.code = CString(security.Code()), .name = security.name, .product = *ProductOf(security)};
    if (security.exchange == kExchTF) {
        instrument.multiplier = MultiplierOf(security.product);
        instrument.family = security.product;
    } else {
        instrument.lotSize = security.lotSize;
        instrument.isOverTheCounter = security.board == 'O';
        // Only warrants go on from here, to share the terms below with futures and options.
        if (!security.IsWarrant()) return instrument;
        // In millionths: 0.05 becomes 50'000. Rounding matters, as a binary fraction may lie just
        // below the number meant.
        instrument.ratio = static_cast<int>(std::lround(security.ratio * 1e6));
    }
    const Security& underlying = listing[security.underlying];
    instrument.underlying = underlying.id;
    instrument.expiry = TradingDayDate(security.expiry);
    // A strike is in the decimals of the underlying, so the unit comes from that ladder and not
    // from the security's own.
    instrument.strike = security.strike * UnitOf(Ladder::Of(underlying.ladder));
    instrument.isCall = security.isCall;
    return instrument;
}

// A pit's trades, and what their numbers mean.
struct Found {
    // Keeps alive the listing that security points into.
    std::shared_ptr<const Model> model;
    const Security* security = nullptr;
    std::shared_ptr<const Tape> tape; // null: there is no such pit
    Money unit = 0;
    int lot = 1;
    int place = -1; // in the listing
};

// What has ended since is found in the listing of its day.
Found FindPit(Market& market, const Pit& pit)
{
    const char* const suffix = pit.venue == Venue::Taiwan ? ".TW" : pit.venue == Venue::Futures ? ".TF" : ".HK";
    const int day = ToTradingDay(pit.date);
    auto model = market.GetModel();
    int place = model->GetListing().Find(pit.code + suffix);
    // Codes of futures carry a month but no year, so the one listed today may be a later contract
    // than the one traded on that date. Its listedFrom tells them apart.
    if (place < 0 || model->GetListing()[place].listedFrom > day) {
        model = market.GetModelOf(pit.date);
        place = model->GetListing().Find(pit.code + suffix);
    }
    if (place < 0 || !IsOrdered(model->GetListing()[place])) return {};
    const Security& security = model->GetListing()[place];
    return {.model = model,
            .security = &security,
            .tape = pit.isOddLots ? model->GetOddLots(place, day) : model->GetTape(place, day),
            .unit = UnitOf(Ladder::Of(security.ladder)),
            .lot = pit.isOddLots || pit.venue == Venue::Futures ? 1 : security.lotSize,
            .place = place};
}

std::vector<Offer> ToOffers(const std::array<Level, kLevels>& levels, const Found& found)
{
    std::vector<Offer> offers;
    for (const auto& [price, volume] : levels) {
        // Levels without volume are left out, so fewer than kLevels offers may come back.
        if (volume > 0) offers.push_back({price * found.unit, volume * found.lot});
    }
    return offers;
}

// A night session begins on the trading day before, and ends on the morning after that one.
Time ToTime(int date, int place)
{
    constexpr int kDay = 24 * 60 * 60'000;
    constexpr int kMorning = 8 * 60 * 60'000;
    // Place counts milliseconds from midnight of the trading date. For an ordinary Monday, nine
    // hours before 0 is Friday 15:00, and two hours after it is Saturday 02:00, not Monday.
    if (place >= kMorning) return {date, place};
    const int before = TradingDayDate(ToTradingDay(date) - 1);
    return place < 0 ? Time{before, place + kDay} : Time{AddDays(before, 1), place};
}
} // namespace

bool Quotation::IsOnLadder(Money price) const
{
    const Money unit = UnitOf(*ladder);
    // The range is checked before the cast, which would otherwise cut a large price down to one
    // that might look valid.
    return price % unit == 0 && price / unit <= INT32_MAX && ladder->IsValid(static_cast<int>(price / unit));
}

std::optional<Quotation> MarketPrices::GetQuotation(const Pit& pit, Time now)
{
    const Found found = FindPit(market_, pit);
    if (!found.tape) return {};
    const auto& model = found.model;
    const Tape& tape = *found.tape;
    const int place = tape.hours->Place(pit.date, now);
    const Trade last = tape.Until(place).last;
    Quotation quotation{.instrument = ToInstrument(model->GetListing(), *found.security),
                        .ladder = tape.ladder,
                        .reference = tape.reference * found.unit,
                        .highest = tape.limitUp * found.unit,
                        .lowest = tape.limitDown * found.unit,
                        .last = (last.price != 0 ? last.price : tape.reference) * found.unit,
                        .isHalted = found.security->IsHalted(ToTradingDay(pit.date))};
    // Outside continuous trading both sides stay empty.
    if (tape.IsContinuous(place)) {
        // The very book that the customer sees; odd lots change theirs together with the board lots.
        const Quote shown{.tape = model->GetTape(found.place, ToTradingDay(pit.date))};
        const Book book = tape.GetBook(last, BookNumber(shown, place));
        quotation.bids = ToOffers(book.bids, found);
        quotation.asks = ToOffers(book.asks, found);
    }
    if (pit.venue == Venue::Futures) {
        const auto origin = model->GetTape(found.security->underlying, ToTradingDay(pit.date));
        // Taken at the same moment as the future's own price, and in the unit of the underlying's
        // ladder.
        quotation.underlying = origin->PriceAt(place) * UnitOf(*origin->ladder);
    }
    return quotation;
}

std::vector<Print> MarketPrices::FindPrints(const Pit& pit, const PrintSearch& search)
{
    // The names are bound by position, so they have to follow the order of the fields in Found.
    const auto [model, security, tape, unit, lot, place] = FindPit(market_, pit);
    if (!tape) return {};
    const int begin = tape->hours->Place(pit.date, search.after);
    const int end = tape->hours->Place(pit.date, search.until);

    std::vector<Print> prints;
    int wanted = search.volume;
    for (int slot = std::max(tape->SlotAt(begin), 0), last = tape->SlotAt(end); slot <= last; ++slot) {
        const Bar bar = tape->GetBar(slot);
        // Orders wait for hours, and most minutes are far off.
        if (bar.high * unit < search.lowest || bar.low * unit > search.highest) continue;
        std::vector<Trade> trades;
        tape->ListTrades(slot, trades);
        for (const Trade& trade : trades) {
            const Money price = trade.price * unit;
            // The start is left out and the end counts, so searches that follow on from each other
            // don't report a trade twice.
            if (trade.place <= begin || trade.place > end || price < search.lowest || price > search.highest) continue;
            prints.push_back({price, trade.volume * lot, ToTime(pit.date, trade.place)});
            wanted -= prints.back().volume;
            // Checked after the print is added, so the last one may overshoot: 3'000 wanted and
            // trades of 2'000 give two prints. Even a search for no volume returns its first
            // match.
            if (wanted <= 0) return prints;
        }
    }
    return prints;
}

Money MarketPrices::GetClose(const CString& underlying, int date)
{
    const auto model = market_.GetModel();
    const int place = model->GetListing().Find(underlying);
    // An unknown underlying gives 0 rather than an error.
    if (place < 0) return 0;
    return model->GetClose(place, ToTradingDay(date)) * UnitOf(Ladder::Of(model->GetListing()[place].ladder));
}

std::vector<Instrument> MarketPrices::ListContracts()
{
    const auto model = market_.GetModel();
    std::vector<Instrument> contracts;
    for (const Security& security : model->GetListing().All()) {
        // Tells by the last character of the code, which must not be empty: TXFN01 passes.
        const bool isDated = std::isdigit(static_cast<unsigned char>(security.Code().back()));
        if (security.exchange == kExchTF && IsOrdered(security) && isDated && security.week == 0)
            contracts.push_back(ToInstrument(model->GetListing(), security));
    }
    return contracts;
}
} // namespace house
