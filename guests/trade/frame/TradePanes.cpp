/*
 * Runs the two dockable bars of the main window, one for orders and one for reports. The manager
 * keeps a wish for each: whether it is wanted, at which side or floating, and where. Loading
 * settings, Offer, ShowBar and DockTradePane change wishes or the offer; Apply then closes or
 * places the pane and lets Fill make its content, while OnPaneAction writes changes made on a pane
 * back into its wish. CTradePane holds either the order bar, whose height it fits to its width, or
 * a web page of the service. Install must have created the panes before they can be shown.
 */
#include "trade/frame/TradePanes.h"

#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "resources/commands/Trading.h"
#include "resources/pictures/QuickTrade.h"
#include "resources/texts/Frame.h"
#include "services/KywMgr.h"
#include "services/TradeSvcConfig.h"
#include "trade/book/TradeWindows.h"
#include "trade/login/WebTrade.h"
#include "trade/views/ViewTrade.h"
#include "ui/Bitmap.h"
#include "ui/Screen.h"
#include "ui/Seen.h"
#include "ui/Topmost.h"

namespace
{
using Bar = CTradePaneManager::Bar;

constexpr Bar kBars[] = {Bar::Order, Bar::Report};
// Indexed by the value of a Bar, like wishes_, so the order here must follow the enum.
constexpr const char* kSections[] = {"OrderBarProp", "ReportBarProp"};
constexpr CSize kReportSize{230, 150};
constexpr CSize kFloatingSize{900, 130};
constexpr int kLeastWidth = 420, kAnyWidth = 32000;
constexpr int kFloating = 4; // stored in place of a side

bool TakesOrdersByPage()
{
    const CMgrLm& services = GetServices()->GetMgrLm();
    const CTradeSvcConfig* const config = services.GetTradeSvcConfig(DealMgr()->GetActServiceTSID());
    return config && config->GetExtraConfig(ExtraConfig::TradeBar);
}

bool IsUpright(DockSide side) { return side == DockSide::Left || side == DockSide::Right; }

// Where he left it, if a monitor is still there; or else low over the page, the reports above the order bar.
CRect GetFloatingRect(Bar bar, const CRect& former, const CMainFrame& frame)
{
    // The centre decides, so a window partly off the screen still counts as there. Otherwise, over
    // a page from 0 to 1000 across with its bottom at 700, the order bar gets 50 to 950 across and
    // 570 to 700 down, the reports 440 to 570.
    if (!former.IsEmpty() && MonitorFromRect(former).workArea.Contains(former.CenterPoint())) return former;
    const CRect page = frame.GetMiddle().Offset(frame.ClientToScreen({}));
    const int left = page.CenterPoint().x - kFloatingSize.cx / 2;
    const int bottom = page.bottom - (bar == Bar::Report ? kFloatingSize.cy : 0);
    return {left, bottom - kFloatingSize.cy, left + kFloatingSize.cx, bottom};
}

// On a small screen the market needs it, until he wants the reports.
bool HasRoomForReports(const CWnd& frame)
{
    constexpr int kLeastHeight = 800;
    return MonitorFromRect(frame.GetWindowRect()).workArea.Height() >= kLeastHeight;
}
} // namespace

CTradePane::CTradePane(CXTPDockingPaneManager& manager, CMainFrame& frame) : panes_(manager), frame_(frame)
{
    On(WM_TRADEBARCHANGED, &CTradePane::FitBar);
}

CTradePane::~CTradePane() { DestroyWindow(); }

// Fill calls this whenever the bar is applied, so it must be cheap to repeat: a bar that exists is
// only told whether it works by keys.
void CTradePane::CreateTradeBar()
{
    if (TakesOrdersByPage()) return CreateWebTrade();
    const bool isByKeys = DealMgr()->GetTradeSetting().WantsKeyboardBar();
    if (bar_) return bar_->SetByKeys(isByKeys);
    // There is no bar at this point, but a web page may remain from a service that took orders
    // that way.
    DestroyTradeBar();
    bar_ = std::make_unique<CKBTradeBar>();
    bar_->SetByKeys(isByKeys);
    bar_->SetOwnerWnd(frame_.GetSafeHwnd());
    bar_->OfferBucket(CTradeWindows::Has(TradeWindow::Basket));
    // A bar without a window is dropped, so the next call tries again and FitBar finds none.
    if (!bar_->TradeBarCreate(*this)) return bar_.reset();
    Attach(*bar_);
    FitBar();
}

