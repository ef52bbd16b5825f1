// The tabs of a group of views. A view is made when it is first shown, and lives as long as the tabs. One that the
// program lacks gets no tab, so views are named by their index in the layout, never by that of their tab.
#pragma once

#include "panes/ViewTabCtrl.h"
#include "trade/views/ViewBase.h"
#include "trade/views/ViewStore.h"

class CViewTabs : public CWnd
{
public:
    CViewTabs();
    ~CViewTabs() override;

    bool Create(CWnd& parent, const CTradeGroupDoc& group);

    // An inner view is one of a CViewTabContainer. False: there is no such view, and the shown one stays.
    bool SelectView(int index, int inner = -1);
    void SelectNext(int step);
    int GetSelectedView() const; // -1: none
    CViewBase* GetActiveView() const;
    CString GetCurrentCaption() const;    // of the innermost
    CXmlNode GetSection(int index) const; // of the layout; empty: there is no such view

    void StoreViews(CXmlNode parent) const; // the section of each that was shown

protected:
    void OnDestroy() override;
    void OnSize(CSize size) override;
    void OnSetFocus() override;

private:
    void MakeView(int tab);
    void OnTabChosen(int tab);
    CXmlNode Describe(int tab) const; // its section; empty: it was not shown
    void StoreChanges(bool& isStored);

    CRarEvarEva tabs_;
    CTradeGroupDoc group_;
    std::optional<CViewStore> store_; // of a group of the layout; views within a view are their view's affair
    std::vector<std::unique_ptr<CViewBase>> views_; // by tab
    std::map<int, CString> stored_;                 // their sections, as this window has read or stored them
    CViewBase* shown_ = nullptr;
};

// A view that is a row of tabs itself; its view data tell how many.
class CViewTabContainer : public CViewBase
{
public:
    ~CViewTabContainer() override { DestroyWindow(); }

    CViewTabs& GetTabs() { return tabs_; }

    void OnInitialUpdate() override;
    void ResetQuest() override;
    void DoPropExchange(CXTPPropExchangeXMLNode& px) override;
    bool SetOrder(const OrderArray& orders) override;
    bool OffersOrders() const override { return tabs_.GetActiveView() && tabs_.GetActiveView()->OffersOrders(); }

protected:
    void OnSize(CSize) override { tabs_.MoveWindow(GetClientRect()); }
    void OnSetFocus() override { tabs_.SetFocus(); }

private:
    CViewTabs tabs_;
};
