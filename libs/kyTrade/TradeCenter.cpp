/*
 * Asks the active service for the data of each account, keeps the answers and tells the registered
 * windows of changes. CAccountQueries holds one query per account: Ask starts a request, its end
 * comes back to OnDone as a message with the query's place, and TakeResult of the derived class
 * stores the answer. CTradeCenter keeps the day's orders beside those sent from here and the
 * cancellations and changes under way, matched by server name. CServiceCenter keeps holdings and,
 * through an inner CAccountQueries, credit. Init comes before the first listener, whose arrival
 * starts the asking.
 */
#include "kyTrade/TradeCenter.h"

#include "LmProxy2/LmProxy.h"
#include "LmProxy2/ReportLines.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/ServerName.h"
#include "kyTrade/StockMgr2.h"
#include "resources/texts/Deal.h"

namespace
{
constexpr int kLately = 120'000; // milliseconds; after so long each list has an order, or says that it is old

// An empty symbol matches any order; otherwise either leg may match, so a spread is found under
// both of its products.
bool IsOf(const LMP_QUERYORDER_RECORD& order, const CString& symbol)
{
    return symbol.empty() || order.StockID == symbol || order.StockID2 == symbol;
}
} // namespace

CAccountQueries::CAccountQueries()
{
    On(WM_REQUESTDONE, &CAccountQueries::OnDone);
    On(WM_DEALCHANGED, &CAccountQueries::OnDealChanged);
    On(WM_LMNEWS, &CAccountQueries::OnTradeNotify);
    On(WM_REFRESHQUERY, &CAccountQueries::OnRefreshQuery);
}

bool CAccountQueries::Init(CWnd& parent, Asked when)
{
    if (!Create({.parent = &parent, .style = WS_CHILD})) return false;
    DealMgr()->AddNotifyWnd(GetSafeHwnd());
    // Without this, trade reports and general refreshes do not reach the window, and it asks only
    // after a change of session or when told to.
    if (when == Asked::AtEachReport) StockMgr()->AddNotifyWnd(GetSafeHwnd());
    OnDealChanged();
    return true;
}

bool CAccountQueries::AddNotifyWnd(HWND window)
{
    if (!windows_.Add(window)) return false;
    // The first listener sets off a query for all accounts. A window that the list refuses is not
    // counted, which keeps listeners_ in step with windows_.
    if (++listeners_ == 1) SetQueryData();
    return true;
}

bool CAccountQueries::RemoveNotifyWnd(HWND window)
{
    const bool wasThere = windows_.Remove(window);
    if (wasThere) --listeners_;
    return wasThere;
}

void CAccountQueries::SetQueryData() { Ask(AccountKind::Any, {}); }

int CAccountQueries::Find(const AccInfo& account) const
{
    const auto isIts = [&account](const Query& query) {
        return query.account.kind == account.kind && query.account.tradeID == account.tradeID;
    };
    // For an unknown account this is the size of queries_, so callers must compare it with that
    // before they use it as an index.
    return static_cast<int>(std::ranges::find_if(queries_, isIts) - queries_.begin());
}

void CAccountQueries::AskIfFailed(const AccInfo& account)
{
    const int place = Find(account);
    // A request that is already running may still bring the answer, so nothing new is started
    // beside it.
    const bool isDue = place < std::ssize(queries_) && queries_[place].hasFailed && !queries_[place].request;
    if (isDue) Ask(account.kind, account.tradeID);
}

std::int64_t CAccountQueries::GetAskedAt(const AccInfo& account) const
{
    const int place = Find(account);
    return place < std::ssize(queries_) ? queries_[place].askedAt : 0;
}

void CAccountQueries::Ask(AccountKind market, const CString& account)
{
    using enum AccountKind;
    if (!DealMgr() || !DealMgr()->IsLoggedIn() || !IsWanted()) return;
    if (market == Any) {
        for (const AccountKind each : {Securities, Futures, HongKong})
            Ask(each, account);
        return;
    }
    for (const AccInfo& known : DealMgr()->GetAccounts(market)) {
        if (!account.empty() && known.tradeID != account) continue;
        const int place = Find(known);
        if (place == std::ssize(queries_)) queries_.emplace_back();
        queries_[place].account = known;
        // The running request may have been answered before the event that led here, so it is not
        // relied on: the mark makes OnDone start another. Several calls meanwhile still lead to
        // one further request only.
        if (queries_[place].request) queries_[place].isWantedAgain = true;
        else Start(place);
    }
}

