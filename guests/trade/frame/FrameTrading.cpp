#include "trade/frame/FrameTrading.h"

#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/LayoutBuilder.h"
#include "menus/MainMenus.h"
#include "pages/DocumentMessages.h"
#include "pages/View.h"
#include "panes/PaneMessages.h"
#include "program/Browser.h"
#include "program/FrameMgr.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Frame.h"
#include "resources/commands/OrderEntry.h"
#include "resources/commands/OrderLists.h"
#include "resources/commands/Trading.h"
#include "resources/menus/OrderEntry.h"
#include "resources/texts/Frame.h"
#include "resources/texts/OrderEntry.h"
#include "services/KywMgr.h"
#include "tick/split/SplitPageView.h"
#include "trade/book/TradeWindows.h"
#include "trade/frame/MenuHandlers.h"
#include "trade/login/MgrLm2.h"
#include "trade/login/WebFunctions.h"
#include "trade/notices/ActReportWnd.h"
#include "trade/notices/TradeStatus.h"
#include "trade/settings/TradeSettingSheet.h"
#include "trade/views/TradeScreen.h"
#include "trade/views/ViewTrade.h"
#include "ui/MessageBox.h"
#include "ui/Seen.h"

namespace
{
const FramePart<CFrameTrading> record;

constexpr CommandRange kServices{6600, 6619};

// Of the commands that move the bar of reports; the last lets it float.
std::optional<DockSide> GetSide(int place)
{
    return place <= static_cast<int>(DockSide::Bottom) ? std::optional(static_cast<DockSide>(place)) : std::nullopt;
}

CMgrLm& GetTradeServices() { return GetServices()->GetMgrLm(); }

CString GetActiveServiceName()
{
    return GetTradeServices().GetServiceName(GetTradeServices().FindServiceIndex(DealMgr()->GetActServiceTSID()));
}
} // namespace

CFrameTrading* CFrameTrading::Of(CWnd& window)
{
    const CMainFrame* const owner = GetOwnerFrame(window);
    const CMainFrame* const frame = owner ? owner : GetFrameMgr() ? GetFrameMgr()->GetActiveFrame() : nullptr;
    return frame ? frame->FindPart<CFrameTrading>() : nullptr;
}

CFrameTrading::CFrameTrading(CMainFrame& frame) : frame_(frame)
{
    using Me = CFrameTrading;
    On(WM_DEALCHANGED, &Me::OnDealChanged);
    On(WM_CHILDACTIVATED, &Me::OnChildActivated);
    On(WM_COLORSCHANGED, &Me::OnColorsChanged);
    On(WM_PAGESHOWN, &Me::OfferPanes);
    On(WM_IDLEUPDATECMDUI, &Me::OnIdle);
    On(WM_DOCKINGPANE_ACTION, &Me::OnPaneAction);
    On(WM_OPENREPORT, &Me::OpenTradeViewByCommand);
    On(WM_COMPLETETITLE, &Me::AddReportState);
    On(WM_PUTAWAY, &Me::PutOrderBarAway);
    On(WM_STORESETTINGS, &Me::StorePanes);
    On(WM_RELOADSETTINGS, &Me::BeginSession);
    On(cmd::TradeMenuEntries, &Me::OnMenuEntry);
    On(cmd::TradeSettings, [this] { EditTradeSettings(frame_); });
    On(cmd::SafetyLimits, [this] { EditSafetyLimits(frame_); });
    HandleBars();
    HandleWindows();
    HandleOrders();
}

// --- From the window's start to its end

bool CFrameTrading::OnFrameCreate()
{
    if (DealMgr()) DealMgr()->AddNotifyWnd(frame_.GetSafeHwnd());
    return panes_.Install() && buttons_.CreateTradeButtons();
}

void CFrameTrading::OnFrameDestroy()
{
    if (DealMgr()) DealMgr()->RemoveNotifyWnd(frame_.GetSafeHwnd());
}

void CFrameTrading::BeginSession()
{
    hasSession_ = true;
    panes_.LoadTradePanes(frame_.GetRegConfig());
    OnDealChanged();
}

void CFrameTrading::StorePanes()
{
    if (IsTrading()) panes_.SaveTradePanes(frame_.GetRegConfig());
}

