#include "trade/notices/ActReportWnd.h"

#include "KYLog/KYLog.h"
#include "LmProxy2/LmProxy.h"
#include "LmProxy2/ReportLines.h"
#include "base/LoginInfo.h"
#include "core/CodePage.h"
#include "core/Thread.h"
#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/TradeCenter.h"
#include "kyUtil/DialogGuard.h"
#include "kyUtil/ServerTime.h"
#include "program/Customer.h"
#include "program/MiniMode.h"
#include "program/NoticeFrame.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Notices.h"
#include "resources/commands/Trading.h"
#include "resources/data/Files.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/Reports.h"
#include "resources/texts/TradeLogin.h"
#include "services/KywMgr.h"
#include "services/ServiceUIDStore.h"
#include "services/TradeSvcConfig.h"
#include "sound/Sound.h"
#include "trade/notices/ReportDialogs.h"
#include "trade/notices/ReportTexts.h"
#include "ui/Seen.h"
#include "ui/Topmost.h"

namespace
{
constexpr int kMostPopups = 4; // a column on a small screen
constexpr int kOpacity = 242;
constexpr NoticeKind kKind{cmd::CloseReport.value, cmd::CloseAllReports.value, cmd::OpenOrderReport.value};

// The kind of a change, or 0. A reduction that leaves nothing comes as a cancellation.
unsigned GetChange(const COrder& report)
{
    using namespace orderreport;
    constexpr unsigned kReduction = Cancellation | VolumeChange;
    return report.ReportFlags & kReduction ? kReduction : report.ReportFlags & PriceChange;
}

// By rows of its order that told of these kinds of change. A new order is told by any row.
bool IsTold(const COrder& answer, unsigned changes) { return (GetChange(answer) & ~changes) == 0; }

// A row tells of one change, and that its order was accepted.
void TakeTold(std::vector<COrder>& answers, unsigned change)
{
    std::erase_if(answers, [](const COrder& answer) { return GetChange(answer) == 0; });
    const auto told = std::ranges::find(answers, change, GetChange);
    if (told != answers.end()) answers.erase(told);
}

void PlaySoundOf(const COrder& report)
{
    using namespace orderreport;
    if (!GetLoginInfo().hasReportSound) return;
    PlaySound(HasGoneWrong(report)        ? file::OrderRefused
              : report.ReportFlags & Fill ? file::OrderFilled
              : GetChange(report) != 0    ? file::OrderChanged
              : report.ReportFlags != 0   ? file::OrderAccepted
                                          : file::OrderOther);
}

// A service's file may switch a kind of report off.
bool IsReportWanted(const COrder& report)
{
    const CLoginInfo& known = GetLoginInfo();
    const int switches = report.ReportFlags == 0                  ? kWarnOfFillsAndUnsolicited
                         : report.ReportFlags & orderreport::Fill ? kWarnOfFills | kWarnOfFillsAndUnsolicited
                         : HasGoneWrong(report)                   ? kWarnOfRefusals
                                                                  : kWarnOfAcceptance;
    if (!(known.reportOptions & kReportPopups) || !(known.reportWarnings & switches)) return false;
    const CTradeSvcConfig* const config = GetServices()->GetMgrLm().GetTradeSvcConfig(report.TSID);
    return !config ||
           config->GetReportInfo(static_cast<int>(GetAccountKind(report.TT)), report.ReportType).secondValue > 0;
}

bool IsListed(const COrder& report) { return (GetLoginInfo().reportWindow & kReportsInList) && IsReportWanted(report); }

bool IsOwnerThere(const COrder& order)
{
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(AccountKind::Any, order.TSID);
    return std::ranges::count(accounts, order.DealAcc, &AccInfo::tradeID) > 0;
}

bool IsAnotherThere(const COrder& order) { return DealMgr()->IsLoggedIn(order.TSID) && !IsOwnerThere(order); }

CTime GetLoginTime(const CString& service)
{
    const CServiceUIDStore* const store = FindServiceUIDStore(service);
    const ServiceUser* const user = store ? store->FindUID(store->GetOwnerUID()) : nullptr;
    return user ? user->loginTime : CTime();
}

// A server whose clock was set back behind his login stamps new reports like old ones, so then all are told.
bool IsOfLogin(const ReportRow& row, CTime login, const ResultPtr& answer)
{
    const bool isClockBehind = IsAnswered(answer) && !answer->items.serverTime.empty() &&
                               ReadWallClock(Replace(answer->items.serverTime, " ", "")) < login;
    return row.place.time == CTime() || row.place.time >= login || isClockBehind;
}

auto NameOrder(const COrder& order) { return std::tuple(order.TSID, order.DealAcc, order.OID); }

// Stands among the unread reports for all rows behind the last one that its owner knows.
COrder MakeMark(const std::pair<CString, CString>& account, const RowPlace& last)
{
    COrder mark;
    std::tie(mark.TSID, mark.DealAcc) = account;
    std::tie(mark.DealTime, mark.ReportType) = std::tie(last.time, last.number);
    mark.ReportFlags = kMissedRows;
    return mark;
}

// Else nothing but its answer ever tells of it.
bool HasRows(const COrder& order)
{
    const bool hasLine = LmHearsReports(order.TSID) || LmMissesReports(order.TSID);
    return hasLine && !order.OID.empty();
}

// The lists and the rows of the day have it: what was ordered last night is for today.
bool IsOfToday(const COrder& report)
{
    return std::max(report.DealTime, report.TDate).GetDate() >= GetWallClock().GetDate();
}

// That it went well. The rows of the day come with each login, and tell him that and what has become of the order
// since.
bool ComesAsRows(const COrder& report)
{
    const bool isAnswer = !HasGoneWrong(report) && !(report.ReportFlags & (orderreport::Fill | orderreport::Earlier));
    return isAnswer && !report.OID.empty() && IsOfToday(report);
}

int GetDuration(const COrder& report)
{
    const bool fades = (GetLoginInfo().reportWarnings & kWarningsFade) && !StaysUntilClosed(report);
    return fades ? GetReadingTime() : 0;
}

// What may stand at the brokerage has to be in sight: among the few popups, which come first, or in the topmost row of
// the list, which comes last.
std::tuple<bool, CTime, int> GetTurn(const COrder& report, bool isForList)
{
    const bool isUnknown = report.StateWord & orderstate::Unknown;
    return {isUnknown == isForList, report.DealTime, report.DealTimeMs};
}

std::unique_ptr<CPopup> MakePopup(const COrder& report)
{
    constexpr int kGap = 4, kLeastHeight = 150, kLeft = 12, kRight = kNoticeWidth - 10;
    const bool isBuy = report.BS == Lm_BS::Buy, isSale = report.BS == Lm_BS::Sell;
    const COLORREF panel = isBuy ? RGB(254, 244, 244) : isSale ? RGB(225, 244, 253) : kNoticeRim;
    const COLORREF ink = isBuy ? RGB(255, 50, 50) : isSale ? RGB(39, 92, 200) : COLORREF();
    const ReportContent content = GetReportContent(report);
    const CFont large({.height = -16, .weight = FW_BOLD});

    std::vector<PopupItem> lines{
        {.text = CString(text::ReportTime) + FormatReportTime(report)},
        {.text = content.title, .id = cmd::OpenOrderReport.value, .color = ink, .font = large},
        {.text = content.account, .color = ink},
        {.text = content.order, .color = ink},
        {.text = content.reason, .bold = true},
    };
    CPopup ruler({kNoticeWidth, kLeastHeight});
    int top = 32;
    for (PopupItem& line : lines) {
        line.rect = {kLeft, top, kRight, top + kLeastHeight};
        line.fitsHeight = true;
        if (!line.text.empty()) top = ruler.Add(line).bottom + kGap;
    }
    const int height = std::max(top + 2 * kGap, kLeastHeight);

    std::unique_ptr<CPopup> popup = MakeNotice(kKind, GetReportHeading(report), height, panel);
    for (const PopupItem& line : lines)
        if (!line.text.empty()) popup->Add(line);
    return popup;
}
} // namespace

