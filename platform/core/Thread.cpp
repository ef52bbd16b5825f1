/*
 * Events, waits over several of them, worker threads, and a queue that takes slow work off a
 * thread with a WaitService. SetEvent and the waits share one gate, and a wait lists its condition
 * variable with each of its events, so that a signal knows whom to wake. A thread with a service
 * cuts its waits into short slices and serves between them. A worker reports its end through an
 * event, which Stop awaits before it joins; works given away are chained by such events too.
 */
#include "core/Thread.h"

#include "core/CrashReport.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <thread>

namespace
{
using Clock = std::chrono::steady_clock;

constexpr auto kRepaintPeriod = std::chrono::milliseconds(50);

// A negative time, as kForever, becomes the last time point there is, so std::min in WaitForAny
// still works with it. 0 means now: the wait looks at its events and gives up.
Clock::time_point EndOf(int ms)
{
    return ms < 0 ? Clock::time_point::max() : Clock::now() + std::chrono::milliseconds(ms);
}

// One lock for all events, so that a wait for several of them sees them at one moment.
std::mutex gate;

// Null unless a WaitService lives on this very thread. It decides whether a wait is sliced, and
// whether BeginBeside uses another thread.
thread_local const WaitService* service = nullptr;
} // namespace

struct CEvent::State {
    Reset reset;
    std::atomic<bool> signalled;
    // These point into EventWait objects on the stacks of waiting threads, so each wait must take
    // its entry out before it goes.
    std::vector<std::condition_variable*> waiting;
};

CEvent::CEvent(Reset reset, bool signalled) : state_(std::make_shared<State>(reset, signalled)) {}

void CEvent::SetEvent() const
{
    // Under the gate no waiter can miss the signal between its look and its sleep, and no
    // condition variable in the list can vanish during the loop.
    const std::scoped_lock guard(gate);
    state_->signalled = true;
    for (std::condition_variable* const waiting : state_->waiting)
        waiting->notify_one();
}

void CEvent::ResetEvent() const { state_->signalled = false; }

bool CEvent::IsSet() const { return state_->signalled; }

bool CEvent::Wait(int ms) const { return WaitForAny({*this}, ms) == 0; }

// One wait for a list of events: enters itself with each, and leaves them at its end.
class EventWait
{
public:
    explicit EventWait(const std::vector<CEvent>& events) : events_(events), guard_(gate)
    {
        for (const CEvent& event : events_)
            event.state_->waiting.push_back(&woken_);
    }
    ~EventWait()
    {
        for (const CEvent& event : events_)
            std::erase(event.state_->waiting, &woken_);
    }

    int Until(Clock::time_point end)
    {
        for (;;) {
            // It looks before it sleeps, as an event may be set already, and again after each
            // waking, as another wait may have taken the signal first.
            const int index = TakeFirst();
            if (index != kTimedOut) return index;
            // A signal may come just as the time runs out, so one last look follows.
            if (woken_.wait_until(guard_, end) == std::cv_status::timeout) return TakeFirst();
        }
    }

private:
    int TakeFirst()
    {
        // The order of the list is the priority: if events 1 and 2 are both set, 1 is returned and
        // 2 keeps its signal.
        for (int index = 0; index < std::ssize(events_); ++index) {
            CEvent::State& state = *events_[index].state_;
            if (!state.signalled) continue;
            if (state.reset == CEvent::Reset::ByWait) state.signalled = false;
            return index;
        }
        return kTimedOut;
    }

    const std::vector<CEvent>& events_;
    std::unique_lock<std::mutex> guard_;
    // Declared after guard_, so it is destroyed first, while the gate is still held.
    std::condition_variable woken_;
};

int WaitForAny(const std::vector<CEvent>& events, int ms)
{
    const auto end = EndOf(ms);
    if (!service) return EventWait(events).Until(end);

    std::vector<CEvent> all = events;
    all.push_back(service->due);
    for (;;) {
        // `due` stands last, so the caller's own events win, and its index equals events.size().
        // The EventWait is gone at the end of this line and has released the gate, so `serve` may
        // itself set events or wait.
        const int index = EventWait(all).Until(std::min(end, Clock::now() + kRepaintPeriod));
        if (index != kTimedOut && index < std::ssize(events)) return index;
        if (index == kTimedOut && Clock::now() >= end) return kTimedOut;
        service->serve();
    }
}

