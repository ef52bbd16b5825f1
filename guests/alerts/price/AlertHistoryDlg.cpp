/*
 * Shows the ordinary alerts from the history of the alert data, the newest first, in a modeless
 * dialog, and leads from the chosen row to an order, the symbol's page or its menu. The dialog is
 * a sink of that data from OnInitDialog to OnDestroy, and what the data reports runs ShowAlerts,
 * which copies the history into shown_ and brings the list in line with it. Row n of the list must
 * stand for shown_[n], because GetChosen finds the alert by the row number. Closing destroys the
 * window but not the object, so Show can open it again.
 */
#include "alerts/price/AlertDialogs.h"

#include "alerts/price/AlertItems.h"
#include "alerts/price/KyAlertMgr.h"
#include "alerts/touch/AppServices.h"
#include "frame/MainFrame.h"
#include "kyStock/StockAttr.h"
#include "kyTrade/OrderUtil.h"
#include "program/FrameMgr.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Alerts.h"
#include "symbols/SymbolResolution.h"
#include "ui/Menu.h"
#include "ui/Topmost.h"

namespace
{
CString GetPriceText(const ZelkSymbolAlertCenterDataItem& alert)
{
    if (alert.Price == ZelkSymbolAlertCenterDataItem::kNone) return "--";
    const CStaticKey symbol(alert.Symbol);
    // Rounded, as a cast alone cuts off: 1.15 * 100 is 114.999... in a double and would become 114
    // instead of 115.
    return symbol.GetPriceString(static_cast<int>(std::round(alert.Price * std::pow(10.0, symbol.GetDecimalPt()))));
}
} // namespace

CAlertHistoryDlg::CAlertHistoryDlg(CWnd* owner, CKyAlertMgr& alerts) : CXTResizeDialog(Item::Id, owner), alerts_(alerts)
{
    const auto hasChosen = [this] { return list_.GetCurSel() >= 0; };
    const auto canOrder = [this] {
        const SymbolAlert alert = GetChosen();
        return alert && COrderUtil::IsValidSymbol(alert->Symbol);
    };
    On(Item::Buy, [this] { Order(OrderSide::Buy); }).When(canOrder);
    On(Item::Sell, [this] { Order(OrderSide::Sell); }).When(canOrder);
    On(Item::Show, &CAlertHistoryDlg::ShowSymbol).When(hasChosen);
    On(Item::Alerts, NM_DBLCLK, &CAlertHistoryDlg::OnDoubleClick);
    On(Item::Alerts, NM_RCLICK, &CAlertHistoryDlg::OnRightClick);
    On(cmd::AddToList, [this] {
        if (const SymbolAlert alert = GetChosen()) CAlertAppServices::Get().AddSymbol(*this, alert->Symbol);
    }).When(hasChosen);
}

CAlertHistoryDlg::~CAlertHistoryDlg() = default;

void CAlertHistoryDlg::Show()
{
    // Also true after a close, which destroyed the window. The owner is then the frame that is
    // active now, not the one of the last time.
    if (!GetSafeHwnd()) {
        SetOwner(GetFrameMgr()->GetActiveFrame());
        CreateModeless();
    }
    ShowWindow(true);
    BringForward(*this);
}

CommandFace CAlertHistoryDlg::GetCommandFace(CommandId id)
{
    const CommandFace own = CXTResizeDialog::GetCommandFace(id);
    CMainFrame* const frame = GetFrameMgr()->GetActiveFrame();
    // Its own handlers go first, so AddToList acts on the row chosen here. What the dialog does
    // not handle is answered by the frame, if there is one.
    return own.isHandled || !frame ? own : frame->GetCommandFace(id);
}

bool CAlertHistoryDlg::OnInitDialog()
{
    SetResize(kWhole, {Item::Alerts.value});
    SetResize(kBottomLeft, {Item::Buy.value, Item::Sell.value, Item::Show.value});
    SetResize(kBottomRight, {Item::Ok.value});
    list_.InsertColumn(0, text::AlertTimeColumn, 80);
    list_.InsertColumn(1, text::AlertSymbolColumn, 90);
    list_.InsertColumn(2, text::AlertNameColumn, 110);
    list_.InsertColumn(3, text::AlertConditionColumn, 150);
    list_.InsertColumn(4, text::AlertPriceColumn, 80, CListCtrl::Align::Right);
    list_.InsertColumn(5, text::AlertSourceColumn, 90);
    if (IZelkSymbolAlertData* const data = GetIZelkSymbolAlertData()) data->AddSink(*this);
    ShowAlerts();
    return true;
}

