/*
 * Draws the strip above a rate chart: a centred title, a line with units and date at the right,
 * and below them the buttons for the terms. Layout must run before painting, since it sets the two
 * rectangles that OnPaint draws into and SetDateText invalidates. The two derived strips differ in
 * texts, button ids and title colour.
 */
#include "tick/bills/TermStrips.h"

#include "draw/ColorSet.h"
#include "panes/OwnerColors.h"
#include "resources/texts/Bills.h"
#include "tick/bills/RateCharts.h"
#include "tick/pane/TickModeData.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<CCtrlWnd> intervalStrip;
const RuntimeClass<CbtnWnd> totalStrip;

// The page uses the choice as an index in its own table of months, so both need the same number of
// terms.
constexpr int kTerms = 5;
constexpr int kMargin = 8;
} // namespace

CTermStripWnd::CTermStripWnd(int firstButton, Texts texts)
    : CChoiceStripWnd(firstButton, {{text::TermLabel, text::OneMonth, kTerms}}), texts_(texts), date_(kNoDate)
{
}

void CTermStripWnd::SetDateText(const CString& date)
{
    // Only the date line is repainted, and only if the text has changed.
    if (std::exchange(date_, date) != date) InvalidateRect(dateRect_);
}

int CTermStripWnd::Layout(int width)
{
    // Each line is one and a half times its font's height: a font of 20 gets 30.
    const int titleHeight = GetSettings().GetFont(FontKind::Text, 1).GetHeight() * 3 / 2;
    const int dateHeight = GetSettings().GetFont(FontKind::Text).GetHeight() * 3 / 2;
    titleRect_ = {kMargin, kMargin / 2, std::max(width - kMargin, kMargin), kMargin / 2 + titleHeight};
    dateRect_ = {titleRect_.left, titleRect_.bottom, titleRect_.right, titleRect_.bottom + dateHeight};
    Invalidate();
    // The result is the strip's lower edge, where the page begins its pane.
    return PlaceChoices(dateRect_.bottom, width) + kMargin / 2;
}

void CTermStripWnd::OnPaint()
{
    CPaintDC dc(*this);
    const COLORREF ink = GetOwnerColorSet(*this).GetColor(GetTextColor());
    const CTickModeData& settings = GetSettings();
    DrawCellText(dc, settings.GetFont(FontKind::Text, 1), CString(texts_.title), titleRect_, ink, DT_CENTER);
    DrawCellText(dc, settings.GetFont(FontKind::Text), CString(texts_.unitsAndDate) + date_, dateRect_, ink, DT_RIGHT);
}

CCtrlWnd::CCtrlWnd() : CTermStripWnd(3203, {text::IntervalRateTitle, text::IntervalUnitsAndDate}) {}
color::Slot CCtrlWnd::GetTextColor() const { return color::Title; }

CbtnWnd::CbtnWnd() : CTermStripWnd(11090, {text::TotalRateTitle, text::TotalUnitsAndDate}) {}
