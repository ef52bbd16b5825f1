// The order forms of the deal types in which the customer can trade, a tab for each. Every form keeps what was entered
// while another is shown. Their owner gets WM_ORDERWISH, also for the symbol of a form that the customer turns to.
#pragma once

#include "kyTrade/OrderForm.h"
#include "panes/ViewTabCtrl.h"

// To the owner: the customer has turned to this form, or an order has.
inline constexpr Message<void(Lm_DEAL deal)> WM_FORMCHOSEN{0x5E2};

class COrderTabs : public CWnd
{
public:
    COrderTabs();
    ~COrderTabs() override;

    // Its parent is the owner. One deal type alone, or all that he can trade. The place: see CMiniTradeBase::SetPlace.
    bool Create(CWnd& parent, std::optional<Lm_DEAL> only = {}, CString place = {});

    bool SelectDeal(Lm_DEAL deal);       // false: there is no such tab
    bool SetOrder(const COrder& order);  // into the form that takes it, which comes to the front; false: none does
    bool TakeOrder(const COrder& order); // and he goes on there
    CMiniTradeBase* GetForm() const;     // in front; null when he can trade nothing
    bool IsUntouched() const;            // he has begun nothing in any of them
    CSize GetLeastSize() const;          // to show all of each form

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override { tabs_.MoveWindow(GetClientRect()); }
    void OnSetFocus() override;

private:
    void FillTabs();
    void OnTabChosen(int tab);
    int FindTab(Lm_DEAL deal) const; // or -1
    CMiniTradeBase& GetForm(int tab) const { return *forms_.at(static_cast<Lm_DEAL>(tabs_.GetItemData(tab))); }

    CRarEvarEva tabs_;
    std::map<Lm_DEAL, std::unique_ptr<CMiniTradeBase>> forms_; // also those without a tab now
    std::optional<Lm_DEAL> only_;
    CString place_;
};
