/*
 * Lets the Qt event loop run for a set time and reports either the processor time used or the time
 * itself.
 */
#include "benchmarks/BusyFeed.h"

#include <QEventLoop>
#include <QTimer>

namespace
{
using namespace std::chrono_literals;
constexpr auto kRun = 1000ms;
} // namespace

void RunFor(std::chrono::milliseconds time)
{
    QEventLoop loop;
    QTimer::singleShot(time, &loop, &QEventLoop::quit);
    loop.exec();
}

void MeasureWork(benchmark::State& state)
{
    RunFor(300ms);
    for (auto _ : state) {
        const double before = GetWorked(CLOCK_PROCESS_CPUTIME_ID);
        RunFor(kRun);
        // Counts all threads, so it can exceed the second that passed.
        state.SetIterationTime(GetWorked(CLOCK_PROCESS_CPUTIME_ID) - before);
    }
}

void LetRunPass(benchmark::State& state)
{
    for (auto _ : state)
        state.SetIterationTime(Seconds(kRun));
}
