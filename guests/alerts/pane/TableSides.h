// Beside a table: the bar that scrolls its rows, and the buttons that shift its columns. Each is there only where not
// all have room. The parent gets the bar's WM_VSCROLL and the commands of the buttons.
#pragma once

#include "kyUI/Buttons.h"
#include "kyUI/FlatControls.h"

class CColorSet;
class CListGridWnd;

class CTableSides
{
public:
    static constexpr ControlId<CScrollBar> kScrollBar{9291};

    CTableSides();
    bool Create(CWnd& parent, const CColorSet& colors);
    bool AddTopButton(CWnd& parent, CommandId command, const CString& tip); // above the bar, back to the first row
    void ApplyColors(const CColorSet& colors);

    // Gives the table its place in this room, and them theirs.
    void Arrange(CListGridWnd& table, const CRect& room, int rows);
    void ShowPosition(const CListGridWnd& table, int rows, int topRow);
    std::optional<int> GetRowByKey(const Key& key) const; // that comes to the top, if there is one
    void Hide();

private:
    CFlatScrollbar bar_;
    CVariantButton left_{CVariantButton::Sign::Left};
    CVariantButton right_{CVariantButton::Sign::Right};
    CVariantButton top_{CVariantButton::Sign::Up};
};
