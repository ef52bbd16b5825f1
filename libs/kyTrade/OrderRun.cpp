#include "kyTrade/OrderRun.h"

#include "KYLog/KYLog.h"
#include "LmProxy2/LmProxy.h"
#include "LmProxy2/Queries.h"
#include "LmProxy2/ReportLines.h"
#include "RvProxy/Market.h"
#include "RvProxy/RvProxy.h"
#include "kyStock/CurrentQuote.h"
#include "kyStock/StockAttr.h"
#include "kyTrade/OrderConfirmDlg.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/SafetyRules.h"
#include "kyTrade/ServerName.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeCenter.h"
#include "resources/texts/Deal.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/Reports.h"
#include "ui/MessageBox.h"
#include "ui/OpenDialogs.h"
#include "ui/Seen.h"
#include "ui/Wait.h"

namespace
{
using enum LmOrderAnswer::Outcome;

LmOrderAction GetAction(AUTH_OPTION option)
{
    switch (option) {
    case AUTH_OPTION::Cancel:
    case AUTH_OPTION::Replace: return LmOrderAction::Cancel;
    case AUTH_OPTION::ChangeVolume: return LmOrderAction::Reduce;
    case AUTH_OPTION::ChangePrice: return LmOrderAction::Reprice;
    case AUTH_OPTION::KeepAfterAll: return LmOrderAction::KeepAfterAll;
    case AUTH_OPTION::Subscribe: return LmOrderAction::Subscribe;
    case AUTH_OPTION::Unsubscribe: return LmOrderAction::Unsubscribe;
    default: return LmOrderAction::New;
    }
}

unsigned GetReportFlag(LmOrderAction action, bool isPreOrder)
{
    switch (action) {
    case LmOrderAction::Cancel:
    case LmOrderAction::Unsubscribe: return orderreport::Cancellation;
    case LmOrderAction::Reduce: return orderreport::VolumeChange;
    case LmOrderAction::Reprice: return orderreport::PriceChange;
    default: return isPreOrder ? orderreport::Reservation : orderreport::Order;
    }
}

// What was left open gets the value that goes out, so that the confirmation shows it. Names are the market's own.
void Settle(COrder& order)
{
    if (order.Cond == Lm_COND::None) order.Cond = GetConditions(order.TT, order.PT).front();
    if (order.Offset == Lm_OFFSET::None) order.Offset = Lm_OFFSET::New;
    if (order.UseGTD && order.PT == Lm_PT::Limit) order.PT = Lm_PT::LongLasting;
    if (order.TT == Lm_TT::FixedPrice) order.PT = Lm_PT::Limit;
    if (!HasLimit(order)) order.Price = 0; // which he may have entered before
    if (order.TT != Lm_TT::Emerging) order.EmergeBroker.clear();
    if (order.TT != Lm_TT::Overseas) order.SettleCurrency.clear();
    const auto [first, second] = COrderUtil::GetLegs(order);
    order.ProdID = COrderUtil::GetOrderedSymbol(first.symbol);
    order.ProdID2 = COrderUtil::GetOrderedSymbol(second.symbol);
    if (const CStaticKey key(order.ProdID); key.IsKnown()) order.ProdName = key.GetName();
    order.ProdName2 = CStaticKey(order.ProdID2).GetName();
    if (HasTwoLegs(order.TT)) std::tie(order.BS1, order.BS2) = std::tie(first.side, second.side);
}

// An order can be cancelled even while the market data know nothing of its symbol.
CString GetTradeCode(const CString& symbol)
{
    const CString code = RvGetTradeID(symbol);
    return code.empty() ? symbol.substr(0, symbol.rfind('.')) : code;
}

LMP_ORDER ToWire(const COrder& order)
{
    const auto [first, second] = COrderUtil::GetLegs(order);
    return {.TT = order.TT,
            .code = GetTradeCode(first.symbol),
            .BS = first.side,
            .code2 = GetTradeCode(second.symbol),
            .BS2 = second.side,
            .OT = order.OT,
            .PT = order.PT,
            .Cond = order.Cond,
            .Offset = order.Offset,
            .price = CTradeFormatUtil::FormatPrice(HasLimit(order) ? order.Price : 0),
            .lot = std::max(COrderUtil::GetLotSize(order.ProdID), 1),
            .volume = order.Vol,
            .date = order.TDate == CTime() ? 0 : order.TDate.GetDate(),
            .broker = order.EmergeBroker,
            .currency = order.SettleCurrency,
            .endDate = order.PT == Lm_PT::LongLasting ? order.GTDEndDate : 0,
            .triggerPrice = order.TriggerPrice > 0 ? CTradeFormatUtil::FormatPrice(order.TriggerPrice) : "",
            .OID = order.OID,
            .orderNo = order.OrderNo,
            .isPreOrder = order.IsPreOrder,
            .current = order.Vol - order.CancelVol,
            .matched = order.MatchVol,
            .takenOff = order.ChangeVol};
}

// A refusal does not undo what an earlier run has sent: no list may take the copy back, and send it once more.
void KeepEarlierRun(const COrder& sent, COrder& refused)
{
    refused.StateWord = sent.StateWord | orderstate::NotBack;
    if (!(sent.StateWord & orderstate::Unknown)) return;
    refused.ReportFlags &= ~orderreport::Failure;
    refused.StatusDesc = text::OrderStateUnknown;
}

// The day may end while he looks. An order for the next one is not what he has confirmed.
CString FindNewOrderFault(const COrder& order)
{
    COrder now = order;
    DealMgr()->GetOrderTDate(now);
    if (now.StateWord & orderstate::Suspended) return text::TradingSuspended;
    if (now.TDate != order.TDate || (now.IsPreOrder && !order.IsPreOrder)) return text::OrderForOtherDay;
    if (const OrderCheck check = order.IsValid(); check != OrderCheck::Valid)
        return COrderUtil::OrderCheckErrorString(check, order);
    return safety::AddAdvice(DealMgr()->GetTradeSetting().m_SafeSetting.FindBreach(order));
}

std::atomic<int> lastRun = 0;

// One that still waits for the end of its loop would look as if his answer was ignored.
void HideAnsweredQuestions()
{
    for (CDialog* const dialog : GetOpenDialogs())
        if (auto* const question = dynamic_cast<COrderConfirmDlg*>(dialog); question && question->IsAnswered())
            question->ShowWindow(false);
}
} // namespace

