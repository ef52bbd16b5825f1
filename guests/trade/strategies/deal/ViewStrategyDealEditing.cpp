// What he changes in the legs, one by one or all at once.
#include "kyTrade/ContractDlg.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeKeys.h"
#include "resources/texts/OrderLists.h"
#include "resources/texts/Strategies.h"
#include "resources/texts/TradeReports.h"
#include "trade/buckets/OrderEditor.h"
#include "trade/strategies/cards/StrategyGallery.h"
#include "trade/strategies/cards/ViewStrategy.h"
#include "trade/strategies/deal/LegOrders.h"
#include "trade/strategies/deal/ViewStrategyDeal.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"

namespace
{
// Turns his edits in the list, the keys, the row buttons and the menus above the list into changes
// of the leg orders. A handler changes the order objects and then passes them to UpdateLegs,
// because other views of strategies share them; new legs go through AddLegs or SetOrder. Handlers
// that change price, volume, contract or terms leave legs alone that are on their way to the
// server, by IsSending for one leg and GetIdle for many. Handlers that open a dialog or menu hold
// a WndPtr to the view and test it afterwards, since the view may be gone by then.
CPoint GetPlaceBelow(const CWnd& button) { return {button.GetWindowRect().left, button.GetWindowRect().bottom}; }

bool HasWeek(const CString& symbol)
{
    // True only if V5, V6 and V7 are all there for the symbol. ChooseProduct then refuses to swap
    // the contract.
    constexpr int kSeries = 3;
    CString value;
    const CStaticKey key(symbol);
    return key.GetExtAttrField(kSeries, "V5", value) && key.GetExtAttrField(kSeries, "V6", value) &&
           key.GetExtAttrField(kSeries, "V7", value);
}
} // namespace

// A limit begins as one that waits, at the price that he has entered before. No market order can wait.
void SetLegPriceType(COrder& order, Lm_PT type)
{
    // This overwrites the condition, so a caller that wants another one sets it afterwards. Going
    // to the market, ROD becomes IOC, while FOK stays FOK.
    if (HasOwnPrice(type)) order.Cond = Lm_COND::ROD;
    else if (order.Cond == Lm_COND::ROD) order.Cond = Lm_COND::IOC;
    order.PT = type;
    // A price he typed outlives the change of type: 85 stays 85 through market and back to limit.
    // Otherwise the price starts at 0 and follows the quote again.
    if (!order.FromQuote && order.Price != 0) return;
    order.FromQuote = true;
    order.Price = 0;
}

void CViewStrategyDeal::HandleEditing()
{
    using Me = CViewStrategyDeal;
    // A typed value arrives at OnEdited, a changed price type at OnControlChanged, which hands
    // whatever is not a price type back to OnEdited.
    On(kReport, RN_VALUECHANGED, &Me::OnEdited);
    On(kReport, RN_CONTROLCHANGED, &Me::OnControlChanged);
    On(kReport, RN_BUTTONCLICK, &Me::OnRowButton);
    On(kReport, RN_CLICK, &Me::OnTitleClick);
    On(kReport, RN_KEYDOWN, &Me::OnKey);
    On(WM_STRATEGYCHOSEN, &Me::OnStrategyChosen);
}

// --- A cell

void CViewStrategyDeal::OnEdited(const ReportCell& cell)
{
    const std::shared_ptr<COrder> order = GetOrder(cell);
    if (!order) return;
    // The order must stay as it was sent, so the edit is dropped and the list is shown again from
    // the legs.
    if (IsSending({order})) return ShowLegs();
    // A cell without a number counts as 0. That makes a volume of 1 by the clamp below, and a
    // price of 0, which CheckLegs refuses for a limit.
    const double number = cell.item->GetNumber().value_or(0);
    using enum OrderCell;
    switch (kLegColumns[cell.GetItemIndex()].cell) {
    case Tick: order->CheckFlag = cell.item->isChecked; break;
    case Side: SetLegSide(*order, static_cast<const CVazRecItemRadio&>(*cell.item).GetValue()); break;
    // Clamped as a double before the cast, so that a huge number cannot overflow the int. 0
    // becomes 1, and 2.7 becomes 2.
    case Volume: order->Vol = static_cast<int>(std::clamp<double>(number, 1, kMostOfLeg)); break;
    case Price:
        // Has to come before the two lines below: while FromQuote is still set it would put the
        // price back to 0 and wipe what he typed.
        SetLegPriceType(*order, Lm_PT::Limit);
        order->Price = number;
        order->FromQuote = false;
        break;
    case Offset:
        // The cell is either a list of offsets or a check box. Ticked means day trade, and
        // unticked goes back to the usual offset of the deal type.
        if (const auto* const choice = dynamic_cast<const CVazRecItemComboOffset*>(cell.item))
            order->Offset = choice->GetCode();
        else order->Offset = cell.item->isChecked ? Lm_OFFSET::DayTrade : GetUsualOffset(order->DealType);
        break;
    case Condition: order->Cond = static_cast<const CVazRecItemComboCond&>(*cell.item).GetCode(); break;
    // Other columns change nothing in the order, so no update goes out.
    default: return;
    }
    UpdateLegs({order});
}