// The pointer belongs to the thread, so a service must be built and destroyed on the one whose
// waits it serves.
WaitService::WaitService(void (*serveWaits)()) : serve(serveWaits) { service = this; }

WaitService::~WaitService() { service = nullptr; }

// Shared by the CWorkerThread and the function on its thread, so it lasts as long as the longer of
// the two.
struct CWorkerThread::Run {
    std::unique_ptr<Task> task;
    CEvent stop{CEvent::Reset::ByHand};
    CEvent ended{CEvent::Reset::ByHand};
    std::thread thread;
};

void CWorkerThread::Begin(std::unique_ptr<Task> task, Start start)
{
    run_ = std::make_shared<Run>(std::move(task));
    if (start == Start::AtOnce) Resume();
}

CWorkerThread& CWorkerThread::operator=(CWorkerThread&& other) noexcept
{
    Stop(kForever);
    run_ = std::move(other.run_);
    return *this;
}

void CWorkerThread::Resume()
{
    if (!run_ || run_->thread.joinable()) return;
    run_->thread = std::thread([run = run_] {
        PrepareThreadForCrash();
        run->task->Run(run->stop);
        // The task and what it captured are destroyed before the end is told, so whoever has
        // waited for `ended` finds them released.
        run->task.reset();
        run->ended.SetEvent();
    });
}

bool CWorkerThread::Stop(int ms)
{
    // Taken out first: after a Stop that timed out, the destructor finds nothing more to wait for.
    const auto run = std::exchange(run_, nullptr);
    if (!run) return true;
    run->stop.SetEvent();
    if (!run->thread.joinable()) {
        // It was suspended and never ran; copies of its `ended` would otherwise be waited for
        // without end.
        run->ended.SetEvent();
        return true;
    }
    // The last owner of a worker may be the worker itself.
    const bool isItself = run->thread.get_id() == std::this_thread::get_id();
    // A thread that waited for itself would never go on, and can't join itself. It is detached
    // instead, and its own copy of `run` keeps the state alive.
    const bool ended = !isItself && run->ended.Wait(ms);
    if (ended) run->thread.join();
    else run->thread.detach();
    return ended || isItself;
}

CEvent CWorkerThread::GetEnded() const { return run_ ? run_->ended : CEvent(CEvent::Reset::ByHand, true); }

namespace
{
std::atomic<int> worksBeside = 0;

// Answers with what its thread sets last of all. Who has waited for it may fork: nothing is half done any more.
CEvent BeginBeside(std::function<void()> work)
{
    ++worksBeside;
    // By hand, because both the caller and the next work in the chain may wait for it.
    const CEvent isDone(CEvent::Reset::ByHand);
    const auto run = [work = std::move(work), isDone] {
        work();
        --worksBeside;
        isDone.SetEvent();
    };
    if (!service) {
        run();
        return isDone;
    }
    static CEvent latest(CEvent::Reset::ByHand, true);
    // Each work gets the event of the one before it and waits for that, which keeps the order of
    // the calls. The first finds an event that is set from the start.
    std::thread([run, former = std::exchange(latest, isDone)] {
        PrepareThreadForCrash();
        former.Wait();
        run();
    }).detach();
    return isDone;
}
} // namespace

bool IsWorkingBeside() { return worksBeside > 0; }

void RunBeside(const std::function<void()>& work)
{
    BeginBeside([&work] { work(); }).Wait();
}

void StartBeside(std::function<void()> work) { BeginBeside(std::move(work)); }

CCriticalSection::CCriticalSection()
{
    pthread_mutexattr_t attributes;
    pthread_mutexattr_init(&attributes);
    pthread_mutexattr_settype(&attributes, PTHREAD_MUTEX_RECURSIVE);
    pthread_mutex_init(&mutex_, &attributes);
    pthread_mutexattr_destroy(&attributes);
}

// It goes on while the machine sleeps: what was due in the night is due when he opens his laptop.
std::int64_t GetTickCount()
{
    constexpr std::int64_t kAtStart = 86'400'000; // 0 stands for never, and lies before all that anybody compares
    timespec now{};
    ::clock_gettime(CLOCK_BOOTTIME, &now);
    // 2 s and 500,000,000 ns give 86,400,000 + 2,000 + 500 = 86,402,500.
    return kAtStart + now.tv_sec * std::int64_t{1'000} + now.tv_nsec / 1'000'000;
}
