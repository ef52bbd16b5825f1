// Loads the history of many symbols before anybody looks at them, so that their charts open at once, also after a
// restart. On a worker.
#pragma once

#include "core/Text.h"

class CEvent;

// All symbols of this kind; sub-types joined with ",", or all.
std::vector<CString> RvNewBackHistObj(int exchange, int symbolType, const CString& subTypes);

// Waits for it. False: it does not come, or `stop` was set meanwhile.
bool RvBackHistExec(const CString& id, int frequency, const CEvent& stop);
