// What the customer changes in the rows. The order takes it, with all that depends on it; then every list shows that.
#include "RvProxy/Fields.h"
#include "kyStock/CurrentQuote.h"
#include "kyStock/StockKey.h"
#include "kyTrade/ContractDlg.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderLists.h"
#include "resources/texts/QuickTrade.h"
#include "resources/texts/Rows.h"
#include "resources/texts/TradeReports.h"
#include "trade/buckets/OrderEditor.h"
#include "trade/buckets/ViewTradeM.h"
#include "ui/Edits.h"
#include "ui/MessageBox.h"

#include <cmath>

namespace
{
using Kind = BucketSyncInfo::Change;

template <class Item>
const Item& As(const ReportCell& cell)
{
    // The cast is to a reference, so a cell whose item is of another class throws std::bad_cast
    // instead of yielding null. A column's kind and the class of its items must therefore agree.
    return dynamic_cast<const Item&>(*cell.item);
}

void TakeOffset(const ReportCell& cell, COrder& order)
{
    // The offset column holds either a box with codes or a plain tick, and the failed cast tells
    // which. A set tick gives DayTrade, a cleared one Automatic.
    const auto* const choice = dynamic_cast<const CVazRecItemComboOffset*>(cell.item);
    order.Offset = choice ? choice->GetCode() : cell.item->isChecked ? Lm_OFFSET::DayTrade : Lm_OFFSET::Automatic;
}

void TakeBroker(const ReportCell& cell, COrder& order)
{
    const auto& broker = As<CVazRecItemComboBroke>(cell);
    order.EmergeBroker = broker.GetID();
    order.EmergeBrokerName = broker.GetName();
}

// How many are offered, or wanted, at the price that trades at once.
int GetQuotedVolume(const COrder& order)
{
    constexpr int kMostShares = 999;
    // Without a key or a current quote the volume is 0, which TakeQuotedVolumes counts as missing.
    const CStockKey* const key = StockMgr()->GetPoolStockKey(order.ProdID);
    const bool buys = order.BS == Lm_BS::Buy, isOdd = IsOddLot(order.TT);
    // A buyer trades at once with those who ask, a seller with those who bid, so each takes the
    // other side's volume.
    const int field =
        isOdd ? (buys ? field::OddAskVolume : field::OddBidVolume) : (buys ? field::AskVolume : field::BidVolume);
    const int volume = key && HasCurrentQuote(CStaticKey(order.ProdID).GetID()) ? key->GetField(field) : 0;
    // With 1500 shares offered, an odd lot takes 999. A negative volume becomes 0.
    return std::clamp(volume, 0, isOdd ? kMostShares : kMostLots);
}
} // namespace

void CViewTradeM::HandleEditing()
{
    using Me = CViewTradeM;
    On(kReport, RN_CHECKEDIT, &Me::OnCheckEdit);
    On(kReport, RN_VALUECHANGED, &Me::OnEdited);
    On(kReport, RN_CONTROLCHANGED, &Me::OnControlChanged);
    On(kReport, RN_BUTTONCLICK, &Me::OnRowButton);
    On(kReport, RN_CLICK, &Me::OnTitleClick);
    On(kReport, RN_KEYDOWN, &Me::OnKey);
}

// Takes the list by value because it drops orders from it. The edit runs on the orders themselves,
// and one Change at the end reports them together. As the template's body stands here, its callers
// must be in this source file.
template <class Edit>
void CViewTradeM::EditOrders(OrderArray orders, Edit edit)
{
    // Each order is asked for singly, so one that is on its way drops out alone: of three ticked
    // orders with one being sent, the other two are still changed.
    std::erase_if(orders, [this](const auto& order) { return CBucketOrderMgr::Get().IsSending(bucketKey_, {order}); });
    for (const auto& order : orders) {
        if (!preparedorder::MayStand(*order)) order->ResetNewOrderResData();
        edit(*order);
    }
    Change(Kind::OrdersUpdated, orders);
}

