#include "RvProxy/RvProxy.h"
#include "kyStock/CurrentQuote.h"
#include "kyTrade/Allocation.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderFormControls.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeBar.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderForms.h"
#include "ui/ClickAside.h"
#include "ui/Dialog.h"
#include "ui/Topmost.h"

namespace
{
using namespace orderform;
using Words = CTradeFormatUtil;

constexpr const char* kAnyStock = ".TW"; // has the usual lot, in which he counts before he names a product

// Without a side it is the number, behind which he sends: on a button for one, Enter would choose that.
CMiniTradeBase::Control GetField(OrderCheck check)
{
    switch (check) {
    case OrderCheck::WrongPriceType: return CMiniTradeBase::Condition;
    case OrderCheck::WrongCredit: return CMiniTradeBase::Credit;
    case OrderCheck::WrongLegs: return CMiniTradeBase::Symbol2;
    case OrderCheck::NoEndDate: return CMiniTradeBase::EndDate;
    case OrderCheck::NoSide:
    case OrderCheck::NoVolume:
    case OrderCheck::TooLarge:
    case OrderCheck::LotsApart:
    case OrderCheck::Fraction: return CMiniTradeBase::Volume;
    case OrderCheck::NotANumber:
    case OrderCheck::NoPrice:
    case OrderCheck::OffStep: return CMiniTradeBase::Price;
    default: return CMiniTradeBase::Symbol;
    }
}

// Or one of them leaves it open.
bool IsForSameSide(const COrder& first, const COrder& second)
{
    const auto [one, two] = COrderUtil::GetLegs(first);
    const auto [three, four] = COrderUtil::GetLegs(second);
    const auto fits = [](Lm_BS side, Lm_BS other) { return side == Lm_BS::None || side != GetOpposite(other); };
    return fits(one.side, three.side) && fits(two.side, four.side);
}

// Two options that he buys or sells both cost their sum, and others their difference. None: he has yet to choose.
std::optional<bool> IsSum(const COrder& order)
{
    const bool isOpen = order.BS1 == Lm_BS::None || order.BS2 == Lm_BS::None;
    return isOpen ? std::nullopt : std::optional(order.BS1 == order.BS2);
}

// The preset that he may have is for single futures; the others take the first one.
Lm_OFFSET GetUsualOffset()
{
    return DealMgr()->GetTradeSetting().m_SafeSetting.GetDefaultOffset().value_or(Lm_OFFSET::Automatic);
}

// Else it is his usual one, whichever that will be.
bool SaysOffset(const COrder& order)
{
    const bool isGiven = order.Vol > 0 || order.FromQuote || order.Offset != Lm_OFFSET::New;
    return isGiven && order.Offset != GetUsualOffset();
}
} // namespace

CMiniTradeBase::CMiniTradeBase(Lm_DEAL deal, Shape shape)
    : deal_(deal), shape_(shape), controls_(std::make_unique<Controls>())
{
    using Me = CMiniTradeBase;
    using Box = ControlId<CComboBox>;
    using Edit = ControlId<CEdit>;
    using Button = ControlId<CButton>;
    On(WM_DEALCHANGED, &Me::OnDealChanged);
    On(WM_DEALSETTLED, &Me::OnDealSettled);
    On(WM_ORDERING, &Me::OnOrdering);
    On(WM_ORDERRESULTS, &Me::OnOrderResults);
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    On(WM_REFRESHQUERY, &Me::OnRefreshQuery);
    On(WM_CLICKED, &Me::OnClicked);
    On(Box{Account}, CBN_SELCHANGE, &Me::OnAccount);
    On(Box{TradeType}, CBN_SELCHANGE, &Me::OnBox<TradeType>);
    On(Box{Credit}, CBN_SELCHANGE, &Me::OnBox<Credit>);
    On(Box{Offset}, CBN_SELCHANGE, &Me::OnBox<Offset>);
    On(Box{Condition}, CBN_SELCHANGE, &Me::OnBox<Condition>);
    On(Box{PriceType}, CBN_SELCHANGE, &Me::OnBox<PriceType>);
    for (const Control box : {Account, TradeType, LegSide, LegSide2, Credit, Offset, Condition, PriceType})
        On(Box{box}, CBN_CLOSEUP, &Me::OnDone);
    for (const Control box : {LegSide, LegSide2})
        On(Box{box}, CBN_SELCHANGE, &Me::OnLegSide);
    On(Edit{Symbol}, EN_CHANGE, &Me::OnSymbol);
    On(Edit{Symbol2}, EN_CHANGE, &Me::OnSymbol);
    On(Edit{Symbol}, EN_KILLFOCUS, &Me::OnField<Symbol>);
    On(Edit{Symbol2}, EN_KILLFOCUS, &Me::OnField<Symbol2>);
    On(Edit{Price}, EN_KILLFOCUS, &Me::OnField<Price>);
    On(Edit{Volume}, EN_KILLFOCUS, &Me::OnField<Volume>);
    On(Edit{Price}, EN_CHANGE, &Me::OnPrice);
    On(Edit{Volume}, EN_CHANGE, &Me::OnVolume);
    On(Edit{EndDate}, EN_CHANGE, &Me::OnChange);
    On(Button{InShares}, [this] { OnChoice(InShares), OnDone(); });
    On(Button{Search}, [this] { SearchFor(controls_->symbol); });
    On(Button{Search2}, [this] { SearchFor(controls_->symbol2); });
    On(Button{Buy}, [this] { SetSide(Lm_BS::Buy), OnDone(); });
    On(Button{Sell}, [this] { SetSide(Lm_BS::Sell), OnDone(); });
    On(Button{PriceDown}, [this] { OnStepper(Price, -1); });
    On(Button{PriceUp}, [this] { OnStepper(Price, 1); });
    On(Button{VolumeDown}, [this] { OnStepper(Volume, -1); });
    On(Button{VolumeUp}, [this] { OnStepper(Volume, 1); });
    On(Button{Send}, [this] { Hand(OrderWish::Send); });
    On(Button{ToBucket}, [this] { Hand(OrderWish::ToBucket); });
    On(Button{Allocate}, &Me::OnAllocate);
    On(Button{Quota}, &Me::OnQuota);
}

