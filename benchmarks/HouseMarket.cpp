/*
 * Compares what the house market's model answers at once with the plain way of adding up every
 * trade. One pair covers the quotes of 200 symbols at eleven in the morning, the other the daily
 * bars of one stock. All four bodies share a single model, built at the first call of GetModel,
 * and each body and its baseline ask for the same symbols and days.
 */
#include "benchmarks/Comparison.h"
#include "clock/Calendar.h"
#include "exchange/Quotes.h"

namespace
{
using namespace house;

constexpr int kList = 200;
// In milliseconds since midnight.
constexpr int kMorning = 11 * 3'600'000;
const int kDay = ToTradingDay(20261225);

const Model& GetModel()
{
    static const Model model(1, kDay);
    return model;
}

void AnswerAList(benchmark::State& state)
{
    for (auto _ : state) {
        for (int i = 0; i < kList; ++i) {
            const Quote quote{.security = &GetModel().GetListing()[i], .tape = GetModel().GetTape(i, kDay)};
            benchmark::DoNotOptimize(AllFields(quote, kMorning));
        }
    }
}

void AddUpTheTradesOfAList(benchmark::State& state)
{
    for (auto _ : state) {
        for (int i = 0; i < kList; ++i) {
            const auto tape = GetModel().GetTape(i, kDay);
            DaySoFar day;
            std::vector<Trade> trades;
            // The slot that holds the time itself is included.
            for (int slot = 0; slot <= tape->SlotAt(kMorning); ++slot) {
                // ListTrades adds to the vector, as the ten-year baseline relies on, so trades of
                // the last slot must go first.
                trades.clear();
                tape->ListTrades(slot, trades);
                for (const Trade& trade : trades)
                    day.Add(trade);
            }
            benchmark::DoNotOptimize(day);
        }
    }
}

void ShowTenYears(benchmark::State& state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(GetModel().GetDays(GetModel().GetListing().Find("2330.TW"), 0, kDay));
}

void AddUpTheTradesOfTenYears(benchmark::State& state)
{
    for (auto _ : state) {
        for (const auto& tape : GetModel().GetTapes(GetModel().GetListing().Find("2330.TW"), 0, kDay)) {
            Bar day;
            std::vector<Trade> trades;
            for (int slot = 0; slot < tape->hours->CountSlots(); ++slot)
                tape->ListTrades(slot, trades);
            // Each trade goes in as a bar of its own with four equal prices.
            for (const Trade& trade : trades)
                day.Add({trade.price, trade.price, trade.price, trade.price, trade.volume, 1});
            benchmark::DoNotOptimize(day);
        }
    }
}

const Comparison list{"Quotes of 200 symbols of the house market", 1.0 / 2, AnswerAList, AddUpTheTradesOfAList};
const Comparison years{"Ten years of the house market", 1.0 / 4, ShowTenYears, AddUpTheTradesOfTenYears};
} // namespace
