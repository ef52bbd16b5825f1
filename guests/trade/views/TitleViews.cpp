/*
 * Runs the ask-and-answer cycle of the views under a title line. Account changes, notifications
 * and renewals go through Requery, which sets isOutdated_ and starts a query only if the view is
 * in front, has accounts and is not asking already; the button starts one directly. StartQuery
 * puts one request for each selected account into requests_, and while that list is not empty the
 * view counts as querying. TakeAnswers waits until none of them runs, then hands the results to
 * HandleResult together. The report variant adds a list that is emptied, refilled and sorted below
 * the title.
 */
#include "trade/views/TitleViews.h"

#include "KYLog/KYLog.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeCenter.h"
#include "kyUI/FlatControls.h"
#include "panes/PaneMessages.h"
#include "resources/texts/Controls.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/Program.h"
#include "services/KywMgr.h"
#include "services/TradeSvcConfig.h"
#include "trade/TradeNotices.h"
#include "ui/Dialog.h"

namespace
{
// Stands as item data beside the places in accounts_, which start at 0, so the two can't be
// confused.
constexpr int kAllAccounts = -1;
constexpr int kPatience = 60'000, kPriceLife = 30'000;
constexpr int kTitleHeight = 32;

CTime MonthsBefore(CTime day, int months) { return {day.GetYear(), day.GetMonth() - months, day.GetDay()}; }
} // namespace

CViewStrategyTitleBase::CViewStrategyTitleBase(const Traits& traits) : traits_(traits)
{
    using Me = CViewStrategyTitleBase;
    On(kAccounts, CBN_SELCHANGE, &Me::OnAccountChosen);
    On(kQuery, &Me::OnQueryButton);
    On(WM_REQUESTDONE, &Me::OnRequestDone);
    On(WM_LMNEWS, &Me::OnTradeNotify);
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    On(WM_REFRESHQUERY, &Me::OnRefreshQuery);
    On(WM_RELOAD, &Me::Reload);
}

bool CViewStrategyTitleBase::OnCreate()
{
    const CString ask(text::QueryNow);
    const auto createDate = [this](CDateTimeCtrl& date, int id) {
        // Without dates this succeeds and creates nothing, so the chain goes on; from_ and to_
        // then have no window, which Layout allows for.
        return !traits_.hasDates || date.Create(*this, {.kind = ControlKind::DatePicker, .id = id});
    };
    return CViewStrategyBaseFooter::OnCreate() && StockMgr()->AddNotifyWnd(GetSafeHwnd()) &&
           accountBox_.Create(*this, {.kind = ControlKind::DropDownList, .id = kAccounts.value}) &&
           createDate(from_, kFrom.value) && createDate(to_, kTo.value) &&
           query_.Create(*this, {.kind = ControlKind::Button, .id = kQuery.value, .text = ask}) &&
           status_.Create(*this, {.kind = ControlKind::Label, .id = kStatus.value, .style = {.middle = true}});
}

void CViewStrategyTitleBase::OnDestroy()
{
    // The requests are cancelled while the window still exists. The managers are checked for null,
    // as the program may be closing.
    StopQuery();
    if (StockMgr()) StockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    if (DealMgr()) DealMgr()->GetTradeCenter().RemoveNotifyWnd(GetSafeHwnd());
    CViewStrategyBaseFooter::OnDestroy();
}

void CViewStrategyTitleBase::Layout(const CRect& content)
{
    constexpr int kGap = 6, kTop = 5, kBottom = 27, kAccountWidth = 220, kDateWidth = 110, kButtonWidth = 70;
    int left = kGap;
    // Controls without a window take no room: left moves on only for those that exist. After an
    // account box of 220 it stands at 6 + 220 + 6 = 232.
    const auto place = [&left](CWnd& control, int width) {
        if (!control.GetSafeHwnd()) return;
        control.MoveWindow({left, kTop, left + width, kBottom});
        left += width + kGap;
    };
    place(accountBox_, kAccountWidth);
    LayoutUIUtil::CalcFitComboBoxWidth(accountBox_);
    // The box was placed at its nominal width and then fitted to its entries, so what follows
    // shifts by the difference. At a client width of 180, left goes from 232 to 192.
    left += accountBox_.GetClientRect().Width() - kAccountWidth;
    place(from_, kDateWidth);
    place(to_, kDateWidth);
    place(query_, kButtonWidth);
    for (const auto& [control, width] : GetTitleControls())
        place(*control, width);
    // The status line gets what is left; in a narrow window that is zero, not a negative width.
    place(status_, std::max(content.right - left - kGap, 0));
    LayoutBody({0, kTitleHeight, content.right, std::max(content.bottom, kTitleHeight)});
}

