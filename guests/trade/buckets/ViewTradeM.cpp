/*
 * Shows the orders of one bucket as rows of a report, with a bar of tools above it. The orders
 * belong to CBucketOrderMgr: Change passes additions, removals and updates to it, and the rows
 * follow when OnBucketSync receives a notice, through FillRows or UpdateRows. An OrderListInfo
 * given to the constructor decides on market, columns and tools, so one class serves all the
 * lists. EnableDeal supplies the accounts, and without them no order passes the filter of
 * FillRows. Rows hold quote subscriptions, which have to be given back whenever a row goes.
 */
#include "trade/buckets/ViewTradeM.h"

#include "RvProxy/Market.h"
#include "base/UserFolders.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeKeys.h"
#include "kyUI/FlatControls.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderLists.h"
#include "trade/accounts/Position.h"
#include "trade/buckets/OrderEditor.h"
#include "trade/reports/QuickQueries.h"
#include "ui/MessageBox.h"

namespace
{
using Kind = BucketSyncInfo::Change;

constexpr std::pair kAtMarket{Lm_PT::Market, Lm_PT::Market};
const OrderListInfo kStocks{
    .deal = Lm_DEAL::Stock, .columns = kStockColumns, .atMarket = std::pair{Lm_PT::LimitUp, Lm_PT::LimitDown}};
// Without atMarket, as here and in kOverseas, CreateTools leaves out the button that prices all
// orders at the market.
const OrderListInfo kEmerging{.deal = Lm_DEAL::Emerging, .columns = kEmergingColumns};
const OrderListInfo kContracts{.deal = Lm_DEAL::Futures, .columns = kContractColumns, .atMarket = kAtMarket};
const OrderListInfo kOverseas{
    .deal = Lm_DEAL::Overseas, .columns = kOverseasColumns, .alwaysAsks = true, .takesTheRest = true};
const OrderListInfo kBrokerageStocks{.deal = Lm_DEAL::Stock,
                                     .columns = kBrokerageStockColumns,
                                     .atMarket = kAtMarket,
                                     .isBrokerage = true,
                                     .takesQuotes = true,
                                     .hasTables = true};
const OrderListInfo kBrokerageContracts{
    .deal = Lm_DEAL::Futures, .columns = kBrokerageContractColumns, .atMarket = kAtMarket, .isBrokerage = true};
const OrderListInfo kBrokerageOverseas{.deal = Lm_DEAL::Overseas,
                                       .columns = kBrokerageOverseasColumns,
                                       .atMarket = kAtMarket,
                                       .isBrokerage = true,
                                       .hasTables = true};
OrderListInfo MakeWarrantList(Lm_BS side)
{
    // Copies kBrokerageStocks, which therefore has to be defined above the two warrant lists:
    // objects of one file are initialised in the order of their definitions.
    OrderListInfo info = kBrokerageStocks;
    info.warrants = side;
    return info;
}
const OrderListInfo kWarrantsToBuy = MakeWarrantList(Lm_BS::Buy);
const OrderListInfo kWarrantsToSell = MakeWarrantList(Lm_BS::Sell);

const RuntimeClass<CViewTradeM> record;
const RuntimeClass<CViewTradeMEmerge> recordOfEmerging;
const RuntimeClass<CViewTradeMFutOpt> recordOfContracts;
const RuntimeClass<CViewTradeMHK> recordOfOverseas;
const RuntimeClass<CViewBruxTradeM> recordOfBrokerage;
const RuntimeClass<CViewBruxTradeMFutOpt> recordOfBrokerageContracts;
const RuntimeClass<CViewBruxHKTradeM> recordOfBrokerageOverseas;
const RuntimeClass<CViewBruxWarrExpertBuy> recordOfWarrantsToBuy;
const RuntimeClass<CViewBruxWarrExpertSell> recordOfWarrantsToSell;

// Also the item data of the entry for all accounts; real accounts have their place in accounts_,
// from 0 on.
constexpr int kAllAccounts = -1;
constexpr int kWithoutPrices = 2; // view data of a list whose orders have none
constexpr int kGap = 4, kToolHeight = 22;
// However long the name of the next order is, 市 and 送出 stay where he has got used to them.
constexpr const char* kLongStock = "八个字的商品名称(00000R)";
constexpr const char* kLongPair = "台指12W5买17000(TX517000L6)/台指12W5买17100(TX517100L6)";

CString DescribeOwner() { return DealMgr()->GetActServiceTSID() + " " + GetUserDataFolder(); }

CStockTradeRec& ToRow(const CXTPReportRecords::Ptr& each) { return static_cast<CStockTradeRec&>(*each); }
} // namespace

