/*
 * Turns the states of the trading services and report lines into status bar lights, a tray icon,
 * log entries and notices. News of a single line is filed in lines_; news of the connections as a
 * whole then compares the broken lines with those broken before, tells the customer and starts or
 * stops the asking for lists. Update does the drawing: it builds one Light for trading and one for
 * the reports and hands the same two to each main frame. A Light keeps its counts apart from its
 * texts: pictures follow the counts, tooltips the texts.
 */
#include "trade/notices/TradeStatus.h"

#include "LmProxy2/LmProxy.h"
#include "LmProxy2/ReportLines.h"
#include "base/AppSettings.h"
#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "resources/commands/Trading.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Deal.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Login.h"
#include "resources/texts/Reports.h"
#include "resources/texts/TradeLogin.h"
#include "services/KywMgr.h"
#include "trade/login/MgrLm2.h"

namespace
{
CMgrLm& GetTrading() { return GetServices()->GetMgrLm(); }
CMgrMsg& GetMessages() { return GetServices()->GetMgrMsg(); }

// Those of the message bus have no service, and are there for the accounts that he watches.
bool IsNeeded(const std::pair<CString, CString>& line)
{
    return !line.first.empty() || GetMessages().IsWatched(line.second);
}
} // namespace

CTradeStatus::CTradeStatus(CMgrLm2& manager) : manager_(manager)
{
    On(WM_MSGNEWS, &CTradeStatus::OnMsgNews);
    On(WM_TRAYICON, &CTradeStatus::OnTrayIcon);
    On(WM_DEALCHANGED, &CTradeStatus::Update);
}

CTradeStatus::~CTradeStatus() = default;

bool CTradeStatus::OnCreate()
{
    GetMessages().AddNotifyWnd(GetSafeHwnd());
    DealMgr()->AddNotifyWnd(GetSafeHwnd());
    return true;
}

// One is back only when it is connected: a line that he no longer needs has nothing to tell.
void CTradeStatus::OnMsgNews(MsgKind kind, const CMsgSymbol& connection)
{
    constexpr int kAskingPeriod = 10'000;
    // The status is just filed here. The verdict waits for news of the Connections kind, so
    // several changes can end in a single notice.
    if (kind == MsgKind::Status) lines_[{connection.GetOwner().service, connection.GetTopic().id}] = connection.status;
    if (kind != MsgKind::Connections) return;
    // This has to come before broken is filled, or a line that went with a logout would be told as
    // lost. A line without a service goes once the message bus no longer has it open.
    std::erase_if(lines_, [](const auto& line) {
        const auto& [service, id] = line.first;
        return service.empty() ? !GetMessages().IsOpen(id) : !DealMgr() || !DealMgr()->IsLoggedIn(service);
    });
    std::set<Line> broken;
    for (const auto& [line, status] : lines_)
        if (IsNeeded(line) && !IsConnected(status)) broken.insert(line);
    const std::set<Line> former = std::exchange(broken_, broken);
    // A former line that was erased above is not found here, so a logout that empties the broken
    // set does not pass for a return.
    const bool isBack = std::ranges::any_of(former, [this](const Line& line) {
        const auto found = lines_.find(line);
        return found != lines_.end() && IsConnected(found->second);
    });
    if (broken.empty()) {
        asking_.Stop();
    } else if (!asking_.IsRunning()) {
        // Called before Start, so asksOnly is false in this first round; the rounds of the running
        // timer set it.
        AskForLists();
        asking_.Start(kAskingPeriod);
    }
    // One notice for the first loss and one for the full return. If A breaks, he is told; if B
    // breaks too, or A returns while B is still broken, he is not; when B returns as well, he is
    // told that the reports are back.
    if (broken.empty() ? isBack : former.empty())
        GetFrameMgr()->GetNotices().Show(
            PlainNotice{text::ActiveReport, broken.empty() ? text::ReportLineIsBack : text::ReportLineLost});
    Update();
}

