// The quote of a stock's odd lots: its fields, who traded with whom, and the order book that they have of their own.
#pragma once

#include "tick/views/TickQuoteWnd.h"

class CTickOddQuoteWnd : public CTickQuoteWnd
{
public:
    CString GetFieldLabel(int field) const override;
    int GetFieldValueText(int field, CString& text) const override;

protected:
    QuoteLayout GetLayout(const CStockKey&) const override;
    COLORREF GetFieldColor(int field, int value) const override;
    void DrawShownValue(CDC& dc, const CRect& cell, int field, const QuoteValue& shown) const override;
    void DrawAll(CDC& dc, const CRect& whole, CStockKey& key) override;
    void DrawBar(CDC& dc, CRect& area, const CStockKey& key) override;

private:
    void DrawName(CDC& dc, CRect& area, const CStockKey& key) const;
    std::optional<CRect> FindRoomBeside(const CRect& area) const;
};

// Beside the last trade in odd lots, what was traded after the close. No view of a symbol's page: for whoever makes it
// by its class name.
class CTickOddLotTradeWnd : public CTickOddQuoteWnd
{
public:
    CString GetFieldLabel(int field) const override;

protected:
    QuoteLayout GetLayout(const CStockKey&) const override;
    void DrawAll(CDC& dc, const CRect& whole, CStockKey& key) override;
};
