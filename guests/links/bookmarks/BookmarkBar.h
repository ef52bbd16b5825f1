// The bookmark bar of a main window: a box for the groups, their menu, a button that adds the page, and a button for
// each entry of the chosen group. It shows what it is given; FrameBookmarks.h fills it and does what is asked.
#pragma once

#include "links/bookmarks/Bookmarks.h"
#include "ui/CommandBars.h"

// Tells the whole of a name that it has no room for.
class CTipComboBox : public CComboBox
{
protected:
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;
};

class CBookmarkBar : public CToolBar
{
public:
    CBookmarkBar();
    ~CBookmarkBar() override;

    bool Create(CWnd& frame);
    void Show(const BookmarkGroups& groups, int shown);
    int GetChosenGroup() const { return groups_.GetCurSel(); } // -1: there is none

protected:
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    void OnGroupChosen();

    CTipComboBox groups_;
    std::vector<CString> names_; // of the entries, in full
};

CString CutBookmarkName(const CString& name); // as it stands on the bar and in its menus
