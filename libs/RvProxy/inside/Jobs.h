// Work for a thread of its own, one job after the other.
#pragma once

#include "core/Thread.h"

#include <deque>
#include <mutex>

class JobQueue
{
public:
    JobQueue();
    ~JobQueue();

    template <class Work>
    void Add(Work work)
    {
        Add(std::unique_ptr<Job>(new JobOf<Work>(std::move(work))));
    }
    void Clear();  // drops what has not begun
    void Finish(); // waits for the one that runs
    bool IsIdle();

private:
    struct Job {
        virtual ~Job() = default;
        virtual void Run() = 0;
    };
    template <class Work>
    struct JobOf final : Job {
        explicit JobOf(Work work) : work_(std::move(work)) {}
        void Run() override { work_(); }
        Work work_;
    };
    void Add(std::unique_ptr<Job> job);
    void Run(const CEvent& stop);

    std::mutex lock_;
    std::mutex running_;
    std::deque<std::unique_ptr<Job>> jobs_;
    bool isBusy_ = false;
    CEvent wake_;
    CWorkerThread thread_;
};