COrderRun::COrderRun(HWND manager, const OrderArray& orders, AUTH_OPTION option, const SendWay& way,
                     bool isOnWindowsThread)
    : manager_(manager), number_(++lastRun), option_(option), owner_(isOnWindowsThread ? way.owner : nullptr),
      view_(way.view), confirm_(way.confirm), isForNow_(way.isForNow), goesOn_(way.goesOn),
      coversSales_(way.coversSales), isOnWindowsThread_(isOnWindowsThread), handOver_(way.handOver),
      onLeave_(way.onLeave)
{
    items_.reserve(orders.size()); // he may cancel thousands at once, and each is long
    for (const auto& order : orders)
        if (order) items_.emplace_back(order, *order);
}

SendResult COrderRun::Run()
{
    if (items_.empty()) return {};
    OnWindowsThread([this] {
        DealMgr()->RefreshTradeSetting();
        TakeLogin();
        mustAsk_ = MustAsk();
        if (!mustAsk_) TellSent();
        HoldQuotes();
    });
    AwaitQuotes();
    OnWindowsThread([this] {
        Begin();
        ReleaseQuotes();
    });
    if (isDeclined_) return {};
    if (!goesOn_) WaitFor({following_.GetEnded()}, kForever);
    else if (!IsAnswered()) return {.answered = answered_};
    following_.Stop(kForever); // the program ends: it waits for nothing any more
    const auto count = [this](LmOrderAnswer::Outcome outcome) {
        return static_cast<int>(
            std::ranges::count(items_, outcome, [](const Item& item) { return item.answer.outcome; }));
    };
    const CString trouble = DescribeTroubles();
    if (!goesOn_) OnWindowsThread([&] { ShowTrouble(trouble); });
    return {.accepted = count(Accepted), .unknown = count(Unknown), .trouble = trouble};
}

CString COrderRun::FindObstacle()
{
    TakeLogin();
    Item& item = items_.front();
    if (const CString fault = FindLoginFault(item.order); !fault.empty()) return fault;
    Settle(item.order);
    item.wire = ToWire(item.order);
    Parcel parcel{.items = {&item}};
    const CString fault = FindAccountFault(item.order);
    return fault.empty() ? Prepare(parcel, GetAction(option_)) : fault;
}

// Nothing is done once the deal manager is gone.
void COrderRun::OnWindowsThread(std::function<void()> step) const
{
    SendMessage(manager_, WM_ORDERSTEP(std::move(step)));
}

// None once its window is closed, though the object may live on: nobody sees a message there. Nor once his login has
// ended while the orders were on their way: anybody may sit there, and close it.
CWnd* COrderRun::GetOwner() const
{
    const bool hasLeft = hasBegun_ && object_->GetSession() != session_;
    const bool isHis = !hasLeft && customer_ == DealMgr()->GetCustomer();
    return owner_ && owner_->GetSafeHwnd() && isHis ? owner_.get() : nullptr;
}

// --- Before the wire

// The one under which he has ordered: no later one may send it.
void COrderRun::TakeLogin()
{
    const CDealMgr& manager = *DealMgr();
    for (Item& item : items_) {
        if (item.order.TSID.empty()) item.order.TSID = manager.GetActServiceTSID();
        if (option_ == AUTH_OPTION::Cancel) item.sent = manager.GetTradeCenter().FindSent(*item.callers);
    }
    object_ = manager.GetTSObject(items_[0].order.TSID);
    session_ = object_ ? object_->GetSession() : 0;
    customer_ = manager.GetCustomer();
}

// For whoever cancels all orders: no list has them yet. Where nobody asks him, they are sent from his press on.
void COrderRun::TellSent()
{
    if (!PlacesNew()) return;
    for (Item& item : items_) {
        if (item.sent) continue;
        COrder order = item.order;
        if (!IsNew()) order.Vol = order.GetOpenVol();
        order.ResetNewOrderResData();
        Settle(order);
        item.sent = DealMgr()->GetTradeCenter().AddSent(order, view_);
        if (!IsNew()) item.sent->replaced = GetServerName(item.order);
    }
}

// No page may show what he orders from a list, and a line that has just come back has still to tell all prices.
void COrderRun::HoldQuotes()
{
    const bool hasNewPrice = PlacesNew() || option_ == AUTH_OPTION::ChangePrice;
    if (!hasNewPrice || !StockMgr()) return;
    pressDelay_ = GetInputDelay();
    for (const Item& item : items_) {
        const CString& symbol = item.order.ProdID;
        const SymbolPtr known = CMarket::Get().Find(symbol);
        const bool willCome = known && !CMarket::Get().IsClosed(*known);
        const bool isNeeded = safety::NeedsMarketPrice(DealMgr()->GetTradeSetting().m_SafeSetting, item.order);
        if (isNeeded && willCome && StockMgr()->AddPoolStockKey(symbol)) quoted_.push_back(symbol);
    }
}

