/*
 * Shows the rows that an account query brings, keeps their prices current and lets the user act on
 * them. A QueryViewInfo tells what to ask, how to read the answer and which columns stand.
 * HandleResult makes the rows: with `picks` they are light and read their order when it is needed,
 * otherwise MakeRow makes them whole, with further rows below. Quotes reach the cells through
 * priced_, and results of orders reach them by the rows' identity. The parts share one count:
 * place p in columns_ and longest_ is item kButtons + 1 + p of a record.
 */
#include "trade/views/QueryView.h"

#include "LmProxy2/Queries.h"
#include "kyReport/StockTradeRec.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderModify.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/ServerName.h"
#include "kyTrade/TradeCenter.h"
#include "kyTradeView/OrderDetail.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/QuickTrade.h"
#include "resources/texts/Reports.h"
#include "trade/TradeNotices.h"
#include "trade/accounts/Closing.h"
#include "trade/notices/ReportTexts.h"
#include "ui/DC.h"

namespace
{
// One account may have bought a contract and sold it too, and hold several spreads with one first leg.
CString Identify(const COrder& row)
{
    using Words = CTradeFormatUtil;
    const CString what =
        Join({row.ProdID, row.ProdID2, Words::FormatSideString(row), Words::FormatTypeString(row)}, " ");
    // The last word keeps a row with ETT set apart from one that is otherwise the same.
    return Join({row.DealAcc, GetServerName(row), row.OMID, what, row.ETT ? "odd" : ""}, " ");
}

// One of the day's orders.
template <class Order>
CString Identify(const CString& account, const Order& order)
{
    // CRow::GetID, SetOrder and ReadAnew must all build the id in this form, or a sent or changed
    // order would not find its row. The account is passed separately because a light row has it
    // only in its blank.
    return account + " " + GetServerName(order);
}

// A sign is about half as wide as a digit: "-9.5%" has less room than "10.5%" needs.
std::size_t EstimateLength(const CString& text)
{
    // Digits count twice: "-9.5%" gives 5 + 2 = 7 and "10.5%" gives 5 + 3 = 8, though both have
    // five characters.
    return text.size() + std::ranges::count_if(text, [](char each) { return each >= '0' && each <= '9'; });
}

CActionArgs GetActions(const COrder& order)
{
    // An order that no longer works offers nothing, whatever its flags say.
    const auto may = [&order](unsigned action) { return order.IsWorking && (order.ActionFlag & action); };
    // Cancelling must stay first: OnKey reads entry 0 to learn whether the order may be cancelled.
    return {
        {.command = rowcommand::CancelOrder, .isEnabled = may(orderaction::Cancel)},
        {.command = rowcommand::ChangeVolume, .isEnabled = may(orderaction::ChangeVolume)},
        {.command = rowcommand::ChasePrice, .isEnabled = may(orderaction::ChangePrice), .caption = text::ChangePrice}};
}
} // namespace

// A day may have ten thousand orders, so each is made, and then its cells, once somebody looks at it.
class CQueryView::CRow : public CXTPReportRecord
{
public:
    // A whole row has its order from the start and neither blank_ nor told_, so ReadOrder must not
    // be called for it.
    CRow(CQueryView& view, COrder order) : view_(view), order_(std::make_unique<COrder>(std::move(order))) {}
    // A light row starts without an order; the rows of one account share the blank from which it
    // will be built.
    CRow(CQueryView& view, std::shared_ptr<const COrder> blank, SharedOrder told)
        : view_(view), blank_(std::move(blank)), told_(std::move(told))
    {
    }

    // A light row is identified from the server's record, so comparing the ids of thousands of
    // rows builds no orders.
    CString GetID() const { return told_ ? Identify(blank_->DealAcc, *told_) : Identify(*order_); }
    COrder& GetOrder()
    {
        // Once built, the order stays with the row, so what is written into it, such as LivePrice,
        // is still there at the next call.
        if (!order_) order_ = std::make_unique<COrder>(ReadOrder());
        return *order_;
    }

private:
    COrder ReadOrder() const
    {
        COrder order = *blank_;
        order.ImportQueryResData(*told_);
        return order;
    }
    // Who is only sorted keeps no order: the memory for thousands takes ten times as long as to read them.
    bool MakeItem(CXTPReportRecord& record, int index) override
    {
        // Items asked for on behalf of another record are read from a temporary order that is
        // dropped at the end of the statement. For the row's own items, or once an order is kept,
        // the kept one serves.
        const bool isOnlySorted = &record != this && !order_;
        return isOnlySorted ? view_.MakeItem(record, ReadOrder(), index) : view_.MakeItem(record, GetOrder(), index);
    }

