/*
 * Describes the columns of the order lists and fills their rows. A table gives the cells of one
 * market in order, and MakeColumn turns each entry into a report column. The row's constructor
 * adds the items in that same order, because place i in the table, itemIndex i and item i of the
 * row must mean the same cell. The items start with what is known at creation; ShowOrder then
 * writes the order into them, and ShowLivePrice does so for the last price alone. A column
 * inserted in a table therefore needs its item at the same place in the row.
 */
#include "trade/buckets/OrderColumns.h"

#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/OrderUtil.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderLists.h"
#include "resources/texts/Reports.h"
#include "resources/texts/TradeReports.h"
#include "trade/buckets/OrderEditor.h"
#include "ui/DC.h"

namespace
{
using enum OrderCell;

// An entry holds the cell, its title, its width and, where given as false, that the column is
// hidden at first. A hidden column still counts as a place and needs its item in the row.
constexpr OrderColumn kStock[] = {{Tick, text::ListTick, 36},
                                  {Actions, text::ListActions, 48},
                                  {Account, text::ListAccount, 170},
                                  {Session, text::ListSession, 80},
                                  {Credit, text::ListKind, 80},
                                  {Side, text::ListSide, 100},
                                  {Market, text::ListMarket, 96, false},
                                  {Product, text::ListStock, 180},
                                  {LivePrice, text::ListLastPrice, 80},
                                  {Volume, text::ListVolume, 96},
                                  {Price, text::ListOrderPrice, 204},
                                  {Currency, text::ListCurrency, 64, false},
                                  {LongLasting, text::ListLongLasting, 80, false},
                                  {Send, text::ListSend, 48}};

// InShares stands under the title of the session, at the place where the stock table has Session.
// Broker starts hidden and without width, and ShowCell writes nothing into it.
constexpr OrderColumn kEmerging[] = {{Tick, text::ListTick, 36},
                                     {Actions, text::ListActions, 48},
                                     {Account, text::ListAccount, 170},
                                     {InShares, text::ListSession, 80},
                                     {Credit, text::ListKind, 80},
                                     {Side, text::ListSide, 100},
                                     {Product, text::ListStock, 180},
                                     {LivePrice, text::ListLastPrice, 80},
                                     {Volume, text::ListVolume, 170},
                                     {Price, text::ListOrderPrice, 110},
                                     {Broker, text::ListBroker, 0, false},
                                     {Send, text::ListSend, 48}};

constexpr OrderColumn kContract[] = {{Tick, text::ListTick, 36},
                                     {Actions, text::ListActions, 48},
                                     {Account, text::ListAccount, 170},
                                     {Side, text::ListSide, 100},
                                     {Product, text::ListProduct, 216},
                                     {OtherProduct, text::ListOtherProduct, 70},
                                     {LivePrice, text::ListLastPrice, 80},
                                     {Volume, text::ListContracts, 96},
                                     {Price, text::ListOrderPrice, 164},
                                     {Offset, text::ListOffset, 70},
                                     {Condition, text::ListCondition, 60},
                                     {Send, text::ListSend, 48}};

// Has no Send column, but a wider one for the actions.
constexpr OrderColumn kOverseas[] = {{Tick, text::ListTick, 36},
                                     {Actions, text::ListActions, 86},
                                     {Account, text::ListAccount, 170},
                                     {Side, text::ListSide, 100},
                                     {Credit, text::ListOverseasKind, 64, false},
                                     {Product, text::ListProduct, 216},
                                     {LivePrice, text::ListLivePrice, 64},
                                     {Volume, text::ListShares, 96},
                                     {Price, text::ListPrice, 164},
                                     {Currency, text::ListCurrency, 70}};

// Its fifteen entries match the items of AddStock one by one. Condition stands between Session and
// Credit, which the plain stock table does not have, so the two tables are not interchangeable for
// one row.
constexpr OrderColumn kBrokerageStock[] = {{Tick, text::ListTick, 36},
                                           {Actions, text::ListActions, 48},
                                           {Account, text::ListAccount, 170},
                                           {Session, text::ListSession, 80},
                                           {Condition, text::ListCondition, 80},
                                           {Credit, text::ListKind, 80},
                                           {Side, text::ListSide, 100},
                                           {Market, text::ListMarket, 96, false},
                                           {Product, text::ListProduct, 180},
                                           {LivePrice, text::ListLivePrice, 64},
                                           {Volume, text::ListBrokerageVolume, 96},
                                           {Price, text::ListBrokeragePrice, 204},
                                           {Currency, text::ListCurrency, 64, false},
                                           {LongLasting, text::ListLongLasting, 80, false},
                                           {Send, text::ListSend, 48}};

constexpr OrderColumn kBrokerageContract[] = {{Tick, text::ListTick, 36},
                                              {Actions, text::ListActions, 48},
                                              {Account, text::ListAccount, 170},
                                              {Side, text::ListSide, 100},
                                              {Product, text::ListProduct, 216},
                                              {OtherProduct, text::ListOtherProduct, 70, false},
                                              {LivePrice, text::ListLivePrice, 64},
                                              {Volume, text::ListBrokerageVolume, 96},
                                              {Price, text::ListBrokeragePrice, 164},
                                              {Offset, text::ListOffset, 70},
                                              {Condition, text::ListCondition, 60},
                                              {Send, text::ListSend, 48}};

// Matches AddOverseas, with eighteen places. The last four come after Send and are only for
// reading.
constexpr OrderColumn kBrokerageOverseas[] = {{Tick, text::ListTick, 36},
                                              {Actions, text::ListActions, 48},
                                              {Account, text::ListAccount, 170},
                                              {Credit, text::ListKind, 80, false},
                                              {Side, text::ListSide, 100},
                                              {Market, text::ListMarket, 96},
                                              {Product, text::ListOverseasProduct, 180},
                                              {LivePrice, text::ListLivePrice, 64},
                                              {Volume, text::ListVolume, 110},
                                              {Price, text::ListPrice, 100},
                                              {Currency, text::ListCurrency, 64},
                                              {Settlement, text::ListSettlement, 80},
                                              {LongLasting, text::ListLongLasting, 80},
                                              {Send, text::ListSend, 48},
                                              {Exchange, text::ReportExchange, 64},
                                              {Trigger, text::ReportTrigger, 64},
                                              {OrderType, text::ReportOrderType, 64},
                                              {EndDate, text::ListEndDate, 80}};

constexpr const char* kNothing = "--";

// The picker of a row's own market.
template <class Picker>
class CRowPicker : public CVazPicker
{
public:
    // This mode is only what the base class asks for. FillData does not use it, as it takes the
    // mode from the row.
    CRowPicker() : CVazPicker(PickerMode::BoardLot) {}
    std::vector<ReportChoice> FillData(const CStockTradeRec* row, double value) const override
    {
        // One picker serves a whole column, whose rows may be of different markets, so a Picker of
        // the right mode is made for each request. A missing row or order gives no choices.
        return row && row->GetOrder() ? Picker(GetMode(*row->GetOrder())).FillData(row, value)
                                      : std::vector<ReportChoice>();
    }

private:
    static PickerMode GetMode(const COrder& order)
    {
        constexpr bool isOfVolumes = std::is_same_v<Picker, CVazVolPicker>;
        // Only volumes make this distinction. For prices the test ends at isOfVolumes, and the
        // deal manager is not asked.
        const auto isSmall = [&order](Lm_DEAL deal) {
            return isOfVolumes && DealMgr()->CheckSpecilFutOpt(deal, order);
        };
        switch (order.DealType) {
        case Lm_DEAL::Futures:
        case Lm_DEAL::FuturesM: return isSmall(Lm_DEAL::Futures) ? PickerMode::SpecialFutures : PickerMode::Futures;
        case Lm_DEAL::Option:
        case Lm_DEAL::OptionM: return isSmall(Lm_DEAL::Option) ? PickerMode::SpecialOptions : PickerMode::Options;
        case Lm_DEAL::Overseas: return PickerMode::HongKong;
        // An emerging order with ETT set gets the odd-lot volumes, while its prices remain those
        // of the emerging market.
        case Lm_DEAL::Emerging: return isOfVolumes && order.ETT ? PickerMode::OddLot : PickerMode::Emerging;
        // Stocks come here. Their odd lots are told by TT and, unlike above, apply to prices as
        // well as volumes.
        default: return IsOddLot(order.TT) ? PickerMode::OddLot : PickerMode::BoardLot;
        }
    }
};

// Credit is for accounts that have it.
std::vector<Lm_OT> GetCredits(const COrder& order)
{
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(DealKindToMarketGroup(order.DealType));
    const auto account = std::ranges::find(accounts, order.DealAcc, &AccInfo::tradeID);
    // An account that is not found is treated like one without credit: it gets the two choices
    // that need none.
    if (account == accounts.end() || account->credit == 0) return {Lm_OT::Cash, Lm_OT::SellFirst};
    return {Lm_OT::Cash, Lm_OT::SellFirst, Lm_OT::Margin, Lm_OT::Short};
}

void ShowSettlement(CVazRecItemCombo& item, const COrder& order)
{
    CXTPReportRecordItemEditOptions& options = item.GetEditOptions();
    // Built anew each time, because whether his own currency is allowed depends on the order.
    options.choices.clear();
    if (preparedorder::MaySettleInOwnCurrency(order)) options.AddConstraint(text::ListOwnCurrency, 1);
    options.AddConstraint(text::AnyCurrency, 0);
    // The comparison gives 1 or 0, the same values that the choices above carry: 1 for his own
    // currency, 0 for any.
    item.SetValue(order.SettleCurrency != kAnyCurrency);
}

// Takes the base class of the items, as the price cell differs by market: AddStock makes one with
// a button for the price type, AddOverseas one without. The two casts are independent, and each
// part runs only for an item that has its features.
void ShowPrice(CXTPReportRecordItem& item, const COrder& order)
{
    const bool isFree = order.TT != Lm_TT::FixedPrice;
    const bool hasTwoLegs = HasTwoLegs(order.TT);
    item.isEnabled = isFree;
    if (auto* const number = dynamic_cast<CVazRecItemComboSpin*>(&item)) {
        number->SetValue(order.Price);
        // An order of two legs is priced by the difference between them, which may be zero or
        // negative. A single one must stay above that.
        number->SetCanMinus(hasTwoLegs);
        number->SetCanZero(hasTwoLegs);
        number->EnableCombo(order.TT != Lm_TT::OptionCombination);
        // An order without a limit shows words in place of the number, while the value beneath
        // remains order.Price.
        if (!HasLimit(order)) number->SetCaption(CTradeFormatUtil::FormatPriceString(order));
    }
    if (auto* const typed = dynamic_cast<CVazRecItemComboSpinButton*>(&item)) {
        // A fixed-price session leaves no choice of type, so the cell shows Limit whatever PT
        // holds.
        typed->SetPriceType(isFree ? order.PT : Lm_PT::Limit);
        // These two depend on the session, so they are switched on or off again whenever the order
        // is shown.
        for (const Lm_PT type : {Lm_PT::Market, Lm_PT::MarketRange})
            typed->SetEnablebyConstraintData(TakesPriceType(order.TT, type), type);
        typed->EnableButton(order.DealType != Lm_DEAL::Overseas);
    }
}

// Calls show only if the row has an item of that type at the place, so ShowCell can name a type
// that some rows lack. Item has to be spelled out for the lambdas, from which it cannot be
// deduced, and they must not capture anything, since they turn into a plain function pointer. The
// row must have an order.
template <class Item>
void With(CStockTradeRec& row, int place, void (*show)(Item& item, const COrder& order))
{
    if (Item* const item = row.GetItem<Item>(place)) show(*item, *row.GetOrder());
}

// Writes one cell from the order. Cells that are not listed keep what the row was created with;
// among them are the market, the currency and the two buttons. The live price has its own
// function.
void ShowCell(CStockTradeRec& row, OrderCell cell, int place)
{
    using Text = CXTPReportRecordItemText;
    switch (cell) {
    case Tick:
        return With<CVazRecItemCheck>(row, place, [](auto& item, auto& order) { item.isChecked = order.CheckFlag; });
    case Account: return With<Text>(row, place, [](auto& item, auto& order) { item.SetValue(order.DealAccUI); });
    case Session: return With<CVazRecItemComboTT>(row, place, [](auto& item, auto& order) { item.SetCode(order.TT); });
    case InShares:
        return With<CVazRecItemCheck>(row, place, [](auto& item, auto& order) { item.isChecked = order.ETT; });
    case Condition:
        return With<CVazRecItemComboCond>(row, place, [](auto& item, auto& order) {
            // The choices come first, because they depend on session and price type and the code
            // below has to be one of them.
            item.SetChoices(GetConditions(order.TT, order.PT));
            item.SetCode(order.Cond);
            item.Enable(preparedorder::HasCondition(order));
        });
    case Credit:
        return With<CVazRecItemComboOT>(row, place, [](auto& item, auto& order) {
            // Built from the account of the order, so a change of account also changes what can be
            // chosen here.
            item.SetChoices(GetCredits(order));
            item.SetCode(order.OT);
            item.Enable(preparedorder::HasCredit(order));
        });
    case Side:
        return With<CVazRecItemRadio>(row, place, [](auto& item, auto& order) {
            item.SetValue(order.BS);
            item.DisableRadio(preparedorder::SellsOnly(order));
        });
    case Product:
        return With<CReportRecordItemProdID>(
            row, place, [](auto& item, auto& order) { item.SetCaption(order.FormatSymbolString()); });
    case Volume:
        return With<CVazRecItemComboSpin>(row, place, [](auto& item, auto& order) {
            // The order counts in single shares or contracts, the cell in units. With 5000 shares
            // and a unit of 1000 it shows 5; the cast keeps a part of a unit, so 1500 gives 1.5.
            item.SetValue(static_cast<double>(order.Vol) / preparedorder::GetUnit(order));
        });
    case Price: return With<CXTPReportRecordItem>(row, place, ShowPrice);
    case Offset:
        // Some rows have a tick box for day trades here, others a list. Both are tried, and the
        // one that the row does not have is passed over; hence no return after the first.
        With<CVazRecItemCheck>(
            row, place, [](auto& item, auto& order) { item.isChecked = order.Offset == Lm_OFFSET::DayTrade; });
        // What was left open goes out as a new position.
        return With<CVazRecItemComboOffset>(row, place, [](auto& item, auto& order) {
            item.SetCode(order.Offset == Lm_OFFSET::None ? Lm_OFFSET::New : order.Offset);
        });
    case Settlement: return With<CVazRecItemCombo>(row, place, ShowSettlement);
    case LongLasting:
        // This tick has no field of its own but is one of the price types. Any other PT clears it.
        return With<CVazRecItemCheck>(
            row, place, [](auto& item, auto& order) { item.isChecked = order.PT == Lm_PT::LongLasting; });
    case OrderType:
        return With<Text>(row, place, [](auto& item, auto& order) { item.SetValue(order.UseGTD ? "GTD" : "DAY"); });
    case EndDate:
        return With<Text>(row, place, [](auto& item, auto& order) {
            // The end date counts only for a GTD order. A date left over in a DAY order, or one
            // that is not valid, shows as dashes.
            const bool hasEnd = order.UseGTD && IsValidDate(order.GTDEndDate);
            item.SetValue(hasEnd ? CTime::FromDate(order.GTDEndDate).Format("%Y/%m/%d") : CString(kNothing));
        });
    default: return;
    }
}
} // namespace

