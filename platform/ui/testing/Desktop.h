// What the customer's desktop tells the program.
#pragma once

#include <functional>

class CWnd;

namespace input
{
void LogOutOfDesktop(); // or shut the machine down from its menu
// The window that lies above the others afterwards, of those that the step brings forward.
CWnd* FindTopAfter(const std::function<void()>& step);
} // namespace input
