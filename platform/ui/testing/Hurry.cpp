#include "testing/Hurry.h"

#include "ui/inside/Presses.h"

#include <QApplication>
#include <QTest>

namespace
{
constexpr int kLongest = 3'600'000; // however busy the machine is
int standstill = 0;                 // negative: he presses later than the clock says
} // namespace

input::Hurry::Hurry()
{
    Presses::Get().SeeAll(); // until now he had time
    QApplication::setDoubleClickInterval(kLongest);
    Presses::reading = kLongest;
}

input::Hurry::~Hurry()
{
    SeeAtOnce();
    Presses::measureDelay = &Presses::MeasureDelay;
}

void input::Hurry::Wait(double part)
{
    standstill = -static_cast<int>(part * kLongest);
    Presses::measureDelay = [](std::uint64_t) { return standstill; };
}

void input::SeeAtOnce()
{
    QApplication::setDoubleClickInterval(1);
    Presses::reading = 0;
}

input::Standstill::Standstill(int milliseconds)
{
    Presses::Get().SeeAll(); // the windows that are open by now were so before
    standstill = milliseconds;
    Presses::measureDelay = [](std::uint64_t) { return standstill; };
}

input::Standstill::~Standstill() { Presses::measureDelay = &Presses::MeasureDelay; }

void input::Hurry::AwaitSlowProgram() { QTest::lastMouseTimestamp += kLongest; }
