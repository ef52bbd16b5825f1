// A symbol's quote: its fields in two columns and, as its type has them, the bar of inside and outside volume, the
// figures of a market, the order book or the brokers that make its prices.
#pragma once

#include "tick/views/InOutVolumes.h"
#include "tick/views/QuoteLayouts.h"
#include "tick/views/ScopeButtons.h"
#include "tick/views/TickFieldWnd.h"

class CTickQuoteWnd : public CTickFieldWnd
{
public:
    CTickQuoteWnd();

    int GetFieldValueText(int field, CString& text) const override;

    void OnSymbolChanged() override;
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;
    void OnSettingsChanged() override;
    void OnColorSetChanged() override;

protected:
    virtual QuoteLayout GetLayout(const CStockKey& key) const { return GetQuoteLayout(key); }
    void OnPaintDraw(CDC& dc) override;
    void DrawAll(CDC& dc, const CRect& area, CStockKey& key) override;
    // Each takes its rows from the top of the area, and leaves out those that have no room.
    void DrawTable(CDC& dc, CRect& area, const std::vector<FieldRow>& rows);
    virtual void DrawBar(CDC& dc, CRect& area, const CStockKey& key);
    InOutValues GetInOutValues(const CStockKey& key) { return volumes_.GetInOutValues(key); }
    void DrawBrokerLists(CDC& dc, const CRect& area, const CStockKey& key) const;

    bool OnCreate() override;
    void OnSize(CSize) override;

private:
    MarketScope GetMarketScope() const;
    void SetMarketScope(MarketScope scope);
    void PlaceModeButtons();
    void FitLayout();
    int MeasureField(int field) const; // with its label
    void MeasureColumns();

    QuoteLayout layout_;
    CInOutVolumes volumes_;
    CScopeButtons scopes_;
    // Of the symbol so far: no column moves, comes or goes with a digit.
    struct {
        int leading = 0; // at the left of the upper figures, as the price
        int left = 0;
        int right = 0;
    } widest_;
};
