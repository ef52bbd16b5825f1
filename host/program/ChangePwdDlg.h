// The customer changes the password of his login.
#pragma once

#include "kyUI/SmallEdits.h"
#include "resources/dialogs/Login.h"
#include "ui/Dialog.h"

class CChangePwdDlg : public CDialog
{
    using Item = dialog::ChangePassword;

public:
    // Whose password it is: all with which he trades, or else that of the login.
    struct Account {
        CString id;
        CString name;
    };
    CChangePwdDlg(CWnd* owner, std::vector<Account> accounts, CString password);

protected:
    bool OnInitDialog() override;
    void DoDataExchange(CDataExchange& dx) override;
    void OnOK() override;
    virtual bool ChangePwd(const CString& password, CString& reason); // at the login service

private:
    void ShowName();

    CBalloonEdit oldEdit_{this, Item::OldPassword};
    CBalloonEdit newEdit_{this, Item::NewPassword};
    CBalloonEdit againEdit_{this, Item::Again};
    const std::vector<Account> accounts_;
    const CString password_;
    CString old_;
    CString new_;
    CString again_;
};
