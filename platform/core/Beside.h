// What the windows' thread gives away without waiting for it.
#pragma once

#include <functional>

// As RunBeside (core/Thread.h), and in one order with it, but returns at once. Any other thread does the work itself.
void StartBeside(std::function<void()> work);
