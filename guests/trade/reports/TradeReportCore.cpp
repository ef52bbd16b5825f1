/*
 * Builds a window with a bar of controls above two report lists, orders and fills, and divides the
 * room between them. OnCreate makes the child windows and signs up with StockMgr and DealMgr;
 * OnDestroy signs off. What appears comes from the derived window: BuildLists turns its
 * GetReportLayout into columns and records, Layout into places, so a changed layout takes effect
 * through Relayout. Layout has to set barHeight_ from PlaceControls before GetSplitterRect reads
 * it, and a drag of the splitter runs through SetSplitRatio back into Layout.
 */
#include "trade/reports/TradeReportCore.h"

#include "kyTrade/DealMgr.h"
#include "kyTrade/StockMgr2.h"
#include "resources/commands/TradeReports.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/TradeReports.h"
#include "ui/DC.h"
#include "ui/Dialog.h"
#include "ui/SystemColors.h"

namespace
{
constexpr int kSplitter = 4;
constexpr int kTitle = 20; // above each list, where one stands below the other
// The order is that of markets_: place 1 gets the second name, the command 1212 and the pixels 48
// to 96 of the picture strip.
constexpr TextId kMarketNames[] = {text::ReportStockMarket, text::ReportFuturesMarket, text::ReportForeignMarket};
} // namespace

CTradeReportCore::CTradeReportCore()
    : orders_{.rows = CQuickQueryList(GetQuickQuery(market_, QuickRows::Orders))},
      fills_{.rows = CQuickQueryList(GetQuickQuery(market_, QuickRows::Fills))}
{
    using Me = CTradeReportCore;
    On(kAccounts, CBN_SELCHANGE, &Me::OnAccountChosen);
    On(kQuery, &Me::OnQueryButton);
    On(kSelect, &Me::ShowSelectMenu);
    On(kDelete, &Me::DeleteChecked);
    On(kStyle, &Me::SwitchStyle);
    On(kPending, &Me::SwitchToPendingAccount);
    On(CommandRange{kFirstMarket.value, kFirstMarket.value + 2}, &Me::OnMarketButton);
    On(WM_LMNEWS, &Me::OnTradeNotify);
    On(WM_REFRESHQUERY, &Me::OnRefreshQuery);
    On(WM_DEALCHANGED, &Me::OnDealChanged);
    On(WM_ORDERRESULTS, &Me::OnOrderResults);
    On(WM_ORDERSOVERDUE, &Me::OnOrdersOverdue);
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    for (const ControlId<CRevUvezudAzev> report : {kOrders, kFills}) {
        On(report, RN_BEFOREDRAW, &Me::OnBeforeDraw);
        On(report, RN_SORTORDERCHANGED, &Me::OnSort);
    }
    On(kOrders, RN_BUTTONCLICK, &Me::OnRowButton);
    On(kOrders, RN_HYPERLINK, &Me::OnStateLink);
    On(kOrders, RN_CLICK, &Me::OnClick);
    On(kOrders, RN_DBLCLK, &Me::OnDoubleClick);
    On(kOrders, RN_KEYDOWN, &Me::OnKey);
    On(cmd::SelectOrders, &Me::SelectOrders).When([this] { return !orders_.rows.CollectOpenOrders().empty(); });
}

CTradeReportCore::~CTradeReportCore() = default;

bool CTradeReportCore::CreateButton(CButton& button, int id, const CString& text, ControlStyle style)
{
    return button.Create(*this, {.kind = ControlKind::Button, .id = id, .text = text, .style = style});
}

bool CTradeReportCore::OnCreate()
{
    constexpr CSize kPicture{48, 16};
    const CBitmap pictures(bitmap::MarketButtons);
    // Other rows would end the click that he has begun on one, or get the one that he is about to make.
    requests_.DelayWhile([this] { return orders_.report.IsAtHand() || fills_.report.IsAtHand(); });
    // The lambda holds the address of the List, which stays, and not its rows, which BuildLists
    // may replace: names come from the rows of the moment.
    for (List* const list : {&orders_, &fills_})
        list->report.nameRow = [list](int row) { return list->rows.GetRowID(row); };
    // Tab leads from the lists to each button: the keyboard comes to them first.
    if (!orders_.report.Create(*this, kOrders.value) || !fills_.report.Create(*this, kFills.value)) return false;
    for (int place = 0; place < std::ssize(markets_); ++place) {
        const CString name = kMarketNames[place];
        if (!CreateButton(markets_[place], kFirstMarket.value + place, name, {.icon = true})) return false;
        const int left = place * kPicture.cx;
        markets_[place].SetBitmap(pictures.Cut({left, 0, left + kPicture.cx, kPicture.cy}));
    }
    return requests_.Create(*this) && StockMgr()->AddNotifyWnd(GetSafeHwnd()) &&
           DealMgr()->AddNotifyWnd(GetSafeHwnd()) &&
           accountBox_.Create(*this, {.kind = ControlKind::DropDownList, .id = kAccounts.value}) &&
           CreateButton(query_, kQuery.value, text::QueryNow) &&
           CreateButton(select_, kSelect.value, text::ReportSelect, {.menu = true}) &&
           CreateButton(delete_, kDelete.value, text::ReportDeleteTicked) &&
           CreateButton(style_, kStyle.value, text::ReportStyle) &&
           CreateButton(pendingMark_, kPending.value, text::ReportPending, {.icon = true}) &&
           status_.Create(*this, {.kind = ControlKind::Label, .id = kStatus.value, .style = {.middle = true}});
}

