// Which windows are handling what they were told: the first one called the next, and so on.
#pragma once

#include "ui/Message.h"

#include <vector>

std::vector<HWND>& GetHandlingWindows();