void CAccountQueries::Start(int place)
{
    Query& query = queries_[place];
    query.isWantedAgain = false;
    query.request = MakeRequest(*DealMgr()->GetTSObject(), query.account.kind);
    // A class returns null for a market that it does not ask about; its query then stays without a
    // request, and no answer follows.
    if (!query.request) return;
    query.request->SetAccountInfo(query.account);
    // The place is all that the final message carries. It stays valid because queries_ only grows,
    // until OnDealChanged replaces it as a whole.
    query.request->Call(GetSafeHwnd(), place);
}

void CAccountQueries::DropAnswer(AccountKind market, const CString& account)
{
    for (Query& query : queries_)
        if (query.request && query.account.kind == market && query.account.tradeID == account)
            std::exchange(query.request, {})->Cancel();
}

void CAccountQueries::OnDone(int place)
{
    // A late message may name a place that is gone, a query whose request was dropped, or one
    // where a newer request is still running. None of these has a result to take.
    if (place >= std::ssize(queries_) || !queries_[place].request || queries_[place].request->IsRunning()) return;
    // A copy, since Start changes the query and listeners told by TakeResult may change the list.
    // It also keeps the finished request at hand.
    const Query done = queries_[place];
    const ResultPtr result = done.request->GetResult();
    const bool hasFailed = !result || !result->IsGood();
    queries_[place].request.reset();
    queries_[place].hasFailed = hasFailed;
    if (!hasFailed) queries_[place].askedAt = result->askedAt;
    // One retry at once: a failure after a good answer starts a second request, but if that fails
    // too, done.hasFailed is already set and the asking rests until somebody calls for it.
    const bool isWorthAnother = hasFailed && !done.hasFailed;
    // Started before the listeners are told, so an AskIfFailed from one of them finds the request
    // running and adds none.
    if ((done.isWantedAgain || isWorthAnother) && DealMgr()->IsLoggedIn()) Start(place);
    TakeResult(done.account, result);
}

void CAccountQueries::OnDealChanged()
{
    const std::shared_ptr<ITSObject> object = DealMgr()->IsLoggedIn() ? DealMgr()->GetTSObject() : nullptr;
    const std::pair<const ITSObject*, int> session(object.get(), object ? object->GetSession() : 0);
    // The pair differs after a new login even on the same object, because the session number is
    // part of it. Any other change of the deal manager leaves the answers alone.
    if (std::exchange(session_, session) == session) return;
    // The list is emptied before the requests are cancelled, so their late messages find no place
    // in it.
    for (const Query& query : std::exchange(queries_, {}))
        if (query.request) query.request->Cancel();
    Forget();
    SetQueryData();
}

void CAccountQueries::OnTradeNotify(const LmTradeNotify& notify)
{
    if (notify.service != DealMgr()->GetActServiceTSID() || notify.kind == LmTradeNotify::Kind::Report) return;
    // The report is noted before the asking, so that the list asked for because of it need not
    // count as older than the report.
    OnReport(notify);
    Ask(notify.kind == LmTradeNotify::Kind::Connection ? AccountKind::Any : notify.accountKind, notify.account);
}

// What one list asks for at his click is its own.
void CAccountQueries::OnRefreshQuery(HWND sender, AccountKind market)
{
    if (sender == HWND()) Ask(market, {});
}

// --- Orders and fills

RequestPtr CTradeCenter::MakeRequest(ITSObject& object, AccountKind market) const
{
    return LmpRequest_QueryAll(object, market);
}