// One that does not come is a matter of his limits. A dialog that he opens meanwhile holds the wait up until he closes
// it, and by then the order is no longer what he has just clicked. Neither is it when his click has waited for the
// program.
void COrderRun::AwaitQuotes()
{
    constexpr int kPatience = 3'000, kLook = 50, kLate = 5'000;
    const std::int64_t start = GetTickCount();
    while (GetTickCount() - start < kPatience && CMarket::Get().IsAlive()) {
        if (std::ranges::all_of(quoted_, HasCurrentQuote)) break;
        WaitFor({}, kLook);
    }
    isLate_ = pressDelay_ + GetTickCount() - start > kLate;
}

void COrderRun::ReleaseQuotes()
{
    for (const CString& symbol : std::exchange(quoted_, {}))
        if (StockMgr()) StockMgr()->DelPoolStockKey(symbol);
}

void COrderRun::Begin()
{
    DropTakenBack();
    if (isDeclined_) return;
    const CDealMgr& manager = *DealMgr();
    for (Item& item : items_) {
        COrder& order = item.order;
        Settle(order);
        if (option_ == AUTH_OPTION::Replace) {
            item.successor = order;
            item.successor->Vol = order.GetOpenVol();
        }
        if (COrder* const fresh = IsNew() ? &order : item.successor ? &*item.successor : nullptr) {
            fresh->ResetNewOrderResData();
            manager.GetOrderTDate(*fresh);
        }
        item.wire = ToWire(order);
        if (item.successor) item.successorWire = ToWire(*item.successor);
    }
    if (!Admit()) Report();
    else if (mustAsk_) Ask();
    else Leave();
}

// While they awaited their quotes, he has cancelled all, or their keeper has ended them.
void COrderRun::DropTakenBack()
{
    if (!PlacesNew()) return;
    const bool areKept = handOver_ && !handOver_();
    if (handOver_) TakeLogin(); // until now they were not on their way
    std::erase_if(items_, [this, areKept](Item& item) {
        if (areKept && item.sent) item.sent->isUnwanted = true;
        return IsTakenBack(item) || areKept;
    });
    isDeclined_ = items_.empty();
}

// Nothing leaves behind a press that has taken it back. It has not failed either, and only its list says so.
bool COrderRun::IsTakenBack(Item& item) const
{
    if (!item.sent || !item.sent->isUnwanted) return false;
    item.sent->answered.SetEvent();
    if (IsNew()) item.callers->StatusDesc = text::OrderTakenBack;
    return true;
}

bool COrderRun::Admit()
{
    bool isAdmitted = true;
    std::set<const COrder*> known;
    for (Item& item : items_) {
        const bool isRepeated = !known.insert(item.callers.get()).second;
        item.answer.message = isRepeated ? CString(text::CheckSentBefore) : FindFault(item);
        isAdmitted &= item.answer.message.empty();
    }
    return isAdmitted;
}

// Another customer may have come to trade meanwhile, in whichever window.
CString COrderRun::FindLoginFault(const COrder& order) const
{
    if (!object_ || object_->GetState() != TradeState::Ready) return text::CheckNotLoggedIn;
    const std::vector<AccInfo> accounts = object_->GetAccounts();
    const bool isOthers = !order.DealAcc.empty() && std::ranges::count(accounts, order.DealAcc, &AccInfo::tradeID) == 0;
    if (isOthers) return text::CheckOtherCustomer;
    return object_->GetSession() == session_ ? CString() : CString(text::CheckNewLogin);
}

CString COrderRun::FindFault(const Item& item) const
{
    const COrder& order = item.order;
    if (const CString fault = FindLoginFault(order); !fault.empty()) return fault;
    if (isLate_) return text::OrderWaitedTooLong;
    if (option_ == AUTH_OPTION::New && item.callers->StateWord & orderstate::Sent) return text::CheckSentBefore;
    if (IsNew() && MayHaveBoughtBack(order)) return text::CheckHeldHasChanged;
    if (order.IsPreOrder && (isForNow_ || (IsNew() && !mustAsk_ && IsUnawares(order)))) return text::OrderForOtherDay;
    CString fault = IsNew() ? FindNewOrderFault(order) : AwaitsName(item) ? CString() : FindChangeFault(order);
    if (fault.empty() && item.successor) fault = FindNewOrderFault(*item.successor);
    return fault.empty() ? FindAccountFault(order) : fault;
}

// What he has sold first he may have bought back elsewhere since he took it from a list. Nobody refuses this purchase
// then, as the server does with all else that closes more than there is.
bool COrderRun::MayHaveBoughtBack(const COrder& order) const
{
    const bool buysBack =
        GetAccountKind(order.TT) == AccountKind::Securities && order.BS == Lm_BS::Buy && order.OT == Lm_OT::Cash;
    if (order.HeldAt == 0 || !buysBack) return false;
    const CTradeCenter& center = DealMgr()->GetTradeCenter();
    const int own = items_[0].sent ? items_[0].sent->order->SentNumber : CTradeCenter::kAll;
    return center.MayBeClosed(order.DealAcc, order.ProdID, order.HeldAt, own);
}

CString COrderRun::FindAccountFault(const COrder& order) const
{
    const ITSConfig& config = object_->GetConfig();
    if (!(DealKindToMarketMask(GetDealType(order.TT)) & config.GetSupportTrade())) return text::CheckNotOffered;
    const std::optional<AccInfo> account = object_->FindAccount(GetAccountKind(order.TT), order.DealAcc);
    if (!account || order.TSID != config.GetID()) return text::CheckNoAccount;
    if (!order.DealAccUI.empty() && order.DealAccUI != account->displayName) return text::CheckOtherAccount;
    if (account->mustChangePassword) return text::CheckPasswordDue;
    const bool lacksCredit = IsNew() && (IsMargin(order.OT) || IsShort(order.OT)) && account->credit == 0;
    return lacksCredit ? text::CheckNoCredit : CString();
}

