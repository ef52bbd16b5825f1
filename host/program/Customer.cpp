#include "program/Customer.h"

#include "base/LoginInfo.h"
#include "program/FrameMgr.h"
#include "program/MsgBoardDlg.h"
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
    CloseMessageBoard();
    GetFrameMgr()->GetNotices().CloseAll();
    for (CDialog* const dialog : GetOpenDialogs())
        if (dialog != login) dialog->EndDialog(DialogResult::Cancel);
}
