/*
 * Shows strategies from an XML section as a scrolling grid of cards and turns a card's message
 * into orders. DoPropExchange makes the cards as children of an inner area window, which receives
 * their messages and passes them to Order with the function that chooses the packs. Order then
 * hands the finished legs on to be ordered. A change of size or scroll position ends in
 * PlaceCards, which alone moves the cards and keeps the position within range.
 */
#include "trade/strategies/cards/ViewStrategy.h"

#include "kyTrade/TradeKeys.h"
#include "resources/texts/Strategies.h"
#include "trade/strategies/cards/StrategyCompareDlg.h"
#include "trade/strategies/deal/LegOrders.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"
#include "ui/Topmost.h"

namespace
{
const RuntimeClass<CViewStrategy> record;

constexpr ControlId<CScrollBar> kScrollBar{1};
constexpr int kLine = 60;
} // namespace

// The cards must have this window as their parent, since they send their messages to GetParent.
// Its own parent must be the view, because GetView casts without a check.
class CViewStrategy::CArea : public CWnd
{
public:
    CArea()
    {
        On(WM_STRATEGYQUICK, &CArea::OnQuick);
        On(WM_STRATEGYCOMPARE, &CArea::OnCompare);
    }

protected:
    void OnEraseBkgnd(CDC& dc) override { dc.FillSolidRect(GetClientRect(), RGB(255, 255, 255)); }

private:
    CViewStrategy& GetView() const { return static_cast<CViewStrategy&>(*GetParent()); }
    void OnQuick(CStrategyPane& card) { GetView().Order(card, PickStrategy); }
    void OnCompare(CStrategyPane& card) { GetView().Order(card, CompareStrategies); }
};

CViewStrategy::CViewStrategy() : area_(std::make_unique<CArea>())
{
    On(kScrollBar, WM_VSCROLL, &CViewStrategy::OnVScroll);
}
CViewStrategy::~CViewStrategy() { DestroyWindow(); }

bool CViewStrategy::OnCreate()
{
    return CViewStrategyBaseFooter::OnCreate() && quotes_.Create(*this) &&
           area_->Create({.parent = this, .style = WS_CHILD | WS_VISIBLE}) &&
           scrollBar_.Create(*this, kScrollBar.value);
}

void CViewStrategy::DoPropExchange(CXTPPropExchangeXMLNode& px)
{
    // Cards are made on the first load; a later call keeps the ones that are there.
    if (!px.IsLoading() || !cards_.empty()) return;
    for (const CXmlNode& section : px.GetNode().GetChildren(tradekey::Strategy))
        cards_.emplace_back(std::make_unique<CStrategyPane>(section))->Create(*area_);
    Layout(GetContentRect());
}

// --- Places

void CViewStrategy::Layout(const CRect& content)
{
    constexpr int kBarWidth = 16;
    const CSize size = CStrategyPane::kSize;
    const int cards = static_cast<int>(cards_.size()), columns = std::max(content.right / size.cx, 1);
    // For 8 cards in 700 by 600, three columns give 3 rows of 243, 729 in all, so the bar is
    // needed. It leaves a width of 684, where PlaceCards finds room for two columns and makes 4
    // rows.
    const bool scrolls = (cards + columns - 1) / columns * size.cy > content.bottom;
    const int right = std::max(content.right - (scrolls ? kBarWidth : 0), 0);
    area_->MoveWindow({0, 0, right, content.bottom});
    scrollBar_.MoveWindow({right, 0, content.right, content.bottom});
    scrollBar_.ShowWindow(scrolls);
    PlaceCards();
}

void CViewStrategy::PlaceCards()
{
    const CSize room = area_->GetClientRect().Size(), size = CStrategyPane::kSize;
    const int columns = std::max(room.cx / size.cx, 1);
    const int rows = (static_cast<int>(cards_.size()) + columns - 1) / columns;
    // After the window grows or the rows become fewer, the old position may lie past the end: 4
    // rows in a height of 600 allow 0 to 372.
    const int position = std::clamp(scrollBar_.GetScrollPos(), 0, std::max(rows * size.cy - room.cy, 0));
    scrollBar_.SetScrollInfo({.most = rows * size.cy - 1, .page = room.cy, .position = position});
    for (int place = 0; place < std::ssize(cards_); ++place) {
        const CPoint at{place % columns * size.cx, place / columns * size.cy - position};
        cards_[place]->MoveWindow({at.x, at.y, at.x + size.cx, at.y + size.cy});
    }
}

