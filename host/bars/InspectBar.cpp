/*
 * Shows the values under the inspector in a floating bar, arranged in columns. ShowRows takes new
 * rows and decides how much must be done again: a full layout, one with the same number of
 * columns, or just a new place. LayOut picks font and columns, Place moves the window, and OnSize
 * and OnDragged answer the customer's own sizing. Hiding clears the rows and the owner, so the
 * next ShowRows starts afresh.
 */
#include "bars/InspectBar.h"

#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "draw/Marks.h"
#include "frame/ActivePane.h"
#include "frame/MainFrame.h"
#include "panes/OwnerColors.h"
#include "panes/PaneMessages.h"
#include "panes/PaneWnd.h"
#include "panes/ToolWnd.h"
#include "resources/texts/Frame.h"
#include "ui/DC.h"
#include "ui/Screen.h"

namespace
{
constexpr int kBarId = 59425;
constexpr ControlId<CScrollBar> kScrollBar{9490};
constexpr ControlId<CVariantButton> kClose{9492};
constexpr int kCaption = 20;
constexpr int kScreenMargin = 50;
constexpr int kFallbackFontSize = 15;

CFont GetTextFont(int size)
{
    CModeFontSet fonts;
    fonts.SetFontSize(size);
    return fonts.GetFont(FontKind::Text).GetFont();
}
} // namespace

CInspectBar::CInspectBar(CWnd& frame) : frame_(frame)
{
    On(kClose, &CInspectBar::OnClose);
    On(kScrollBar, WM_VSCROLL, &CInspectBar::OnVScroll);
    On(WM_FONTCHANGED, &CInspectBar::Refresh);
    On(WM_COLORSCHANGED, &CInspectBar::Refresh);
}

// The window must go while the members that its handlers use still exist; in the base destructor
// it would be too late.
CInspectBar::~CInspectBar() { DestroyWindow(); }

bool CInspectBar::MakeWindow()
{
    return CreateInspectFrame(frame_, kBarId, text::InspectorBar) && close_.Create(*this, kClose.value) &&
           scrollBar_.Create(*this, kScrollBar.value);
}

void CInspectBar::ShowRows(CWnd& owner, int tag, const CRect& area, CPoint point, std::vector<InspectRow> rows)
{
    if (rows.empty()) return Hide();
    // The window is made when there is first something to show. If that fails nothing is stored,
    // and the next call tries again.
    if (!GetSafeHwnd() && !MakeWindow()) return;
    // Must be compared before the members are overwritten below. After hiding, rows_ is empty, so
    // the count differs and the bar is laid out anew.
    const bool isNew = owner_.get() != &owner || tag != tag_ || rows.size() != rows_.size();
    if (rows != rows_) Invalidate();
    owner_ = &owner;
    tag_ = tag;
    area_ = area;
    rows_ = std::move(rows);
    cursorX_ = owner.ClientToScreen(point).x;

    const std::size_t columns = layout_.columns.size();
    const bool isCovering = !Intersect(GetWindowRect(), owner.GetWindowRect()).IsEmpty();
    if (isNew) LayOut();
    else if (!layout_.Holds(LayOutInspectRows(rows_, font_, static_cast<int>(columns)))) LayOut(columns);
    else if (isCovering && IsNearInspectBar(GetWindowRect(), cursorX_)) Place(size_);
    if (!IsWindowVisible()) ShowWindow(true);
}

void CInspectBar::Refresh()
{
    // A hidden bar has no owner, and Place needs one.
    if (owner_) LayOut(layout_.columns.size());
}

// The inspector goes with it, or its next move would bring the bar back.
void CInspectBar::OnClose()
{
    // In a frame that is not a main frame there is no pane to ask, and the bar is just hidden.
    const auto* const frame = dynamic_cast<const CMainFrame*>(&frame_);
    if (CPaneWnd* const pane = frame ? GetActivePaneWnd(*frame) : nullptr) pane->CancelToolMode();
    Hide();
}

void CInspectBar::OnShowWindow(bool show)
{
    if (show) return;
    rows_.clear();
    owner_ = nullptr;
}

// --- Its shape

