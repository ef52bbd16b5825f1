/*
 * Shows the orders returned by a query, with their sub-orders below them, and lets the user change
 * or cancel them. QueryViewInfo supplies the columns, the request and the reading of results, so
 * the same class serves different lists. MakeRequest asks, HandleResult rebuilds the rows from the
 * answers, and Change sends an order and then queries again. Each record holds its own order,
 * which the handlers for buttons, keys and double clicks get back through GetOrder.
 */
#include "trade/views/QueryView.h"

#include "kyReport/StockTradeRec.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderModify.h"
#include "kyTradeView/OrderDetail.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/Reports.h"
#include "trade/TradeNotices.h"
#include "ui/DC.h"

namespace
{
class CQueryItem : public CXTPReportRecordItem
{
public:
    explicit CQueryItem(QueryCell cell) : number_(cell.number) { caption_ = std::move(cell.text); }
    std::optional<double> GetNumber() const override { return number_; }

private:
    std::optional<double> number_;
};

// Gives null for no record, for one of another class and for one without an order, so callers test
// only the pointer.
const COrder* GetOrder(const CXTPReportRecord* record)
{
    const auto* const row = dynamic_cast<const CStockTradeRec*>(record);
    return row ? row->GetOrder().get() : nullptr;
}

// Names an order by its content, since a pointer to it means nothing once the records have been
// rebuilt.
CString Identify(const COrder& row) { return Join({row.DealAcc, row.OID, row.OMID, row.ProdID}, " "); }

CActionArgs GetActions(const COrder& order)
{
    // An order that is no longer working allows nothing, whatever its flags say. Cancelling must
    // stay the first entry below, because OnKey looks at index 0.
    const auto may = [&order](unsigned action) { return order.IsWorking && (order.ActionFlag & action); };
    return {
        {.command = rowcommand::CancelOrder, .isEnabled = may(orderaction::Cancel)},
        {.command = rowcommand::ChangeVolume, .isEnabled = may(orderaction::ChangeVolume)},
        {.command = rowcommand::ChasePrice, .isEnabled = may(orderaction::ChangePrice), .caption = text::ChangePrice}};
}
} // namespace

CQueryView::CQueryView(const QueryViewInfo& info)
    : CViewStrategyTitleReport({.market = info.market,
                                .shown = info.hasDates ? 0 : shows::Orders | shows::Fills,
                                .hasAllAccountsItem = true,
                                .hasDates = info.hasDates}),
      info_(info)
{
    const unsigned market = info.market == AccountKind::Futures    ? support::Contracts
                            : info.market == AccountKind::HongKong ? support::Overseas
                                                                   : support::Securities;
    // The columns are chosen once. OnCreate makes the headings and MakeRecord the cells from this
    // same list, which keeps them in step.
    std::ranges::copy_if(info.columns, std::back_inserter(columns_), [market](const QueryColumn& each) {
        return each.markets & market;
    });
    On(kReport, RN_BUTTONCLICK, &CQueryView::OnButton);
    On(kReport, RN_DBLCLK, &CQueryView::OnDoubleClick);
    On(kReport, RN_KEYDOWN, &CQueryView::OnKey);
}

CQueryView::~CQueryView() { DestroyWindow(); }

bool CQueryView::OnCreate()
{
    constexpr int kButtonsWidth = 140, kWidth = 80;
    if (!CViewStrategyTitleReport::OnCreate()) return false;
    CXTPReportColumns& columns = GetReport().GetColumns();
    // This column is added even when orders cannot be changed, only hidden, because MakeRecord
    // puts a button item first in each record. Without it the cells would stand one column off.
    CXTPReportColumn& buttons = columns.Add(kButtons, text::QueryActions, kButtonsWidth);
    buttons.isVisible = buttons.isEditable = info_.changesOrders;
    buttons.isSortable = buttons.isAutoSize = false;
    for (const QueryColumn& column : columns_)
        columns.Add(columns.GetCount(), column.title, kWidth).alignment = column.isNumber ? DT_RIGHT : DT_LEFT;
    return true;
}

const COrder* CQueryView::GetRowOrder(int row) { return GetOrder(GetReport().GetRowRecord(row)); }

RequestPtr CQueryView::MakeRequest(ITSObject& object)
{
    const auto [first, last] = info_.hasDates ? GetDates() : std::pair(0, 0);
    return info_.ask(object, info_.market, first, last);
}