// Behind a number that he has changed he may type his next order at once. The form takes its code, if he sees one; else
// the rest of it would change this row.
CString CViewTradeM::OnCheckEdit(const ReportCell& cell, const CString& text)
{
    // The item's index is used directly in info_.columns, so the report must keep its items in
    // that order, wherever they are shown.
    const OrderCell kind = info_.columns[cell.GetItemIndex()].cell;
    if (kind == OrderCell::EndDate && CDateTimeCtrl::ReadDate(text) == 0) return text::CheckNoEndDate;
    const auto* const row = dynamic_cast<const CStockTradeRec*>(cell.record.get());
    CMiniTradeBase* const form = GetTradeBar().GetActiveTradeDlg();
    // A number counts as a possible code only while the keyboard is in the list and the form can
    // be seen. Otherwise it is a plain volume.
    const bool isTyped = report_.HasFocus() && form && form->IsWindowVisible();
    if (!row || !isTyped || kind != OrderCell::Volume) return {};
    const COrder& order = *row->GetOrder();
    const bool isCode = form->TakeCode(Trim(text), order, preparedorder::GetUnit(order));
    return isCode ? Format(text::ListIsCode, Trim(text)) : CString();
}

void CViewTradeM::OnEdited(const ReportCell& cell)
{
    // The row only leads to the order: its key finds the one that the bucket holds now, and that
    // one is changed and reported.
    auto* const row = dynamic_cast<CStockTradeRec*>(cell.record.get());
    if (!row) return;
    // All of them may have been read anew since the row was made.
    const std::shared_ptr<COrder> order = CBucketOrderMgr::Get().FindOrder(bucketKey_, row->GetOrder()->BucketKey);
    if (!order) return;
    const int place = cell.GetItemIndex();
    const OrderCell kind = info_.columns[place].cell;
    if (CBucketOrderMgr::Get().IsSending(bucketKey_, {order})) {
        // The row is filled from its order again before the refusal, so that it does not go on
        // showing a value that the order never took.
        ShowOrder(*row, info_.columns);
        return report_.Refuse(cell, text::ListOnItsWay);
    }
    // What was wrong with it is no longer true.
    if (kind != OrderCell::Tick && !preparedorder::MayStand(*order)) order->ResetNewOrderResData();

    COrderEditor editor(*order);
    using enum OrderCell;
    // Values on which other fields depend go through the editor; tick, offset, settlement and
    // broker are written straight into the order.
    switch (kind) {
    case Tick: order->CheckFlag = cell.item->isChecked; break;
    case Session: editor.SetSession(As<CVazRecItemComboTT>(cell).GetCode()); break;
    case InShares: editor.SetInShares(cell.item->isChecked); break;
    case Condition: editor.SetCondition(As<CVazRecItemComboCond>(cell).GetCode()); break;
    case Credit: editor.SetCredit(As<CVazRecItemComboOT>(cell).GetCode()); break;
    case Side: editor.SetSide(As<CVazRecItemRadio>(cell).GetValue()); break;
    // An emptied cell has no number and sets the volume to 0; the price below does the same.
    case Volume: editor.SetVolume(cell.item->GetNumber().value_or(0)); break;
    case Price: editor.SetPrice(cell.item->GetNumber().value_or(0)); break;
    case Offset: TakeOffset(cell, *order); break;
    // An item without a number does not equal 0, so only a real 0 chooses kAnyCurrency.
    case Settlement: order->SettleCurrency = cell.item->GetNumber() == 0 ? kAnyCurrency : ""; break;
    case LongLasting: editor.SetLongLasting(cell.item->isChecked); break;
    // OnCheckEdit reads dates with the same function and objects to those that give 0.
    case EndDate: editor.SetEndDate(CDateTimeCtrl::ReadDate(cell.item->GetEditText())); break;
    case Broker: TakeBroker(cell, *order); break;
    // Other columns change nothing in the order, so no list is told of a change.
    default: return;
    }
    Change(Kind::OrdersUpdated, {order});
}