void CViewStrategy::ScrollTo(int position)
{
    scrollBar_.SetScrollPos(position);
    PlaceCards();
}

bool CViewStrategy::OnMouseWheel(Keys, int steps, CPoint)
{
    ScrollTo(scrollBar_.GetScrollPos() - steps * kLine);
    return true;
}

void CViewStrategy::OnSetFocus()
{
    if (cards_.empty()) return;
    // A wizard's card has no such button, so the card itself takes the keyboard.
    CButton* const quick = dynamic_cast<CButton*>(cards_[0]->GetDlgItem(CStrategyPane::kQuick.value));
    if (quick) quick->SetFocus();
    else cards_[0]->SetFocus();
}

// Tab goes from button to button, and what has the keyboard is always in sight.
bool CViewStrategy::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed) return false;
    const Key& key = std::get<Key>(*pressed);
    const int page = area_->GetClientRect().Height(), position = scrollBar_.GetScrollPos();
    switch (key.code) {
    case VK_PRIOR: ScrollTo(position - page); return true;
    case VK_NEXT: ScrollTo(position + page); return true;
    case VK_UP: ScrollTo(position - kLine); return true;
    case VK_DOWN: ScrollTo(position + kLine); return true;
    case VK_TAB: break;
    default: return false;
    }
    // IsDialogMessage moves the focus first; the loop below then looks for the card that has it
    // and scrolls by the part that is hidden. A card from 486 to 729 on a page of 600 moves the
    // position by 129.
    if (key.held.control || !IsDialogMessage(*this, msg)) return false;
    for (const auto& card : cards_) {
        const CRect rect = card->GetClientRect().Offset(area_->ScreenToClient(card->GetWindowRect().TopLeft()));
        if (!HoldsFocus(*card)) continue;
        if (rect.top < 0) ScrollTo(position + rect.top);
        else if (rect.bottom > page) ScrollTo(position + rect.bottom - page);
    }
    return true;
}

// --- From a card to orders

// The dialogs work on rules of their own: he may close the view meanwhile.
void CViewStrategy::Order(CStrategyPane& card, Choose choose)
{
    // choose may run a dialog or a wizard, and the view may be gone when it returns. self tells,
    // and has to be tested before the view is used again.
    const WndPtr<CViewStrategy> self(this);
    const std::unique_ptr<CRuleBase> rule = CRuleBase::Make(card.GetRuleName());
    const CStrategyPackVector packs = choose(*this, *rule, card.GetName());
    if (!packs.empty() && self && GetVazViewFace())
        GetVazViewFace()->ForwardOrderToView(ViewKind::Order, MakeLegOrders(packs));
}

CStrategyPackVector PickStrategy(CWnd& owner, CRuleBase& rule, const CString&)
{
    if (rule.IsWizard())
        return rule.RunWizard(owner) ? CStrategyPackVector{rule.GetRecommendedPack()} : CStrategyPackVector();
    // The price is tested first, so that the message can tell a missing price from missing
    // contracts.
    const bool hasPrice = indexoptions::GetIndexPrice() > 0;
    if (hasPrice && rule.BuildRecommendedPack(StrategyMonth::Near)) return {rule.GetRecommendedPack()};
    ShowMessage(owner.GetTopLevel(), hasPrice ? text::StrategyNoContracts : text::StrategyNoPrice, MB_ICONEXCLAMATION);
    return {};
}

CStrategyPackVector CompareStrategies(CWnd& owner, CRuleBase& rule, const CString& name)
{
    CStrategyCompareDlg dialog(owner.GetTopLevel(), rule, name);
    return dialog.DoModal() == DialogResult::Ok ? dialog.GetChosenPacks() : CStrategyPackVector();
}
