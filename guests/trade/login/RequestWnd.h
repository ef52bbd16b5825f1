// Requests that run while the customer goes on working. What is cancelled, or outlives this window, is never answered.
#pragma once

#include "LmProxy2/Request.h"
#include "ui/Timer.h"
#include "ui/Wnd.h"

#include <functional>
#include <map>
#include <set>

class CRequestWnd : public CWnd
{
public:
    using Answer = std::function<void(const ResultPtr& result)>; // null: the time is over

    CRequestWnd();
    ~CRequestWnd() override;

    bool Create(CWnd& parent) { return CWnd::Create({.parent = &parent, .style = WS_CHILD}); }
    void Ask(const RequestPtr& request, int seconds, Answer answer);
    void CancelAll();
    void DelayWhile(std::function<bool()> isBusy) { isBusy_ = std::move(isBusy); } // answers wait as long as it is so
    bool IsPending() const { return !pending_.empty(); }

protected:
    void OnDestroy() override { CancelAll(); }

private:
    struct Pending {
        RequestPtr request;
        std::int64_t deadline = 0;
        Answer answer;
    };

    void Finish(int cookie);
    void OnSecond();
    void FinishLate();

    std::map<int, Pending> pending_;
    int lastCookie_ = 0;
    CTimer clock_{this, &CRequestWnd::OnSecond};
    std::function<bool()> isBusy_;
    std::set<int> late_;
    CTimer nextLook_{this, &CRequestWnd::FinishLate};
};

bool IsAnswered(const ResultPtr& result);         // by the server, be it with a refusal
CString DescribeFailure(const ResultPtr& result); // for the customer; never empty