// Whether it may still be changed is left to the server: a list's flags are older than its knowledge.
CString COrderRun::FindChangeFault(const COrder& order) const
{
    if (IsSubscription(option_)) return order.ProdID.empty() ? text::CheckUnknownSymbol : CString();
    if (order.OID.empty() && order.OrderNo.empty()) return text::CheckNotAtServer;
    if (option_ == AUTH_OPTION::Cancel) return {};
    const CTradeCenter& center = DealMgr()->GetTradeCenter();
    COrder now = order; // it may have been filled or reduced since he saw it
    center.Renew(now);
    if (now.GetOpenVol() <= 0) return text::CheckNothingLeft;
    if (center.IsChanging(order)) return text::CheckMustWait;
    if (option_ == AUTH_OPTION::KeepAfterAll)
        return order.TT == Lm_TT::Overseas ? CString() : CString(text::CheckNotOffered);
    // Once it is cancelled, nothing replaces it.
    if (option_ == AUTH_OPTION::Replace && now.GetOpenVol() < order.GetOpenVol()) return text::CheckLessLeft;
    if (option_ == AUTH_OPTION::ChangeVolume) {
        if (order.ChangeVol <= 0 || order.ChangeVol > now.GetOpenVol()) return text::CheckWrongReduction;
        const bool isWhole = order.ChangeVol % GetReductionUnit(order) == 0;
        return COrderUtil::OrderCheckErrorString(isWhole ? OrderCheck::Valid : OrderCheck::Fraction, order);
    }
    // A change in Hong Kong tells the server a price, and no kind of price.
    const bool needsPrice = option_ == AUTH_OPTION::ChangePrice && order.TT == Lm_TT::Overseas;
    if (!TakesPriceType(order.TT, order.PT) || (needsPrice && !HasOwnPrice(order.PT))) return text::CheckWrongPriceType;
    if (const OrderCheck check = order.CheckPriceValid(); check != OrderCheck::Valid)
        return COrderUtil::OrderCheckErrorString(check, order);
    return safety::AddAdvice(DealMgr()->GetTradeSetting().m_SafeSetting.FindPriceBreach(order));
}

bool COrderRun::MustAsk() const
{
    const auto isRisky = [this](const Item& item) {
        COrder order = item.order;
        DealMgr()->GetOrderTDate(order);
        return COrderUtil::BuysDerivative(order) || IsUnawares(order);
    };
    if (IsNew() && std::ranges::any_of(items_, isRisky)) return true;
    return confirm_ == SendWay::Confirm::Always || (confirm_ == SendWay::Confirm::AsSet && DealMgr()->Confirms());
}

// The session has ended since he last looked: what he takes for an order of now would wait for the next one.
bool COrderRun::IsUnawares(const COrder& order) const
{
    return owner_ && order.IsPreOrder && !DealMgr()->OrdersAhead(order);
}

void COrderRun::Ask()
{
    std::vector<COrder> shown;
    shown.reserve(items_.size());
    for (const Item& item : items_) {
        COrder& order = shown.emplace_back(item.order);
        if (item.successor) order.IsPreOrder = item.successor->IsPreOrder;
        order.DealAccUI = object_->FindAccount(GetAccountKind(order.TT), order.DealAcc)->displayName;
    }
    CWnd* const owner = GetOwner();
    if (owner_ && !owner) { // closed while the order awaited its quote
        for (Item& item : items_)
            item.answer.message = text::OrderWindowClosed;
        return Report();
    }
    isDeclined_ = true; // until he agrees
    const auto answer = [this](bool agrees) { agrees ? Leave() : TellDeclined(); };
    if (owner) COrderConfirmDlg(owner, option_, std::move(shown), goesOn_, answer).DoModal();
}

// He may mend it in his form and hand it over anew while the question still lies beneath others.
void COrderRun::TellDeclined() const
{
    OrderResults results{.option = option_, .orders = {items_[0].order}};
    results.orders[0].ReportFlags |= orderreport::Failure;
    if (option_ == AUTH_OPTION::New) SendMessage(results.orders[0].Form, WM_ORDERRESULTS(results));
}

// While he looked, he may have been logged out or have sent the same orders from another window.
void COrderRun::Leave()
{
    isDeclined_ = false;
    TellSent();
    std::vector<Item*> first;
    for (Item& item : items_) {
        const bool isCovered = coversSales_ && item.order.BS != Lm_BS::Buy;
        (isCovered ? covered_ : AwaitsName(item) ? unnamed_ : first).push_back(&item);
    }
    if (first.empty()) std::swap(first, covered_);
    if (!Admit() || !Send(GetAction(option_), first)) return Report();
    for (Item* const item : unnamed_) {
        item->sent->isUnwanted = !item->sent->answered.IsSet();
        item->isMoot = !item->sent->hasLeft;
    }
    std::erase_if(unnamed_, [](const Item* item) { return item->isMoot; }); // it waits for this press to end
    Follow();
}

// What is to go out, signed; or why it cannot.
CString COrderRun::Prepare(Parcel& parcel, LmOrderAction action) const
{
    const COrder& first = parcel.items[0]->order;
    if (const CString fault = FindLoginFault(first); !fault.empty()) return fault;
    const AccountKind market = GetAccountKind(first.TT);
    const auto account = DealMgr()->BuildRequestAccInfo(market, first.DealAcc, object_->GetConfig().GetID());
    if (!account) return text::CheckNoAccount;
    std::vector<LMP_ORDER> wires;
    for (const Item* const item : parcel.items)
        wires.push_back(item->wire);
    parcel.request = LmpRequest_Order(*object_, *account, action, wires);
    if (!parcel.request) return text::CheckNotOffered;
    const std::optional<CAInfo> certificate = object_->GetCAInfo(market, first.DealAcc);
    const bool isSigned = !certificate || !certificate->MustSign() || parcel.request->Sign(*certificate);
    return isSigned ? CString() : Format(text::OrderNotSigned, parcel.request->GetErrorText());
}

