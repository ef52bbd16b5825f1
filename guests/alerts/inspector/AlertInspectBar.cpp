/*
 * Shows the alerts of one symbol and side in a small window beside a given point. The window is
 * created at the first Show and later only hidden and shown again. Show stores the symbol, reads
 * its rows, places the window by their widths and then makes it visible. While it stands, news
 * from the alert data rereads the rows, and each reread ends in a refresh of scroll bar and
 * picture. Hiding clears the symbol, so that arriving alerts no longer match.
 */
#include "alerts/inspector/AlertInspectBar.h"

#include "ZelkSymbolAlertData/SymbolAlertData.h"
#include "draw/ColorSet.h"
#include "frame/MainFrame.h"
#include "panes/OwnerColors.h"
#include "panes/PaneWnd.h"
#include "panes/ToolWnd.h"
#include "resources/texts/Alerts.h"
#include "resources/texts/Frame.h"
#include "symbols/SymbolResolution.h"
#include "ui/Around.h"
#include "ui/DC.h"
#include "ui/Screen.h"

namespace
{
constexpr int kBarId = 9484;
constexpr ControlId<CScrollBar> kScrollBar{9491};
constexpr ControlId<CVariantButton> kClose{9492};
constexpr int kFontSize = 15;
constexpr CSize kUsualSize{330, 200};
constexpr int kBand = 24; // the symbol's name, and the titles below it
constexpr int kMargin = 7;
constexpr int kWheelRows = 3;

constexpr TextId kTitles[] = {text::InspectNumber, text::InspectTime, text::InspectCondition, text::NowSource};
} // namespace

CAlertInspectBar::CAlertInspectBar(CWnd& frame) : frame_(frame)
{
    fonts_.SetFontSize(kFontSize);
    On(kClose, &CAlertInspectBar::Hide);
    On(kScrollBar, WM_VSCROLL, &CAlertInspectBar::OnVScroll);
    On(WM_CHECKTOOL, &CAlertInspectBar::OnCheckTool);
    On(WM_COLORSCHANGED, &CAlertInspectBar::Refresh);
}

CAlertInspectBar::~CAlertInspectBar() { DestroyWindow(); }

bool CAlertInspectBar::MakeWindow()
{
    // Pairs with RemoveSink in OnDestroy, so the data does not keep calling a bar whose window is
    // gone.
    if (IZelkSymbolAlertData* const data = GetIZelkSymbolAlertData()) data->AddSink(*this);
    return CreateInspectFrame(frame_, kBarId, text::AlertBar) && close_.Create(*this, kClose.value) &&
           scrollBar_.Create(*this, kScrollBar.value, GetOwnerColorSet(*this).GetKind());
}

void CAlertInspectBar::Show(const CString& symbol, AlertSide side, CPoint onScreen, CWnd& owner)
{
    // ReadRows uses the alert data without a check of its own, so nothing may go on from here
    // without it.
    if (!GetIZelkSymbolAlertData() || (!GetSafeHwnd() && !MakeWindow())) return;
    symbol_ = symbol;
    side_ = side;
    title_ = ConvertSymbolID(symbol, SymbolNaming::NameAndCode);
    const auto* const pane = FindAround<CPaneWnd>(&owner);
    // Without a pane around the owner this stays null, and a later check for any real window hides
    // the bar.
    owner_ = pane ? pane->GetSafeHwnd() : HWND();
    // Drops the position left from the former symbol. Otherwise ShowScrollBar would keep it and
    // the new list could start in the middle.
    scrollBar_.SetScrollInfo({});
    // Comes before the move, because MoveTo measures the rows to find the width.
    ReadRows();
    MoveTo(onScreen);
    ShowWindow(true);
}

void CAlertInspectBar::OnDestroy()
{
    if (IZelkSymbolAlertData* const data = GetIZelkSymbolAlertData()) data->RemoveSink(*this);
}

