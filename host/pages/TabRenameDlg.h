// Asks for another name of a page or of a place's tab.
#pragma once

#include "ui/Dialog.h"

class CTabRenameDlg : public CDialog
{
public:
    // An empty name is refused, and so is one of those that are taken.
    CTabRenameDlg(CWnd* owner, CString name, std::vector<CString> taken);
    ~CTabRenameDlg() override;

    const CString& GetName() const { return name_; }

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    CString name_;
    const std::vector<CString> taken_;
    CEdit edit_;
};
