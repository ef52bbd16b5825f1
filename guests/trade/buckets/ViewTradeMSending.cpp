// From the list through the gate. While an order is on its way nobody else can send or change it, and what came of it
// reaches its bucket even when this list is gone.
#include "KYLog/KYLog.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderLists.h"
#include "resources/texts/QuickTrade.h"
#include "resources/texts/TradeReports.h"
#include "trade/buckets/OrderEditor.h"
#include "trade/buckets/ViewTradeM.h"
#include "ui/MessageBox.h"

using namespace preparedorder;

namespace
{
using Kind = BucketSyncInfo::Change;

// Who takes symbols from a table fills in the rest in the list.
bool IsUnfinished(OrderCheck check)
{
    return check == OrderCheck::NoSide || check == OrderCheck::NoVolume || check == OrderCheck::NoPrice;
}
} // namespace

// From the top of the list, as he reads it.
OrderArray CViewTradeM::CollectChecked() const
{
    OrderArray orders;
    for (int row = 0; row < report_.GetRowCount(); ++row) {
        const auto& shown = static_cast<const CStockTradeRec&>(*report_.GetRowRecord(row));
        if (!shown.IsRemoved() && shown.GetOrder()->CheckFlag) orders.push_back(shown.GetOrder());
    }
    return orders;
}

void CViewTradeM::SendCheckedOrders()
{
    if (!report_.CommitTicks() || press_.IsSecond()) return;
    report_.SetFocus(); // when he comes back to this window, Enter sends nothing
    const OrderArray orders = CollectChecked();
    if (CheckOrders(orders)) Send(orders, info_.alwaysAsks ? SendWay::Confirm::Always : SendWay::Confirm::AsSet);
}

// One refusal holds all of them back. He is asked before what may stand at the server goes out once more.
bool CViewTradeM::CheckOrders(const OrderArray& orders)
{
    const WndPtr<CViewTradeM> self(this);
    if (CBucketOrderMgr::Get().RefuseOld(GetTopLevel()) || IsOneSending(orders)) return false;
    if (orders.empty()) {
        MainLog.Info("CViewTradeM CHECK_SEL %s", CString(text::ReportTickFirst));
        ShowMessage(GetTopLevel(), text::ReportTickFirst, MB_ICONEXCLAMATION);
        return false;
    }
    for (const auto& order : orders) {
        const std::optional<Fault> fault = FindFault(*order);
        if (!fault) continue;
        MainLog.Info("CViewTradeM %s %s", fault->check, fault->reason);
        const CStockTradeRec* const row = FindRow(order->BucketKey);
        if (row) report_.HandleFocusRow(report_.FindRow(*row));
        report_.SetFocus();
        ShowMessage(GetTopLevel(), order->FormatSymbolString() + "\n" + fault->reason, MB_ICONEXCLAMATION);
        return false;
    }
    const CString question = AskToSendAgain(orders);
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2;
    if (!question.empty() && ShowMessage(GetTopLevel(), question, kQuestion) != DialogResult::Yes) return false;
    if (!self) return false;
    // While he was asked, another window may have sent them.
    if (AskToSendAgain(orders) == question) return !IsOneSending(orders);
    ShowMessage(GetTopLevel(), text::ListOnItsWay, MB_ICONEXCLAMATION);
    return false;
}

void CViewTradeM::Send(const OrderArray& orders, SendWay::Confirm confirm)
{
    const WndPtr<CViewTradeM> self(this);
    const CString bucket = bucketKey_;
    const bool keeps = KeepsOrders();
    OrderArray accepted = CBucketOrderMgr::Send(bucket, orders, {.owner = GetTopLevel(), .confirm = confirm});
    if (!DealMgr()) return;
    for (const auto& order : accepted)
        if (MayStand(*order)) order->CheckFlag = false;
    std::erase_if(accepted, [](const auto& order) { return !IsAccepted(*order); });
    if (!keeps) CBucketOrderMgr::Get().RemoveOrder(bucket, accepted);
    CBucketOrderMgr::Get().UpdateOrder(bucket, orders); // those that are left
    // Where something was refused, he reads here why.
    if (self && accepted.size() == orders.size()) ShowSent(orders);
}

