#include "trade/reports/match/MatchReportBarWnd.h"

#include "KYSProxy/KYSProxy.h"
#include "NelmProxy/NelmProxy.h"
#include "base/AppSettings.h"
#include "draw/ColorSet.h"
#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "kyTrade/TradeMessages.h"
#include "menus/MainMenus.h"
#include "pages/DocumentMessages.h"
#include "resources/commands/Frame.h"
#include "resources/menus/Bars.h"
#include "resources/menus/TradeReports.h"
#include "resources/texts/TradeReports.h"
#include "symbols/StockMgr.h"
#include "trade/reports/match/MatchReportModeData.h"
#include "trade/reports/match/MatchReportQuery.h"
#include "trade/reports/match/MatchReportSheets.h"
#include "ui/DC.h"
#include "ui/Menu.h"

namespace
{
const FramePart<CFrameMatchReports> record;

constexpr int kBar = 59440;
constexpr ControlId<CMatchReportListWnd> kList{9231};
constexpr const char* kShown = "ShowMatchReporBar"; // as it has always been stored
} // namespace

CMatchReportBarWnd::CMatchReportBarWnd()
{
    On(kList, MRN_QUERY, &CMatchReportBarWnd::OnQuery);
    On(WM_MSGNEWS, &CMatchReportBarWnd::OnMsgNotify);
}

CMatchReportBarWnd::~CMatchReportBarWnd() = default;

bool CMatchReportBarWnd::Create(CMainFrame& frame)
{
    list_.emplace(frame.GetColorSet(), fonts_);
    if (!CWnd::Create({.parent = &frame, .id = kBar, .style = WS_CHILD}) || !list_->Create(*this, kList.value))
        return false;
    frame.AddBar(*this, Side::Bottom);
    frame.ShowControlBar(*this, false);
    return GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
}

void CMatchReportBarWnd::OnDestroy()
{
    link_.Disconnect();
    if (GetStockMgr()) GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    CControlBar::OnDestroy();
}

CSize CMatchReportBarWnd::CalcFixedLayout(bool) const
{
    constexpr int kEdges = 6;
    return {0, rows_ * list_->GetRowHeight() + list_->GetHeaderHeight() + kEdges};
}

void CMatchReportBarWnd::OnSize(CSize size)
{
    constexpr int kTop = 2;
    list_->MoveWindow({0, kTop, size.cx, std::max(size.cy, kTop)});
}

// Where there is no list to show.
void CMatchReportBarWnd::OnPaint()
{
    CPaintDC dc(*this);
    const CColorSet& colors = GetOwnerFrame(*this)->GetColorSet();
    dc.FillSolidRect(GetClientRect(), colors.GetColor(color::Ground));
    const CDCFontSelector font(dc, fonts_.GetFont(FontKind::Text).GetFont());
    dc.SetTextColor(colors.GetColor(color::Text));
    dc.SetBkMode(TRANSPARENT);
    dc.DrawText(CString(text::MatchNoAccounts), GetClientRect(), DT_CENTER | DT_VCENTER | DT_SINGLELINE);
}

void CMatchReportBarWnd::ApplySettings(const CMatchReportModeData& settings)
{
    rows_ = settings.rows;
    fonts_.SetFontSize(settings.fontSize);
    fonts_.SetFontFaces(settings.textFont, settings.digitFont);
    list_->ShowWindow(!settings.GetAccounts().empty());
    list_->OfferQuery(HasMatchReportPages());
    if (link_.Connect(settings)) {
        list_->GetStore().Clear();
        link_.Refresh();
    }
    list_->ShowRows();
    if (GetFrame()) GetFrame()->RecalcLayout();
}

void CMatchReportBarWnd::Disconnect()
{
    link_.Disconnect();
    list_->GetStore().Clear();
    list_->ShowRows();
}

void CMatchReportBarWnd::OnContextMenu(CPoint onScreen)
{
    CMenu(menu::MatchReportBar).TrackPopupMenu(onScreen, *GetFrame());
}

void CMatchReportBarWnd::OnQuery(const CMatchReportRec& report)
{
    if (CMainFrame* const frame = GetOwnerFrame(*this)) OpenMatchReportPage(*frame, report);
}

