/*
 * Fills in what the core window leaves open for a pane that can be docked or float: columns by
 * market, three layouts, the row of controls and a button that cancels all open orders. The layout
 * and the ratios live in settings_, which OnCreate must load before Reload, since GetReportLayout
 * reads the layout from them. SwitchStyle and OnSize change the layout there, save it and call
 * Relayout. DeleteAll gathers the orders with CollectOpen and hands them to ChangeOrders.
 */
#include "trade/reports/TradeReportPane.h"

#include "base/UserFolders.h"
#include "base/WindowSettings.h"
#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/TradeCenter.h"
#include "pages/Editing.h"
#include "resources/menus/TradeReports.h"
#include "resources/texts/TradeReports.h"
#include "ui/Docking.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"
#include "ui/Object.h"
#include "ui/Popup.h"

#include <set>

namespace
{
const RuntimeClass<CTradeReportPane> record;

constexpr ControlId<CButton> kDeleteAll{744};

using Data = CTradeReportModeData;
using Columns = std::span<const int>;

// Of each market; by the places of QuickQueries.cpp.
constexpr int kStocks[] = {2, 3, 11, 4, 5, 6, 7, 13, 9, 10, 8, 0, 12, 16, 18};
constexpr int kContracts[] = {1, 2, 10, 3, 4, 5, 6, 12, 8, 7, 0, 11, 15, 16};
constexpr int kForeign[] = {0, 1, 2, 3, 4, 5, 6, 7, 20, 8, 9, 10, 11, 12, 13, 14, 15, 17, 18};
constexpr int kFewOfStocks[] = {2, 3, 11, 4, 5, 6, 9, 8, 12};
constexpr int kFewOfContracts[] = {1, 2, 10, 3, 4, 5, 8, 7, 11};
constexpr int kFewOfForeign[] = {0, 1, 2, 4, 5, 6, 7, 20, 8, 12, 13, 14, 18};
constexpr int kStockFills[] = {2, 3, 4, 5, 6};
constexpr int kContractFills[] = {1, 3, 4, 5, 6};
constexpr int kForeignFills[] = {6, 3, 9, 2, 5, 4, 1, 10, 11, 0, 12};
constexpr int kStackedForeign[] = {0, 1, 2, 4, 5, 6, 7, 20, 8, 9, 10, 11, 12, 13, 14, 18, 19};
constexpr int kStackedForeignFills[] = {6, 3, 9, 2, 5, 4, 1, 10, 11, 7, 8, 0, 12};

struct TwoLists {
    Columns orders, fills;
};
struct MarketColumns {
    Columns merged;
    TwoLists beside, stacked;
};
constexpr TwoLists kOfStocks{kFewOfStocks, kStockFills}, kOfContracts{kFewOfContracts, kContractFills};
// In the order of AccountKind, whose value less one is the place here. Foreign has columns of its
// own when stacked, 17 of orders instead of 13 and 13 of fills instead of 11.
constexpr MarketColumns kColumns[] = {
    {kStocks, kOfStocks, kOfStocks},
    {kContracts, kOfContracts, kOfContracts},
    {kForeign, {kFewOfForeign, kForeignFills}, {kStackedForeign, kStackedForeignFills}}};
} // namespace

CTradeReportPane::CTradeReportPane() { On(kDeleteAll, &CTradeReportPane::DeleteAll); }

// Ends the window while this is still a CTradeReportPane: in the base destructor virtual calls
// would no longer reach it, and GetReportLayout is pure there.
CTradeReportPane::~CTradeReportPane() { DestroyWindow(); }

CSettingsKey CTradeReportPane::GetSettings() const
{
    const CMainFrame* const owner = GetOwnerFrame(const_cast<CTradeReportPane&>(*this));
    // Window 0 lends its settings when there is no owner frame.
    return (owner ? owner->GetRegConfig() : GetWindowSettings(0, GetUserFolderName())).GetKey("Setting");
}

bool CTradeReportPane::OnCreate()
{
    if (!CTradeReportCore::OnCreate() || !CreateButton(deleteAll_, kDeleteAll.value, text::ReportDeleteAll))
        return false;
    CPopup::KeepClearOf(*this);
    settings_.Load(GetSettings());
    Reload();
    return true;
}

bool CTradeReportPane::PreTranslateMessage(const Msg& msg)
{
    return CTradeReportCore::PreTranslateMessage(msg) || BeginSymbol(GetOwnerFrame(*this), msg);
}

bool CTradeReportPane::IsUpright() const
{
    const auto* const pane = dynamic_cast<const CXTPDockingPane*>(GetParent());
    return pane && !pane->IsFloating() &&
           (pane->GetDirection() == DockSide::Left || pane->GetDirection() == DockSide::Right);
}

