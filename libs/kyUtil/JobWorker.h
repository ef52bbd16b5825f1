// Jobs that run one after the other on a thread of their own.
#pragma once

#include "core/Thread.h"

class CJobWorker
{
public:
    CJobWorker();
    ~CJobWorker();

    void Start(); // also again after Stop

    // From any thread. The job is a function without arguments; it waits until Start, and after Stop it is dropped.
    template <class Work>
    void Post(Work work)
    {
        Add(std::make_unique<JobOf<Work>>(std::move(work)));
    }
    void Clear();  // the running one goes on
    void Finish(); // returns after the running job; never from a job
    bool IsIdle() const;

    // Drops what waits and returns after the running job. Never from a job, nor under a lock that a job takes.
    void Stop();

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
    struct Queue;
    void Add(std::unique_ptr<Job> job);

    std::shared_ptr<Queue> queue_;
    CWorkerThread thread_;
};
