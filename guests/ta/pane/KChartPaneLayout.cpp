// Where the parts of a K chart pane lie.
#include "ta/pane/KChartPaneWnd.h"

#include "base/SysParam.h"
#include "draw/ColorSet.h"
#include "model/Page.h"
#include "panes/PaneFrame.h"
#include "resources/colors/Schemes.h"
#include "resources/commands/Kchart.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Kchart.h"
#include "ta/charts/TABaseWnd.h"
#include "ui/DC.h"

namespace
{
constexpr int kInspectorId = 9096;
// Both scroll bars share this id. The message, WM_HSCROLL or WM_VSCROLL, tells them apart.
constexpr ControlId<CScrollBar> kBars{8551};
constexpr int kRow = 16; // of scroll bars and buttons
constexpr int kSplitter = 2;
constexpr int kNarrowestInspector = 15;

struct Button {
    CommandId command;
    BitmapId strip;
    int image;
    TextId tip;
};
// Relayout places the buttons from left to right in this order. CreateChildren reads the table by
// the index of buttons_, so it needs an entry for each of them.
constexpr Button kButtons[] = {
    {cmd::ChartToolsMenu, bitmap::ChartToolsButton, 0, text::ChartTools},
    {cmd::ChartPeriodMenu, bitmap::ViewButtons, 10, text::ChartPeriod},
    {cmd::NarrowerBars, bitmap::ViewButtons, 1, text::ChartNarrower},
    {cmd::WiderBars, bitmap::ViewButtons, 2, text::ChartWider},
    {cmd::UsualBars, bitmap::ViewButtons, 3, text::ChartUsualWidth},
    {cmd::ChartIndicatorPages, bitmap::ViewButtons, 7, text::ChartIndicators},
};

// At most a third of the pane, but never below the minimum, which wins in a tiny pane: 400 in a
// client area 900 wide gives 300, while any width in one of 30 gives 15 and not 10.
int FitInspector(int width, const CRect& client)
{
    return std::max(std::min(width, client.Width() / 3), kNarrowestInspector);
}
} // namespace

void CKChartPaneWnd::HandleLayout()
{
    using Me = CKChartPaneWnd;
    On(WM_RELAYOUT, &Me::Relayout);
    On(WM_COLORSCHANGED, &Me::OnColorsChanged);
    On(kBars, WM_HSCROLL, &Me::OnHScroll);
    On(kBars, WM_VSCROLL, &Me::OnVScroll);
}

// OnCreate fails if one of these cannot be made. The chart is not among them, as CreateChartWindow
// makes it later. The inspector starts without WS_VISIBLE and appears through Relayout.
bool CKChartPaneWnd::CreateChildren()
{
    for (std::size_t i = 0; i < buttons_.size(); ++i) {
        if (!buttons_[i].Create(*this, kButtons[i].command.value)) return false;
        buttons_[i].SetBitmap(kButtons[i].strip, kButtons[i].image);
        buttons_[i].SetToolTip(kButtons[i].tip);
    }
    const int kind = GetColors().GetKind();
    return inspector_.Create({.parent = this, .id = kInspectorId, .style = WS_CHILD}) &&
           horizontalBar_.Create(*this, kBars.value, kind) && verticalBar_.Create(*this, kBars.value, kind);
}

// The pane's own setting shows the inspector on any page. The system parameter does so only where
// the pane fills the page, being the sole one or the active one of a zoomed page.
bool CKChartPaneWnd::IsInspectorShown() const
{
    if (!HasIndicators() || IsEODIntraday()) return false;
    const PageData* const page = GetPaneFrame()->GetPageData();
    const bool fillsPage = !HasSeveralPanes() || (page->zoom && IsActivePane());
    return GetKChartModeData().fixedInspector || (GetSysParam().docksInspector && fillsPage);
}

