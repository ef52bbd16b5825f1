// What the customer's desktop tells the program.
#pragma once

namespace input
{
void LogOutOfDesktop(); // or shut the machine down from its menu
} // namespace input
