/*
 * Binds a pane's settings, tab and visibility to a CSignalRun. Start creates the run, follows the
 * lists and has the earlier signals loaded; Stop undoes this, and ApplySettings swaps the settings
 * between the two. Without a run the getters return empty results, so the window may ask at any
 * time.
 */
#include "alerts/signals/SignalUIDataManager.h"

#include "alerts/signals/SignalRun.h"
#include "resources/texts/Signals.h"

namespace
{
CSignalCallBackDataAdapter& GetAdapter() { return CSignalCallBackDataAdapter::GetInstance(); }
} // namespace

CSignalUIDataManager::CSignalUIDataManager() = default;
CSignalUIDataManager::~CSignalUIDataManager() { Term(); }

void CSignalUIDataManager::Start()
{
    worker_.Start();
    // The run keeps the window handle it gets here, so SetObserver must come before; a later one
    // reaches just the next run.
    run_ = std::make_shared<CSignalRun>(pane_, worker_, settings_);
    // Listening begins before the lists are followed, so that what they tell at once finds its
    // listener.
    GetAdapter().AddListener(*run_);
    GetAdapter().SubscribeLists(settings_.GetAlertIDs());
    GetAdapter().SetKeepAll(GetCurrentList(), true);
    run_->LoadAll();
    run_->ShowList({}, GetCurrentList());
}

// What the worker has begun for the old run it may end: nobody looks at it any more.
void CSignalUIDataManager::Stop()
{
    if (!run_) return;
    GetAdapter().RemoveListener(*run_);
    // settings_ and tab_ must still be those that Start or SelectTab used, as they name what is
    // given back here.
    GetAdapter().SetKeepAll(GetCurrentList(), false);
    GetAdapter().UnsubscribeLists(settings_.GetAlertIDs());
    worker_.Clear();
    run_ = nullptr;
}

void CSignalUIDataManager::Activate(bool active)
{
    // A repeated call with the same value ends here; otherwise the lists would be followed twice
    // and released once.
    if (std::exchange(isActive_, active) == active) return;
    if (active) Start();
    else Stop();
}

void CSignalUIDataManager::ApplySettings(const CSignalModeData& settings)
{
    Stop();
    if (settings_.GetAlertIDs() != settings.GetAlertIDs()) tab_ = 0; // its number means another one now
    settings_ = settings;
    if (isActive_) Start();
}

void CSignalUIDataManager::Term()
{
    Activate(false);
    worker_.Stop();
}

void CSignalUIDataManager::Refresh()
{
    if (run_) GetAdapter().Resubscribe();
}

// --- Tabs

CString CSignalUIDataManager::GetCurrentList() const
{
    const std::vector<CString>& lists = settings_.GetAlertIDs();
    // A single list is shown as itself even on tab 0, and so is kept whole. With several, tab 0
    // means all of them and tab 2 is lists[1].
    if (lists.size() == 1) return lists.front();
    return tab_ == 0 ? CString() : lists[static_cast<std::size_t>(tab_) - 1];
}

void CSignalUIDataManager::SelectTab(int tab)
{
    if (tab < 0 || tab >= settings_.GetTabCount() || tab == tab_) return;
    // To be read before tab_ changes, or the former list would stay kept whole.
    const CString before = GetCurrentList();
    tab_ = tab;
    if (!run_) return;
    GetAdapter().SetKeepAll(before, false);
    GetAdapter().SetKeepAll(GetCurrentList(), true);
    run_->ShowList(before, GetCurrentList());
}

CString CSignalUIDataManager::GetTabCaption(int tab) const
{
    if (tab < 0 || tab > std::ssize(settings_.GetAlertIDs())) return {};
    if (tab == 0) return text::AllConditions;
    return GetAlertListCaption(settings_.GetAlertIDs()[static_cast<std::size_t>(tab) - 1], settings_.choice.conditions);
}

// --- Signals

SharedSignals CSignalUIDataManager::GetItems() const
{
    return run_ ? run_->GetItems(GetCurrentList()) : std::make_shared<const Signals>();
}

void CSignalUIDataManager::SetSeen()
{
    if (run_) run_->SetSeen();
}

CString CSignalUIDataManager::GetCaption(const CSignalItem& signal) const
{
    return GetAlertListCaption(signal.list, settings_.choice.conditions);
}

bool CSignalUIDataManager::HasTickerItems() const { return run_ && !run_->GetItems({})->empty(); }

SignalPtr CSignalUIDataManager::NextTickerItem()
{
    constexpr int kMost = 50;
    if (!HasTickerItems()) return nullptr;
    const SharedSignals all = run_->GetItems({});
    const int count = static_cast<int>(std::min<std::ptrdiff_t>(std::ssize(*all), kMost));
    // Another newest signal sends the ticker back to the front. With a, b, c it gives c, b, a and
    // then c again; once d has come, the next is d. Of 200 signals just the last 50 take turns.
    const bool isNews = std::exchange(newest_, all->back()) != all->back();
    if (isNews || tickerPosition_ >= count) tickerPosition_ = 0;
    return (*all)[all->size() - 1 - static_cast<std::size_t>(tickerPosition_++)];
}