    CQueryView& view_;
    const std::shared_ptr<const COrder> blank_; // with the account
    const SharedOrder told_;
    std::unique_ptr<COrder> order_;
};

CQueryView::CQueryView(const QueryViewInfo& info)
    : CQueryView(info, {.market = info.market,
                        .shown = shows::Orders | shows::Fills,
                        .hasAllAccountsItem = true,
                        .hasDates = info.hasDates})
{
}

// The info is held by its address, so it must live longer than the view or its next SetInfo.
CQueryView::CQueryView(const QueryViewInfo& info, const Traits& traits) : CViewStrategyTitleReport(traits), info_(&info)
{
    On(WM_RVNOTIFY, &CQueryView::OnRvNotify);
    On(WM_ORDERRESULTS, &CQueryView::OnOrderResults);
    On(WM_ORDERSOVERDUE, &CQueryView::ReadAllAnew);
    On(kReport, RN_HYPERLINK, &CQueryView::OnLink);
    On(kReport, RN_BUTTONCLICK, &CQueryView::OnButton);
    On(kReport, RN_DBLCLK, &CQueryView::OnDoubleClick);
    On(kReport, RN_KEYDOWN, &CQueryView::OnKey);
}

// The window goes while the members of this class still exist; in the base's destructor its
// handlers would find them gone.
CQueryView::~CQueryView() { DestroyWindow(); }

bool CQueryView::OnCreate()
{
    if (!CViewStrategyTitleReport::OnCreate()) return false;
    CXTPReportControl::Options options = GetReport().GetOptions();
    options.keepsPlaces = !info_->hasDates; // other days are another list
    options.beginsWithNew = info_->picks;
    GetReport().SetOptions(options);
    BuildColumns();
    // OffersOrders looks through columns_, so this has to follow BuildColumns; before it the
    // answer would be no.
    if (OffersOrders()) FollowOrders();
    return true;
}

void CQueryView::SetInfo(const QueryViewInfo& info)
{
    info_ = &info;
    // The rows go before the columns do, because their cells are counted by the old columns.
    ResetView();
    BuildColumns();
    GetReport().Populate();
}

void CQueryView::BuildColumns()
{
    constexpr int kButtonsWidth = 140, kWidth = 80;
    // Kinds other than Futures and HongKong count as securities. A column with the markets
    // Securities | Overseas, for example, is left out of a list of futures.
    const unsigned market = info_->market == AccountKind::Futures    ? support::Contracts
                            : info_->market == AccountKind::HongKong ? support::Overseas
                                                                     : support::Securities;
    // longest_ is keyed by the place in columns_, so its lengths mean nothing once the columns are
    // others.
    columns_.clear();
    longest_.clear();
    std::ranges::copy_if(info_->columns, std::back_inserter(columns_), [market](const QueryColumn& each) {
        return each.markets & market;
    });
    CXTPReportColumns& columns = GetReport().GetColumns();
    columns.Clear();
    // This column is added even where there are no buttons, and is then only hidden. Otherwise the
    // items of such lists would be numbered differently from kButtons + 1 on.
    CXTPReportColumn& buttons = columns.Add(kButtons, text::QueryActions, kButtonsWidth);
    buttons.isVisible = buttons.isEditable = info_->picks != nullptr;
    buttons.isSortable = buttons.isAutoSize = false;
    for (const QueryColumn& column : columns_) {
        CXTPReportColumn& added = columns.Add(columns.GetCount(), column.title, kWidth);
        added.alignment = column.isNumber ? DT_RIGHT : DT_LEFT;
        if (column.group.value != 0) added.groupCaption = column.group;
    }
}

// For a light row this builds the order and keeps it. Loops over many rows should therefore sort
// out by id or by item count first, as ReadAnew and ReadAllAnew do.
COrder* CQueryView::GetOrder(CXTPReportRecord* record)
{
    auto* const row = dynamic_cast<CRow*>(record);
    return row ? &row->GetOrder() : nullptr;
}

const COrder* CQueryView::GetRowOrder(int row) { return GetOrder(GetReport().GetRowRecord(row)); }

