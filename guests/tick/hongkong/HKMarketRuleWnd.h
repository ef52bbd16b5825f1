// The special sessions of Hong Kong's market for a stock: the session before the opening, the cooling-off period after
// a sudden move, and the closing auction.
#pragma once

#include "tick/views/TickFieldWnd.h"

class CHKMarketRuleWnd : public CTickFieldWnd
{
public:
    CString GetFieldLabel(int field) const override;
    int GetFieldValueText(int field, CString& text) const override;

    void OnSymbolChanged() override { Invalidate(); }

protected:
    COLORREF GetFieldColor(int field, int value) const override;
    void DrawShownValue(CDC& dc, const CRect& cell, int field, const QuoteValue& shown) const override;
    void DrawAll(CDC& dc, const CRect& area, CStockKey& key) override;
};