CViewTradeM::CViewTradeM() : CViewTradeM(kStocks) {}
CViewTradeMEmerge::CViewTradeMEmerge() : CViewTradeM(kEmerging) {}
CViewTradeMFutOpt::CViewTradeMFutOpt() : CViewTradeM(kContracts) {}
CViewTradeMHK::CViewTradeMHK() : CViewTradeM(kOverseas) {}
CViewBruxTradeM::CViewBruxTradeM() : CViewTradeM(kBrokerageStocks) {}
CViewBruxTradeMFutOpt::CViewBruxTradeMFutOpt() : CViewBruxTradeM(kBrokerageContracts) {}
CViewBruxHKTradeM::CViewBruxHKTradeM() : CViewBruxTradeM(kBrokerageOverseas) {}
CViewBruxWarrExpertBuy::CViewBruxWarrExpertBuy() : CViewBruxTradeM(kWarrantsToBuy) {}
CViewBruxWarrExpertSell::CViewBruxWarrExpertSell() : CViewBruxTradeM(kWarrantsToSell) {}

CViewTradeM::CViewTradeM(const OrderListInfo& info) : CViewTrade(info.deal), info_(info)
{
    using Me = CViewTradeM;
    // The commands are bound for every list alike, including those whose tools CreateTools leaves
    // out.
    On(CommandId{TickAll}, [this] { TickRows(true); });
    On(CommandId{TickNone}, [this] { TickRows(false); });
    On(CommandId{AllAtMarket}, &Me::PriceAtMarket);
    On(CommandId{SendTicked}, &Me::SendCheckedOrders);
    On(CommandId{DeleteTicked}, &Me::DeleteChecked);
    On(CommandId{Import}, &Me::ChooseImport);
    On(CommandId{Export}, &Me::ChooseExport);
    On(CommandId{SetVolumes}, &Me::SetTickedVolumes);
    On(CommandId{QuotePrices}, &Me::TakeQuotedPrices);
    On(CommandId{QuoteVolumes}, &Me::TakeQuotedVolumes);
    On(CommandId{Help}, [this] { ShowMessage(GetTopLevel(), text::ListHelp, MB_ICONINFORMATION); });
    On(CommandId{KeepOrders}, [this] { CBucketOrderMgr::Get().SetKeepOrder(bucketKey_, KeepsOrders()); });
    On(ControlId<CComboBox>{Accounts}, CBN_SELCHANGE, &Me::OnAccountChosen);
    On(kReport, RN_SORTORDERCHANGED, &Me::OnSorted);
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    On(WM_BUCKETSYNC, &Me::OnBucketSync);
    HandleEditing();
}

// The window has to go while this class still exists: from the base class's destructor, OnDestroy
// here would no longer be reached, and the subscriptions and listeners would remain.
CViewTradeM::~CViewTradeM() { DestroyWindow(); }

// --- The window