void CTradeReportCore::OnDestroy()
{
    if (StockMgr()) StockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    if (DealMgr()) DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
}

// --- Lists and columns

bool CTradeReportCore::IsShown(const List& list) const
{
    const ReportLayout layout = GetReportLayout();
    return !(&list == &orders_ ? layout.orders : layout.fills).empty();
}

// Rows of the same query stay, in the order of the server.
void CTradeReportCore::BuildLists()
{
    const ReportLayout layout = GetReportLayout();
    const auto build = [&](List& list, QuickRows rows, std::span<const int> columns) {
        const QuickQuery& query = GetQuickQuery(market_, rows);
        // The report lets go of the old rows and record before both are replaced below; Rearrange
        // then calls ShowRows for a list that has rows and is shown.
        list.report.SetVirtualMode(nullptr, 0);
        list.report.GetReportHeader().DoSortReset();
        if (&list.rows.GetQuery() != &query) list.rows = CQuickQueryList(query);
        // No column, to match the header that was just reset; otherwise the rows would stand in an
        // order that no title shows.
        list.rows.Sort(-1, 0);
        // It refers to list.rows, which stays valid as the assignment above replaces the content
        // and not the object.
        list.record = std::make_shared<CQuickQueryRec>(list.rows, layout.prices);
        CCustomReportHeader::InitHeader(list.report, CQuickQueryRec::MakeHeader(list.rows.GetQuery(), columns));
        list.report.ShowWindow(!columns.empty());
    };
    build(orders_, QuickRows::Orders, layout.orders);
    build(fills_, QuickRows::Fills, layout.fills);
    Rearrange();
}

void CTradeReportCore::Rearrange()
{
    // The focus is noted as an ID before PrepareRows, since afterwards the same row number may
    // belong to another order or fill.
    const std::pair<List*, CString> lists[] = {{&orders_, orders_.GetFocusedID()}, {&fills_, fills_.GetFocusedID()}};
    PrepareRows(orders_.rows, fills_.rows);
    for (const auto& [list, focusedID] : lists) {
        // Either count is enough: with 0 rows in the list and 5 still in the report, ShowRows has
        // to run, or the old ones would stay in sight.
        const bool hasRows = list->rows.GetRowCount() > 0 || list->report.GetRowCount() > 0;
        if (IsShown(*list) && hasRows) ShowRows(*list, focusedID);
    }
}

void CTradeReportCore::Relayout()
{
    BuildLists();
    Layout();
    // Requests still under way were made for the former layout, so they go before StartQuery asks
    // for the new one.
    requests_.CancelAll();
    StartQuery();
}

// --- Places

// Controls flow in lines; how things stand is told behind them, or below when there is no room.
int CTradeReportCore::PlaceControls()
{
    constexpr int kGap = 4, kHeight = 22, kLeastStatus = 130;
    const int width = GetClientRect().right;
    int left = kGap, top = kGap / 2;
    const auto wrap = [&](int needed) {
        if (left == kGap || left + needed + kGap <= width) return;
        left = kGap;
        top += kHeight + kGap / 2;
    };
    std::vector<BarItem> items = BuildControlRows();
    for (CWnd* const child : GetChildren()) {
        // Children include the buttons of the derived window, so one that BuildControlRows leaves
        // out is hidden too. The lists and the status line are neither buttons nor the account box
        // and are left as they are.
        const bool isListed = std::ranges::count(items, child, &BarItem::control) > 0;
        if (dynamic_cast<CButton*>(child) || child == &accountBox_) child->ShowWindow(isListed);
    }
    // With a width of 400 and items of 200, 50, 60, 70, 70 and 50, the fourth starts at 326 and
    // just fits, as 326 + 70 + 4 is 400. The fifth would need 474 and goes to the next line at top
    // 26. The status line then gets 132 to 396, and the bar is 50 high.
    for (const auto& [control, wanted] : items) {
        wrap(wanted);
        control->MoveWindow({left, top, std::min(left + wanted, std::max(width - kGap, left)), top + kHeight});
        left += wanted + kGap;
    }
    wrap(kLeastStatus);
    status_.MoveWindow({left, top, std::max(width - kGap, left), top + kHeight});
    return top + kHeight + kGap / 2;
}

