/*
 * Collects the tapes and sums from which one symbol's quote is told. Sums over a market or over
 * the options of an underlying are kept in the maker and made anew when the day changes, so
 * reusing one maker saves work. The quote keeps a pointer into the model's listing, which
 * therefore has to outlive it.
 */
#include "exchange/QuoteMaker.h"

#include "exchange/Companies.h"

#include "RvProxy/RvTypes.h"

namespace house
{
namespace
{
// Of a market's index. -1: there is none.
int FindNearestFuture(const Listing& listing, const Security& index)
{
    if (index.type != kTypeMarketIndex) return -1;
    const auto nearest = std::ranges::find_if(listing.All(), [&](const Security& each) {
        // Compares addresses, so index must be a reference into this same listing; a copy would
        // match nothing.
        return each.exchange == kExchTF && each.origin == Origin::Future && each.contract == 1 &&
               &listing[each.underlying] == &index;
    });
    return nearest == listing.All().end() ? -1 : static_cast<int>(nearest - listing.All().begin());
}
} // namespace

Quote QuoteMaker::Make(const Model& model, int place)
{
    const Listing& listing = model.GetListing();
    const Security& security = listing[place];
    const int day = GetToday(security);
    const bool isIndex = security.origin == Origin::Basket;
    Quote quote{.security = &security, .tape = model.GetTape(place, day), .oddLots = model.GetOddLots(place, day)};
    if (security.exchange == kExchTF && security.underlying >= 0) {
        quote.underlying = model.GetTape(security.underlying, day);
        quote.interest = GetOpenInterest(model, place, day);
    }
    if (security.exchange == kExchTF && security.origin == Origin::Future) quote.opposite = quote.underlying;
    if (security.type == kTypeSectorIndex || security.type == kTypeSubIndex)
        quote.underlying = model.GetTape(listing.FindMarket(security.board), day);
    if (const int future = FindNearestFuture(listing, security); future >= 0)
        quote.opposite = model.GetTape(future, GetToday(listing[future])); // whose day begins in the afternoon before
    if (isIndex) quote.market = indices_[security.key].Get(model, place, day);
    // Days are numbered by trading days, so one less skips weekends and holidays.
    quote.yesterdayVolume = model.GetVolume(place, day - 1);
    quote.averageShare = shares_.Of(model, place, day);
    if (security.type == kTypeOption || security.type == kTypeOptionSpot) {
        // An option uses the sums of its underlying, so the strikes on one index share a single
        // entry.
        const int spot = security.type == kTypeOption ? security.underlying : place;
        quote.options = options_[spot].Get(model, spot, day);
    }
    // A payday of 0 means there is none, and front() would then have nothing to return.
    if (const int payday = IsCompany(security) ? GetLatestPayday(security, day) : 0)
        quote.latestDividend = GetCash(model, place, model.GetDividends(place, payday, payday).front());
    if (IsFund(security)) quote.netValue = model.GetTape(security.netValue, day);
    if (IsCompany(security) || IsFund(security) || isIndex) quote.earlierCloses = GetEarlierCloses(model, place, day);
    return quote;
}
} // namespace house
