// The quote of a Hong Kong stock as a list: each row a label and its value.
#pragma once

#include "draw/QuoteCell.h"
#include "tick/hongkong/HKModule.h"
#include "tick/rows/TickRowsWnd.h"

class CTickQuoteHKModule_1Wnd : public CHKModuleOf<CTickRowsWnd>
{
public:
    CString GetRowLabel(int row) const;
    QuoteValue GetRowValue(int row) const; // only with a symbol

    void OnSymbolChanged() override;
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;

protected:
    int CountRows() const override;
    int CountVisibleRows() const override { return GetRowsRect().Height() / GetRowHeight(); }
    void OnPaintDraw(CDC& dc) override;
};