bool CViewStrategyTitleBase::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed) return false;
    const Key& key = std::get<Key>(*pressed);
    if (key.code == VK_RETURN && (from_.HasFocus() || to_.HasFocus())) {
        // A held Enter is swallowed but asks just once; otherwise each repeat would cancel the
        // query before it and start another.
        if (!key.isRepeated) OnQueryButton();
        return true;
    }
    return key.code == VK_TAB && !key.held.control && IsDialogMessage(*this, msg);
}

// --- Accounts and dates

// He stays with what he has chosen, also when a new password ends the login for a moment.
void CViewStrategyTitleBase::EnableDeal(const CString& service, bool enable)
{
    // Read before accounts_ and the box are refilled, as GetSelectedAccounts needs both. If
    // nothing is selected, as after a logout, the former choice stays in showsAll_ and shownID_
    // for the next login.
    if (const std::vector<AccInfo> shown = GetSelectedAccounts(); !shown.empty()) {
        showsAll_ = shown.size() > 1;
        shownID_ = shown[0].tradeID;
    }
    StopQuery();
    ResetView();
    service_ = service;
    accounts_ = enable ? FindAccounts() : std::vector<AccInfo>();
    accountBox_.ResetContent();
    // The item data of an account is its place in accounts_, so the box must be refilled whenever
    // that vector changes.
    if (traits_.hasAllAccountsItem && accounts_.size() > 1) accountBox_.AddString(text::AllAccounts, kAllAccounts);
    for (int place = 0; place < std::ssize(accounts_); ++place)
        accountBox_.AddString(accounts_[place].displayName, place);
    // The width of the box depends on its new entries, so the title line is laid out again.
    OnSize(GetClientRect().Size());
    query_.EnableWindow(!accounts_.empty());
    if (accounts_.empty()) return status_.SetWindowText(enable ? text::QueryNoAccounts : text::CheckNotLoggedIn);
    status_.SetWindowText({});
    InitDateRange();
    // The fallback: the item for all accounts if there is one, else the first account.
    accountBox_.SetCurSel(0);
    const std::optional<AccInfo> last = DealMgr()->GetLastAccount(GetFirstMarket(), CDealMgr::ChosenIn::Lists);
    // SelectAccount asks by itself when it succeeds, hence the return. First comes the account
    // shown before, then the one last chosen for lists; if neither is here, or all were shown, the
    // first item stays and is asked for below.
    if (!showsAll_ && (SelectAccount(shownID_) || (last && SelectAccount(last->tradeID)))) return;
    OnAccountSelected();
    Requery();
}

std::vector<AccInfo> CViewStrategyTitleBase::FindAccounts() const { return DealMgr()->GetAccounts(traits_.market); }

bool CViewStrategyTitleBase::SelectAccount(const CString& tradeID)
{
    const auto found = std::ranges::find_if(
        accounts_, [&tradeID](const AccInfo& account) { return CompareNoCase(account.tradeID, tradeID) == 0; });
    if (found == accounts_.end()) return false;
    accountBox_.SetCurSel(accountBox_.FindItemData(found - accounts_.begin()));
    // Windows sends no CBN_SELCHANGE when a program sets the selection, so the change is carried
    // out here. It also bypasses OnAccountChosen, so this account is not stored as his last
    // choice.
    OnAccountChange();
    return true;
}

std::vector<AccInfo> CViewStrategyTitleBase::GetSelectedAccounts() const
{
    if (accountBox_.GetCurSel() < 0) return {};
    const std::int64_t place = accountBox_.GetItemData(accountBox_.GetCurSel());
    return place == kAllAccounts ? accounts_ : std::vector{accounts_[place]};
}

// Lists that he opens from now on begin with it.
void CViewStrategyTitleBase::OnAccountChosen()
{
    const std::vector<AccInfo> chosen = GetSelectedAccounts();
    // The item for all accounts names no single one and leaves the stored choice as it was.
    if (chosen.size() == 1) DealMgr()->SetLastAccount(chosen[0].kind, chosen[0].tradeID, CDealMgr::ChosenIn::Lists);
    OnAccountChange();
}

// The rows of one account never stand under the name of another.
void CViewStrategyTitleBase::OnAccountChange()
{
    // The running query has to go first: with requests still in requests_, Requery would only mark
    // the view as outdated.
    StopQuery();
    ResetView();
    OnAccountSelected();
    Requery();
}

