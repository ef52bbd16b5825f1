/*
 * Lists trade reports in a window at the screen's corner, and edits how reports are announced. The
 * list keeps its reports in reports_, oldest first, whether or not its window exists, and shows
 * them newest first; the methods that add, remove and open rows rely on that reversed order. The
 * settings dialog works directly on the shared login settings and saves them on OK.
 */
#include "trade/notices/ReportDialogs.h"

#include "base/LoginInfo.h"
#include "base/UserFolders.h"
#include "resources/dialogs/Program.h"
#include "resources/dialogs/TradeLogin.h"
#include "resources/texts/TradeLogin.h"
#include "trade/notices/ActReportWnd.h"
#include "trade/notices/ReportTexts.h"
#include "ui/Screen.h"

namespace
{
constexpr ControlId<CListCtrl> kRows{dialog::OrderReports::Reports.value};

// Ties a check box to one bit of one of the integer settings, so that a single loop can serve them
// all.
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

CString FormatReportTime(const COrder& report)
{
    // A report without a time gets the present one. Milliseconds appear only for stock reports
    // that have a type, as in 09:30:00.250.
    const CTime time = report.DealTime != CTime() ? report.DealTime : CTime::GetCurrentTime();
    const bool isFine = report.DealType == Lm_DEAL::Stock && report.ReportType != 0;
    return time.Format("%H:%M:%S") + (isFine ? Format(".%03d", report.DealTimeMs) : "");
}

CWinActReportDlg::CWinActReportDlg(CWnd* owner) : CXTResizeDialog(dialog::OrderReports::Id, owner)
{
    On(kRows, NM_DBLCLK, &CWinActReportDlg::OnDoubleClick);
}

CWinActReportDlg::~CWinActReportDlg() = default;

bool CWinActReportDlg::OnInitDialog()
{
    constexpr CSize kSize{700, 240};
    if (!rows_.Create(*this, {.kind = ControlKind::ListView, .id = kRows.value, .rect = GetClientRect()})) return true;
    rows_.InsertColumn(0, text::ReportTimeColumn, 90);
    rows_.InsertColumn(1, text::ReportKindColumn, 80);
    rows_.InsertColumn(2, text::ReportAccountColumn, 140);
    rows_.InsertColumn(3, text::ReportTextColumn, 360);
    rows_.ShowWindow(true);
    // Reports that came before the window did are shown now. Each goes in at row 0, so the last
    // one ends on top.
    for (const COrder& report : reports_)
        InsertRow(report);
    SetResize(kWhole, {kRows.value});
    // The bottom right corner of the work area, on the monitor where the window was created.
    const CRect room = MonitorFromRect(GetWindowRect()).workArea;
    MoveWindow({room.right - kSize.cx, room.bottom - kSize.cy, room.right, room.bottom});
    return true;
}

void CWinActReportDlg::AddReport(const COrder& report)
{
    reports_.push_back(report);
    if (GetSafeHwnd()) InsertRow(report);
}

void CWinActReportDlg::InsertRow(const COrder& report)
{
    const ReportContent content = GetReportContent(report);
    rows_.InsertItem(0, FormatReportTime(report));
    rows_.SetItemText(0, 1, content.title);
    rows_.SetItemText(0, 2, content.account);
    // Trimming removes the joining blank where either part is empty.
    rows_.SetItemText(0, 3, Trim(content.order + " " + content.reason));
}

void CWinActReportDlg::RemoveReports(const CString& service)
{
    std::erase_if(reports_, [&service](const COrder& report) { return report.TSID == service; });
    if (!GetSafeHwnd()) return;
    // Rows do not know their service, so the list is built again from what remains.
    rows_.DeleteAllItems();
    for (const COrder& report : reports_)
        InsertRow(report);
    if (reports_.empty()) ShowWindow(false);
}

void CWinActReportDlg::Show(bool show)
{
    if (show == IsWindowVisible()) return;
    // Read before the window is created or shown, as either may take the activation; afterwards
    // the foreground goes back to it, so that a report does not interrupt typing.
    const WndPtr<CWnd> active(GetActiveWindow());
    if (GetSafeHwnd() || CreateModeless()) ShowWindow(show);
    if (show && active) active->SetForegroundWindow();
}

void CWinActReportDlg::OnDoubleClick(int row, int)
{
    // Rows run against the vector: of three reports, row 0 is the one at index 2. A double click
    // beside the rows is ignored.
    if (row >= 0 && row < std::ssize(reports_)) CActReportWnd::OpenReportNotification(reports_.rbegin()[row]);
}

CActReportSettingDlg::CActReportSettingDlg(CWnd* owner) : CDialog(Settings::Id, owner) {}

// The one value that can be refused comes first, so that nothing changes then.
void CActReportSettingDlg::DoDataExchange(CDataExchange& dx)
{
    CLoginInfo& known = GetLoginInfo();
    dx(Settings::Seconds, known.reportSeconds, {1, 60});
    dx(Settings::Sound, known.hasReportSound);
    for (const auto& [box, bits, bit] : kSwitches) {
        // The same line serves both directions: filling the boxes writes each bit back unchanged.
        // Other bits of the integer stay: 5 with bit 4 switched off becomes 1.
        bool isOn = known.*bits & bit;
        dx(box, isOn);
        known.*bits = isOn ? known.*bits | bit : known.*bits & ~bit;
    }
}

void CActReportSettingDlg::OnOK()
{
    // After a refused value the dialog stays open and nothing is saved.
    if (!FromControls()) return;
    GetLoginInfo().Save(GetUserSettings("Settings"));
    EndDialog(DialogResult::Ok);
}
