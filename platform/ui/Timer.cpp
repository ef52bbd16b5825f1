/*
 * Drives a handler of the owner from a toolkit timer that is made at the first start and used
 * again by later ones. If the owner is a window, each tick first checks that it still exists and
 * otherwise stops the timer.
 */
#include "ui/Timer.h"

#include "ui/Wnd.h"

#include <QTimer>

class CTimer::Clock : public QTimer
{
public:
    Clock(CCmdTarget& owner, Callback handler) : owner_(owner), window_(dynamic_cast<CWnd*>(&owner)), handler_(handler)
    {
    }

protected:
    void timerEvent(QTimerEvent*) override
    {
        if (window_ && !window_->GetSafeHwnd()) return stop();
        // Stopped before the handler runs, so the handler can start it again without that being
        // undone here.
        if (isSingleShot()) stop();
        // The handler may end the owner, and this timer with it.
        std::optional<CWnd::Call> call;
        if (window_) call.emplace(*window_);
        handler_(owner_);
    }

private:
    CCmdTarget& owner_;
    CWnd* window_;
    Callback handler_;
};

CTimer::~CTimer()
{
    if (!clock_) return;
    clock_->stop();
    // The handler may destroy the owner while timerEvent is still running, so the clock itself
    // goes later, from the event loop.
    clock_->deleteLater();
}

void CTimer::Begin(int milliseconds, bool once)
{
    if (!clock_) clock_ = new Clock(owner_, handler_);
    clock_->setTimerType(milliseconds < 500 ? Qt::PreciseTimer : Qt::CoarseTimer);
    clock_->setSingleShot(once);
    clock_->start(milliseconds);
}

void CTimer::Start(int period) { Begin(period, false); }
void CTimer::StartOnce(int delay) { Begin(delay, true); }

void CTimer::Stop()
{
    if (clock_) clock_->stop();
}

bool CTimer::IsRunning() const { return clock_ && clock_->isActive(); }