CMiniTradeBase::~CMiniTradeBase() { DestroyWindow(); }

bool CMiniTradeBase::Create(CWnd& parent)
{
    owner_ = parent.GetSafeHwnd();
    const CRect rect{0, 0, kColumnWidth, kColumnWidth};
    if (!DealMgr() || !CWnd::Create({.parent = &parent, .rect = rect, .style = WS_CHILD | WS_VISIBLE})) return false;
    MoveWindow({0, 0, kColumnWidth, GetHeight(kColumnWidth)});
    return true;
}

void CMiniTradeBase::OnDestroy()
{
    if (!DealMgr()) return;
    if (customer_ == DealMgr()->DescribeTrader()) {
        COrder terms{.DealType = deal_};
        std::tie(terms.TT, terms.ETT, terms.Cond, terms.Offset) = std::tie(own_.TT, own_.ETT, own_.Cond, own_.Offset);
        terms.OT = sellsFirst_ ? Lm_OT::Cash : own_.OT; // that was for one product
        DealMgr()->KeepTermsOf(place_, terms);
    }
    Hold(symbol_, {});
    Hold(symbol2_, {});
    DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
    StockMgr()->RemoveNotifyWnd(GetSafeHwnd());
}

void CMiniTradeBase::SetMultiOrder(bool collects)
{
    collects_ = collects;
    controls_->allocate.ShowWindow(!IsHidden(Allocate));
    ShowState();
}

void CMiniTradeBase::OfferBucket(bool offers)
{
    offersBucket_ = offers;
    controls_->toBucket.ShowWindow(offers);
    OnSize(GetClientRect().Size());
}

// A list sends its orders one by one, so nobody would share them out.
bool CMiniTradeBase::IsHidden(Control control) const
{
    return (control == ToBucket && !offersBucket_) || (control == Allocate && (accounts_.size() < 2 || collects_));
}

std::unique_ptr<CMiniTradeBase> CCreateMiniDialog::CreateMiniDlg(CWnd& parent, Lm_DEAL deal,
                                                                 CMiniTradeBase::Shape shape)
{
    auto form = std::make_unique<CMiniTradeBase>(deal, shape);
    return GetLegDeal(deal) != Lm_DEAL::None && form->Create(parent) ? std::move(form) : nullptr;
}

// --- The order

bool CMiniTradeBase::Takes(const COrder& order) const
{
    return order.DealType == deal_ || (deal_ == Lm_DEAL::OddLot && order.DealType == Lm_DEAL::Stock);
}

Lm_TT CMiniTradeBase::GetTradeType() const { return GetChoice(controls_->tradeType, GetUsualTradeType(deal_)); }

int CMiniTradeBase::GetUnit() const
{
    if (deal_ == Lm_DEAL::Emerging && controls_->inShares.GetCheck()) return 1;
    const Lm_DEAL deal = GetLegDeal(deal_);
    return COrderUtil::GetVolUnit(deal, GetTradeType(), symbol_.empty() ? kAnyStock : symbol_);
}

void CMiniTradeBase::SetOrder(const COrder& given)
{
    COrder order = given;
    ArrangeLegs(order);
    const bool names = !COrderUtil::GetLegs(order).first.symbol.empty();
    const bool isClicked = order.FromQuote || (names && order.Vol == 0 && order.DealAcc.empty());
    if (isClicked) {
        order = Complete(order);
    } else {
        TakePresetSide();
        booking_ = ownBooking_;
    }
    if (!SaysOffset(order)) order.Offset = Lm_OFFSET::None;
    // The window of a ladder hands back what it shows.
    const bool keepsCredit = shape_ == Shape::Ladder && order.OT == GetOrder().OT;
    if (names && order.BS == Lm_BS::Buy) KeepSellFirst();
    ahead_.clear();
    next_ = names ? Next::Named : Next::None;
    left_ = names && (!isClicked || given.Price != 0) ? Volume : Symbol; // a product alone is as if he had typed it
    isFilling_ = true;
    if (!order.DealAcc.empty())
        booking_ = {order.TSID.empty() ? service_ : order.TSID, order.DealAcc, collects_ ? CString() : order.AllocText};
    ShowAccount();
    const bool keepsUnit = TakeTradeType(order.TT);
    FillChoices();
    TakeProducts(order);
    TakeTerms(order);
    TakeDetails(order);
    TakeNumbers(order, keepsUnit);
    if (isClicked) {
        ShowTerms();
    } else {
        handed_ = GetOrder();
        handed_->BS = side_;
        handed_->HeldAt = order.HeldAt;
        if (!names || shape_ == Shape::Ladder) {
            const Lm_OT credit = keepsCredit ? own_.OT : order.OT;
            own_ = *std::exchange(handed_, {});
            std::tie(own_.OT, own_.Offset) = std::pair(credit, order.Offset);
            ShowTerms();
            ownBooking_ = booking_;
        }
        own_.Cond = GetConditionOfLimit();
    }
    isFilling_ = false;
    ShowPrice();
    OnChange();
    if (given.BS == Lm_BS::None && given.Price == 0 && order.Vol == 0) untouched_ = version_;
}

