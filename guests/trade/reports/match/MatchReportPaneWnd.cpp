/*
 * Shows the reports of the chosen accounts in a pane, as a table or as a ticker. Both views exist
 * side by side and both take in each batch of reports, whichever is visible, so switching needs no
 * new request. Menu commands alter the settings through Change, which then applies fonts, speed
 * and layout again. Connect hands the settings to the link, and both Connect and Reload empty the
 * two views before they ask the link for a refresh. Incoming messages are filtered by topic before
 * they reach the views.
 */
#include "trade/reports/match/MatchReportPaneWnd.h"

#include "NelmProxy/NelmProxy.h"
#include "draw/ColorSet.h"
#include "frame/MainFrame.h"
#include "program/Customer.h"
#include "program/FrameMgr.h"
#include "program/StoreNotice.h"
#include "resources/commands/Panes.h"
#include "resources/commands/TradeReports.h"
#include "resources/commands/Trading.h"
#include "resources/menus/TradeReports.h"
#include "resources/texts/TradeReports.h"
#include "symbols/StockMgr.h"
#include "trade/reports/match/MatchReportBarWnd.h"
#include "trade/reports/match/MatchReportModeData.h"
#include "trade/reports/match/MatchReportQuery.h"
#include "ui/DC.h"
#include "ui/Menu.h"

namespace
{
const RuntimeClass<CMatchReportPaneWnd> record;

using Data = CMatchReportModeData;

constexpr ControlId<CMatchReportListWnd> kList{9191};
constexpr int kMarquee = 9194;
// Indexed by the stored speed minus 1, so the order must stay that of the Speed enum, which starts
// at Fast = 1.
constexpr int kPaces[] = {CMarqueeData::kFast, CMarqueeData::kMedium, CMarqueeData::kSlow};
} // namespace

CMatchReportPaneWnd::CMatchReportPaneWnd()
{
    using Me = CMatchReportPaneWnd;
    On(kList, MRN_QUERY, &Me::OnQuery);
    On(WM_MSGNEWS, &Me::OnMsgNotify);
    On(WM_NELMNEWS, &Me::OnNelmNotify);
    On(WM_RELOAD, &Me::Reload);
    On(WM_ANOTHERCUSTOMER, &Me::Reload);
    // Usable in the table only, as the ticker has no title line.
    On(cmd::ShowPaneTitle, [this] { Change([](Data& settings) { settings.showTitle ^= true; }); })
        .When(&Me::IsTable)
        .Checked([this] { return GetSettings().showTitle; });
    On(cmd::MatchReportsAsTable, [this] {
        Change([](Data& settings) { settings.showType = Data::Table; });
    }).Checked(&Me::IsTable);
    On(cmd::MatchReportsAsTicker, [this] {
        Change([](Data& settings) { settings.showType = Data::Marquee; });
    }).Checked([this] { return !IsTable(); });
    constexpr std::pair<CommandId, int> kPageKeys[] = {
        {cmd::FirstReport, VK_HOME}, {cmd::PreviousReport, VK_PRIOR}, {cmd::NextReport, VK_NEXT}};
    // The commands send the list a key press, so menu and keyboard scroll through the same code.
    // Next needs rows below the page, the other two need a list that has been scrolled down.
    for (const auto& [command, key] : kPageKeys)
        On(command, [this, key] { SendMessage(list_->GetSafeHwnd(), WM_KEYDOWN({.code = key})); }).When([this, key] {
            return IsTable() && (key == VK_NEXT ? list_->HasRowsBelow() : list_->GetTopRow() > 0);
        });
    On(cmd::SetMatchReportSpeed, &Me::SetSpeed).When([this] { return !IsTable(); }).Checked(&Me::HasSpeed);
}

// The window must go while the members are alive and this class's handlers are still in force. In
// the base's destructor OnDestroy would no longer reach this class, and the link would not be
// disconnected there.
CMatchReportPaneWnd::~CMatchReportPaneWnd() { DestroyWindow(); }

CMatchReportModeData& CMatchReportPaneWnd::GetSettings() const { return static_cast<Data&>(*GetCurrentModeData()); }
bool CMatchReportPaneWnd::IsTable() const { return GetSettings().showType == Data::Table; }

// --- Its life

bool CMatchReportPaneWnd::OnCreate()
{
    // The list has to exist before the base creates the pane, since handlers such as Layout use it
    // without asking.
    list_.emplace(GetColors(), fonts_);
    return CPaneWnd::OnCreate() && list_->Create(*this, kList.value) && marquee_.Create(*this, kMarquee);
}

void CMatchReportPaneWnd::OnDestroy()
{
    link_.Disconnect();
    CPaneWnd::OnDestroy();
}

void CMatchReportPaneWnd::OnInitialUpdate()
{
    // On such a page the accounts come from the user's file, so they must be loaded before Connect
    // passes the settings to the link.
    if (IsSystemPage()) GetSettings().LoadMatchReportSettings();
    list_->OfferQuery(HasMatchReportPages());
    marquee_.SetMode(CMarqueeWnd::Mode::AutoStart);
    OnFontChanged();
    CPaneWnd::OnInitialUpdate();
    Connect();
}

void CMatchReportPaneWnd::Connect()
{
    // If the link answers false, the reports on show stay. Otherwise old ones are removed before
    // Refresh, so that nothing it brings is wiped again.
    if (!link_.Connect(GetSettings())) return;
    list_->GetStore().Clear();
    marquee_.ClearReports();
    list_->ShowRows();
    link_.Refresh();
}