// A request for each account and market; all are signed before the first one leaves. False: none does.
bool COrderRun::Send(LmOrderAction action, const std::vector<Item*>& items)
{
    std::vector<Parcel> parcels;
    for (Item* const item : items) {
        const auto same = std::ranges::find(parcels, GetOrderAccount(item->order), [](const Parcel& one) {
            return GetOrderAccount(one.items[0]->order);
        });
        if (same != parcels.end() && TakesSeveral(action)) same->items.push_back(item);
        else parcels.push_back({.items = {item}});
    }
    CString fault;
    for (auto parcel = parcels.begin(); fault.empty() && parcel != parcels.end(); ++parcel)
        fault = Prepare(*parcel, action);
    // The program may end at any moment: it can tell of them before their keeper lets them go, and they leave last.
    if (fault.empty()) TellLeaving(items);
    if (fault.empty() && !std::exchange(hasBegun_, true)) { // else these follow what has left already
        const auto isCounted = [](const Item* item) { return !item->sent->answered.IsSet(); }; // by its own run
        unanswered_ = static_cast<int>(items_.size() - std::ranges::count_if(unnamed_, isCounted));
        DealMgr()->AddUnanswered(unanswered_);
        if (onLeave_) fault = onLeave_();
    }
    if (!fault.empty()) {
        for (Item* const item : items)
            item->answer = {.outcome = NotSent, .message = fault};
        return false;
    }
    for (const Parcel& parcel : parcels)
        parcel.request->Call();
    for (Item* const item : items) {
        const COrder& order = item->order;
        item->wasHandedOver = true;
        item->callers->StateWord |= orderstate::Sent;
        if (action == LmOrderAction::New) item->sent->hasLeft = true;
        if (IsNew() && order.IsPreOrder) DealMgr()->BeginOrderingAhead(order);
        CTradeCenter& center = DealMgr()->GetTradeCenter();
        const bool stands = !GetServerName(order).empty();
        if (stands && action == LmOrderAction::Cancel) center.BeginCancelling(order);
        else if (stands) center.BeginChanging(order);
        TradeLog.Info("Sent, option %d: %s %s %s",
                      static_cast<int>(option_),
                      order.DealAcc,
                      order.OID,
                      CTradeFormatUtil::FormatOrderString(order));
    }
    std::ranges::move(parcels, std::back_inserter(parcels_));
    return true;
}

// The program may end before their answers come.
void COrderRun::TellLeaving(const std::vector<Item*>& items)
{
    for (Item* const item : items)
        item->answer = {.outcome = Unknown, .message = DescribeSilence(*item)};
    std::vector<COrder> reports;
    for (const Item& item : items_)
        if (item.answer.outcome == Unknown) WriteAnswer(item, reports.emplace_back(item.order));
    DealMgr()->TellUntold(number_, std::move(reports));
}

// --- After it

void COrderRun::Follow()
{
    constexpr int kPatience = 1'000;
    DealMgr()->BeginAwaiting(*this);
    silence_.StartOnce(kPatience);
    following_ = CWorkerThread([this](const CEvent& stop) {
        stop_ = stop;
        CancelOnceNamed();
        Await();
        if (isForNow_) TakeBackReserved();
        if (!covered_.empty()) SendCovered();
        if (option_ == AUTH_OPTION::Replace) SendSuccessors();
        OnWindowsThread([this] { Report(); });
    });
}

// One that is answered at once needs no sign.
void COrderRun::OnSilence()
{
    isOverdue_ = true;
    DealMgr()->TellOverdue();
    if (!unnamed_.empty()) SendMessage(view_, WM_CANCELSSOON());
}

// Of one that was refused nothing is left to cancel. One whose answer was lost may stand, and he has to look.
void COrderRun::CancelOnceNamed()
{
    while (!unnamed_.empty()) {
        std::vector<CEvent> events{stop_};
        for (const Item* const item : unnamed_)
            events.push_back(item->sent->answered);
        if (WaitForAny(events) == 0) return;
        OnWindowsThread([this] {
            std::vector<Item*> named;
            std::erase_if(unnamed_, [this, &named](Item* item) {
                if (!item->sent->answered.IsSet()) return false;
                unanswered_ += std::exchange(item->sent->isUnwanted, false); // its own run left it counted
                const COrder& order = *item->sent->order;
                if (order.StateWord & orderstate::Unknown) {
                    item->answer.message = text::OrderAnswerLost;
                } else if (GetServerName(order).empty() || !CanRest(order) ||
                           DealMgr()->GetTradeCenter().HasBeenCancelled(order)) {
                    item->isMoot = true;
                } else {
                    item->order = order;
                    item->wire = ToWire(order);
                    named.push_back(item);
                }
                return true;
            });
            Send(LmOrderAction::Cancel, named);
        });
    }
}

int COrderRun::WaitFor(const std::vector<CEvent>& events, int ms) const
{
    return isOnWindowsThread_ ? WaitWithMessages(events, ms) : WaitForAny(events, ms);
}

bool COrderRun::Wait(const ITSRequest& request, std::int64_t until) const
{
    const int left = static_cast<int>(std::max<std::int64_t>(until - GetTickCount(), 0));
    return request.GetDone().IsSet() || WaitForAny({request.GetDone(), stop_}, left) == 0;
}

