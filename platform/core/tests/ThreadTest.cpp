/*
 * Checks CEvent and CWorkerThread together, since workers are stopped and awaited through events.
 * Copies of a CEvent share one signal, which is why lambdas take them by value. Long waits carry a
 * limit of a minute so that a lost signal fails the test instead of hanging it.
 */
#include "core/Thread.h"

#include <atomic>
#include <gtest/gtest.h>

namespace
{
TEST(Event, OneWaitTakesTheSignalUnlessItIsResetByHand)
{
    const CEvent once;
    const CEvent lasting(CEvent::Reset::ByHand, true);
    once.SetEvent();
    // Both are set and the first in the list wins. That wait uses up `once`, so the following ones
    // find `lasting`, which stays set until it is reset.
    EXPECT_EQ(WaitForAny({once, lasting}, 0), 0);
    EXPECT_EQ(WaitForAny({once, lasting}, 0), 1);
    EXPECT_EQ(WaitForAny({once, lasting}, 0), 1);
    lasting.ResetEvent();
    EXPECT_EQ(WaitForAny({once, lasting}, 1), kTimedOut);
}

// Each signal wakes exactly one of the waiting threads, and none is lost.
TEST(Event, SignalsArePassedOnBetweenThreads)
{
    constexpr int kTurns = 2000;
    const CEvent there;
    const CEvent back;
    const CEvent never;
    std::atomic<int> taken = 0;
    const auto answer = [=, &taken](const CEvent& stop) {
        // `stop` stands first and so wins over waiting work. `never` is not set by anyone, and
        // makes sure that the index counts events that are silent.
        while (WaitForAny({stop, never, there}) == 2) {
            ++taken;
            back.SetEvent();
        }
    };
    CWorkerThread first(answer);
    CWorkerThread second(answer);
    for (int turn = 0; turn < kTurns; ++turn) {
        there.SetEvent();
        // The next signal is given only after this answer, so two signals cannot merge into one,
        // and each turn adds exactly one to `taken`.
        ASSERT_TRUE(back.Wait(60'000));
    }
    EXPECT_TRUE(first.Stop(kForever) && second.Stop(kForever));
    EXPECT_EQ(taken, kTurns);
}

TEST(WorkerThread, BeginsWhenItIsResumed)
{
    const auto ran = std::make_shared<std::atomic<int>>(0);
    const auto work = [ran](const CEvent&) { ++*ran; };
    {
        // Destroyed without having been resumed: it must end without doing its work, as the 0
        // below shows.
        const CWorkerThread never(work, CWorkerThread::Start::Suspended);
        EXPECT_TRUE(never.IsRunning());
    }
    CWorkerThread worker(work, CWorkerThread::Start::Suspended);
    EXPECT_EQ(*ran, 0);
    worker.Resume();
    EXPECT_TRUE(worker.GetEnded().Wait());
    EXPECT_FALSE(worker.IsRunning());
    EXPECT_EQ(*ran, 1);
    EXPECT_EQ(ran.use_count(), 2); // ours and that of `work`: a worker that ended holds nothing
}

TEST(WorkerThread, ThatDoesNotStopInTimeIsLeftToItself)
{
    const CEvent release;
    const CEvent done;
    auto used = std::make_shared<int>(7);
    const std::weak_ptr<int> watch = used;
    // `used` is moved in, so the worker's function is the only owner and `watch` tells when that
    // function is destroyed.
    CWorkerThread worker([=, used = std::move(used)](const CEvent&) {
        release.Wait();
        if (*used == 7) done.SetEvent();
    });
    const CEvent ended = worker.GetEnded();
    // The work waits for `release` and does not look at its stop event, so Stop gives up and
    // leaves the thread running with its data.
    EXPECT_FALSE(worker.Stop(1));
    EXPECT_FALSE(worker.IsRunning());
    EXPECT_FALSE(watch.expired());
    release.SetEvent();
    EXPECT_TRUE(done.Wait(60'000));
    // `done` is set while the function still runs. Only `ended` tells that its captures are gone
    // too, which the next line needs.
    EXPECT_TRUE(ended.Wait(60'000));
    EXPECT_TRUE(watch.expired());
}

TEST(WorkerThread, MayBeTheLastOwnerOfItself)
{
    struct Owner {
        CWorkerThread worker;
    };
    const CEvent ready;
    auto owner = std::make_shared<Owner>();
    // The function holds the owner, which holds the worker. After the reset below the thread has
    // the last reference, so the worker is destroyed on its own thread, where it must not wait for
    // itself.
    owner->worker = CWorkerThread([owner, ready](const CEvent&) { ready.Wait(); });
    const CEvent ended = owner->worker.GetEnded();
    owner.reset();
    ready.SetEvent();
    EXPECT_TRUE(ended.Wait(60'000));
}
} // namespace