RequestPtr CQueryView::MakeRequest(ITSObject& object)
{
    const auto [first, last] = info_->hasDates ? GetDates() : std::pair(0, 0);
    return info_->ask(object, info_->market, first, last);
}

std::shared_ptr<CQueryView::CRow> CQueryView::MakeRow(COrder order)
{
    // The orders below are taken out before the move, so that the row does not keep a second copy
    // of them inside its own order.
    std::vector<COrder> below = std::exchange(order.SubOrders, {});
    const auto row = std::make_shared<CRow>(*this, std::move(order));
    // A column with a closing link counts as well, even if its own text stands still: ShowPrices
    // then keeps LivePrice in the row's order up to date.
    const bool isPriced = std::ranges::any_of(
        columns_, [](const QueryColumn& column) { return column.price != QueryColumn::Still || column.close; });
    if (isPriced) priced_.Add(row->GetOrder(), *row);
    // Each row below goes through MakeRow itself, so it enters priced_ in the same way and may
    // have rows of its own.
    for (COrder& each : below)
        row->GetChilds().Add(MakeRow(std::move(each)));
    row->isExpanded = true;
    return row;
}

bool CQueryView::MakeItem(CXTPReportRecord& record, const COrder& row, int index)
{
    // For the buttons the place is -1. That passes the next test, and the branch after it returns
    // before columns_ is read with it.
    const int place = index - kButtons - 1;
    if (place >= std::ssize(columns_)) return false;
    if (index == kButtons) {
        // Without `picks` an empty button item is still added, so that the items after it keep
        // their index.
        record.AddItem<CVazRecItemButton>(info_->picks ? GetActions(row) : CActionArgs());
        return true;
    }
    const QueryColumn& column = columns_[place];
    CQueryItem& item = record.AddItem<CQueryItem>(column.read(row));
    if (column.showsSide) CStockTradeRec::SetBSTextColor(item, row);
    if (column.price == QueryColumn::Gain) item.ColorGain();
    if (column.close) {
        // close turns its argument into another order, so it gets a copy; here only its answer
        // counts, which says whether the number is a link.
        COrder closing = row;
        item.isLink = column.close(closing);
    }
    return true;
}

// --- Living prices

// What he saw last stays while the data line is down: the answer's price is older.
void CQueryView::ShowPrices(CXTPReportRecord& record)
{
    COrder& row = *GetOrder(&record);
    if (const double price = priced_.GetPrice(row.ProdID); price > 0) row.LivePrice = price;
    if (const double price = priced_.GetPrice(row.ProdID2); price > 0) row.LivePrice2 = price;
    // Nobody has looked at this row yet, so it has no cells to refresh. Its order already has the
    // new price, and the cells will read it when they are made.
    if (record.GetItemCount() == 0) return;
    for (int place = 0; place < std::ssize(columns_); ++place) {
        const QueryColumn& column = columns_[place];
        if (column.price == QueryColumn::Still) continue;
        auto& item = *record.GetItem<CQueryItem>(kButtons + 1 + place);
        item.Show(column.read(row));
        // Each changing text is measured against the longest so far in its column. If that was
        // "-9.5%" with 7, then "10.5%" with 8 sets the flag, and OnRvNotify widens the columns. A
        // place that is new in longest_ begins with 0, so its first text sets the flag too.
        const std::size_t length = EstimateLength(item.GetCaption());
        std::size_t& longest = longest_[place];
        isTooNarrow_ = isTooNarrow_ || length > longest;
        longest = std::max(longest, length);
        // Show replaces the text and the number but leaves the colour, so a gain that has turned
        // into a loss must be coloured again.
        if (column.price == QueryColumn::Gain) item.ColorGain();
    }
}

void CQueryView::FollowMarket()
{
    for (CXTPReportRecord* const record : priced_.GetAll())
        ShowPrices(*record);
    GetReport().RedrawControl();
}

