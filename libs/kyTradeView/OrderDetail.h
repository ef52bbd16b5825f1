// An order of a list, looked at closely.
#pragma once

#include "LmProxy2/Request.h"
#include "kyTrade/Order.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

struct LmTradeNotify;

// The order with each of its fills, as the server knows them now. It follows their reports.
class COrderDetailDlg : public CXTResizeDialog
{
public:
    COrderDetailDlg(CWnd* owner, COrder order);
    ~COrderDetailDlg() override;

protected:
    bool OnInitDialog() override;
    void OnDestroy() override;

private:
    void Ask();
    void OnRequestDone(int);
    void OnTradeNotify(const LmTradeNotify& notify);
    void ShowOrder();
    void ShowFills(const std::vector<LMP_QUERYMATCH_RECORD>& fills);

    COrder order_;
    RequestPtr request_;
    CListCtrl facts_;
    CListCtrl fills_;
    CStatic status_;
};

void kyTradeViewOpenDetail(CWnd* owner, COrder order); // until he closes it

// Why the server has refused or ended an order, in words that can be copied.
class CViewErrMsgBox : public CDialog
{
public:
    CViewErrMsgBox(CWnd* owner, COrder order);

protected:
    bool OnInitDialog() override;

private:
    const COrder order_;
};
