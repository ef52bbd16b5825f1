#include "kyUtil/JobWorker.h"

#include "core/Log.h"

#include <deque>

struct CJobWorker::Queue {
    void Work(const CEvent& stop)
    {
        while (WaitForAny({stop, filled}) == 1) {
            while (const std::unique_ptr<Job> job = Take()) {
                try {
                    job->Run();
                } catch (const std::exception& fault) {
                    LogLine(Format("A job was given up: %s", fault.what()));
                }
            }
        }
    }

    std::unique_ptr<Job> Take()
    {
        const std::scoped_lock guard(gate);
        if (jobs.empty()) return nullptr;
        std::unique_ptr<Job> job = std::move(jobs.front());
        jobs.pop_front();
        return job;
    }

    std::mutex gate;
    std::deque<std::unique_ptr<Job>> jobs;
    bool isOpen = true;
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
    const std::scoped_lock guard(queue_->gate);
    dropped.swap(queue_->jobs);
}

void CJobWorker::Stop()
{
    {
        const std::scoped_lock guard(queue_->gate);
        queue_->isOpen = false;
    }
    Clear();
    thread_.Stop(kForever);
}
