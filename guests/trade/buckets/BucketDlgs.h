// The dialogs about the buckets themselves.
#pragma once

#include "pages/ReorderDlg.h"

class CBucketNameDlg : public CDialog
{
public:
    CBucketNameDlg(CWnd* owner, CString title, CString prompt, CString name = {});
    ~CBucketNameDlg() override;
    // Refers to the dialog's own string, so copy it when the name must outlive the dialog.
    const CString& GetName() const { return name_; }

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    const CString title_;
    const CString prompt_;
    CString name_;
    CEdit edit_;
};

// Takes over CReorderDlg's constructors as they are; its own part is the set-up when it opens.
class CBucketReorderDlg : public CReorderDlg
{
public:
    using CReorderDlg::CReorderDlg;

protected:
    bool OnInitDialog() override;
};
