/*
 * Gathers trades into buckets by their offset on the time axis and finds trades again through
 * them. Each trade passes through Gather, which leaves out what is not drawn, and is then added to
 * its bucket. CBucketFiller keeps a count of the trades taken in: small additions are made at
 * once, large ones by a worker on its own copies. When the worker is over, the next Update adopts
 * its buckets and its count and adds what has come since.
 */
#include "tick/intraday/Buckets.h"

#include "KYLog/KYLog.h"
#include "kyStock/ValidValues.h"
#include "tick/intraday/TickSource.h"

namespace
{
int AddVolumes(int a, int b)
{
    // Adds in 64 bits and stops at the largest int instead of overflowing.
    return static_cast<int>(std::min<std::int64_t>(std::int64_t{a} + b, std::numeric_limits<int>::max()));
}
} // namespace

void Bucket::Add(const Bucket& later)
{
    // Offset, open and first tick stay those of the first trade. The later bucket must hold a
    // trade, or its zeros would become the low and the close.
    if (IsEmpty()) {
        *this = later;
        return;
    }
    high = std::max(high, later.high);
    low = std::min(low, later.low);
    close = later.close;
    volume = AddVolumes(volume, later.volume);
    totalVolume = std::max(totalVolume, later.totalVolume);
    endTick = later.endTick;
}

int GetMergeSecs(int tradingSeconds, int screenWidth)
{
    constexpr std::pair<int, int> kUpTo[] = {{8, 5}, {13, 10}, {18, 15}, {27, 20}, {30, 30}}; // seconds of a column
    const int column = tradingSeconds / std::max(screenWidth, 1);
    // Limits are inclusive: 16200 seconds on 1000 columns are 16 a column, which falls under 18
    // and gives 15 seconds.
    const auto step = std::ranges::lower_bound(kUpTo, column, {}, &std::pair<int, int>::first);
    return step == std::end(kUpTo) ? kNoMergedSecs : step->second;
}

CBuckets::CBuckets(CTimeAxis axis, int mergeSecs, std::set<int> excluded)
    : axis_(std::move(axis)), mergeSecs_(mergeSecs), excluded_(std::move(excluded))
{
}

bool CBuckets::IsDrawn(const CTickSource& source, int trade) const
{
    return IsValidSeconds(source.GetTradeField(trade, field::Time)) &&
           source.IsPrice(source.GetTradeField(trade, field::Price)) && !excluded_.contains(trade);
}

std::optional<int> CBuckets::GetOffset(const CTickSource& source, int trade) const
{
    const int time = source.GetTradeField(trade, field::Time);
    // The time is converted only after the axis is known to contain it.
    return axis_.Contains(time) && IsDrawn(source, trade) ? std::optional(axis_.TimeToOffset(time)) : std::nullopt;
}

Bucket CBuckets::Gather(const CTickSource& source, int start, int end) const
{
    Bucket all;
    for (int trade = start; trade < end; ++trade) {
        const std::optional<int> offset = GetOffset(source, trade);
        if (!offset) continue;
        const int price = source.GetTradeField(trade, field::Price);
        all.Add({.offset = *offset,
                 .open = price,
                 .high = price,
                 .low = price,
                 .close = price,
                 .volume = std::max(source.GetTradeField(trade, field::Volume), 0),
                 .totalVolume = std::max(source.GetTradeField(trade, field::TotalVolume), 0),
                 .firstTick = trade,
                 .endTick = trade + 1});
    }
    return all;
}

void CBuckets::UpdateBuckets(const CTickSource& source, int start, int end)
{
    // Adds without looking for duplicates, so callers must pass each trade once and in order.
    for (int trade = start; trade < end; ++trade) {
        const Bucket single = Gather(source, trade, trade + 1);
        if (single.IsEmpty()) continue;
        largestVolume_ = std::max(largestVolume_, single.volume);
        const int index = single.offset / mergeSecs_;
        // Skipped stretches of time become empty buckets, so that an index always stands for the
        // same time.
        if (index >= std::ssize(buckets_)) buckets_.resize(index + 1);
        buckets_[index].Add(single);
    }
}