// Milliseconds after which he is told that an answer is missing. The server books one order after the other, and tells
// of all together. The request itself may end before.
std::int64_t COrderRun::GetPatience(const Parcel& parcel) const
{
    constexpr int kForEachOrder = 20;
    DUDObject& plugin = object_->GetPlugin();
    const bool isContract = GetAccountKind(parcel.items[0]->order.TT) == AccountKind::Futures;
    const int seconds = isContract ? plugin.GetFutureOrderExpireTime() : plugin.GetStockOrderExpireTime();
    return std::int64_t{1000} * std::max(seconds, 1) + kForEachOrder * (std::ssize(parcel.items) - 1);
}

void COrderRun::Await()
{
    const std::int64_t start = GetTickCount();
    for (const Parcel& parcel : std::exchange(parcels_, {})) {
        if (!Wait(*parcel.request, start + GetPatience(parcel))) parcel.request->Cancel();
        const ResultPtr result = parcel.request->GetResult();
        const std::vector<LmOrderAnswer> answers = LmpResult_Order(result, parcel.items.size());
        for (std::size_t i = 0; i < answers.size(); ++i) {
            if (answers[i].outcome == Unknown) continue; // as since it has left
            LmOrderAnswer& answer = parcel.items[i]->answer = answers[i];
            if (result && !result->IsGood()) answer.message = CDealMgr::XferErrorCode(*result);
            else if (!answer.errorCode.empty()) answer.message += "(" + answer.errorCode + ")";
        }
    }
}

// The session may have ended on the way, and he has meant no order for the next one.
void COrderRun::TakeBackReserved()
{
    std::vector<Item*> reserved;
    for (Item& item : items_)
        if (item.answer.outcome == Accepted && item.answer.isPreOrder) reserved.push_back(&item);
    if (reserved.empty()) return;
    OnWindowsThread([&] {
        for (Item* const item : reserved) {
            const LmOrderAnswer placed = std::exchange(item->answer, {.outcome = NotSent});
            item->wire.OID = placed.OID;
            item->wire.orderNo = placed.orderNo;
            item->wire.isPreOrder = true;
        }
        if (!stop_.IsSet()) Send(LmOrderAction::Cancel, reserved);
    });
    Await();
    for (Item* const item : reserved) {
        const CString stands = Format(text::OrderWasReserved, CTradeFormatUtil::FormatOrderString(item->order));
        const bool isGone = item->answer.outcome == Accepted;
        item->answer = {.outcome = isGone ? NotSent : Unknown,
                        .message = isGone ? CString(text::TouchedOrderTakenBack) : stands};
    }
}

// Those of today, as the server has them now, for each account of which it has accepted something.
COrderRun::Orders COrderRun::AskForOrders() const
{
    constexpr int kPatience = 10'000;
    std::map<OrderAccount, RequestPtr> lists;
    OnWindowsThread([&] {
        for (const Item& item : items_) {
            const OrderAccount account = GetOrderAccount(item.order);
            if (item.answer.outcome != Accepted || lists.contains(account)) continue;
            const RequestPtr list = lists[account] = LmpRequest_QueryAll(*object_, account.second);
            list->SetAccountInfo(object_->FindAccount(account.second, account.first).value_or(AccInfo()));
            list->Call();
        }
    });
    const std::int64_t until = GetTickCount() + kPatience;
    for (const auto& [account, list] : lists)
        Wait(*list, until);
    Orders orders;
    OnWindowsThread([&] {
        for (const auto& [account, list] : lists)
            orders[account] = LmpResult_QueryAll(list->GetResult());
    });
    return orders;
}

// What he buys has to stand there, and to be his where it cannot wait for a seller.
bool COrderRun::IsCovered() const
{
    std::vector<const Item*> urgent;
    for (const Item& item : items_) {
        if (std::ranges::count(covered_, &item) > 0) continue;
        if (item.answer.outcome != Accepted) return false;
        if (item.order.Cond != Lm_COND::ROD) urgent.push_back(&item);
    }
    constexpr int kRounds = 10, kPause = 300;
    const auto isHisLogin = [this] { return object_->GetSession() == session_; }; // else nobody tells of them
    for (int round = 0; round < kRounds && !urgent.empty() && isHisLogin(); ++round) {
        const Orders orders = AskForOrders();
        const auto find = [&orders](const Item* item) {
            const ITSResultQueryOrder& known = *orders.at(GetOrderAccount(item->order));
            const CString& name = item->answer.OID.empty() ? item->answer.orderNo : item->answer.OID;
            const auto found = std::ranges::find(known, name, GetServerName<LMP_QUERYORDER_RECORD>);
            return found == known.end() ? nullptr : &*found;
        };
        std::erase_if(urgent, [&](const Item* item) { return find(item) && find(item)->MatchVol >= item->order.Vol; });
        const auto hasEnded = [&](const Item* item) { return find(item) && !find(item)->IsWorking; };
        if (std::ranges::any_of(urgent, hasEnded)) return false;
        if (!urgent.empty()) WaitForAny({stop_}, kPause);
    }
    return urgent.empty();
}

// Without what he buys they could lose him more than he has agreed to. He may have cancelled either meanwhile, or have
// reduced what covers them.
void COrderRun::SendCovered()
{
    const bool wereBought = IsCovered();
    OnWindowsThread([&] {
        const auto isTakenOff = [this](const Item& item) {
            if (item.answer.outcome != Accepted) return false;
            COrder bought = *item.sent->order;
            WriteAnswer(item, bought); // by its name he may have changed it in a list
            const CTradeCenter& center = DealMgr()->GetTradeCenter();
            return center.IsCancelling(bought) || center.HasBeenReduced(bought);
        };
        const bool areCovered = wereBought && std::ranges::none_of(items_, isTakenOff);
        std::erase_if(covered_, [this](Item* item) { return item->isMoot = IsTakenBack(*item); });
        for (Item* const item : covered_)
            item->answer.message = text::OrderNotCovered;
        if (areCovered && !covered_.empty() && !stop_.IsSet()) Send(LmOrderAction::New, covered_);
    });
    Await();
}