void CAlertInspectBar::OnAlertArrived(const SymbolAlert& item)
{
    // The side is not compared here; ReadRows filters by it, so an alert of the other side only
    // repeats the same rows.
    if (item->Symbol == symbol_) ReadRows();
}

void CAlertInspectBar::ReadRows()
{
    rows_.clear();
    const std::vector<SymbolAlert> alerts = GetIZelkSymbolAlertData()->GetAlertsOf(symbol_, side_);
    // Walks from the back, so the last of three alerts comes first, as number 3.
    for (int number = static_cast<int>(alerts.size()); number > 0; --number) {
        const ZelkSymbolAlertCenterDataItem& alert = *alerts[static_cast<std::size_t>(number - 1)];
        const int time = alert.TriggerTime;
        rows_.push_back({std::to_string(number),
                         Format("%02d:%02d:%02d", time / 10'000, time / 100 % 100, time % 100),
                         alert.SensorName,
                         alert.SourceName});
    }
    Refresh();
}

void CAlertInspectBar::OnShowWindow(bool show)
{
    if (show) return;
    symbol_.clear();
    rows_.clear();
}

// The pane that it belongs to is no longer the one that he looks at.
void CAlertInspectBar::OnCheckTool(HWND window)
{
    if (window != owner_) Hide();
}

// Above the point, or left of it, where there is no room beyond.
void CAlertInspectBar::MoveTo(CPoint onScreen)
{
    const CRect screen = MonitorFromRect(frame_.GetWindowRect()).workArea;
    // An empty client area means that the window has no size yet; after that it keeps the one it
    // has.
    CSize size = GetClientRect().IsEmpty() ? kUsualSize : CSize{GetClientRect().Width(), GetClientRect().Height()};
    // Each column needs a margin on both sides. Widths of 30, 60, 120 and 110 take 320 + 56 = 376
    // besides the scroll bar, so the usual 330 grows. The window is never narrowed here.
    int needed = CFlatScrollbar::kThickness;
    for (const int column : MeasureColumns(fonts_.GetFont(FontKind::Text).GetFont()))
        needed += column + 2 * kMargin;
    size.cx = std::max(size.cx, needed);
    const int caption = GetSystemMetrics(SM_CYCAPTION);
    CPoint at{onScreen.x, onScreen.y + caption};
    // Two captions undo the one added above and leave one free over the point. With a caption of
    // 20, a height of 200 and a point at 900, the top goes from 920 to 680 and the window ends at
    // 880.
    if (at.y + size.cy > screen.bottom) at.y -= size.cy + 2 * caption;
    if (at.x + size.cx > screen.right) at.x -= size.cx;
    MoveWindow(CRect{0, 0, size.cx, size.cy}.Offset(at));
}

void CAlertInspectBar::Refresh()
{
    // The child controls keep their own colour kind, so they are told again whenever the colours
    // may have changed.
    close_.ColorSetChange(GetOwnerColorSet(*this).GetKind());
    scrollBar_.ColorSetChange(GetOwnerColorSet(*this).GetKind());
    ShowScrollBar();
    Invalidate();
}

void CAlertInspectBar::OnSize(CSize size)
{
    // The square at the right end of the top band, 24 pixels wide, shrinks by 4 on each side to a
    // button of 16.
    close_.MoveWindow(CRect{size.cx - kBand, 0, size.cx, kBand}.Inflate(-4, -4));
    ShowScrollBar();
}

// --- Rows

int CAlertInspectBar::GetVisibleRows() const
{
    // Only whole rows below the two bands count: 200 pixels and a text height of 17 give 152 / 19
    // = 8. A very low window still counts one. The 2 pixels added must match the row height in
    // OnPaint.
    return std::max((GetClientRect().Height() - 2 * kBand) / (fonts_.GetFont(FontKind::Text).GetHeight() + 2), 1);
}

void CAlertInspectBar::ShowScrollBar()
{
    const CRect client = GetClientRect();
    const int count = static_cast<int>(rows_.size()), visible = GetVisibleRows();
    const int last = std::max(count - visible, 0);
    // Keeps the position but pulls it back when rows went away or the window grew. With 12 rows
    // and 8 visible the range is 0 to 11, the page is 8 and the position ends at 4.
    scrollBar_.SetScrollInfo({0, std::max(count - 1, 0), visible, std::min(scrollBar_.GetScrollPos(), last)});
    scrollBar_.MoveWindow({client.right - CFlatScrollbar::kThickness, 2 * kBand, client.right, client.bottom});
    scrollBar_.ShowWindow(last > 0);
}

void CAlertInspectBar::ScrollTo(int row)
{
    const int last = std::max(static_cast<int>(rows_.size()) - GetVisibleRows(), 0);
    // Callers may pass any row: one wheel step up from row 1 asks for -2 and lands on 0.
    scrollBar_.SetScrollPos(std::clamp(row, 0, last));
    Invalidate();
}

bool CAlertInspectBar::OnMouseWheel(Keys, int steps, CPoint)
{
    ScrollTo(scrollBar_.GetScrollPos() - steps * kWheelRows);
    return true;
}

// --- Painting

std::array<int, 4> CAlertInspectBar::MeasureColumns(const CFont& font) const
{
    std::array<int, 4> widths{};
    for (std::size_t column = 0; column < widths.size(); ++column) {
        widths[column] = GetTextExtent(font, CString(kTitles[column])).cx;
        // Counts the rows scrolled out of view as well, so the columns do not shift while
        // scrolling.
        for (const Row& row : rows_)
            widths[column] = std::max(widths[column], GetTextExtent(font, row[column]).cx);
    }
    return widths;
}

void CAlertInspectBar::OnPaint()
{
    // DT_NOPREFIX keeps an ampersand in a name visible instead of underlining the next letter.
    constexpr unsigned kLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS;
    CPaintDC dc(*this);
    const CRect client = GetClientRect();
    const CColorSet& colors = GetOwnerColorSet(*this);
    // Must cover the whole client area, since OnEraseBkgnd does nothing.
    dc.FillSolidRect(client, colors.GetColor(color::Ground));
    dc.DrawEdge(client, BDR_SUNKENOUTER);
    const CFontRef& font = fonts_.GetFont(FontKind::Text);
    dc.SelectObject(font.GetFont());
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(colors.GetColor(color::Text));
    dc.DrawText(
        Format("%s  %s", CString(text::InspectSymbol), title_), {kMargin, 0, client.right - kBand, kBand}, kLine);

    const std::array<int, 4> widths = MeasureColumns(font.GetFont());
    const auto drawRow = [&](const Row& row, int top, int height) {
        int x = kMargin;
        for (std::size_t column = 0; column < widths.size(); ++column) {
            // Number and time are set to the right, so their digits line up.
            const bool isNumber = column < 2;
            dc.DrawText(
                row[column], {x, top, x + widths[column], top + height}, kLine | (isNumber ? DT_RIGHT : DT_LEFT));
            x += widths[column] + 2 * kMargin;
        }
    };
    // The titles go through the same function as the rows, so both share the column positions.
    drawRow({kTitles[0], kTitles[1], kTitles[2], kTitles[3]}, kBand, kBand);
    dc.FillSolidRect({kMargin, 2 * kBand - 1, client.right - kMargin, 2 * kBand}, colors.GetColor(color::GridLine));
    const int height = font.GetHeight() + 2;
    int top = 2 * kBand;
    // The limit keeps the iterator within the rows, even when the position exceeds their count.
    // The loop also paints a last row that is cut off at the bottom.
    for (auto row = rows_.begin() + std::min<std::ptrdiff_t>(scrollBar_.GetScrollPos(), std::ssize(rows_));
         row != rows_.end() && top < client.bottom;
         ++row, top += height)
        drawRow(*row, top, height);
}
