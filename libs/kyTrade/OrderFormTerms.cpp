// With which terms the next order of a form begins. Accounts, credit, offset and what he counts in stay as he has
// chosen them himself; those of an order that was handed to the form end with it. Kind of price, condition, last day
// and the session at the closing price are for one order: the next one begins with his usual ones, unless he chooses
// them before he names its product.
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderFormControls.h"
#include "ui/ClickAside.h"

using namespace orderform;

// --- What he chooses

// What he trades by he chooses for his next orders too, also while one stands there that came with other terms. The
// rest is for the order that stands there, be it once more, or else for the one that he begins by it.
void CMiniTradeBase::OnChoice(Control box)
{
    const bool isForOneOrder = box == TradeType || box == PriceType || box == Condition;
    const bool begins = next_ == Next::None && (symbol_.empty() || controls_->volume.GetWindowText().empty());
    const COrder order = GetOrder();
    const bool sellsFirst = box == Credit && order.OT == Lm_OT::SellFirst;
    if ((isForOneOrder || sellsFirst) && begins) ahead_.insert(box);
    const bool isOfHanded = &GetTerms() != &own_;
    switch (box) {
    case Condition:
        if (!IsAtMarket(order.PT) || GetMarket(deal_) != AccountKind::Futures) own_.Cond = order.Cond;
        break;
    case PriceType: FitCondition(); break;
    case Credit:
        own_.OT = order.OT;
        sellsFirst_.reset();
        if (isOfHanded) handed_->OT = order.OT;
        break;
    case Offset:
        own_.Offset = order.Offset;
        if (isOfHanded) handed_->Offset = order.Offset;
        break;
    default: std::tie(own_.TT, own_.ETT) = std::pair(order.TT, order.ETT); FitToLots();
    }
    if (box == Condition || box == Credit || box == Offset) OnChange();
    else OfferPrice(); // at another price
}

// 500 shares must not become 500 lots. A session may lack the credit or the condition that another one has.
void CMiniTradeBase::FitToLots()
{
    if (GetUnit() != shownUnit_) controls_->volume.SetWindowText({});
    FillChoices();
    FitCondition();
}

// What he has chosen for his next order is used up, also when that is one of another window.
void CMiniTradeBase::OnOrdering()
{
    if (std::exchange(ahead_, {}).empty()) return;
    TakeLimit();
    OfferPrice();
}

// While he is at the code he may have mistyped it. After that another one is another order.
void CMiniTradeBase::OnLeft(Control field)
{
    left_ = field;
    const bool isCode = field == (HasTwoLegs(GetUsualTradeType(deal_)) ? Symbol2 : Symbol);
    if (isCode && next_ != Next::None) ahead_.clear();
}

Lm_COND CMiniTradeBase::GetConditionOfLimit() const
{
    COrder order = GetOrder();
    if (!IsAtMarket(order.PT)) return order.Cond;
    order.PT = Lm_PT::Limit;
    return DealMgr()->ConditionForPriceKind(order);
}

// A contract's order at market cannot wait. The condition of his limit comes back with it.
void CMiniTradeBase::FitCondition()
{
    const COrder order = GetOrder();
    Choose(controls_->condition, IsAtMarket(order.PT) ? DealMgr()->ConditionForPriceKind(order) : own_.Cond);
}

// --- Another order begins

// An order that was handed to the form closes something on its own terms for as long as it stands there: while it is on
// its way, as it may be refused, and also when he has pressed the other side by mistake. There he orders on his: else
// he would buy on the credit of what he sells.
const COrder& CMiniTradeBase::GetTerms() const { return handed_ && handed_->BS == side_ ? *handed_ : own_; }

void CMiniTradeBase::KeepSellFirst()
{
    const bool isForNext = symbol_.empty() || ahead_.contains(Credit);
    if (own_.OT == Lm_OT::SellFirst && !sellsFirst_ && !isForNext) sellsFirst_ = std::pair(symbol_, booking_.account);
}

// What he has sold first he buys back in cash, and then sells first again. Of anything else he may hold what he sells.
Lm_OT CMiniTradeBase::GetCredit() const
{
    const COrder& terms = GetTerms();
    const bool isElsewhere =
        &terms == &own_ && sellsFirst_ && !symbol_.empty() && *sellsFirst_ != std::pair(symbol_, booking_.account);
    return terms.OT == Lm_OT::SellFirst && (side_ == Lm_BS::Buy || isElsewhere) ? Lm_OT::Cash : terms.OT;
}

// Wherever side, session, product or account turn: what he sees is what the next order leaves with.
void CMiniTradeBase::ShowTerms()
{
    if (side_ == Lm_BS::Buy) KeepSellFirst();
    Choose(controls_->credit, GetCredit());
    ShowOffset(GetTerms().Offset);
}

void CMiniTradeBase::TakeOwnTerms()
{
    handed_.reset();
    booking_ = ownBooking_;
    ShowAccount();
    Choose(controls_->tradeType, own_.TT);
    controls_->inShares.SetCheck(own_.ETT);
    FitToLots();
}

