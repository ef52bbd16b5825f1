// Whose orders are shown, and how they stay up to date.
#include "KYLog/KYLog.h"
#include "LmProxy2/TradeNotify.h"
#include "base/LoginInfo.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeCenter.h"
#include "resources/pictures/TradeReports.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/TradeReports.h"
#include "services/KywMgr.h"
#include "trade/TradeNotices.h"
#include "trade/reports/TradeReportCore.h"
#include "trade/views/ViewBase.h"
#include "ui/Seen.h"

namespace
{
constexpr int kBlink = 1'000;

AccountKind GetMarketAt(int place) { return static_cast<AccountKind>(place + 1); }

bool IsOfMarket(const AccInfo& account, AccountKind market)
{
    return account.kind == market || account.kind == AccountKind::Any;
}
} // namespace

// --- Accounts

void CTradeReportCore::OnDealChanged()
{
    if (std::exchange(login_, DescribeTradeLogin()) != login_) Reload();
}

// He stays with his account, if it is still there, also when a new password has ended the login for a moment.
void CTradeReportCore::Reload()
{
    login_ = DescribeTradeLogin();
    accounts_ = login_.empty() ? std::vector<AccInfo>() : DealMgr()->GetAccounts();
    pending_.clear();
    ShowPendingMark();
    accountBox_.ResetContent();
    for (const AccInfo& account : accounts_)
        accountBox_.AddString(account.displayName);
    for (CButton* const button : {&query_, &select_, &delete_})
        button->EnableWindow(!accounts_.empty());
    if (!SelectAccount(market_, {})) ShowAccount(accounts_.empty() ? -1 : 0);
}

bool CTradeReportCore::HasMarket(int place) const
{
    return std::ranges::any_of(accounts_,
                               [place](const AccInfo& account) { return IsOfMarket(account, GetMarketAt(place)); });
}

std::optional<AccInfo> CTradeReportCore::GetSelectedAccount() const
{
    const int place = accountBox_.GetCurSel();
    return place >= 0 && place < std::ssize(accounts_) ? std::optional(accounts_[place]) : std::nullopt;
}

bool CTradeReportCore::SelectAccount(AccountKind market, const CString& tradeID)
{
    const auto find = [&](const CString& wanted) {
        return std::ranges::find_if(accounts_, [&](const AccInfo& account) {
            return IsOfMarket(account, market) && account.tradeID == wanted;
        });
    };
    auto found = find(tradeID.empty() ? lastShown_[market] : tradeID);
    if (found == accounts_.end() && tradeID.empty()) found = find(DealMgr()->GetAccountOf(place_, market));
    if (found == accounts_.end() && tradeID.empty())
        found = find(DealMgr()->GetLastAccount(market).value_or(AccInfo()).tradeID);
    if (found == accounts_.end()) return false;
    if (found->kind == AccountKind::Any && std::exchange(market_, market) != market) OnMarketChanged();
    ShowAccount(static_cast<int>(found - accounts_.begin()));
    return true;
}

void CTradeReportCore::OnAccountChosen()
{
    ShowAccount(accountBox_.GetCurSel());
    if (const auto account = GetSelectedAccount()) DealMgr()->KeepAccountOf(place_, market_, account->tradeID);
}

// The rows of one account never stand under the name of another, and only an answer tells of a day without orders.
void CTradeReportCore::ShowAccount(int place)
{
    requests_.CancelAll();
    accountBox_.SetCurSel(place);
    const std::optional<AccInfo> account = GetSelectedAccount();
    if (account && account->kind != AccountKind::Any && std::exchange(market_, account->kind) != account->kind)
        OnMarketChanged();
    const Account shown = account ? Account{market_, account->tradeID} : Account{};
    if (account) lastShown_[market_] = account->tradeID;
    if (std::exchange(shown_, shown) != shown)
        for (const List* const list : {&orders_, &fills_})
            TellOfChange(list->report);
    std::erase(pending_, shown_);
    ShowPendingMark();
    for (int each = 0; each < std::ssize(markets_); ++each)
        markets_[each].SetCheck(GetMarketAt(each) == market_);
    for (List* const list : {&orders_, &fills_}) {
        list->rows.Clear();
        list->report.GetPaintManager().noItemsText.clear();
    }
    BuildLists();
    Layout();
    if (!account) return status_.SetWindowText(login_.empty() ? text::CheckNotLoggedIn : text::QueryNoAccounts);
    status_.SetWindowText(text::DetailAsking);
    StartQuery();
}

