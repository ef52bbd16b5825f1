// Drives a program in a test: each step runs once no message waits any more.
#pragma once

#include "core/Text.h"
#include "ui/WinApp.h"

#include <functional>
#include <vector>

class CWnd;

namespace input
{
// Runs the program and takes the steps while it lives. Returns what the program returns.
int Run(CWinApp& app, std::vector<std::function<void()>> steps);

// Lets everything happen that is due by now.
void Settle();

// What the user does when he closes a window by its frame.
void Close(CWnd& window);

// Leaves what the window shows as a PNG in the folder of test pictures.
void SavePicture(const CWnd& window, const CString& name);
} // namespace input
