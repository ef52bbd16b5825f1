#include "program/Customer.h"

#include "base/LoginInfo.h"
#include "program/MsgBoardDlg.h"
#include "ui/OpenDialogs.h"

void TakeCustomer(const CString& account, const CString& password, const CDialog* login)
{
    CLoginInfo& known = GetLoginInfo();
    const bool isAnother = !known.userName.empty() && CompareNoCase(known.userName, account) != 0;
    known.userName = account;
    known.password = password;
    if (!isAnother) return;
    CloseMessageBoard();
    for (CDialog* const dialog : GetOpenDialogs())
        if (dialog != login) dialog->EndDialog(DialogResult::Cancel);
}