// He is told, because nothing can be done about it here.
bool CViewTradeM::IsOneSending(const OrderArray& orders)
{
    const bool isSending = CBucketOrderMgr::Get().IsSending(bucketKey_, orders);
    if (isSending) ShowMessage(GetTopLevel(), text::ListOnItsWay, MB_ICONEXCLAMATION);
    return isSending;
}

// --- Deleting, and the buttons of a row

void CViewTradeM::OnRowButton(const ReportCell& cell)
{
    const auto* const row = dynamic_cast<const CStockTradeRec*>(cell.record.get());
    if (!row) return;
    const std::shared_ptr<COrder> order = row->GetOrder();
    if (cell.hit == rowcommand::Product) return ChooseProduct(order);
    if (cell.hit == rowcommand::Send && CheckOrders({order})) return Send({order}, SendWay::Confirm::AsSet);
    if (cell.hit == rowcommand::Delete) DeleteOrders({order});
}

void CViewTradeM::DeleteChecked()
{
    if (!report_.CommitTicks()) return;
    const OrderArray orders = CollectChecked();
    if (orders.empty()) ShowMessage(GetTopLevel(), text::ReportTickFirst, MB_ICONEXCLAMATION);
    else DeleteOrders(orders);
}

void CViewTradeM::DeleteOrders(const OrderArray& orders)
{
    const WndPtr<CViewTradeM> self(this);
    const bool isSure =
        ShowMessage(GetTopLevel(), AskToDelete(orders), MB_YESNO | MB_ICONQUESTION) == DialogResult::Yes;
    if (self && isSure && !IsOneSending(orders)) Change(Kind::OrdersRemoved, orders);
}

// --- Orders that others hand over

// The account first: a list without one could not send them.
bool CViewTradeM::SetOrder(const OrderArray& orders)
{
    if (report_.GetRecords().GetCount() >= CBucketTab::kMostOrders) {
        ShowMessage(GetTopLevel(), text::ListIsFull, MB_ICONEXCLAMATION);
        return false;
    }
    OrderArray taken, faulty;
    CString fault;
    for (const auto& handed : orders) {
        const auto order = taken.emplace_back(std::make_shared<COrder>(*handed));
        if (info_.warrants != Lm_BS::None && order->BS == Lm_BS::None) order->BS = info_.warrants;
        if (!Takes(*order)) {
            if (info_.warrants != Lm_BS::None)
                ShowMessage(GetTopLevel(),
                            Format(text::WarrantsOnly, CTradeFormatUtil::GetSideString(info_.warrants)),
                            MB_ICONEXCLAMATION);
            return false;
        }
        const bool isOpen = order->Vol == 0 || order->Offset == Lm_OFFSET::None;
        if (order->FromQuote && isOpen) COrderEditor(*order).FillIn();
        if (const auto account = GetSelectedAccount(); account && order->DealAcc.empty())
            order->SetAccount(DealMgr()->GetActServiceTSID(), *account);
        if (!AcceptHandedOrder(*order)) {
            ShowMessage(GetTopLevel(), text::CheckNoAccount, MB_ICONEXCLAMATION);
            return false;
        }
        order->CheckFlag = true;
        const OrderCheck check = order->IsValid();
        if (check == OrderCheck::Valid || (order->FromQuote && IsUnfinished(check))) continue;
        if (faulty.empty())
            fault = order->FormatSymbolString() + "：" + COrderUtil::OrderCheckErrorString(check, *order);
        faulty.push_back(order);
    }
    const WndPtr<CViewTradeM> self(this);
    const CString question = (faulty.size() > 1 ? Format(text::ListMoreFaults, faulty.size(), fault) : fault) + "\n\n" +
                             CString(text::AddOrderAnyway);
    if (!faulty.empty() && ShowMessage(GetTopLevel(), question, MB_YESNO | MB_ICONQUESTION) != DialogResult::Yes) {
        if (!info_.takesTheRest) return false;
        std::erase_if(taken, [&faulty](const auto& order) { return std::ranges::count(faulty, order) > 0; });
    }
    if (!self || taken.empty()) return false;
    // Whichever account he was looking at, he sees what has come.
    if (!std::ranges::all_of(taken, [this](const auto& order) { return IsOrderOfAccount(*order); })) {
        accountBox_.SetCurSel(0);
        FillRows();
    }
    Change(Kind::OrdersAdded, taken);
    return true;
}