void CTradeCenter::TakeResult(const AccInfo& account, const ResultPtr& result)
{
    const std::pair key(account.kind, account.tradeID);
    const bool isKnown = static_cast<bool>(LmpResult_QueryAll(result));
    // Only the first failure since the last good list is announced; the old list stays in days_,
    // marked by outdated_.
    if (!isKnown && !outdated_.insert(key).second) return; // they know that already
    if (isKnown) {
        NoteMissed(account, std::exchange(days_[key], result), result);
        outdated_.erase(key);
        NoteEnded(account.kind, account.tradeID, result);
        for (const LMP_QUERYORDER_RECORD& order : LmpResult_QueryAll(result)) {
            // An order that the list still shows as cancellable keeps its waiting time. For any
            // other the wait is cut to now.
            if (cancelling_.empty() || CanCancel(order)) continue;
            const auto known = cancelling_.find({account.kind, account.tradeID, GetServerName(order)});
            if (known != cancelling_.end()) known->second.until = GetTickCount(); // once it can be again, he may
        }
    }
    windows_.Send(WM_DEALSCHANGED());
}

// While a line of reports is broken, only these lists tell of an order that has come from elsewhere. Those that were
// asked for with them may lack it.
void CTradeCenter::NoteMissed(const AccInfo& account, const ResultPtr& former, const ResultPtr& day)
{
    const CString service = DealMgr()->GetActServiceTSID();
    if (!former || !LmMissesReports(service)) return;
    std::map<CString, std::int64_t> changes; // by product: what was ordered and filled meanwhile
    for (const auto& [list, sign] : {std::pair(day, 1), {former, -1}})
        for (const LMP_QUERYORDER_RECORD& order : LmpResult_QueryAll(list))
            for (const CString* const symbol : {&order.StockID, &order.StockID2})
                changes[*symbol] += sign * (std::int64_t{order.Vol} + order.MatchVol);
    changes.erase(CString()); // where there is no second leg
    std::erase_if(changes, [](const auto& change) { return change.second == 0; });
    for (const auto& [symbol, change] : changes)
        reportedAt_[{account.tradeID, symbol}] = GetTickCount();
    // With asksOnly, OnReport leaves reportedAt_ alone. Otherwise this notice, which has no
    // symbol, would be noted as a report about the whole account.
    if (!changes.empty())
        LmpPostNotify({.kind = LmTradeNotify::Kind::Lists,
                       .service = service,
                       .accountKind = account.kind,
                       .account = account.tradeID,
                       .asksOnly = true});
}

void CTradeCenter::Doubt(const COrder& order)
{
    const std::pair key(GetAccountKind(order.TT), order.DealAcc);
    // An answer still on its way may have been asked for before the doubt arose, and would clear
    // the mark in outdated_.
    DropAnswer(key.first, key.second);
    if (outdated_.insert(key).second) windows_.Send(WM_DEALSCHANGED());
}

void CTradeCenter::Forget()
{
    reportedAt_.clear();
    const bool wasOutdated = !std::exchange(outdated_, {}).empty();
    // Both maps are empty before the listeners hear of it, and they hear nothing if there was
    // nothing to lose. Sent orders and cancellations are kept.
    if (!std::exchange(days_, {}).empty() || wasOutdated) windows_.Send(WM_DEALSCHANGED());
}

SharedOrders CTradeCenter::GetOrders(const CString& wanted, const CString& account) const
{
    const CString symbol = COrderUtil::GetOrderedSymbol(wanted);
    SharedOrders found;
    for (const auto& [whose, day] : days_) {
        if (!account.empty() && whose.second != account) continue;
        for (const LMP_QUERYORDER_RECORD& order : LmpResult_QueryAll(day))
            if (IsOf(order, symbol)) found.emplace_back(day, &order);
    }
    return found;
}

// Without a list of all: thousands may be looked for at once.
SharedOrder CTradeCenter::FindOrder(const COrder& order) const
{
    const CString& name = GetServerName(order);
    const CString symbol = COrderUtil::GetOrderedSymbol(order.ProdID);
    for (const auto& [whose, day] : days_) {
        if (!order.DealAcc.empty() && whose.second != order.DealAcc) continue;
        for (const LMP_QUERYORDER_RECORD& now : LmpResult_QueryAll(day))
            if (GetServerName(now) == name && IsOf(now, symbol)) return {day, &now};
    }
    return nullptr;
}

