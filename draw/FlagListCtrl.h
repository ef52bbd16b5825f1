// A list in which some columns hold colors. Such a cell shows its color, and a click or Space drops a palette.
#pragma once

#include "kyUI/ColorPopup.h"
#include "ui/ReportControl.h"

// To the parent, while GetEditCell still names the cell.
inline constexpr Message<void()> FLN_COLORCHOSEN{10028};

class CFlagListCtrl : public CXTPReportControl
{
public:
    CFlagListCtrl();

    void InsertColumn(const CString& title, int width, unsigned alignment = 0); // at the end
    bool SetColumnFlag(int column);                                             // false: there is none
    bool IsColumnFlagged(int column) const { return flagged_.contains(column); }
    bool SetPopupColors(std::vector<COLORREF> palette, COLORREF standard);

    int InsertItem(const CString& text); // at the end, with a cell for each column; its row
    void DeleteAllItems();
    void SetItemText(int row, int column, const CString& text);
    CString GetItemText(int row, int column) const;
    virtual bool SetItemNumber(int row, int column, COLORREF color);          // false: no cell of a color
    virtual std::optional<COLORREF> GetItemNumber(int row, int column) const; // none too for a text that is none

    struct CellIndex {
        int row;
        int column;
    };
    std::optional<CellIndex> GetEditCell() const { return editCell_; }
    void ResetCells();

protected:
    virtual std::optional<ColorOffer> GetPopupColors(int /*row*/, int /*column*/) const { return offer_; }
    virtual void OpenColorPopup(int row, int column);
    virtual CString FormatValue(COLORREF color) const;
    virtual COLORREF ParseValue(const CString& text) const;

private:
    class Item;
    CXTPReportRecordItem* FindItem(int row, int column) const;
    void OnColorChosen(COLORREF color);
    void OnDismissed() { editCell_.reset(); }

    std::set<int> flagged_;
    std::optional<ColorOffer> offer_;
    std::optional<CellIndex> editCell_;
};