void CTradePane::DestroyTradeBar()
{
    // The pane lets go of its content before that is destroyed.
    Detach();
    bar_.reset();
    // web_ is emptied before the window goes, so whatever asks for the page meanwhile finds none.
    if (web_) std::exchange(web_, {})->DestroyWindow();
}

void CTradePane::CreateWebTrade()
{
    constexpr CSize kLeastSize{100, 55};
    if (web_) return;
    DestroyTradeBar();
    web_ = std::make_unique<CWebTradeMsgWnd>();
    if (web_->Create({.parent = this, .style = WS_CHILD | WS_VISIBLE})) Attach(*web_);
    SetTrackSizes(kLeastSize);
}

void CTradePane::OnSize(CSize size)
{
    CXTPDockingPane::OnSize(size);
    // Posted, not called: FitBar may resize the pane, which would otherwise happen in the middle
    // of this sizing.
    PostMessage(GetSafeHwnd(), WM_TRADEBARCHANGED());
}

// The fields flow in lines, so its height follows its width.
void CTradePane::FitBar()
{
    if (!bar_ || !bar_->GetSafeHwnd() || IsClosed()) return;
    const CSize size = GetClientRect().Size();
    // Below 420 pixels the height is still reckoned for 420, the least width the pane may have.
    const int height = bar_->GetHeight(std::max(size.cx, kLeastWidth)) + kCaptionHeight;
    // Ends the circle in which a new size brings another message and another fit.
    if (height == size.cy) return;
    // Least and greatest height are the same, so only the width can be dragged.
    SetTrackSizes({kLeastWidth, height}, {kAnyWidth, height});
    if (!IsFloating()) return panes_.SetPaneSize(*this, {size.cx, height});
    // The floating frame grows by the difference alone and keeps its top: from 130 to a needed
    // 156, its bottom moves down by 26.
    CRect rect = GetTopLevel()->GetWindowRect();
    rect.bottom += height - size.cy;
    GetTopLevel()->MoveWindow(rect);
}

bool CTradePane::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    // The docking pane sees other messages first; BeginOrder gets what it leaves.
    if (!pressed || std::get<Key>(*pressed).code != VK_ESCAPE)
        return CXTPDockingPane::PreTranslateMessage(msg) || BeginOrder(*this, &frame_, msg);
    // A held Escape counts once; its repeats are swallowed so that the command does not run again
    // and again.
    if (std::get<Key>(*pressed).isRepeated) return true;
    frame_.ExecuteCommand(cmd::ShowOrderBar);
    TellOfEscape(*this);
    return true;
}

// --- The manager

CTradePaneManager::~CTradePaneManager() { DestroyWindow(); }

std::unique_ptr<CXTPDockingPane> CTradePaneManager::CreatePaneObject(int id)
{
    if (id == kOrderPane) return std::make_unique<CTradePane>(*this, frame_);
    return CXTPDockingPaneManager::CreatePaneObject(id);
}

bool CTradePaneManager::Install()
{
    if (!InstallDockingPanes(frame_)) return false;
    const auto add = [this](int id, CSize size, TextId title, unsigned options) {
        CXTPDockingPane& pane = CreatePane(id, size, DockSide::Bottom);
        pane.SetOptions(options);
        pane.SetWindowText(title);
        // Panes start closed; Apply opens them once they are wanted and offered.
        ClosePane(pane);
    };
    constexpr unsigned kReportOptions = CXTPDockingPane::NoHide | CXTPDockingPane::StaysInSight;
    add(kOrderPane, kFloatingSize, text::OrderBar, CXTPDockingPane::NoHide);
    // Without the class there is no report pane, which is why GetPane is tested before use further
    // down.
    if (runtime::HasClass(kReportClass)) add(kReportPane, kReportSize, text::ReportBar, kReportOptions);
    return true;
}

