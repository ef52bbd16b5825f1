// The blocks of one contract: what waits at each price with the orders so far, or the trades. Only those who make the
// program's pages see them here; customers are told where the page with all blocks is.
#pragma once

#include "RvProxy/BlockTrades.h"
#include "tick/views/TickFieldWnd.h"
#include "tick/views/TickSwitchWnd.h"
#include "tick/views/TickTSWnd.h"

class CBlockSummaryWnd : public CTickFieldWnd
{
public:
    CString GetFieldLabel(int field) const override;
    int GetFieldValueText(int field, CString& text) const override; // the sums are those of the levels shown

    // Of bids, of asks, and their difference: contracts, orders, and contracts for each order.
    using Statistics = std::array<std::array<QuoteValue, 3>, 3>;
    Statistics GetStatistics() const;

    void OnSymbolChanged() override;

protected:
    COLORREF GetFieldColor(int field, int value) const override;
    void DrawShownValue(CDC& dc, const CRect& cell, int field, const QuoteValue& shown) const override;
    void DrawAll(CDC& dc, const CRect& area, CStockKey& key) override;

private:
    void DrawStatistics(CDC& dc, const CRect& area) const;
};

class CBlockListWnd : public CTickTSWnd
{
public:
    int GetTickKind() const override { return tick::BlockTrades; }

protected:
    void UpdateTicks(CStockKey& key) override;
};

class CTickHTSTableWnd : public CTickSwitchWnd
{
public:
    ~CTickHTSTableWnd() override;

    CBlockSummaryWnd& GetSummary() { return summary_; }
    CBlockListWnd& GetList() { return list_; }

    void OnInspectIndex(int trade) override;

protected:
    std::array<CTickChildWnd*, 2> GetFaces() override { return {&summary_, &list_}; }
    int GetChosenFace() const override { return face_; }
    void SetChosenFace(int face) override { face_ = face; }
    bool HasFaces() const override;
    CTickChildWnd& GetScrolledFace() override { return list_; }
    bool OnCreate() override;
    void OnPaintDraw(CDC& dc) override;

private:
    CBlockSummaryWnd summary_;
    CBlockListWnd list_;
    int face_ = 0;
};