CRect CTradeReportCore::GetSplitterRect() const
{
    if (!IsShown(orders_) || !IsShown(fills_)) return {};
    const CRect client = GetClientRect();
    // 0 means the middle. Stacked, with a client height of 404 and a bar of 50, room is 350, so
    // the splitter runs from 225 to 229; the part taken off for kSplitter keeps it inside even at
    // a ratio of 1.
    const double ratio = GetSplitRatio() > 0 ? GetSplitRatio() : 0.5;
    if (GetReportLayout().split == ReportLayout::Split::Stacked) {
        const int room = std::max(client.bottom - barHeight_ - kSplitter, 0);
        const int top = barHeight_ + static_cast<int>(room * std::min(ratio, 1.0));
        return {client.left, top, client.right, top + kSplitter};
    }
    const int left = static_cast<int>(std::max(client.right - kSplitter, 0) * std::min(ratio, 1.0));
    return {left, barHeight_, left + kSplitter, client.bottom};
}

void CTradeReportCore::Layout()
{
    if (GetClientRect().IsEmpty()) return;
    barHeight_ = PlaceControls();
    const CRect client = GetClientRect();
    const CRect room{0, barHeight_, client.right, std::max(client.bottom, barHeight_)};
    const CRect splitter = GetSplitterRect();
    // Without a splitter both lists get the whole room; the one without columns is hidden, so they
    // do not cover each other.
    CRect first = room, second = room;
    if (!splitter.IsEmpty() && GetReportLayout().split == ReportLayout::Split::Stacked) {
        first.bottom = splitter.top;
        second.top = splitter.bottom;
    } else if (!splitter.IsEmpty()) {
        first.right = splitter.left;
        second.left = splitter.right;
    }
    if (HasTitles()) {
        first.top = std::min(first.top + kTitle, first.bottom);
        second.top = std::min(second.top + kTitle, second.bottom);
    }
    orders_.report.MoveWindow(first);
    fills_.report.MoveWindow(second);
    for (List* const list : {&orders_, &fills_})
        list->report.FitColumns(CXTPReportControl::Fit::Tight);
    Invalidate();
}

bool CTradeReportCore::HasTitles() const
{
    return GetReportLayout().split == ReportLayout::Split::Stacked && IsShown(orders_) && IsShown(fills_);
}

void CTradeReportCore::OnEraseBkgnd(CDC& dc)
{
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_BTNFACE));
    if (!HasTitles()) return;
    const auto drawTitle = [&](const List& list, const CString& title) {
        const CRect below = list.report.GetWindowRect().Offset(ScreenToClient({}));
        dc.DrawText(title, {below.left + 4, below.top - kTitle, below.right, below.top}, DT_SINGLELINE | DT_VCENTER);
    };
    dc.SetTextColor(GetSysColor(COLOR_BTNTEXT));
    dc.SetBkMode(TRANSPARENT);
    drawTitle(orders_, text::ReportOrders);
    drawTitle(fills_, text::ReportFills);
}

// --- The bar between both lists

bool CTradeReportCore::OnSetCursor(CPoint at)
{
    if (!HasCapture() && !GetSplitterRect().Contains(at)) return false;
    const bool isStacked = GetReportLayout().split == ReportLayout::Split::Stacked;
    SetCursor(isStacked ? Cursor::SizeHeight : Cursor::SizeWidth);
    return true;
}

void CTradeReportCore::OnLButtonDown(Keys, CPoint at)
{
    if (GetSplitterRect().Contains(at)) SetCapture();
}

void CTradeReportCore::OnMouseMove(Keys, CPoint at)
{
    constexpr double kLeast = 0.1, kMost = 0.9;
    if (!HasCapture()) return;
    const CRect client = GetClientRect();
    // Stacked, with a bar of 50 and a client height of 450, a mouse at y 150 gives 100 / 400, that
    // is 0.25, and Layout puts the splitter at 149.
    const double ratio = GetReportLayout().split == ReportLayout::Split::Stacked
                             ? double(at.y - barHeight_) / std::max(client.bottom - barHeight_, 1)
                             : double(at.x) / std::max(client.right, 1);
    // The limits keep both lists in reach and the ratio away from 0, which would mean the middle.
    SetSplitRatio(std::clamp(ratio, kLeast, kMost));
    Layout();
}

bool CTradeReportCore::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed) return false;
    const Key& key = std::get<Key>(*pressed);
    // Just Tab, with or without Shift, goes to IsDialogMessage, which could otherwise also take
    // the arrows, Enter and Escape from the lists. Ctrl+Tab passes on.
    return key.code == VK_TAB && !key.held.control && IsDialogMessage(*this, msg);
}