void CTradeReportCore::OnMarketButton(int place)
{
    if (GetMarketAt(place) != market_) SelectAccount(GetMarketAt(place), {});
}

// --- Asking

void CTradeReportCore::OnQueryButton()
{
    requests_.CancelAll();
    for (List* const list : {&orders_, &fills_})
        list->rows.ForgetMarks();
    StartQuery();
    if (!IsQuerying()) return;
    status_.SetWindowText(text::DetailAsking);
    PostMessage(StockMgr()->GetSafeHwnd(), WM_REFRESHQUERY(GetSafeHwnd(), market_));
}

// While one query runs, all wishes for another become one.
void CTradeReportCore::StartQuery()
{
    constexpr int kNextLook = 300;
    isOutdated_ = true;
    const std::shared_ptr<ITSObject> object = DealMgr() ? DealMgr()->GetTSObject() : nullptr;
    if (IsQuerying() || !object || !GetSelectedAccount() || !DealMgr()->IsLoggedIn()) return;
    if (DealMgr()->bDelayQuery) return delay_.StartOnce(kNextLook);
    isOutdated_ = false;
    orders_.failure = fills_.failure = {};
    if (IsShown(orders_)) Ask(*object, orders_);
    if (IsShown(fills_)) Ask(*object, fills_);
}

void CTradeReportCore::Ask(ITSObject& object, List& list)
{
    constexpr int kPatience = 60;
    const RequestPtr request =
        &list == &orders_ ? LmpRequest_QueryAll(object, market_) : LmpRequest_QueryMatch(object, market_);
    LMP_ACCOUNT_INFO account = *GetSelectedAccount();
    account.kind = market_;
    request->SetAccountInfo(account);
    list.report.GetPaintManager().noItemsText.clear(); // only an answer tells of a day without orders
    list.report.RedrawControl();
    requests_.Ask(request, kPatience, [this, &list](const ResultPtr& result) { OnQueryResult(list, result); });
}

// Most queries run by themselves, so a failure opens no box. The rows stay, and are called old, even when the other
// list has got its answer.
void CTradeReportCore::OnQueryResult(List& list, const ResultPtr& result)
{
    COrder blank;
    blank.SetAccount(DealMgr()->GetActServiceTSID(), GetSelectedAccount().value_or(AccInfo()));
    const int top = list.report.GetTopRow();
    const CString focusedID = list.GetFocusedID(), topID = top > 0 ? list.rows.GetRowID(top) : CString();
    const bool wasKnown = list.rows.IsKnown();
    if (list.rows.OnQueryResult(result, blank)) {
        if (&list == &orders_ && !wasKnown) knownSince_ = GetTickCount();
        DealMgr()->GetTradeCenter().NoteEnded(market_, shown_.tradeID, result);
        list.report.GetPaintManager().noItemsText = &list == &fills_            ? text::ReportNoFills
                                                    : list.rows.ShowsOpenOnly() ? text::ReportNoneOpen
                                                                                : text::ReportNoOrders;
        if (list.rows.MarkNewRows()) marksEnd_.StartOnce(3 * kBlink);
        ShowRows(list, focusedID);
        const int topNow = list.rows.FindRow(topID);
        list.report.SetTopRow(topNow < 0 ? top : topNow);
    } else {
        list.failure = Replace(DescribeFailure(result), "\n", " ");
        MainLog.Warn("The query of a day's report has failed: %s", list.failure);
    }
    const CString& failure = orders_.failure.empty() ? fills_.failure : orders_.failure;
    const CTime now = GetServices()->GetMgrKys().GetServerTime();
    if (!failure.empty()) status_.SetWindowText(Format(text::QueryFailed, failure));
    else if (!IsQuerying()) status_.SetWindowText(Format(text::QueryTime, now.Format("%H:%M:%S")));
    if (isOutdated_ && !IsQuerying()) StartQuery();
}

