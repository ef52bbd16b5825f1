/*
 * Lets a chart written for whole lots draw odd ones, by translating the kind of series and a few
 * fields before it asks CTickSource. The index and both field readers go through the same
 * MapSeries, so an entry counted in one series is also read from that series.
 */
#include "tick/oddlots/OddLotSource.h"

namespace
{
constexpr int kNoSeries = 0;

int MapSeries(int kind)
{
    switch (kind) {
    case tick::Trades: return tick::OddTrades;
    case tick::Minutes: return tick::OddMinutes;
    // The swap works both ways, so a chart that asks for odd minutes gets those of the whole lots.
    case tick::OddMinutes: return tick::Minutes;
    case tick::OddPriceDifference: return kind;
    default: return kNoSeries; // the marks of the exchange are for trades in whole lots
    }
}
} // namespace

int COddLotSource::GetField(int field) const
{
    const int whole = CTickSource::GetField(field);
    switch (field) {
    case field::State: {
        // They are matched by auction all day: that is nothing to tell.
        const int state = CTickSource::GetField(field::OddState);
        // States are character codes, so '5' becomes '0', not the number 0, while '2' stays as it
        // is.
        return state >= '4' && state <= '6' ? '0' : state;
    }
    case field::MatchDelayed: return CTickSource::GetField(field::OddMatchDelayed);
    case field::LimitUp: return std::max(whole, CTickSource::GetField(field::OddLimitUp));
    case field::LimitDown: {
        const int odd = CTickSource::GetField(field::OddLimitDown);
        // A missing limit of 0 would always win the minimum, though it does no harm in the maximum
        // above: 90 and 0 give 90, 90 and 88 give 88.
        return odd > 0 ? std::min(whole, odd) : whole;
    }
    default: return whole;
    }
}

int COddLotSource::GetTickCurrentIndex(int kind) const
{
    const int series = MapSeries(kind);
    return series == kNoSeries ? 0 : CTickSource::GetTickCurrentIndex(series);
}

int COddLotSource::GetTickField(int kind, int entry, int field) const
{
    return CTickSource::GetTickField(MapSeries(kind), entry, field);
}

double COddLotSource::GetDoubleTickField(int kind, int entry, int field) const
{
    return CTickSource::GetDoubleTickField(MapSeries(kind), entry, field);
}

std::shared_ptr<const CTickSource> COddLotSource::Copy() const
{
    // The copy has to be of this class again, or its kinds and fields would no longer be
    // translated.
    return std::make_shared<const COddLotSource>(CopyKey());
}
