// The login was refused because this version is too old.
#pragma once

#include "resources/dialogs/Program.h"
#include "ui/Dialog.h"

class CNewVersionDlg : public CDialog
{
    using Item = dialog::NewVersion;

public:
    CNewVersionDlg(CWnd* owner, CString reason) : CDialog(Item::Id, owner), reason_(std::move(reason)) {}

protected:
    bool OnInitDialog() override
    {
        GetDlgItem(Item::Reason)->SetWindowText(reason_);
        return true;
    }

private:
    const CString reason_;
};
