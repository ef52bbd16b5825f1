/*
 * Collects volumes by price, from the running list of today and from tables of past days.
 * AddTrades reads on from where it stopped, while LoadHistory replaces the history each time.
 * LoadHistory also notes whether the history already contains today, and GetRows needs that to
 * avoid counting the day twice.
 */
#include "tick/prices/PriceVolumes.h"

#include "RvProxy/DataSets.h"
#include "draw/OddShares.h"
#include "kyStock/StockKey.h"

#include <cmath>

void CPriceVolumes::Clear() { *this = {}; }

// They have prices above 0, also those of spreads.
bool CPriceVolumes::AddTrades(const CStockKey& key)
{
    const int count = key.GetTickCurrentIndex(tick::PriceVolumes), before = trades_;
    // A list shorter than what was read has been started over, so today is built again from its
    // first entry.
    if (count < trades_) {
        today_.fnClear();
        trades_ = 0;
    }
    for (; trades_ < count; ++trades_) {
        const auto read = [&](int field) { return key.GetTickField(tick::PriceVolumes, trades_, field); };
        const int price = read(field::Price);
        const double volume = AddOddShares(key, field::Volume, read);
        // Entries without a price or volume are left out but still counted as read.
        if (price > 0 && volume > 0) today_.fnReplaceTick(price, volume);
    }
    return trades_ != before;
}

void CPriceVolumes::LoadHistory(const CStockKey& key)
{
    history_.fnClear();
    const CStockKey::Table dated = key.GetDBData(dataset::DatedPriceVolumes);
    const CStockKey::Table plain = key.GetDBData(dataset::PriceVolumes);
    if (dated->date <= 0 || key.GetTradingDate() == kNoInt) return;
    hasToday_ = dated->date == key.GetTradingDate();

    const double scale = std::pow(10, key.GetDecimalPt()), unit = std::max(key.GetField(field::VolumeUnit), 1);
    // Half is added because the product can fall just short: 1.15 times 100 is 114.99..., which
    // would be cut to 114.
    const auto toPrice = [scale](const CString& text) { return static_cast<int>(ToDouble(text) * scale + 0.5); };
    for (const DataRow& row : (hasToday_ ? dated : plain)->rows) {
        if (row.texts.size() < 2) continue;
        const int price = toPrice(row.texts[0]);
        // The third and fourth texts are the low and high of a range; without both, the row stands
        // for its one price.
        const bool isRange = row.texts.size() >= 4;
        const CSession session{.price = price,
                               .low = isRange ? toPrice(row.texts[2]) : price,
                               .high = isRange ? toPrice(row.texts[3]) : price,
                               .volume = ToDouble(row.texts[1]) / unit};
        if (price > 0) history_.fnAddRange(session);
    }
}

CSessionArray CPriceVolumes::GetRows(Period period) const
{
    if (period == Period::OneDay) return today_;
    CSessionArray rows = history_;
    if (!hasToday_) rows.fnAppendArray(today_);
    return rows;
}

int CPriceVolumes::GetZoomCapacity(int zoom)
{
    // Doubles with each step: zoom 1 shows 10 rows, zoom 5 shows 160. Zoom 6 and values out of
    // range, 0 included, give 320.
    constexpr int kLeast = 10, kMost = 320;
    return zoom >= 1 && zoom < kMostZoom ? kLeast << (zoom - 1) : kMost;
}

int CPriceVolumes::FindFittingZoom(int rows)
{
    int zoom = 1;
    // 45 rows need zoom 4, with 80. More than 320 rows stop at kMostZoom.
    while (zoom < kMostZoom && GetZoomCapacity(zoom) < rows)
        ++zoom;
    return zoom;
}