// A page that takes his orders in place of the bar is no one's but his.
void CFrameTrading::EndSession()
{
    StorePanes();
    if (panes_.GetPane(Bar::Order) && panes_.GetTradePane().GetWebTrade()) panes_.GetTradePane().DestroyTradeBar();
    hasSession_ = false;
    layout_.clear();
    OfferPanes();
}

void CFrameTrading::OnColorsChanged() { CTradeWindows::Get().OnColorsChanged(); }

// What has come with his login to trade stays when that ends, and says so.
void CFrameTrading::OnDealChanged()
{
    if (hasSession_ && DealMgr() && DealMgr()->IsLoggedIn()) {
        const CString layout = Format("%s %d", DealMgr()->GetActServiceTSID(), DealMgr()->GetAccountSupportTrade());
        if (std::exchange(layout_, layout) != layout) {
            frame_.GetWorkspaces().ShowSlotTab(kTradeSlot, text::TradeScreen, CVazView::kLink);
            frame_.GetMenus().RebuildMenus();
        }
    }
    if (IsTrading()) panes_.NameService(GetActiveServiceName(), !GetServiceAddress(ServiceAddress::About).empty());
    OfferPanes();
}

// Trade views bring a bar of their own, and two would be one too many.
void CFrameTrading::OfferPanes()
{
    if (!panes_.GetSafeHwnd()) return;
    panes_.SetOnOrderPage(IsOnOrderPage());
    panes_.Offer(IsTrading() && !GetTradeContent());
    buttons_.SyncTradeButtons();
}

CTradeContentWnd* CFrameTrading::GetTradeContent() const
{
    return dynamic_cast<CTradeContentWnd*>(frame_.GetWorkspaces().GetActiveContent());
}

bool CFrameTrading::IsOnOrderPage() const
{
    const auto* const page = dynamic_cast<const CSplitPageView*>(frame_.GetWorkspaces().GetActiveContent());
    return page && page->IsSpecialPage();
}

CTradeBar* CFrameTrading::GetVisibleTradeBar() const
{
    if (CTradeContentWnd* const content = GetTradeContent()) return content->GetViews().GetTradeBar();
    return panes_.IsBarShown(Bar::Order) ? panes_.GetTradePane().GetTradeBar() : nullptr;
}

void CFrameTrading::AddReportState(CString& title)
{
    const CString state = GetMgrLm2() ? GetMgrLm2()->GetStatus().GetReportStateText() : CString();
    if (!state.empty()) title += Format(" [%s : %s]", CString(text::OrderNotices), state);
}

// --- The bars

void CFrameTrading::HandleBars()
{
    using Me = CFrameTrading;
    using enum DockSide;
    const auto isOffered = [this] { return panes_.IsOffered(); };
    On(cmd::ShowOrderBar, &Me::ToggleOrderBar).When(isOffered).Checked([this] {
        return panes_.IsBarShown(Bar::Order);
    });
    On(cmd::EnterOrder, &Me::EnterOrder).When(&Me::IsTrading);
    On(cmd::EnterOrderByKeys, [this] { EnterOrderIn(true); }).When(isOffered);
    const auto hasKeyboardBar = [this] { return panes_.GetTradePane().IsQuickBar(); };
    On(cmd::KeyboardOrderBar, [this, hasKeyboardBar] { EnterOrderIn(!hasKeyboardBar()); })
        .When(isOffered)
        .Checked(hasKeyboardBar);
    On(cmd::OrderBarAtTop, [this] { panes_.DockTradePane(Bar::Order, Top); }).When(isOffered).Checked([this] {
        return panes_.IsAt(Bar::Order, Top);
    });
    On(cmd::OrderBarAtBottom, [this] { panes_.DockTradePane(Bar::Order, Bottom); }).When(isOffered).Checked([this] {
        return panes_.IsAt(Bar::Order, Bottom);
    });
    On(cmd::ChooseOrderBar, &Me::ChooseService)
        .When([this] { return IsTrading() && GetTradeServices().GetServiceCount() > 1; })
        .Text([this] { return IsTrading() ? GetActiveServiceName() + " ▼" : CString(); });
    On(cmd::ServiceInfo, &Me::OpenServiceAboutPage).When(&Me::IsTrading);
    On(kServices, &Me::ActivateService).Checked(&Me::IsActiveService);
    if (!runtime::HasClass(CTradePaneManager::kReportClass)) return;
    On(cmd::ShowReportBar, [this] { panes_.ShowBar(Bar::Report, !panes_.IsBarShown(Bar::Report)); })
        .When(isOffered)
        .Checked([this] { return panes_.IsBarShown(Bar::Report); });
    On(CommandRange{cmd::DockReportBar.first, cmd::FloatReport.value}, &Me::PlaceReportBar)
        .When(isOffered)
        .Checked(&Me::IsReportBarAt);
}