void CViewStrategyTitleBase::InitDateRange()
{
    if (!traits_.hasDates) return;
    FindToday();
    // One month back, but not before the earliest day the server allows. An earliestDate_ of 0
    // sets no limit.
    from_.SetDate(std::max(MonthsBefore(CTime::FromDate(today_), 1).GetDate(), earliestDate_));
    to_.SetDate(today_);
}

// A range that reaches today does so tomorrow, too.
void CViewStrategyTitleBase::FollowToday()
{
    // FindToday overwrites today_, so the former day is kept to tell whether the range ended on
    // it. A range that he ended on another day is left alone.
    const int former = today_;
    if (!traits_.hasDates) return;
    FindToday();
    if (to_.GetDate() != former || former == today_) return;
    // The earliest day may have moved on with today, so the start is raised to it; a field without
    // a date, 0, is not touched.
    if (const int from = from_.GetDate()) from_.SetDate(std::max(from, earliestDate_));
    to_.SetDate(today_);
}

void CViewStrategyTitleBase::FindToday()
{
    constexpr int kMonthsPlace = 1;
    COrder today{.TT = traits_.market == AccountKind::Futures    ? GetUsualTradeType(Lm_DEAL::Futures)
                       : traits_.market == AccountKind::HongKong ? Lm_TT::Overseas
                                                                 : Lm_TT::Regular};
    // The day that orders of this market now belong to; the clock's date serves only if that can't
    // be had.
    const CTime day = DealMgr()->GetOrderTDate(today) ? today.TDate : CTime::GetCurrentTime();
    const CTradeSvcConfig* const config = GetServices()->GetMgrLm().GetTradeSvcConfig(service_);
    const int months = config ? config->GetViewSettingValue(GetFooterID(), kMonthsPlace) : -1;
    // A negative count, also used when there is no configuration, means no limit. The
    // configuration is looked up by service_, so that must be set before the dates are.
    earliestDate_ = months < 0 ? 0 : MonthsBefore(day, months).GetDate();
    today_ = day.GetDate();
}

CString CViewStrategyTitleBase::FindObstacle()
{
    if (!traits_.hasDates) return {};
    if (!from_.GetDate() || !to_.GetDate()) return text::NoSuchDay;
    if (from_.GetDate() > to_.GetDate()) return text::QueryDatesReversed;
    if (from_.GetDate() >= earliestDate_) return {};
    return Format(text::QueryTooEarly, CTime::FromDate(earliestDate_).Format("%Y/%m/%d"));
}

// --- Asking

void CViewStrategyTitleBase::OnInitialUpdate()
{
    // Set before asking, since Requery does nothing but mark the view while this is false.
    isInFront_ = true;
    if (isOutdated_) Requery();
}

void CViewStrategyTitleBase::ResetQuest()
{
    isInFront_ = false;
    // IsQuerying must be read before StopQuery empties requests_. A query broken off here is asked
    // again on return, and so are server prices, whose renewal timer stops too.
    isOutdated_ = isOutdated_ || IsQuerying() || traits_.hasServerPrices;
    StopQuery();
}

void CViewStrategyTitleBase::Requery()
{
    constexpr int kNextLook = 300;
    // Set even if nothing can be asked now. OnInitialUpdate sees it when the view comes to the
    // front, and TakeAnswers sees it when the running query ends, so the wish is not lost.
    isOutdated_ = true;
    if (!isInFront_ || IsQuerying() || accounts_.empty() || !HasQuestion()) return;
    // The timer comes back to this method, so it looks again and again until bDelayQuery is off.
    if (DealMgr()->bDelayQuery) delay_.StartOnce(kNextLook);
    else StartQuery();
}

void CViewStrategyTitleBase::OnQueryButton()
{
    // Unlike Requery, the button replaces a running query and waits for neither HasQuestion nor
    // bDelayQuery.
    StopQuery();
    StartQuery();
    // Other views are told only if a query has really begun. The message carries this window's
    // handle, by which OnRefreshQuery leaves out the sender.
    if (IsQuerying()) PostMessage(StockMgr()->GetSafeHwnd(), WM_REFRESHQUERY(GetSafeHwnd(), traits_.market));
}