bool CViewTradeM::OnCreate()
{
    if (!CViewTrade::OnCreate() || !CreateTools() || !report_.Create(*this, kReport.value)) return false;
    report_.nameRecord = [](const CXTPReportRecord& record) {
        return static_cast<const CStockTradeRec&>(record).GetOrder()->BucketKey;
    };
    CXTPReportControl::Options options = report_.GetOptions();
    options.keepsPlaces = true;
    report_.SetOptions(options);
    // The columns are added in the order of info_.columns, because GetColumn hands an index from
    // there to the report.
    for (int place = 0; place < std::ssize(info_.columns); ++place)
        report_.GetColumns().Add(MakeColumn(info_.columns[place], place));
    const bool hasPairs = DealKindToMarketGroup(info_.deal) == AccountKind::Futures;
    GetColumn(OrderCell::Product)->longText = hasPairs ? kLongPair : kLongStock;
    if (GetViewData() == kWithoutPrices) GetColumn(OrderCell::Price)->isVisible = false;
    // With another side an order would no longer pass Takes for this list.
    if (info_.warrants != Lm_BS::None) GetColumn(OrderCell::Side)->isEditable = false;
    OfferSessions(true);
    if (GetTradeBar().GetParent() == this) GetTradeBar().SetMultiOrder(true);
    // OnDestroy takes this registration back. If it fails, the creation of the window fails with
    // it.
    return StockMgr()->AddNotifyWnd(GetSafeHwnd());
}

bool CViewTradeM::CreateTools()
{
    struct Tool {
        int id;
        TextId text;
        bool isThere;
    };
    const Tool before[] = {{TickAll, text::ListTickAll, true},
                           {TickNone, text::ListTickNone, true},
                           {AllAtMarket, text::ListAllAtMarket, info_.atMarket && GetViewData() != kWithoutPrices},
                           {DeleteTicked, text::ListDeleteTicked, true},
                           {SendTicked, text::ListSendTicked, true}};
    const Tool after[] = {{Import, text::ListImport, true},
                          {Export, text::ListExport, true},
                          {SetVolumes, text::ListSetVolume, info_.takesQuotes},
                          {QuotePrices, text::ListQuotePrice, info_.takesQuotes},
                          {QuoteVolumes, text::ListQuoteVolume, info_.takesQuotes},
                          {Help, text::ListHelpButton, info_.takesQuotes}};
    const auto create =
        [this](CControl& control, ControlKind kind, int id, const CString& text, ControlStyle style = {}) {
            // Layout places the tools in the order of this vector, so the order of creation is the
            // order on the screen.
            tools_.push_back(&control);
            return control.Create(*this, {.kind = kind, .id = id, .text = text, .style = style});
        };
    const auto createAll = [&](std::span<const Tool> tools) {
        return std::ranges::all_of(tools, [&](const Tool& tool) {
            if (!tool.isThere) return true;
            const bool needsVolume = tool.id == SetVolumes;
            // The volume field is created just before its button and so stands directly in front
            // of it.
            if (needsVolume && !create(volume_, ControlKind::Figures, VolumeText, {}, {.right = true})) return false;
            // The buttons are held by pointer, so the addresses kept in tools_ stay valid when
            // buttons_ grows.
            return create(*buttons_.emplace_back(std::make_unique<CButton>()), ControlKind::Button, tool.id, tool.text);
        });
    };
    if (info_.isBrokerage && !create(accountBox_, ControlKind::DropDownList, Accounts, {})) return false;
    if (!createAll(before) || !create(keep_, ControlKind::CheckBox, KeepOrders, text::ListKeepOrders)) return false;
    if (!createAll(after)) return false;
    return true;
}

void CViewTradeM::OnDestroy()
{
    // First, while the report still has its window: it commits an open edit and gives back the
    // quotes. Only then are the listeners removed.
    ClearRows();
    CBucketOrderMgr::RemoveListener(GetSafeHwnd());
    // The manager may already be gone when the program ends.
    if (StockMgr()) StockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    CViewTrade::OnDestroy();
}