CActReportWnd::CActReportWnd() : list_(std::make_unique<CWinActReportDlg>(this, [this] { storing_.StartOnce(0); }))
{
    using Me = CActReportWnd;
    On(WM_MSGNEWS, &Me::OnMsgNews);
    On(WM_POPUPNOTIFY, &Me::OnPopupNotify);
    On(WM_ANOTHERCUSTOMER, &Me::LeaveCustomer);
    On(WM_DEALCHANGED, &Me::OnDealChanged);
    On(WM_ORDERSUNTOLD, &Me::KeepUntold);
    On(WM_UNTOLDENDED, &Me::EndUntold);
    On(WM_STOREMEANWHILE, &Me::StoreMeanwhile);
    On(cmd::ReportSettings, &Me::EditSettings);
    On(cmd::ShowReportList, [this] { list_->Toggle(); }).When([] {
        return (GetLoginInfo().reportWindow & kReportsInList) != 0;
    });
}

CActReportWnd::~CActReportWnd() = default;

bool CActReportWnd::OnCreate()
{
    GetServices()->GetMgrMsg().AddNotifyWnd(GetSafeHwnd());
    DealMgr()->AddNotifyWnd(GetSafeHwnd());
    return requests_.Create(*this);
}

void CActReportWnd::OnDestroy()
{
    if (DealMgr()) DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
    StoreUnread();
    list_->DestroyWindow();
}