// A click ends no more than a code that he types. On another price of the product that stands here, for the same side,
// it brings that price, also where an order stays once it has left. A price of whole lots is one for odd lots too, but
// who clicks on one of odd lots wants these.
COrder CMiniTradeBase::Complete(COrder clicked)
{
    const bool isSame = COrderUtil::IsSameProduct(GetOrder(), clicked);
    if (isSame && clicked.FromQuote) ahead_.erase(PriceType); // another price of it is his later word
    const bool begins = !isSame || (next_ == Next::None && ClearsAfterSending());
    if (begins) TurnSide(false), TakeOwnTerms();
    const bool hasSide = side_ != Lm_BS::None || GetPresetSide() != Lm_BS::None; // or he is asked for it
    if (clicked.FromPaid && hasSide) clicked.BS = side_;
    const bool keepsSession = IsOddLot(GetTradeType()) >= IsOddLot(clicked.TT);
    const bool isPrice = clicked.FromQuote && keepsSession && isSame && IsForSameSide(GetOrder(), clicked);
    if (begins || !isPrice) TakeLimit();
    else if (!HasOwnPrice(GetOrder().PT)) Choose(controls_->priceType, Lm_PT::Limit);
    FitCondition();
    const COrder entered = GetOrder();
    COrder order = isPrice ? entered : clicked;
    if (!isPrice) std::tie(order.PT, order.Cond) = std::pair(entered.PT, entered.Cond);
    if (keepsSession) std::tie(order.TT, order.ETT) = std::pair(entered.TT, entered.ETT);
    if (clicked.BS != Lm_BS::None)
        std::tie(order.BS, order.BS1, order.BS2) = std::tie(clicked.BS, clicked.BS1, clicked.BS2);
    std::tie(order.Price, order.FromQuote) = std::pair(clicked.Price, clicked.FromQuote);
    return order;
}

// An order for an account that he does not have here is for none until he chooses one. So is one that is shared out
// among such accounts.
void CMiniTradeBase::ShowAccount()
{
    const auto find = [this](const CString& tradeID) {
        return std::ranges::find(accounts_, tradeID, &AccInfo::tradeID);
    };
    const auto account = find(booking_.account);
    const bool isHis = account != accounts_.end() && booking_.service == service_ &&
                       std::ranges::all_of(Allocation::Read(booking_.allocation).shares,
                                           [&](const auto& share) { return find(share.first) != accounts_.end(); });
    controls_->account.SetCurSel(isHis ? static_cast<int>(account - accounts_.begin()) : -1);
}

// False: the order counts its volume in another unit than the form.
bool CMiniTradeBase::TakeTradeType(Lm_TT type)
{
    using enum Lm_TT;
    std::vector kinds{OddLot, OddLotAfterHours};
    if (deal_ != Lm_DEAL::OddLot) kinds = {Regular, OddLot, OddLotAfterHours, FixedPrice};
    Fill(controls_->tradeType, kinds, Words::GetTradeTypeString);
    return Choose(controls_->tradeType, type) || deal_ != Lm_DEAL::OddLot;
}

void CMiniTradeBase::TakeProducts(const COrder& order)
{
    Controls& c = *controls_;
    const auto [first, second] = COrderUtil::GetLegs(order);
    c.symbol.SetWindowText(GetCode(first.symbol));
    c.symbol2.SetWindowText(GetCode(second.symbol));
    Hold(symbol_, FindSymbol(first.symbol));
    Hold(symbol2_, FindSymbol(second.symbol));
    c.legSide.SetCurSel(c.legSide.FindItemData(static_cast<int>(first.side)));
    c.legSide2.SetCurSel(c.legSide2.FindItemData(static_cast<int>(second.side)));
    const Lm_BS side = deal_ == Lm_DEAL::FuturesM ? second.side : order.BS;
    if (HasSide() && side != Lm_BS::None && side != side_) std::tie(side_, sideOf_) = std::pair(side, SideOf::Order);
}

void CMiniTradeBase::TakeTerms(const COrder& order)
{
    Controls& c = *controls_;
    CTradePriceSetting& setting = DealMgr()->GetTradeSetting();
    ShowOffset(order.Offset);
    Choose(c.credit, IsMargin(order.OT) ? Lm_OT::Margin : IsShort(order.OT) ? Lm_OT::Short : order.OT);
    Choose(c.condition, order.Cond == Lm_COND::None ? setting.GetTPSettingType(deal_).DefCond : order.Cond);
    Choose(c.priceType, order.UseGTD ? Lm_PT::LongLasting : order.PT);
}

void CMiniTradeBase::TakeDetails(const COrder& order)
{
    Controls& c = *controls_;
    const int lot = COrderUtil::GetLotSize(COrderUtil::GetLegs(order).first.symbol);
    c.inShares.SetCheck(order.ETT || order.Vol % lot != 0);
    c.broker.SetWindowText(order.EmergeBroker);
    TakeEndDate(order);
}

// Without one he is asked for it: no day that could stand there is what he means by a lasting order.
void CMiniTradeBase::TakeEndDate(const COrder& order)
{
    if (IsValidDate(order.GTDEndDate)) controls_->endDate.SetDate(order.GTDEndDate);
    else controls_->endDate.SetWindowText({});
}

// A volume that the unit does not divide shows its fraction, and is refused for it.
void CMiniTradeBase::TakeNumbers(const COrder& order, bool keepsUnit)
{
    const bool hasPrice = order.Price != 0 || (order.FromQuote && HasTwoLegs(order.TT)); // a spread may stand at 0
    ownPrice_ = hasPrice ? std::optional(Words::FormatPrice(order.Price)) : std::nullopt;
    isPriceSum_ = IsSum(order);
    const bool hasVolume = order.Vol > 0 && keepsUnit;
    const double volume = static_cast<double>(order.Vol) / GetUnit();
    controls_->volume.SetWindowText(hasVolume ? Words::FormatPrice(volume) : GetUsualVolume());
}