// The tools take as many lines as they need.
void CViewTradeM::Layout(const CRect& content)
{
    constexpr int kAccountWidth = 200, kVolumeWidth = 44;
    CViewTrade::Layout(content);
    const CRect room = GetRectBelowBar();
    CPoint at{kGap, room.top + kGap};
    if (info_.isBrokerage) {
        // The box gets a fixed width first and is then fitted to its entries; the loop below reads
        // the resulting width back.
        accountBox_.MoveWindow({0, 0, kAccountWidth, kToolHeight});
        LayoutUIUtil::CalcFitComboBoxWidth(accountBox_);
    }
    for (CControl* const tool : tools_) {
        const int width = tool == &accountBox_ ? accountBox_.GetClientRect().Width()
                          : tool == &volume_   ? kVolumeWidth
                                               : tool->GetBestSize().cx;
        // A tool that would reach beyond the right margin starts a new line. With room.right at
        // 300, one of width 100 at x 200 would end at 300, beyond 296, so it moves to x 4 and 26
        // further down. The first tool of a line stays there even if it is too wide.
        if (at.x > kGap && at.x + width > room.right - kGap) at = {kGap, at.y + kToolHeight + kGap};
        tool->MoveWindow({at.x, at.y, at.x + width, at.y + kToolHeight});
        at.x += width + kGap;
    }
    // In a very low window the maximum keeps the bottom of the report from rising above its top.
    report_.MoveWindow({0, at.y + kToolHeight + kGap, room.right, std::max(room.bottom, at.y + kToolHeight + kGap)});
    ShowRows();
}

void CViewTradeM::EnableDeal(const CString& service, bool enable)
{
    // The choice is noted before accounts_ is replaced. When the list is disabled accounts_
    // becomes empty, and account_ then keeps the choice until the accounts return.
    if (accounts_.size() > 1) account_ = GetSelectedAccount().value_or(AccInfo()).tradeID;
    accounts_ = enable ? DealMgr()->GetAccounts(DealKindToMarketGroup(info_.deal), service) : std::vector<AccInfo>();
    FillAccountCombo();
    for (const auto& button : buttons_)
        button->EnableWindow(enable);
    GetColumn(OrderCell::Account)->isVisible = accounts_.size() > 1;
    if (info_.isBrokerage && info_.deal == Lm_DEAL::Overseas)
        GetColumn(OrderCell::LongLasting)->isVisible = DealMgr()->GetTradeDefaultSetting().allowsLongLasting;
    // Needs the accounts and the combo box as set above, since IsOrderOfAccount reads both.
    if (enable) FillRows();
    else ClearRows();
}

// Earlier versions stored the orders of a page with it.
void CViewTradeM::DoPropExchange(CXTPPropExchangeXMLNode& px)
{
    if (px.IsLoading() && px.GetNode().SelectSingleNode(tradekey::Orders))
        CBucketOrderMgr::Get().ShareTab(DealKindToViewMarket(info_.deal), px.GetNode());
}

bool CViewTradeM::OnOrderWish(OrderWish wish, COrder order)
{
    // Even a wish to send only puts the order into this list. The list gets its own copy, which
    // outlives the call.
    const bool collects = wish == OrderWish::Send || wish == OrderWish::ToBucket;
    return collects ? SetOrder({std::make_shared<COrder>(order)}) : CViewTrade::OnOrderWish(wish, std::move(order));
}

CXTPReportColumn* CViewTradeM::GetColumn(OrderCell cell) const
{
    return report_.GetColumns().Find(FindColumn(info_.columns, cell));
}

void CViewTradeM::OfferSessions(bool hasBar)
{
    CXTPReportColumn* const column = GetColumn(OrderCell::Session);
    // Not every list has this column.
    if (!column) return;
    // ShowBucket calls this again for each bucket, so the former choices have to go first. OddLot
    // is offered only with the bar.
    column->editOptions.choices.clear();
    for (const Lm_TT type : {Lm_TT::Regular, Lm_TT::FixedPrice, Lm_TT::OddLot, Lm_TT::OddLotAfterHours})
        if (hasBar || type != Lm_TT::OddLot)
            column->editOptions.AddConstraint(CStockTradeRec::GetTTString(type), static_cast<int>(type));
}

