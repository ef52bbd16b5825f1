#include "program/Customer.h"

#include "base/LoginInfo.h"
#include "base/SysParam.h"
#include "frame/MainFrame.h"
#include "kyUI/HtmlMessage.h"
#include "program/FrameMgr.h"
#include "program/MsgBoardDlg.h"
#include "program/SystemEnd.h"
#include "ui/OpenDialogs.h"

void TakeCustomer(const CString& account, const CString& password, const CDialog* login)
{
    CLoginInfo& known = GetLoginInfo();
    const bool isAnother = !known.userName.empty() && CompareNoCase(known.userName, account) != 0;
    known.userName = account;
    known.password = password;
    if (!isAnother) return;
    // A value that his login does not bring would stay that one's.
    known.fullUserID = account;
    for (CString* const value : {&known.realTimeKey,
                                 &known.exchangeRights,
                                 &known.newsRights,
                                 &known.applicationRights,
                                 &known.defaultExchanges,
                                 &known.pushedExchanges,
                                 &known.lastLogin,
                                 &known.logoutTime})
        value->clear();
    if (CompareNoCase(known.webUserID, account) != 0) // the brokerage's pages would open that one's accounts
        for (CString* const value : {&known.webUserID, &known.webSession, &known.webToken, &known.webLoginID})
            value->clear();
    for (CWnd* const owned : GetFrameMgr()->GetChildren()) // web pages, perhaps with his accounts
        if (dynamic_cast<CHtmlMsgDlg*>(owned)) owned->DestroyWindow();
    CloseMessageBoard();
    GetFrameMgr()->GetNotices().CloseAll();

    const std::vector<CDialog*> dialogs = GetOpenDialogs();
    if (!login && !dialogs.empty()) login = dialogs.back();
    for (CDialog* const dialog : dialogs) {
        if (dialog == login) continue;
        // His question about the pages beneath may be among them, and this customer's pages take their place.
        const CMainFrame* const frame = GetSysParam().savesByAccount ? GetOwnerFrame(*dialog) : nullptr;
        if (frame) KeepPages(*frame);
        dialog->EndDialog(DialogResult::Cancel);
    }
}