void CViewStrategyTitleBase::StartQuery()
{
    const std::shared_ptr<ITSObject> object = DealMgr()->GetTSObject(service_);
    if (!object || !DealMgr()->IsLoggedIn(service_)) return;
    if (const CString fault = FindObstacle(); !fault.empty()) return status_.SetWindowText(fault);
    // Cleared before the requests go out: a change that arrives while they run sets it again and
    // leads to another query. The returns above leave it as it was.
    isOutdated_ = false;
    for (const AccInfo& account : GetSelectedAccounts()) {
        const RequestPtr request = requests_.emplace_back(account, MakeRequest(*object)).second;
        request->SetAccountInfo(account);
        request->Call(GetSafeHwnd());
    }
    status_.SetWindowText(text::DetailAsking);
    OnAsked();
    timeOut_.StartOnce(kPatience);
}

void CViewStrategyTitleBase::StopQuery()
{
    timeOut_.Stop();
    delay_.Stop();
    renewal_.Stop();
    // Only the text of a running query is wiped; an error or the time of the last answer stays.
    if (IsQuerying()) status_.SetWindowText({});
    // The list is emptied before the first Cancel, so whatever that sets off already finds
    // IsQuerying() false.
    for (const auto& [account, request] : std::exchange(requests_, {}))
        request->Cancel();
}

// The mouse, on a row or whatever else the answers would replace.
bool CViewStrategyTitleBase::IsHeld() const
{
    return std::ranges::any_of(message::GetDescendants(GetSafeHwnd()), [](HWND each) {
        const CWnd* const window = FromHandle(each);
        const auto* const report = dynamic_cast<const CRevUvezudAzev*>(window);
        return report ? report->IsAtHand() : window && window->HasCapture();
    });
}

// All rows are made anew: a click that has begun would come to nothing, and one that he is about to make would mean
// another row.
void CViewStrategyTitleBase::TakeAnswers()
{
    constexpr int kNextLook = 30;
    // Called as each request ends, so with three accounts the first two calls return here and the
    // third goes on.
    if (!IsQuerying() || std::ranges::any_of(requests_, [](const auto& each) { return each.second->IsRunning(); }))
        return;
    // The finished requests stay in requests_ meanwhile, so the view still counts as querying and
    // Requery starts no second query.
    if (IsHeld()) return release_.StartOnce(kNextLook);
    std::vector<Answer> answers;
    for (const auto& [account, request] : requests_)
        answers.push_back({account, request->GetResult()});
    StopQuery();
    // One bad answer fails the whole query: accounts that did answer are not shown without the
    // others.
    for (const auto& [account, result] : answers)
        if (!result || !result->IsGood())
            return Fail(result ? CDealMgr::XferErrorCode(*result) : CString(text::TradeReplyUnreadable));
    const auto getAskedAt = [](const Answer& answer) { return answer.result->askedAt; };
    // The earliest of the times, so that MayBeClosed misses nothing: with answers asked for at 500
    // and 520, it reckons from 500.
    askedAt_ = getAskedAt(std::ranges::min(answers, {}, getAskedAt));
    const CTime now = GetServices()->GetMgrKys().GetServerTime();
    status_.SetWindowText(Format(text::QueryTime, now.Format("%H:%M:%S")));
    OnAnswered();
    HandleResult(answers); // which may have more to say
    if (isOutdated_) Requery();
    else if (traits_.hasServerPrices) renewal_.StartOnce(kPriceLife);
}

void CViewStrategyTitleBase::OnTimeOut()
{
    // Stopped first, as StopQuery wipes the status line and would take the reason with it.
    StopQuery();
    Fail(text::QueryTimedOut);
}

// Most queries run by themselves, so no box opens. The rows stay, and are called old.
void CViewStrategyTitleBase::Fail(const CString& reason)
{
    MainLog.Warn("The query of view %d has failed: %s", GetFooterID(), reason);
    status_.SetWindowText(Format(text::QueryFailed, Replace(reason, "\n", " ")));
    // No new query or renewal starts here; the view asks again at the next Requery, such as when
    // it comes back to the front.
    isOutdated_ = true;
    OnQueryFailed();
}

void CViewStrategyTitleBase::OnTradeNotify(const LmTradeNotify& notify)
{
    const auto concerns = [&](const AccInfo& account) {
        return MatchOrderCondition(notify, traits_.shown, service_, account.kind, account.tradeID) !=
               TradeRefresh::None;
    };
    // A range that ended before today can't be changed by today's orders, so they cause no query.
    if (HasToday() && std::ranges::any_of(GetSelectedAccounts(), concerns)) Requery();
}

