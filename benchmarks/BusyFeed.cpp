#include "benchmarks/BusyFeed.h"

#include <QEventLoop>
#include <QTimer>

void RunFor(std::chrono::milliseconds time)
{
    QEventLoop loop;
    QTimer::singleShot(time, &loop, &QEventLoop::quit);
    loop.exec();
}
