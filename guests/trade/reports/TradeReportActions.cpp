// What the customer does with the rows.
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderModify.h"
#include "kyTrade/ServerName.h"
#include "kyTrade/TradeCenter.h"
#include "kyTradeView/OrderDetail.h"
#include "resources/commands/TradeReports.h"
#include "resources/menus/TradeReports.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/TradeReports.h"
#include "trade/frame/FrameTrading.h"
#include "trade/notices/ReportTexts.h"
#include "trade/reports/TradeReportCore.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"

namespace
{
AUTH_OPTION GetAuthOption(int command)
{
    switch (command) {
    case rowcommand::ChangeVolume: return AUTH_OPTION::ChangeVolume;
    case rowcommand::ChasePrice: return AUTH_OPTION::ChangePrice;
    case rowcommand::KeepOrder: return AUTH_OPTION::KeepAfterAll;
    default: return AUTH_OPTION::Cancel;
    }
}
} // namespace

CTradeReportCore::List& CTradeReportCore::GetList(const ReportCell& cell)
{
    return cell.control == &orders_.report ? orders_ : fills_;
}

void CTradeReportCore::OnBeforeDraw(const ReportCell& cell) { GetList(cell).record->PrepareItem(cell); }

// The focus stays with its order.
void CTradeReportCore::OnSort(const ReportCell& title)
{
    List& list = GetList(title);
    const CString focused = list.GetFocusedID();
    list.rows.Sort(list.report.GetSortItemIndex(), list.report.GetSortOrder());
    list.report.Populate();
    list.report.SetFocusedRow(list.rows.FindRow(focused));
    list.report.SetTopRow(0);
    list.report.FitColumns(CXTPReportControl::Fit::Wider); // to other rows
}

// --- Ticks

void CTradeReportCore::DropMenu(CMenu menu, const CButton& button)
{
    const CRect rect = button.GetWindowRect();
    menu.TrackPopupMenu({rect.left, rect.bottom}, *this);
}

void CTradeReportCore::ShowSelectMenu() { DropMenu(CMenu(menu::SelectOrders), select_); }

void CTradeReportCore::SelectOrders(int place)
{
    using enum CQuickQueryList::Ticks;
    constexpr CQuickQueryList::Ticks kTicks[] = {Buys, Sells, All, None};
    CheckOrders(kTicks[place]);
}

void CTradeReportCore::CheckOrders(CQuickQueryList::Ticks ticks)
{
    orders_.rows.CheckRows(ticks);
    orders_.report.RedrawControl();
}

// On the title of the ticks: all, or none when there is one.
void CTradeReportCore::OnClick(const ReportCell& cell)
{
    if (cell.row >= 0 || cell.GetItemIndex() != orders_.rows.GetQuery().Find(QuickColumn::Role::Tick)) return;
    CheckOrders(orders_.rows.CollectCheckedOrders().empty() ? CQuickQueryList::Ticks::All
                                                            : CQuickQueryList::Ticks::None);
}

// --- Changes

void CTradeReportCore::OnRowButton(const ReportCell& cell)
{
    if (cell.hit == 0) {
        orders_.rows.ToggleRow(cell.row);
        return orders_.report.RedrawRow(cell.row);
    }
    const std::optional<COrder> order = orders_.rows.GetOrder(cell.row);
    if (!order) return;
    if (cell.hit == rowcommand::Details) kyTradeViewOpenDetail(GetTopLevel(), *order);
    else ChangeOrders({std::make_shared<COrder>(*order)}, GetAuthOption(cell.hit));
}

void CTradeReportCore::OnStateLink(const ReportCell& cell)
{
    if (const std::optional<COrder> order = orders_.rows.GetOrder(cell.row))
        CViewErrMsgBox(GetTopLevel(), *order).DoModal();
}

void CTradeReportCore::OnDoubleClick(const ReportCell& cell)
{
    const std::optional<COrder> order = orders_.rows.GetOrder(cell.row);
    if (order && !(cell.point && cell.column && cell.column->isEditable)) kyTradeViewOpenDetail(GetTopLevel(), *order);
}

bool CTradeReportCore::OnKey(const ReportCell& cell, Key key)
{
    if (key.code != VK_DELETE || key.isRepeated || !orders_.rows.CanTick(cell.row)) return false;
    ChangeOrders({std::make_shared<COrder>(*orders_.rows.GetOrder(cell.row))}, AUTH_OPTION::Cancel);
    return true;
}

OrderArray CTradeReportCore::CollectCheckedOrders()
{
    if (!orders_.report.CommitTicks()) return {};
    OrderArray orders = orders_.rows.CollectCheckedOrders();
    if (orders.empty()) ShowMessage(GetTopLevel(), text::ReportTickFirst);
    return orders;
}

// Only the answer to the last question tells that nothing is open. Without one it is asked for, as far as that is
// possible; else he reads what the list says of itself.
CString CTradeReportCore::DescribeNothingOpen()
{
    if (orders_.rows.IsKnown() && !IsQuerying()) return text::ReportNothingOpen;
    StartQuery();
    return IsQuerying() ? CString(text::ReportOpenUnknown) : status_.GetWindowText();
}

void CTradeReportCore::DeleteChecked()
{
    if (press_.IsSecond(kDelete.value)) return;
    OrderArray orders = CollectCheckedOrders();
    if (!orders.empty()) ChangeOrders(std::move(orders), AUTH_OPTION::Cancel);
}

// The orders are copies from the moment of the click: whatever comes to the list while he looks at the dialogs, these
// are the ones that he sees and that go out. This window may end meanwhile.
void CTradeReportCore::ChangeOrders(OrderArray orders, AUTH_OPTION option, SendWay::Confirm confirm)
{
    const WndPtr<CTradeReportCore> self(this);
    const CString status = ::ChangeOrders(*this, std::move(orders), option, confirm);
    if (!self || !GetSafeHwnd()) return;
    orders_.report.RedrawControl(); // whose rows say that they await the answer
    if (!status.empty()) SetStatus(status);
}

void CTradeReportCore::OnOrderResults(const OrderResults& results)
{
    if (results.orders.empty()) return; // nothing was left to cancel
    OrderArray changed;
    for (const COrder& order : results.orders) {
        if (HasGoneWrong(order)) continue;
        changed.push_back(std::make_shared<COrder>(order));
        const bool isInPlace =
            results.option == AUTH_OPTION::ChangeVolume || results.option == AUTH_OPTION::ChangePrice;
        if (isInPlace) orders_.rows.ShowChange(order);
    }
    orders_.report.RedrawControl();
    if (CFrameTrading* const trading = CFrameTrading::Of(*this))
        trading->NotifyTradeExe(std::move(changed), GetSafeHwnd());
    StartQuery();
    if (IsQuerying()) SetStatus(text::DetailAsking);
}
