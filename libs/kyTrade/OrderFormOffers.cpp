// What an order form offers: accounts, choices, the market's price, and symbols.
#include "kyStock/CurrentQuote.h"
#include "kyTrade/Allocation.h"
#include "kyTrade/ContractDlg.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderFormControls.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderForms.h"

using namespace orderform;
using Words = CTradeFormatUtil;

namespace orderform
{
Lm_DEAL GetLegDeal(Lm_DEAL deal)
{
    if (deal == Lm_DEAL::OddLot) return Lm_DEAL::Stock;
    if (deal == Lm_DEAL::OptionM) return Lm_DEAL::Option;
    return deal == Lm_DEAL::FuturesM ? Lm_DEAL::Futures : GetDealType(GetUsualTradeType(deal));
}

AccountKind GetMarket(Lm_DEAL deal) { return DealKindToMarketGroup(GetLegDeal(deal)); }

CString GetCode(const CString& symbol) { return symbol.substr(0, symbol.rfind('.')); }
} // namespace orderform

// What he has begun stays with its account, also while a new password ends the login for a moment.
void CMiniTradeBase::FillAccounts()
{
    Controls& c = *controls_;
    service_ = DealMgr()->GetActServiceTSID();
    accounts_ = DealMgr()->IsLoggedIn() ? DealMgr()->GetAccounts(GetMarket(deal_)) : std::vector<AccInfo>();
    c.account.ResetContent();
    for (const AccInfo& account : accounts_)
        c.account.AddString(account.displayName);
    c.account.SetCurSel(-1);
    if (DealMgr()->IsLoggedIn()) TurnToCustomer(DealMgr()->DescribeTrader());
    if (ownBooking_.account.empty() && !accounts_.empty()) TakeLastAccount();
    if (booking_.account.empty()) booking_ = ownBooking_;
    ShowAccount();
    c.allocate.ShowWindow(!IsHidden(Allocate));
}

void CMiniTradeBase::TakeLastAccount()
{
    const CString own = DealMgr()->GetAccountOf(place_, GetMarket(deal_));
    const bool isHis = std::ranges::count(accounts_, own, &AccInfo::tradeID) > 0;
    const AccInfo last = DealMgr()->GetLastAccount(GetMarket(deal_)).value_or(AccInfo());
    ownBooking_ = {service_, isHis ? own : last.tradeID, {}};
}

// Those of the trade type; what he has chosen stays where it is still possible, and comes back where it is again.
void CMiniTradeBase::FillChoices()
{
    Controls& c = *controls_;
    const COrder before = GetOrder();
    const Lm_TT type = GetTradeType();
    std::vector credits{Lm_OT::Cash};
    if (IsInLots(type)) credits.insert(credits.end(), {Lm_OT::Margin, Lm_OT::Short});
    if (type == Lm_TT::Regular) credits.push_back(Lm_OT::SellFirst);
    Fill(c.credit, credits, Words::GetCreditString);
    Fill(c.condition, GetConditions(type, Lm_PT::Limit), Words::GetCondString);
    FillPriceTypes(c.priceType, type);
    Choose(c.condition, before.Cond);
    Choose(c.priceType, before.PT);
    ShowTerms();
}

void CMiniTradeBase::ShowState()
{
    Controls& c = *controls_;
    const COrder order = GetOrder();
    shownUnit_ = GetUnit();
    c.account.EnableWindow(order.AllocText.empty() || order.DealAcc.empty());
    c.allocate.SetCheck(!order.AllocText.empty());
    c.buy.SetCheck(side_ == Lm_BS::Buy);
    c.sell.SetCheck(side_ == Lm_BS::Sell);
    c.priceType.EnableWindow(order.TT != Lm_TT::FixedPrice);
    if (!HasLimit(order) && c.price.HasFocus()) GoTo(Volume);
    c.price.EnableWindow(HasLimit(order));
    for (CButton* const button : {&c.priceDown, &c.priceUp})
        button->EnableWindow(HasLimit(order) && !symbol_.empty()); // by its steps
    c.endDate.EnableWindow(order.UseGTD);
    c.send.SetWindowText(Words::GetSideString(side_) + CString(collects_ ? text::FormCollect : text::FormSend));
    const bool canHand = handing_ == 0 && !accounts_.empty() && !IsOnItsWay(order);
    c.send.EnableWindow(canHand);
    c.toBucket.EnableWindow(canHand);
    if (accounts_.empty() && DealMgr())
        trouble_ = DealMgr()->IsLoggedIn() ? text::FormNoAccount : text::CheckNotLoggedIn;
    ShowQuote();
    Invalidate();
}

