/*
 * Paints a reason on a coloured strip near the lower edge of the pages. SetReason only starts the
 * clock; the strip appears with its first tick, a second later, and an empty reason stops the
 * clock and hides it.
 */
#include "bars/LineDownWnd.h"

#include "ui/DC.h"

namespace
{
constexpr COLORREF kGround = RGB(255, 214, 64);
constexpr COLORREF kText = RGB(0, 0, 0);
constexpr int kEdge = 8;

CFont MakeFont() { return CFont({.height = -16, .weight = FW_BOLD}); }
} // namespace

// In a small window the reason takes several lines.
void CLineDownWnd::Place(const CRect& pages)
{
    constexpr int kMargin = 24, kLineHeight = 20, kAround = 14, kLetter = 16;
    pages_ = pages;
    const int text = GetTextExtent(MakeFont(), reason_).cx;
    const int width = std::min(text + 2 * kMargin, pages.Width());
    // With a text of 500 and pages 300 wide, 268 are left for letters, which gives 1 + 500 / 268 =
    // 2 lines.
    const int lines = 1 + text / std::max(width - 2 * kEdge - kLetter, 1); // one may have no room left on its line
    const int left = pages.CenterPoint().x - width / 2, bottom = pages.bottom - kMargin;
    MoveWindow({left, bottom - lines * kLineHeight - kAround, left + width, bottom});
}

void CLineDownWnd::SetReason(CString reason)
{
    constexpr int kMoment = 1'000;
    reason_ = std::move(reason);
    Place(pages_);
    Invalidate();
    if (reason_.empty()) {
        clock_.Stop();
        // A running clock is not started again, so changing reasons do not put off the strip.
        ShowWindow(false);
    } else if (!clock_.IsRunning()) {
        clock_.Start(kMoment);
    }
}

void CLineDownWnd::ComeToFront()
{
    ShowWindow(true);
    BringWindowToTop();
}

void CLineDownWnd::OnPaint()
{
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), kGround);
    dc.SelectObject(MakeFont());
    dc.SetTextColor(kText);
    dc.DrawText(reason_, GetClientRect().Inflate(-kEdge, 0), DT_CENTER | DT_VCENTER | DT_WORDBREAK);
}