// As the form counts it. Overseas each symbol has lots of its own, and volumes count shares.
CString CMiniTradeBase::GetUsualVolume() const
{
    const CTPSettingType& defaults = DealMgr()->GetTradeSetting().GetTPSettingType(deal_);
    const int lot = deal_ == Lm_DEAL::Overseas ? COrderUtil::GetLotSize(symbol_) : 1;
    const bool countsShares = GetMarket(deal_) == AccountKind::Securities && GetUnit() == 1;
    const int volume = countsShares ? defaults.DefShares : defaults.DefPieces * lot;
    return volume > 0 ? std::to_string(volume) : CString();
}

void CMiniTradeBase::SetSide(Lm_BS side)
{
    if (HasSide()) side_ = side;
    ShowTerms();
    OnLegSide();
}

void CMiniTradeBase::SetPresetSide(Lm_BS side)
{
    presetSide_ = side;
    if (side != side_) SetSide(side);
}

void CMiniTradeBase::SetCredit(Lm_OT credit)
{
    Choose(controls_->credit, credit);
    OnChoice(Credit);
}

void CMiniTradeBase::ShowOffset(Lm_OFFSET offset)
{
    Choose(controls_->offset, offset == Lm_OFFSET::None ? GetUsualOffset() : offset);
}

void CMiniTradeBase::SetOffset(Lm_OFFSET offset)
{
    ShowOffset(offset);
    OnChoice(Offset);
    own_.Offset = offset;
}

// By one that he still holds he may have come here.
bool CMiniTradeBase::TakeSideKey(const Key& pressed)
{
    using enum Lm_OFFSET;
    constexpr std::tuple<Lm_BS, Lm_OT, Lm_OFFSET> kMeanings[] = {
        {Lm_BS::Buy, Lm_OT::Cash, None},
        {Lm_BS::Buy, Lm_OT::Margin, New},
        {Lm_BS::Buy, Lm_OT::Short, Close},
        {Lm_BS::None, Lm_OT::Cash, None},
        {Lm_BS::Sell, Lm_OT::Cash, None},
        {Lm_BS::Sell, Lm_OT::Margin, New},
        {Lm_BS::Sell, Lm_OT::Short, Close},
    };
    const int key = pressed.code - VK_F1;
    if (key < 0 || key >= std::ssize(kMeanings) || pressed.held.control || pressed.held.alt) return false;
    if (pressed.isRepeated) return true;
    const auto& [side, credit, offset] = kMeanings[key];
    SetSide(side);
    SetCredit(credit);
    SetOffset(offset);
    SetFocus(); // as a click on a side takes it from the field
    OnDone();
    return true;
}

// Who buys a pair of futures buys the later month, whichever he has named first.
COrder CMiniTradeBase::GetOrder() const
{
    const Controls& c = *controls_;
    const bool isLaterFirst = deal_ == Lm_DEAL::FuturesM && !symbol2_.empty() &&
                              COrderUtil::GetLastDay(symbol_) > COrderUtil::GetLastDay(symbol2_);
    COrder order;
    order.SetSymbol(isLaterFirst ? symbol2_ : symbol_);
    order.DealType = deal_ == Lm_DEAL::OddLot ? Lm_DEAL::Stock : deal_;
    order.TT = GetTradeType();
    if (const int place = c.account.GetCurSel(); place >= 0 && place < std::ssize(accounts_))
        order.SetAccount(service_, accounts_[place]);
    order.AllocText = booking_.allocation;
    order.BS = side_;
    if (HasTwoLegs(order.TT)) {
        order.ProdID2 = isLaterFirst ? symbol_ : symbol2_;
        order.ProdName2 = CStaticKey(order.ProdID2).GetName();
        order.BS1 = deal_ == Lm_DEAL::OptionM ? GetChoice(c.legSide, Lm_BS::None) : GetOpposite(side_);
        order.BS = order.BS2 = deal_ == Lm_DEAL::OptionM ? GetChoice(c.legSide2, Lm_BS::None) : side_;
    }
    ArrangeLegs(order); // the price that stands there is that of the arranged pair
    order.OT = GetChoice(c.credit, Lm_OT::Cash);
    order.Offset = GetChoice(c.offset, Lm_OFFSET::New);
    order.Cond = GetChoice(c.condition, Lm_COND::ROD);
    order.PT = GetChoice(c.priceType, Lm_PT::Limit);
    order.ETT = deal_ == Lm_DEAL::Emerging && c.inShares.GetCheck();
    order.EmergeBroker = Trim(c.broker.GetWindowText());
    order.UseGTD = order.PT == Lm_PT::LongLasting;
    if (order.UseGTD) order.GTDEndDate = c.endDate.GetDate();
    ReadPrice(c.price.GetWindowText(), order);
    ReadVolume(c.volume.GetWindowText(), GetUnit(), order.Vol);
    return order;
}

