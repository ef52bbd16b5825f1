// The customer changes the password of his login.
#pragma once

#include "kyUI/SmallEdits.h"
#include "resources/dialogs/Login.h"
#include "ui/Dialog.h"

class CChangePwdDlg : public CDialog
{
    using Item = dialog::ChangePassword;

public:
    CChangePwdDlg(CWnd* owner, CString account, CString password);
    const CString& GetPassword() const { return new_; } // the one that holds after OK

protected:
    bool OnInitDialog() override;
    void DoDataExchange(CDataExchange& dx) override;
    void OnOK() override;
    virtual bool ChangePwd(const CString& password, CString& reason); // at the login service

private:
    template <class Control>
    CRect GetPlace(ControlId<Control> id) const;

    CBalloonEdit oldEdit_{this, Item::OldPassword};
    CBalloonEdit newEdit_{this, Item::NewPassword};
    CBalloonEdit againEdit_{this, Item::Again};
    CString account_;
    CString password_;
    CString old_;
    CString new_;
    CString again_;
};
