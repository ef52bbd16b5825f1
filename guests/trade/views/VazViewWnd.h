// Holds views: perhaps a trade bar, and below it the tabs of one group. Groups that were shown stay as he left them.
#pragma once

#include "trade/views/ViewTabs.h"

class CVazViewWnd : public CWnd, public CVazViewInterface
{
public:
    CVazViewWnd();
    ~CVazViewWnd() override;

    bool Create(CWnd& parent);
    void ShowGroup(const CTradeGroupDoc& group, Lm_DEAL barDeal); // none: without a bar
    void ClearViews();
    int GetGroupID() const { return group_.id; } // 0: none
    void SetActive(bool active);                 // its views ask the server only while it is in sight
    bool ShowOrder(const COrder& order);         // in its bar

    CTradeBar* GetTradeBar() const override;
    CViewTabs* GetTabControl() const override;
    unsigned GetMarkets() const override;
    void ShowSent(const OrderArray& orders) override;
    bool ForwardOrderToView(ViewKind kind, const OrderArray& orders) override;

    bool PreTranslateMessage(const Msg& msg) override;

protected:
    void OnSize(CSize) override { Layout(); }
    void OnSetFocus() override;
    void OnPaint() override;

private:
    bool LeadsTabOn() { return GetTabControl() != nullptr; } // between bar and view
    void ShowBar(Lm_DEAL deal);
    void Layout();
    CViewBase* GetActiveView() const;
    void TellActiveView(bool isInFront);
    bool HasKind(ViewKind kind) const { return group_.id != 0 && group_.GetPosition(kind).x == group_.id; }
    bool SelectKind(ViewKind kind);
    bool OnOrderWish(OrderWish wish, COrder order);

    std::unique_ptr<CTradeBar> bar_;
    std::map<int, std::unique_ptr<CViewTabs>> groups_;
    CTradeGroupDoc group_;
    Lm_DEAL deal_ = Lm_DEAL::None; // of that group
    bool hasBar_ = false;
    Lm_DEAL contracts_ = Lm_DEAL::Futures; // the form for contracts that he used last
    bool isActive_ = true;
};
