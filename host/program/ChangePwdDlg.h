// The customer changes one password: that of his login, or in a derived dialog of a user with whom he trades.
#pragma once

#include "kyUI/SmallEdits.h"
#include "resources/dialogs/Login.h"
#include "ui/Dialog.h"

class CChangePwdDlg : public CDialog
{
    using Item = dialog::ChangePassword;

public:
    struct Account {
        CString id;
        CString name;
    };
    CChangePwdDlg(CWnd* owner, Account account, CString password);

protected:
    bool OnInitDialog() override;
    void DoDataExchange(CDataExchange& dx) override;
    void OnOK() override;
    // At the login service. What he has to know is trouble, also about a password that is changed.
    virtual bool ChangePwd(const CString& password, CString& trouble);

private:
    CBalloonEdit oldEdit_{this, Item::OldPassword};
    CBalloonEdit newEdit_{this, Item::NewPassword};
    CBalloonEdit againEdit_{this, Item::Again};
    const Account account_;
    const CString password_;
    CString old_;
    CString new_;
    CString again_;
};
