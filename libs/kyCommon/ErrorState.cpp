/*
 * Keeps a single reason for the whole program behind a mutex.
 */
#include "kyCommon/ErrorState.h"

#include "ui/MessageBox.h"

namespace
{
std::mutex gate;
CString lastReason;
} // namespace

void kySetErrText(const CString& reason)
{
    const std::scoped_lock guard(gate);
    lastReason = reason;
}

void kyResetErrCode() { kySetErrText({}); }

CString kyGetErrString()
{
    const std::scoped_lock guard(gate);
    return lastReason;
}

void kyShowErrMessage(CWnd* owner)
{
    const CString reason = kyGetErrString();
    // Forgotten before the box opens, so a reason that arrives while it is open stays for the next
    // call.
    kyResetErrCode();
    if (!reason.empty()) ShowMessage(owner, reason, MB_ICONEXCLAMATION);
}
