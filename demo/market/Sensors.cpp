/*
 * Turns entries of the house's alert lists into text messages for a receiver. Begin sends the
 * names of the sensors and forgets what was told, and each Tell then sends the alerts of every
 * sensor's list from the place kept for it. Begin has to come first on a new line, or the recent
 * alerts would not be repeated there.
 */
#include "market/Sensors.h"

#include "market/Alerts.h"
#include "market/Market.h"
#include "market/Symbols.h"

namespace house
{
namespace
{
constexpr Sensor kSensors[] = {
    {"6f1c0a52-7b1e-4d39-9a40-2f6d1c7e0001", "盘中异动", "AL000001.TW", "成交价出现异动"},
    {"6f1c0a52-7b1e-4d39-9a40-2f6d1c7e0002", "爆量追踪", "AL000135.TW", "成交量为平均的数倍"},
    {"6f1c0a52-7b1e-4d39-9a40-2f6d1c7e0003", "港股爆量", "AL000058.HK", "成交量为平均的数倍"},
};

// Three digits, the length of what is skipped, and the text.
CString MakeNames()
{
    CString sensors;
    for (const Sensor& sensor : kSensors)
        sensors += Format("<Sensor ID=\"%s\" Name=\"%s\"/>", sensor.id, sensor.name);
    // The four zero characters are made with an explicit length, since a literal would end at the
    // first of them.
    return "002" + CString(4, '\0') + "<ZSMsg Type=\"3\">" + sensors + "</ZSMsg>";
}

// Two digits, the sensor's id, and the alert.
CString MakeAlert(const Sensor& sensor, const AlertListItem& item, int date, const Security& symbol)
{
    const double unit = std::pow(10.0, Ladder::Of(symbol.ladder).Decimals());
    const int volumeUnit = VolumeUnitOf(symbol);
    // Seconds of the day become digits: 34,260 gives 93100, printed as 093100.
    const int time = item.time / 3600 * 10'000 + item.time / 60 % 60 * 100 + item.time % 60;
    // A base volume of 0 counts as 1, so that the ratio stays finite.
    const double ratio = static_cast<double>(item.volume) / std::max(item.baseVolume, 1);
    return "02" + CString(sensor.id) +
           Format("{\"Symbol\":\"%s\",\"Time\":\"%d-%06d\",\"TriggerTime_ms\":\"%d-%06d000\",\"Price\":%.4f,"
                  "\"PreClose\":%.4f,\"Vol\":%d,\"TotalVol\":%d,\"Ratio\":%.2f,\"BSType\":%d,\"WS\":0,\"Msg\":\"%s\"}",
                  item.symbol,
                  date,
                  time,
                  date,
                  time,
                  item.price / unit,
                  item.referencePrice / unit,
                  item.volume * volumeUnit,
                  item.totalVolume * volumeUnit,
                  ratio,
                  item.price >= item.referencePrice ? 1 : 2,
                  sensor.message);
}
} // namespace

std::span<const Sensor> ListSensors() { return kSensors; }

void Sensors::Begin(IFeedReceiver& receiver)
{
    told_.clear();
    receiver.OnMessage(MsgEvent::Text, MakeNames());
}

void Sensors::Tell(const Model& model, Time now, IFeedReceiver& receiver)
{
    for (const Sensor& sensor : kSensors) {
        // A list without an entry has not been told since Begin, so it starts at the recent alerts
        // instead of the newest.
        const auto [known, isFirst] = told_.try_emplace(sensor.list);
        if (isFirst) known->second = GetRecentAlerts(model, sensor.list, now);
        for (const AlertListItem& item : ReadAlerts(model, sensor.list, known->second, now)) {
            const int place = model.GetListing().Find(item.symbol);
            // The listing does not know this symbol, and a negative place cannot be used as an
            // index.
            if (place < 0) continue;
            const Security& symbol = model.GetListing()[place];
            const int date = Market::TradingDateOf(symbol.exchange);
            receiver.OnMessage(MsgEvent::Item, MakeAlert(sensor, item, date, symbol));
        }
    }
}
} // namespace house