// A typed price is a value, and a price type is not.
void CViewStrategyDeal::OnControlChanged(const ReportCell& cell)
{
    const auto* const price = dynamic_cast<const CVazRecItemComboSpinButton*>(cell.item);
    const std::shared_ptr<COrder> order = GetOrder(cell);
    if (!price || !order) return OnEdited(cell);
    if (IsSending({order})) return ShowLegs();
    SetLegPriceType(*order, price->GetPriceType());
    UpdateLegs({order});
}

void CViewStrategyDeal::OnTitleClick(const ReportCell& cell)
{
    // A title has a row below 0, but that alone is not enough: the click must also have a point
    // within the header.
    const bool isTitle = cell.row < 0 && cell.point && GetReport().GetHeaderRect().Contains(*cell.point);
    if (!isTitle || cell.GetItemIndex() != FindColumn(kLegColumns, OrderCell::Tick)) return;
    const OrderArray orders = GetLegs();
    // If every leg is ticked, all lose the tick; otherwise all get it. With two of three ticked,
    // the third joins them.
    TickLegs(!std::ranges::all_of(orders, [](const auto& order) { return order->CheckFlag; }));
}

void CViewStrategyDeal::OnRowButton(const ReportCell& cell)
{
    const std::shared_ptr<COrder> order = GetOrder(cell);
    if (!order) return;
    // The button asks before it deletes; the Delete key in OnKey does not.
    if (cell.hit == rowcommand::Delete) DeleteLegs({order});
    else if (cell.hit == rowcommand::Product) ChooseProduct(order);
}

bool CViewStrategyDeal::OnKey(const ReportCell& cell, Key key)
{
    const std::shared_ptr<COrder> order = GetOrder(cell);
    const bool ticks = key.code == VK_SPACE;
    if (!order || (!ticks && key.code != VK_DELETE)) return false;
    // A key held down is swallowed, or the tick would flicker and one leg after another would
    // vanish.
    if (key.isRepeated) return true;
    if (ticks) GetReport().ToggleCheckItem(cell.row, FindColumn(kLegColumns, OrderCell::Tick));
    else RemoveLegs({order});
    return true;
}

// --- Contracts

void CViewStrategyDeal::AddContract(Lm_DEAL deal)
{
    const WndPtr<CViewStrategyDeal> self(this);
    const CString usual = indexoptions::GetUsualContract(deal == Lm_DEAL::Option);
    const CString symbol = CallSymbolDlgSearch(GetTopLevel(), deal, usual);
    if (!self || symbol.empty()) return;
    // The leg starts with one lot and no side. He has to choose the side himself, and TrackTicked
    // refuses the leg until he does.
    AddLegs({MakeLegOrder(symbol, Lm_BS::None, 1)});
}

void CViewStrategyDeal::ChooseProduct(const std::shared_ptr<COrder>& order)
{
    const WndPtr<CViewStrategyDeal> self(this);
    if (IsSending({order})) return ShowStatus(text::ListOnItsWay);
    if (HasWeek(order->ProdID)) {
        ShowMessage(GetTopLevel(), text::StrategyFixedProduct, MB_ICONEXCLAMATION);
        return;
    }
    const CString symbol = CallSymbolDlgSearch(GetTopLevel(), order->DealType, order->ProdID);
    if (!self || symbol.empty() || symbol == order->ProdID) return;
    // Only a definite Yes is accepted, so a symbol that cannot be placed is turned down too.
    if (indexoptions::IsIndexContract(symbol) != indexoptions::Belongs::Yes)
        return ShowStatus(Format(text::StrategyOtherProducts, 1));
    ChangeContract(*order, symbol);
    UpdateLegs({order});
}

void CViewStrategyDeal::Shift(bool up)
{
    const OrderArray orders = GetIdle(GetLegs());
    if (!GetReport().CommitEdit() || orders.empty()) return;
    // False means that the strikes cannot move further, so there is nothing to pass on.
    if (!ShiftStrikes(orders, up)) return ShowStatus(text::StrategyAtEnd);
    UpdateLegs(orders);
}

// Those of the view that the button stands for.
void CViewStrategyDeal::ChooseStrategy(int button)
{
    // The button is a place from 0: 2 is the control 762 and the third entry of strategies_.
    const CRect rect = GetDlgItem(FirstStrategy + button)->GetWindowRect();
    CStrategyGallery::Show(rect, *this, strategies_[button].GetChildren(tradekey::Strategy));
}