// A fill may have come between his look and the cancellation. Then the rest is no longer what he agreed to.
void COrderRun::SendSuccessors()
{
    const auto orders = AskForOrders();
    std::vector<Item*> successors;
    OnWindowsThread([&] {
        for (Item& item : items_) {
            if (item.answer.outcome != Accepted || IsTakenBack(item)) continue; // then it is a mere cancellation
            const ITSResultQueryOrder& known = *orders.at(GetOrderAccount(item.order));
            const auto old = std::ranges::find(known, GetServerName(item.order), GetServerName<LMP_QUERYORDER_RECORD>);
            item.answer = {.outcome = NotSent, .message = text::OrderNotReplaced};
            const bool isAsSeen = old != known.end() && !old->IsWorking && old->MatchVol == item.order.MatchVol;
            DealMgr()->GetTradeCenter().EndCancelling(item.order, true);
            item.order = *item.successor; // of the old one nothing is left to tell
            item.wire = item.successorWire;
            if (isAsSeen) successors.push_back(&item);
        }
        if (!stop_.IsSet()) Send(LmOrderAction::New, successors);
    });
    Await();
    for (Item* const item : successors)
        if (item->answer.outcome != Accepted) item->answer.message += "\n" + CString(text::OrderOldOneCancelled);
}

bool COrderRun::IsNew(const Item& item) const
{
    return IsNew() || (item.successor && GetServerName(item.order).empty());
}

// What he wants of an order or an issue that stands, and goes on standing when that is refused. Empty: a new order was
// to come.
CString COrderRun::NameChange(const Item& item) const
{
    switch (option_) {
    case AUTH_OPTION::Cancel: return text::DeleteOrder;
    case AUTH_OPTION::ChangeVolume: return text::ChangeQuantity;
    case AUTH_OPTION::ChangePrice: return text::ChangePrice;
    case AUTH_OPTION::KeepAfterAll: return text::KeepOrderAfterAll;
    case AUTH_OPTION::Replace: return IsNew(item) ? CString() : CString(text::DeleteOrder);
    case AUTH_OPTION::Subscribe: return text::Subscribing;
    case AUTH_OPTION::Unsubscribe: return text::Unsubscribing;
    default: return {};
    }
}

CString COrderRun::DescribeSilence(const Item& item) const
{
    const CString change = NameChange(item);
    if (change.empty()) return text::OrderAnswerLost;
    const CString list = IsSubscription(option_) ? text::ListOfIssues : text::OrderReport; // which has it
    return Format(text::ChangeAnswerLost, change, list) +
           (option_ == AUTH_OPTION::Replace ? CString(text::ChangeNotReplaced) : CString());
}

void COrderRun::WriteAnswer(const Item& item, COrder& order) const
{
    const LmOrderAnswer& answer = item.answer;
    const bool isNew = IsNew(item);
    order.ErrCode = answer.errorCode;
    order.ErrMsg = answer.message;
    order.ReportFlags = GetReportFlag(isNew ? LmOrderAction::New : GetAction(option_), answer.isPreOrder);
    order.StateWord = item.order.StateWord & ~orderstate::Unknown;
    if (answer.outcome != NotSent) order.StateWord |= orderstate::Sent;
    if (answer.outcome == Unknown) order.StateWord |= orderstate::Unknown | orderstate::NotBack;
    const bool hasFailed = answer.outcome == Refused || answer.outcome == NotSent;
    if (hasFailed) order.ReportFlags |= orderreport::Failure;
    if (hasFailed && option_ == AUTH_OPTION::KeepAfterAll) // which has no flag, and the order itself has not failed
        order.ReportText1 = CString(text::KeepOrderAfterAll) + CString(text::Failed);
    if (!isNew) return;
    constexpr TextId kStates[] = {
        text::OrderWasSent, text::OrderWasRefused, text::OrderNotSent, text::OrderStateUnknown};
    order.StatusDesc = kStates[static_cast<int>(answer.outcome)];
    if (answer.outcome != Accepted) return;
    order.StateWord |= orderstate::NotBack;
    if (item.successor) {
        order.Vol = item.successor->Vol;
        order.MatchVol = order.CancelVol = 0;
    }
    order.OID = answer.OID;
    order.OrderNo = answer.orderNo;
    order.TDate = answer.TDate;
    order.IsPreOrder = answer.isPreOrder;
}

CString COrderRun::DescribeTroubles() const
{
    if (items_.empty()) return {};
    constexpr std::size_t kMostShown = 5;
    constexpr TextId kOfNew[] = {{}, text::OrderWasRefused, text::OrderNotSent, text::OrderStateUnknown};
    constexpr TextId kOfChanges[] = {{}, text::ChangeWasRefused, text::ChangeNotSent, text::ChangeStateUnknown};
    // The same order may go to several accounts.
    const bool namesAccounts =
        std::ranges::any_of(items_, [&](const Item& item) { return item.order.DealAcc != items_[0].order.DealAcc; });
    const auto describe = [&](const COrder& order) {
        const CString words =
            IsSubscription(option_) ? order.FormatSymbolString() : CTradeFormatUtil::FormatOrderString(order);
        return namesAccounts ? words + " " + order.DealAcc : words;
    };
    std::vector<CString> troubles;
    // What may stand at the server is told first.
    for (const auto outcome : {Unknown, Refused, NotSent}) {
        for (const Item& item : items_) {
            if (item.answer.outcome != outcome || (outcome == NotSent && item.answer.message.empty())) continue;
            const CString change = NameChange(item);
            const int place = static_cast<int>(outcome);
            const CString heading = change.empty() ? CString(kOfNew[place]) : Format(kOfChanges[place], change);
            troubles.push_back(Format("%s：%s\n%s", heading, describe(item.order), item.answer.message));
        }
    }
    // The session may end while the order is on its way, and the server does not know what he has confirmed.
    for (const Item& item : items_) {
        const bool isReserved = IsNew(item) && item.answer.outcome == Accepted && item.answer.isPreOrder;
        if (isReserved && !item.order.IsPreOrder)
            troubles.push_back(Format(text::OrderWasReserved, describe(item.order)));
    }
    if (troubles.size() > kMostShown) {
        const bool areInList = !items_[0].order.BucketKey.empty();
        troubles[kMostShown] =
            Format(areInList ? text::OrderMoreInList : text::OrderMoreTroubles, troubles.size() - kMostShown);
        troubles.resize(kMostShown + 1);
    }
    const auto heldBack = std::ranges::count_if(
        items_, [](const Item& item) { return item.answer.outcome == NotSent && item.answer.message.empty(); });
    const CString change = NameChange(items_[0]);
    if (heldBack > 0 && !troubles.empty())
        troubles.insert(troubles.begin(),
                        change.empty() ? Format(text::OrderNoneSent, items_.size())
                                       : Format(text::ChangeNoneSent, items_.size(), change));
    return Join(troubles, "\n\n");
}

