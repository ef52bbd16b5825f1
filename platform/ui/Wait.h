// Waits that the user may go on working in, or at least see and stop.
#pragma once

#include "core/Thread.h"

// As WaitForAny, but messages and input go on too. Handlers run meanwhile, so whoever waits must expect to find
// things changed. A press that waits goes on as itself, and older, whatever he has pressed meanwhile. Also kTimedOut
// when the program ends.
int WaitWithMessages(const std::vector<CEvent>& events, int ms = kForever);
