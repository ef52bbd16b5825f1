// Holds the market's trades against the orders that wait for a price, on a thread of its own. A touched one stays in
// the list until somebody takes it out, and whoever does has it alone.
#pragma once

#include "core/Thread.h"
#include "trade/touch/MITTask.h"

#include <deque>

class CTaskAlgm1
{
public:
    using TaskPtr = std::shared_ptr<CMITTask>;

    explicit CTaskAlgm1(std::function<void(const CMITTask& task)> fire); // on the thread; once for each task
    ~CTaskAlgm1();

    void AddTasks(std::vector<TaskPtr> tasks);
    std::vector<TaskPtr> RemoveTasks(const std::vector<CString>& ids); // those that were still there
    std::vector<TaskPtr> RemoveAllTasks();
    std::vector<CMITTask> ListTasks() const; // as they are now, in the order in which they came
    int GetTaskCount() const;

    void PushPacket(std::string_view packet); // from any thread

private:
    void Run(const CEvent& stop);
    void DoCalcTask(const CString& packet);

    const std::function<void(const CMITTask& task)> fire_;
    mutable std::mutex listLock_;
    std::vector<TaskPtr> tasks_;
    std::mutex queueLock_;
    std::deque<CString> packets_;
    const CEvent pushed_;
    CWorkerThread thread_; // ends before all that it uses
};