// --- Accounts

void CViewTradeM::FillAccountCombo()
{
    if (!info_.isBrokerage) return;
    accountBox_.ResetContent();
    if (accounts_.size() > 1) accountBox_.AddString(text::AllAccounts, kAllAccounts);
    for (int place = 0; place < std::ssize(accounts_); ++place)
        accountBox_.AddString(accounts_[place].displayName, place);
    const auto former = std::ranges::find(accounts_, account_, &AccInfo::tradeID);
    // The entry for all accounts shifts the others: with three accounts, the one at place 1 is
    // entry 2 of the box. If the former account is gone, the first entry is chosen, which with
    // several accounts means all of them.
    const int chosen = former == accounts_.end() ? 0 : accountBox_.FindItemData(former - accounts_.begin());
    accountBox_.SetCurSel(accounts_.empty() ? -1 : chosen);
    // The box may need another width for its new entries, so the tools are laid out again.
    OnSize(GetClientRect().Size());
}

bool CViewTradeM::IsOrderOfAccount(const COrder& order) const
{
    // A list without the box, or a box without a choice, counts as all accounts. If accounts_ is
    // empty, no order belongs to it.
    const int chosen = info_.isBrokerage ? accountBox_.GetCurSel() : -1;
    const std::int64_t place = chosen < 0 ? kAllAccounts : accountBox_.GetItemData(chosen);
    const auto isIts = [&order](const AccInfo& account) { return account.tradeID == order.DealAcc; };
    // The item data is a valid place because EnableDeal refills the box whenever it replaces
    // accounts_.
    return place == kAllAccounts ? std::ranges::any_of(accounts_, isIts) : isIts(accounts_[place]);
}

// --- Its bucket

// A list that nobody has given one is a page of its own. It shows the same orders in every main window, so that none is
// sent from two.
void CViewTradeM::OnInitialUpdate()
{
    // A key that is already set means that somebody has called ShowBucket, and the list then stays
    // with that bucket.
    if (!bucketKey_.empty()) return;
    // Has to be noted before ShareBucket, which compares it with the present owner and otherwise
    // does nothing.
    pageOwner_ = DescribeOwner();
    ShareBucket();
    CBucketOrderMgr::Get().AddListener(GetSafeHwnd());
}

// The page of a former customer is about to end.
void CViewTradeM::ShareBucket()
{
    if (pageOwner_ != DescribeOwner()) return;
    ShowBucket(CBucketOrderMgr::Get().ShareTab(DealKindToViewMarket(info_.deal)).Key, true);
}

void CViewTradeM::OnBucketSync(const BucketSyncInfo& info)
{
    // A reload concerns every page, whichever tab the notice names, so it is tested first. Other
    // notices count only for the bucket shown here.
    if (info.Kind == Kind::Reloaded) ShareBucket();
    else if (info.Tab && info.Tab->Key == bucketKey_) OnBucketChange(info);
}

void CViewTradeM::ShowBucket(const CString& key, bool hasBar)
{
    // Comes before the new key is stored: it commits an open edit, and Change would otherwise
    // report that edit to the new bucket.
    ClearRows();
    bucketKey_ = key;
    OfferSessions(hasBar);
    const CBucketTab* const tab = CBucketOrderMgr::Get().FindTab(key);
    keep_.SetCheck(tab && tab->KeepOrder);
    // The sorting that OnSorted stored with the bucket is restored before its rows are filled in.
    if (tab) report_.SetSortOrder(tab->ListSorting.item, tab->ListSorting.order);
    FillRows();
}

