/*
 * Paints one strategy suggestion in a child window: its picture on the left, its name and one line
 * for each leg on the right. Show stores the advice and builds the picture once, and OnPaint draws
 * from these two alone. While the advice has no legs, as before the first Show, a centred notice
 * takes the place of both.
 */
#include "trade/strategies/wizard/AdvicePane.h"

#include "kyTrade/OrderUtil.h"
#include "resources/texts/Strategies.h"
#include "ui/DC.h"

// The window goes while the members still exist, so a message sent during its end still finds
// them.
CAdvicePane::~CAdvicePane() { DestroyWindow(); }

bool CAdvicePane::Create(CWnd& placeholder)
{
    return CWnd::Create({.parent = &placeholder, .rect = placeholder.GetClientRect(), .style = WS_CHILD | WS_VISIBLE});
}

void CAdvicePane::Show(const StrategyAdvice& advice)
{
    advice_ = advice;
    picture_ = CStrategyPicture(*CRuleBase::Make(advice.picture));
    Invalidate();
}

void CAdvicePane::OnPaint()
{
    constexpr int kMargin = 8, kPictureWidth = 204, kPictureHeight = 153;
    constexpr unsigned kOneLine = DT_SINGLELINE | DT_NOPREFIX;
    CPaintDC dc(*this);
    const CRect client = GetClientRect();
    dc.FillSolidRect(client, RGB(255, 255, 255));
    dc.FrameRect(client, CBrush{RGB(169, 180, 190)});
    dc.SelectObject(GetFont());
    CBkMode clear(dc, TRANSPARENT);
    if (advice_.pack.legs.empty()) {
        dc.DrawText(CString(text::NoStrategyFound), client, kOneLine | DT_CENTER | DT_VCENTER);
        return;
    }
    const int line = GetTextExtent(GetFont(), "0").cy + 2;
    const CRect picture{kMargin, kMargin, kMargin + kPictureWidth, kMargin + kPictureHeight};
    picture_.Draw(dc, picture);
    // The picture ends at 8 + 204 = 212, so the text starts two margins further on, at 228.
    CRect row{picture.right + 2 * kMargin, kMargin, client.right - kMargin, kMargin + line};
    dc.DrawText(CString(advice_.name), row, kOneLine);
    for (const auto& [contract, side] : advice_.pack.legs) {
        row = row.Offset({0, line});
        CColorText color(dc, side == Lm_BS::Buy ? RGB(210, 45, 40) : RGB(30, 130, 80));
        dc.DrawText(CTradeFormatUtil::GetSideString(side) + " 1  " + contract->name, row, kOneLine | DT_END_ELLIPSIS);
    }
}