bool CTradeCenter::Renew(COrder& order) const
{
    const SharedOrder now = FindOrder(order);
    if (!now) return false;
    order.MatchVol = std::max(order.MatchVol, now->MatchVol); // a list may be older than his
    order.CancelVol = std::max(order.CancelVol, now->CancelVol);
    // Filled and cancelled volumes only grow, so the greater is the newer; a price may move either
    // way and is taken from the list.
    std::tie(order.Price, order.PT) = std::tie(now->Price, now->PT);
    order.AskedAt = std::max(order.AskedAt, now->AskedAt); // else a cancellation seems to be on its way
    return true;
}

bool CanCancel(const LMP_QUERYORDER_RECORD& order)
{
    return order.IsWorking && (order.ActionFlag & orderaction::Cancel) != 0;
}

std::shared_ptr<SentOrder> CTradeCenter::AddSent(const COrder& order, HWND view)
{
    ForgetOld();
    const auto copy = std::make_shared<COrder>(order);
    // The copy gets the number, not the caller's order. Numbers rise with each order, and
    // MayBeClosed uses them to tell the earlier from the later.
    copy->SentNumber = ++lastNumber_;
    return sent_[lastNumber_] = std::make_shared<SentOrder>(copy, view);
}

bool CTradeCenter::TakeBack(HWND view)
{
    bool isAny = false;
    for (const auto& [number, sent] : sent_) {
        // Only orders that have neither left nor been answered can be taken back. They are just
        // marked and stay in sent_; IsCancelling counts them from then on.
        if (sent->view != view || sent->hasLeft || sent->answered.IsSet()) continue;
        isAny = sent->isUnwanted = true;
    }
    return isAny;
}

// IOC and FOK orders fill at once or lapse, so after they have left nothing of them waits to be
// cancelled.
bool CanRest(const COrder& order) { return order.Cond != Lm_COND::IOC && order.Cond != Lm_COND::FOK; }

// What is past counts nowhere any more, and only takes room: it goes when he orders or cancels, all at once, and at
// most every two minutes. So thousands that leave together do not each look through all others.
void CTradeCenter::ForgetOld()
{
    const std::int64_t now = GetTickCount();
    if (now - forgotAt_ < kLately) return;
    forgotAt_ = now;
    std::erase_if(sent_, [this](const auto& each) { return IsPast(*each.second); });
    // A cancellation accepted at 1,000,000 has its until at 1,005,000 and goes once the clock is
    // past 1,125,000. Entries in changing_ have no such end; they wait for EndChanging.
    std::erase_if(cancelling_, [now](const auto& each) { return each.second.until < now - kLately; });
    std::erase_if(reduced_, [now](const auto& each) { return each.second < now - kLately; });
}

// Its answer came long ago, or nothing is left to cancel: should the exchange keep it all the same, a list tells.
bool CTradeCenter::IsPast(const SentOrder& sent) const
{
    if (!sent.answered.IsSet()) return false;
    const bool isOld = sent.answeredAt < GetTickCount() - kLately;
    return isOld || GetServerName(*sent.order).empty() || GetCancellation(*sent.order).isAccepted;
}

OrderArray CTradeCenter::ListSent(const CString& account, const std::set<CString>& listed) const
{
    OrderArray orders = CollectSent(account, listed);
    std::erase_if(orders, [this](const auto& order) { return !CanTakeBack(*order); });
    return orders;
}

void CTradeCenter::NoteEnded(AccountKind market, const CString& account, const ResultPtr& list)
{
    std::map<CString, SentOrder*> open; // by their names
    for (const auto& [number, sent] : sent_) {
        const COrder& order = *sent->order;
        const bool isOfList = order.DealAcc == account && GetAccountKind(order.TT) == market;
        if (isOfList && !sent->hasEnded && !GetServerName(order).empty()) open[GetServerName(order)] = sent.get();
    }
    // The names are gathered first so that a list of any length is gone through once, and not at
    // all when nothing is open.
    if (open.empty()) return;
    for (const LMP_QUERYORDER_RECORD& order : LmpResult_QueryAll(list))
        if (const auto known = open.find(GetServerName(order)); known != open.end())
            known->second->hasEnded = !order.IsWorking;
}

