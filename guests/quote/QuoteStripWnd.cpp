/*
 * Lays out and paints a strip of captions, boxes and a link from left to right. A derived class
 * calls ClearPlaces and BeginRow, then takes places one after the other; each shortens free_, the
 * rest of the row that they all share. Captions and link are only remembered for OnPaint, while
 * the rectangles for boxes go back to the caller, who puts the controls there.
 */
#include "quote/QuoteStripWnd.h"

#include "draw/ColorSet.h"
#include "resources/texts/Quotes.h"
#include "ui/ControlColors.h"
#include "ui/DC.h"

namespace
{
constexpr unsigned kLine = DT_LEFT | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX;
} // namespace

void CQuoteStripWnd::ClearPlaces()
{
    captions_.clear();
    link_ = {};
    Invalidate();
}

void CQuoteStripWnd::BeginRow(int top, int bottom)
{
    // In a window narrower than two gaps the row becomes empty, not negative: a width of 8 gives 5
    // to 5.
    free_ = {kGap, top, std::max(GetClientRect().right - kGap, kGap), bottom};
}

// The right end is not looked at, so a place can reach beyond the row. With 110 taken at 5, the
// place is 5 to 115 and the next begins at 125.
CRect CQuoteStripWnd::TakeRoom(int width)
{
    const CRect taken{free_.left, free_.top, free_.left + width, free_.bottom};
    free_.left = taken.right + 2 * kGap;
    return taken;
}

CRect CQuoteStripWnd::TakeRoomFor(const CString& widest, int least)
{
    constexpr int kFrame = 12;
    return TakeRoom(std::max(GetTextExtent(GetFont(), widest).cx + kFrame, least));
}

CRect CQuoteStripWnd::TakeRoomForSymbol() { return TakeRoomFor("000000.TW ▼", kSymbolWidth); }

void CQuoteStripWnd::AddCaption(TextId text)
{
    captions_.push_back({TakeRoom(GetTextExtent(GetFont(), CString(text)).cx), text});
    // Gives back one of the two gaps, so that a box stands closer to its own caption than to the
    // box before.
    free_.left -= kGap;
}

void CQuoteStripWnd::AddColumnsLink()
{
    link_ = free_;
    // The link keeps to the right but does not reach over what was placed before. In a row from 5
    // to 400, a text of 50 lies at 350 to 400 and free_ ends at 340.
    link_.left = std::max(link_.right - GetTextExtent(GetFont(), CString(text::Columns)).cx, free_.left);
    free_.right = std::max(link_.left - 2 * kGap, free_.left);
}

ControlColors CQuoteStripWnd::GetBoxColors() const
{
    return {.ground = colors_.GetColor(color::ComboGround),
            .text = colors_.GetColor(color::ComboText),
            .border = colors_.GetColor(color::ComboBorder)};
}

void CQuoteStripWnd::OnPaint()
{
    CPaintDC dc(*this);
    const COLORREF ink = colors_.GetColor(color::Text);
    // OnEraseBkgnd leaves the ground alone, so all of it has to be filled here.
    dc.FillSolidRect(GetClientRect(), colors_.GetColor(color::Ground));
    dc.SelectObject(GetFont());
    dc.SetTextColor(ink);
    dc.SetBkMode(TRANSPARENT);
    for (const Caption& caption : captions_)
        dc.DrawText(CString(caption.text), caption.rect, kLine);
    if (!link_.IsEmpty()) {
        const CRect text = dc.DrawText(CString(text::Columns), link_, kLine);
        if (isHot_) dc.FillSolidRect({text.left, text.bottom, text.right, text.bottom + 1}, ink);
    }
    DrawRest(dc);
}

void CQuoteStripWnd::Hover(bool isHot)
{
    if (std::exchange(isHot_, isHot) != isHot) InvalidateRect(link_);
}

bool CQuoteStripWnd::OnSetCursor(CPoint at)
{
    if (!link_.Contains(at)) return false;
    SetCursor(colors_.GetPaneCursorID());
    return true;
}

void CQuoteStripWnd::OnLButtonDown(Keys keys, CPoint at)
{
    if (link_.Contains(at)) NotifyParent(QTN_EDITCOLUMNS());
    else CWnd::OnLButtonDown(keys, at);
}