// Out of sight it shows nothing; all is caught up when it comes back.
int CQueryView::OnRvNotify(const RvNotify& notify)
{
    CViewStrategyTitleReport::OnRvNotify(notify);
    // This comes before the question whether the window is visible, because Update also hands the
    // notice to the quote pool, which needs it out of sight too.
    const std::vector<CXTPReportRecord*> concerned = priced_.Update(notify);
    // The line is down or back, or the terms of contracts have come.
    const bool isForAll = notify.code == RvCode::SystemStatus || notify.code == RvCode::InfoDataChange;
    if (!IsWindowVisible()) {
        if (isForAll || !concerned.empty()) FollowOnceSeen();
        return 0;
    }
    if (isForAll) FollowMarket();
    CRevUvezudAzev& report = GetReport();
    for (CXTPReportRecord* const record : concerned) {
        ShowPrices(*record);
        report.RedrawRow(report.FindRow(*record));
    }
    // The columns are fitted once after all rows rather than for each cell, and exchange takes the
    // flag back so that the next notice starts afresh.
    if (std::exchange(isTooNarrow_, false)) report.FitColumns(CXTPReportControl::Fit::Wider);
    return 0;
}

// The orders of an account that it does not show would stay out of sight.
bool CQueryView::SetOrder(const OrderArray& orders)
{
    // At least one order must be given: none_of is true for an empty list, and the first order
    // would then be read.
    const std::vector<AccInfo> shown = GetSelectedAccounts();
    const auto isShown = [&shown](const auto& order) {
        return std::ranges::count(shown, order->DealAcc, &AccInfo::tradeID) > 0;
    };
    if (std::ranges::none_of(orders, isShown)) SelectAccount(orders.front()->DealAcc);
    sent_.clear();
    // An order without a server name has no id by which a row could be found, so it is not waited
    // for.
    for (const auto& order : orders)
        if (!GetServerName(*order).empty()) sent_.insert(Identify(order->DealAcc, *order));
    // The orders may be in the list already. If not, sent_ keeps them, and HandleResult tries
    // again with the next answer.
    BeginWithSent();
    return true;
}

void CQueryView::BeginWithSent()
{
    // The first row from above that is among the sent orders goes to the top, and clearing sent_
    // ends the search for the whole batch. Without a match sent_ stays as it is.
    for (int row = 0; !sent_.empty() && row < GetReport().GetRowCount(); ++row) {
        if (!sent_.contains(IdentifyRow(row))) continue;
        GetReport().SetTopRow(row);
        sent_.clear();
    }
}

void CQueryView::ResetView()
{
    // priced_ points to the records without owning them, so it lets go of them before the base
    // resets the list.
    priced_.Clear();
    priced_.Subscribe();
    CViewStrategyTitleReport::ResetView();
}

// Nothing is sent: the order goes into the form, or wherever he has set.
void CQueryView::OnLink(const ReportCell& cell)
{
    const COrder* const row = GetOrder(cell.record.get());
    const int place = cell.GetItemIndex() - kButtons - 1;
    if (!row || place < 0 || place >= std::ssize(columns_) || !columns_[place].close) return;
    COrder order = *row;
    order.ResetNewOrderResData();
    if (!columns_[place].close(order)) return;
    // The question is put about the untouched row, not about the copy that close has just turned
    // into an order.
    if (MayBeClosed(*row)) return ShowStatus(text::QuickHeldOutdated);
    if (order.BS == Lm_BS::Buy) order.HeldAt = GetAskedAt();
    // Where no fitting price is found the order goes on with 0. With leavesPrice it keeps the
    // price that it has after close.
    if (!columns_[place].leavesPrice) order.Price = GetFitPrice(order).value_or(0);
    HandOverOrder(*this, order);
}

CString CQueryView::IdentifyRecord(const CXTPReportRecord& record) const
{
    // The cast to a reference throws for a record that is no CRow, whereas GetOrder answers null
    // for it.
    return dynamic_cast<const CRow&>(record).GetID();
}

void CQueryView::HandleResult(const std::vector<Answer>& answers)
{
    MakeRowsAnew([&] {
        // The old pointers must be gone before MakeRow adds the new records.
        priced_.Clear();
        longest_.clear(); // the columns will fit the new rows
        for (const auto& [account, result] : answers) {
            const auto blank = std::make_shared<COrder>();
            blank->SetAccount(DealMgr()->GetActServiceTSID(), account);
            CXTPReportRecords& rows = GetReport().GetRecords();
            if (info_->picks) {
                // These rows do not pass through MakeRow and are never added to priced_, so quotes
                // do not refresh their cells.
                for (const LMP_QUERYORDER_RECORD& order : LmpResult_QueryAll(result))
                    if (info_->picks(order))
                        rows.Add(std::make_shared<CRow>(*this, blank, SharedOrder(result, &order)));
            } else {
                for (COrder& order : info_->read(result, *blank))
                    rows.Add(MakeRow(std::move(order)));
            }
        }
        // One subscription after the rows of all accounts covers their products together.
        priced_.Subscribe();
        FollowMarket();
        // With longest_ just emptied, FollowMarket may have set this by the first texts alone; the
        // columns fit the new rows anyway.
        isTooNarrow_ = false;
    });
    BeginWithSent();
}