void CFrameTrading::PlaceReportBar(int place) { panes_.DockTradePane(Bar::Report, GetSide(place)); }
bool CFrameTrading::IsReportBarAt(int place) const { return panes_.IsAt(Bar::Report, GetSide(place)); }

bool CFrameTrading::OnPaneAction(CXTPDockingPane& pane, PaneAction action)
{
    panes_.OnPaneAction(pane, action);
    return false;
}

void CFrameTrading::ToggleOrderBar()
{
    if (!panes_.IsBarShown(Bar::Order)) return EnterOrder();
    panes_.ShowBar(Bar::Order, false);
    frame_.SetFocus();
    TellOfClosing(panes_.GetTradePane());
}

void CFrameTrading::EnterOrder()
{
    if (panes_.IsOffered()) panes_.ShowBar(Bar::Order, true);
    if (CTradeBar* const bar = GetVisibleTradeBar()) LeadToTradeBar(*bar, CMiniTradeBase::Symbol);
}

void CFrameTrading::EnterOrderIn(bool keyboardBar)
{
    const int type = keyboardBar ? 1 : 0;
    if (std::exchange(DealMgr()->GetTradeSetting().m_nTradeBarPaneType, type) != type) DealMgr()->SaveTradeSetting();
    EnterOrder();
}

void CFrameTrading::OpenServiceAboutPage()
{
    const CString page = GetServiceAddress(ServiceAddress::About);
    if (page.empty()) ShowMessage(&frame_, text::ServicePageRefused, MB_ICONEXCLAMATION);
    else OpenUrlInBrowser(page);
}

void CFrameTrading::ChooseService()
{
    CMenu menu;
    for (int index = 0; index < GetTradeServices().GetServiceCount(); ++index)
        menu.Append(EscapeMenuText(GetTradeServices().GetServiceName(index)), {kServices.first + index});
    menu.TrackPopupMenu(buttons_.ClientToScreen({}), frame_);
}

void CFrameTrading::ActivateService(int index)
{
    if (!DealMgr()->SetActService(DealMgr()->Index2TSID(index))) return;
    panes_.ShowBar(Bar::Order, true);
}

bool CFrameTrading::IsActiveService(int index) const
{
    return DealMgr()->Index2TSID(index) == DealMgr()->GetActServiceTSID();
}

// --- Windows of the whole program

void CFrameTrading::HandleWindows()
{
    using enum TradeWindow;
    const auto isTrading = &CFrameTrading::IsTrading;
    On(cmd::ShowAccounting, [this] { CTradeWindows::Get().Toggle(Book, frame_); }).When(isTrading);
    if (CTradeWindows::Has(Basket))
        On(cmd::ShowOrderBasket, [this] { CTradeWindows::Get().Toggle(Basket, frame_); }).When(isTrading);
    if (CTradeWindows::Has(WarrantBasket))
        On(cmd::ShowWarrantBasket, [this] { CTradeWindows::Get().Toggle(WarrantBasket, frame_); }).When([this] {
            return IsTrading() && DealMgr()->GetAccountSupportTrade() & support::Securities;
        });
    if (CTradeWindows::Has(MiniOrder))
        On(cmd::MiniTrade, [this] { CTradeWindows::Get().Toggle(MiniOrder, frame_); }).When(isTrading);
    On(cmd::QuotaQuery, [this] { CTradeWindows::Get().Open(Quotas, frame_); }).When([this] {
        return IsTrading() && std::ranges::any_of(DealMgr()->GetAccounts(), &AccInfo::hasQuota);
    });
    On(cmd::NewTradeWindow, &CFrameTrading::OpenNewWindow).When(isTrading);
    On(cmd::StockPositions, [this] { CTradeWindows::Get().Open(StockPositions, frame_); }).When(isTrading);
}

