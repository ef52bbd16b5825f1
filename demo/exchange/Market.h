// The house market as it is now. Data feed and brokerage look at the same one.
#pragma once

#include "exchange/Model.h"

#include <atomic>
#include <mutex>

namespace house
{
constexpr std::uint64_t kHouseSeed = 2330;

class Market
{
public:
    explicit Market(std::uint64_t seed = kHouseSeed) : seed_(seed) {}
    Market(const Market&) = delete;
    Market& operator=(const Market&) = delete;

    // What is listed today and all prices. From any thread; made anew when an exchange begins another trading day.
    std::shared_ptr<const Model> GetModel();
    std::shared_ptr<const Model> GetModelOf(int date); // what was listed on an earlier day

    // The trading day that an exchange shows now.
    static int TradingDateOf(int exchange);

    // The line to whoever listens breaks for so long, or until he connects anew. From any thread.
    void BreakLine(int milliseconds) { lineBreak_ = milliseconds; }
    int TakeLineBreak() { return lineBreak_.exchange(0); }

private:
    std::uint64_t seed_;
    std::atomic<int> lineBreak_ = 0;
    std::mutex lock_;
    std::shared_ptr<const Model> model_;
    std::shared_ptr<const Model> earlier_; // the last that was asked for
};
} // namespace house
