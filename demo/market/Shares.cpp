/*
 * Averages a security's part in its market's turnover over the last ten days before the given one.
 */
#include "market/Shares.h"

#include "RvProxy/RvTypes.h"

namespace house
{
namespace
{
constexpr int kDays = 10;

// Only two boards count, with their sector indices and the stocks whose origin is Walk.
bool HasShare(const Security& security)
{
    if (security.board != 'T' && security.board != 'O') return false;
    return security.type == kTypeSectorIndex || security.type == kTypeSubIndex ||
           (security.type == kTypeStock && security.origin == Origin::Walk);
}
} // namespace

double AverageShares::Of(const Model& model, int place, int day)
{
    const Security& security = model.GetListing()[place];
    if (!HasShare(security)) return 0;
    MarketDays& market = markets_[security.board];
    // The market's turnovers are kept for each board and fetched again when the day changes, since
    // many securities share them.
    if (market.day != day) {
        const int index = model.GetListing().Find(security.board == 'O' ? "OTC.TW" : "TSE.TW");
        market = {day, model.GetTurnovers(index, day - kDays, day - 1)};
    }
    const std::vector<double> own = model.GetTurnovers(place, day - kDays, day - 1);
    double sum = 0;
    for (std::size_t i = 0; i < own.size(); ++i)
        sum += own[i] / market.turnovers[i];
    return sum / kDays;
}
} // namespace house
