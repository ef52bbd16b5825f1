// With which terms the next order of a form begins. Credit, offset and what he counts in stay as he has chosen them
// himself; those of an order that was handed to the form end with it. Kind of price, condition, last day and the
// session at the closing price are for one order: the next one begins with his usual ones, unless he chooses them
// before he names its product.
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderFormControls.h"

using namespace orderform;

// --- What he chooses

void CMiniTradeBase::OnChoice(Control box)
{
    const bool isForOneOrder = box == TradeType || box == PriceType || box == Condition;
    if (isForOneOrder && !isNamed_) ahead_.insert(box);
    switch (box) {
    case Condition: conditionOfLimit_.reset(); break;
    case PriceType: Choose(controls_->condition, FindCondition(GetOrder())); break;
    case Credit:
    case Offset: break;
    default: {
        FitToLots();
        const Lm_COND usual = DealMgr()->GetTradeSetting().GetTPSettingType(deal_).DefCond;
        Choose(controls_->condition, conditionOfLimit_.value_or(usual)); // that the other session did not have
    }
    }
    KeepForNext(box);
    if (box == Condition || box == Credit || box == Offset) OnChange();
    else OnLegSide(); // at another price
}

// Also while an order stands there that was handed to the form.
void CMiniTradeBase::KeepForNext(Control box)
{
    if (box == Credit) sellsFirst_ = false;
    const COrder order = GetOrder();
    const auto keep = [&](std::optional<COrder>& terms) {
        if (!terms) return;
        if (box == Credit) terms->OT = order.OT;
        if (box == Offset) terms->Offset = order.Offset;
        if (box == TradeType || box == InShares) std::tie(terms->TT, terms->ETT) = std::pair(order.TT, order.ETT);
    };
    keep(own_);
    if (handed_ && handed_->BS == side_) keep(handed_);
}

// 500 shares must not become 500 lots.
void CMiniTradeBase::FitToLots()
{
    if (GetUnit() != shownUnit_) controls_->volume.SetWindowText({});
    FillChoices();
}

// What he has chosen for his next order is used up, also when that is one of another window.
void CMiniTradeBase::OnOrdering()
{
    if (std::exchange(ahead_, {}).empty()) return;
    TakeLimit();
    OnLegSide();
}

// While he is at the code he may have mistyped it. After that another one is another order.
void CMiniTradeBase::OnNamed()
{
    if (isNamed_) ahead_.clear();
}

// A contract's order at market cannot wait. The condition of his limit comes back with it.
Lm_COND CMiniTradeBase::FindCondition(const COrder& order) const
{
    if (GetMarket(deal_) != AccountKind::Futures) return order.Cond;
    return !IsAtMarket(order.PT) && conditionOfLimit_ ? *conditionOfLimit_ : DealMgr()->ConditionForPriceKind(order);
}

// --- Another order begins

// Those of an order that was handed to the form end with it, with its product and with its side.
void CMiniTradeBase::TakeOwnTerms()
{
    handed_.reset();
    if (!own_) return;
    const COrder own = *std::exchange(own_, {});
    Controls& c = *controls_;
    Choose(c.tradeType, own.TT);
    c.inShares.SetCheck(own.ETT);
    FitToLots();
    Choose(c.credit, own.OT);
    Choose(c.offset, own.Offset);
}

// An order that was handed to the form closes something on its own terms, also when he has pressed the other side by
// mistake. There he orders on his: else he would buy on the credit of what he sells.
void CMiniTradeBase::TakeTermsOfSide(Lm_BS side)
{
    const std::optional<COrder>& terms = handed_ && side == handed_->BS ? handed_ : own_;
    if (!terms) return;
    Choose(controls_->credit, terms->OT);
    Choose(controls_->offset, terms->Offset);
}

// What he has sold first he buys back in cash.
void CMiniTradeBase::FitCredit()
{
    CComboBox& credit = controls_->credit;
    const Lm_OT shown = GetChoice(credit, Lm_OT::Cash);
    if (side_ == Lm_BS::Buy && shown == Lm_OT::SellFirst) {
        sellsFirst_ = true;
        Choose(credit, Lm_OT::Cash);
    } else if (side_ == Lm_BS::Sell && shown == Lm_OT::Cash && !own_ && std::exchange(sellsFirst_, false)) {
        Choose(credit, Lm_OT::SellFirst);
    }
}