// constinit has these ready before any start-up code of another source file runs, so tables built
// there can rely on them.
constinit const OrderColumns kStockColumns = kStock;
constinit const OrderColumns kEmergingColumns = kEmerging;
constinit const OrderColumns kContractColumns = kContract;
constinit const OrderColumns kOverseasColumns = kOverseas;
constinit const OrderColumns kBrokerageStockColumns = kBrokerageStock;
constinit const OrderColumns kBrokerageContractColumns = kBrokerageContract;
constinit const OrderColumns kBrokerageOverseasColumns = kBrokerageOverseas;

// Gives the place in the table, hidden columns included: Price in the stock table is 10, though
// Market before it is not shown. -1 means that the table has no such cell.
int FindColumn(OrderColumns columns, OrderCell cell)
{
    const auto found = std::ranges::find(columns, cell, &OrderColumn::cell);
    return found != columns.end() ? static_cast<int>(found - columns.begin()) : -1;
}

std::shared_ptr<CZuzEravevOze> MakeColumn(const OrderColumn& info, int place)
{
    constexpr OrderCell kToRead[] = {Account, Market, Product, LivePrice, Currency, Exchange, Trigger, OrderType};
    // The tick column is of a class of its own and, further down, goes without a caption.
    const auto column = info.cell == Tick ? std::make_shared<CVuvAriZadUzove>() : std::make_shared<CZuzEravevOze>();
    // The pickers belong to the column and not to a cell, which is why CRowPicker looks at the row
    // when it is asked.
    if (info.cell == Volume) column->SetPicker(std::make_unique<CRowPicker<CVazVolPicker>>());
    if (info.cell == Price) column->SetPicker(std::make_unique<CRowPicker<CVazPricePicker2>>());
    const bool isNumber = info.cell == LivePrice || info.cell == Volume || info.cell == Price;
    // Ties the column to its item in the row. It stays the same if the column is later shown
    // elsewhere on the screen.
    column->itemIndex = place;
    if (info.cell != Tick) column->caption = info.title;
    column->width = info.width;
    column->alignment = isNumber ? DT_RIGHT : DT_CENTER;
    column->isVisible = info.isShown;
    column->isAutoSize = info.cell != LivePrice; // whole at any price: nothing moves with it
    // The cells in kToRead are filled by the program alone. A cell added to the tables can be
    // edited unless it is entered there.
    column->isEditable = std::ranges::count(kToRead, info.cell) == 0;
    return column;
}

