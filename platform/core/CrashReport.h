// What the program was doing when it crashed: a text with the call stack, one file for each day. The system's own
// handling of the crash follows. "c++filt < FILE" makes its names readable.
#pragma once

#include "core/Text.h"

// From now on for the whole process. Files are called by prefix and date: "ky20261226.rpt".
void InstallCrashReport(const CString& folder, const CString& prefix);

// Gives the calling thread the room in which the overflow of its own stack can still be reported.
void PrepareThreadForCrash();