void CFrameTrading::OpenNewWindow()
{
    CFrameMgr& manager = frame_.GetFrameManager();
    if (!manager.CreateMainFrame()) return;
    const CMainFrame& opened = *manager.GetMainFrame(manager.GetMainFrameCount() - 1);
    PostMessage(opened.GetSafeHwnd(), WM_COMMAND(cmd::SelectTradeTab));
}

// --- The menu

void CFrameTrading::FillMenus(CMenu& menu)
{
    CMenu::Item* const place = menu.Find(cmd::TradeMenu);
    if (!place) return;
    CMenu::Items items = menus_.BuildTradeMenu(
        IsTrading() ? CLayoutBuilder::GetMenuXML(DealMgr()->GetAccountSupportTrade(), DealMgr()->GetActServiceTSID())
                    : CXmlNode());
    if (!items.empty()) items.emplace_back();
    place->popup = CMenu(menu::Trading);
    place->popup->GetItems().insert(place->popup->GetItems().begin(), items.begin(), items.end());
}

void CFrameTrading::OnMenuEntry(int place)
{
    if (!menus_.FindTarget(place)) return;
    const CTradeMenus::Target target = *menus_.FindTarget(place);
    if (target.IsCommand()) PostMessage(frame_.GetSafeHwnd(), WM_COMMAND({target.function}));
    else if (target.IsView())
        SelectTradeView(target.view.x - kFirstGroupID, target.view.y, target.param.empty() ? -1 : ToInt(target.param));
    else if (!RunTradeMenuHandler(
                 frame_, target.handler, {target.param, DealMgr()->GetActServiceTSID(), target.function}))
        ShowMessage(&frame_, text::ServicePageRefused, MB_ICONEXCLAMATION);
}

// --- The trade screen

CVazView* CFrameTrading::ShowTradeScreen()
{
    return frame_.GetWorkspaces().SwitchWorkspace(kTradeSlot) ? dynamic_cast<CVazView*>(GetTradeContent()) : nullptr;
}

bool CFrameTrading::SelectTradeView(int group, int view, int inner)
{
    CVazView* const screen = ShowTradeScreen();
    if (!screen || !screen->SwitchGroup(group) || !screen->GetViews().GetTabControl()->SelectView(view, inner))
        return false;
    screen->GetViews().GetTabControl()->SetFocus();
    return true;
}

bool CFrameTrading::ShowViewOf(Lm_DEAL deal, ViewKind kind, Lm_TT type)
{
    CVazView* const screen = ShowTradeScreen();
    if (!screen || !screen->SwitchToGroupOf(deal, type)) return false;
    const CPoint position = screen->FindGroup(screen->GetCurrentGroup())->GetPosition(kind);
    return position.x < kFirstGroupID || SelectTradeView(position.x - kFirstGroupID, position.y);
}

bool CFrameTrading::OpenTradeViewByCommand(const CString& command)
{
    constexpr int kOrders = 1, kPreOrders = 2, kFills = 4;
    const std::vector<CString> fields = Split(command, ":");
    if (fields.size() < 3 || !ShowTradeScreen() || !DealMgr()->SetActService(fields[1])) return false;
    const CString kind = MakeUpper(fields[0]);
    if (kind == "M") {
        const std::vector<CString> place = Split(fields[2], ",");
        return place.size() >= 2 && SelectTradeView(ToInt(place[0]) - kFirstGroupID, ToInt(place[1]));
    }
    if (kind != "Q" && kind != "F") return false;
    const auto deal = static_cast<Lm_DEAL>(ToInt(fields[2]));
    const auto type = fields.size() > 3 && deal == Lm_DEAL::Stock ? static_cast<Lm_TT>(ToInt(fields[3])) : Lm_TT::None;
    const int flags = fields.size() > 5 ? ToInt(fields[5]) : kind == "Q" ? kOrders : 0;
    const ViewKind view = flags & kPreOrders ? ViewKind::PreOrder
                          : flags & kFills   ? ViewKind::Match
                          : flags & kOrders  ? ViewKind::Query
                                             : ViewKind::Order;
    if (!ShowViewOf(deal, view, type)) return false;
    if (CTradeBar* const bar = kind == "F" ? GetVisibleTradeBar() : nullptr) bar->ChangeTrade(deal);
    return true;
}
