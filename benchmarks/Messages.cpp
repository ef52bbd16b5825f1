/*
 * Compares the cost of a message posted to a window with that of a plain Qt event posted to a
 * QObject. Each iteration resets a counter, posts a whole batch, and then pumps the event loop
 * until the receiver has counted them all.
 */
#include "benchmarks/Comparison.h"
#include "ui/Wnd.h"

#include <QCoreApplication>
#include <QEvent>

namespace
{
constexpr int kBatch = 20'000;
inline constexpr Message<void(int)> WM_COUNT{0x501};

class CountingWindow : public CWnd
{
public:
    CountingWindow()
    {
        On(WM_COUNT, &CountingWindow::OnCount);
        Create({});
    }
    ~CountingWindow() override { DestroyWindow(); }

    int count = 0;

private:
    void OnCount(int) { ++count; }
};

void PostToWindow(benchmark::State& state)
{
    CountingWindow window;
    for (auto _ : state) {
        window.count = 0;
        for (int i = 0; i < kBatch; ++i)
            PostMessage(window.GetSafeHwnd(), WM_COUNT(i));
        // The count ends the wait, not a single pass of the event loop, so a message that never
        // arrived would keep this loop running for ever.
        while (window.count < kBatch)
            QCoreApplication::processEvents();
    }
}

class CountingObject : public QObject
{
public:
    int count = 0;

protected:
    bool event(QEvent*) override
    {
        ++count;
        return true;
    }
};

void PostToolkitEvents(benchmark::State& state)
{
    CountingObject object;
    for (auto _ : state) {
        object.count = 0;
        for (int i = 0; i < kBatch; ++i)
            QCoreApplication::postEvent(&object, new QEvent(QEvent::User));
        while (object.count < kBatch)
            QCoreApplication::processEvents();
    }
}

const Comparison posting{"Messages posted and handled", 1.0 / 3, PostToWindow, PostToolkitEvents};
} // namespace
