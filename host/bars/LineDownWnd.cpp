#include "bars/LineDownWnd.h"

#include "ui/DC.h"

namespace
{
constexpr COLORREF kGround = RGB(255, 214, 64);
constexpr COLORREF kText = RGB(0, 0, 0);

CFont MakeFont() { return CFont({.height = -16, .weight = FW_BOLD}); }
} // namespace

void CLineDownWnd::Place(const CRect& pages)
{
    constexpr int kMargin = 24;
    constexpr int kHeight = 34;
    pages_ = pages;
    const int half = GetTextExtent(MakeFont(), reason_).cx / 2 + kMargin;
    const int middle = pages.CenterPoint().x;
    MoveWindow({middle - half, pages.bottom - kMargin - kHeight, middle + half, pages.bottom - kMargin});
}

void CLineDownWnd::SetReason(CString reason)
{
    constexpr int kMoment = 1'000;
    reason_ = std::move(reason);
    Place(pages_);
    Invalidate();
    if (reason_.empty()) {
        clock_.Stop();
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
    dc.DrawText(reason_, GetClientRect(), DT_CENTER | DT_VCENTER | DT_SINGLELINE);
}
