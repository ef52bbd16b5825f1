/*
 * Shows strategies as a popup grid and posts the chosen one to the owner. Show builds the items
 * and the window; mouse and arrows move one common highlight, pointed_. A click, Enter or Space
 * ends with a choice, Escape or the loss of activation with none, and these ways out meet in End,
 * which destroys the window.
 */
#include "trade/strategies/cards/StrategyGallery.h"

#include "kyTrade/TradeKeys.h"
#include "trade/strategies/rules/RuleBase.h"
#include "ui/DC.h"
#include "ui/FrameDrag.h"
#include "ui/SystemColors.h"

namespace
{
constexpr int kColumns = 4, kBorder = 1, kMargin = 4, kLine = 18;
constexpr CSize kPicture{204, 153};
// An item is 204 + 8 = 212 wide and 36 + 153 + 8 = 197 high.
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
    // Rounds up: 5 strategies in 4 columns give (5 + 3) / 4 = 2 rows, and a window of 850 by 396.
    const int rows = (count + columns - 1) / columns;
    const CRect size{0, 0, columns * kItem.cx + 2 * kBorder, rows * kItem.cy + 2 * kBorder};
    const CRect rect = MoveOntoScreen(size.Offset({buttonOnScreen.left, buttonOnScreen.bottom}));
    if (!gallery->Create({.parent = &owner, .rect = rect, .style = WS_POPUP | WS_VISIBLE})) return nullptr;
    gallery->SetForegroundWindow();
    gallery->SetFocus();
    // Ownership is handed over here, so the caller's pointer owns nothing and must not be deleted.
    return &GiveToWindow(std::move(gallery));
}

CRect CStrategyGallery::GetItemRect(int place) const
{
    // Place 5 is column 1 of row 1, so its corner is at 213, 198.
    return CRect{0, 0, kItem.cx, kItem.cy}.Offset(
        {kBorder + place % kColumns * kItem.cx, kBorder + place / kColumns * kItem.cy});
}

std::optional<int> CStrategyGallery::FindItem(CPoint at) const
{
    for (int place = 0; place < std::ssize(items_); ++place)
        if (GetItemRect(place).Contains(at)) return place;
    return {};
}

void CStrategyGallery::OnPaint()
{
    constexpr unsigned kText = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS;
    CPaintDC dc(*this);
    CBkMode clear(dc, TRANSPARENT);
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_WINDOW));
    for (int place = 0; place < std::ssize(items_); ++place) {
        const auto& [strategy, picture] = items_[place];
        const CRect rect = GetItemRect(place), inner = rect.Inflate(-kMargin, -kMargin);
        const bool isPointed = place == pointed_;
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

void CStrategyGallery::PointTo(int place)
{
    if (std::exchange(pointed_, place) != place) Invalidate();
}

void CStrategyGallery::OnMouseMove(Keys, CPoint at)
{
    // Off the items, the last highlight stays.
    if (const std::optional<int> place = FindItem(at)) PointTo(*place);
}

// The end of the click that opened it chooses nothing.
void CStrategyGallery::OnLButtonUp(Keys, CPoint at)
{
    if (const std::optional<int> place = FindItem(at); place && isPressed_) End(items_[*place].strategy);
}

void CStrategyGallery::OnKeyDown(Key key)
{
    const int last = static_cast<int>(items_.size()) - 1;
    // With nothing highlighted, each arrow begins at place 0. Later steps stop at the ends: with 6
    // items, down from place 3 would be 7 and becomes 5.
    const auto step = [&](int by) { PointTo(std::clamp(pointed_ ? *pointed_ + by : 0, 0, last)); };
    switch (key.code) {
    case VK_ESCAPE: return End({});
    case VK_RETURN:
    // Without a highlight the key only sets one on the first item; a second press chooses it.
    case VK_SPACE: return pointed_ ? End(items_[*pointed_].strategy) : PointTo(0);
    case VK_LEFT: return step(-1);
    case VK_RIGHT: return step(1);
    case VK_UP: return step(-kColumns);
    case VK_DOWN: return step(kColumns);
    default: return;
    }
}

void CStrategyGallery::OnActivate(bool active)
{
    // Posted, so that the window is not destroyed in the middle of its own activation message.
    if (!active) PostMessage(GetSafeHwnd(), WM_CLOSE());
}

void CStrategyGallery::End(const CXmlNode& chosen)
{
    // The argument may refer to an entry of items_, which can go with the window. The copy and the
    // owner's handle are therefore taken before DestroyWindow, and only they are used after it.
    const CXmlNode strategy = chosen;
    const HWND owner = GetParent()->GetSafeHwnd();
    // The owner comes to the front while the gallery still exists, but only if the gallery is
    // active; otherwise the customer has already gone to another window.
    if (GetActiveWindow() == this) GetParent()->SetForegroundWindow();
    DestroyWindow();
    if (strategy) PostMessage(owner, WM_STRATEGYCHOSEN(strategy));
}
