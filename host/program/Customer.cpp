#include "program/Customer.h"

#include "base/LoginInfo.h"
#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "program/FrameMgr.h"
#include "ui/OpenDialogs.h"

namespace
{
void TellWindows(HWND window)
{
    SendMessage(window, WM_ANOTHERCUSTOMER());
    const CWnd* const told = FromHandle(window);
    if (!told) return;
    std::vector<HWND> inside;
    for (const CWnd* const child : told->GetChildren())
        inside.push_back(child->GetSafeHwnd());
    for (const HWND child : inside)
        TellWindows(child);
}
} // namespace

void TakeCustomer(const CString& account, const CString& password, const CDialog* login)
{
    CLoginInfo& known = GetLoginInfo();
    const bool isAnother = !known.userName.empty() && CompareNoCase(known.userName, account) != 0;
    known.userName = account;
    known.password = password;
    if (!isAnother) return;
    // A value that his login does not bring would stay that one's.
    known.fullUserID = account;
    known.defaultExchanges.clear();
    known.pushedExchanges.clear();
    static_cast<CustomerValues&>(known) = {};
    if (CompareNoCase(known.webUserID, account) != 0) static_cast<WebLogin&>(known) = {};

    const std::vector<CDialog*> dialogs = GetOpenDialogs();
    if (!login && !dialogs.empty()) login = dialogs.back();
    const bool pagesGiveWay = GetSysParam().savesByAccount || !GetUserFolderName().empty();
    for (CDialog* const dialog : dialogs) {
        if (dialog == login) continue;
        // His question about the pages beneath may be among them, and this customer's pages take their place.
        const CMainFrame* const frame = pagesGiveWay ? GetOwnerFrame(*dialog) : nullptr;
        if (frame) frame->GetWorkspaces().KeepAllPages();
        dialog->EndDialog(DialogResult::Cancel);
    }
    TellWindows(GetFrameMgr()->GetSafeHwnd());
    for (int index = 0; const CMainFrame* const frame = GetFrameMgr()->GetMainFrame(index); ++index)
        TellWindows(frame->GetSafeHwnd());
}
