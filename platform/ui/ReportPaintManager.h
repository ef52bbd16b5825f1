// The look of a report: its colors, fonts and measures, and how its pieces are drawn.
#pragma once

#include "ui/ReportRecord.h"

struct ReportColors {
    COLORREF ground = RGB(255, 255, 255);
    COLORREF band = RGB(245, 247, 250); // every other row
    COLORREF text = RGB(0, 0, 0);
    COLORREF grey = RGB(110, 120, 130);
    COLORREF link = RGB(10, 88, 202);
    COLORREF grid = RGB(223, 228, 232);
    COLORREF border = RGB(169, 180, 190);
    COLORREF header = RGB(226, 230, 234);
    COLORREF headerText = RGB(33, 43, 54);
    COLORREF selection = RGB(204, 224, 247);     // under the cells' own text colors
    COLORREF leftSelection = RGB(208, 213, 219); // where the keyboard is elsewhere
    COLORREF accent = RGB(63, 120, 196);
};

class CXTPReportPaintManager
{
public:
    CXTPReportPaintManager() { SetTextFont({}); }
    virtual ~CXTPReportPaintManager() = default;

    // Changes show after the report's Populate.
    ReportColors colors;
    CFont captionFont;
    int leastHeaderHeight = 0;
    bool showsGrid = true;
    bool showsSelection = true;
    CString noItemsText;

    void SetTextFont(const CFont& font); // of the titles too
    const CFont& GetTextFont() const { return textFont_; }
    const CFont& GetFont(const ReportMetrics& metrics) const;

    virtual int GetRowHeight() const { return rowHeight_; }
    virtual int GetHeaderHeight() const;                    // of one line of titles
    int MeasureCaption(const ReportMetrics& metrics) const; // with its margins
    int MeasureColumn(const CXTPReportColumn& column) const;

    virtual COLORREF GetRowColor(int row) const { return row % 2 ? colors.band : colors.ground; }
    // The sort order is 1 ascending, -1 descending, 0 not by this column.
    virtual void DrawColumn(CDC& dc, const CXTPReportColumn& column, const CRect& rect, int sortOrder) const;
    void DrawTitle(CDC& dc, const CString& text, const CRect& rect, unsigned alignment) const;
    CRect DrawItemCaption(CDC& dc, const CRect& room, const ReportMetrics& metrics) const; // where the text stands

    // Each in the middle of its place.
    struct Face {
        bool isChecked = false;
        bool isEnabled = true;
        bool isHot = false;
    };
    enum class Arrow { Up, Down, Right };
    void DrawCheckBox(CDC& dc, const CRect& place, Face face) const;
    void DrawRadio(CDC& dc, const CRect& place, Face face, COLORREF color) const;
    void DrawArrow(CDC& dc, const CRect& place, Arrow arrow, COLORREF color) const;
    void DrawButton(CDC& dc, const CRect& rect, const CString& text, Face face) const;

private:
    CFont textFont_;
    CFont boldFont_;
    int rowHeight_ = 0;
};
