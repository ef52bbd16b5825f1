// Text buttons in rows and columns, of which one is the selected one. They scroll when there are too many.
#pragma once

#include "kyUI/FlatControls.h"

inline constexpr Message<void(int index)> GBN_CLICKED{1336}; // to the parent; also by Space and Enter

class CGridButtonCtrl : public CWnd
{
public:
    CGridButtonCtrl();
    ~CGridButtonCtrl() override;

    bool Create(CWnd& parent, int id, const CRect& rect = {});

    void Init(int columns, int count); // 0 columns: as many as fit
    void Term() { Init(columns_, 0); }
    void SetGridInfo(int index, const CString& text, bool isMarked = false); // it grows for a new one
    void SetHeiRatio(double ratio);                                          // of a row to its text

    bool IsValidGrid(int index) const { return index >= 0 && index < std::ssize(cells_); }
    CString GetItemText(int index) const { return IsValidGrid(index) ? cells_[index].text : CString(); }
    static int GetStringLineCount(const CString& text);
    int GetColumnCount() const { return shownColumns_; }
    CRect GetCellRect(int index) const;
    int GetCurSel() const { return selected_; } // -1: none
    void SetCurSel(int index);

    // Changes show once it is painted anew.
    COLORREF textColor;
    COLORREF markedColor = RGB(255, 0, 0);
    COLORREF backgroundColor = RGB(255, 255, 255);
    bool hasFrames = true;
    bool showsSelection = true;

    bool IsTabStop() const override { return true; }

protected:
    struct Cell {
        CString text;
        bool isMarked = false;
    };
    virtual void DrawGridCell(CDC& dc, const CRect& rect, const Cell& cell, bool isSelected);

    bool OnCreate() override;
    void OnSize(CSize) override { RecalcLayout(); }
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnLButtonDown(Keys, CPoint at) override;
    bool OnMouseWheel(Keys, int steps, CPoint) override;
    void OnKeyDown(Key key) override;

private:
    void RecalcLayout();
    void OnVScroll(ScrollCode, int position);

    std::vector<Cell> cells_;
    int columns_ = 0;
    double heightRatio_ = 0;
    int selected_ = -1;
    CSize cell_{1, 1};
    int shownColumns_ = 1;
    CFlatScrollbar bar_;
};
