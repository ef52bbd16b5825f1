#include "testing/Hurry.h"

#include <QApplication>
#include <QTest>

namespace
{
constexpr int kLongest = 3'600'000; // however busy the machine is
}

input::Hurry::Hurry() : calm_(QApplication::doubleClickInterval()) { QApplication::setDoubleClickInterval(kLongest); }

input::Hurry::~Hurry() { QApplication::setDoubleClickInterval(calm_); }

void input::Hurry::AwaitSlowProgram() { QTest::lastMouseTimestamp += kLongest; }