// A typed price is a value, and a price type is not.
void CViewTradeM::OnControlChanged(const ReportCell& cell)
{
    // Only the control in a price cell can mean a price type. Every other control has set a value
    // and goes the way of a typed one.
    const auto* const price = dynamic_cast<const CVazRecItemComboSpinButton*>(cell.item);
    const auto* const row = dynamic_cast<const CStockTradeRec*>(cell.record.get());
    if (!price || !row) return OnEdited(cell);
    const Lm_PT type = price->GetPriceType();
    EditOrders({row->GetOrder()}, [type](COrder& order) { COrderEditor(order).SetPriceType(type); });
}

// The space bar ticks the row from each of its cells but a button, which it presses as everywhere.
bool CViewTradeM::OnKey(const ReportCell& cell, Key key)
{
    const auto* const row = dynamic_cast<const CStockTradeRec*>(cell.record.get());
    const bool isButton = dynamic_cast<const CVazRecItemButton*>(cell.item);
    const bool ticks = key.code == VK_SPACE && !isButton;
    if (!row || (!ticks && key.code != VK_DELETE)) return false;
    // Repeats of a held key are swallowed: otherwise a long press on the space bar would flip the
    // tick to and fro, and one on Delete could remove row after row.
    if (key.isRepeated) return true;
    if (ticks) report_.ToggleCheckItem(cell.row, FindColumn(info_.columns, OrderCell::Tick));
    else if (!IsOneSending({row->GetOrder()})) Change(Kind::OrdersRemoved, {row->GetOrder()});
    return true;
}

// --- All rows, or the ticked ones

void CViewTradeM::OnTitleClick(const ReportCell& cell)
{
    const bool isTitle = cell.row < 0 && cell.point && report_.GetHeaderRect().Contains(*cell.point);
    if (!isTitle || cell.GetItemIndex() != FindColumn(info_.columns, OrderCell::Tick)) return;
    const OrderArray orders = GetOrders();
    // With two of three rows ticked, a click ticks all three, and the next one clears them. An
    // empty list counts as all ticked, and then there is nothing to change.
    TickRows(!std::ranges::all_of(orders, [](const auto& order) { return order->CheckFlag; }));
}

// A tick is no change to what is ordered, so this goes past EditOrders and leaves the earlier
// result of each order alone.
void CViewTradeM::TickRows(bool ticked)
{
    const OrderArray orders = GetOrders();
    for (const auto& order : orders)
        order->CheckFlag = ticked;
    Change(Kind::OrdersUpdated, orders);
}

void CViewTradeM::PriceAtMarket()
{
    if (!report_.CommitEdit()) return;
    EditOrders(GetOrders(), [this](COrder& order) {
        // atMarket is read without a test, so this may run only for a list whose info sets it.
        const Lm_PT type = order.BS == Lm_BS::Sell ? info_.atMarket->second : info_.atMarket->first;
        // Orders whose session does not take the type keep their price, without a message.
        if (order.TT != Lm_TT::FixedPrice && TakesPriceType(order.TT, type)) COrderEditor(order).SetPriceType(type);
    });
}

template <class Edit>
void CViewTradeM::EditTicked(Edit edit)
{
    // Open ticks are committed before the ticked orders are collected, so that the last one counts
    // too.
    if (!report_.CommitTicks()) return;
    const OrderArray orders = CollectChecked();
    if (orders.empty()) ShowMessage(GetTopLevel(), text::ReportTickFirst, MB_ICONEXCLAMATION);
    else EditOrders(orders, edit);
}

void CViewTradeM::SetTickedVolumes()
{
    const CString typed = Trim(volume_.GetWindowText());
    // Anything but digits, such as "-5" or "1.5", becomes 0 and is asked for again. The volume
    // stays a double, so that a number beyond the range of int is found too large instead of
    // overflowing.
    const double volume = typed.find_first_not_of("0123456789") == CString::npos ? ToDouble(typed) : 0;
    // With nothing ticked this limit stays, and EditTicked then tells him that no row is ticked.
    int most = std::numeric_limits<int>::max();
    for (const auto& order : CollectChecked())
        most = std::min(most, FindRow(order->BucketKey)->GetMaxVolume());
    // All ticked rows get the volume or none does. If their limits are 499 and 999, then 600 is
    // refused for both, and the message names 499.
    if (volume > 0 && volume <= most)
        return EditTicked([volume](COrder& order) { COrderEditor(order).SetVolume(volume); });
    // PreTranslateMessage recognises a refused volume by the empty box, so it must be cleared on
    // this path.
    volume_.SetWindowText({});
    volume_.SetFocus();
    const CString reason = volume > 0 ? Format(text::RowTooLarge, most) : CString(text::EnterVolume);
    ShowMessage(GetTopLevel(), reason, MB_ICONEXCLAMATION);
}

