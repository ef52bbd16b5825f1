// The order window for warrants: a list of those to buy, one of those to sell, and what the held ones have gained. Each
// list has a bucket of its own.
#pragma once

#include "trade/book/PinnedDlg.h"
#include "trade/buckets/BucketWnd.h"

class CWarrBucketWnd : public CWnd, public CVazViewInterface
{
public:
    // The ids of their sets of views.
    enum Kind { Buy = 29, Sell = 30, Gain = 31 };
    static constexpr int kFirstButton = 6711;

    CWarrBucketWnd();
    ~CWarrBucketWnd() override;

    bool Create(CWnd& parent);
    void SetKind(Kind kind);
    Kind GetKind() const { return kind_; }
    bool TakeOrder(const COrder& order); // into the list of its side. False: it is not taken
    CViewBase* GetActiveView() const { return views_[kind_ - Buy].get(); } // null before a login to trade

    CTradeBar* GetTradeBar() const override { return bar_.get(); }
    CViewTabs* GetTabControl() const override { return nullptr; }
    unsigned GetMarkets() const override { return support::Securities; }
    void ShowSent(const OrderArray&) override {}
    bool ForwardOrderToView(ViewKind, const OrderArray&) override { return false; }

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override { Layout(); }
    void OnSetFocus() override;
    void OnPaint() override;

private:
    void OnButton(int place) { SetKind(static_cast<Kind>(Buy + place)); }
    void OnDealChanged();
    void OnSyncData(const BucketSyncInfo& info);
    bool OnOrderWish(OrderWish wish, COrder order);
    void CreateViews();
    void ShowKind(Kind kind);
    void ShowBuckets();
    CViewTradeM* GetList(Kind kind) const { return dynamic_cast<CViewTradeM*>(views_[kind - Buy].get()); }
    void Layout();

    Kind kind_ = Buy;
    std::array<CKYTwoStateTextBtn, 3> buttons_;
    std::unique_ptr<CTradeBar> bar_;
    std::array<std::unique_ptr<CViewBase>, 3> views_;
};

class CWarrBucketFloatDlg : public CPinnedDlg
{
public:
    CWarrBucketFloatDlg();
    ~CWarrBucketFloatDlg() override;

    CWarrBucketWnd& GetWarrants() { return warrants_; }

protected:
    CWnd& GetContent() override { return warrants_; }
    bool CreateContent() override { return warrants_.Create(*this); }

private:
    CWarrBucketWnd warrants_;
};
