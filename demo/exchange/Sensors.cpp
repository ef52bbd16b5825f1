/*
 * Watches the busiest stocks of a market minute by minute and sends an alert whenever a sensor's
 * test holds. Begin sends the sensors' names and forgets what was told; each Tell after it looks
 * at the minutes that have ended since the last call. How far each sensor has come is kept by its
 * address in the constant table, which stays the same while the program runs.
 */
#include "exchange/Sensors.h"

#include "clock/Calendar.h"
#include "core/ClockTime.h"
#include "exchange/Alerts.h"
#include "exchange/Market.h"
#include "exchange/Symbols.h"

namespace house
{
namespace
{
constexpr std::size_t kWatched = 80; // stocks of a market
constexpr int kRecent = 10;          // minutes that are told again when the line begins to stand

// Totals add up over the day, so a minute's own volume is a difference; the minute must be 1 or
// later.
int GetVolume(const Tape& tape, int minute) { return tape.totals[minute] - tape.totals[minute - 1]; }
// The mean of the minutes before this one, at least 1 because it is a divisor later.
int GetUsualVolume(const Tape& tape, int minute) { return std::max(tape.totals[minute - 1] / minute, 1); }

// It moves as it did not in the minute before.
bool HasLeaped(const Tape& tape, int minute)
{
    constexpr int kMinutes = 5;
    constexpr double kFar = 0.006;
    // Compares with the price five minutes earlier: from 10000 to 10070 is 0.007 and far enough,
    // in either direction. The first five minutes have nothing to compare with.
    const auto isFar = [&](int last) {
        return last > kMinutes && std::abs(1.0 * tape.prices[last] / tape.prices[last - kMinutes] - 1) >= kFar;
    };
    return isFar(minute) && !isFar(minute - 1);
}

bool IsBusy(const Tape& tape, int minute)
{
    constexpr int kTimes = 4, kEarliest = 10;
    // With 2000 traded in the 20 minutes before, the usual volume is 100, and 400 are needed.
    return minute > kEarliest && GetVolume(tape, minute) >= kTimes * GetUsualVolume(tape, minute);
}

constexpr Sensor kSensors[] = {
    {"6f1c0a52-7b1e-4d39-9a40-2f6d1c7e0001", "盘中异动", "成交价出现异动", kExchTW, HasLeaped},
    {"6f1c0a52-7b1e-4d39-9a40-2f6d1c7e0002", "爆量追踪", "成交量为平均的数倍", kExchTW, IsBusy},
    {"6f1c0a52-7b1e-4d39-9a40-2f6d1c7e0003", "港股爆量", "成交量为平均的数倍", kExchHK, IsBusy},
};

// Three digits, the length of what is skipped, and the text.
CString MakeNames()
{
    CString sensors;
    for (const Sensor& sensor : kSensors)
        sensors += Format("<Sensor ID=\"%s\" Name=\"%s\"/>", sensor.id, sensor.name);
    // The zero bytes are made by count, since a plain literal would end at the first of them.
    return "002" + CString(4, '\0') + "<ZSMsg Type=\"3\">" + sensors + "</ZSMsg>";
}

// Two digits, the sensor's id, and the alert.
CString MakeAlert(const Sensor& sensor, const Security& symbol, const Tape& tape, int minute)
{
    // Turns whole prices into decimals: with two decimals, 10070 becomes 100.7000.
    const double unit = std::pow(10.0, Ladder::Of(symbol.ladder).Decimals());
    const int volumeUnit = VolumeUnitOf(symbol);
    const int time = ToClock(SecondOfDay(tape.hours->slots[minute].End()));
    const int price = tape.prices[minute], volume = GetVolume(tape, minute);
    return "02" + CString(sensor.id) +
           Format("{\"Symbol\":\"%s\",\"Time\":\"%d-%06d\",\"TriggerTime_ms\":\"%d-%06d000\",\"Price\":%.4f,"
                  "\"PreClose\":%.4f,\"Vol\":%d,\"TotalVol\":%d,\"Ratio\":%.2f,\"BSType\":%d,\"WS\":0,\"Msg\":\"%s\"}",
                  symbol.id,
                  tape.tradingDate,
                  time,
                  tape.tradingDate,
                  time,
                  price / unit,
                  tape.reference / unit,
                  volume * volumeUnit,
                  tape.totals[minute] * volumeUnit,
                  1.0 * volume / GetUsualVolume(tape, minute),
                  price >= tape.reference ? 1 : 2,
                  sensor.message);
}
} // namespace

std::span<const Sensor> ListSensors() { return kSensors; }

void Sensors::Begin(IFeedReceiver& receiver)
{
    // Without this, the next Tell would go on where it stopped instead of repeating the last
    // alerts.
    told_.clear();
    receiver.OnMessage(MsgEvent::Text, MakeNames());
}

void Sensors::Tell(const Model& model, Time now, IFeedReceiver& receiver)
{
    for (const Sensor& sensor : kSensors) {
        const std::vector<int> stocks = ListBusyStocks(model.GetListing(), sensor.exchange, kWatched);
        const int date = Market::TradingDateOf(sensor.exchange), day = ToTradingDay(date);
        // The first stock's hours stand for all, so the list must not be empty and its stocks must
        // share their hours.
        const Hours& hours = Hours::Of(model.GetListing()[stocks.front()].hours);
        const int place = hours.Place(date, now);
        const auto isOver = [place](const Slot& slot) { return slot.End() <= place; };
        const int over = std::min(static_cast<int>(std::ranges::count_if(hours.slots, isOver)), hours.CountSlots() - 1);
        // Takes effect only at the first call after Begin: with 100 minutes over, it starts at 90.
        // Never at 0, as volumes need a minute before.
        const auto [told, isFirst] = told_.try_emplace(&sensor, std::max(over - kRecent, 1));
        // A reference, so that counting here also stores how far the sensor has come.
        for (int& minute = told->second; minute < over; ++minute) {
            for (const int stock : stocks) {
                const auto tape = model.GetTape(stock, day);
                if (sensor.notices(*tape, minute))
                    receiver.OnMessage(MsgEvent::Item, MakeAlert(sensor, model.GetListing()[stock], *tape, minute));
            }
        }
    }
}
} // namespace house