// Each order begins with one, and with his usual condition. Else the price that he types would become the number, as
// the field of prices is closed.
void CMiniTradeBase::TakeLimit()
{
    Controls& c = *controls_;
    if (GetTradeType() == Lm_TT::FixedPrice) {
        if (ahead_.contains(TradeType)) return;
        own_.TT = Lm_TT::Regular;
        Choose(c.tradeType, own_.TT);
        FillChoices();
    }
    if (!ahead_.contains(PriceType)) {
        Choose(c.priceType, Lm_PT::Limit);
        TakeEndDate({});
    }
    if (ahead_.contains(Condition)) return;
    own_.Cond = DealMgr()->GetTradeSetting().GetTPSettingType(deal_).DefCond;
    Choose(c.condition, own_.Cond);
    FitCondition();
}

Lm_BS CMiniTradeBase::GetPresetSide() const
{
    if (!HasSide()) return Lm_BS::None;
    return presetSide_ != Lm_BS::None ? presetSide_ : DealMgr()->GetTradeSetting().GetTPSettingType(deal_).DefBuySell;
}

void CMiniTradeBase::TakeSide(Lm_BS side, SideOf origin)
{
    std::tie(side_, sideOf_) = std::pair(side, origin);
    controls_->legSide.SetCurSel(-1);
    controls_->legSide2.SetCurSel(-1);
    ShowTerms();
}

// Another product comes. A side that he has chosen stays for a code that he types, and one that he has chosen ahead
// also for a product that he clicks. No preset turns any other: he may mend his order or begin the next one, and only
// he knows which. So he has to choose, until an order has left. The next number that he enters behind that is for the
// side that he sees beside it.
void CMiniTradeBase::TurnSide(bool isTyped)
{
    const bool isForOrder = next_ != Next::None;
    if (sideOf_ == SideOf::Preset && (!isForOrder || side_ == GetPresetSide())) return TakePresetSide();
    if (sideOf_ == SideOf::Customer && (isTyped || !isForOrder)) return;
    TakeSide(side_ == GetPresetSide() ? side_ : Lm_BS::None, SideOf::Order);
}

void CMiniTradeBase::Empty()
{
    COrder own = own_;
    SetOrder({.DealType = deal_});
    isFilling_ = true;
    own_ = std::move(own);
    TakeOwnTerms();
    TakeLimit();
    isFilling_ = false;
}

// --- Another customer

// He finds again what he has begun here himself, and nothing of the one before, who may have left it in a window that
// he does not see. Nobody trades once he has logged out: what is entered then is for whoever comes, in place of what
// that one has begun before. Further Enters, as the login seems slow, must not send what he finds.
void CMiniTradeBase::TurnToCustomer(const CString& customer)
{
    const CString former = std::exchange(customer_, customer);
    if (former == customer) return;
    const auto his = begun_.extract(customer);
    const bool isEntered = former.empty() && HasBegun();
    if (!former.empty()) PutAway(former);
    sellsFirst_.reset();
    if (ownBooking_.account.empty()) ownBooking_ = ownBookings_[customer];
    if (shape_ == Shape::Ladder || isEntered) return;
    if (his) TakeBegun(std::move(his.mapped()));
    else SetOrder({.DealType = deal_}); // as he has set it
    if (IsWorkedIn()) GoTo(Symbol);
    entered_ = 0;
    TellOfChange(*this); // his next press may still be meant for what stood there
}

// A ladder stays open for both, and its window fills the form. Of what he is typing at that moment the rest is lost.
void CMiniTradeBase::PutAway(const CString& customer)
{
    Controls& c = *controls_;
    const bool isTyping = !HasBeenRead(entered_) && IsWorkedIn();
    if (auto* const field = dynamic_cast<ICutOff*>(GetFocusIn(*GetTopLevel())); field && isTyping) field->OnCutOff();
    COrder order = GetOrder();
    order.Vol = order.GetVolUnit(); // a whole order is taken with all its terms
    std::tie(order.TSID, order.DealAcc) = std::pair(booking_.service, booking_.account);
    ownBookings_[customer] = std::exchange(ownBooking_, {});
    booking_ = {};
    if (shape_ == Shape::Ladder) {
        if (own_.OT == Lm_OT::SellFirst) SetCredit(Lm_OT::Cash);
        return;
    }
    begun_[customer] = {.order = order,
                        .isOrder = HasBegun(),
                        .version = version_,
                        .side = side_,
                        .own = own_,
                        .handed = handed_,
                        .ownPrice = ownPrice_,
                        .price = c.price.GetWindowText(),
                        .volume = c.volume.GetWindowText()};
}

// Only his terms, where he had begun nothing, or where nobody knows whether it has come to the server.
void CMiniTradeBase::TakeBegun(Begun begun)
{
    const bool isOrder = begun.isOrder && !onTheirWay_.contains(begun.version);
    if (isOrder) SetOrder(begun.order);
    own_ = std::move(begun.own);
    const bool sellsFirst = isOrder && begun.order.OT == Lm_OT::SellFirst;
    if (own_.OT == Lm_OT::SellFirst && !sellsFirst) own_.OT = Lm_OT::Cash; // he has not chosen it since he came back
    if (!isOrder) return Empty();
    isFilling_ = true;
    std::tie(side_, sideOf_) = std::pair(begun.side, SideOf::Order); // also if he has yet to choose one
    std::tie(handed_, ownPrice_) = std::pair(std::move(begun.handed), std::move(begun.ownPrice));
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
    if (next_ != Next::None) return true;
    if (answered_ != 0) return false; // he has changed nothing since
    return side_ != GetPresetSide() || !ownPrice_.value_or("").empty() || !c.volume.GetWindowText().empty();
}
