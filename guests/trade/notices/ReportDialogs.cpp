/*
 * Shows order reports in a list window and edits the settings of how they are told. A report goes
 * to the end of reports_ and to the top of the rows; the items of a row hold its place in
 * reports_, so whatever removes from that vector has to build the rows anew. A report is marked
 * read when it is added as such or the window is hidden; the others go through AddUnread, which
 * also asks how long they could be seen. Laying out, placing and raising run from timers, after
 * the call that asked for them.
 */
#include "trade/notices/ReportDialogs.h"

#include "base/LoginInfo.h"
#include "base/UserFolders.h"
#include "core/Thread.h"
#include "frame/MainFrame.h"
#include "kyTrade/TradeColor.h"
#include "kyUtil/ServerTime.h"
#include "program/FrameMgr.h"
#include "program/MiniMode.h"
#include "resources/dialogs/Program.h"
#include "resources/dialogs/TradeLogin.h"
#include "resources/pictures/TradeLogin.h"
#include "resources/texts/TradeLogin.h"
#include "services/KywMgr.h"
#include "trade/notices/ActReportWnd.h"
#include "trade/notices/ReportRows.h"
#include "trade/notices/ReportTexts.h"
#include "ui/DC.h"
#include "ui/FrameDrag.h"
#include "ui/Popup.h"
#include "ui/Screen.h"
#include "ui/Seen.h"

namespace
{
constexpr ControlId<CXTPReportControl> kRows{dialog::OrderReports::Reports.value};
enum Column { Time, Kind, Account, Text };

// Of the text and behind it.
std::pair<ColorIndexVaz, ColorIndexVaz> GetColors(const COrder& report)
{
    using enum ColorIndexVaz;
    if (HasGoneWrong(report)) return {ReportFailure, ReportFailureBk};
    if (report.BS == Lm_BS::Buy) return {ReportBuy, ReportBuyBk};
    if (report.BS == Lm_BS::Sell) return {ReportSell, ReportSellBk};
    return {ReportOther, ReportOtherBk};
}

IconId GetMark(const COrder& report)
{
    // Their order is that of the icons from icon::ReportMarks on: a sell fill is 3, so its icon is
    // ReportMarks + 3. What has gone wrong comes before buy and sell.
    enum { BuyOrder, SellOrder, BuyFill, SellFill, Other, Failure };
    const bool isFill = report.ReportFlags & orderreport::Fill;
    const int place = HasGoneWrong(report)       ? Failure
                      : report.BS == Lm_BS::Buy  ? (isFill ? BuyFill : BuyOrder)
                      : report.BS == Lm_BS::Sell ? (isFill ? SellFill : SellOrder)
                                                 : Other;
    return {icon::ReportMarks.value + place};
}

// A text behind a small picture.
class CMarkedItem : public CXTPReportRecordItemText
{
public:
    CMarkedItem(CString text, IconId mark) : CXTPReportRecordItemText(std::move(text)), mark_(mark) {}
    // 3 + 16 = 19, as far as OnDrawCaption moves the text to the right; the two have to change
    // together.
    int GetExtraWidth(const ReportCell&) const override { return kGap + kSide; }

protected:
    void OnDrawCaption(CDC& dc, const ReportCell& cell, const CRect& room, const ReportMetrics& metrics) override
    {
        dc.DrawBitmap({room.left + kGap, room.CenterPoint().y - kSide / 2}, CBitmap(mark_));
        const CRect rest{room.left + kGap + kSide, room.top, room.right, room.bottom};
        CXTPReportRecordItemText::OnDrawCaption(dc, cell, rest, metrics);
    }

private:
    static constexpr int kGap = 3, kSide = 16;
    const IconId mark_;
};

struct Switch {
    ControlId<CButton> box;
    int LoginSettings::*bits;
    int bit;
};

using Settings = dialog::ActiveReportSettings;
constexpr Switch kSwitches[] = {
    {Settings::Shows, &LoginSettings::reportOptions, kReportPopups},
    {Settings::Switches, &LoginSettings::reportOptions, kReportSwitchesAccount},
    {Settings::Accepted, &LoginSettings::reportWarnings, kWarnOfAcceptance},
    {Settings::Refused, &LoginSettings::reportWarnings, kWarnOfRefusals},
    {Settings::Fills, &LoginSettings::reportWarnings, kWarnOfFills},
    {Settings::Others, &LoginSettings::reportWarnings, kWarnOfFillsAndUnsolicited},
    {Settings::Fades, &LoginSettings::reportWarnings, kWarningsFade},
    {Settings::InList, &LoginSettings::reportWindow, kReportsInList},
};
} // namespace