void CViewTradeM::OnSorted(const ReportCell&)
{
    CBucketOrderMgr::Get().SetSorting(bucketKey_, {report_.GetSortItemIndex(), report_.GetSortOrder()});
}

void CViewTradeM::Change(Kind kind, const OrderArray& orders)
{
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    press_.Forget();
    // With no orders the bucket is left alone, though press_ has been told to forget by then.
    if (orders.empty()) return;
    if (kind == Kind::OrdersAdded) buckets.AddOrder(bucketKey_, orders);
    else if (kind == Kind::OrdersRemoved) buckets.RemoveOrder(bucketKey_, orders);
    else buckets.UpdateOrder(bucketKey_, orders);
}

void CViewTradeM::OnBucketChange(const BucketSyncInfo& info)
{
    switch (info.Kind) {
    case Kind::TabChanged: return keep_.SetCheck(info.Tab->KeepOrder);
    case Kind::OrdersAdded:
    case Kind::OrdersRemoved: return FillRows();
    case Kind::OrdersUpdated: return UpdateRows(info.Orders);
    default: return;
    }
}

// --- Rows

bool CViewTradeM::Takes(const COrder& order) const
{
    // The view markets are compared, not the deal types themselves, so different deal types that
    // share a view market can stand in one list.
    if (DealKindToViewMarket(order.DealType) != DealKindToViewMarket(info_.deal)) return false;
    return info_.warrants == Lm_BS::None || (order.BS == info_.warrants && IsWarrant(order.ProdID));
}

OrderArray CViewTradeM::GetOrders() const
{
    OrderArray orders;
    for (const CXTPReportRecords::Ptr& each : report_.GetRecords().GetAll())
        orders.push_back(ToRow(each).GetOrder());
    // FillRows reversed them for the brokerage, so they are turned back: a bucket of A, B, C has
    // rows C, B, A and is returned as A, B, C.
    if (info_.isBrokerage) std::ranges::reverse(orders);
    return orders;
}

CStockTradeRec* CViewTradeM::FindRow(const CString& key) const
{
    // The result points into the report's records, so it is good only until that row is removed.
    for (const CXTPReportRecords::Ptr& each : report_.GetRecords().GetAll())
        if (ToRow(each).GetOrder()->BucketKey == key) return &ToRow(each);
    return nullptr;
}

// They stand as the orders do in the bucket, and with the brokerage the other way round. The row of an order that stays
// does too, with whatever he is doing there.
void CViewTradeM::FillRows()
{
    const CBucketTab* const tab = CBucketOrderMgr::Get().FindTab(bucketKey_);
    OrderArray orders = tab ? tab->Orders : OrderArray();
    std::erase_if(orders, [this](const auto& order) { return !IsOrderOfAccount(*order); });
    if (info_.isBrokerage) std::ranges::reverse(orders);
    CXTPReportRecords& records = report_.GetRecords();
    // Runs from the end, because removing a row shifts those after it.
    for (int place = records.GetCount() - 1; place >= 0; --place) {
        const CStockTradeRec& row = ToRow(records.GetAll()[place]);
        // The pointers are compared, not the contents: a row stays only while the bucket holds the
        // very same order object.
        if (std::ranges::count(orders, row.GetOrder()) > 0) continue;
        Unsubscribe(row);
        records.RemoveAt(place);
    }
    // Only missing rows are inserted. With rows A, C and orders A, B, C, place 1 shows C instead
    // of B, so B is inserted there, and C then matches at place 2. This relies on the remaining
    // rows standing in the same order as the orders.
    for (int place = 0; place < std::ssize(orders); ++place)
        if (place == records.GetCount() || ToRow(records.GetAll()[place]).GetOrder() != orders[place])
            records.InsertAt(place, MakeRow(orders[place]));
    ShowRows();
}

