// Windows with one list about an account.
#pragma once

#include "kyTrade/TradeBar.h"
#include "trade/accounts/RecordView.h"
#include "trade/book/PinnedDlg.h"

class CAccountWindow : public CPinnedDlg
{
public:
    ~CAccountWindow() override;
    CNamedStocksView& GetList() { return list_; }

protected:
    CAccountWindow(DialogId dialog, const RecordViewInfo& info, CNamedStocksView::Stocks stocks);

    virtual int GetBarHeight(int /*width*/) const { return 0; } // of what stands below the list
    virtual bool TakeOrder(COrder order) = 0;

    CWnd& GetContent() override { return list_; }
    bool CreateContent() override;
    CRect GetContentPlace() const override;
    void OnShowWindow(bool show) override;
    virtual bool OnOrderWish(OrderWish wish, COrder order);

private:
    bool OnOpening(int slot);

    CNamedStocksView list_;
};

// How much of a stock may be bought on margin and sold short. Its buttons put such an order into the order window.
class CBruxQuotaTradeDlg : public CAccountWindow
{
public:
    CBruxQuotaTradeDlg();

protected:
    bool TakeOrder(COrder order) override;
};

// Positions in stocks, above a bar with the order that closes the chosen one.
class CBruxSPStockDlg : public CAccountWindow
{
public:
    CBruxSPStockDlg();
    ~CBruxSPStockDlg() override;

    CKBTradeBar& GetTradeBar() { return bar_; }
    bool PreTranslateMessage(const Msg& msg) override;

protected:
    int GetBarHeight(int width) const override { return bar_.GetHeight(width); }
    bool TakeOrder(COrder order) override;
    bool OnInitDialog() override;
    void OnShowWindow(bool show) override;
    void OnSize(CSize size) override;
    bool OnOrderWish(OrderWish wish, COrder order) override;

private:
    void FollowRow();
    bool TypeVolume(const Msg& msg);

    CKBTradeBar bar_;
};
