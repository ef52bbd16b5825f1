// How much of a stock an account may still buy on margin or sell short.
#pragma once

#include "LmProxy2/Request.h"
#include "kyTrade/Order.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

// The program's symbol lists, which this library does not know.
class CTradeServiceInterface
{
public:
    struct Symbol {
        CString id;
        CString displayText;
    };

    virtual ~CTradeServiceInterface() = default;
    virtual std::optional<Symbol> LookupSymbol(const CString& typed) const = 0;
};

// It begins with the order's symbol, and asks for its account, or else for the one that he has chosen last.
class CQuotaDetailDlg : public CDialog
{
public:
    CQuotaDetailDlg(CWnd* owner, const COrder& order, const CTradeServiceInterface& service);

protected:
    bool OnInitDialog() override;
    void OnOK() override;
    void OnDestroy() override;

private:
    void Ask(const CString& symbol);
    void OnRequestDone(int);

    const COrder order_;
    const CTradeServiceInterface& service_;
    CString code_; // that was asked for
    RequestPtr request_;
    CEdit symbol_;
    CListCtrl terms_;
    CStatic status_;
};

void kyTradeViewQuotaDetail(CWnd* owner, const COrder& order, const CTradeServiceInterface& service);