std::shared_ptr<CStockTradeRec> CViewTradeM::MakeRow(const std::shared_ptr<COrder>& order)
{
    const CActionArgs deleting{{.command = rowcommand::Delete}}, sending{{.command = rowcommand::Send}};
    const std::vector<Lm_COND> conditions = GetConditions(order->TT, order->PT);
    // The order is the bucket's own object, so what is put right here is not just for show. A
    // condition that its types do not allow gives way to the first allowed one.
    if (std::ranges::count(conditions, order->Cond) == 0) order->Cond = conditions[0];
    // The volume decides whether an emerging order counts in shares: 2500 with a lot size of 1000
    // leaves 500, so it does, while 2000 does not. This has to be settled before ShowOrder
    // displays the volume.
    if (order->DealType == Lm_DEAL::Emerging && order->Vol > 0)
        order->ETT = order->Vol % COrderUtil::GetLotSize(order->ProdID) != 0;
    if (order->ProdName.empty()) order->ProdName = CStaticKey(order->ProdID).GetName();
    if (order->ProdName2.empty()) order->ProdName2 = CStaticKey(order->ProdID2).GetName();
    CompleteOrder(*order);
    const auto row = info_.isBrokerage
                         ? std::make_shared<CBruxStockTradeRec>(order->CheckFlag, deleting, order, sending)
                         : std::make_shared<CStockTradeRec>(order->CheckFlag, deleting, order, sending);
    Subscribe(*row);
    ShowOrder(*row, info_.columns);
    return row;
}

void CViewTradeM::UpdateRows(const OrderArray& orders)
{
    constexpr int kCalm = 100; // first quotes come by the hundred
    const int product = FindColumn(info_.columns, OrderCell::Product);
    for (const CXTPReportRecords::Ptr& each : report_.GetRecords().GetAll()) {
        CStockTradeRec& row = ToRow(each);
        COrder& order = *row.GetOrder();
        if (std::ranges::count(orders, row.GetOrder()) == 0) continue;
        // The cell still shows the former symbol until ShowOrder runs, and so reveals that the
        // product has changed. The quotes therefore have to be exchanged here, before the cell is
        // overwritten.
        if (row.GetItem<CReportRecordItemProdID>(product)->GetCaption() != order.FormatSymbolString()) {
            Unsubscribe(row);
            Subscribe(row);
        }
        // Stands before ShowOrder, so that a price that has just arrived is shown in the same
        // pass.
        preparedorder::TakeOffer(order);
        ShowOrder(row, info_.columns);
    }
    widening_.StartOnce(kCalm);
    report_.Populate();
}

// What he is typing in one of them belongs to its order.
void CViewTradeM::ClearRows()
{
    report_.CommitEdit();
    // quoted_ is empty before the first key is given back, so nothing can reach a row through it
    // while the rows are being removed.
    for (const auto& [symbol, row] : std::exchange(quoted_, {}))
        if (StockMgr()) StockMgr()->DelPoolStockKey(symbol);
    report_.GetRecords().RemoveAll();
    ShowRows();
}

void CViewTradeM::ShowRows()
{
    // Layout and ClearRows both end here, and the report may have no window at that time.
    if (!report_.GetSafeHwnd()) return;
    for (const int id : {TickAll, TickNone, AllAtMarket, Export}) // of which each works on all rows
        if (CWnd* const button = GetDlgItem(id)) button->EnableWindow(report_.GetRecords().GetCount() > 0);
    // Read before Populate, which changes the count. Columns are fitted tightly when nothing was
    // shown before; with rows already there, the fit is left for later.
    const bool hadRows = report_.GetRowCount() > 0;
    report_.Populate();
    FitColumns(hadRows ? CXTPReportControl::Fit::Later : CXTPReportControl::Fit::Tight);
}

void CViewTradeM::FitColumns(CXTPReportControl::Fit fit)
{
    report_.AdjustColWidth(fit, {FindColumn(info_.columns, OrderCell::Product), 80});
}