// --- Pushed rows

void CActReportWnd::OnMsgNews(MsgKind kind, const CMsgSymbol& subscription)
{
    const MsgOwner& owner = subscription.GetOwner();
    if (kind == MsgKind::Status) {
        for (auto& [account, known] : known_)
            if (account.first == owner.service) known.isDeaf = !LmHearsReports(owner.service);
        StoreUnread();
    }
    const std::shared_ptr<ITSObject> service = owner.service.empty() ? nullptr : LmpFindTSObject(owner.service);
    const std::optional<AccInfo> whose =
        service ? service->FindAccount(owner.accountKind, owner.tradeID) : std::nullopt;
    if (!whose) return;
    const auto askLists = [&owner] {
        LmpPostNotify({LmTradeNotify::Kind::Lists, owner.service, owner.accountKind, owner.tradeID});
    };
    if (kind == MsgKind::Reset) askLists(); // its last reports may never come
    if (kind != MsgKind::Row && kind != MsgKind::Rows) return;

    const AccountKey key{owner.service, owner.accountKind, owner.tradeID};
    Account& account = accounts_[key];
    account.whose = *whose;
    for (int index = 0; index < subscription.GetUpdateCount(); ++index) {
        const int number = subscription.GetUpdateStart() + index;
        const CString& row = subscription.GetRows()[number];
        std::optional<ReportRow> report = account.rows.Read(FromCodePage(row, LmGetCodePage()));
        if (!report) continue;
        if (report->place.time == CTime()) askLists();
        report->place.number = number + 1;
        account.waiting.push_back(std::move(*report));
    }
    storing_.StartOnce(0);
    AskForOrders(key);
}

// If he left now, or the program ended: his line of reports is broken, or a row is on its way.
bool CActReportWnd::MayMissRows(const AccountName& name, const Known& known) const
{
    const auto& [service, account] = name;
    const auto isHis = [&](const COrder& report) { return report.TSID == service && report.DealAcc == account; };
    const auto hasHis = [&](const std::vector<COrder>& reports) { return std::ranges::any_of(reports, isHis); };
    const auto waits = [&](const auto& each) {
        const auto& [tsid, kind, id] = each.first;
        return tsid == service && id == account && !each.second.waiting.empty();
    };
    return known.isDeaf || std::ranges::any_of(accounts_, waits) ||
           std::ranges::any_of(accepted_ | std::views::values, hasHis) ||
           std::ranges::any_of(untold_ | std::views::values, hasHis, &Untold::reports);
}