// A ladder's order lacks its side and price, and nothing else.
std::optional<COrder> CMiniTradeBase::ReadOrder()
{
    const COrder order = GetOrder();
    COrder probe = order;
    const bool isWhole = shape_ != Shape::Ladder;
    const auto words = [&probe](OrderCheck check) { return COrderUtil::OrderCheckErrorString(check, probe); };
    const OrderCheck price = isWhole ? ReadPrice(controls_->price.GetWindowText(), probe) : OrderCheck::Valid;
    const OrderCheck volume = ReadVolume(controls_->volume.GetWindowText(), GetUnit(), probe.Vol);
    const OrderCheck whole = isWhole ? order.IsValid() : order.CheckVolValid();
    const std::pair<Control, CString> faults[] = {
        {Account,
         order.DealAcc.empty() ? CString(accounts_.empty() ? text::CheckNotLoggedIn : text::CheckNoAccount) : ""},
        {Symbol, FindSymbolFault(controls_->symbol.GetWindowText(), symbol_)},
        {Symbol2, HasTwoLegs(order.TT) ? FindSymbolFault(controls_->symbol2.GetWindowText(), symbol2_) : CString()},
        {Price, words(price)},
        {Volume, words(volume)},
        {GetField(whole), words(whole)},
    };
    for (const auto& [control, reason] : faults) {
        if (reason.empty()) continue;
        Refuse(control, reason);
        const CWnd* const field = GetDlgItem(control); // null where this market has none
        if (whole != OrderCheck::NoSide && field && !field->GetWindowText().empty()) refused_ = GetTickCount();
        return std::nullopt;
    }
    return order;
}

void CMiniTradeBase::Refuse(Control control, const CString& reason)
{
    trouble_ = reason;
    Invalidate();
    GoTo(control);
}

void CMiniTradeBase::GoTo(Control field)
{
    if (CWnd* const window = GetDlgItem(field)) GoToField(*window);
}

// Around it stands the choice of other markets, which he may take for a part of it.
void CMiniTradeBase::LeadTo(Control field)
{
    if (CWnd* const window = GetDlgItem(field)) TellOfTurn(*window), BringForward(*window, GetParent());
    entered_ = GetTickCount(); // what he has pressed to come here
    GoTo(field);
}

void CMiniTradeBase::Type(Control field, const CString& typed)
{
    GoTo(field);
    dynamic_cast<CEdit&>(*GetDlgItem(field)).ReplaceSel(typed);
}

// An order stays here until its outcome is known, so that he can mend it, and goes out no second time meanwhile. The
// next one need not wait for that. What he pressed before he could know the outcome is no further order.
void CMiniTradeBase::Hand(OrderWish wish)
{
    if (handing_ != 0 || press_.IsSecond()) return;
    std::optional<COrder> order = ReadOrder();
    if (!order) return;
    if (controls_->volume.HasFocus() && !HasBeenRead(refused_)) // he may be typing the next one
        return Refuse(Volume, text::FormEntryWasRefused);
    const bool isPriceNew = !HasBeenSeen(offered_) && !IgnorePress();
    const bool isTooEarly = IsOnItsWay(*order) || !HasBeenSeen(done_[wish]);
    if (isPriceNew) press_.Forget();
    trouble_ = isPriceNew ? text::FormPriceIsNew : isTooEarly ? text::FormNotSentAgain : CString();
    if (isPriceNew || isTooEarly) return GoTo(Volume), Invalidate();
    const WndPtr<CMiniTradeBase> self(this);
    const int press = ++version_;
    next_ = Next::None;
    const bool clearsSide = DealMgr()->GetTradeSetting().GetOrderFlags(deal_) & CTradePriceSetting::ClearSide;
    sideOf_ = clearsSide ? SideOf::Preset : SideOf::Customer; // for his next one
    ahead_.clear();
    if (order->DealAcc == ownBooking_.account) Settle(order->DealAcc);
    onTheirWay_[press] = {order->GetXML(), own_.OT};
    const bool sellsHolding = order->BS == Lm_BS::Sell && order->OT != Lm_OT::SellFirst;
    if (own_.OT == Lm_OT::SellFirst && sellsHolding) own_.OT = Lm_OT::Cash; // and so he does next
    order->HeldAt = GetTerms().HeldAt;
    std::tie(order->Form, order->FormPress) = std::pair(GetSafeHwnd(), press);
    handing_ = press;
    entered_ = 0;
    ShowState();
    const bool isTaken = SendMessage(owner_, WM_ORDERWISH(wish, std::move(*order)));
    if (!self || !GetSafeHwnd() || !DealMgr()) return;
    handing_ = 0;
    // His next order begins with its code. Where nothing is cleared, Enter leads through the same one once more.
    if (isTaken && next_ == Next::None && IsWorkedIn()) GoTo(Symbol);
    const bool isInList = wish == OrderWish::ToBucket || collects_;
    if (!isTaken || isInList) EndHanding(press, isTaken);
    if (isTaken && isInList) done_[wish] = answered_;
    ShowState();
}

// What he has begun to enter for his next order stays, also while it still looks like this one.
void CMiniTradeBase::EndHanding(int press, bool isTaken)
{
    if (handing_ == press) handing_ = 0; // its owner may return only after other dialogs
    const auto sent = onTheirWay_.extract(press);
    if (!sent) return;
    for (auto& [customer, begun] : begun_)
        if (begun.version == press) begun.isOrder = !isTaken;
    if (version_ != press) return;
    next_ = isTaken ? Next::None : Next::Refused;
    if (!isTaken) own_.OT = sent.mapped().credit;
    if (isTaken) ClearAfterSending();
    else if (sideOf_ == SideOf::Preset) sideOf_ = SideOf::Order;
    answered_ = GetTickCount();
    entered_ = 0;
    if (IsWorkedIn() && !isTaken) GoTo(Symbol); // he mends it on his way, or types another one
}

// Also while a question lies before it.
bool CMiniTradeBase::IsWorkedIn()
{
    const CWnd* const focus = GetFocusIn(*GetTopLevel());
    return focus && focus->GetParent() == this;
}

bool CMiniTradeBase::IsOnItsWay(const COrder& order) const
{
    return !onTheirWay_.empty() &&
           std::ranges::count(onTheirWay_ | std::views::values, order.GetXML(), &Departed::order) > 0;
}

bool CMiniTradeBase::ClearsAfterSending() const
{
    return DealMgr()->GetTradeSetting().GetOrderFlags(deal_) & CTradePriceSetting::kClearing;
}