void CAlertHistoryDlg::OnDestroy()
{
    // Pairs with AddSink: the object outlives its window, and a later report would otherwise reach
    // a list that is gone.
    if (IZelkSymbolAlertData* const data = GetIZelkSymbolAlertData()) data->RemoveSink(*this);
    CXTResizeDialog::OnDestroy();
}

// His own: those of strategies have a pane, and would hide these. New ones come in above what he reads.
void CAlertHistoryDlg::ShowAlerts()
{
    // Must come before shown_ is emptied, since the row number has a meaning only with the former
    // contents.
    const SymbolAlert chosen = GetChosen();
    const std::vector<SymbolAlert> before = std::exchange(shown_, {});
    if (const IZelkSymbolAlertData* const data = GetIZelkSymbolAlertData()) {
        std::ranges::copy_if(data->GetHistory(), std::back_inserter(shown_), [](const SymbolAlert& alert) {
            return alert->RecordKind == ZelkSymbolAlertCenterDataItem::Kind::Ordinary;
        });
    }
    std::ranges::reverse(shown_);
    // Compared from the oldest end: if [B, A] becomes [C, B, A], the old rows still fit and only C
    // is inserted on top. If an old alert was dropped, or the window is new and its list empty
    // while shown_ was not, the count or the comparison fails and all rows are written anew.
    const bool hasRows = std::ssize(before) == list_.GetItemCount() && before.size() <= shown_.size() &&
                         std::equal(before.rbegin(), before.rend(), shown_.rbegin());
    if (!hasRows) list_.DeleteAllItems();
    const std::size_t fresh = hasRows ? shown_.size() - before.size() : shown_.size();
    for (int row = 0; const SymbolAlert& alert : shown_ | std::views::take(fresh)) {
        // The time is a decimal hhmmss: 93005 gives 9, 30 and 5, shown as 09:30:05.
        const int time = alert->TriggerTime;
        list_.InsertItem(row, Format("%02d:%02d:%02d", time / 10'000, time / 100 % 100, time % 100));
        list_.SetItemText(row, 1, alert->Symbol);
        list_.SetItemText(row, 2, GetSymbolName(alert->Symbol));
        list_.SetItemText(row, 3, alert->SensorName);
        list_.SetItemText(row, 4, GetPriceText(*alert));
        list_.SetItemText(row, 5, alert->SourceName);
        // Matters after a full refill, which lost the selection. With nothing chosen before, no
        // row matches.
        if (alert == chosen) list_.SetCurSel(row);
        ++row;
    }
}

SymbolAlert CAlertHistoryDlg::GetChosen() const
{
    // The window is checked first, as the list can be asked for its row only while it exists.
    const int row = GetSafeHwnd() && !shown_.empty() ? list_.GetCurSel() : -1;
    return row >= 0 && row < std::ssize(shown_) ? shown_[static_cast<std::size_t>(row)] : nullptr;
}

void CAlertHistoryDlg::Order(OrderSide side)
{
    const SymbolAlert alert = GetChosen();
    if (!alert) return;
    const bool hasPrice = alert->Price != ZelkSymbolAlertCenterDataItem::kNone;
    alerts_.OrderFromAlert(alert->Symbol, hasPrice ? std::optional(alert->Price) : std::nullopt, side);
}

void CAlertHistoryDlg::OnRightClick(int, int)
{
    const SymbolAlert alert = GetChosen();
    const CAlertAppServices& services = CAlertAppServices::Get();
    if (alert) services.TrackMenu(services.CreateSymbolMenu(alert->Symbol), GetCursorPos(), *this);
}

void CAlertHistoryDlg::ShowSymbol()
{
    if (const SymbolAlert alert = GetChosen()) ShowAlertSymbol(alert->Symbol);
}
