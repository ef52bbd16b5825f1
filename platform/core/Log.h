// Where the platform tells what went wrong and nobody else can know. The program's log takes these lines over;
// before and after it they go to the terminal.
#pragma once

#include "core/Text.h"

using LogSink = void (*)(const CString& line);

// From any thread. Null gives the lines back to the terminal.
void SetLogSink(LogSink sink);

// One line for one event, without secrets.
void LogLine(const CString& line);