// Which is no change of his. Where he has chosen that nothing is cleared, the same order stands there once more.
void CMiniTradeBase::ClearAfterSending()
{
    if (handed_ && handed_->BS != side_) handed_.reset(); // or else he may close the rest of it
    if (handed_) handed_->HeldAt = 0;                     // and knows what he has closed himself
    if (!ClearsAfterSending()) return;
    // The product of another account's order would look like the next one for that.
    if (booking_.account != ownBooking_.account) return Empty();
    const unsigned flags = DealMgr()->GetTradeSetting().GetOrderFlags(deal_);
    isFilling_ = true;
    TakeOwnTerms();
    if (flags & CTradePriceSetting::ClearSide) TakePresetSide();
    if (flags & CTradePriceSetting::ClearVolume) controls_->volume.SetWindowText({});
    if (flags & CTradePriceSetting::ClearPrice) {
        TakeLimit();
        controls_->price.SetWindowText({});
        ownPrice_ = CString(); // no other one is offered until he chooses a side
    }
    isFilling_ = false;
    untouched_ = version_;
}

// --- What happens

void CMiniTradeBase::OnDealChanged()
{
    const bool hidAllocation = IsHidden(Allocate);
    FillAccounts();
    ShowOffset(GetTerms().Offset);
    if (IsUntouched()) RenewPresets();
    trouble_.clear();
    ShowState();
    if (IsHidden(Allocate) != hidAllocation) SendMessage(GetParent()->GetSafeHwnd(), WM_TRADEBARCHANGED());
}

// He may have set others just now. The number of his last order stays, and so does that of a ladder, which is for all
// that he orders there.
void CMiniTradeBase::RenewPresets()
{
    const bool turns = sideOf_ == SideOf::Preset && side_ != GetPresetSide();
    const CString shown = controls_->volume.GetWindowText();
    const CString volume = answered_ != 0 || shape_ == Shape::Ladder ? shown : GetUsualVolume();
    if (!turns && volume == shown) return;
    if (turns) {
        TakePresetSide();
        ShowPrice();
    }
    isFilling_ = true;
    controls_->volume.SetWindowText(volume);
    isFilling_ = false;
    TellOfChange(*this);
}

void CMiniTradeBase::OnDealSettled()
{
    if (!DealMgr()->IsLoggedIn()) TurnToCustomer({});
}

// What he has begun keeps its account, and a ladder that of its orders.
void CMiniTradeBase::OpenOnLastAccount()
{
    if (shape_ == Shape::Ladder || accounts_.empty() || settled_.contains(customer_) || !IsUntouched()) return;
    TakeLastAccount();
    booking_ = ownBooking_;
    ShowAccount();
}

void CMiniTradeBase::SetPlace(const CString& place)
{
    place_ = place;
    OpenOnLastAccount();
    if (const std::optional<COrder> terms = DealMgr()->GetTermsOf(place_, deal_)) SetOrder(*terms);
}

void CMiniTradeBase::Settle(const CString& account)
{
    settled_.insert(customer_);
    DealMgr()->KeepAccountOf(place_, GetMarket(deal_), account);
    DealMgr()->StoreUsedAccount(GetMarket(deal_), account);
}

void CMiniTradeBase::OnAllocate()
{
    COrder order = GetOrder();
    const WndPtr<CMiniTradeBase> self(this);
    const bool isShared = allocator_ && allocator_(*this, order);
    if (!self || !GetSafeHwnd()) return;
    OnDone();
    if (!isShared) return;
    settled_.insert(customer_);
    booking_.allocation = ownBooking_.allocation = order.AllocText;
    if (const auto shares = Allocation::Read(order.AllocText).shares; order.DealAcc.empty() && !shares.empty())
        booking_ = ownBooking_ = {service_, shares[0].first, order.AllocText};
    ShowAccount();
    OnChange();
}

void CMiniTradeBase::OnQuota()
{
    COrder order = GetOrder();
    order.Form = GetSafeHwnd();
    const WndPtr<CMiniTradeBase> self(this);
    SendMessage(owner_, WM_ORDERWISH(OrderWish::QuotaDetail, std::move(order)));
    if (self && GetSafeHwnd()) OnDone();
}

void CMiniTradeBase::OnOrderResults(const OrderResults& results)
{
    const auto hasFailed = [](const COrder& order) { return (order.ReportFlags & orderreport::Failure) != 0; };
    const auto isUnknown = [](const COrder& order) { return (order.StateWord & orderstate::Unknown) != 0; };
    const auto hasLeft = [](const COrder& order) { return (order.StateWord & orderstate::Sent) != 0; };
    const int press = results.orders[0].FormPress;
    EndHanding(press, !std::ranges::all_of(results.orders, hasFailed));
    if (version_ == press && std::ranges::any_of(results.orders, hasLeft)) done_[OrderWish::Send] = answered_;
    // It may be in force, and Enter must not order it once more where nothing is cleared.
    if (version_ == press && std::ranges::any_of(results.orders, isUnknown)) controls_->volume.SetWindowText({});
    ShowState();
}

// What he has typed is a symbol only now, and what he has entered beside it is for that. The rest he has yet to read.
void CMiniTradeBase::OnLateSymbol()
{
    const CString price = ownPrice_.value_or(""), volume = controls_->volume.GetWindowText();
    OnSymbol();
    if (symbol_.empty()) return;
    if (!price.empty()) {
        ownPrice_ = price;
        OfferPrice();
    }
    if (!volume.empty()) controls_->volume.SetWindowText(volume);
    if (price.empty() || volume.empty()) offered_ = GetTickCount();
}