// --- Rows

CBruxStockTradeRec::CBruxStockTradeRec(bool checked, const CActionArgs& deleting, std::shared_ptr<COrder> order,
                                       const CActionArgs& sending)
{
    // Without an order the row stays empty, with no items either. ShowOrder must not be called for
    // it, as it reads the order.
    if (!order) return;
    SetOrder(std::move(order));
    // The parameter has been moved from, so the order is read through the row from here on. The
    // functions below do the same, and SetOrder therefore has to come first.
    const COrder& held = *GetOrder();
    // The order of the tests decides. A strategy is recognised before the account kind is asked,
    // so one made of futures gets the strategy row and not that of futures. What is left over is a
    // stock.
    if (held.DealType == Lm_DEAL::Overseas) AddOverseas(deleting, sending);
    else if (held.DealType == Lm_DEAL::Emerging) TradeRecEmerge(checked, deleting, sending);
    else if (held.StateWord & orderstate::Strategy) TradeRecStrategy(checked, deleting);
    else if (GetAccountKind(held.TT) == AccountKind::Futures) TradeRecFutOpt(checked, deleting, sending);
    else AddStock(deleting, sending);
}

// The items follow kBrokerageStockColumns place by place. ShowCell finds them by place and type,
// so an item moved or left out makes the later cells stay blank or stale.
void CBruxStockTradeRec::AddStock(const CActionArgs& deleting, const CActionArgs& sending)
{
    const COrder& order = *GetOrder();
    AddItem<CVazRecItemCheck>(order.CheckFlag);
    AddItem<CVazRecItemButton>(deleting);
    AddItem<CXTPReportRecordItemText>(order.DealAccUI);
    AddItem<CVazRecItemComboTT>(order.TT);
    AddItem<CVazRecItemComboCond>(order.Cond);
    AddItem<CVazRecItemComboOT>(order.OT);
    AddItem<CVazRecItemRadio>(order.BS);
    // ShowOrder does not touch this item or the currency below. If the product of the order
    // changes, they keep the old names until they are set elsewhere.
    AddItem<CXTPReportRecordItemText>(order.MarketName);
    AddItem<CReportRecordItemProdID>(order.FormatSymbolString(), order.ProdID);
    AddItem<CReportRecordItemNumber>(order.LivePrice).SetInvalidValueShowSpace(true);
    // Starts at 0, as the number to show is in units; ShowOrder works it out.
    AddItem<CVazRecItemComboSpin>(0, SpinKind::Volume);
    AddItem<CVazRecItemComboSpinButton>(order.Price, order.PT);
    AddItem<CXTPReportRecordItemText>(order.CurrencyName);
    AddItem<CVazRecItemCheck>();
    AddItem<CVazRecItemButton>(sending);
}

