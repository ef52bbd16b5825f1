// Small blocks of texts that a window draws among its own things. What has no room becomes dots, or nothing.
#pragma once

#include "core/Color.h"
#include "core/Ids.h"
#include "ui/Font.h"

class CDC;

std::vector<CString> SplitIntoCharacters(const CString& text); // which then stand below each other

// Columns side by side, each as wide as its longest text and a character more; room that is left is shared.
class CTextCellGrid
{
public:
    CTextCellGrid(int rows = 0, int columns = 0);
    virtual ~CTextCellGrid() = default;

    void SetSize(int rows, int columns);
    void SetFonts(const CFont& text, const CFont& digits);
    // All go column by column. What a list lacks is empty, in the text font, blue, centred.
    enum class Per { Cell, Column };
    void SetTexts(std::vector<CString> texts) { texts_ = std::move(texts); }
    void SetCellFonts(std::vector<CFont> fonts, Per per) { fonts_ = {std::move(fonts), per}; }
    void SetCellColors(std::vector<COLORREF> colors, Per per) { colors_ = {std::move(colors), per}; }

    bool Draw(CDC& dc, const CRect& rect) const; // false: no room, or no texts
    CString FitText(const CString& text, const CFont& font, int width) const;

    // The widths of the columns in this room. Draw takes the natural ones.
    virtual std::vector<int> LayoutNaturalWidths(const CRect& rect) const;

private:
    template <class T>
    struct Looks {
        std::vector<T> values;
        Per per = Per::Cell;
    };
    template <class T>
    T Get(const Looks<T>& looks, int row, int column, T missing) const;
    CString GetText(int row, int column) const;
    std::vector<int> MeasureColumns() const;

    int rows_;
    int columns_;
    CFont textFont_;
    CFont digitFont_;
    std::vector<CString> texts_;
    Looks<CFont> fonts_;
    Looks<COLORREF> colors_;
};