OrderArray CTradeCenter::CollectSent(const CString& account, const std::set<CString>& listed) const
{
    OrderArray orders;
    for (const auto& [number, sent] : sent_) {
        const CString& name = GetServerName(*sent->order);
        // Orders without a server name cannot be matched with the list and therefore count as
        // unlisted. Unlike in GetOrders, an empty account does not stand for all here.
        const bool isListed = !name.empty() && listed.contains(name);
        if (sent->order->DealAcc == account && !isListed && !IsPast(*sent)) orders.push_back(sent->order);
    }
    return orders;
}

OrderArray CTradeCenter::ListUnlisted(const CString& account, const CString& symbol) const
{
    std::set<CString> listed;
    for (const auto& order : GetOrders({}, account))
        listed.insert(GetServerName(*order));
    OrderArray orders = CollectSent(account, listed);
    std::erase_if(orders, [&symbol](const auto& order) { return !COrderUtil::HasLeg(*order, symbol); });
    return orders;
}

// What a report tells, the day's list may not have yet, nor the one from which he closes the position.
bool CTradeCenter::MayBeClosed(const CString& account, const CString& symbol, std::int64_t askedAt, int number) const
{
    const CString product = COrderUtil::GetOrderedSymbol(symbol);
    // A report without a symbol is stored under the account alone, and one without either under
    // two empty strings; both concern this product too.
    const std::pair<CString, CString> concerned[] = {{}, {account, {}}, {account, product}};
    const bool isOld = std::ranges::any_of(concerned, [this, askedAt](const auto& which) {
        const auto last = reportedAt_.find(which);
        return last != reportedAt_.end() && askedAt < last->second;
    });
    const auto isNewer = [this, askedAt, number](const auto& order) {
        const SentOrder& sent = *FindSent(*order);
        // Only orders sent before this one count, so it is not held up by itself. One answered in
        // the very tick of the asking is taken as newer: for a list asked for at 5,000, an answer
        // at 5,000 may be missing and one at 4,999 is not.
        return order->SentNumber < number && (!sent.answered.IsSet() || sent.answeredAt >= askedAt);
    };
    return askedAt <= 0 || isOld || std::ranges::any_of(ListUnlisted(account, product), isNewer);
}

void CTradeCenter::OnReport(const LmTradeNotify& notify)
{
    isAlone_ = notify.asksOnly;
    if (isAlone_) return;
    reportedAt_[{notify.account, notify.symbol}] = GetTickCount();
    if (!notify.symbol2.empty()) reportedAt_[{notify.account, notify.symbol2}] = GetTickCount();
}

OrderArray CTradeCenter::ListToCancel(OrderArray orders) const
{
    std::set<OrderKey> chosen;
    for (const auto& order : orders)
        chosen.insert(GetKey(*order));
    for (const auto& [number, sent] : sent_) {
        const COrder& fresh = *sent->order;
        // A replacement on its way has no listed order yet, only the name of the one that it
        // replaces. If that one is to be cancelled, the replacement must go as well, or it would
        // live on.
        const bool isOnItsWay = !sent->replaced.empty() && !sent->answered.IsSet() && CanTakeBack(fresh);
        const bool isMeant = isOnItsWay && chosen.contains({GetAccountKind(fresh.TT), fresh.DealAcc, sent->replaced});
        if (isMeant && std::ranges::count(orders, sent->order) == 0) orders.push_back(sent->order);
    }
    // Comes last, so that it also drops added replacements whose cancellation is already under
    // way.
    std::erase_if(orders, [this](const auto& order) { return IsCancelling(*order); });
    return orders;
}

bool CTradeCenter::CanTakeBack(const COrder& order) const
{
    // The order must still be in sent_, as those from CollectSent are.
    const auto sent = FindSent(order);
    return !sent->hasEnded && (CanRest(order) || !sent->hasLeft);
}

std::shared_ptr<SentOrder> CTradeCenter::FindSent(const COrder& order) const
{
    const auto found = sent_.find(order.SentNumber);
    // Null for an order that did not go out through AddSent, or that ForgetOld has removed since.
    return found == sent_.end() ? nullptr : found->second;
}

