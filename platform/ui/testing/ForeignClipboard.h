// What another program has on the clipboard. It is asked each time that somebody wants to have it.
#pragma once

#include "core/Text.h"

#include <functional>

void HoldClipboard(std::function<CString()> answer); // to whatever format is asked for