bool CTradePaneManager::CanDock(const CXTPDockingPane& pane, std::optional<DockSide> side, const CXTPDockingPane*) const
{
    // The order bar refuses left and right because its fields need width; no side at all is
    // refused for both bars.
    return side && (pane.GetDlgCtrlID() != kOrderPane || !IsUpright(*side));
}

void CTradePaneManager::LoadTradePanes(const CSettingsKey& settings)
{
    owesKeyboard_ = false; // he may type elsewhere before he can trade again
    for (const Bar bar : kBars) {
        const CSettingsKey key = settings.GetKey(kSections[static_cast<int>(bar)]);
        const auto readSide = [&key, bar](const char* name) {
            const int stored = key.GetInt(name, static_cast<int>(DockSide::Bottom));
            const auto side = static_cast<DockSide>(stored);
            // Stored values are not taken on trust: 4 or a negative number is no side, and an
            // upright one does not suit the order bar. Each becomes Bottom.
            const bool isPossible = stored >= 0 && stored < kFloating && (bar == Bar::Report || !IsUpright(side));
            return isPossible ? side : DockSide::Bottom;
        };
        const bool isFloating = key.GetInt("Direction") == kFloating;
        const bool isShownAtFirst = bar == Bar::Order || HasRoomForReports(frame_);
        // Replaces the whole wish, so isPlaced and isCalledUp, which are not named, return to
        // their defaults. With "Direction" 4 the side is empty and "Home" tells where the bar
        // docks when it stops floating.
        GetWish(bar) = {.isWanted = key.GetInt("Visible", isShownAtFirst) != 0,
                        .side = isFloating ? std::nullopt : std::optional(readSide("Direction")),
                        .home = readSide("Home"),
                        .floating = {key.GetInt("Left"), key.GetInt("Top"), key.GetInt("Right"), key.GetInt("Bottom")}};
        const CSize docked{key.GetInt("Width"), key.GetInt("Height")};
        if (GetPane(bar) && docked.cx > 0 && docked.cy > 0) SetPaneSize(*GetPane(bar), docked);
    }
}

void CTradePaneManager::SaveTradePanes(CSettingsKey settings) const
{
    for (const Bar bar : kBars) {
        if (!GetPane(bar)) continue;
        const Wish& wish = wishes_[static_cast<std::size_t>(bar)];
        // A floating bar is measured where it stands now; for others the last floating place is
        // kept, so it outlasts sessions spent docked.
        const CRect rect = GetPane(bar)->IsFloating() ? GetPane(bar)->GetTopLevel()->GetWindowRect() : wish.floating;
        const CSize docked = GetPane(bar)->GetDockedSize();
        CSettingsKey key = settings.GetKey(kSections[static_cast<int>(bar)]);
        const std::pair<const char*, int> values[] = {
            {"Visible", wish.isWanted},
            {"Direction", wish.side ? static_cast<int>(*wish.side) : kFloating},
            {"Home", static_cast<int>(GetPane(bar)->GetDirection())},
            {"Left", rect.left},
            {"Top", rect.top},
            {"Right", rect.right},
            {"Bottom", rect.bottom},
            {"Width", docked.cx},
            {"Height", docked.cy}};
        for (const auto& [name, value] : values)
            if (key.GetInt(name, -1) != value) key.Set(name, value);
    }
}

void CTradePaneManager::NameService(const CString& name, bool hasPage)
{
    CTradePane& pane = GetTradePane();
    pane.SetWindowText(CString(text::OrderBar) + " - " + name);
    // The flag is set only once a service has a page, and from then on keeps a second button from
    // being added.
    if (hasPage && !std::exchange(hasInfoButton_, true))
        pane.AddCaptionButton(cmd::ServiceInfo, CBitmap(bitmap::AboutService), GetCommandName(cmd::ServiceInfo));
}

void CTradePaneManager::Offer(bool offers)
{
    // Asked before Apply, since a closed pane no longer holds the focus.
    const bool hasKeyboard = IsBarShown(Bar::Order) && HoldsFocus(GetTradePane());
    isOffered_ = offers;
    for (const Bar bar : kBars)
        Apply(bar);
    // If he was typing in the bar when the offer ended, the debt is noted; when the bar is shown
    // again it is paid once, and cleared even if the bar is not one to take the keyboard.
    if (hasKeyboard && !IsBarShown(Bar::Order)) owesKeyboard_ = true;
    else if (IsBarShown(Bar::Order) && std::exchange(owesKeyboard_, false) && GetTradePane().IsQuickBar())
        GetTradePane().GetTradeBar()->SetFocus();
}