// When the server does not answer soon, he is told what the rows alone say.
void CActReportWnd::AskForOrders(const AccountKey& key)
{
    constexpr int kPatience = 2; // seconds
    const auto& [tsid, owner, id] = key;
    Account& account = accounts_[key];
    if (account.isAsking || account.waiting.empty()) return;
    // An account may serve all markets, and each has a list of its own.
    const auto getMarket = [owner](const ReportRow& report) {
        return owner != AccountKind::Any ? owner : std::max(GetAccountKind(report.kind), AccountKind::Securities);
    };
    const AccountKind market = getMarket(account.waiting.front());
    const std::optional<LMP_ACCOUNT_INFO> who = DealMgr()->BuildRequestAccInfo(market, id, tsid);
    if (!who) return;
    account.isAsking = true;
    const std::shared_ptr<ITSObject> service = DealMgr()->GetTSObject(tsid);
    const RequestPtr request = LmpRequest_QueryAll(*service, market);
    request->SetAccountInfo(*who);
    const int session = service->GetSession();
    const auto others =
        std::ranges::find_if(account.waiting, [&](const ReportRow& report) { return getMarket(report) != market; });
    const auto count = static_cast<std::size_t>(others - account.waiting.begin());
    requests_.Ask(request, kPatience, [=, this](const ResultPtr& result) {
        Account& asked = accounts_[key];
        asked.isAsking = false;
        if (service->GetSession() == session && asked.waiting.size() >= count) {
            const auto end = asked.waiting.begin() + static_cast<int>(count);
            std::vector<ReportRow> rows(asked.waiting.begin(), end);
            asked.waiting.erase(asked.waiting.begin(), end);
            std::vector<COrder> reports;
            Known& known = known_[{tsid, id}];
            for (const ReportRow& row : rows) {
                const bool isOfLogin = IsOfLogin(row, GetLoginTime(tsid), result);
                if (!isOfLogin && row.place <= known.newsBegin) continue;
                known.last = std::max(known.last, row.place);
                COrder report = CReportRows::MakeReport(row);
                if (!isOfLogin && report.ReportFlags != 0) report.ReportFlags |= orderreport::Earlier;
                report.SetAccount(tsid, asked.whose);
                reports.push_back(std::move(report));
            }
            CReportRows::Complete(reports, *LmpResult_QueryAll(result));
            DealMgr()->GetTradeCenter().NoteEnded(market, id, result);
            for (const COrder& report : reports) {
                FilterOrderReport(report);
                if (!report.OID.empty()) NoteTold(report);
            }
            storing_.StartOnce(0);
        }
        AskForOrders(key);
    });
}

// The rows stay known, so that they are not told again when he comes back; what was not told yet is told then. What has
// gone wrong stays as long as nobody else comes: he may not have seen it, and count on an order that is nowhere.
void CActReportWnd::Forget(const CString& service)
{
    Withdraw([&service](const COrder& report) { return report.TSID == service && !HasGoneWrong(report); });
    const auto isOfService = [&service](const auto& each) { return std::get<0>(each.first) == service; };
    for (auto& each : accepted_)
        if (isOfService(each)) std::ranges::move(each.second, std::back_inserter(waiting_));
    std::erase_if(accepted_, isOfService);
}

void CActReportWnd::LeaveCustomer()
{
    Withdraw([](const COrder&) { return true; });
}

void CActReportWnd::Withdraw(const std::function<bool(const COrder& report)>& isMeant)
{
    for (const Popup& popup : ListPopups())
        if (popup.window && isMeant(popup.report)) popup.window->DestroyWindow();
    const bool hadReports = list_->HasReports();
    std::ranges::move(list_->Withdraw(isMeant), std::back_inserter(waiting_));
    if (hadReports) ShowList(false);
}

// Or puts away an empty one: after the hidden mode, which brings back all that it has hidden.
void CActReportWnd::ShowList(bool show)
{
    GetFrameMgr()->FindPart<CMiniMode>()->WhenSeen([show, self = WndPtr<CActReportWnd>(this)] {
        if (self && self->list_->HasReports() == show) self->list_->Show(show);
    });
}

// --- Telling him