// Each part is cut off from room in turn, and the chart gets what is left. With a client area of
// 900 by 600 and an inspector of 200, the splitter takes 200 to 202 and the chart begins at 202.
// The row of buttons then lowers the bottom to 584.
void CKChartPaneWnd::Relayout()
{
    if (!IsReady() || !chart_) return;
    CRect room = GetClientRect();
    const bool hasInspector = IsInspectorShown();
    const int width = hasInspector ? FitInspector(GetKChartModeData().inspectorWidth, room) : 0;
    inspector_.MoveWindow({0, 0, width, room.bottom});
    inspector_.ShowWindow(hasInspector);
    // Without an inspector the rectangle is empty: it moves room.left to 0 and leaves nothing to
    // draw or to drag.
    splitter_ = hasInspector ? CRect{width, 0, width + kSplitter, room.bottom} : CRect();
    room.left = splitter_.right;

    // A page that fills the screen is only looked at.
    const bool hasRow = !IsEODIntraday() && !GetColors().IsMainFrameStyle2();
    if (hasRow) room.bottom -= kRow;
    int x = room.right - kRow * static_cast<int>(buttons_.size());
    // In a narrow pane the buttons reach further left than room.left. The bar then gets a width of
    // zero and not a negative one.
    horizontalBar_.MoveWindow({room.left, room.bottom, std::max(x, room.left), room.bottom + kRow});
    horizontalBar_.ShowWindow(hasRow);
    for (CKYIconButton& button : buttons_) {
        button.MoveWindow({x, room.bottom, x + kRow, room.bottom + kRow});
        button.ShowWindow(hasRow);
        x += kRow;
    }
    const bool hasColumn = hasRow && chart_->HasVScrollBar();
    if (hasColumn) room.right -= kRow;
    // The bottom already excludes the row, so the two bars do not overlap in the corner.
    verticalBar_.MoveWindow({room.right, room.top, room.right + kRow, room.bottom});
    verticalBar_.ShowWindow(hasColumn);

    chart_->MoveWindow(room);
    Invalidate();
}

void CKChartPaneWnd::OnColorsChanged()
{
    const int kind = GetColors().GetKind();
    horizontalBar_.ColorSetChange(kind);
    verticalBar_.ColorSetChange(kind);
    for (CKYIconButton& button : buttons_)
        button.ColorSetChange(kind);
    // Whether the row at the bottom is shown depends on the colour set too. Before there is a
    // chart this returns at once, as on the call from OnInitialUpdate.
    Relayout();
    inspector_.Invalidate();
    if (chart_) chart_->Invalidate();
}

void CKChartPaneWnd::DrawBody(CDC& dc) { dc.FillSolidRect(splitter_, GetColors().GetColor(color::ChartFrame)); }

void CKChartPaneWnd::OnSetFocus()
{
    if (chart_) chart_->SetFocus();
}

void CKChartPaneWnd::OnHScroll(ScrollCode code, int position)
{
    if (chart_) chart_->OnHScroll(code, position);
}

void CKChartPaneWnd::OnVScroll(ScrollCode code, int position)
{
    if (chart_) chart_->OnVScroll(code, position);
}

// --- The bar between inspector and chart

bool CKChartPaneWnd::OnSetCursor(CPoint at)
{
    // During a drag the pointer may leave the narrow bar, and the cursor must not change then.
    if (!HasCapture() && !splitter_.Contains(at)) return false;
    SetCursor(Cursor::SizeWidth);
    return true;
}

void CKChartPaneWnd::OnLButtonDown(Keys keys, CPoint at)
{
    if (splitter_.Contains(at)) SetCapture();
    else CPaneWnd::OnLButtonDown(keys, at);
}

void CKChartPaneWnd::OnMouseMove(Keys, CPoint at)
{
    if (!HasCapture()) return;
    // The inspector begins at 0, so the position of the mouse is its width. With the capture the
    // position can lie outside the pane, and FitInspector brings it back into range.
    GetKChartModeData().inspectorWidth = FitInspector(at.x, GetClientRect());
    SetPageModified(PageChange::View);
    Relayout();
}
