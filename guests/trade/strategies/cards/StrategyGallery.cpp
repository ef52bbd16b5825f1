/*
 * Drops down a grid of cells, each with a name, a description and a picture, and posts the chosen
 * strategy to the owner. Show builds the items and the window size; GetCellRect then places the
 * cells for painting. Both rest on the same constants, so a change of cell size or column count
 * reaches them together.
 */
#include "trade/strategies/cards/StrategyGallery.h"

#include "kyTrade/TradeKeys.h"
#include "trade/strategies/rules/RuleBase.h"
#include "ui/DC.h"
#include "ui/SystemColors.h"

namespace
{
constexpr int kColumns = 4, kBorder = 1, kMargin = 4, kLine = 18;
constexpr CSize kPicture{204, 153};
// Two lines of text above the picture, with a margin all round: 212 by 197.
constexpr CSize kItem{kPicture.cx + 2 * kMargin, 2 * kLine + kPicture.cy + 2 * kMargin};
} // namespace

CStrategyGallery* CStrategyGallery::Show(const CRect& buttonOnScreen, CWnd& owner,
                                         const std::vector<CXmlNode>& strategies)
{
    if (strategies.empty()) return nullptr;
    auto gallery = std::make_unique<CStrategyGallery>();
    for (const CXmlNode& strategy : strategies)
        gallery->items_.push_back(
            {strategy, CStrategyPicture(*CRuleBase::Make(strategy.GetAttribute(tradekey::ClassRule)))});
    const int count = static_cast<int>(strategies.size()), columns = std::min(count, kColumns);
    // Rounds up: 6 strategies take 4 columns and (6 + 3) / 4 = 2 rows, 3 take 3 columns and one
    // row. The check for an empty list above also keeps this from dividing by zero.
    const int rows = (count + columns - 1) / columns;
    gallery->cells_ = {.columns = kColumns, .count = count};
    const CSize size{columns * kItem.cx + 2 * kBorder, rows * kItem.cy + 2 * kBorder};
    return DropDown(std::move(gallery), buttonOnScreen, owner, size);
}

CRect CStrategyGallery::GetCellRect(int place) const
{
    // Place 5 is column 1 of row 1, so its corner is at 213, 198.
    return CRect{0, 0, kItem.cx, kItem.cy}.Offset(
        {kBorder + place % kColumns * kItem.cx, kBorder + place / kColumns * kItem.cy});
}

void CStrategyGallery::OnPaint()
{
    constexpr unsigned kText = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS;
    CPaintDC dc(*this);
    CBkMode clear(dc, TRANSPARENT);
    // The whole window is filled here because OnEraseBkgnd does nothing.
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_WINDOW));
    for (int place = 0; place < std::ssize(items_); ++place) {
        const auto& [strategy, picture] = items_[place];
        const CRect rect = GetCellRect(place), inner = rect.Inflate(-kMargin, -kMargin);
        const bool isPointed = place == pointed_;
        // The highlight covers the margin too, and has to be drawn before the texts and the
        // picture.
        if (isPointed) dc.FillSolidRect(rect, GetSysColor(COLOR_HIGHLIGHT));
        const auto write = [&](const char* key, int top, int color) {
            CColorText ink(dc, GetSysColor(isPointed ? COLOR_HIGHLIGHTTEXT : color));
            dc.DrawText(strategy.GetAttribute(key), {inner.left, top, inner.right, top + kLine}, kText);
        };
        write(tradekey::StrategyName, inner.top, COLOR_WINDOWTEXT);
        write(tradekey::Description, inner.top + kLine, COLOR_GRAYTEXT);
        picture.Draw(dc, {inner.left, inner.bottom - kPicture.cy, inner.right, inner.bottom});
    }
    dc.FrameRect(GetClientRect(), CBrush{GetSysColor(COLOR_BTNSHADOW)});
}

void CStrategyGallery::TellOwner(HWND owner, std::optional<int> chosen)
{
    // A grid closed without a choice posts nothing, so the owner cannot count on an answer.
    if (chosen) PostMessage(owner, WM_STRATEGYCHOSEN(items_[*chosen].strategy));
}