// Nobody tells meanwhile what becomes of his orders. No page of the brokerage is loaded again for it: he may be
// filling in an order there.
void CTradeStatus::AskForLists()
{
    for (int index = 0; index < GetTrading().GetServiceCount(); ++index)
        if (const CString service = GetTrading().GetServiceTSID(index); LmMissesReports(service))
            LmpPostNotify({.service = service, .asksOnly = asking_.IsRunning()});
}

// A service that is not logged in adds a text but counts as neither good nor bad, so before any
// login both counts are 0.
CTradeStatus::Light CTradeStatus::GetTradeState() const
{
    Light light;
    for (int index = 0; index < GetTrading().GetServiceCount(); ++index) {
        CString state = manager_.IsLoggingIn() ? text::LoggingIn : text::NotLoggedIn;
        if (manager_.IsLoggedIn(index)) {
            const bool isAnswering = manager_.GetTradeData(index).IsAnswering();
            ++(isAnswering ? light.good : light.bad);
            state = isAnswering ? text::LoggedIn : text::TradeServerSilent;
        }
        light.lines.push_back(GetTrading().GetServiceName(index) + "-" + state);
    }
    // The last error is shown only while no service answers; beside a working one it would
    // mislead.
    if (light.good == 0 && !manager_.GetLastErrorText().empty()) light.lines.push_back(manager_.GetLastErrorText());
    return light;
}

// Report lines come from two places: the accounts of services that are logged in, and the watched
// lines of the message bus. Accounts without a message id have none and are passed over.
CTradeStatus::Light CTradeStatus::GetReportState() const
{
    Light light;
    const auto add = [&light](const CString& name, MsgStatus status) {
        const CString state = IsConnected(status)            ? text::Connected
                              : status == MsgStatus::Refused ? text::ReportLineRefused
                                                             : text::Connecting;
        const CString line = name + "-" + state;
        // Two accounts on one server are counted twice but listed once: with both connected, good
        // is 2 and there is one text.
        ++(IsConnected(status) ? light.good : light.bad);
        if (std::ranges::count(light.lines, line) == 0) light.lines.push_back(line);
    };
    for (int index = 0; index < GetTrading().GetServiceCount(); ++index) {
        if (!manager_.IsLoggedIn(index)) continue;
        for (const AccInfo& account : GetTrading().GetTSObject(index)->GetAccounts()) {
            if (account.messageID.empty()) continue;
            const auto found = lines_.find({GetTrading().GetServiceTSID(index), account.messageID});
            // A line of which no news has come yet counts as None, so it is bad and reads as
            // connecting.
            add(Format("%s[%s:%d]", account.messageServerName, account.messageServer, account.messagePort),
                found != lines_.end() ? found->second : MsgStatus::None);
        }
    }
    for (const auto& [line, status] : lines_)
        if (line.first.empty() && IsNeeded(line)) add(line.second, status);
    // Added after the counting, so that good and bad stay 0: offline is not the same as broken.
    if (light.lines.empty()) light.lines.push_back(text::Offline);
    return light;
}

void CTradeStatus::Update()
{
    if (!GetSafeHwnd() || GetTrading().GetServiceCount() == 0) return;
    const Light trading = GetTradeState(), reports = GetReportState();
    SetReportIconState(reports);
    LogReportLines(reports);
    // The frames are numbered without gaps as far as this loop is concerned: it ends at the first
    // index that gives null.
    for (int index = 0; CMainFrame* const frame = GetFrameMgr()->GetMainFrame(index); ++index) {
        ShowLight(*frame, statuspane::Trading, text::TradeLabel, trading);
        ShowLight(*frame, statuspane::Reports, text::ReportLabel, reports);
        ShowListButton(*frame);
        frame->GetStatusBar().Refresh();
        frame->OnUpdateFrameTitle();
    }
}

CString CTradeStatus::GetReportStateText() const
{
    if (GetTrading().GetServiceCount() == 0) return {};
    const Light light = GetReportState();
    // The order of the tests matters: one broken line makes the whole read as connecting, even if
    // others are connected.
    return light.bad > 0 ? text::Connecting : light.good > 0 ? text::Connected : text::NotConnected;
}