void CMatchReportPaneWnd::Reload()
{
    // Unlike Connect, this keeps the link as it is and just fetches the reports anew.
    if (!IsReady()) return;
    list_->GetStore().Clear();
    marquee_.ClearReports();
    list_->ShowRows();
    link_.Refresh();
}

// --- Its settings

void CMatchReportPaneWnd::Change(const std::function<void(CMatchReportModeData&)>& change)
{
    change(GetSettings());
    SetPageModified(PageChange::Content);
    // Does more than fonts: it also sets the ticker's speed, lays the pane out and redraws the
    // rows. It does not connect again, so a change of accounts or channels needs ApplyModeSetting.
    OnFontChanged();
}

void CMatchReportPaneWnd::SetSpeed(int place)
{
    // Places count from 0, speeds from 1: place 2 becomes Slow, which is 3.
    Change([place](Data& settings) { settings.speed = static_cast<Data::Speed>(place + Data::Fast); });
}

bool CMatchReportPaneWnd::HasSpeed(int place) const { return GetSettings().speed == place + Data::Fast; }

void CMatchReportPaneWnd::ApplyModeSetting(const CModeData& changed)
{
    CPaneWnd::ApplyModeSetting(changed);
    if (IsSystemPage()) {
        // The file is written before the bars in the main windows are told to take accounts. The
        // loop ends at the first place without a frame.
        if (!GetSettings().SaveMatchReportSettings()) TellNotStored(text::MatchReportTitle);
        for (int place = 0; const CMainFrame* const frame = GetFrameMgr()->GetMainFrame(place); ++place)
            frame->FindPart<CFrameMatchReports>()->TakeAccounts();
    }
    Connect();
}

void CMatchReportPaneWnd::OnFontChanged()
{
    GetSettings().ApplyDefaultFonts();
    fonts_.SetFontSize(GetSettings().fontSize);
    fonts_.SetFontFaces(GetSettings().textFont, GetSettings().digitFont);
    marquee_.settings.fontSize = GetSettings().fontSize;
    marquee_.settings.SetSpeed(kPaces[GetSettings().speed - 1]);
    marquee_.MeasureSegment();
    Layout();
    list_->ShowRows();
}

// --- Places

int CMatchReportPaneWnd::GetTitleHeight() const
{
    const bool hasTitle = GetSettings().showTitle && IsTable();
    // One and a half text heights: 16 pixels give a title of 24. Layout takes the 0 of a hidden
    // title as the list's upper edge.
    return hasTitle ? fonts_.GetFont(FontKind::Text, 1).GetHeight() * 3 / 2 : 0;
}

void CMatchReportPaneWnd::Layout()
{
    // A size may arrive before the pane has its settings, and GetSettings dereferences them
    // unchecked.
    if (!GetCurrentModeData()) return;
    const bool isTicker = !IsTable();
    CRect rest = GetClientRect();
    marquee_.MoveWindow(rest);
    // In a pane lower than its title the list gets an empty rectangle instead of an inverted one:
    // a title of 24 in a height of 10 gives top 10.
    rest.top = std::min(GetTitleHeight(), rest.bottom);
    list_->MoveWindow(rest);
    list_->ShowWindow(!isTicker);
    marquee_.ShowWindow(isTicker);
    marquee_.Pause(!isTicker);
    Invalidate();
}

void CMatchReportPaneWnd::DrawBody(CDC& dc)
{
    const CDCFontSelector font(dc, fonts_.GetFont(FontKind::Text, 1).GetFont());
    dc.SetTextColor(GetColors().GetColor(color::Text));
    dc.SetBkMode(TRANSPARENT);
    CString title = text::MatchReportTitle;
    if (GetSettings().GetAccounts().empty()) title += "  " + CString(text::MatchNoAccounts);
    dc.DrawText(title, {2, 0, GetClientRect().right, GetTitleHeight()}, DT_VCENTER | DT_SINGLELINE);
}

void CMatchReportPaneWnd::OnContextMenu(CPoint onScreen)
{
    // The ticker is held for as long as the menu call lasts, and must be released afterwards or it
    // would stay still.
    marquee_.SetHold(true);
    ShowContextMenu(CMenu(menu::MatchReportPane), onScreen);
    marquee_.SetHold(false);
}

// --- What comes

void CMatchReportPaneWnd::OnQuery(const CMatchReportRec& report)
{
    if (CMainFrame* const frame = GetOwnerFrame(*this)) OpenMatchReportPage(*frame, report);
}

void CMatchReportPaneWnd::OnNelmNotify(const NelmAnswer& answer)
{
    // Answers of other kinds are ignored; this one makes the link look at the settings again.
    if (IsReady() && std::holds_alternative<SalesAuth>(answer.result)) Connect();
}

void CMatchReportPaneWnd::OnMsgNotify(MsgKind kind, const CMsgSymbol& subscription)
{
    if (!link_.IsMyID(subscription.GetTopic())) return;
    // The store can drop the reports of a single topic. The ticker is emptied as a whole, so
    // reports of other topics leave it too.
    if (kind == MsgKind::Reset || kind == MsgKind::Closing) {
        list_->GetStore().RemoveSubscription(subscription.GetTopic());
        marquee_.ClearReports();
    } else if (kind == MsgKind::Row || kind == MsgKind::Rows) {
        list_->GetStore().ImportMessage(subscription);
        marquee_.AddReportMessage(subscription);
    }
    list_->ShowRows();
}
