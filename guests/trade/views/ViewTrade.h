// A view in which orders are entered, and the base of those that collect them in lists.
#pragma once

#include "kyTrade/TradeBar.h"
#include "trade/views/ViewBase.h"

class CMainFrame;

class CViewTrade : public CViewStrategyBaseFooter
{
public:
    explicit CViewTrade(Lm_DEAL deal = Lm_DEAL::Stock);
    ~CViewTrade() override;

    // Its own bar, which it has only where its container shows none.
    CTradeBar& GetTradeBar();
    bool SetOrder(const OrderArray& orders) override; // the first one stands in the bar

    // --- For orders that are handed to a list. False: he has no account for it.
    static bool FillOrderAccount(COrder& order);
    static bool AcceptHandedOrder(COrder& order);

protected:
    virtual bool OnOrderWish(OrderWish wish, COrder order);
    CRect GetRectBelowBar() const;

    bool OnCreate() override;
    void OnSetFocus() override;
    void Layout(const CRect& content) override;

private:
    void OnBarChanged() { OnSize(GetClientRect().Size()); }

    const Lm_DEAL deal_;
    CTradeBar bar_;
};

class CViewTradeFutOpt : public CViewTrade
{
public:
    CViewTradeFutOpt() : CViewTrade(Lm_DEAL::Futures) {}
};

void FocusTradeBar(CTradeBar& bar);                                 // at the symbol of its form
void LeadToTradeBar(CTradeBar& bar, CMiniTradeBase::Control field); // from wherever he is
bool FillIn(CTradeBar& bar, const COrder& order);                   // and leads him to its number
// By a code that he types there beside the fields, in the form that he sees. Else the rest of his order would be one
// for the product that stands in it. Where he sees none, the code begins a symbol in that main window, if there is one.
bool BeginOrder(const CWnd& window, CMainFrame* frame, const Msg& msg);
