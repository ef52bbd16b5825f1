// Changes the customer's watch list at the cursor of its table, and keeps rows and cursor in step with it. Rows are
// found in the list by their own position, so it does not matter how they are sorted.
#pragma once

#include "quote/QuotePaging.h"
#include "symbols/StockList.h"

class CQuoteListEditor
{
public:
    // The table's own, whichever list it shows; there may be none.
    CQuoteListEditor(const std::shared_ptr<CStockList>& list, CQuoteRows& rows, CQuotePaging& paging);

    bool CanEdit() const { return list_ && list_->IsEditable(); }
    CString GetCursorSymbol() const { return rows_.GetSymbol(paging_.GetCursor()); } // empty: the list has none
    bool HasSymbolBeyondCursor(RowStep step) const { return paging_.HasSymbolBeyondCursor(step); }
    void MoveCursor(RowStep step) { paging_.StepCursor(step); }

    enum class Outcome {
        Changed,
        Refused,
        Exists, // the symbol is in the list already, and the cursor has gone there
    };
    // The cursor ends on the symbol that was added or moved.
    Outcome AddSymbol(const CString& symbol, CStockList::Place place);
    Outcome ReplaceSymbol(const CString& symbol);
    Outcome MoveSymbol(RowStep step);
    Outcome DeleteSymbol();

private:
    bool HasCursorSymbol() const { return CanEdit() && paging_.GetCursor() >= 0; }
    bool GoToSymbol(const CString& symbol);
    Outcome AddFirstSymbol(const CString& symbol);
    Outcome EndAt(int row);

    const std::shared_ptr<CStockList>& list_;
    CQuoteRows& rows_;
    CQuotePaging& paging_;
};

// In the list's own order.
void BuildRows(CQuoteRows& rows, const CStockList& list);
