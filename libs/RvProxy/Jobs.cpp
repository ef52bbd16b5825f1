/*
 * Runs the added jobs one at a time, in their order, on a thread of its own that wake_ rouses.
 */
#include "RvProxy/inside/Jobs.h"

JobQueue::JobQueue() : thread_([this](const CEvent& stop) { Run(stop); }) {}
JobQueue::~JobQueue() { thread_.Stop(kForever); }

void JobQueue::Add(std::unique_ptr<Job> job)
{
    const std::scoped_lock guard(lock_);
    jobs_.push_back(std::move(job));
    wake_.SetEvent();
}

void JobQueue::Clear()
{
    const std::scoped_lock guard(lock_);
    jobs_.clear();
}

// Jobs still in the list are not waited for, so Clear belongs before it.
void JobQueue::Finish() { const std::scoped_lock guard(running_); }

bool JobQueue::IsIdle()
{
    const std::scoped_lock guard(lock_);
    return jobs_.empty() && !isBusy_;
}

void JobQueue::Run(const CEvent& stop)
{
    while (WaitForAny({stop, wake_}) != 0) {
        while (!stop.IsSet()) {
            // Taken before a job leaves the list, so Finish after Clear cannot slip in between its
            // removal and its run.
            const std::scoped_lock running(running_);
            std::unique_ptr<Job> job;
            {
                const std::scoped_lock guard(lock_);
                isBusy_ = !jobs_.empty();
                if (!isBusy_) break;
                job = std::move(jobs_.front());
                jobs_.pop_front();
            }
            job->Run();
        }
    }
}
