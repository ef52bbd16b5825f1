// Events that threads wait for, worker threads that end when they are asked to, and their locks.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <pthread.h>
#include <utility>
#include <vector>

inline constexpr int kForever = -1;
inline constexpr int kTimedOut = -1;

// A value that threads share: copies are the same event.
class CEvent
{
public:
    enum class Reset {
        ByWait, // one wait takes the signal
        ByHand, // everybody passes until ResetEvent
    };
    explicit CEvent(Reset reset = Reset::ByWait, bool signalled = false);

    void SetEvent() const;
    void ResetEvent() const;
    bool IsSet() const; // takes nothing

    // False when the time is over.
    bool Wait(int ms = kForever) const;

private:
    friend class EventWait;
    struct State;
    std::shared_ptr<State> state_;
};

// The index of the first event in the list that is signalled, or kTimedOut. The windows' thread goes on answering
// what other threads send to its windows, and painting them; what was posted waits.
int WaitForAny(const std::vector<CEvent>& events, int ms = kForever);

// A layer of windows keeps one on its thread. While it lives, every wait of this thread calls `serve` whenever `due`
// is signalled, and now and then besides: a screen that wants a repaint signals nothing.
class WaitService
{
public:
    explicit WaitService(void (*serve)());
    ~WaitService();
    WaitService(const WaitService&) = delete;
    WaitService& operator=(const WaitService&) = delete;

    const CEvent due;
    void (*const serve)();
};

// Does work that may take long, as whatever waits for the disk, without holding up other threads, and returns once it
// is done. The windows' thread leaves it to another one, and goes on answering what is sent to its windows, and
// painting them. All that it gives away so is done in the order of the calls, for one may come while another one waits.
// What the work uses must not be changed meanwhile, and no dialog may open.
void RunBeside(const std::function<void()>& work);
void StartBeside(std::function<void()> work); // the windows' thread does not wait for it either
bool IsWorkingBeside();                       // some of it is not done yet; any thread

// Runs a function `void(const CEvent& stop)` on a thread of its own. The function looks at `stop`, or waits for it
// beside its other events, and returns soon after it is set. No thread is ever killed.
class CWorkerThread
{
public:
    enum class Start { AtOnce, Suspended };

    CWorkerThread() = default;
    template <class Work>
    explicit CWorkerThread(Work work, Start start = Start::AtOnce)
    {
        Begin(std::make_unique<TaskOf<Work>>(std::move(work)), start);
    }
    CWorkerThread(CWorkerThread&&) noexcept = default;
    CWorkerThread& operator=(CWorkerThread&& other) noexcept;
    ~CWorkerThread() { Stop(kForever); }

    void Resume(); // a suspended one begins

    // Asks it to stop and waits. False when it has not ended in time: it is left to itself then and ends later, so
    // what it uses must belong to it too (captured by value or as a shared_ptr).
    bool Stop(int ms);

    bool IsRunning() const { return run_ && !GetEnded().IsSet(); }
    CEvent GetEnded() const; // set once it has returned, or when there is none

private:
    struct Task {
        virtual ~Task() = default;
        virtual void Run(const CEvent& stop) = 0;
    };
    template <class Work>
    struct TaskOf final : Task {
        explicit TaskOf(Work work) : work_(std::move(work)) {}
        void Run(const CEvent& stop) override { work_(stop); }
        Work work_;
    };
    struct Run;
    void Begin(std::unique_ptr<Task> task, Start start);

    std::shared_ptr<Run> run_;
};

// A lock for std::scoped_lock that its owner may take again.
class CCriticalSection
{
public:
    CCriticalSection();
    ~CCriticalSection() { pthread_mutex_destroy(&mutex_); }
    CCriticalSection(const CCriticalSection&) = delete;
    CCriticalSection& operator=(const CCriticalSection&) = delete;

    void lock() { pthread_mutex_lock(&mutex_); }
    bool try_lock() { return pthread_mutex_trylock(&mutex_) == 0; }
    void unlock() { pthread_mutex_unlock(&mutex_); }

private:
    pthread_mutex_t mutex_;
};

// Milliseconds of a clock that nobody sets.
std::int64_t GetTickCount();