CSize CInspectBar::GetRoom() const
{
    const CRect screen = MonitorFromRect(frame_.GetWindowRect()).workArea;
    return {screen.Width(), screen.Height() - kScreenMargin - kCaption};
}

std::vector<InspectLayout> CInspectBar::FindLayouts() const
{
    // A number of columns set by the customer is reduced until the width fits: if 3 are too wide,
    // 2 are tried, then 1. With 0, or if even one column is too wide, the choice is left to
    // FindInspectLayouts.
    for (int columns = settings_.columns; columns > 0; --columns) {
        InspectLayout layout = LayOutInspectRows(rows_, font_, columns);
        if (layout.size.cx <= GetRoom().cx - kScreenMargin) return {std::move(layout)};
    }
    return FindInspectLayouts(rows_, font_, GetRoom());
}

// With this many columns if there is room, or else as few as there is room for.
void CInspectBar::LayOut(std::size_t columns)
{
    std::vector<InspectLayout> fitting;
    // The candidates are copied before the loop starts, so assigning font_ inside it doesn't
    // change the second one, which is the font in use until now.
    for (const CFont& font : {settings_.font.value_or(GetTextFont(0)), CFont(font_), GetTextFont(kFallbackFontSize)}) {
        font_ = font;
        fitting = FindLayouts();
        if (!fitting.empty()) break;
    }
    // Nothing fits even in the last font, which font_ now holds. One column is taken all the same,
    // and the scroll bar makes up for the height.
    if (fitting.empty()) fitting.push_back(LayOutInspectRows(rows_, font_, 1));
    const auto wanted =
        std::ranges::find(fitting, columns, [](const InspectLayout& each) { return each.columns.size(); });
    layout_ = wanted != fitting.end() ? *wanted : fitting.front();
    Place(GetBestSize());
    ShowScrollBar();
    Invalidate();
}

CSize CInspectBar::GetBestSize() const
{
    // With room for 1010 and rows 1300 high, the bar gets 20 + 1010 in height and is wider by a
    // scroll bar.
    const bool scrolls = layout_.size.cy > GetRoom().cy;
    return {layout_.size.cx + (scrolls ? GetSystemMetrics(SM_CXVSCROLL) : 0),
            kCaption + std::min(layout_.size.cy, GetRoom().cy)};
}

void CInspectBar::Place(CSize size)
{
    const CRect owner = owner_->GetWindowRect();
    const CRect area = area_.Offset(owner.TopLeft());
    const CPoint at =
        PlaceInspectBar(size, {owner, area, frame_.GetWindowRect(), MonitorFromRect(owner).workArea, cursorX_});
    // Set before the window moves, so that OnSize finds the size unchanged and doesn't take this
    // for the customer's doing.
    size_ = size;
    MoveWindow(CRect{0, 0, size.cx, size.cy}.Offset(at));
}

// The tallest or the widest arrangement that the customer has left room for, and all that it needs once he lets go.
void CInspectBar::OnSize(CSize size)
{
    if (size == size_ || rows_.empty()) return;
    // The exchange stores the new size and gives the old one to compare with. If both sides have
    // changed, the height decides.
    const bool isByHeight = std::exchange(size_, size).cy != size.cy;
    std::vector<InspectLayout> layouts = FindLayouts();
    const auto fits = [&](const InspectLayout& each) {
        return isByHeight ? each.size.cy <= size.cy - kCaption : each.size.cx <= size.cx;
    };
    if (!isByHeight) std::ranges::reverse(layouts);
    const auto found = std::ranges::find_if(layouts, fits);
    // If none fits, the first that FindLayouts gave is taken in both cases, since the reversed
    // list has it at the back. With no layouts at all the present one stays.
    if (!layouts.empty()) layout_ = found != layouts.end() ? *found : isByHeight ? layouts.front() : layouts.back();
    ShowScrollBar();
    Invalidate();
}

void CInspectBar::OnDragged()
{
    // A fixed number of columns keeps the size that the customer gave the bar; otherwise it
    // shrinks or grows to what the layout needs, with its upper left corner in place.
    if (rows_.empty() || settings_.columns > 0) return;
    size_ = GetBestSize();
    MoveWindow(CRect{0, 0, size_.cx, size_.cy}.Offset(GetWindowRect().TopLeft()));
    ShowScrollBar();
    Invalidate();
}

