/*
 * Averages, over ten days before the given one, a security's turnover divided by its market's. The
 * market's turnovers are kept by board and fetched again only when the day changes, since many
 * securities share them.
 */
#include "exchange/Shares.h"

#include "RvProxy/RvTypes.h"

namespace house
{
namespace
{
constexpr int kDays = 10;

bool HasShare(const Security& security)
{
    const auto isOne = [&](std::initializer_list<int> types) { return std::ranges::count(types, security.type) > 0; };
    return security.origin == Origin::Walk
               ? isOne({kTypeStock, kTypeOtherStock})
               : security.origin == Origin::Basket && isOne({kTypeSectorIndex, kTypeSubIndex, kTypeIndex});
}
} // namespace

double AverageShares::Of(const Model& model, int place, int day)
{
    const Security& security = model.GetListing()[place];
    const int index = model.GetListing().FindMarket(security.board);
    // The market's own index gets 0, like anything HasShare turns down.
    if (!HasShare(security) || place == index) return 0;
    MarketDays& market = markets_[security.board];
    if (market.day != day) market = {day, model.GetTurnovers(index, day - kDays, day - 1)};
    const std::vector<double> own = model.GetTurnovers(place, day - kDays, day - 1);
    // Each day's share counts equally, however busy the market was.
    double sum = 0;
    for (std::size_t i = 0; i < own.size(); ++i)
        sum += own[i] / market.turnovers[i];
    return sum / kDays;
}
} // namespace house