CTradeCenter::OrderKey CTradeCenter::GetKey(const COrder& order)
{
    return {GetAccountKind(order.TT), order.DealAcc, GetServerName(order)};
}

CTradeCenter::Cancellation CTradeCenter::GetCancellation(const COrder& order) const
{
    const auto known = cancelling_.find(GetKey(order));
    // An order without a cancellation gets the default values, which spares the callers a check.
    return known == cancelling_.end() ? Cancellation() : known->second;
}

bool CTradeCenter::IsCancelling(const COrder& order) const
{
    const auto sent = FindSent(order);
    return (sent && sent->isUnwanted) || MissesCancellation(order) || GetTickCount() < GetCancellation(order).until;
}

bool CTradeCenter::MissesCancellation(const COrder& order) const
{
    const std::int64_t acceptedAt = GetCancellation(order).acceptedAt;
    // Accepted at 500,000, a cancellation is missing from an order asked for at 499,000 until the
    // clock reaches 620,000, but not from one asked for at 500,001.
    return order.AskedAt <= acceptedAt && acceptedAt > GetTickCount() - kLately;
}

bool CTradeCenter::IsChanging(const COrder& order) const
{
    return changing_.contains(GetKey(order)) || IsCancelling(order);
}

CString CTradeCenter::DescribeChange(const COrder& order) const
{
    if (!order.IsWorking) return {};
    // A cancellation takes precedence over a change. The text goes as soon as a newer list has the
    // order, even if IsCancelling still holds for some seconds.
    if (MissesCancellation(order)) return text::OrderCancelling;
    return changing_.contains(GetKey(order)) ? CString(text::OrderChanging) : CString();
}

bool CTradeCenter::HasBeenCancelled(const COrder& order) const
{
    // Stays true for two minutes beyond until, and so after a refusal too, where until is the time
    // of the refusal.
    return GetCancellation(order).until > GetTickCount() - kLately;
}

void CTradeCenter::BeginCancelling(const COrder& order)
{
    ForgetOld();
    cancelling_[GetKey(order)] = {.until = kUnanswered, .acceptedAt = kUnanswered};
}

// What the brokerage has accepted, the exchange may yet refuse.
void CTradeCenter::EndCancelling(const COrder& order, bool isAccepted)
{
    constexpr int kPatience = 5'000;
    const auto known = cancelling_.find(GetKey(order));
    const std::int64_t now = GetTickCount();
    // Accepted at 10,000, the order counts as being cancelled until 15,000; refused then, it is
    // free again at once. Without a BeginCancelling nothing is stored.
    if (known != cancelling_.end())
        known->second = {now + (isAccepted ? kPatience : 0), isAccepted, isAccepted ? now : kNever};
}

bool CTradeCenter::HasBeenReduced(const COrder& order) const
{
    const auto known = reduced_.find(GetKey(order));
    return known != reduced_.end() && known->second > GetTickCount() - kLately;
}

void CTradeCenter::BeginChanging(const COrder& order)
{
    changing_.insert(GetKey(order));
    // Noted when the change is asked for, not when it is answered; EndChanging leaves it, and it
    // counts for two minutes.
    if (order.ChangeVol > 0) reduced_[GetKey(order)] = GetTickCount();
}

void CTradeCenter::EndChanging(const COrder& order)
{
    if (changing_.erase(GetKey(order)) > 0) windows_.Send(WM_DEALSCHANGED()); // who waits for it may go on
}

std::vector<LMP_QUERYMATCH_RECORD> ListFills(const LMP_QUERYORDER_RECORD& order)
{
    // An order with a filled volume but no single fills gets one that stands for all: 3 filled at
    // an average of 101.5 become one fill of 3 at 101.5, at the time of the last change.
    if (!order.Fills.empty() || order.MatchVol == 0) return order.Fills;
    LMP_QUERYMATCH_RECORD all{order, order.OrderNo, order.OID, {}, order.MatchVol, order.AvgPrice};
    all.TDate = order.TDate;
    all.Time = order.ChangeTime;
    return {all};
}

// --- Holdings

