// While it lives, what he orders, changes and cancels in Taiwan reaches the brokerage at once, but its answers wait; or
// those to what he asks there.
#pragma once

#include "core/HttpServer.h"
#include "core/Thread.h"

class CSlowAnswers
{
public:
    enum class To { Orders, Questions };
    explicit CSlowAnswers(To which = To::Orders, CString page = {}); // of the brokerage; empty: all
    ~CSlowAnswers();

    void Release() { goOn_.SetEvent(); }    // all, from now on
    CWorkerThread ReleaseAtEnd();           // of the program, which has given them up by then
    void HoldBack() { isHeldBack_ = true; } // the brokerage hears of nothing before that
    void LetOthersPass();                   // only what waits already goes on waiting
    bool IsAnyWaiting() const { return isAnyWaiting_; }
    void Lose() { areLost_ = true; } // what waits is no answer

private:
    WebReply Carry(const WebRequest& request);

    const CEvent goOn_{CEvent::Reset::ByHand};
    std::atomic<bool> areLost_ = false, isAnyWaiting_ = false, isHeldBack_ = false;
    const CString page_;
    CString brokerage_;
    CHttpServer line_{[this](const WebRequest& request) { return Carry(request); }};
};
