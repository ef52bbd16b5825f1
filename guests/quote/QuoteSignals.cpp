#include "quote/QuoteSignals.h"

#include "RvProxy/RvProxy.h"
#include "alerts/signals/SignalFilter.h"
#include "core/ClockTime.h"
#include "kyStock/StockAttr.h"

namespace
{
constexpr int kFresh = 60; // seconds
constexpr int kOldest = 4; // calls of ExpireMarks after which a mark is gone

// Lists that tell of a market and not of a symbol.
constexpr const char* kIgnored[] = {
    "AL000146.TW", "AL000147.TW", "AL000148.TW", "AL000149.TW", "AL000150.TW", "AL000151.TW", "AL000152.TW"};

int GetMarketSecond() { return ToSecondOfDay(RvGetServerTime()); }
} // namespace

CQuotePaneSignalDataMgr::CQuotePaneSignalDataMgr() = default;
CQuotePaneSignalDataMgr::~CQuotePaneSignalDataMgr() { SetActive(false); }

// --- Which lists it follows

void CQuotePaneSignalDataMgr::SetModeData(const CQuoteModeData::Signals& settings)
{
    Unsubscribe();
    settings_ = settings;
    if (isActive_) Subscribe();
}

void CQuotePaneSignalDataMgr::SetActive(bool active)
{
    if (std::exchange(isActive_, active) == active) return;
    if (active) Subscribe();
    else Unsubscribe();
}

void CQuotePaneSignalDataMgr::Subscribe()
{
    if (!settings_.showMessageField || settings_.checkedAlertID.empty()) return;
    isSubscribed_ = true;
    CSignalCallBackDataAdapter& adapter = CSignalCallBackDataAdapter::GetInstance();
    adapter.AddListener(*this);
    adapter.SubscribeLists(settings_.checkedAlertID);
    // Those of a list that somebody else follows already are not told again.
    for (const CString& list : settings_.checkedAlertID) {
        Signals known = adapter.GetItems(list);
        if (!known.empty()) OnSignalData(list, std::make_shared<const Signals>(std::move(known)));
    }
}

void CQuotePaneSignalDataMgr::Unsubscribe()
{
    if (!std::exchange(isSubscribed_, false)) return;
    CSignalCallBackDataAdapter::GetInstance().RemoveListener(*this);
    CSignalCallBackDataAdapter::GetInstance().UnsubscribeLists(settings_.checkedAlertID);
    batches_.clear();
    marks_.clear();
}

void CQuotePaneSignalDataMgr::Reload()
{
    if (isSubscribed_) CSignalCallBackDataAdapter::GetInstance().Resubscribe();
}

void CQuotePaneSignalDataMgr::OnReset()
{
    marks_.clear();
    PostMessage(table_, WM_QUOTESIGNALS());
}

// --- What comes in

void CQuotePaneSignalDataMgr::OnSignalData(const CString& list, const SharedSignals& batch)
{
    if (std::ranges::count(kIgnored, list) > 0) return;
    bool isFirst = false;
    {
        const std::scoped_lock guard(lock_);
        isFirst = batches_.empty();
        batches_.push_back(batch);
    }
    if (isFirst) PostMessage(table_, WM_QUOTESIGNALS());
}

void CQuotePaneSignalDataMgr::ProcessSignals()
{
    std::vector<SharedSignals> batches;
    {
        const std::scoped_lock guard(lock_);
        batches.swap(batches_);
    }
    int now = GetMarketSecond();
    if (RvGetServerDate() == 0) // nobody has told the time yet, so the newest signal does
        for (const SharedSignals& batch : batches)
            now = std::max(now, batch->back()->trade.time);
    for (const SharedSignals& batch : batches)
        for (const SignalPtr& signal : *batch)
            Mark(*signal, now);
}

// A day's signals come all at once when a list is first asked for, so the cheap look comes first.
void CQuotePaneSignalDataMgr::Mark(const CSignalItem& signal, int now)
{
    const int time = signal.trade.time;
    if (time == 0 || std::abs(now - time) >= kFresh || std::ranges::count(settings_.checkedAlertID, signal.list) == 0)
        return;
    const auto known = marks_.find(signal.trade.symbol);
    if (known != marks_.end() && std::pair(signal.tradeDate, time) < std::pair(known->second.date, known->second.time))
        return;
    if (!PassesCondition(settings_.alertCondition, signal, GetVolumeUnit(CStaticKey(signal.trade.symbol)))) return;

    marks_[signal.trade.symbol] = {.list = signal.list, .date = signal.tradeDate, .time = time};
}

bool CQuotePaneSignalDataMgr::ExpireMarks()
{
    for (auto& [symbol, mark] : marks_)
        ++mark.age;
    return std::erase_if(marks_, [](const auto& mark) { return mark.second.age >= kOldest; }) > 0;
}

// The market may tell what its lists are called only after their first signals.
std::optional<QuoteMessage> CQuotePaneSignalDataMgr::GetSignalTextAndColor(const CString& symbol) const
{
    const auto known = marks_.find(symbol);
    if (known == marks_.end()) return std::nullopt;
    const auto& [list, date, time, age] = known->second;
    const CString caption = GetAlertListCaption(list, settings_.alertCondition);
    return QuoteMessage{.text = Format("%02d:%02d:%02d %s", time / 3600, time / 60 % 60, time % 60, caption),
                        .color = GetSignalColor(list)};
}
