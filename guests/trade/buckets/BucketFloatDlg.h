// The order buckets in a window of their own, and as a view among others.
#pragma once

#include "trade/book/PinnedDlg.h"
#include "trade/buckets/BucketWnd.h"

class CBucketFloatDlg : public CPinnedDlg
{
public:
    CBucketFloatDlg();
    ~CBucketFloatDlg() override;

    CVazBucketWnd& GetBuckets() { return buckets_; }

protected:
    CWnd& GetContent() override { return buckets_; }
    bool CreateContent() override;

private:
    CVazBucketWnd buckets_;
};

// It has the markets of the views beside it, whose order bar it shares.
class CViewTradeFolder : public CViewStrategyBaseFooter
{
public:
    CViewTradeFolder();
    ~CViewTradeFolder() override;

    CVazBucketWnd& GetBuckets() { return buckets_; }
    void OnInitialUpdate() override;
    bool SetOrder(const OrderArray& orders) override { return buckets_.TakeOrders(orders); }
    bool OffersOrders() const override { return buckets_.OffersOrders(); }

protected:
    bool OnCreate() override;
    void OnSetFocus() override { buckets_.SetFocus(); }
    void Layout(const CRect& content) override { buckets_.MoveWindow(content); }

private:
    CVazBucketWnd buckets_;
};