// Each order begins with one, and with his usual condition. Else the price that he types would become the number, as
// the field of prices is closed.
void CMiniTradeBase::TakeLimit()
{
    Controls& c = *controls_;
    if (GetTradeType() == Lm_TT::FixedPrice) {
        if (ahead_.contains(TradeType)) return;
        Choose(c.tradeType, Lm_TT::Regular);
        FillChoices();
    }
    if (!ahead_.contains(PriceType)) {
        Choose(c.priceType, Lm_PT::Limit);
        TakeEndDate({});
    }
    if (ahead_.contains(Condition)) return;
    conditionOfLimit_ = DealMgr()->GetTradeSetting().GetTPSettingType(deal_).DefCond;
    Choose(c.condition, *conditionOfLimit_);
    Choose(c.condition, FindCondition(GetOrder()));
}

void CMiniTradeBase::TakeUsualSide()
{
    side_ = usualSide_;
    controls_->legSide.SetCurSel(-1);
    controls_->legSide2.SetCurSel(-1);
}

// --- Another customer

// He finds again what he has begun here himself, and nothing of the one before, who may have left it in a window that
// he does not see. Nobody trades once he has logged out: what is entered then is for whoever comes, unless that one has
// begun something before.
void CMiniTradeBase::TurnToCustomer(const CString& customer)
{
    const CString former = std::exchange(customer_, customer);
    if (former == customer) return;
    const auto his = begun_.extract(customer);
    const bool isEntered = former.empty() && HasBegun() && !(his && his.mapped().isOrder);
    if (!former.empty()) PutAway(former);
    if (shape_ == Shape::Ladder || isEntered) return;
    SetOrder({.DealType = deal_}); // as he has set it
    if (his) TakeBegun(his.mapped());
    TellOfChange(*this); // his next press may still be meant for what stood there
}

// A ladder stays open for both, and its window fills the form.
void CMiniTradeBase::PutAway(const CString& customer)
{
    Controls& c = *controls_;
    COrder order = GetOrder();
    order.Vol = order.GetVolUnit(); // a whole order is taken with all its terms
    std::tie(order.TSID, order.DealAcc) = std::pair(c.service, std::exchange(c.chosenAccount, {}));
    if (shape_ == Shape::Ladder) return;
    begun_[customer] = {.order = order,
                        .isOrder = HasBegun(),
                        .version = version_,
                        .own = own_,
                        .handed = handed_,
                        .ownPrice = ownPrice_,
                        .price = c.price.GetWindowText(),
                        .volume = c.volume.GetWindowText(),
                        .sellsFirst = std::exchange(sellsFirst_, false)};
}

// Only the terms, where he had begun nothing, or where nobody knows whether it has come to the server.
void CMiniTradeBase::TakeBegun(const Begun& begun)
{
    sellsFirst_ = begun.sellsFirst;
    own_ = begun.own.value_or(begun.order);
    TakeOwnTerms();
    if (!begun.isOrder || onTheirWay_.contains(begun.version)) return;
    SetOrder(begun.order);
    own_ = begun.own;
    handed_ = begun.handed;
    ownPrice_ = begun.ownPrice;
    isFilling_ = true;
    controls_->price.SetWindowText(begun.price);
    controls_->volume.SetWindowText(begun.volume);
    isFilling_ = false;
}

// The symbol of his last order is none yet, nor is a price that was offered for it. Where nothing is cleared, all of it
// stands there; one that was refused he may mend.
bool CMiniTradeBase::HasBegun() const
{
    const Controls& c = *controls_;
    if (c.symbol.GetWindowText().empty() && c.symbol2.GetWindowText().empty()) return false;
    if (answered_ != 0) return isNamed_; // he has changed nothing since
    return isNamed_ || side_ != usualSide_ || !ownPrice_.value_or("").empty() || !c.volume.GetWindowText().empty();
}

void CMiniTradeBase::TakeLastAccount()
{
    const std::optional<AccInfo> last = DealMgr()->GetLastAccount(GetMarket(deal_));
    if (!last || accounts_.empty()) return;
    allocation_.clear();
    TakeAccount({.DealAcc = last->tradeID});
}
