// For comparisons that play a busy market themselves: a feed that only lists stocks and gives each its first quote.
#pragma once

#include "RvProxy/Feed.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>

inline CString GetID(int symbol) { return Format("%04d.TW", 1000 + symbol); }

inline double Seconds(std::chrono::duration<double> time) { return time.count(); }

// What a thread or the whole process has worked, without the time it waited.
inline double GetWorked(clockid_t who)
{
    timespec time;
    clock_gettime(who, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

void RunFor(std::chrono::milliseconds time); // lets the program run

// What the whole process works within a second, after it has settled; and all of that second, as the baseline. Both
// for comparisons with a clock of their own.
void MeasureWork(benchmark::State& state);
void LetRunPass(benchmark::State& state);

class BusyFeed final : public IFeed
{
public:
    explicit BusyFeed(int symbols) : count_(symbols) {}

    void Connect(const FeedLogin&, IFeedReceiver& receiver) override
    {
        receiver_ = &receiver;
        receiver.OnState(FeedState::Connected);
    }
    void Disconnect() override {}
    void AddQuotes(const std::vector<CString>& ids) override
    {
        for (const CString& id : ids)
            receiver_->OnQuote(id, {{field::ReferencePrice, 10'000}, {field::Price, 10'000}, {field::TotalVolume, 1}});
    }
    void RemoveQuotes(const std::vector<CString>&) override {}
    void AddTicks(const CString&, int, int) override {}
    void RemoveTicks(const CString&, int) override {}
    std::vector<ExchangeInfo> GetExchanges() override { return {{kExchTW, "TW", 20261225}}; }
    std::vector<SpreadRule> GetSpreadRules() override { return {}; }
    std::vector<KYHistData> GetDays(const CString&, int) override { return {}; }
    std::vector<KYHistData> GetMinutes(const CString&, int) override { return {}; }
    std::vector<FeedSymbol> GetSymbols(int) override
    {
        std::vector<FeedSymbol> symbols(count_);
        for (int i = 0; i < count_; ++i)
            symbols[i] = {.id = GetID(i), .name = "股票", .exchange = kExchTW, .type = kTypeStock};
        return symbols;
    }

private:
    const int count_;
    IFeedReceiver* receiver_ = nullptr;
};
