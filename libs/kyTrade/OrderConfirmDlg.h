// Shows orders as they will go out, and asks whether they shall.
#pragma once

#include "kyTrade/TradeMessages.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

class COrderConfirmDlg : public CXTResizeDialog
{
public:
    COrderConfirmDlg(CWnd* owner, AUTH_OPTION option, std::vector<COrder> orders);

protected:
    bool OnInitDialog() override;
    void OnEraseBkgnd(CDC& dc) override;

private:
    void ShowAllColumns(int columns);
    CString DescribeVolume(const COrder& order) const;

    const AUTH_OPTION option_;
    const std::vector<COrder> orders_;
    CListCtrl list_;
};
