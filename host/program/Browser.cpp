#include "program/Browser.h"

#include "core/Process.h"
#include "program/FrameMgr.h"

void OpenUrlInBrowser(const CString& address)
{
    const auto tell = [manager = GetFrameMgr() ? GetFrameMgr()->GetSafeHwnd() : HWND()] {
        PostMessage(manager, WM_BROWSERFAILED());
    };
    if (!OpenAddress(address, tell)) tell();
}
