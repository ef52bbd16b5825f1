#include "kyUI/PeriodicPostThread.h"

bool CPeriodicPostThread::Start(HWND window, Message<void(PeriodicTick)> message, int interval)
{
    if (!window || message.GetNumber() == 0) return false;
    Stop();
    Resume();
    worker_ = CWorkerThread([=, running = running_](const CEvent& stop) {
        std::weak_ptr<const void> pending;
        while (WaitForAny({stop, running}) == 1) {
            if (pending.expired()) {
                PeriodicTick tick{std::make_shared<int>()};
                pending = tick.pending;
                PostMessage(window, message(std::move(tick)));
            }
            if (stop.Wait(interval > 0 ? interval : 100)) return;
        }
    });
    return true;
}