bool CViewTradeM::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed || std::get<Key>(*pressed).code != VK_RETURN || !volume_.HasFocus())
        return CViewTrade::PreTranslateMessage(msg);
    dynamic_cast<CButton&>(*GetDlgItem(SetVolumes)).Click();
    if (volume_.GetWindowText().empty()) return true; // he is asked for it
    volume_.SetWindowText({});                        // another one must not be typed behind it
    report_.SetFocus();                               // and a code that he types next is no number
    return true;
}

void CViewTradeM::TakeQuotedPrices()
{
    bool isMissing = false;
    EditTicked([&isMissing](COrder& order) {
        if (order.TT == Lm_TT::FixedPrice) return;
        const std::optional<double> price = GetFitPrice(order);
        isMissing |= !price;
        if (!price) return;
        // The type is set before the price, so that the quoted price is what remains in the order
        // whatever the change of type does to it.
        if (!HasOwnPrice(order.PT)) COrderEditor(order).SetPriceType(Lm_PT::Limit);
        order.Price = *price;
    });
    // One message after the loop, however many had no price; the others have already taken theirs.
    if (isMissing) ShowMessage(GetTopLevel(), text::ListNotQuoted, MB_ICONEXCLAMATION);
}

void CViewTradeM::TakeQuotedVolumes()
{
    bool isMissing = false;
    EditTicked([&isMissing](COrder& order) {
        const int volume = GetQuotedVolume(order);
        if (volume > 0) COrderEditor(order).SetVolume(volume);
        else isMissing = true;
    });
    if (isMissing) ShowMessage(GetTopLevel(), text::ListNotQuoted, MB_ICONEXCLAMATION);
}

// --- Another product

// One after the other for both legs. Neither the old price nor what came of the order says anything about another
// product.
void CViewTradeM::ChooseProduct(const std::shared_ptr<COrder>& order)
{
    // The window may be destroyed while a search dialog is open. The pointer is therefore tested
    // after each dialog, before any member is used again.
    const WndPtr<CViewTradeM> self(this);
    // The choices go into a copy, so that giving up at the second leg leaves the order with both
    // its old products.
    COrder chosen = *order;
    const auto choose = [&](CString& symbol, CString& name) {
        const CString found = CallSymbolDlgSearch(GetTopLevel(), order->DealType, symbol);
        if (found.empty()) return false;
        symbol = found;
        name = CStaticKey(found).GetName();
        return true;
    };
    const auto [first, second] = COrderUtil::GetLegs(chosen);
    std::tie(chosen.ProdID, chosen.ProdID2) = std::pair(first.symbol, second.symbol);
    if (!choose(chosen.ProdID, chosen.ProdName) || !self) return;
    if (HasTwoLegs(chosen.TT) && (!choose(chosen.ProdID2, chosen.ProdName2) || !self)) return;
    // Choosing the same products again keeps the price and the result.
    if (chosen.ProdID == first.symbol && chosen.ProdID2 == second.symbol) return;
    // If the order has been sent off while the dialogs were open, EditOrders drops it and the
    // choice has no effect.
    EditOrders({order}, [&chosen](COrder& edited) {
        edited.ResetNewOrderResData();
        edited.ProdID = chosen.ProdID;
        edited.ProdName = chosen.ProdName;
        edited.ProdID2 = chosen.ProdID2;
        edited.ProdName2 = chosen.ProdName2;
        // Both legs must be in place before they are arranged, and the product is named only after
        // that.
        ArrangeLegs(edited);
        preparedorder::NameProduct(edited);
        edited.Price = 0;
        edited.HeldAt = 0;
        edited.FromQuote = true; // the new one's has still to come
    });
}
