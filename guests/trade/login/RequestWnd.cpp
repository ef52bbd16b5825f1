#include "trade/login/RequestWnd.h"

#include "kyTrade/DealMgr.h"
#include "resources/texts/Deal.h"
#include "resources/texts/Login.h"
#include "trade/login/MgrLm2.h"

CRequestWnd::CRequestWnd() { On(WM_REQUESTDONE, &CRequestWnd::Finish); }

CRequestWnd::~CRequestWnd() = default;

void CRequestWnd::Ask(const RequestPtr& request, int seconds, Answer answer)
{
    constexpr int kSecond = 1'000;
    if (!GetSafeHwnd()) return;
    pending_[++lastCookie_] = {request, GetTickCount() + seconds * kSecond, std::move(answer)};
    request->Call(GetSafeHwnd(), lastCookie_);
    if (!clock_.IsRunning()) clock_.Start(kSecond);
}

void CRequestWnd::CancelAll()
{
    for (const auto& [cookie, pending] : std::exchange(pending_, {}))
        pending.request->Cancel();
}

void CRequestWnd::Finish(int cookie)
{
    constexpr int kNextLook = 30;
    if (pending_.contains(cookie) && isBusy_ && isBusy_()) {
        late_.insert(cookie);
        return nextLook_.StartOnce(kNextLook);
    }
    const auto ended = pending_.extract(cookie);
    if (!ended) return;
    const ResultPtr result = ended.mapped().request->GetResult();
    if (!result) ended.mapped().request->Cancel();
    ended.mapped().answer(result);
    if (CMgrLm2* const logins = GetMgrLm2(); logins && !IsAnswered(result)) logins->NoteSilence(result);
}

void CRequestWnd::OnSecond()
{
    if (pending_.empty()) clock_.Stop();
    for (const auto& [cookie, pending] : pending_)
        if (GetTickCount() >= pending.deadline) PostMessage(GetSafeHwnd(), WM_REQUESTDONE(cookie));
}

void CRequestWnd::FinishLate()
{
    for (const int cookie : std::exchange(late_, {}))
        PostMessage(GetSafeHwnd(), WM_REQUESTDONE(cookie));
}

bool IsAnswered(const ResultPtr& result) { return result && result->delivery == ITSResult::Delivery::Answered; }

CString DescribeFailure(const ResultPtr& result)
{
    if (!IsAnswered(result)) return text::TradeServerSilent;
    return result->IsGood() ? CString(text::NoResult) : CDealMgr::XferErrorCode(*result);
}
