/*
 * Works out the first day of a period, and shows a range of days beside a button with a menu.
 * SetRange is the one way in for a new range and repaints the bar. The menu changes nothing here:
 * its command goes to the parent, which answers with SetPeriod or SetRange.
 */
#include "chart/DateRangeBar.h"

#include "core/Time.h"
#include "draw/ColorSet.h"
#include "panes/OwnerColors.h"
#include "resources/colors/Schemes.h"
#include "resources/commands/Performance.h"
#include "resources/menus/Performance.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Performance.h"
#include "ui/DC.h"
#include "ui/Menu.h"

namespace
{
constexpr int kMenuLines = 10; // among the pictures of the buttons
constexpr int kButton = 16;
constexpr int kMargin = 4;

CFont MakeFont(int height) { return CFont(LOGFONT{.face = "Arial", .height = height}); }
const CFont& GetLabelFont()
{
    static const CFont font = MakeFont(16);
    return font;
}
const CFont& GetRangeFont()
{
    static const CFont font = MakeFont(14);
    return font;
}
int GetLabelWidth() { return GetTextExtent(GetLabelFont(), CString(text::RangeLabel)).cx + kMargin; }
int GetBoxWidth() { return GetTextExtent(GetRangeFont(), "9999/99/99 - 9999/99/99").cx + 6; }
} // namespace

int GetPeriodStart(int period, int end)
{
    using namespace daterange;
    // SetRange refuses the 0, so that the bar keeps its old range.
    if (!IsValidDate(end)) return 0;
    if (period == ThisYear) return end / 10000 * 10000 + 101;
    constexpr int kMonths[] = {1, 2, 3, 6};
    // A period below the first counts as one month, and one beyond the last as five years. Those
    // between OneYear and FiveYears are whole years: 7 gives 36 months.
    const int months =
        period < ThisYear ? kMonths[std::max(period, 0)] : 12 * (std::min<int>(period, FiveYears) - ThisYear);
    // Counting in months carries over the turn of the year: one month before January 2026 is 2026
    // * 12 - 1, which is divided into 2025 and 11, December.
    const int month = end / 10000 * 12 + end / 100 % 100 - 1 - months; // since the year 0
    int start = month / 12 * 10000 + (month % 12 + 1) * 100 + end % 100;
    // A month back from 20260331 is 20260231, which is lowered to 20260228.
    while (!IsValidDate(start))
        --start;
    return start;
}

CString FormatDateRange(const DateRange& range)
{
    const auto write = [](int date) { return Format("%04d/%02d/%02d", date / 10000, date / 100 % 100, date % 100); };
    return write(range.start) + " - " + write(range.end);
}

// The button has this command as its id, so a click on it arrives here.
CDateRangeBar::CDateRangeBar() { On(cmd::RangeMenu, &CDateRangeBar::ShowMenu); }

bool CDateRangeBar::Create(CWnd& parent, int id)
{
    if (!CWnd::Create({.parent = &parent, .id = id, .style = WS_CHILD | WS_VISIBLE})) return false;
    if (!button_.Create(*this, cmd::RangeMenu.value)) return false;
    button_.SetBitmap(bitmap::ViewButtons, kMenuLines);
    button_.SetToolTip(text::RangeLabel);
    return true;
}

void CDateRangeBar::SetRange(const DateRange& range)
{
    if (!IsValidDate(range.start) || !IsValidDate(range.end)) return;
    range_ = range;
    Invalidate();
}

int CDateRangeBar::GetBestWidth() const { return 2 * kMargin + kButton + GetLabelWidth() + GetBoxWidth(); }

void CDateRangeBar::OnColorsChanged()
{
    button_.ColorSetChange(GetOwnerColorSet(*this).GetKind());
    Invalidate();
}

// The button ends at 20, and with one more margin the label begins at 24, as OnPaint and
// GetBestWidth reckon too.
void CDateRangeBar::OnSize(CSize) { button_.MoveWindow({kMargin, 2, kMargin + kButton, 2 + kButton}); }

void CDateRangeBar::OnPaint()
{
    CPaintDC dc(*this);
    const CColorSet& colors = GetOwnerColorSet(*this);
    const CRect client = GetClientRect();
    // The whole ground is filled here, because OnEraseBkgnd does nothing.
    dc.FillSolidRect(client, colors.GetColor(color::Ground));
    const CBkMode mode(dc, TRANSPARENT);
    constexpr unsigned kMiddle = DT_SINGLELINE | DT_VCENTER | DT_CENTER | DT_NOPREFIX;
    const auto write = [&](const CFont& font, const CString& text, const CRect& rect) {
        const CDCFontSelector selected(dc, font);
        const CColorText ink(dc, colors.GetColor(color::RangeText));
        dc.DrawText(text, rect, kMiddle);
    };
    const int left = 2 * kMargin + kButton;
    write(GetLabelFont(), CString(text::RangeLabel), {left, 0, left + GetLabelWidth(), client.bottom});
    // The box keeps to the right edge, but in a narrow bar it stops short of the button.
    const CRect box{std::max(client.right - GetBoxWidth(), left), 1, client.right, client.bottom - 1};
    dc.FrameRect(box, CBrush{colors.GetColor(color::ChartFrame)});
    // Until a range is set its end is 0, and the box stays empty.
    if (range_.end) write(GetRangeFont(), FormatDateRange(range_), box);
}

void CDateRangeBar::ShowMenu()
{
    const CRect below = button_.GetWindowRect();
    CWnd* const pane = GetParent();
    CMenu(menu::Ranges).TrackPopupMenu({below.left, below.bottom}, pane ? *pane : *this);
}
