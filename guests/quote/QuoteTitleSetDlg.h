// Lets the customer choose the columns of a quote table, and make or change a set of them. It works on a copy of the
// table's settings; sets stay as he made them, whatever he answers here.
#pragma once

#include "quote/QuoteModeData.h"
#include "quote/TitleChoice.h"

class CQuoteTitleSetDlg : public CDialog
{
public:
    CQuoteTitleSetDlg(CWnd* owner, const CQuoteModeData& settings);
    ~CQuoteTitleSetDlg() override;

    const CQuoteModeData& GetModeData() const { return settings_; } // after he confirmed

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    void OnSelected();

    CQuoteModeData settings_;
    CTitleChoice titles_;
};
