/*
 * Lays out, hit-tests and draws a row of slanted tabs that overlap their neighbours. RecalcLayout
 * measures the texts and decides whether the row must scroll; from that follow the range of
 * visible tabs and the places of the buttons. Drawing and hit testing share one stacking order and
 * one rectangle per tab, so a click finds the tab that is seen on top. Widths are stored in the
 * tabs, so a change of font or text needs a new layout.
 */
#include "panes/PaneTabCtrl.h"

#include "draw/ColorSet.h"
#include "kyUI/Look.h"
#include "ui/DC.h"

namespace
{
constexpr int kSlope = 10; // two neighbours share it
constexpr int kFontHeight = -12;
} // namespace

CPaneTabCtrl::CPaneTabCtrl() : font_({.height = kFontHeight}) {}

void CPaneTabCtrl::SetTabFont(const CFont& font)
{
    LOGFONT description = font.GetLogFont();
    // Whatever height the given font has is replaced, and the widths are then measured anew.
    description.height = kFontHeight;
    font_ = CFont(description);
    RecalcLayout();
}

void CPaneTabCtrl::SetHighlight(bool highlight)
{
    highlights_ = highlight;
    Invalidate();
}

int CPaneTabCtrl::GetTabWidth(int index) const { return GetTextExtent(font_, tabs_[index].text).cx; }

// Room for four square buttons and a pixel: 73 for a height of 18.
int CPaneTabCtrl::GetButtonAreaWidth() const { return 4 * GetClientRect().Height() + 1; }

void CPaneTabCtrl::RecalcLayout()
{
    // Before the window exists there is no size to lay out in.
    if (!GetSafeHwnd()) return;
    int total = 0;
    for (int tab = 0; tab < GetTabCount(); ++tab) {
        tabs_[tab].width = GetTabWidth(tab);
        total += tabs_[tab].width + kSlope;
    }
    const CSize size = GetClientRect().Size();
    // Room for the rotation button and the last slope is counted as well. Three tabs of 50 at a
    // height of 18 need 180 + 18 + 10 = 208, so they scroll in a width of 200.
    isScrolling_ = !tabs_.empty() && total + size.cy + kSlope > size.cx;
    if (isScrolling_) {
        ScrollToSelection();
    } else {
        firstVisible_ = 0;
        visibleCount_ = GetTabCount();
    }
    PlaceButtons(total + kSlope);
    Invalidate(false);
}

// A tab that is out of sight comes first; room that is left behind the last one is given to those before.
void CPaneTabCtrl::ScrollToSelection()
{
    const auto span = [this](int tab) { return tabs_[tab].width + kSlope; };
    // Without a selection the first tab is the one to keep in sight.
    const int chosen = std::max(selection_, 0);
    int room = GetTabListRect().Width();
    int needed = 0;
    for (int tab = firstVisible_; tab <= chosen; ++tab)
        needed += span(tab);
    if (chosen < firstVisible_ || needed > room) firstVisible_ = chosen;

    // The last tab counted may be cut off: with room for 100 and two tabs of 60 both count, and
    // room ends at -20. The loop below then adds nothing.
    for (visibleCount_ = 0; room > 0 && firstVisible_ + visibleCount_ < GetTabCount(); ++visibleCount_)
        room -= span(firstVisible_ + visibleCount_);
    for (; firstVisible_ > 0 && room >= span(firstVisible_ - 1); ++visibleCount_)
        room -= span(--firstVisible_);
}

void CPaneTabCtrl::PlaceButtons(int endOfTabs)
{
    const int side = GetClientRect().Height();
    // When nothing scrolls, the rotation button stands right behind the last tab. Buttons are
    // placed from right to left, and a hidden one takes no room.
    int right = isScrolling_ ? GetClientRect().right : endOfTabs + side;
    const auto place = [&](CWnd& button, bool show) {
        button.ShowWindow(show);
        if (!show) return;
        button.MoveWindow({right - side, 0, right, side});
        right -= side;
    };
    place(rotation_, showsRotation_ && !tabs_.empty());
    place(next_, isScrolling_);
    place(menu_, isScrolling_);
    place(previous_, isScrolling_);
}

CRect CPaneTabCtrl::GetTabRect(int index) const
{
    int left = 0;
    for (int tab = firstVisible_; tab < index; ++tab)
        left += tabs_[tab].width + kSlope;
    // The second slope reaches into the next tab: widths of 40 and 50 give 0 to 60 and 50 to 120.
    // The index must not lie before the first visible tab.
    return {left, 0, left + tabs_[index].width + 2 * kSlope, GetClientRect().bottom};
}

// The chosen one lies over all, each other one over its right neighbour.
std::vector<int> CPaneTabCtrl::GetTabsFromTop() const
{
    std::vector<int> order;
    for (int tab = firstVisible_; tab < firstVisible_ + visibleCount_; ++tab)
        order.insert(tab == selection_ ? order.begin() : order.end(), tab);
    return order;
}

int CPaneTabCtrl::HitTestTab(CPoint at) const
{
    const CRect list = GetTabListRect();
    if (!list.Contains(at)) return -1;
    const int fromWideEdge = place_ == Place::Below ? at.y : list.bottom - 1 - at.y;
    for (const int tab : GetTabsFromTop()) {
        // The rectangle is narrowed as the point moves away from the wide edge, following the
        // slant: halfway down a height of 18 it loses 5 on each side. The topmost match wins.
        if (GetTabRect(tab).Inflate(-kSlope * fromWideEdge / list.Height(), 0).Contains(at)) return tab;
    }
    return -1;
}

void CPaneTabCtrl::DrawTabs(CDC& dc, const CRect&)
{
    const CDCFontSelector font(dc, font_);
    const CBkMode transparent(dc, TRANSPARENT);
    const std::vector<int> order = GetTabsFromTop();
    // From the bottom up, so the chosen tab is painted last and covers its neighbours.
    for (auto tab = order.rbegin(); tab != order.rend(); ++tab)
        DrawTab(dc, *tab);
}

void CPaneTabCtrl::DrawTab(CDC& dc, int index) const
{
    const KindLook& look = GetKindLook(colorKind_);
    const bool isChosen = index == selection_;
    const CRect rect = GetTabRect(index);
    const int wide = place_ == Place::Below ? rect.top : rect.bottom - 1;
    const int narrow = place_ == Place::Below ? rect.bottom - 1 : rect.top;
    const int inset = kSlope - 2;

    const CDCPenSelector pen(dc, CPen{PS_SOLID, 1, isChosen ? look.accent : look.border});
    const CDCBrushSelector brush(dc, CBrush{isChosen ? look.hot : look.face});
    const CColorText ink(
        dc, GetSchemeColor(isChosen && highlights_ ? color::ChosenTabText : color::OtherTabText, colorKind_));
    dc.Polygon({{rect.left, wide}, {rect.left + inset, narrow}, {rect.right - inset, narrow}, {rect.right, wide}});
    dc.DrawText(tabs_[index].text, rect, DT_SINGLELINE | DT_CENTER | DT_VCENTER | DT_NOPREFIX);
}
