// A whole quote table on paper, as it stood when this was made: all rows of some columns, then those of the next. The
// columns that stay on the screen while the others scroll stand on each sheet.
#pragma once

#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "quote/QuoteFieldEngine.h"
#include "quote/QuoteRows.h"

class CDC;

class CQuotePrint
{
public:
    static constexpr int kScale = 3;

    // The quotes of the list must be there.
    CQuotePrint(const CStockList& list, const CKYTitle& title, const CQuoteRows& rows, const IQuoteMessages& messages,
                const WarrantTrial& trial, bool marksChanges, CSize room);

    struct Sheet {
        int firstRow = 0;
        int endRow = 0;
        int fixedColumns = 0; // before the first one
        int firstColumn = 0;
        int endColumn = 0;
    };
    int GetPageCount() const { return rowPages_ * (static_cast<int>(columnPageStarts_.size()) - 1); }
    Sheet GetSheet(int page) const; // from 1
    CString GetText(int row, int column) const;
    void PrintPage(CDC& dc, int page) const;

private:
    struct Column {
        int field = 0;
        CString caption;
        int width = 0;
    };

    int GetRowHeight() const;
    bool HasMarks(int field) const;
    void MeasureColumns(const CKYTitle& title);
    void PlanPrintColumns(const CKYTitle& title, int pageWidth);
    void PrintText(CDC& dc, const CString& text, const CRect& cell, unsigned side) const;
    void PrintCell(CDC& dc, int item, int field, const CRect& cell) const;

    const CQuoteRows rows_;
    const bool marksChanges_;
    const CFontRef font_ = CModeFontSet().GetFont(FontKind::Text);
    CColorSet colors_;
    CQuoteFieldEngine snapshot_; // it never hears of changes
    std::vector<Column> columns_;
    std::vector<int> columnPageStarts_; // and the count of columns
    int fixedColumns_ = 0;
    int rowsPerPage_ = 1;
    int rowPages_ = 1;
};
