// A symbol's day on a chart's time axis: its buckets, its minutes and their average price. An update reads only what is
// new. The market tells a minute when it is over, so the running one is made of the trades.
#pragma once

#include "tick/intraday/Buckets.h"
#include "tick/intraday/TickSource.h"

struct TimedValue {
    int offset = 0;
    double value = 0;
};

// The entries of a series as a chart needs them. The newest one may still change, and is read again.
template <class Item>
class CSeriesCopy
{
public:
    void Clear() { *this = {}; }
    const std::vector<Item>& Get() const { return items_; }

    // `read` gives the item of an entry, or none for one that is not drawn.
    void Update(int count, auto read)
    {
        if (count < read_) Clear();
        items_.resize(settled_);
        for (int entry = std::max(read_ - 1, 0); entry < count; ++entry) {
            settled_ = items_.size();
            if (const std::optional<Item> item = read(entry)) items_.push_back(*item);
        }
        read_ = count;
    }

private:
    std::vector<Item> items_;
    std::size_t settled_ = 0;
    int read_ = 0;
};

class CTickDay
{
public:
    // Of a symbol that is compared with the chart's own, what lies outside the chart's hours is left out.
    enum class Role { Own, Related };
    CTickDay(std::shared_ptr<CTickSource> source, Role role, HWND told);

    void Restart() { isStale_ = true; } // its series were replaced
    void Update(const CTimeAxis& axis, int mergeSecs);

    const CTickSource& GetSource() const { return *source_; }
    const CBuckets& GetBuckets() const { return filler_.Get(); }
    bool IsWorking() const { return filler_.IsWorking(); }
    const std::vector<Bucket>& GetMinutes() const { return minutes_; }
    const std::vector<Bucket>& GetOddMinutes() const { return oddMinutes_.Get(); }
    const std::vector<TimedValue>& GetAverages() const; // the market's, or else reckoned from the minutes
    const std::vector<TimedValue>& GetSpreads() const { return spreads_.Get(); } // of a future, in money
    const std::vector<TimedValue>& GetOddDifferences() const { return oddDifferences_.Get(); }

    bool IsDrawn(int trade) const { return GetBuckets().IsDrawn(*source_, trade); }
    int GetOffset(int trade) const;
    int FindLatestTick() const;                                  // -1: none is drawn
    int FindLastTickBefore(int offset) const;                    // or at it
    int FindNearestTickAtX(const CRect& plot, int x) const;      // the last of a column; of two columns the right one
    int FindLastTickOfMinuteAtX(const CRect& plot, int x) const; // of the minute that is drawn nearest
    const Bucket* FindMinuteOfTick(int trade) const;

private:
    bool MustReadAnew(const CTimeAxis& axis, int mergeSecs);
    std::optional<Bucket> ReadMinute(int kind, int entry, bool isFirst) const;
    std::optional<TimedValue> ReadValue(int kind, int entry, double value) const;
    void AddRunningMinutes();
    void CalcAvgPrice();

    const std::shared_ptr<CTickSource> source_;
    const Role role_;
    CBucketFiller filler_;
    bool isStale_ = true;
    int marks_ = 0;
    int trades_ = 0;
    int edition_ = 0;
    CSeriesCopy<Bucket> finished_;
    CSeriesCopy<Bucket> oddMinutes_;
    CSeriesCopy<TimedValue> averages_;
    CSeriesCopy<TimedValue> spreads_;
    CSeriesCopy<TimedValue> oddDifferences_;
    std::vector<Bucket> minutes_;
    std::vector<TimedValue> ownAverages_;
};

// The entry of the minute that ends at this offset; for the running minute, the newest one. Null: there is none.
template <class Item>
const Item* FindAtMinute(const std::vector<Item>& items, int offset)
{
    const auto after = std::ranges::upper_bound(items, offset, {}, &Item::offset);
    return after != items.begin() && offset - after[-1].offset <= 60 ? &after[-1] : nullptr;
}
