/*
 * Lays out a grid of text cells, paints it, and turns clicks and keys into a selection and notices
 * to the parent. Changes of cells, columns or row height go through RecalcLayout, which settles
 * cell size, shown columns and scroll range; painting and hit tests then take their places from
 * GetCellRect. Rows are counted from the bar's position, so scrolling needs a repaint but no new
 * layout.
 */
#include "kyUI/GridButtonCtrl.h"

#include "kyUI/Look.h"
#include "ui/DC.h"

namespace
{
constexpr ControlId<CScrollBar> kBar{1};
constexpr int kMargin = 4;
} // namespace

CGridButtonCtrl::CGridButtonCtrl() { On(kBar, WM_VSCROLL, &CGridButtonCtrl::OnVScroll); }
CGridButtonCtrl::~CGridButtonCtrl() = default;

bool CGridButtonCtrl::Create(CWnd& parent, int id, const CRect& rect)
{
    return CWnd::Create({.parent = &parent, .id = id, .rect = rect, .style = WS_CHILD | WS_VISIBLE});
}

bool CGridButtonCtrl::OnCreate() { return bar_.Create(*this, kBar.value, kWhiteKind); }

void CGridButtonCtrl::Init(int columns, int count)
{
    columns_ = columns;
    cells_.assign(std::max(count, 0), {});
    selected_ = -1;
    RecalcLayout();
}

void CGridButtonCtrl::SetGridInfo(int index, const CString& text, bool isMarked)
{
    if (index < 0) return;
    // Index 5 in a grid of 3 makes it 6 cells, with 3 and 4 left empty.
    if (!IsValidGrid(index)) cells_.resize(index + 1);
    cells_[index] = {text, isMarked};
    RecalcLayout();
}

void CGridButtonCtrl::SetHeiRatio(double ratio)
{
    heightRatio_ = ratio;
    RecalcLayout();
}

int CGridButtonCtrl::GetStringLineCount(const CString& text)
{
    return 1 + static_cast<int>(std::ranges::count(text, '\n'));
}

void CGridButtonCtrl::RecalcLayout()
{
    const CFont font = GetFont();
    int widest = 0, lines = 1;
    for (const Cell& cell : cells_) {
        lines = std::max(lines, GetStringLineCount(cell.text));
        for (const CString& line : Split(cell.text, "\n"))
            widest = std::max(widest, GetTextExtent(font, line).cx);
    }
    const int textHeight = lines * GetTextMetrics(font).height;
    // All rows share the height of the cell with the most lines. For a text height of 16, a ratio
    // of 1.5 gives 24 and a ratio of 0 gives 20.
    cell_.cy = std::max(textHeight + kMargin, static_cast<int>(textHeight * heightRatio_));

    const CRect all = GetClientRect();
    const int page = std::max(1, all.Height() / cell_.cy);
    const auto arrange = [&](int width) {
        shownColumns_ = columns_ > 0 ? columns_ : std::max(1, width / (widest + 2 * kMargin));
        cell_.cx = width / shownColumns_;
        return (static_cast<int>(cells_.size()) + shownColumns_ - 1) / shownColumns_;
    };
    // The bar takes room, which may leave fewer columns and so more rows; hence the second call of
    // arrange, whose results stay. With 23 cells, a widest text of 52 and a width of 300, the
    // first gives 5 columns and 5 rows; if 4 rows fit, the second gets 285 and gives 4 columns and
    // 6 rows.
    const bool scrolls = arrange(all.Width()) > page;
    const int width = all.Width() - (scrolls ? CFlatScrollbar::kThickness : 0);
    bar_.SetScrollInfo({.most = arrange(width) - 1, .page = page, .position = bar_.GetScrollPos()});
    bar_.MoveWindow({width, 0, all.right, all.bottom});
    bar_.ShowWindow(scrolls);
    Invalidate();
}

CRect CGridButtonCtrl::GetCellRect(int index) const
{
    const CPoint corner{index % shownColumns_ * cell_.cx, (index / shownColumns_ - bar_.GetScrollPos()) * cell_.cy};
    return IsValidGrid(index) ? CRect{0, 0, cell_.cx, cell_.cy}.Offset(corner) : CRect{};
}

void CGridButtonCtrl::SetCurSel(int index)
{
    selected_ = IsValidGrid(index) ? index : -1;
    const int row = selected_ / shownColumns_, page = std::max(1, bar_.GetScrollInfo().page);
    // Scrolls no further than needed to show the row: with 4 rows to a page, row 9 and position 2
    // give 6. A page of at least 1 keeps the lower bound from passing the upper.
    if (selected_ >= 0) bar_.SetScrollPos(std::clamp(bar_.GetScrollPos(), row - page + 1, row));
    Invalidate();
}

void CGridButtonCtrl::OnPaint()
{
    CPaintDC dc(*this);
    dc.SelectObject(GetFont());
    dc.SetBkMode(TRANSPARENT);
    // OnEraseBkgnd does nothing, so the whole ground is filled here.
    dc.FillSolidRect(GetClientRect(), backgroundColor);
    for (int index = 0; IsValidGrid(index); ++index) {
        const CRect rect = GetCellRect(index);
        if (dc.RectVisible(rect)) DrawGridCell(dc, rect, cells_[index], showsSelection && index == selected_);
    }
}

void CGridButtonCtrl::DrawGridCell(CDC& dc, const CRect& rect, const Cell& cell, bool isSelected)
{
    const KindLook& look = GetKindLook(kWhiteKind);
    const CRect face = rect.Inflate(-1, -1);
    if (isSelected) dc.FillSolidRect(face, MixColors(backgroundColor, look.accent, 25));
    if (isSelected || hasFrames) dc.FrameRect(face, CBrush{isSelected ? look.accent : look.border});
    dc.SetTextColor(cell.isMarked ? markedColor : textColor);
    dc.DrawText(cell.text, face, DT_CENTER | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}

void CGridButtonCtrl::OnLButtonDown(Keys, CPoint at)
{
    for (int index = 0; IsValidGrid(index); ++index) {
        if (!GetCellRect(index).Contains(at)) continue;
        // Selecting may scroll and so move the rectangles, but the search ends here. The parent is
        // told afterwards and finds the new index in GetCurSel.
        SetCurSel(index);
        return NotifyParent(GBN_CLICKED(index));
    }
}

void CGridButtonCtrl::OnVScroll(ScrollCode, int position)
{
    bar_.SetScrollPos(position);
    Invalidate();
}

bool CGridButtonCtrl::OnMouseWheel(Keys, int steps, CPoint)
{
    OnVScroll(SB_THUMBPOSITION, bar_.GetScrollPos() - steps);
    return true;
}

void CGridButtonCtrl::OnKeyDown(Key key)
{
    if ((key.code == VK_SPACE || key.code == VK_RETURN) && selected_ >= 0) return NotifyParent(GBN_CLICKED(selected_));
    if (key.code < VK_LEFT || key.code > VK_DOWN) return;
    // In the order of the codes: left, up, right, down. With 3 columns, Up from 4 goes to 1; a
    // step out of the grid changes nothing.
    const int steps[] = {-1, -shownColumns_, 1, shownColumns_};
    const int next = selected_ < 0 ? 0 : selected_ + steps[key.code - VK_LEFT];
    if (IsValidGrid(next)) SetCurSel(next);
}