void CQueryView::OnButton(const ReportCell& cell)
{
    if (const COrder* const order = GetOrder(cell.record.get())) {
        // Whatever is neither the cancel nor the volume button counts as a change of price.
        Change(*order,
               cell.hit == rowcommand::CancelOrder    ? AUTH_OPTION::Cancel
               : cell.hit == rowcommand::ChangeVolume ? AUTH_OPTION::ChangeVolume
                                                      : AUTH_OPTION::ChangePrice);
    }
}

bool CQueryView::OnKey(const ReportCell& cell, Key key)
{
    const COrder* const order = GetOrder(cell.record.get());
    // Holding the key down repeats it, and only the first press cancels. False leaves the key
    // unhandled.
    if (key.code != VK_DELETE || key.isRepeated || !info_->picks || !order || !GetActions(*order)[0].isEnabled)
        return false;
    Change(*order, AUTH_OPTION::Cancel);
    return true;
}

void CQueryView::OnDoubleClick(const ReportCell& cell)
{
    const COrder* const order = GetOrder(cell.record.get());
    // A double click on the buttons' column opens nothing; a cell without a point is not asked for
    // its column.
    if (!order || GetServerName(*order).empty() || info_->hasDates || (cell.point && cell.GetItemIndex() == kButtons))
        return;
    if (order->IsFailed) CViewErrMsgBox(GetTopLevel(), *order).DoModal();
    else kyTradeViewOpenDetail(GetTopLevel(), *order);
}

// The order comes by value, so it stays whole even if the row from which it was read is replaced
// during the call.
void CQueryView::Change(COrder order, AUTH_OPTION option)
{
    const WndPtr<CQueryView> self(this);
    const CString status = ChangeOrders(*this, {std::make_shared<COrder>(order)}, option);
    // The view may be gone when ChangeOrders returns, so no member is touched before this test.
    if (!self || !GetSafeHwnd()) return;
    ReadAnew(order); // it awaits the answer
    if (!status.empty()) ShowStatus(status);
}

void CQueryView::OnOrderResults(const OrderResults& results)
{
    if (results.orders.empty()) return; // nothing was left to cancel
    // After a cancellation, or when an order has gone wrong, no new values are taken into the row;
    // its cells are only read again. Requery then fetches what the server knows.
    for (const COrder& order : results.orders)
        ReadAnew(order, results.option != AUTH_OPTION::Cancel && !HasGoneWrong(order));
    Requery();
}

void CQueryView::ReadAnew(const COrder& told, bool hasChanged)
{
    const CString id = Identify(told.DealAcc, told);
    CRevUvezudAzev& report = GetReport();
    for (int row = 0; row < report.GetRowCount(); ++row) {
        if (IdentifyRow(row) != id) continue;
        CXTPReportRecord* const record = report.GetRowRecord(row);
        COrder& order = *GetOrder(record);
        if (hasChanged) TakeChange(order, told);
        ReadCells(*record);
        report.RedrawRow(row);
    }
}

void CQueryView::ReadCells(CXTPReportRecord& record)
{
    // Show leaves the colours alone, so they stay as MakeItem has set them.
    for (int place = 0; place < std::ssize(columns_); ++place)
        record.GetItem<CQueryItem>(kButtons + 1 + place)->Show(columns_[place].read(*GetOrder(&record)));
}

// A cancellation whose outcome no list tells is not shown for ever.
void CQueryView::OnQueryFailed() { ReadAllAnew(); }

// What is on its way for them, from whichever window, has changed.
void CQueryView::ReadAllAnew()
{
    if (!info_->picks) return;
    CRevUvezudAzev& report = GetReport();
    for (int row = 0; row < report.GetRowCount(); ++row) {
        CXTPReportRecord* const record = report.GetRowRecord(row);
        // The item count is asked first: rows without cells need no refresh, and GetOrder would
        // build an order for each of them.
        if (record->GetItemCount() > 0 && GetOrder(record)) ReadCells(*record);
    }
    report.RedrawControl();
}