void CViewStrategyDeal::OnStrategyChosen(const CXmlNode& strategy)
{
    const WndPtr<CViewStrategyDeal> self(this);
    const std::unique_ptr<CRuleBase> rule = CRuleBase::Make(strategy.GetAttribute(tradekey::ClassRule));
    // Both ways return packs, and an empty result adds nothing. SetOrder takes the ticks from the
    // legs already there, so that only the new strategy is ticked.
    const auto choose = rule->IsWizard() ? PickStrategy : CompareStrategies;
    const CStrategyPackVector packs = choose(*this, *rule, strategy.GetAttribute(tradekey::StrategyName));
    if (self && !packs.empty()) SetOrder(MakeLegOrders(packs));
}

// --- Many legs

void CViewStrategyDeal::TickLegs(bool ticked)
{
    const OrderArray legs = GetLegs();
    for (const auto& order : legs)
        order->CheckFlag = ticked;
    UpdateLegs(legs);
}

void CViewStrategyDeal::DeleteLegs(const OrderArray& orders)
{
    const WndPtr<CViewStrategyDeal> self(this);
    // Empty in two cases: no legs were given, or all of them are on their way. The message tells
    // them apart.
    if (GetIdle(orders).empty()) {
        ShowMessage(GetTopLevel(), orders.empty() ? text::ReportTickFirst : text::ListOnItsWay, MB_ICONEXCLAMATION);
        return;
    }
    const bool isSure =
        ShowMessage(GetTopLevel(), preparedorder::AskToDelete(orders), MB_YESNO | MB_ICONQUESTION) == DialogResult::Yes;
    if (self && isSure) RemoveLegs(orders);
}

void CViewStrategyDeal::ChooseTimes()
{
    constexpr int kMostTimes = 10;
    CMenu menu;
    // The id carries the factor as its distance from the first id, which is read back below. A
    // distance of 1 stands for one lot, not for times one.
    menu.Append(text::StrategyOneLot, {kMenuChoices.first + 1});
    menu.AppendSeparator();
    for (int times = 2; times <= kMostTimes; ++times)
        menu.Append(Format(text::StrategyTimes, times), {kMenuChoices.first + times});
    const WndPtr<CViewStrategyDeal> self(this);
    const auto chosen = menu.ChooseFromPopupMenu(GetPlaceBelow(*GetDlgItem(Multiply)), *this);
    // An open edit is committed first, so that a volume just typed is the one that gets
    // multiplied.
    if (!self || !chosen || !GetReport().CommitEdit()) return;
    const int times = chosen->value - kMenuChoices.first;
    const OrderArray legs = GetIdle(GetLegs());
    // Three lots times 4 make 12, and no leg goes above kMostOfLeg. One lot sets the volume to 1
    // whatever it was.
    for (const auto& order : legs)
        order->Vol = times == 1 ? 1 : std::min(order->Vol * times, kMostOfLeg);
    UpdateLegs(legs);
}

void CViewStrategyDeal::ChooseTerms()
{
    // Conditions has to stay last, because the places in kConditions are added to it: Conditions +
    // 2 is FOK.
    enum Choice { AtCounterPrice = kMenuChoices.first, AtMarket, Conditions };
    constexpr Lm_COND kConditions[] = {Lm_COND::ROD, Lm_COND::IOC, Lm_COND::FOK};
    CMenu menu;
    menu.Append(text::StrategyAllAtCounterPrice, {AtCounterPrice});
    menu.Append(text::StrategyAllAtMarket, {AtMarket});
    menu.AppendSeparator();
    for (int place = 0; place < std::ssize(kConditions); ++place)
        menu.Append(CTradeFormatUtil::GetCondString(kConditions[place]), {Conditions + place});
    const WndPtr<CViewStrategyDeal> self(this);
    const auto chosen = menu.ChooseFromPopupMenu(GetPlaceBelow(*GetDlgItem(Terms)), *this);
    if (!self || !chosen || !GetReport().CommitEdit()) return;
    const OrderArray legs = GetIdle(GetLegs());
    for (const auto& order : legs) {
        if (chosen->value == AtMarket) {
            SetLegPriceType(*order, Lm_PT::Market);
        } else if (chosen->value == AtCounterPrice) {
            // Set first, so that SetLegPriceType drops a typed price. If GetFitPrice then has
            // none, the price stays 0.
            order->FromQuote = true;
            SetLegPriceType(*order, Lm_PT::Limit);
            order->Price = GetFitPrice(*order).value_or(order->Price);
        } else {
            const Lm_COND condition = kConditions[chosen->value - Conditions];
            // A market order cannot wait, so ROD turns it into a limit first. The condition is
            // written last, since SetLegPriceType sets one of its own.
            if (condition == Lm_COND::ROD && !HasOwnPrice(order->PT)) SetLegPriceType(*order, Lm_PT::Limit);
            order->Cond = condition;
        }
    }
    UpdateLegs(legs);
}
