// A title over short texts, each of which stands for a link. It never draws a link; whoever owns the panel is told
// which item was chosen.
#pragma once

#include "core/Text.h"
#include "draw/Fonts.h"
#include "kyUI/FlatControls.h"
#include "links/lists/LinkGrid.h"

class CColorSet;

struct LinkItem {
    CString text;
    CString link;
    friend bool operator==(const LinkItem&, const LinkItem&) = default;
};

inline constexpr Message<void(const LinkItem& item)> LLN_CHOSEN{1}; // by the mouse or by Enter

class CLinkPanelWnd : public CWnd
{
public:
    explicit CLinkPanelWnd(CLinkGrid::Order order = CLinkGrid::Order::Rows);
    ~CLinkPanelWnd() override;

    bool Create(CWnd& parent, int id);

    // The first item is the current one afterwards. The same items again leave all as the customer sees it.
    void Show(const CString& title, std::vector<LinkItem> items, int columns);
    void SetColors(const CColorSet& colors);

    const std::vector<LinkItem>& GetItems() const { return items_; }
    const CString& GetTitle() const { return title_; }
    std::optional<int> GetCurSel() const { return current_; }
    CRect GetItemRect(int item) const; // empty while it is scrolled out of sight

protected:
    void SetCentered(bool isCentered) { isCentered_ = isCentered; }
    void SetMessage(const CString& text); // in place of items, as long as there are none

    bool OnCreate() override;
    void OnSize(CSize) override { Layout(); }
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnMouseMove(Keys, CPoint at) override;
    void OnLButtonDown(Keys, CPoint at) override;
    bool OnMouseWheel(Keys, int steps, CPoint at) override;
    void OnKeyDown(Key key) override;

private:
    void Layout();
    void FitFont();
    int MeasureColumn() const;
    int GetRowHeight() const;
    int GetRowsInView() const;
    CRect GetTitleRect() const;
    CRect GetGridRect() const; // what the cells fill
    std::optional<int> HitTest(CPoint at) const;
    void SetCurSel(std::optional<int> item);
    void ScrollTo(int row);
    void OnVScroll(ScrollCode, int position) { ScrollTo(position); }
    void Choose(int item);

    CString title_;
    CString message_;
    std::vector<LinkItem> items_;
    CLinkGrid grid_;
    std::optional<int> current_;
    int topRow_ = 0;
    int margin_ = 0;
    bool hasBar_ = false;
    bool isCentered_ = false;
    CModeFontSet fonts_;
    CModeFontSet titleFonts_;
    const CColorSet* colors_ = nullptr;
    CFlatScrollbar bar_;
};

// Items that run down the columns. Without any it can say why.
class CNavPanelWnd : public CLinkPanelWnd
{
public:
    CNavPanelWnd() : CLinkPanelWnd(CLinkGrid::Order::Columns) {}
    using CLinkPanelWnd::SetCentered;
    using CLinkPanelWnd::SetMessage;
};
