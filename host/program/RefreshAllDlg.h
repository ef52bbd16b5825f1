// Stands in place of the login dialog while the market's tables are read, and tells which of them are here.
#pragma once

#include "resources/dialogs/Program.h"
#include "ui/Dialog.h"

#include <vector>

// To the one who reads them: the customer goes on without.
inline constexpr Message<void()> WM_SKIPUPDATE{1449};

class CRefreshAllDlg : public CDialog
{
    using Item = dialog::SettingsUpdate;

public:
    CRefreshAllDlg(CWnd* above, const CWnd& worker);

    // Also before it is shown.
    void Report(const CString& line); // once each
    void OfferToSkip();

protected:
    bool OnInitDialog() override;
    void OnOK() override { OnCancel(); }
    void OnCancel() override;

private:
    const CWnd& worker_;
    std::vector<CString> lines_;
    bool maySkip_ = false;
};