RequestPtr CServiceCenter::MakeRequest(ITSObject& object, AccountKind market) const
{
    return market == AccountKind::Futures ? nullptr : LmpRequest_QueryHolding(object, market);
}

void CServiceCenter::TakeResult(const AccInfo& account, const ResultPtr& result)
{
    const LmList<ITSResultHolding> holdings = LmpResult_QueryHolding(result);
    // After a failure the former holdings stay, and the message tells the listeners by its last
    // value that no new ones came.
    if (holdings) holdings_[{account.kind, account.tradeID}] = holdings;
    windows_.Send(WM_HOLDINGSREADY(account.kind, account.tradeID, static_cast<bool>(holdings)));
}

void CServiceCenter::Forget()
{
    // The map is already empty here, so a listener that calls GetQueryData at once gets nothing
    // old.
    for (const auto& [account, holdings] : std::exchange(holdings_, {}))
        windows_.Send(WM_HOLDINGSREADY(account.first, account.second, false));
}

std::optional<LMP_HOLDING_RECORD> CServiceCenter::GetQueryData(const AccInfo& account, const CString& symbol) const
{
    const auto holdings = holdings_.find({account.kind, account.tradeID});
    // No value means that the account's holdings are not known. If they are known without this
    // symbol, the caller gets a record with only the symbol and its lot size, which means that
    // nothing is held.
    if (holdings == holdings_.end()) return std::nullopt;
    const auto found = std::ranges::find(*holdings->second, symbol, &LMP_HOLDING_RECORD::StockID);
    if (found != holdings->second.end()) return *found;
    LMP_HOLDING_RECORD nothing{{.StockID = symbol}};
    nothing.LotShares = COrderUtil::GetLotSize(symbol);
    return nothing;
}

// --- Credit

class CServiceCenter::CCredits : public CAccountQueries
{
public:
    // The listeners are those of the CServiceCenter, so its windows get WM_CREDITREADY without
    // registering a second time.
    explicit CCredits(CNotifyWndList& listeners) : told_(listeners) {}
    using CAccountQueries::Ask;

    std::map<CString, CreditAmount> amounts;

private:
    RequestPtr MakeRequest(ITSObject& object, AccountKind market) const override
    {
        constexpr TSCommandID kQuota{2, 20};
        return market == AccountKind::Securities ? LmpRequest(object, {.id = kQuota, .rows = {{}}}) : nullptr;
    }

    void TakeResult(const AccInfo& account, const ResultPtr& result) override
    {
        // A failed answer is treated like one without a row: the amount known before stays, and
        // the listeners get false.
        const CXmlNode row = result && result->IsGood() ? result->GetData().SelectSingleNode("Row") : CXmlNode();
        const auto read = [&row](const char* name) { return ToDouble(row.GetAttribute(name)); };
        if (row) amounts[account.tradeID] = {read("Balance"), read("Used"), read("Available")};
        told_.Send(WM_CREDITREADY(account.tradeID, static_cast<bool>(row)));
    }

    void Forget() override
    {
        for (const auto& [account, amount] : std::exchange(amounts, {}))
            told_.Send(WM_CREDITREADY(account, false));
    }

    CNotifyWndList& told_;
};

CServiceCenter::CServiceCenter() = default;
// Defined here because destroying credits_ needs the whole of CCredits, which is only known in
// this place.
CServiceCenter::~CServiceCenter() = default;

void CServiceCenter::QueryCreditAmount(const CString& account)
{
    if (credits_) return credits_->Ask(AccountKind::Securities, account);
    credits_ = std::make_unique<CCredits>(windows_);
    // This window becomes the first listener, and that alone starts the query. Later calls go to
    // Ask and concern just their account. With AtEachLogin, trade reports start no credit queries.
    if (credits_->Init(*this, Asked::AtEachLogin)) credits_->AddNotifyWnd(GetSafeHwnd()); // which asks for all
}

std::optional<CreditAmount> CServiceCenter::GetCreditAmount(const CString& account) const
{
    const bool isKnown = credits_ && credits_->amounts.contains(account);
    return isKnown ? std::optional(credits_->amounts.at(account)) : std::nullopt;
}
