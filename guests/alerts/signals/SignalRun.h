// The signals that a pane shows for one state of its settings: those of each list, and of all together. A worker sorts
// out what comes; with other settings a new run begins beside it, so nobody ever waits for the old one.
#pragma once

#include "alerts/signals/SignalAdapter.h"
#include "alerts/signals/SignalFilter.h"
#include "alerts/signals/SignalListData.h"
#include "ui/Message.h"

#include <atomic>

class CJobWorker;

// To the pane: there is something else to show. Not again before it has looked.
inline constexpr Message<void()> WM_SIGNALSCHANGED{0x65D};

class CSignalRun final : public ISignalDataListener, public std::enable_shared_from_this<CSignalRun>
{
public:
    CSignalRun(HWND pane, CJobWorker& worker, const CSignalModeData& settings);

    // --- The pane. An empty list means all of them.
    SharedSignals GetItems(const CString& list) const;
    void SetSeen() { isTold_ = false; }
    void LoadAll();                                           // what came before
    void ShowList(const CString& before, const CString& now); // this one is kept whole

    void OnSignalData(const CString& list, const SharedSignals& batch) override;
    void DoSunrise(const CString& list) override;
    void OnReset() override;

private:
    using Lists = std::map<CString, CSignalListData>;

    template <class Job>
    void Post(Job job); // to the worker, with this run
    void Load(Lists::value_type& list);
    void Add(const CString& list, const Signals& batch);
    void JoinAll();
    void Tell();

    const HWND pane_;
    CJobWorker& worker_;
    const CSignalFilter filter_;
    Lists lists_; // always the same ones
    CSignalListData all_{CSignalListData::Content::AllLists};
    std::atomic<bool> isTold_ = false;
};