void COrderRun::Report()
{
    silence_.Stop();
    std::erase_if(items_, [](const Item& item) { return item.isMoot; });
    OrderResults results{.option = option_,
                         .isTold = GetOwner() != nullptr,
                         .isOfFormer = customer_ != DealMgr()->GetCustomer(),
                         .run = number_};
    results.orders.reserve(items_.size());
    CTradeCenter& center = DealMgr()->GetTradeCenter();
    for (Item& item : items_) {
        // Its cancellation was for the order as it stands, and not at the price of what was to replace it.
        const bool wasToGo = option_ == AUTH_OPTION::Replace && item.wasHandedOver && !IsNew(item);
        if (const SharedOrder old = wasToGo ? center.FindOrder(item.order) : nullptr)
            std::tie(item.order.Price, item.order.PT) = std::tie(old->Price, old->PT);
        COrder& order = results.orders.emplace_back(item.order);
        WriteAnswer(item, order);
        if (item.sent && option_ != AUTH_OPTION::Cancel) {
            WriteAnswer(item, *item.sent->order);
            unanswered_ -= item.sent->hasLeft && item.sent->isUnwanted; // it is, until its cancellation is answered too
            item.sent->answeredAt = GetTickCount();
            item.sent->answered.SetEvent();
        }
        const bool isGone = !IsNew(item) && item.answer.outcome == Accepted;
        if (item.wasHandedOver && GetAction(option_) == LmOrderAction::Cancel) center.EndCancelling(item.order, isGone);
        else if (item.wasHandedOver) center.EndChanging(item.order);
        if (item.wasHandedOver || !(item.callers->StateWord & orderstate::Sent)) WriteAnswer(item, *item.callers);
        else if (option_ == AUTH_OPTION::New) KeepEarlierRun(*item.callers, order);
        if (item.answer.outcome != Accepted) TradeLog.Warn("%s %s: %s", order.DealAcc, order.ProdID, order.ErrMsg);
        const bool isUnknown = item.answer.outcome == Unknown;
        if (isUnknown) center.Doubt(order);
        // Without a report he would not see it, and send it once more. A refused change has none, and may be due to
        // what his list misses.
        const bool hasReport = LmHearsReports(order.TSID) && (IsNew(item) || item.answer.outcome == Accepted);
        const bool isUnseen = item.wasHandedOver && !hasReport;
        if (isUnknown || isUnseen)
            LmpPostNotify({.kind = LmTradeNotify::Kind::Lists,
                           .service = order.TSID,
                           .accountKind = GetAccountKind(order.TT),
                           .account = order.DealAcc,
                           .symbol = COrderUtil::GetOrderedSymbol(order.ProdID),
                           .symbol2 = COrderUtil::GetOrderedSymbol(order.ProdID2)});
    }
    DealMgr()->EndAwaiting(*this);
    DealMgr()->AddUnanswered(-unanswered_);
    results.trouble = DescribeTroubles();
    if (option_ == AUTH_OPTION::New) SendMessage(results.orders[0].Form, WM_ORDERRESULTS(results));
    const HWND program = DealMgr()->GetParent()->GetSafeHwnd();
    if (view_ != program) SendMessage(view_, WM_ORDERRESULTS(results));
    results.isTold = GetOwner() != nullptr;
    SendMessage(program, WM_ORDERRESULTS(results));
    answered_.SetEvent();
    // Else Run shows it: from here the box would hold up the sender, who has still to store what came of them.
    if (!goesOn_) return;
    PostMessage(manager_, WM_ORDERSTEP([] { DealMgr()->DropAnswered(); }));
    ShowTrouble(results.trouble);
}

// The windows' thread may be waiting for a file, and no dialog may open in there. This one lies above all others, as he
// may have turned to another window before he could see it.
void COrderRun::ShowTrouble(const CString& trouble) const
{
    if (trouble.empty()) return;
    const CWnd* const owner = GetOwner();
    if (!owner) return DealMgr()->EndUntold(number_, false); // it may have gone since the report
    PostMessage(manager_, WM_ORDERSTEP([owner = owner->GetSafeHwnd(), trouble, run = number_] {
                    HideAnsweredQuestions();
                    constexpr unsigned kKind = MB_ICONEXCLAMATION | MB_TOPMOST;
                    const bool isRead = ShowMessage(FromHandle(owner), trouble, kKind) == DialogResult::Ok;
                    if (DealMgr()) DealMgr()->EndUntold(run, isRead);
                }));
}
