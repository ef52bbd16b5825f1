// What went wrong last. Whoever fails leaves the reason here, on any thread, and answers false; whoever knows the user
// shows it. The last reason holds.
#pragma once

#include "core/Ids.h"

class CWnd;

void kySetErrText(const CString& reason);
template <class... Values>
void kySetErrCode(TextId reason, const Values&... values)
{
    kySetErrText(Format(CString(reason), values...));
}
void kyResetErrCode();

CString kyGetErrString(); // empty: nothing went wrong

void kyShowErrMessage(CWnd* owner); // and forgets it; without a reason nothing is shown
