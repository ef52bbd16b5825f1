// The trades of a day, gathered by some seconds of trading time.
#pragma once

#include "chart/TimeAxis.h"
#include "core/Thread.h"
#include "ui/Message.h"

#include <set>

class CTickSource;

// Also a minute.
struct Bucket {
    int offset = 0; // on the time axis: of its first trade, or of the minute's end
    int open = 0;
    int high = 0;
    int low = 0;
    int close = 0;
    int volume = 0;
    int totalVolume = 0; // of the day until its end
    int firstTick = 0;
    int endTick = 0; // behind its last trade

    bool IsEmpty() const { return *this == Bucket{}; }
    void Add(const Bucket& later);
    friend bool operator==(const Bucket&, const Bucket&) = default;
};

inline constexpr int kNoMergedSecs = 60;

// 5 to 30 seconds, so that a screen of this width has about a column for each bucket; kNoMergedSecs for longer days.
int GetMergeSecs(int tradingSeconds, int screenWidth);

class CBuckets
{
public:
    CBuckets() = default;
    CBuckets(CTimeAxis axis, int mergeSecs, std::set<int> excluded);

    void UpdateBuckets(const CTickSource& source, int start, int end);  // takes in these trades
    Bucket Gather(const CTickSource& source, int start, int end) const; // into one

    const CTimeAxis& GetAxis() const { return axis_; }
    int GetMergeSecs() const { return mergeSecs_; }
    const std::set<int>& GetExcluded() const { return excluded_; }
    std::span<const Bucket> GetBuckets() const { return buckets_; } // up to the newest one, with the empty ones
    int GetLargestVolume() const { return largestVolume_; }         // of a single trade

    bool IsDrawn(const CTickSource& source, int trade) const; // it has a time and a price, and is not excluded
    // The last trade up to that offset, and the first one after it; -1: none.
    int FindLastTick(const CTickSource& source, int offset) const;
    int FindNextTick(const CTickSource& source, int offset) const;

private:
    std::optional<int> GetOffset(const CTickSource& source, int trade) const;

    CTimeAxis axis_;
    int mergeSecs_ = kNoMergedSecs;
    std::set<int> excluded_;
    std::vector<Bucket> buckets_;
    int largestVolume_ = 0;
};

// A job has ended, well or not; perhaps one that nobody waits for any more.
inline constexpr Message<void()> WM_BUCKETJOBDONE{0x57C};

// Keeps buckets up with their source. More trades than the windows' thread can take in unnoticed go to a worker, which
// owns all that it uses: nobody ever waits for it, and one that was given up can harm nothing.
class CBucketFiller
{
public:
    static constexpr int kMostAtOnce = 3000;

    explicit CBucketFiller(HWND told) : told_(told) {}
    ~CBucketFiller() { Cancel(); }

    void Restart(CBuckets empty);
    void Update(const CTickSource& source); // and takes over what the worker has finished
    const CBuckets& Get() const { return buckets_; }
    bool IsWorking() const { return job_ != nullptr; } // meanwhile only the newest trades are in

private:
    struct BucketJob;
    void StartBucketJob(const CTickSource& source);
    void Cancel();

    const HWND told_;
    CBuckets buckets_;
    int taken_ = 0;
    std::shared_ptr<BucketJob> job_;
    CWorkerThread worker_;
};