void CTradePaneManager::SetOnOrderPage(bool isThere)
{
    // Only a real change of page resets these; being told the same again leaves them alone.
    if (std::exchange(isOnOrderPage_, isThere) != isThere) wantsBothForms_ = GetWish(Bar::Order).isCalledUp = false;
}

void CTradePaneManager::ShowBar(Bar bar, bool show)
{
    // Worked out before Apply changes what is shown. A hidden bar that is asked for counts as
    // called up and stays so when asked for again; one already in sight does not, so
    // PutOrderBarAway will leave it.
    GetWish(bar).isCalledUp = show && (GetWish(bar).isCalledUp || !IsBarShown(bar));
    GetWanted(bar) = show;
    Apply(bar);
}

bool CTradePaneManager::PutOrderBarAway()
{
    if (!GetWish(Bar::Order).isCalledUp || !IsBarShown(Bar::Order)) return false;
    ShowBar(Bar::Order, false);
    return true;
}

void CTradePaneManager::DockTradePane(Bar bar, std::optional<DockSide> side)
{
    // Remembers the present side before floating, because Apply docks the pane there first.
    if (!side && GetPane(bar)) GetWish(bar).home = GetPane(bar)->GetDirection();
    GetWish(bar).side = side;
    // Makes Apply place the pane anew; otherwise it would merely reopen it where it was.
    GetWish(bar).isPlaced = false;
    ShowBar(bar, true);
}

bool CTradePaneManager::IsAt(Bar bar, std::optional<DockSide> side) const
{
    return wishes_[static_cast<std::size_t>(bar)].side == side;
}

void CTradePaneManager::Apply(Bar bar)
{
    CXTPDockingPane* const pane = GetPane(bar);
    Wish& wish = GetWish(bar);
    if (!pane) return;
    if (!GetWanted(bar) || !isOffered_) {
        // Taken before closing, while the floating frame can still be measured. isPlaced stays
        // set, so a later Apply reopens the pane in its old place.
        if (pane->IsFloating()) wish.floating = pane->GetTopLevel()->GetWindowRect();
        if (!pane->IsClosed()) ClosePane(*pane);
        return;
    }
    if (std::exchange(wish.isPlaced, true)) {
        if (pane->IsClosed()) ShowPane(*pane);
    } else if (!wish.side) {
        // The pane is floated from its home side, so that side is what its direction gives
        // afterwards, and what is saved as "Home".
        if (pane->GetDirection() != wish.home) Dock(bar, wish.home);
        FloatPane(*pane, GetFloatingRect(bar, wish.floating, frame_));
    } else {
        Dock(bar, *wish.side);
    }
    Fill(bar);
}

void CTradePaneManager::Dock(Bar bar, DockSide side)
{
    if (bar == Bar::Order) DockPaneAtClient(*GetPane(bar), side);
    else DockPane(*GetPane(bar), side);
}

// Runs each time a bar is applied and must not make content twice: the order bar checks for
// itself, the reports are made once and kept.
void CTradePaneManager::Fill(Bar bar)
{
    if (bar == Bar::Order) return GetTradePane().CreateTradeBar();
    if (reports_) return;
    reports_ = CreateObject<CWnd>(kReportClass);
    if (reports_ && reports_->Create({.parent = GetPane(bar), .style = WS_CHILD | WS_VISIBLE}))
        GetPane(bar)->Attach(*reports_);
}

void CTradePaneManager::OnPaneAction(CXTPDockingPane& pane, PaneAction action)
{
    for (const Bar bar : kBars) {
        if (&pane != GetPane(bar)) continue;
        // Keeps the wish in step with what happened to the pane, so the next Apply or save does
        // not undo it. An empty side stands for floating.
        if (action == PaneAction::Closed) GetWanted(bar) = false;
        if (action == PaneAction::Floated) GetWish(bar).side.reset();
        if (action == PaneAction::Docked) GetWish(bar).side = pane.GetDirection();
    }
}