CTime GetWallClock() { return ReadWallClock(FormatServerTime(GetServices()->GetMgrKys().GetServerTime())); }

// The default day is worked out anew at each call: past midnight, a report of the evening before
// gets its month and day.
const char* GetMomentPattern(CTime time, int day) { return time.GetDate() == day ? "%H:%M:%S" : "%m/%d %H:%M:%S"; }

CString FormatReportTime(const COrder& report)
{
    const CTime time = report.DealTime != CTime() ? report.DealTime : GetWallClock();
    // Padded to three digits, or 7 milliseconds would read as .7; a report without a type goes
    // without them.
    const bool isFine = report.DealType == Lm_DEAL::Stock && report.ReportType != 0;
    return time.Format(GetMomentPattern(time)) + (isFine ? Format(".%03d", report.DealTimeMs) : "");
}

int GetReadingTime() { return std::max(GetLoginInfo().reportSeconds, 1) * 1'000; }

bool HasHadTimeToRead(std::int64_t since)
{
    return GetFrameMgr()->FindPart<CMiniMode>()->GetTimeSeen(since) >= GetReadingTime();
}

void AddUnread(std::vector<COrder>& unread, const COrder& report, bool hasRead)
{
    using namespace orderreport;
    // Having been read spares only fills and earlier reports from being told again. One that has
    // gone wrong is added even if hasRead is true, and a plain acceptance is not added in either
    // case.
    const bool isUnread = (report.ReportFlags & (Fill | Earlier)) && !hasRead;
    if (isUnread || HasGoneWrong(report)) unread.push_back(report);
}

CWinActReportDlg::CWinActReportDlg(CWnd* owner, std::function<void()> onClosed)
    : CPinnedDlg(dialog::OrderReports::Id), onClosed_(std::move(onClosed))
{
    SetOwner(owner);
    On(kRows, RN_DBLCLK, &CWinActReportDlg::OnDoubleClick);
    // The columns follow the order of Column, and InsertRow adds its items in the same order.
    // Together they are 840 wide, 20 less than Place makes the window.
    rows_.GetColumns().Add(Time, text::ReportTimeColumn, 120);
    rows_.GetColumns().Add(Kind, text::ReportKindColumn, 100);
    rows_.GetColumns().Add(Account, text::ReportAccountColumn, 150);
    rows_.GetColumns().Add(Text, text::ReportTextColumn, 470);
}

CWinActReportDlg::~CWinActReportDlg() = default;

bool CWinActReportDlg::OnInitDialog()
{
    ShowBesideWork(*this);
    CPinnedDlg::OnInitDialog();
    CPopup::KeepClearOf(*this);
    Place();
    // False leaves the focus alone; true would have the dialog give it to a control and take the
    // keyboard from his work.
    return false;
}

// In the corner of his page, whichever he turns to: the order bar below it stays free for his next order. Where he has
// put it himself it stays.
void CWinActReportDlg::Place()
{
    constexpr int kWidth = 860, kNextLook = 300;
    // Each look orders the next one, 300 ms later, while the window is visible. Once it is hidden
    // the chain ends, and Show(true) starts it again.
    if (IsWindowVisible()) placing_.StartOnce(kNextLook);
    // Any difference from the last place given here is taken as his own move. Before the first
    // placing there is nothing to compare, so that one goes ahead.
    if (placed_ && GetWindowRect() != *placed_) return;
    const CMainFrame* const frame = GetFrameMgr()->GetActiveFrame();
    const CRect room = frame ? frame->GetMiddle().Offset(frame->ClientToScreen({})) : GetMonitors().front().workArea;
    const int top = room.bottom - GetWindowRect().Height();
    MoveWindow(MoveOntoScreen({room.right - kWidth, top, room.right, room.bottom}));
    // Read back, not copied from the rectangle asked for: the window may have ended up with
    // another one, and the next look would take that for his move.
    placed_ = GetWindowRect();
}

bool CWinActReportDlg::CreateContent()
{
    rows_.Populate();
    return rows_.Create(*this, kRows.value, GetContentRect());
}

// A list of orders brings thousands in one go: they are laid out together.
void CWinActReportDlg::AddReport(const COrder& report, bool isRead)
{
    reports_.push_back({report, GetTickCount(), isRead});
    InsertRow(static_cast<int>(reports_.size()) - 1);
    layout_.StartOnce(0);
}

// Each row goes in at the top, so the calls must run from the oldest report to the newest.
void CWinActReportDlg::InsertRow(int place)
{
    const COrder& report = reports_[place].order;
    const ReportContent content = GetReportContent(report);
    const auto [ink, paper] = GetColors(report);
    CXTPReportRecord& row = rows_.GetRecords().InsertAt(0, std::make_shared<CXTPReportRecord>());
    row.AddItem<CMarkedItem>(FormatReportTime(report), GetMark(report));
    for (const CString& text :
         {content.title, content.account, Trim(Replace(content.order, "\n", " ") + " " + content.reason)})
        row.AddItem<CXTPReportRecordItemText>(text);
    for (int column = 0; column < row.GetItemCount(); ++column) {
        CXTPReportRecordItem& item = *row.GetItem(column);
        item.textColor = GetColor(ink);
        item.backgroundColor = GetColor(paper);
        item.isBold = report.ReportFlags & orderreport::Fill;
        item.data = place;
    }
}

std::vector<COrder> CWinActReportDlg::ListUnread() const
{
    std::vector<COrder> unread;
    for (const Report& report : reports_)
        if (!report.isRead) AddUnread(unread, report.order, HasHadTimeToRead(report.since));
    return unread;
}

std::vector<COrder> CWinActReportDlg::Withdraw(const std::function<bool(const COrder& report)>& isMeant)
{
    std::vector<COrder> unread;
    const auto goes = [&](const Report& report) {
        const bool isGone = isMeant(report.order);
        // Has to be noted here, as the report is gone after erase_if. That asks about each report
        // once, so none is added twice.
        if (isGone && !report.isRead) AddUnread(unread, report.order, HasHadTimeToRead(report.since));
        return isGone;
    };
    if (std::erase_if(reports_, goes) == 0) return unread;
    // The places have moved up: if the first of three goes, the last has place 1, not 2. Rows kept
    // with their old places would open another order or reach past the end.
    rows_.GetRecords().RemoveAll();
    for (int place = 0; place < std::ssize(reports_); ++place)
        InsertRow(place);
    rows_.Populate();
    return unread;
}

// With a new report it comes to the front, or without its pin he would never see one.
void CWinActReportDlg::Show(bool show)
{
    for (Report& report : reports_)
        report.isRead |= !show;
    // Called after the marks are set, so ListUnread has nothing more to give by now. The owner
    // must not destroy this window in the call, as it is still used below.
    if (!show) onClosed_();
    if (show) placing_.StartOnce(0); // a login tells of them before its bars are there
    // A window in sight is only raised. Otherwise it is created at its first showing, and hiding
    // one that was never created does nothing.
    if (show && IsWindowVisible()) front_.StartOnce(0);
    else if (GetSafeHwnd() || (show && CreateModeless())) ShowWindow(show);
}

void CWinActReportDlg::Toggle()
{
    button_.Press(this, [this](bool show) {
        // Goes through OnCancel, so the button can't hide an unseen failure either.
        if (!show) return OnCancel();
        Show(true);
        BringForward(*this);
    });
}

// What has gone wrong just before he closes it he has not read: then it stays.
void CWinActReportDlg::OnCancel()
{
    const auto isNew = [](const Report& report) {
        return !report.isRead && HasGoneWrong(report.order) && !HasBeenSeen(report.since);
    };
    if (std::ranges::none_of(reports_, isNew)) Show(false);
}

void CWinActReportDlg::OnDoubleClick(const ReportCell& cell)
{
    // A click beside the rows has no item. The order is copied, so changes to reports_ during the
    // call don't touch it.
    if (cell.item) CActReportWnd::OpenReportNotification(COrder(reports_[cell.item->data].order));
}

CActReportSettingDlg::CActReportSettingDlg(CWnd* owner) : CDialog(Settings::Id, owner) {}

// The one value that can be refused comes first, so that nothing changes then.
void CActReportSettingDlg::DoDataExchange(CDataExchange& dx)
{
    CLoginInfo& known = GetLoginInfo();
    dx(Settings::Seconds, known.reportSeconds, {1, 60});
    dx(Settings::Sound, known.hasReportSound);
    for (const auto& [box, bits, bit] : kSwitches) {
        bool isOn = known.*bits & bit;
        dx(box, isOn);
        // Leaves the other bits of the same word alone: from 5, switching off bit 4 gives 5 & ~4 =
        // 1, and on again 1 | 4 = 5.
        known.*bits = isOn ? known.*bits | bit : known.*bits & ~bit;
    }
}

void CActReportSettingDlg::OnOK()
{
    if (!FromControls()) return;
    GetLoginInfo().Save(GetUserSettings("Settings"));
    EndDialog(DialogResult::Ok);
}