void CActReportWnd::FilterOrderReport(const COrder& report)
{
    PlaySoundOf(report);
    if (IsReportWanted(report)) {
        ShowActWarnning(report);
        storing_.StartOnce(0);
    }
    if (report.ReportFlags & orderreport::Fill) SendMessage(GetParent()->GetSafeHwnd(), WM_FILLREPORT(report));
}

void CActReportWnd::NoteTold(const COrder& report)
{
    const OrderKey order = NameOrder(report);
    const unsigned change = GetChange(report);
    for (auto& [run, untold] : untold_)
        untold.told[order] |= change;
    const auto accepted = accepted_.find(order);
    if (accepted != accepted_.end()) TakeTold(accepted->second, change);
}

// Whatever his switches say, he must learn what went wrong out of his sight. What went well is told by its rows, and
// waits for them.
void CActReportWnd::TellResults(const OrderResults& results)
{
    const auto untold = untold_.extract(results.run);
    const auto isKnown = [&untold](const COrder& order) {
        if (IsOwnerThere(order) && !HasRows(order)) return true;
        if (!untold) return false;
        const auto told = untold.mapped().told.find(NameOrder(order));
        return told != untold.mapped().told.end() && IsTold(order, told->second);
    };
    // Of a strategy he must know which half he lacks.
    const bool haveLeft =
        std::ranges::any_of(results.orders, [](const COrder& order) { return order.StateWord & orderstate::Sent; });
    std::vector<COrder> reports, boxed;
    for (COrder order : results.orders) {
        const bool isWrong = HasGoneWrong(order);
        if (isWrong ? order.ErrMsg.empty() : isKnown(order)) continue;
        if (!haveLeft && (results.isOfFormer || IsAnotherThere(order))) continue; // they were held back for that
        order.DealTime = GetWallClock();
        order.DealTimeMs = 0;
        if (!isWrong) {
            order.ErrMsg = text::NoReportUntilLogout;
            order.ChangeVol = 0; // no answer says how much was left to take off
        }
        const bool isForLater = haveLeft && !IsOwnerThere(order);
        if (isWrong || isForLater) {
            const bool isBoxed = isWrong && results.isTold;
            (isBoxed ? boxed : isForLater ? waiting_ : reports).push_back(std::move(order));
            continue;
        }
        accepted_[NameOrder(order)].push_back(std::move(order));
    }
    if (!boxed.empty()) {
        PlaySoundOf(boxed.front());
        KeepUntold(results.run, std::move(boxed));
    }
    TellOwners(std::move(reports));
}

void CActReportWnd::TellOwners(std::vector<COrder> reports)
{
    Withdraw([](const COrder& report) { return StaysUntilClosed(report) && IsAnotherThere(report); });
    std::vector<COrder> shown;
    for (COrder& report : reports)
        (IsAnotherThere(report) ? waiting_ : shown).push_back(std::move(report));
    for (COrder& report : std::exchange(waiting_, {})) {
        const bool isThere = IsOwnerThere(report);
        if (isThere && report.ReportFlags == kMissedRows) {
            Known& known = known_[{report.TSID, report.DealAcc}];
            known.last = known.newsBegin = {report.DealTime, report.ReportType};
            continue;
        }
        if (isThere && ComesAsRows(report)) {
            accepted_[NameOrder(report)].push_back(std::move(report));
            continue;
        }
        if (isThere) report.ReportFlags |= orderreport::Earlier;
        (isThere ? shown : waiting_).push_back(std::move(report));
    }
    const bool isForList = GetLoginInfo().reportWindow & kReportsInList;
    std::ranges::stable_sort(shown, {}, [isForList](const COrder& report) { return GetTurn(report, isForList); });
    if (!shown.empty()) PlaySoundOf(shown.front());
    for (COrder& report : shown) {
        if ((report.StateWord & orderstate::Unknown) && !IsOfToday(report)) report.ErrMsg = text::AnswerLostEarlier;
        ShowActWarnning(report);
    }
    StoreUnread();
}

