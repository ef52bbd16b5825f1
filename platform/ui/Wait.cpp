#include "ui/Wait.h"

#include "ui/inside/Presses.h"

#include <QEventLoop>

int WaitWithMessages(const std::vector<CEvent>& events, int ms)
{
    int index = WaitForAny(events, 0);
    if (index != kTimedOut) return index; // nothing happens before he goes on
    const std::optional<Presses::Origin> origin = Presses::Get().GetHandled();
    QEventLoop loop;
    CWorkerThread watch([&, all = events](const CEvent& stop) mutable {
        all.push_back(stop);
        index = WaitForAny(all, ms);
        QMetaObject::invokeMethod(&loop, &QEventLoop::quit, Qt::QueuedConnection);
    });
    loop.exec();
    watch.Stop(kForever);
    if (origin) Presses::Get().GoOnFrom(*origin); // and not with what he has pressed meanwhile
    return index < std::ssize(events) ? index : kTimedOut;
}