void CViewStrategyTitleBase::OnRefreshQuery(HWND sender, AccountKind market)
{
    const bool isOurs = market == AccountKind::Any || traits_.market == AccountKind::Any || market == traits_.market;
    if (sender == GetSafeHwnd() || !isOurs || accounts_.empty()) return;
    // Comes before HasToday, which compares the end of the range with today_; both may have moved.
    FollowToday();
    if (HasToday()) Requery();
}

// The day's orders are kept for it from now on.
void CViewStrategyTitleBase::FollowOrders() { DealMgr()->GetTradeCenter().AddNotifyWnd(GetSafeHwnd()); }

bool CViewStrategyTitleBase::MayBeClosed(const COrder& position) const
{
    return DealMgr()->GetTradeCenter().MayBeClosed(position.DealAcc, position.ProdID, askedAt_);
}

// After a login the answer may be here before the names of what it lists.
int CViewStrategyTitleBase::OnRvNotify(const RvNotify& notify)
{
    if (notify.code == RvCode::ExchChange) Requery();
    return 0;
}

// --- With a report

CViewStrategyTitleReport::CViewStrategyTitleReport(const Traits& traits, std::unique_ptr<CRevUvezudAzev> report)
    : CViewStrategyTitleBase(traits), report_(std::move(report))
{
    // Only stored here. IdentifyRecord is pure virtual, so the report must not call this before
    // the derived view is constructed.
    report_->nameRecord = [this](const CXTPReportRecord& record) { return IdentifyRecord(record); };
}

bool CViewStrategyTitleReport::OnCreate()
{
    return CViewStrategyTitleBase::OnCreate() && report_->Create(*this, kReport.value);
}

// Whatever had put it out of sight, this comes first when it is back.
void CViewStrategyTitleReport::OnEraseBkgnd(CDC& dc)
{
    // The flag is cleared before the call, so FollowMarket may set it again through
    // FollowOnceSeen.
    if (std::exchange(isBehind_, false)) FollowMarket();
    CViewStrategyTitleBase::OnEraseBkgnd(dc);
}

// By which column he has sorted it.
void CViewStrategyTitleReport::DoPropExchange(CXTPPropExchangeXMLNode& px)
{
    constexpr int kNone = -1;
    int item = report_->GetSortItemIndex(), order = report_->GetSortOrder();
    px.Exchange("SortItem", item, kNone);
    px.Exchange("SortOrder", order);
    // When saving, the report's own sort goes out unchanged; only loaded values are put back into
    // it.
    if (px.IsLoading()) report_->SetSortOrder(item, order);
}

void CViewStrategyTitleReport::OnTradeSettingChanged()
{
    LOGFONT font = CFont().GetLogFont();
    font.height = DealMgr()->GetTradeSetting().m_nQueryFontSize;
    // Other trade settings arrive here too; with the same font the columns keep their widths.
    if (report_->GetPaintManager().GetTextFont() == CFont(font)) return;
    report_->GetPaintManager().SetTextFont(CFont(font));
    report_->Populate();
    report_->FitColumns(CXTPReportControl::Fit::Tight);
}

CString CViewStrategyTitleReport::IdentifyRow(int row) const
{
    const CXTPReportRecord* const record = report_->GetRowRecord(row);
    return record ? IdentifyRecord(*record) : CString();
}

// One by one the former ones go: it stays the same list, in which each keeps its place.
void CViewStrategyTitleReport::MakeRowsAnew(const std::function<void()>& makeRecords)
{
    using enum CXTPReportControl::Fit;
    // Must be read before the records go. A list that had rows is fitted with Wider, one that was
    // empty with Tight.
    const auto fit = report_->GetRowCount() > 0 ? Wider : Tight;
    CXTPReportRecords& records = report_->GetRecords();
    while (records.GetCount() > 0)
        records.RemoveAt(records.GetCount() - 1);
    makeRecords();
    report_->Populate();
    report_->FitColumns(fit);
}

// An empty list says so only while it is known to be empty.
void CViewStrategyTitleReport::OnAsked()
{
    report_->GetPaintManager().noItemsText.clear();
    report_->Invalidate();
}

void CViewStrategyTitleReport::OnAnswered()
{
    report_->GetPaintManager().noItemsText = text::NoEntries;
    report_->Invalidate();
}

void CViewStrategyTitleReport::ResetView()
{
    // Rows removed for another account don't mean that it has no entries, so the text for an empty
    // list goes as well.
    report_->GetPaintManager().noItemsText.clear();
    report_->GetRecords().RemoveAll();
    report_->Populate();
}
