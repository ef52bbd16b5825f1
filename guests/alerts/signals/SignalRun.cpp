/*
 * Sorts incoming signals by list and joins them into one common list, on a worker. LoadAll,
 * ShowList and the listener's methods change nothing themselves: each queues a job, the job
 * changes lists_ and all_, and Tell then posts a message to the pane. The pane reads the outcome
 * through GetItems.
 */
#include "alerts/signals/SignalRun.h"

#include "kyUtil/JobWorker.h"

CSignalRun::CSignalRun(HWND pane, CJobWorker& worker, const CSignalModeData& settings)
    : pane_(pane), worker_(worker), filter_(settings.choice)
{
    // The keys are settled here for good: callers look lists up without a lock while the worker
    // fills them, so nothing may be added or erased later.
    for (const CString& list : settings.GetAlertIDs())
        lists_.try_emplace(list, CSignalListData::Content::OneList);
}

SharedSignals CSignalRun::GetItems(const CString& list) const
{
    if (list.empty()) return all_.GetItems();
    const auto known = lists_.find(list);
    return known == lists_.end() ? std::make_shared<const Signals>() : known->second.GetItems();
}

void CSignalRun::Tell()
{
    // exchange returns the old value, so ten batches before the pane calls SetSeen post one
    // message.
    if (!isTold_.exchange(true)) PostMessage(pane_, WM_SIGNALSCHANGED());
}

// --- What is left to the worker

template <class Job>
void CSignalRun::Post(Job job)
{
    // The job shares ownership of the run, so the run outlives a pane that drops it. That needs a
    // run held by a shared_ptr.
    worker_.Post([self = shared_from_this(), job = std::move(job)] {
        job(*self);
        self->Tell();
    });
}

void CSignalRun::LoadAll()
{
    Post([](CSignalRun& run) {
        for (auto& list : run.lists_)
            run.Load(list);
        run.JoinAll();
    });
}

void CSignalRun::ShowList(const CString& before, const CString& now)
{
    Post([before, now](CSignalRun& run) {
        if (const auto list = run.lists_.find(before); list != run.lists_.end()) list->second.SetKeepAll(false);
        const auto list = run.lists_.find(now);
        if (list == run.lists_.end()) return;
        list->second.SetKeepAll(true);
        run.Load(*list);
        run.JoinAll(); // with what has only now come with it
    });
}

void CSignalRun::OnSignalData(const CString& list, const SharedSignals& batch)
{
    if (lists_.contains(list)) Post([list, batch](CSignalRun& run) { run.Add(list, *batch); });
}

void CSignalRun::DoSunrise(const CString& list)
{
    if (!lists_.contains(list)) return;
    Post([list](CSignalRun& run) {
        run.lists_.at(list).Clear();
        run.JoinAll();
    });
}

void CSignalRun::OnReset()
{
    Post([](CSignalRun& run) {
        for (auto& [list, data] : run.lists_)
            data.Clear();
        run.all_.Clear();
    });
}

// --- The worker

void CSignalRun::Load(Lists::value_type& list)
{
    list.second.Assign(filter_.FilterSignals(CSignalCallBackDataAdapter::GetInstance().GetItems(list.first)));
}

void CSignalRun::Add(const CString& list, const Signals& batch)
{
    const CSignalListData::Added added = lists_.at(list).Merge(filter_.FilterSignals(batch));
    // On a new day the common list is built anew from all lists; otherwise merging just what was
    // added spares that work.
    if (added.isNewDay) JoinAll();
    else all_.Merge(added.items);
}

void CSignalRun::JoinAll()
{
    Signals all;
    for (const auto& [list, data] : lists_) {
        const SharedSignals items = data.GetItems();
        all.insert(all.end(), items->begin(), items->end());
    }
    all_.Assign(all);
}
