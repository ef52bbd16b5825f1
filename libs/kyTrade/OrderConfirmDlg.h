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
    using Answer = std::function<void(bool agrees)>;
    // Whoever goes on without waiting for what becomes of the orders needs no return of DoModal either.
    COrderConfirmDlg(CWnd* owner, AUTH_OPTION option, std::vector<COrder> orders, bool goesOn, Answer answer);
    bool IsAnswered() const { return !answer_; }

protected:
    bool OnInitDialog() override;
    void OnDestroy() override;
    void OnEraseBkgnd(CDC& dc) override;
    void OnOK() override;
    void OnCancel() override;
    bool IsDoneBy(DialogResult) const override { return goesOn_; }

private:
    void End(DialogResult result);
    void OnOrders();
    void ShowAllColumns(int columns);
    CString DescribeVolume(const COrder& order) const;

    const AUTH_OPTION option_;
    std::vector<COrder> orders_;
    const bool goesOn_;
    Answer answer_;
    CListCtrl list_;
};