// The focus stays with its order, wherever that stands now, and ends with it: no key reaches another one.
void CTradeReportCore::ShowRows(List& list, const CString& focusedID)
{
    using enum CXTPReportControl::Fit;
    const auto fit = list.report.GetRowCount() > 0 ? Wider : Tight;
    list.report.SetVirtualMode(list.record, list.rows.GetRowCount());
    list.report.FitColumns(fit);
    list.report.SetFocusedRow(list.rows.FindRow(focusedID));
}

void CTradeReportCore::ClearMarks()
{
    for (List* const list : {&orders_, &fills_}) {
        list->rows.ClearMarks();
        list->report.RedrawControl();
    }
}

// --- What happens meanwhile

void CTradeReportCore::OnTradeNotify(const LmTradeNotify& notify)
{
    const CString service = DealMgr()->GetActServiceTSID();
    for (const AccInfo& account : accounts_) {
        const Account told{account.kind == AccountKind::Any ? market_ : account.kind, account.tradeID};
        const TradeRefresh refresh = MatchOrderCondition(
            notify, shows::Orders | shows::Fills | shows::Everything, service, told.market, account.tradeID);
        if (refresh == TradeRefresh::None) continue;
        if (told == shown_) StartQuery();
        else if (notify.kind != LmTradeNotify::Kind::Connection && std::ranges::count(pending_, told) == 0)
            pending_.push_back(told);
    }
    ShowPendingMark();
}

void CTradeReportCore::OnRefreshQuery(HWND sender, AccountKind market)
{
    if (sender != GetSafeHwnd() && (market == AccountKind::Any || market == market_)) StartQuery();
}

// After a login the orders may be here before the names of what they trade.
int CTradeReportCore::OnRvNotify(const RvNotify& notify)
{
    if (!notify.ConcernsSymbols()) return 0;
    for (List* const list : {&orders_, &fills_}) {
        list->rows.RereadProducts();
        if (list->report.GetRowCount() > 0) list->report.FitColumns(CXTPReportControl::Fit::Wider);
    }
    return 0;
}

void CTradeReportCore::SwitchToPendingAccount()
{
    if (pending_.empty()) return;
    const Account oldest = pending_.front();
    pending_.erase(pending_.begin());
    SelectAccount(oldest.market, oldest.tradeID);
}

// No other account's orders take the place of those that he is cancelling or changing.
void CTradeReportCore::OnBlink()
{
    ShowPendingMark();
    const bool isChanging = DealMgr()->GetUnanswered() > 0 || !GetTopLevel()->IsWindowEnabled(); // or is asked about it
    const bool isBusy = isChanging || orders_.report.IsAtHand() || !orders_.rows.CollectCheckedOrders().empty();
    if (!isBusy && GetLoginInfo().reportOptions & kReportSwitchesAccount) SwitchToPendingAccount();
}

void CTradeReportCore::ShowPendingMark()
{
    constexpr int kQuiet = 6, kRinging = 7, kSide = 16;
    if (pending_.empty()) blink_.Stop();
    else if (!blink_.IsRunning()) blink_.Start(kBlink);
    const int picture = !pending_.empty() && GetTickCount() / kBlink % 2 == 0 ? kRinging : kQuiet;
    pendingMark_.SetBitmap(CBitmap(bitmap::PendingReports).Cut({picture * kSide, 0, (picture + 1) * kSide, kSide}));
    pendingMark_.EnableWindow(!pending_.empty());
}