// Once for each change, and only after there was a line.
void CTradeStatus::LogReportLines(const Light& light)
{
    // Once something has been logged, the offline text is logged too, since logged_ is no longer
    // empty.
    if (logged_.empty() && light.good + light.bad == 0) return;
    const CString state = Join(light.lines, " ");
    if (std::exchange(logged_, state) != state) GetFrameMgr()->AddCommLog(Connection::Reports, state);
}

void CTradeStatus::ShowLight(CMainFrame& frame, int id, const CString& label, const Light& light)
{
    enum { On, Partly, Off };
    CStatusBar& bar = frame.GetStatusBar();
    // The pane is made at the first update of a frame and found again at later ones, so this may
    // be called as often as needed.
    if (!bar.FindPane(id)) bar.InsertPane({.id = id, .text = label}, statuspane::Clock);
    StatusPane& pane = *bar.FindPane(id);
    // The enum is the offset of the picture in the strip. One good and one bad line give Partly,
    // 1; without a good line it is Off, 2, however many are bad.
    pane.picture = CBitmap(IconId{icon::ConnectionLights.value + (light.good == 0  ? Off
                                                                  : light.bad == 0 ? On
                                                                                   : Partly)});
    pane.isDisabled = light.good == 0;
    pane.toolTip = Join(light.lines, "\n");
}

// Only for a customer who has his reports in the list.
void CTradeStatus::ShowListButton(CMainFrame& frame)
{
    CStatusBar& bar = frame.GetStatusBar();
    const bool isWanted = GetLoginInfo().reportWindow & kReportsInList;
    const StatusPane* const pane = bar.FindPane(statuspane::ReportList);
    // Called at each update, so it acts just when the pane and the setting disagree; an existing
    // button is left as it is.
    if (pane && !isWanted) bar.RemovePane(statuspane::ReportList);
    if (pane || !isWanted) return;
    auto button = std::make_unique<CButton>();
    const CString caption = text::ActiveReport;
    const ControlStyle style{.noTabStop = true};
    // If this fails no pane is inserted, and the next update tries again.
    if (!button->Create(
            bar, {.kind = ControlKind::Button, .id = cmd::ShowReportList.value, .text = caption, .style = style}))
        return;
    const int width = button->GetBestSize().cx;
    // The button outlives this function through its window, so the pane can keep a plain pointer
    // to it.
    CWnd& window = GiveToWindow(std::move(button));
    bar.InsertPane({.id = statuspane::ReportList, .width = width, .hasBorder = false, .window = &window},
                   statuspane::Login);
}

// --- The icon

void CTradeStatus::SetReportIconState(const Light& light)
{
    // Offsets into the strip of report states. Some stands for any broken line, even if none is
    // good.
    enum { None, All, Some };
    // A blinking icon is left alone while all lines are good, or the next update would end the
    // blinking before he has seen it. A broken line is shown at once, even so.
    if (!IsTradeLogin() || (icon_.IsCreated() && icon_.IsAnimated() && light.good > 0 && light.bad == 0)) return;
    const CBitmap picture(IconId{icon::ReportStates.value + (light.bad > 0 ? Some : light.good > 0 ? All : None)});
    const CString text = Format("%s: %s", CString(text::ActiveReport), Join(light.lines, " "));
    if (!icon_.IsCreated()) icon_.Create(*this, 2, picture, text);
    icon_.SetIcon(picture);
    icon_.SetToolTip(text);
}

void CTradeStatus::ShowReportNotice(const COrder& fill)
{
    constexpr int kPeriod = 500;
    // SetReportIconState makes the icon, and only for customers who log in to trade; for others a
    // fill passes without a balloon.
    if (!icon_.IsCreated()) return;
    icon_.Animate({CBitmap(icon::ReportBlinks), CBitmap(IconId{icon::ReportBlinks.value + 1})}, kPeriod);
    icon_.ShowBalloon(text::ApplicationTitle,
                      Format(text::FilledNotice, fill.DealTime.Format("%H:%M:%S"), fill.FormatSymbolString()));
}

void CTradeStatus::OnTrayIcon(int, TrayClick)
{
    // The still picture has to come first: Update would leave an icon that still blinks as it is.
    // Update then chooses the picture that fits the lines.
    icon_.SetIcon(CBitmap(icon::ReportStates));
    Update();
}