void CMiniTradeBase::ShowQuote()
{
    std::vector<CString> parts;
    const COrder order = GetOrder();
    if (!order.AllocText.empty())
        parts.push_back(Format(text::FormAllocated, Allocation::Read(order.AllocText).Describe()));
    const bool isPair = HasTwoLegs(order.TT) && !symbol_.empty() && !symbol2_.empty();
    if (const std::optional<double> price = isPair ? GetFitPrice(order) : std::nullopt)
        parts.push_back(Format(text::FormPairPrice, Words::FormatPrice(*price)));
    for (const CString& symbol : {symbol_, symbol2_}) {
        const CStockKey* const key = StockMgr() ? StockMgr()->GetPoolStockKey(symbol) : nullptr;
        if (!key) continue;
        // Until its quote has come there is none, nor where nobody offers one.
        const bool isCurrent = HasCurrentQuote(symbol);
        const auto price = [key, isCurrent](int field) {
            CString words = kNoText;
            if (isCurrent && key->GetField(field) != 0) key->GetFieldString(field, words);
            return words;
        };
        const auto [last, bid, ask] = COrderUtil::GetPriceFields(*key, order.TT);
        const bool isTrial = !IsOddLot(order.TT) && last != field::Price;
        const bool isAlive = CMarket::Get().IsAlive();
        const bool isListed = CStaticKey(symbol).IsKnown() && !COrderUtil::HasEnded(symbol);
        parts.push_back(key->GetName());
        parts.push_back(
            !isAlive ? CString(text::FormLineDown)
            : !isListed
                ? CString(text::FormNotListed)
                : Format(isTrial ? text::FormTrialQuote : text::FormQuote, price(last), price(bid), price(ask)));
        if (deal_ == Lm_DEAL::Overseas) parts.push_back(Format(text::FormLotSize, key->GetLotSize()));
        else if (symbol2_.empty() && IsValidPositive(key->GetField(field::LimitUp))) {
            const OrderLimits limits = isCurrent ? GetOrderLimits(*key) : OrderLimits();
            const auto tell = [key](int limit) { return limit > 0 ? key->GetPriceString(limit) : CString(kNoText); };
            parts.push_back(Format(text::FormLimits, tell(limits.highest), tell(limits.lowest)));
        }
    }
    const CString quote = Join(parts, shape_ == Shape::Column ? "\n" : "    ");
    if (std::exchange(quote_, quote) != quote) InvalidateRect(Arrange(GetClientRect().Width()).quote);
}

// Once for each product, session, kind of price and side: a price that he reads does not change under his eyes. When it
// comes late, what he types next replaces it. An order that has no limit shows none; his own comes back with one. What
// can never wait would lapse at any price but the other side's, whichever he has set.
void CMiniTradeBase::ShowPrice()
{
    if (!DealMgr() || !StockMgr()) return;
    const CTPSettingType& setting = DealMgr()->GetTradeSetting().GetTPSettingType(deal_);
    const COrder order = GetOrder();
    CString price;
    if (HasLimit(order)) {
        const bool isOffered = !ownPrice_ && setting.ShowBarRTPrice;
        const bool canWait = std::ranges::count(GetConditions(order.TT, order.PT), Lm_COND::ROD) > 0;
        const auto which = canWait ? setting.BarPriceType : CTPSettingType::BarPrice::OtherSide;
        const std::optional<double> offered = isOffered ? GetFitPrice(order, which) : std::nullopt;
        price = offered ? Words::FormatPrice(*offered) : ownPrice_.value_or("");
    }
    if (controls_->price.GetWindowText() == price) return;
    isFilling_ = true;
    controls_->price.SetWindowText(price);
    isFilling_ = false;
}

// --- Symbols

CString CMiniTradeBase::FindSymbol(const CString& typed) const
{
    return COrderUtil::FindSymbol(typed, GetLegDeal(deal_));
}

void CMiniTradeBase::Hold(CString& held, const CString& symbol)
{
    if (!symbol.empty()) StockMgr()->AddPoolStockKey(symbol);
    StockMgr()->DelPoolStockKey(std::exchange(held, symbol));
}

// Who types a code where a product stood begins another order, be it for the same one. A ladder's volume is for all.
// The price of one symbol never stays for another, nor does who recommends it.
void CMiniTradeBase::OnSymbol()
{
    if (isFilling_) return;
    const CString first = FindSymbol(controls_->symbol.GetWindowText());
    const CString second = FindSymbol(controls_->symbol2.GetWindowText());
    const bool begins =
        shape_ != Shape::Ladder && !symbol_.empty() && (!controls_->symbol2.GetSafeHwnd() || !symbol2_.empty());
    if (first == symbol_ && second == symbol2_ && !begins) return;
    const unsigned flags = DealMgr()->GetTradeSetting().GetOrderFlags(deal_);
    if (handed_ || (begins && (flags & CTradePriceSetting::ClearVolume))) controls_->volume.SetWindowText({});
    if (begins) TurnSide(true);
    TakeOwnTerms();
    if (begins || (next_ == Next::None && shape_ != Shape::Ladder)) TakeLimit();
    if (!symbol_.empty()) controls_->broker.SetWindowText({});
    Hold(symbol_, first);
    Hold(symbol2_, second);
    ShowTerms();
    next_ = Next::Named;
    ownPrice_.reset();
    ShowPrice();
    // The lots of the former symbol are no number of this one's shares.
    if (deal_ == Lm_DEAL::Overseas && !symbol_.empty()) controls_->volume.SetWindowText(GetUsualVolume());
    OnChange();
    if (!first.empty()) SendMessage(owner_, WM_ORDERWISH(OrderWish::TakeSymbol, GetOrder()));
}

void CMiniTradeBase::SearchFor(CEdit& edit)
{
    const WndPtr<CMiniTradeBase> self(this);
    const CString customer = customer_;
    const CString symbol = CallSymbolDlgSearch(GetTopLevel(), GetLegDeal(deal_), FindSymbol(edit.GetWindowText()));
    if (!self || !GetSafeHwnd() || customer_ != customer) return;
    if (!symbol.empty()) edit.SetWindowText(GetCode(symbol));
    edit.SetFocus();
    if (shape_ == Shape::Ladder) OnDone();
    else if (!symbol.empty()) GoOn();
}