// A login may be that of an owner to whom this or another program still had something to tell.
void CActReportWnd::OnDealChanged()
{
    for (const auto& [account, known] : std::exchange(known_, {})) {
        const COrder mark = MakeMark(account, known.last);
        if (IsOwnerThere(mark)) known_.emplace(account, known);
        else if (MayMissRows(account, known)) waiting_.push_back(mark);
    }
    BeginLogins();
    std::ranges::move(unread_.TakeLeft(IsOwnerThere), std::back_inserter(waiting_));
    TellOwners({});
}

// What was filled before is no news: it stands in the day's lists.
void CActReportWnd::BeginLogins()
{
    const CMgrLm& services = GetServices()->GetMgrLm();
    for (int index = 0; index < services.GetServiceCount(); ++index) {
        const CString service = services.GetServiceTSID(index);
        const RowPlace login{GetLoginTime(service)};
        for (const AccInfo& account : DealMgr()->GetAccounts(AccountKind::Any, service))
            known_.try_emplace({service, account.tradeID}, login, login);
    }
}

void CActReportWnd::ShowActWarnning(const COrder& report)
{
    TradeLog.Info("Report %d of %s %s", report.ReportFlags, report.ProdID, report.OrderNo);
    const int window = GetLoginInfo().reportWindow;
    if (!(window & kReportsInList) || report.ReportFlags == 0) return ShowPopup(report);
    list_->AddReport(report);
    if (!(window & kReportWindowHidden) || StaysUntilClosed(report)) ShowList(true);
}

// A new report takes the place of one that went well, once he has had the time to read that; one that has gone wrong
// does so at once.
void CActReportWnd::ShowPopup(const COrder& report)
{
    std::erase_if(popups_, [](const Popup& each) { return !each.window; });
    if (std::ranges::count_if(popups_, IsOpen, &Popup::window) >= kMostPopups) {
        const auto isGood = [](const Popup& each) { return IsOpen(each.window) && !HasGoneWrong(each.report); };
        const auto oldest = std::ranges::find_if(popups_, isGood);
        if (oldest == popups_.end()) return CountReport(report, GetTickCount());
        if (!HasHadTimeToRead(oldest->since) && !HasGoneWrong(report)) return CountReport(report, GetTickCount());
        const Popup counted = *oldest;
        popups_.erase(oldest); // it is told there
        CountReport(counted.report, counted.since);
        counted.window->DestroyWindow();
    }
    const PopupShow show{.duration = GetDuration(report), .opacity = kOpacity};
    popups_.push_back({&CPopup::Show(MakePopup(report), *this, show), report, GetTickCount()});
}

void CActReportWnd::CountReport(const COrder& report, std::int64_t since)
{
    if (!IsOpen(more_.popup.window)) more_ = {};
    auto& [popup, reports, failures] = more_;
    auto& [window, newest, changed] = popup;
    reports.emplace_back(report, HasHadTimeToRead(since));
    if (HasGoneWrong(report)) {
        ++failures;
        changed = since;
    }
    if (HasGoneWrong(report) || failures == 0) newest = report;
    const CString line = failures == 0 ? Format(text::MoreReports, reports.size())
                                       : Format(text::MoreReportsWrong, reports.size(), failures);
    const PopupShow show{.duration = GetDuration(newest), .opacity = kOpacity};
    ShowCount(window, *this, kKind, {.heading = text::OrderReport, .line = line}, show);
}

std::vector<CActReportWnd::Popup> CActReportWnd::ListPopups() const
{
    std::vector<Popup> all = popups_;
    all.push_back(more_.popup);
    return all;
}

void CActReportWnd::OnPopupNotify(CPopup& popup, int item)
{
    storing_.StartOnce(0);
    if (item == 0) return KeepUnread(popup);
    const bool isCount = more_.popup.window.get() == &popup;
    if (isCount && item == cmd::OpenOrderReport.value) return ListCounted();
    for (const auto& [shown, report, since] : ListPopups()) {
        const bool isClicked = shown.get() == &popup;
        // Of failures that are only counted he has read no more than their number.
        const bool isRead = shown.get() != more_.popup.window.get() || more_.failures == 0;
        const bool isMeant = isClicked || (item == cmd::CloseAllReports.value && isRead);
        if (shown && isMeant && HasBeenSeen(since)) shown->Close();
        if (isClicked && item == cmd::OpenOrderReport.value) OpenReportNotification(report);
    }
}