void CInspectBar::ShowScrollBar()
{
    // Scrolling goes by rows, not pixels. With 30 rows in a column and 12 visible, last is 18. The
    // position is limited to that, or a bar made higher would stay scrolled past its end.
    const int visible = std::max((size_.cy - kCaption - 4 * kInspectMargin) / (layout_.lineHeight + kInspectMargin), 1);
    const int last = std::max(layout_.rowsPerColumn - visible, 0);
    scrollBar_.SetScrollInfo({0, layout_.rowsPerColumn - 1, visible, std::min(scrollBar_.GetScrollPos(), last)});
    scrollBar_.MoveWindow({size_.cx - GetSystemMetrics(SM_CXVSCROLL), kCaption, size_.cx, size_.cy});
    scrollBar_.ShowWindow(last > 0);
    close_.MoveWindow(CRect{size_.cx - kCaption, 0, size_.cx, kCaption}.Inflate(-3, -3));
    // A change of colours reaches the button here, by way of Refresh and LayOut.
    close_.ColorSetChange(GetOwnerColorSet(*this).GetKind());
}

void CInspectBar::OnVScroll(ScrollCode, int position)
{
    scrollBar_.SetScrollPos(position);
    Invalidate();
}

// --- Painting

// On the ground of the charts, for which the colours of the values are made.
void CInspectBar::OnPaint()
{
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), GetOwnerColorSet(*this).GetColor(color::Ground));
    dc.DrawEdge(GetClientRect(), BDR_SUNKENOUTER);
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(GetOwnerColorSet(*this).GetColor(color::Text));
    CRect room = GetClientRect().Inflate(-2 * kInspectMargin, -kInspectMargin);
    dc.DrawText(GetWindowText(), {room.left, 0, room.right, kCaption}, DT_SINGLELINE | DT_VCENTER);
    room.top = kCaption;
    // Rows scrolled upwards get a top above the caption, and without the clipping they would be
    // drawn over the title.
    dc.IntersectClipRect(room);
    dc.SelectObject(font_);

    const int step = layout_.lineHeight + kInspectMargin;
    auto row = rows_.begin();
    for (int left = 2 * kInspectMargin; const auto& [label, value] : layout_.columns) {
        const int right = left + label + layout_.lineHeight + value;
        // Rows run down a column before the next one begins: 30 rows at 12 to a column give 12, 12
        // and 6. All columns scroll together.
        for (int line = 0; line < layout_.rowsPerColumn && row != rows_.end(); ++line) {
            const int top = kCaption + 2 * kInspectMargin + (line - scrollBar_.GetScrollPos()) * step;
            DrawRow(dc, *row++, {left, top, right, top + layout_.lineHeight}, label);
        }
        left = right + 2 * kInspectMargin;
    }
}

void CInspectBar::DrawRow(CDC& dc, const InspectRow& row, const CRect& cell, int labelWidth) const
{
    using enum InspectRow::Mark;
    const CColorSet& colors = GetOwnerColorSet(*this);
    // The gap of one line height must be the same as in OnPaint, where it is part of the column's
    // width.
    const int valueLeft = cell.left + labelWidth + layout_.lineHeight;
    dc.SetTextColor(colors.GetColor(color::InspectorTitle));
    dc.TextOut(cell.TopLeft(), row.label);
    dc.SetTextColor(row.color);
    dc.TextOut({valueLeft, cell.top}, row.value);

    const int markLeft = valueLeft + dc.GetTextExtent(row.value).cx + 1;
    const CRect mark{
        markLeft, cell.top + kInspectMargin, markLeft + dc.GetTextExtent("U").cx, cell.bottom - kInspectMargin};
    if (row.mark == Up) DrawArrow(dc, mark, Direction::Up, colors.GetColor(color::Rise));
    if (row.mark == Down) DrawArrow(dc, mark, Direction::Down, colors.GetColor(color::Fall));
    dc.SetTextColor(colors.GetColor(color::Text));
    if (row.mark == Level) dc.TextOut({markLeft, cell.top}, "=");
}
