/*
 * Queues raw packets from the market and checks them against the waiting tasks on its own thread.
 * PushPacket only stores a copy and wakes Run, which takes the whole queue and gives it to
 * DoCalcTask packet by packet. The queue and the task list have separate locks, so a push does not
 * wait for a calculation.
 */
#include "trade/touch/TaskAlgm.h"

#include "trade/touch/TickRecord.h"

CTaskAlgm1::CTaskAlgm1(std::function<void(const CMITTask&)> fire)
    : fire_(std::move(fire)), thread_([this](const CEvent& stop) { Run(stop); })
{
}

CTaskAlgm1::~CTaskAlgm1() = default;

void CTaskAlgm1::AddTasks(std::vector<TaskPtr> tasks)
{
    const std::scoped_lock guard(listLock_);
    std::ranges::move(tasks, std::back_inserter(tasks_));
}

std::vector<CTaskAlgm1::TaskPtr> CTaskAlgm1::RemoveTasks(const std::vector<CString>& ids)
{
    std::vector<TaskPtr> removed;
    const std::scoped_lock guard(listLock_);
    std::erase_if(tasks_, [&](const TaskPtr& task) {
        const bool isMeant = std::ranges::count(ids, task->GetTaskId()) > 0;
        if (isMeant) removed.push_back(task);
        return isMeant;
    });
    return removed;
}

std::vector<CTaskAlgm1::TaskPtr> CTaskAlgm1::RemoveAllTasks()
{
    const std::scoped_lock guard(listLock_);
    return std::exchange(tasks_, {});
}

std::vector<CMITTask> CTaskAlgm1::ListTasks() const
{
    // Copies, because CheckTask may change the tasks as soon as the lock is gone.
    std::vector<CMITTask> copies;
    const std::scoped_lock guard(listLock_);
    for (const TaskPtr& task : tasks_)
        copies.push_back(*task);
    return copies;
}

int CTaskAlgm1::GetTaskCount() const
{
    const std::scoped_lock guard(listLock_);
    return static_cast<int>(tasks_.size());
}

void CTaskAlgm1::PushPacket(std::string_view packet)
{
    {
        const std::scoped_lock guard(queueLock_);
        packets_.emplace_back(packet);
    }
    pushed_.SetEvent();
}

void CTaskAlgm1::Run(const CEvent& stop)
{
    while (WaitForAny({stop, pushed_}) != 0) {
        std::deque<CString> packets;
        {
            const std::scoped_lock guard(queueLock_);
            packets.swap(packets_);
        }
        // Once stop is set, the packets that are left are dropped.
        for (const CString& packet : packets)
            if (!stop.IsSet()) DoCalcTask(packet);
    }
}

void CTaskAlgm1::DoCalcTask(const CString& packet)
{
    // Filled under the lock but fired after it: fire_ may then call RemoveTasks, which takes the
    // same lock and would otherwise block. The shared pointers keep a task alive if another thread
    // removes it meanwhile.
    std::vector<TaskPtr> touched;
    {
        const std::scoped_lock guard(listLock_);
        std::ranges::copy_if(tasks_, std::back_inserter(touched), [&](const TaskPtr& task) {
            return task->CheckTask(TickRecord(packet));
        });
    }
    for (const TaskPtr& task : touched)
        fire_(*task);
}
