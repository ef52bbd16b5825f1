#include "ui/Wait.h"

#include <QEventLoop>

int WaitWithMessages(const std::vector<CEvent>& events, int ms)
{
    int index = kTimedOut;
    QEventLoop loop;
    CWorkerThread watch([&, all = events](const CEvent& stop) mutable {
        all.push_back(stop);
        index = WaitForAny(all, ms);
        QMetaObject::invokeMethod(&loop, &QEventLoop::quit, Qt::QueuedConnection);
    });
    loop.exec();
    watch.Stop(kForever);
    return index < std::ssize(events) ? index : kTimedOut;
}