void CMatchReportBarWnd::OnMsgNotify(MsgKind kind, const CMsgSymbol& subscription)
{
    if (!link_.IsMyID(subscription.GetTopic())) return;
    if (kind == MsgKind::Reset || kind == MsgKind::Closing)
        list_->GetStore().RemoveSubscription(subscription.GetTopic());
    else if (kind == MsgKind::Row || kind == MsgKind::Rows) list_->GetStore().ImportMessage(subscription);
    list_->ShowRows();
}

// --- The main window's part

CFrameMatchReports::CFrameMatchReports(CMainFrame& frame) : frame_(frame), tools_(frame)
{
    using Me = CFrameMatchReports;
    On(cmd::ShowMatchReportBar, [this] { Show(!bar_.IsShown()); }).When(&Me::IsOffered).Checked([this] {
        return bar_.IsShown();
    });
    On(cmd::MatchReportBarSettings, &Me::EditSettings).When(&Me::IsOffered);
    On(WM_NELMNEWS, &Me::OnNelmNotify);
    On(WM_CHILDACTIVATED, &Me::OnChildActivated);
    On(WM_DEALCHANGED, &Me::FillToolBar);
    On(WM_INITCOMMANDSPOPUP, &Me::OnInitPopup);
    On(WM_RELOADSETTINGS, &Me::BeginSession);
}

CFrameMatchReports::~CFrameMatchReports() = default;

bool CFrameMatchReports::OnFrameCreate() { return bar_.Create(frame_) && tools_.Create(frame_); }

void CFrameMatchReports::FillToolBar()
{
    if (tools_.IsShown()) tools_.SetCommands(toolbar::MatchReport);
}

// In their workspace the reports have a bar of their own instead of the menus.
void CFrameMatchReports::OnChildActivated(int slot)
{
    const bool areReports = frame_.GetWorkspaces().GetPageTabKind(slot) == TabKind::Report;
    const CFrameWnd::LayoutPause pause(frame_);
    frame_.ShowControlBar(tools_, areReports);
    FillToolBar();
    if (slot >= kWorkspaceCount) frame_.ShowControlBar(frame_.GetMenus().GetBar(), !areReports);
}

// Without a channel no report could ever come.
bool CFrameMatchReports::HasRight() const
{
    return frame_.IsLoggedIn() && IsModuleEnabled(kMatchReportModule) && !KYSGetNelmInfo().channels.empty();
}

void CFrameMatchReports::BeginSession()
{
    hasSession_ = true;
    const CSettingsKey settings = frame_.GetRegConfig().GetKey("Setting");
    settings_.reset(static_cast<CMatchReportModeData*>(MakeModeData(pane::MatchReport).release()));
    settings_->LoadFromRegistry(settings);
    if (IsOffered()) bar_.ApplySettings(*settings_);
    frame_.ShowControlBar(bar_, IsOffered() && settings.GetInt(kShown) != 0); // it may be there from the one before
}

void CFrameMatchReports::TakeAccounts()
{
    if (!IsOffered() || !settings_->GetAccounts().empty()) return;
    settings_->LoadMatchReportSettings();
    bar_.ApplySettings(*settings_);
}

void CFrameMatchReports::EndSession()
{
    hasSession_ = false;
    bar_.Disconnect();
    frame_.ShowControlBar(bar_, false);
}

void CFrameMatchReports::FillMenus(CMenu& menu)
{
    if (HasRight()) return; // the menus are built before the session begins
    menu.Remove(cmd::ShowMatchReportBar);
    menu.Remove(cmd::MatchReportBarSettings);
}

void CFrameMatchReports::Show(bool show)
{
    frame_.ShowControlBar(bar_, show);
    frame_.GetRegConfig().GetKey("Setting").Set(kShown, show ? 1 : 0);
}

void CFrameMatchReports::EditSettings()
{
    CMatchReportBarDlg sheet;
    const std::unique_ptr<CModeData> changed = sheet.Edit(frame_, *settings_);
    if (!changed || !hasSession_) return;
    settings_->CopyFrom(*changed);
    settings_->ApplyDefaultFonts();
    settings_->SaveToRegistry(frame_.GetRegConfig().GetKey("Setting"));
    bar_.ApplySettings(*settings_);
    Show(true);
}

// Which accounts he may watch comes some time after his login.
void CFrameMatchReports::OnNelmNotify(const NelmAnswer& answer)
{
    if (IsOffered() && std::holds_alternative<SalesAuth>(answer.result)) bar_.ApplySettings(*settings_);
}