int CMiniTradeBase::OnRvNotify(const RvNotify& notify)
{
    if (notify.ConcernsSymbols() && symbol_.empty() && !controls_->symbol.GetWindowText().empty()) OnLateSymbol();
    // A dead line has no prices, nor has a contract that has expired.
    const bool concernsAll = notify.code == RvCode::SystemStatus || notify.ConcernsSymbols();
    const CStockKey* const key = StockMgr()->GetPoolStockKey(symbol_);
    const CStockKey* const key2 = StockMgr()->GetPoolStockKey(symbol2_);
    const bool isOurs = (key && key->IsMyID(notify.GetSymbol())) || (key2 && key2->IsMyID(notify.GetSymbol()));
    if (!concernsAll && !isOurs) return 0;
    if (controls_->price.GetWindowText().empty()) {
        ShowPrice();
        if (!controls_->price.GetWindowText().empty()) {
            offered_ = GetTickCount();
            if (trouble_ == CString(text::CheckNoPrice)) trouble_.clear();
            Invalidate();
        }
    }
    ShowQuote();
    return 1;
}

// He can choose one only for an order that is not shared out, or not among accounts of his.
void CMiniTradeBase::OnAccount()
{
    const COrder order = GetOrder();
    Settle(order.DealAcc);
    booking_ = ownBooking_ = {order.TSID, order.DealAcc, {}};
    DealMgr()->SetLastAccount(GetMarket(deal_), order.DealAcc);
    ShowTerms();
    OnChange();
    if (shape_ == Shape::Ladder) SendMessage(owner_, WM_ORDERWISH(OrderWish::TakeSymbol, GetOrder()));
}

// A price for the sum of a pair is none for its difference. One that he types before he chooses the sides is for these.
void CMiniTradeBase::OnLegSide()
{
    sideOf_ = SideOf::Customer;
    const std::optional<bool> isSum = IsSum(GetOrder());
    if (isSum && std::exchange(isPriceSum_, isSum).value_or(*isSum) != *isSum) ownPrice_.reset();
    OfferPrice();
}

// An empty price is nobody's.
void CMiniTradeBase::OfferPrice()
{
    if (ownPrice_ == CString()) ownPrice_.reset();
    ShowPrice();
    OnChange();
}

void CMiniTradeBase::OnPrice()
{
    if (isFilling_) return;
    ownPrice_ = controls_->price.GetWindowText();
    isPriceSum_ = IsSum(GetOrder());
    offered_ = 0;
    OnChange();
}

void CMiniTradeBase::OnChange()
{
    if (isFilling_) return;
    trouble_.clear();
    entered_ = GetTickCount();
    ++version_;
    press_.Forget();
    answered_ = 0;
    done_.clear();
    ShowState();
}

void CMiniTradeBase::OnVolume()
{
    if (isFilling_) return;
    if (!controls_->volume.GetWindowText().empty()) {
        next_ = Next::Named;
        ahead_.clear();
    }
    OnChange();
    NotifyParent(OFN_VOLUME());
}

// With a list or a side: he goes on where he was, or behind the code that he has entered, or with the one that lacks.
void CMiniTradeBase::OnDone()
{
    if (shape_ == Shape::Ladder) return NotifyParent(OFN_DONE());
    if (symbol_.empty()) return GoTo(Symbol);
    const CString code = left_ == Symbol ? symbol_ : left_ == Symbol2 ? symbol2_ : CString();
    GoTo(left_ == Price && !controls_->price.IsWindowEnabled() ? Volume : left_);
    if (next_ == Next::Named && !code.empty()) GoOn();
}

// Beside the form: what he types next is no quantity of an order that he has begun here.
void CMiniTradeBase::OnClicked(const CWnd& clicked)
{
    if (clicked.GetParent() == this) return;
    if (&clicked == this || &clicked == GetParent()) controls_->ground.SetFocus();
    else if (shape_ == Shape::Ladder) OnDone();
    else GoTo(Symbol);
}

void CMiniTradeBase::OnStepper(Control field, int steps)
{
    Step(field, steps);
    if (shape_ == Shape::Ladder) OnDone();
}

// What he types next is a better number, and Enter goes on from there.
void CMiniTradeBase::Step(Control field, int steps)
{
    if (field == Price) StepPrice(steps);
    else StepVolume(steps);
    GoTo(field);
}

void CMiniTradeBase::StepPrice(int steps)
{
    COrder order = GetOrder();
    if (ReadPrice(controls_->price.GetWindowText(), order) == OrderCheck::NotANumber) return; // he has to mend it
    const double price = symbol_.empty() ? order.Price : ::StepPrice(order, steps);
    if (price != order.Price) controls_->price.SetWindowText(Words::FormatPrice(price));
}

void CMiniTradeBase::StepVolume(int steps)
{
    COrder order = GetOrder();
    if (symbol_.empty()) order.ProdID = kAnyStock;
    const int step = deal_ == Lm_DEAL::Overseas ? COrderUtil::GetLotSize(symbol_) : 1;
    const int most = std::max(order.GetMaxVol() / GetUnit() / step, 1);
    controls_->volume.SetWindowText(std::to_string(std::clamp(order.Vol / GetUnit() / step + steps, 1, most) * step));
}

bool CMiniTradeBase::PressesByEnter(const CWnd& button) const
{
    const Controls& c = *controls_;
    return &button == &c.buy || &button == &c.sell || &button == &c.send || &button == &c.toBucket;
}

// Whatever stands there from before: he has learned the way by heart.
void CMiniTradeBase::GoOn()
{
    const Controls& c = *controls_;
    const bool hasSecondLeg = c.symbol.HasFocus() && c.symbol2.GetSafeHwnd();
    const bool isPriceNext = !c.price.HasFocus() && c.price.GetSafeHwnd() && c.price.IsWindowEnabled();
    GoTo(hasSecondLeg ? Symbol2 : isPriceNext ? Price : Volume);
}

