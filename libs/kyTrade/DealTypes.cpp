/*
 * Translates kinds of deals to trade types, market masks and view groups through one constant
 * table, which is read in both directions. Find serves the four functions that start from a deal;
 * GetDealType searches the same rows by trade type. Symbol types go through a switch of their own.
 * Input that matches nothing gets a fallback value, not an error.
 */
#include "kyTrade/DealTypes.h"

#include "RvProxy/RvTypes.h"

namespace
{
struct Deal {
    Lm_DEAL deal;
    Lm_TT type;
    unsigned mask;
    int views;
};
constexpr int kOtherViews = 14;
// The order matters: GetDealType takes the first row with a type, so Lm_TT::Futures gives Futures
// and not AlternativeFutures further down.
constexpr Deal kDeals[] = {
    {Lm_DEAL::Stock, Lm_TT::Regular, support::Securities, 0},
    {Lm_DEAL::Futures, Lm_TT::Futures, support::Futures, 1},
    {Lm_DEAL::Option, Lm_TT::Options, support::Options, 1},
    {Lm_DEAL::OptionM, Lm_TT::OptionCombination, support::Combinations, 1},
    {Lm_DEAL::Overseas, Lm_TT::Overseas, support::Overseas, 9},
    {Lm_DEAL::Emerging, Lm_TT::Emerging, support::Emerging, 11},
    {Lm_DEAL::FuturesM, Lm_TT::FuturesSpread, support::Futures, 1},
    {Lm_DEAL::AlternativeFutures, Lm_TT::Futures, support::Futures, kOtherViews},
    {Lm_DEAL::AlternativeOption, Lm_TT::Options, support::Options, kOtherViews},
};

Deal Find(Lm_DEAL deal)
{
    const auto found = std::ranges::find(kDeals, deal, &Deal::deal);
    // OddLot has no row, for instance: it gets mask 0 and views 14.
    return found != std::end(kDeals) ? *found : Deal{Lm_DEAL::None, Lm_TT::None, 0, kOtherViews};
}
} // namespace

AccountKind DealKindToMarketGroup(Lm_DEAL deal) { return GetAccountKind(Find(deal).type); }
unsigned DealKindToMarketMask(Lm_DEAL deal) { return Find(deal).mask; }
int DealKindToViewMarket(Lm_DEAL deal) { return Find(deal).views; }
Lm_TT GetUsualTradeType(Lm_DEAL deal) { return Find(deal).type; }

Lm_DEAL GetDealType(Lm_TT type)
{
    // For stocks the table holds only Regular, so odd lots have to be caught before the search.
    if (IsInLots(type) || IsOddLot(type)) return Lm_DEAL::Stock;
    const auto found = std::ranges::find(kDeals, type, &Deal::type);
    return found != std::end(kDeals) ? found->deal : Lm_DEAL::None;
}

Lm_DEAL SymbolTypeToTradeType(int symbolType, int subType)
{
    constexpr int kSpread = 1;
    switch (symbolType) {
    case kTypeStock: return Lm_DEAL::Stock;
    case kTypeFuture: return subType == kSpread ? Lm_DEAL::FuturesM : Lm_DEAL::Futures;
    case kTypeOption: return Lm_DEAL::Option;
    case kTypeEmergingStock: return Lm_DEAL::Emerging;
    case kTypeOtherStock: return Lm_DEAL::Overseas;
    default: return Lm_DEAL::None;
    }
}
