/*
 * Tests what waits: the lock for readers and writers, the worker that runs jobs, the tracker of a
 * request and the guard that allows one dialog. Several of them have to let messages through or be
 * entered again by the same thread while they wait, and the tests bring about just that moment
 * with events, timers and short pauses.
 */
#include "kyUtil/DialogGuard.h"
#include "kyUtil/JobWorker.h"
#include "kyUtil/Lock.h"
#include "kyUtil/RequestTracker.h"
#include "testing/Steps.h"
#include "ui/Timer.h"
#include "ui/Wnd.h"

#include <atomic>
#include <shared_mutex>

namespace
{
TEST(RWLock, WritersAreAloneAndNobodyStarves)
{
    CRWLock lock;
    int value = 0;
    std::vector<CWorkerThread> workers;
    std::atomic<bool> torn = false;
    for (int number = 0; number < 4; ++number) {
        workers.emplace_back([&, number](const CEvent&) {
            for (int turn = 0; turn < 2000; ++turn) {
                // Each of the four threads writes in every fourth of its 2000 turns, 500 times by
                // 2, which makes 4000 in all.
                if (turn % 4 == number) {
                    const std::scoped_lock writing(lock);
                    // A thread that writes may also read and write again without blocking itself.
                    const std::shared_lock reading(lock);
                    const std::scoped_lock again(lock);
                    // Two steps, so the value is odd only in the middle of a write. A reader who
                    // sees it odd was let in too early.
                    ++value;
                    ++value;
                } else {
                    const std::shared_lock reading(lock);
                    const std::shared_lock again(lock); // also while a writer waits
                    if (value % 2 != 0) torn = true;
                }
            }
        });
    }
    // Ends the threads before their results are looked at and before the locals they use go away.
    workers.clear();
    EXPECT_FALSE(torn);
    EXPECT_EQ(value, 4000);
}

inline constexpr Message<void()> kWrite{0x401};

TEST(RWLock, AWriteMayBeginWhileAnotherOfItsThreadWaits)
{
    struct Writer : CWnd {
        Writer()
        {
            On(kWrite, &Writer::Write);
            Create({});
        }
        ~Writer() override { DestroyWindow(); }
        void Write()
        {
            // Tells the reader that the message has arrived, so it holds its lock until this write
            // is about to wait as well.
            hasBegun.SetEvent();
            const std::scoped_lock writing(lock);
            ++count;
        }
        CRWLock lock;
        const CEvent hasBegun;
        int count = 0;
    } writer;
    const CEvent isRead;
    const CWorkerThread reader([&](const CEvent&) {
        const std::shared_lock reading(writer.lock);
        isRead.SetEvent();
        writer.hasBegun.Wait();
        std::this_thread::sleep_for(std::chrono::milliseconds(20)); // until both wait
    });
    // The reader must have the lock first, or the write below would get it at once and there would
    // be no waiting.
    isRead.Wait();
    const CWorkerThread sender([&](const CEvent&) { SendMessage(writer.GetSafeHwnd(), kWrite()); });
    {
        // While this thread waits here, the sent message calls Write on it, which wants the same
        // lock. The inner write has to finish before the outer wait can return, hence the count of
        // 1.
        const std::scoped_lock writing(writer.lock);
        EXPECT_EQ(writer.count, 1);
    }
}

TEST(JobWorker, RunsJobsInOrderUntilItIsStopped)
{
    std::vector<int> done;
    CEvent reached;
    CJobWorker worker;
    worker.Post([&] { done.push_back(1); });
    // The exception must end this job alone, not the worker: the job after it still runs.
    worker.Post([] { throw std::runtime_error("a job that fails"); });
    worker.Post([&] { done.push_back(2); });
    worker.Post([=] { reached.SetEvent(); });
    // Jobs that are posted before the start are only queued.
    EXPECT_TRUE(done.empty());
    worker.Start();
    ASSERT_TRUE(reached.Wait(60'000));
    EXPECT_EQ(done, (std::vector{1, 2}));
    worker.Stop();
    // Posted to a stopped worker, this job is dropped, and starting again does not bring it back.
    worker.Post([&] { done.push_back(3); });
    worker.Start();
    worker.Post([=] { reached.SetEvent(); });
    ASSERT_TRUE(reached.Wait(60'000));
    EXPECT_EQ(done, (std::vector{1, 2}));
}

// The user's Cancel is a message like any other: it must arrive during the wait.
TEST(RequestTracker, MessagesGoOnWhileItWaits)
{
    struct User : CCmdTarget {
        void Cancel()
        {
            // Called from within the outer wait. A second one is refused as Busy, and the abort
            // then ends the outer one as Cancelled.
            secondAnswer = tracker.Wait(CEvent(), 1);
            tracker.Abort();
        }
        CRequestTracker tracker;
        WaitResult secondAnswer = WaitResult::Done;
        CTimer clock{this, &User::Cancel};
    } user;
    user.clock.StartOnce(1);
    EXPECT_EQ(user.tracker.Wait(CEvent(), 60), WaitResult::Cancelled);
    EXPECT_EQ(user.secondAnswer, WaitResult::Busy);
    EXPECT_FALSE(user.tracker.IsPending());

    const CEvent done;
    const CWorkerThread request([=](const CEvent&) { done.SetEvent(); });
    EXPECT_EQ(user.tracker.Wait(done, 60), WaitResult::Done);
    // The wait before has used up the signal, so this one finds none.
    EXPECT_EQ(user.tracker.Wait(done, 0), WaitResult::TimedOut);
}

TEST(DialogGuard, AllowsOneDialogAtATimeAndLeadsToTheOneThatIsOpen)
{
    CWnd first, second;
    for (CWnd* const window : {&first, &second})
        window->Create({.rect = {0, 0, 200, 100}, .style = WS_POPUP | WS_VISIBLE});
    CSingleDBChecker settings;
    EXPECT_TRUE(settings.Check(&first));
    // The same window may ask again while it holds the permission.
    EXPECT_TRUE(settings.Check(&first));
    {
        second.SetForegroundWindow();
        input::Settle();
        CSingleDBChecker page;
        bool allowed = true;
        // The refusal shows a box that waits for an answer, so Ok is given while Check runs.
        input::During({[] { input::AnswerBox(DialogResult::Ok); }}, [&] { allowed = page.Check(&second); });
        EXPECT_FALSE(allowed);
        input::Settle();
        EXPECT_EQ(GetActiveWindow(), &first);
    }
    settings.Release();
    // The temporary object gives its permission back at the end of the line, so the next check
    // succeeds.
    EXPECT_TRUE(CSingleDBChecker().Check(nullptr));
    EXPECT_TRUE(settings.Check(nullptr));
    first.DestroyWindow();
    second.DestroyWindow();
}
} // namespace