// Escape undoes one thing at a time: what he types, then his way to there. Only at the code it is for the window
// around, or else his next number would be typed into a page.
bool CMiniTradeBase::TakeBack()
{
    auto* const field = dynamic_cast<CEntryEdit*>(GetFocus());
    if (field && field->TakeBack()) return true;
    if (controls_->symbol.HasFocus() || IsUntouched()) return false;
    GoTo(Symbol);
    return true;
}

bool CMiniTradeBase::RefuseCode()
{
    for (const Control field : {Symbol, Symbol2}) {
        const CWnd* const edit = GetDlgItem(field);
        const CString typed = edit && edit->HasFocus() ? Trim(edit->GetWindowText()) : CString();
        const CString fault = FindSymbolFault(typed, field == Symbol ? symbol_ : symbol2_);
        if (typed.empty() || fault.empty()) continue;
        Refuse(field, fault);
        return true;
    }
    return false;
}

// More than an order takes, and known as a code, it is that of his next one: he has not seen that the last one was
// refused. Else what he types behind it would be for the last product.
bool CMiniTradeBase::TakeCode(const CString& typed, COrder order, int unit)
{
    if (order.ProdID.empty()) order.ProdID = kAnyStock;
    const bool isVolume =
        ReadVolume(typed, unit, order.Vol) == OrderCheck::Valid && order.CheckVolValid() != OrderCheck::TooLarge;
    const CString fault = FindSymbolFault(typed, FindSymbol(typed));
    if (isVolume || (!fault.empty() && fault != CString(text::CheckWrongMarket))) return false;
    if (controls_->volume.HasFocus()) controls_->volume.SetWindowText({}); // it stood there
    Type(Symbol, typed);
    fault.empty() ? GoOn() : Refuse(Symbol, fault);
    return true;
}

// The form has led him there to mend a number, and he types on without a look. One beyond the limits is no better.
bool CMiniTradeBase::TakeCodeFromPrice()
{
    const CString typed = Trim(controls_->price.GetWindowText());
    if (HasBeenRead(refused_) || FindSymbol(typed).empty()) return false;
    COrder order = GetOrder();
    if (ReadPrice(typed, order) != OrderCheck::NotANumber) {
        const bool hasLimits = HasCurrentQuote(symbol_) && !HasTwoLegs(order.TT);
        const CStockKey* const key = hasLimits ? StockMgr()->GetPoolStockKey(symbol_) : nullptr;
        const ExpectedPrices day = key ? ExpectPrices(*key) : ExpectedPrices();
        if (day.highest <= 0 || (order.Price >= day.lowest && order.Price <= day.highest)) return false;
    }
    Type(Symbol, typed);
    GoOn();
    return true;
}

// Who has chosen the keyboard bar presses its keys in any form, and must not buy what he means to sell. Enter does what
// stands on a button, and sends from the volume; from the other fields it only goes on, unless nothing is traded by
// that symbol.
bool CMiniTradeBase::PreTranslateMessage(const Msg& msg)
{
    Controls& c = *controls_;
    const bool isAtNumber = c.price.HasFocus() || c.volume.HasFocus();
    if (const auto* const typed = msg.Get(WM_CHAR)) {
        const CString& text = std::get<CString>(*typed);
        if (!HasBeenRead(refused_)) refused_ = GetTickCount() - GetInputDelay(); // he types on without a look
        const bool isBeginning = (c.price.HasFocus() ? c.price : c.volume).IsAllSelected();
        const bool isLetter = std::isalpha(static_cast<unsigned char>(text[0]));
        if (!isAtNumber || !isBeginning || !isLetter) return false;
        Type(Symbol, text); // the code of his next order
        return true;
    }
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed) return false;
    const Key& key = std::get<Key>(*pressed);
    if (key.code == VK_TAB) return shape_ == Shape::Column && IsDialogMessage(*this, msg); // others stand among more
    if (key.code == VK_ESCAPE && shape_ != Shape::Ladder) return key.isRepeated || TakeBack();
    const bool choosesByKeys = shape_ != Shape::Ladder && DealMgr()->GetTradeSetting().WantsKeyboardBar();
    if (choosesByKeys && TakeSideKey(key)) return true;
    if (isAtNumber && !key.held.control && (key.code == VK_UP || key.code == VK_DOWN)) {
        Step(c.price.HasFocus() ? Price : Volume, key.code == VK_UP ? 1 : -1);
        return true;
    }
    if (key.code != VK_RETURN) return false;
    if (key.isRepeated) return true;
    const std::int64_t gone = std::max({press_.GetTime(), answered_, GetArrival(*this)});
    if (shape_ != Shape::Ladder && entered_ < gone && !HasPausedSince(gone)) {
        trouble_ = text::FormEnterAgain;
        Invalidate();
        return true;
    }
    entered_ = GetTickCount();
    if (c.toBucket.HasFocus()) {
        Hand(OrderWish::ToBucket);
    } else if (RefuseCode()) {
        return true;
    } else if (c.volume.HasFocus() && TakeCode(Trim(c.volume.GetWindowText()), GetOrder(), GetUnit())) {
        return true;
    } else if (c.price.HasFocus() && TakeCodeFromPrice()) {
        return true;
    } else if (shape_ == Shape::Ladder) {
        return false; // the ladder knows where he goes on
    } else if (c.volume.HasFocus() || c.send.HasFocus()) {
        Hand(OrderWish::Send);
    } else {
        if (c.buy.HasFocus() || c.sell.HasFocus()) SetSide(c.buy.HasFocus() ? Lm_BS::Buy : Lm_BS::Sell);
        GoOn();
    }
    return true;
}