int CBuckets::FindLastTick(const CTickSource& source, int offset) const
{
    // Empty buckets have no ticks to loop over and are passed by. A trade without an offset counts
    // as too late; trades in the offset's own bucket are checked one by one, as some may come
    // after it.
    for (int index = std::min(offset / mergeSecs_, static_cast<int>(buckets_.size()) - 1); index >= 0; --index) {
        for (int trade = buckets_[index].endTick - 1; trade >= buckets_[index].firstTick; --trade) {
            if (GetOffset(source, trade).value_or(offset + 1) <= offset) return trade;
        }
    }
    return -1;
}

int CBuckets::FindNextTick(const CTickSource& source, int offset) const
{
    for (int index = std::max(offset, 0) / mergeSecs_; index < std::ssize(buckets_); ++index) {
        for (int trade = buckets_[index].firstTick; trade < buckets_[index].endTick; ++trade) {
            // Here a trade without an offset counts as not later, so it is never returned.
            if (GetOffset(source, trade).value_or(offset) > offset) return trade;
        }
    }
    return -1;
}

// --- The worker

struct CBucketFiller::BucketJob {
    std::shared_ptr<const CTickSource> source;
    CBuckets buckets;
    int taken = 0;
    std::atomic<bool> isOver = false; // from then on all of this is the window's

    // What it has taken in stays good when it fails, and the next job goes on from there.
    void DoThreadProc(const CEvent& stop)
    {
        try {
            // A stop is noticed between batches, so at most one batch still runs after it.
            for (const int count = source->GetTradeCount(); taken < count && !stop.IsSet();) {
                const int end = std::min(taken + kMostAtOnce, count);
                // The count moves on before the batch is added, so trades already in when an
                // exception comes are not added twice.
                buckets.UpdateBuckets(*source, std::exchange(taken, end), end);
            }
        } catch (const std::exception&) {
            MainLog.Info("CTickChartWnd::DoThreadProc catch exception and break!");
        }
        // Must be the last access to the job: once it is set, the window moves the buckets out.
        isOver = true;
    }
};

void CBucketFiller::Restart(CBuckets empty)
{
    // Comes first, or the next Update could replace the new buckets with those of the old job.
    Cancel();
    buckets_ = std::move(empty);
    taken_ = 0;
}

void CBucketFiller::Update(const CTickSource& source)
{
    if (job_ && job_->isOver) {
        // Replaces the interim buckets and sets the count back to the worker's: if it took 10000
        // of now 10050 trades, the last 50 are added below.
        buckets_ = std::move(job_->buckets);
        taken_ = job_->taken;
        Cancel();
    }
    const int count = source.GetTradeCount();
    if (count - taken_ > kMostAtOnce) {
        if (!job_) StartBucketJob(source);
        // The job has copied the old buckets and count by now, so the newest trade, added below
        // for the meantime, is not counted twice. Without a job the count stays, and all trades
        // are added here.
        if (job_) taken_ = count - 1;
    }
    buckets_.UpdateBuckets(source, std::exchange(taken_, count), count);
}

// Without a thread the window does the work itself.
void CBucketFiller::StartBucketJob(const CTickSource& source)
{
    auto job = std::make_shared<BucketJob>(source.Copy(), buckets_, taken_);
    try {
        // The thread shares ownership of the job and has its own copy of the window handle, so it
        // does not touch this object, which may be gone before it ends.
        worker_ = CWorkerThread([job, told = told_](const CEvent& stop) {
            job->DoThreadProc(stop);
            PostMessage(told, WM_BUCKETJOBDONE());
        });
        // Set only once the thread exists; after an exception it stays null, which tells Update to
        // do the work.
        job_ = std::move(job);
    } catch (const std::exception& error) {
        MainLog.Warn("CTickChartWnd has no thread for its buckets: %s", error.what());
    }
}

void CBucketFiller::Cancel()
{
    // Gives up only the window's share of the job; the thread's share keeps it alive until it
    // ends.
    if (std::exchange(job_, nullptr)) worker_.Stop(0);
}