// At the left or the right there is only room for one list below the other.
void CTradeReportPane::OnSize(CSize size)
{
    const bool isStacked = settings_.GetLayout() == Data::Stacked;
    // Merged at the left turns into Stacked, and Stacked at the bottom into SideBySide; Merged at
    // the bottom stays. After a change Relayout places the children itself, so the base's OnSize
    // is not needed.
    if (IsUpright() == isStacked) return CTradeReportCore::OnSize(size);
    settings_.SetLayout(isStacked ? Data::SideBySide : Data::Stacked);
    settings_.Save(GetSettings());
    Relayout();
}

ReportLayout CTradeReportPane::GetReportLayout() const
{
    const MarketColumns& columns = kColumns[static_cast<int>(GetMarket()) - 1];
    // Without columns for fills the core hides that list and has no splitter.
    if (settings_.GetLayout() == Data::Merged)
        return {.orders = columns.merged, .prices = CQuickQueryRec::Decimals::All};
    const bool isStacked = settings_.GetLayout() == Data::Stacked;
    const TwoLists& lists = isStacked ? columns.stacked : columns.beside;
    return {.orders = lists.orders,
            .fills = lists.fills,
            .split = isStacked ? ReportLayout::Split::Stacked : ReportLayout::Split::SideBySide};
}

void CTradeReportPane::SwitchStyle()
{
    settings_.SetLayout(settings_.GetLayout() == Data::Merged ? Data::SideBySide : Data::Merged);
    settings_.Save(GetSettings());
    Relayout();
}

void CTradeReportPane::OnLButtonUp(Keys keys, CPoint at)
{
    // Saved once, at the end of a drag, and before the base releases the capture that tells of it.
    if (HasCapture()) settings_.Save(GetSettings());
    CTradeReportCore::OnLButtonUp(keys, at);
}

// Fills have no ticks.
void CTradeReportPane::OnContextMenu(CPoint onScreen)
{
    const CWnd& fills = GetFillsReport();
    if (fills.IsWindowVisible() && fills.GetWindowRect().Contains(onScreen)) return;
    CMenu(menu::SelectOrders).TrackPopupMenu(onScreen, *this);
}

std::vector<CTradeReportCore::BarItem> CTradeReportPane::BuildControlRows()
{
    constexpr int kMarketWidth = 54, kAccountWidth = 200, kButtonWidth = 50, kWideButton = 70, kMarkWidth = 26;
    std::vector<BarItem> items;
    for (int place = 0; place < std::ssize(markets_); ++place)
        if (HasSeveralMarkets() && HasMarket(place)) items.push_back({&markets_[place], kMarketWidth});
    items.insert(items.end(),
                 {{&accountBox_, kAccountWidth},
                  {&query_, kButtonWidth},
                  {&select_, kButtonWidth + 10},
                  {&delete_, kWideButton},
                  {&deleteAll_, kWideButton}});
    if (accountBox_.GetCount() > 1) items.push_back({&pendingMark_, kMarkWidth});
    // At the left or right OnSize insists on Stacked, so another style would not outlast the next
    // change of size.
    if (!IsUpright()) items.push_back({&style_, kButtonWidth});
    return items;
}

// Also those that are on their way and that the list has not got yet.
OrderArray CTradeReportPane::CollectOpen() const
{
    OrderArray orders = GetOrders().CollectOpenOrders();
    const CString account = GetSelectedAccount().value_or(AccInfo()).tradeID;
    std::set<CString> listed;
    // All rows count, also those of finished orders, so that ListSent does not bring one back that
    // the list already knows.
    for (int row = 0; row < GetOrders().GetRowCount(); ++row)
        listed.insert(GetOrders().GetRowID(row));
    // ListSent gets no market, so orders of another one are left out here.
    for (const auto& order : DealMgr()->GetTradeCenter().ListSent(account, listed))
        if (GetAccountKind(order->TT) == GetMarket()) orders.push_back(order);
    return orders;
}

// He sees them all in the confirmation, which comes in any case before he has read the list. While that is outdated
// others may be open: he learns that first, and is asked about what has come meanwhile too.
void CTradeReportPane::DeleteAll()
{
    using enum SendWay::Confirm;
    if (press_.IsSecond(kDeleteAll.value)) return;
    SendWay::Confirm confirm = HasReadOrders() ? AsSet : Always;
    OrderArray orders = CollectOpen();
    if (orders.empty() || !GetOrders().IsKnown()) {
        // Other messages are handled while this one is shown: the window may be gone afterwards,
        // which self tells, and the orders may have changed. So they are collected again, and with
        // Always he confirms the new ones whatever his setting is. If there are still none,
        // nothing is sent.
        const WndPtr<CTradeReportPane> self(this);
        ShowMessage(GetTopLevel(), DescribeNothingOpen());
        if (!self || !GetSafeHwnd()) return;
        orders = CollectOpen();
        confirm = Always;
    }
    if (!orders.empty()) ChangeOrders(std::move(orders), AUTH_OPTION::Cancel, confirm);
}
