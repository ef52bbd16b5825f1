#include "trade/strategies/wizard/AdvicePane.h"

#include "kyTrade/OrderUtil.h"
#include "resources/texts/Strategies.h"
#include "ui/DC.h"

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

// The contracts are whole, and the picture takes the room that they leave.
void CAdvicePane::OnPaint()
{
    constexpr int kMargin = 8, kPictureWidth = 204;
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
    struct Row {
        CString text;
        COLORREF color;
    };
    std::vector<Row> lines{{CString(advice_.name), RGB(0, 0, 0)}};
    for (const auto& [contract, side] : advice_.pack.legs)
        lines.push_back({CTradeFormatUtil::GetSideString(side) + " 1  " + contract->name,
                         side == Lm_BS::Buy ? RGB(210, 45, 40) : RGB(30, 130, 80)});
    int textWidth = 0;
    for (const Row& line : lines)
        textWidth = std::max(textWidth, GetTextExtent(GetFont(), line.text).cx);

    const int width = std::clamp(client.Width() - textWidth - 4 * kMargin, 0, kPictureWidth);
    const CRect picture{kMargin, kMargin, kMargin + width, kMargin + width * 3 / 4};
    picture_.Draw(dc, picture);
    const int height = GetTextExtent(GetFont(), "0").cy + 2;
    CRect row{picture.right + 2 * kMargin, kMargin, client.right, kMargin + height};
    for (const Row& line : lines) {
        CColorText color(dc, line.color);
        dc.DrawText(line.text, row, kOneLine);
        row = row.Offset({0, height});
    }
}
