/*
 * Runs queued jobs in order on one thread, which shares ownership of the queue with the
 * CJobWorker. Add stores a job under gate and sets filled; the thread then runs jobs until Take
 * finds none.
 */
#include "kyUtil/JobWorker.h"

#include "core/Log.h"

#include <deque>

struct CJobWorker::Queue {
    void Work(const CEvent& stop)
    {
        while (WaitForAny({stop, filled}) == 1) {
            // One signal may stand for several jobs, so the queue is emptied before the next wait.
            while (RunNext())
                ;
        }
    }

    bool RunNext()
    {
        // Locked before Take, so that Finish cannot slip in between taking a job and running it.
        const std::scoped_lock guard(running);
        const std::unique_ptr<Job> job = Take();
        if (!job) return false;
        try {
            job->Run();
        } catch (const std::exception& fault) {
            LogLine(Format("A job was given up: %s", fault.what()));
        }
        return true;
    }

    std::unique_ptr<Job> Take()
    {
        const std::scoped_lock guard(gate);
        // Stays true until a later Take finds nothing, so IsIdle does not report idle during the
        // last job.
        isBusy = !jobs.empty();
        if (!isBusy) return nullptr;
        std::unique_ptr<Job> job = std::move(jobs.front());
        jobs.pop_front();
        return job;
    }

    std::mutex running; // while a job is at work
    std::mutex gate;
    std::deque<std::unique_ptr<Job>> jobs;
    bool isOpen = true;
    bool isBusy = false;
    CEvent filled;
};

CJobWorker::CJobWorker() : queue_(std::make_shared<Queue>()) {}
CJobWorker::~CJobWorker() { Stop(); }

void CJobWorker::Start()
{
    {
        const std::scoped_lock guard(queue_->gate);
        queue_->isOpen = true;
    }
    if (thread_.IsRunning()) return;
    thread_ = CWorkerThread([queue = queue_](const CEvent& stop) { queue->Work(stop); });
}

void CJobWorker::Add(std::unique_ptr<Job> job)
{
    const std::scoped_lock guard(queue_->gate);
    if (!queue_->isOpen) return;
    queue_->jobs.push_back(std::move(job));
    queue_->filled.SetEvent();
}

void CJobWorker::Clear()
{
    std::deque<std::unique_ptr<Job>> dropped; // freed outside the lock: what they hold may post another one
    // Must stay below dropped: locals are destroyed in reverse order, which unlocks gate first.
    const std::scoped_lock guard(queue_->gate);
    dropped.swap(queue_->jobs);
}

void CJobWorker::Finish() { const std::scoped_lock guard(queue_->running); }

bool CJobWorker::IsIdle() const
{
    const std::scoped_lock guard(queue_->gate);
    return queue_->jobs.empty() && !queue_->isBusy;
}

void CJobWorker::Stop()
{
    {
        const std::scoped_lock guard(queue_->gate);
        // Closed before Clear, so that jobs posted from now on are refused.
        queue_->isOpen = false;
    }
    Clear();
    thread_.Stop(kForever);
}
