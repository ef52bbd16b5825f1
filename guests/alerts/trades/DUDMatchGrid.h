// The trades of a list in tables side by side, as they are made.
#pragma once

#include "alerts/pane/TSPaneView.h"
#include "alerts/trades/TradeInbox.h"
#include "alerts/trades/TradeListColumnWnd.h"

class DUDMatchGrid : public CWnd, public ITSPaneView
{
public:
    DUDMatchGrid();
    ~DUDMatchGrid() override;

    bool Create(DUDPaneWnd& pane) override;
    void Destroy() override { DestroyWindow(); }
    void Setup() override;
    void Move(const CRect& client, int titleHeight) override;
    void DrawHeader(CDC& dc, const CRect& title) override;
    void OnFontChanged() override;
    void OnColorChanged() override;
    void SetActive(bool active) override;
    bool SetFrozen(bool frozen) override;
    void OnDataNotify(const RvNotify& notify) override;
    std::vector<CString> GetSymbols() const override;

    const CTradeRowRing& GetRing() const { return ring_; }

protected:
    bool OnCreate() override;
    // The inbox posts to this window's handle, so it has to leave the event hub when the window
    // goes.
    void OnDestroy() override { inbox_.reset(); }
    void OnSize(CSize) override { Layout(); }
    void OnPaint() override;
    // OnPaint fills the whole client area; erasing it before would only make it flicker.
    void OnEraseBkgnd(CDC&) override {}

private:
    void TakeTrades();
    int Add(const AlertTrade& trade); // how many rows have changed, from the newest on back
    void WidenColumns(const CTradeRow& row);
    void SetColumns();
    void ScrollColumns(CListGridWnd::Page page);
    void Layout();

    DUDPaneWnd* pane_ = nullptr;
    CTradeRowMaker maker_;
    // The tables hold a reference to this ring. It is declared before them so that it is destroyed
    // after them.
    CTradeRowRing ring_;
    std::vector<std::unique_ptr<CTradeListColumnWnd>> columns_;
    // Null until Setup has found a list, and again once the window is destroyed.
    std::unique_ptr<CTradeInbox> inbox_;
    bool isActive_ = false;
    // While set, trades are left waiting in the inbox.
    bool isFrozen_ = false;
};