// An order that never arrived is in no other list.
void CActReportWnd::ListCounted()
{
    more_.popup.window->Close();
    auto reports = std::exchange(more_.reports, {});
    std::ranges::stable_sort(reports, {}, [](const auto& each) { return GetTurn(each.first, true); });
    for (const auto& [report, hasRead] : reports)
        list_->AddReport(report);
    list_->Show(true);
}

// What goes without his having closed or read it is told again once he is there.
void CActReportWnd::KeepUnread(const CPopup& popup)
{
    std::vector<std::pair<COrder, bool>> gone;
    if (more_.popup.window.get() == &popup) gone = std::exchange(more_.reports, {});
    for (const Popup& each : popups_)
        if (each.window.get() == &popup) gone.emplace_back(each.report, HasHadTimeToRead(each.since));
    if (popup.IsClosing()) return;
    for (const auto& [report, hasRead] : gone)
        AddUnread(waiting_, report, hasRead);
}

void CActReportWnd::KeepUntold(int run, std::vector<COrder> reports)
{
    for (COrder& report : reports)
        report.DealTime = GetWallClock();
    untold_[run].reports = std::move(reports);
    StoreUnread();
}

void CActReportWnd::EndUntold(int run, bool isRead)
{
    if (auto untold = untold_.extract(run)) {
        for (COrder& report : untold.mapped().reports) {
            if (!isRead) waiting_.push_back(std::move(report));
            else if (IsListed(report)) list_->AddReport(report, true);
        }
    }
    TellOwners({});
}

void CActReportWnd::StoreUnread()
{
    // Their owner may log in to another program. It finds them there once this one's own file is without them.
    CUnreadReports left;
    left.Store(waiting_);
    if (left.AreStored()) waiting_.clear();
    else left.Store({}); // not a part of them

    std::vector<COrder> unread = list_->ListUnread();
    for (const Popup& popup : popups_)
        if (IsOpen(popup.window)) AddUnread(unread, popup.report, HasHadTimeToRead(popup.since));
    // He has had the time to read all that went well by then.
    if (!std::ranges::all_of(unread, HasGoneWrong)) storing_.StartOnce(GetReadingTime());
    if (IsOpen(more_.popup.window))
        for (const auto& [report, hasRead] : more_.reports)
            AddUnread(unread, report, hasRead);
    std::ranges::copy(waiting_, std::back_inserter(unread));
    for (const auto& [order, answers] : accepted_)
        std::ranges::copy(answers, std::back_inserter(unread));
    for (const auto& [account, known] : known_)
        if (MayMissRows(account, known)) unread.push_back(MakeMark(account, known.last));
    for (const auto& [run, untold] : untold_)
        std::ranges::copy(untold.reports, std::back_inserter(unread));
    unread_.Store(unread);
}

void CActReportWnd::StoreMeanwhile(bool& isStored)
{
    StoreUnread();
    isStored &= unread_.AreStored() && waiting_.empty();
}

void CActReportWnd::OpenReportNotification(const COrder& report)
{
    CMainFrame* const frame = GetFrameMgr()->GetActiveFrame();
    if (!frame || report.ReportFlags == 0) return;
    BringForward(*frame);
    SendMessage(frame->GetSafeHwnd(), WM_OPENREPORT(BuildReportOpenCommand(report)));
}

void CActReportWnd::EditSettings()
{
    CMainFrame* const frame = GetFrameMgr()->GetActiveFrame();
    CSingleDBChecker guard;
    CActReportSettingDlg dialog(frame);
    if (!guard.Check(frame) || GetFrameMgr()->DoModalDialog(dialog) != DialogResult::Ok) return;
    const bool isForList = GetLoginInfo().reportWindow & kReportsInList;
    if (!isForList && list_->ListUnread().empty()) list_->Show(false); // else he closes it himself
    SendMessage(GetParent()->GetSafeHwnd(), WM_REPORTSETTINGS());
}