void CBruxStockTradeRec::AddOverseas(const CActionArgs& deleting, const CActionArgs& sending)
{
    const COrder& order = *GetOrder();
    // Whether orders may last beyond the day is a setting of the trade defaults. The item exists
    // either way, so that the places behind it do not shift, but without the permission it cannot
    // be edited.
    const bool lasts = DealMgr()->GetTradeDefaultSetting().allowsLongLasting;
    AddItem<CVazRecItemCheck>(order.CheckFlag);
    AddItem<CVazRecItemButton>(deleting);
    AddItem<CXTPReportRecordItemText>(order.DealAccUI);
    AddItem<CVazRecItemComboOT>(order.OT);
    AddItem<CVazRecItemRadio>(order.BS);
    AddItem<CXTPReportRecordItemText>(order.MarketName);
    AddItem<CReportRecordItemProdID>(order.FormatSymbolString(), order.ProdID);
    AddItem<CReportRecordItemNumber>(order.LivePrice).SetInvalidValueShowSpace(true);
    AddItem<CVazRecItemComboSpin>(0, SpinKind::Volume);
    // Has no button for the price type, unlike the stock row, so ShowPrice sets just the number.
    AddItem<CVazRecItemComboSpin>(order.Price, SpinKind::Price);
    AddItem<CXTPReportRecordItemText>(order.CurrencyName);
    // Left without choices here; ShowSettlement adds them according to the order.
    AddItem<CVazRecItemCombo>();
    AddItem<CVazRecItemCheck>(false, lasts ? CString(text::ListLongLasting) : CString()).isEditable = lasts;
    AddItem<CVazRecItemButton>(sending);
    AddItem<CXTPReportRecordItemText>(order.ExchangeText);
    // A trigger price of 0 means there is none and shows as dashes. It is written only here, not
    // by ShowOrder.
    AddItem<CXTPReportRecordItemText>(order.TriggerPrice > 0 ? CTradeFormatUtil::FormatPrice(order.TriggerPrice)
                                                             : CString(kNothing));
    // These two are filled by ShowCell, with the order type and the end date.
    AddItem<CXTPReportRecordItemText>();
    AddItem<CXTPReportRecordItemText>();
}

// Needs the same columns that the row was built for, since the place in the table is used to find
// the item. With another table, cells would be skipped or written into the wrong item.
void ShowOrder(CStockTradeRec& row, OrderColumns columns)
{
    for (int place = 0; place < std::ssize(columns); ++place)
        ShowCell(row, columns[place].cell, place);
    // Worked out anew from the whole order, so it follows whichever cell was changed.
    row.preview = preparedorder::DescribeOutcome(*row.GetOrder());
}

// Kept apart from ShowOrder, so that a new price touches one cell and leaves alone what he is
// editing in the others.
void ShowLivePrice(CStockTradeRec& row, OrderColumns columns)
{
    auto* const item = row.GetItem<CXTPReportRecordItemNumber>(FindColumn(columns, LivePrice));
    // A row without this cell keeps the LivePrice of its order unchanged.
    if (!item) return;
    COrder& order = *row.GetOrder();
    const std::optional<double> price = GetLivePrice(order);
    // An unknown price is stored as 0 in the order, but the caption below shows dashes, so that it
    // is not taken for a real price of 0.
    order.LivePrice = price.value_or(0);
    item->SetValue(order.LivePrice);
    item->SetCaption(price ? CTradeFormatUtil::FormatPrice(*price) : CString(kNothing));
}
