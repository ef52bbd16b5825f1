/*
 * Draws one strategy card, makes its rule from an XML section, and turns clicks and keys into two
 * messages to the parent, which carry the card itself. A card whose rule is a wizard has no
 * buttons: a mouse release, Space or Enter on the card sends the quick message instead. Other
 * cards create both buttons in OnCreate, and OnSize places them at the lower right, below the
 * picture.
 */
#include "trade/strategies/cards/StrategyPane.h"

#include "kyTrade/TradeColor.h"
#include "kyTrade/TradeKeys.h"
#include "resources/texts/Strategies.h"
#include "ui/DC.h"

// The rule made here serves the picture and the question whether the card is a wizard's. Orders
// come from a second rule, which the view makes from GetRuleName.
CStrategyPane::CStrategyPane(const CXmlNode& section)
    : name_(section.GetAttribute(tradekey::StrategyName)), description_(section.GetAttribute(tradekey::Description)),
      ruleName_(section.GetAttribute(tradekey::ClassRule)), rule_(CRuleBase::Make(ruleName_)), picture_(*rule_)
{
    On(kQuick, [this] { SendMessage(GetParent()->GetSafeHwnd(), WM_STRATEGYQUICK(*this)); });
    On(kCompare, [this] { SendMessage(GetParent()->GetSafeHwnd(), WM_STRATEGYCOMPARE(*this)); });
}

CStrategyPane::~CStrategyPane() { DestroyWindow(); }

bool CStrategyPane::OnCreate()
{
    if (rule_->IsWizard()) return true;
    return compare_.Create(
               *this, {.kind = ControlKind::Button, .id = kCompare.value, .text = CString(text::StrategyCompare)}) &&
           quick_.Create(*this,
                         {.kind = ControlKind::Button, .id = kQuick.value, .text = CString(text::StrategyQuick)});
}

void CStrategyPane::OnSize(CSize size)
{
    constexpr int kMargin = 8, kWidth = 46, kHeight = 22, kNext = 50;
    // For a size of 232 by 243 the quick button gets 178, 213, 224, 235. The other lies 50 further
    // left, from 128 to 174, which leaves a gap of 4.
    const CRect place{size.cx - kMargin - kWidth, size.cy - kMargin - kHeight, size.cx - kMargin, size.cy - kMargin};
    quick_.MoveWindow(place);
    compare_.MoveWindow(place.Offset({-kNext, 0}));
}

void CStrategyPane::OnPaint()
{
    constexpr int kGap = 2, kInner = 6, kLine = 22, kNameHeight = 16, kBold = 600;
    constexpr unsigned kText = DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS;
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), RGB(255, 255, 255));
    CRect rect = GetClientRect().Inflate(-kGap, -kGap);
    dc.GradientFill(
        rect, GetColor(ColorIndexVaz::BuySellNullBase), GetColor(ColorIndexVaz::WinBuySellNull), Gradient::Vertical);
    if (HasFocus() && rule_->IsWizard()) dc.FrameRect(rect, CBrush{GetColor(ColorIndexVaz::SymbolInfo)});
    rect = rect.Inflate(-kInner, -kInner);

    CBkMode clear(dc, TRANSPARENT);
    CColorText color(dc, GetColor(ColorIndexVaz::SymbolInfo));
    dc.SelectObject(GetFont());
    dc.DrawText(description_, {rect.left, rect.top + kLine, rect.right, rect.bottom}, kText);
    LOGFONT bold = GetFont().GetLogFont();
    bold.height = -kNameHeight;
    bold.weight = kBold;
    dc.SelectObject(CFont(bold));
    dc.DrawText(name_, rect, kText);

    // On a client area of 232 by 243, rect is now 8, 8, 224, 235, so the picture takes 12, 52,
    // 220, 209 and ends 4 above the buttons.
    picture_.Draw(dc, {rect.left + 4, rect.top + 44, rect.right - 4, rect.bottom - 26});
}

// --- A wizard's

void CStrategyPane::OnLButtonUp(Keys, CPoint at)
{
    // A release outside the card, after he has dragged off it, starts nothing.
    if (rule_->IsWizard() && GetClientRect().Contains(at))
        SendMessage(GetParent()->GetSafeHwnd(), WM_STRATEGYQUICK(*this));
}

bool CStrategyPane::OnSetCursor(CPoint)
{
    if (rule_->IsWizard()) SetCursor(Cursor::Hand);
    return rule_->IsWizard();
}

void CStrategyPane::OnKeyDown(Key key)
{
    const bool starts = rule_->IsWizard() && (key.code == VK_SPACE || key.code == VK_RETURN);
    if (starts) SendMessage(GetParent()->GetSafeHwnd(), WM_STRATEGYQUICK(*this));
    else CWnd::OnKeyDown(key);
}

std::optional<ToolTip> CStrategyPane::OnToolHitTest(CPoint at)
{
    if (rule_->IsWizard()) return ToolTip{GetClientRect(), text::StrategyWizardTip};
    for (const auto& [button, tip] :
         {std::pair(&quick_, text::StrategyQuickTip), {&compare_, text::StrategyCompareTip}}) {
        // The tip's area has to be in the card's coordinates, as the mouse position is, so the
        // button's corner goes from screen to client.
        const CRect rect = button->GetClientRect().Offset(ScreenToClient(button->GetWindowRect().TopLeft()));
        if (rect.Contains(at)) return ToolTip{rect, tip};
    }
    return {};
}
