// Strategies of one outlook, as cards. What he takes from them goes to the view of the group that orders it.
#pragma once

#include "trade/strategies/cards/StrategyPane.h"
#include "trade/views/ViewBase.h"
#include "ui/ScrollBar.h"

// What he gets of a strategy: what lies nearest to the index or comes out of a wizard, or what he chooses of all.
// Empty: nothing, and he knows why.
CStrategyPackVector PickStrategy(CWnd& owner, CRuleBase& rule, const CString& name);
CStrategyPackVector CompareStrategies(CWnd& owner, CRuleBase& rule, const CString& name);

class CViewStrategy : public CViewStrategyBaseFooter
{
public:
    CViewStrategy();
    ~CViewStrategy() override;

    void DoPropExchange(CXTPPropExchangeXMLNode& px) override;
    bool OffersOrders() const override { return true; }
    const std::vector<std::unique_ptr<CStrategyPane>>& GetCards() const { return cards_; }

    bool PreTranslateMessage(const Msg& msg) override;

protected:
    bool OnCreate() override;
    void Layout(const CRect& content) override;
    void OnSetFocus() override;
    bool OnMouseWheel(Keys, int steps, CPoint) override;

private:
    class CArea;
    void PlaceCards();
    void ScrollTo(int position);
    void OnVScroll(ScrollCode, int position) { ScrollTo(position); }
    using Choose = CStrategyPackVector (*)(CWnd& owner, CRuleBase& rule, const CString& name);
    void Order(CStrategyPane& card, Choose choose);

    indexoptions::CQuotes quotes_;
    const std::unique_ptr<CArea> area_; // cuts the cards off at its edges
    CScrollBar scrollBar_;
    std::vector<std::unique_ptr<CStrategyPane>> cards_;
};
