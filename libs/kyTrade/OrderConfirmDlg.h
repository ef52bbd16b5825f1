// Shows orders as they will go out, and asks whether they shall. They leave in the press that agrees: this dialog may
// lie beneath others, and returns only after them.
#pragma once

#include "kyTrade/TradeMessages.h"
#include "kyTrade/TraderDialog.h"
#include "ui/Lists.h"

#include <functional>

class COrderConfirmDlg : public CTraderDialog<CXTResizeDialog>
{
public:
    COrderConfirmDlg(CWnd* owner, AUTH_OPTION option, std::vector<COrder> orders, std::function<void()> agree);
    bool IsAnswered() const { return !agree_; }

protected:
    bool OnInitDialog() override;
    void OnEraseBkgnd(CDC& dc) override;
    void OnOK() override;
    void OnCancel() override;

private:
    void ShowAllColumns(int columns);
    CString DescribeVolume(const COrder& order) const;

    const AUTH_OPTION option_;
    const std::vector<COrder> orders_;
    std::function<void()> agree_;
    CListCtrl list_;
};
