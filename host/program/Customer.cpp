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

    // This customer's pages take the place of his, and he may not have answered what becomes of them.
    const bool pagesGiveWay = GetSysParam().savesByAccount || !GetUserFolderName().empty();
    for (int index = 0; const CMainFrame* const frame = GetFrameMgr()->GetMainFrame(index); ++index)
        if (pagesGiveWay) frame->GetWorkspaces().KeepAllPages();
    const std::vector<CDialog*> dialogs = GetOpenDialogs();
    if (!login && !dialogs.empty()) login = dialogs.back();
    for (CDialog* const dialog : dialogs)
        if (dialog != login) dialog->EndDialog(DialogResult::Cancel);
    TellWindows(GetFrameMgr()->GetSafeHwnd());
    for (int index = 0; CMainFrame* const frame = GetFrameMgr()->GetMainFrame(index); ++index) {
        TellWindows(frame->GetSafeHwnd());
        frame->GetSymbolInput().ShowSymbol({}); // the last one in the boxes was his
    }
}