std::shared_ptr<CXTPReportRecord> CQueryView::MakeRecord(COrder row, bool hasButtons) const
{
    const auto record = std::make_shared<CStockTradeRec>();
    record->AddItem<CVazRecItemButton>(hasButtons ? GetActions(row) : CActionArgs());
    for (const QueryColumn& column : columns_) {
        CQueryItem& item = record->AddItem<CQueryItem>(column.read(row));
        if (column.showsSide) CStockTradeRec::SetBSTextColor(item, row);
    }
    // The sub-orders are moved out after the cells have been read and before the order is stored,
    // so each lives only in its own child record. Children get no buttons, at any depth.
    for (COrder& below : std::exchange(row.SubOrders, {}))
        record->GetChilds().Add(MakeRecord(std::move(below), false));
    record->isExpanded = true;
    record->SetOrder(std::make_shared<COrder>(std::move(row)));
    return record;
}

// The focus stays with its order, wherever that stands now.
void CQueryView::HandleResult(const std::vector<Answer>& answers)
{
    CRevUvezudAzev& report = GetReport();
    const COrder* const focused = GetRowOrder(report.GetFocusedRow());
    // The identity is copied out now, because the order belongs to a record that RemoveAll may
    // free.
    const CString focusedID = focused ? Identify(*focused) : CString();
    const int top = report.GetTopRow();
    report.GetRecords().RemoveAll();
    for (const auto& [account, result] : answers) {
        // The blank order carries the account into the rows that are read from its result.
        COrder blank;
        blank.SetAccount(DealMgr()->GetActServiceTSID(), account);
        for (COrder& row : info_.read(result, blank))
            report.GetRecords().Add(MakeRecord(std::move(row), info_.changesOrders));
    }
    report.Populate();
    report.FitColumns(CXTPReportControl::Fit::Tight);
    for (int row = 0; !focusedID.empty() && row < report.GetRowCount(); ++row)
        if (Identify(*GetRowOrder(row)) == focusedID) report.SetFocusedRow(row);
    // The scroll position comes last, so that setting the focus does not decide which row is on
    // top.
    report.SetTopRow(top);
}

void CQueryView::OnButton(const ReportCell& cell)
{
    if (const COrder* const order = GetOrder(cell.record.get())) {
        // A button that is neither cancel nor volume is taken as a change of price, so a new
        // command in GetActions needs its own case here.
        Change(*order,
               cell.hit == rowcommand::CancelOrder    ? AUTH_OPTION::Cancel
               : cell.hit == rowcommand::ChangeVolume ? AUTH_OPTION::ChangeVolume
                                                      : AUTH_OPTION::ChangePrice);
    }
}

bool CQueryView::OnKey(const ReportCell& cell, Key key)
{
    const COrder* const order = GetOrder(cell.record.get());
    // Delete obeys the same rule as the cancel button. Repeats are refused, so holding the key
    // down does not cancel one order after another.
    if (key.code != VK_DELETE || key.isRepeated || !info_.changesOrders || !order || !GetActions(*order)[0].isEnabled)
        return false;
    Change(*order, AUTH_OPTION::Cancel);
    return true;
}

void CQueryView::OnDoubleClick(const ReportCell& cell)
{
    const COrder* const order = GetOrder(cell.record.get());
    // A click among the buttons is left to them. The column is tested only when the cell comes
    // with a point.
    if (!order || order->OID.empty() || info_.hasDates || (cell.point && cell.GetItemIndex() == kButtons)) return;
    if (order->IsFailed) CViewErrMsgBox(GetTopLevel(), *order).DoModal();
    else kyTradeViewOpenDetail(GetTopLevel(), *order);
}

// The list may get other rows, or end, while he looks at the dialogs.
void CQueryView::Change(COrder order, AUTH_OPTION option)
{
    // A dialog handles messages while it is open, so another click or key can arrive here; the
    // flag turns it away.
    if (std::exchange(isChanging_, true)) return;
    const WndPtr<CQueryView> self(this);
    COrderModify dialog(GetTopLevel(), order, option);
    // Cancelling opens no dialog, as the first condition already decides; the dialog object then
    // serves only to supply the order.
    const bool isWanted = option == AUTH_OPTION::Cancel || dialog.DoModal() == DialogResult::Ok;
    if (isWanted && self && GetSafeHwnd())
        DealMgr()->SendOrder({std::make_shared<COrder>(dialog.GetOrder())}, option, {.owner = GetTopLevel()});
    // The test is repeated because the view may also have ended during the sending. The pointer
    // comes first, since GetSafeHwnd and the flag below need a living object.
    if (!self || !GetSafeHwnd()) return;
    isChanging_ = false;
    if (isWanted) Requery();
}
