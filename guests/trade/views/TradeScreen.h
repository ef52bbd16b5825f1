// The two ways in which a workspace shows trade views.
#pragma once

#include "pages/ChildViewWnd.h"
#include "trade/views/VazViewWnd.h"
#include "ui/Controls.h"

// Its views are built anew for each service and each choice of markets; after a logout they stay, emptied.
class CTradeContentWnd : public CChildViewWnd
{
public:
    CVazViewWnd& GetViews() { return views_; }
    virtual bool ShowOrder(const COrder& order) { return views_.ShowOrder(order); }

    void InitialUpdate() override { OnDealChanged(); }
    void OnShowStateChanged(bool active) override { views_.SetActive(active); }

protected:
    CTradeContentWnd();

    virtual void LoadViews() = 0;
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSetFocus() override { views_.SetFocus(); }
    void OnSize(CSize) override { views_.MoveWindow(GetClientRect()); }

private:
    void OnDealChanged();

    CVazViewWnd views_;
    CString layout_; // for which service, markets and customer they were built
};

// The trade screen: a button for each group of the service's layout, a trade bar, and the group's views.
class CVazView : public CTradeContentWnd
{
public:
    static constexpr const char* kLink = "module://1014";

    CVazView();
    ~CVazView() override;

    // Groups by their number, from 0. False: the layout lacks it, or his accounts do.
    bool SwitchGroup(int group);
    bool SwitchToGroupOf(Lm_DEAL deal, Lm_TT type = Lm_TT::None);
    int GetCurrentGroup() { return GetViews().GetGroupID() - kFirstGroupID; }
    const CTradeGroupDoc* FindGroup(int group) const;
    bool ShowOrder(const COrder& order) override;        // above the lists of its market
    bool OutlastsLogin() const override { return true; } // its forms keep for each customer what he has begun
    bool AcceptsSymbolInput() const override { return false; }
    bool PreTranslateMessage(const Msg& msg) override;

protected:
    void LoadViews() override;
    void OnSize(CSize size) override;
    void OnEraseBkgnd(CDC& dc) override;

private:
    void SelectGroup(int group);
    bool HasGroup(int group) const { return FindGroup(group) != nullptr; }
    bool IsCurrentGroup(int group) { return group == GetCurrentGroup(); }
    void ShowGroupButtons();

    CTradeLayout layout_;
    std::vector<std::unique_ptr<CButton>> buttons_;
};

// A page's link "module://23?N" shows the set of views N.
class CTradeViewWnd : public CTradeContentWnd
{
public:
    ~CTradeViewWnd() override { DestroyWindow(); }

protected:
    void LoadViews() override;
    void OnDestroy() override;

private:
    CString tabKey_; // under which its main window remembers the tab
};
