// Orders and fills, of the day and of the past, in all markets.
#include "brokerage/endpoints/Question.h"

namespace brokerage
{
namespace
{
// Only the day's stock orders are told to the millisecond.
enum class List { Today, History };

CString Stamp(const Order& order, Time time, List list)
{
    // Both conditions must hold: a Taiwan order in a history list, or a futures order of today,
    // gets the plain stamp.
    return order.venue == Venue::Taiwan && list == List::Today ? ToFineStamp(time) : ToStamp(time);
}

CString GetMatchTime(const Order& order, Time time, List list)
{
    // Hong Kong's list of the day tells the whole stamp; the others drop its first nine
    // characters. Both stamp forms must therefore have nine characters ahead of the part that is
    // wanted.
    return order.venue == Venue::HongKong && list == List::Today ? ToStamp(time) : Stamp(order, time, list).substr(9);
}

// The text is borrowed, either from a literal or from the order's own reason, so a State must not
// outlive its order.
struct State {
    int number;
    const char* text;
};
// The order of the tests matters. A reason decides first, then whether anything is open, and only
// then how the order ended. An order without a reason must have at least one event, as the last
// one is read.
State GetState(const Order& order, bool isWaiting)
{
    if (!order.reason.empty()) return {50, order.reason.c_str()};
    const Event& last = order.events.back();
    if (order.GetOpen() > 0)
        return order.filled > 0 ? State{40, "部分成交"} : State{30, isWaiting ? "预约成功" : "委托成功"};
    // An order for 5 that is cut to 2 and then filled for 2 ends with a fill and counts as
    // complete. One for 5 that fills 2 and then has 3 cancelled ends with the cancellation and
    // falls through to the next line.
    if (last.kind == Event::Filled) return {50, "完全成交"};
    if (order.filled > 0) return {99, "部分成交，余量取消"};
    return {99, last.isByExchange ? GetLapse(last) : "已取消"};
}

// What an order is about; its fills and details tell the same.
void WriteSubject(const Order& order, CXmlNode row)
{
    // The first leg speaks for the order, so legs must not be empty. A combination adds its second
    // leg below under names ending in 2.
    const Leg& leg = order.legs.front();
    Put(row,
        {{"AID", order.account},
         {"OID", order.GetID()},
         {"OrderNo", order.GetOrderNo()},
         {"BS", GetLetter(leg.side)},
         {"PriceType", static_cast<int>(order.price.type)},
         {"Currency", GetCurrency(order.venue)},
         {"Source", order.reason.empty() ? kSource : kOwnSource},
         {"CID", order.customerId}});
    if (order.venue == Venue::Futures) {
        Put(row,
            {{"ProductType", GetProductType(order)},
             {"CommID", leg.instrument.code},
             {"CommName", leg.instrument.name},
             {"CommLongName", leg.instrument.name},
             {"Offset", static_cast<int>(order.offset)},
             {"Cond", GetLetter(order.duration)}});
        if (!order.IsCombination()) return;
        // Read only after the check above, as a single order need not have a second leg.
        const auto& [second, side] = order.legs[1];
        Put(row,
            {{"CommID2", second.code},
             {"CommName2", second.name},
             {"CommLongName2", second.name},
             {"BS2", GetLetter(side)}});
        // Futures rows end here, so they get none of the stock fields that follow.
        return;
    }
    Put(row,
        {{"StockID", leg.instrument.code},
         {"StockName", leg.instrument.name},
         {"TT", static_cast<int>(order.session)},
         {"OT", order.GetCreditCode()}});
    // An order that names no settlement currency settles in that of its venue. Only Hong Kong's
    // rows tell it.
    const CString currency = order.settlement.empty() ? GetCurrency(order.venue) : order.settlement;
    if (order.venue == Venue::HongKong) Put(row, {{"SettleCurrency", currency}});
    else Put(row, {{"ORDCOND", static_cast<int>(order.duration)}, {"DAYTRD", order.sellsFirst ? "7" : ""}});
}

// Hong Kong's rows have no tax of their own: there the fee is all that a trade costs, as in its statements.
Money GetFee(const Order& order, const Event& fill)
{
    // Both legs are always added up, so a fill with one leg relies on the other's fee and tax
    // being 0.
    const auto& [first, second] = fill.legs;
    const Money fee = first.fee + second.fee;
    // A fee of 50 with a tax of 13 is told as 63 for Hong Kong and as 50 elsewhere.
    return order.venue == Venue::HongKong ? fee + first.tax + second.tax : fee;
}

void WriteFill(const Order& order, const Event& fill, List list, CXmlNode row)
{
    const auto& [first, second] = fill.legs;
    Put(row,
        {{"TDate", fill.date},
         {"OMID", GetFillID(fill.number)},
         {"MatchTime", GetMatchTime(order, fill.time, list)},
         {"Price", ToText(fill.price)},
         {"Qmatched", fill.quantity},
         {"Fee", ToText(GetFee(order, fill))},
         {"Tax", ToText(first.tax + second.tax)}});
    // Price above is that of the fill as a whole, while these are the prices of its legs. Both
    // legs of a combination fill in the same quantity, so one number serves for both.
    if (order.venue == Venue::Futures) Put(row, {{"PriceMatch", ToText(first.price)}, {"QtyMatch", fill.quantity}});
    if (order.IsCombination()) Put(row, {{"PriceMatch2", ToText(second.price)}, {"QtyMatch2", fill.quantity}});
}

void WriteWholeOrder(const Order& order, Time now, List list, CXmlNode row)
{
    // Something must be open, the order must belong to the present trading day, and the market
    // must be between sessions. An order of an earlier day is thus never shown as waiting.
    const bool isWaiting =
        order.GetOpen() > 0 && order.date == GetTradingDate(order.venue, now) && IsBetweenSessions(order.venue, now);
    const State state = GetState(order, isWaiting);
    const char* const canChange = order.GetOpen() > 0 ? "Y" : "N";
    const CString average = ToAverage(order.SumFills(), order.filled);
    // Summed over the fills alone. With a multiplier of 50, 2 filled at 100 and 1 at 101 make
    // 10,000 + 5,050 = 15,050.
    Money amount = 0, fees = 0;
    for (const Event& event : order.events) {
        if (event.kind != Event::Filled) continue;
        amount += event.price * event.quantity * order.GetInstrument().multiplier;
        fees += GetFee(order, event);
    }
    WriteSubject(order, row);
    // Qcurrent is what is left of the order after cuts, filled part included. An order for 10 with
    // 3 taken off and 4 filled tells Qcurrent 7, Qcancel 3 and Qmatched 4. The first event gives
    // the creation time and the last one the update time, so events must not be empty even for an
    // order with a reason.
    Put(row,
        {{"TDate", order.date},
         {"Mode", 1},
         {"IsPreOrder", isWaiting ? "Y" : "N"},
         {"Type", isWaiting ? 1 : 0},
         {"CreateTime", Stamp(order, order.events.front().time, list)},
         {"ConfirmTime", Stamp(order, order.events.front().time, list)},
         {"UpdateTime", Stamp(order, order.events.back().time, list)},
         {"Price", ToText(order.price.shown)},
         {"Qoriginal", order.quantity},
         {"Qcurrent", order.quantity - order.takenOff},
         {"Qnext", order.quantity - order.takenOff},
         {"Qcancel", order.takenOff},
         {"QCancel", order.takenOff}, // as the trade reports spell it
         {"Qmatched", order.filled},
         {"AvgPrice", average},
         {"MatchPrice", average},
         {"Amt", ToText(amount)},
         {"Fee", ToText(fees)},
         {"Code", 0},
         {"CodeMsg", state.text},
         {"State", state.number},
         {"StateMsg", state.text},
         {"CanCancel", canChange},
         {"CanModify", canChange},
         {"CanHigh", order.session == Session::FixedPrice ? "N" : canChange},
         {"PromoteBroker", order.broker}});
    if (order.price.type == PriceType::Lasting) Put(row, {{"TIF", order.lastDate}, {"GTD_Ord_No", order.GetOrderNo()}});
}

// An order's whole course. A fill is known by its id, which nothing else has.
void WriteDetails(const Order& order, List list, CXmlNode row)
{
    // Only Filled and Cancelled are translated below. Other kinds go out with the number they have
    // in Event, so renumbering those kinds would change the answer.
    enum Action { Accepted = 1, Reduced = 3, Filled = 4, Cancelled = 5, Repriced = 6 };
    // Runs along with the events and drops only on cuts. For an order of 10: cut by 3 gives 7, a
    // fill of 4 leaves 7, and cancelling the last 3 gives 4, which is also the Qcurrent of the
    // whole order.
    int current = order.quantity;
    // The price in force before the next change. Each repricing tells it and puts the new one in
    // its place: 100 to 101 to 102 gives the pairs 100 and 101, then 101 and 102.
    Money before = order.events.front().price;
    for (const Event& event : order.events) {
        const bool isCut = event.kind == Event::Reduced || event.kind == Event::Cancelled;
        const int action = event.kind == Event::Filled      ? Filled
                           : event.kind == Event::Cancelled ? Cancelled
                                                            : +event.kind;
        current -= isCut ? event.quantity : 0;
        const CXmlNode detail = AddDetail(row,
                                          {{"Action", action},
                                           {"ODID", event.number},
                                           {"TDate", event.date},
                                           {"CreateTime", Stamp(order, event.time, list)},
                                           {"ConfirmTime", Stamp(order, event.time, list)},
                                           {"Qcancel", isCut ? event.quantity : 0},
                                           {"Qcurrent", current},
                                           {"Price", ToText(event.price)}});
        WriteSubject(order, detail);
        if (event.kind == Event::Filled) WriteFill(order, event, list, detail);
        if (event.kind == Event::Repriced)
            Put(detail,
                {{"PriceBefore", ToText(std::exchange(before, event.price))}, {"PriceAfter", ToText(event.price)}});
    }
}

void AddOrder(Question& question, const Order& order, List list)
{
    const CXmlNode row = question.AddRow();
    WriteWholeOrder(order, question.GetTime(), list, row);
    // A Hong Kong order is one flat row without details.
    if (order.venue != Venue::HongKong) WriteDetails(order, list, row);
}

// Both legs of a combination share a row.
void AddFills(Question& question, const std::vector<const Trade*>& trades, List list)
{
    for (const Trade* trade : trades) {
        const Order& order = *trade->order;
        // A combination's fill comes as one trade for each leg, and only the trade of the first
        // leg writes the row; WriteFill takes both legs from the event. The test compares
        // addresses, so a trade must point into its order's own legs and not to a copy.
        if (trade->leg != &order.legs.front()) continue;
        const CXmlNode row = question.AddRow(
            {{"CreateTime", ToStamp(order.events.front().time)}, {"UpdateTime", ToStamp(trade->event.time)}});
        WriteSubject(order, row);
        WriteFill(order, trade->event, list, row);
    }
}

void ListPastOrders(Question& question)
{
    for (const Order* order : question.GetAskedOrders())
        AddOrder(question, *order, List::History);
}

void ListPastFills(Question& question) { AddFills(question, question.GetAskedTrades(), List::History); }

void ListFillsOfOrder(Question& question)
{
    std::vector<const Trade*> trades = question.GetTodaysTrades();
    // The first value of the question is the order number asked for. If no trade of today matches,
    // the answer has no rows.
    std::erase_if(trades, [&](const Trade* trade) { return trade->order->GetOrderNo() != At(question.values, 0); });
    AddFills(question, trades, List::Today);
}

void SumFills(Question& question)
{
    for (const Order* order : question.account.orders) {
        // Also guards the search below: with no fill among the events it would end at rend(),
        // which must not be dereferenced.
        if (order->filled == 0) continue;
        // Searched from the back, so the latest fill lends its id and time to the row that stands
        // for all fills of the order.
        const Event& last =
            *std::ranges::find(order->events.rbegin(), order->events.rend(), Event::Filled, &Event::kind);
        const CXmlNode row = question.AddRow(
            {{"Qty", order->quantity}, {"OMID", GetFillID(last.number)}, {"MatchTime", ToClock(last.time)}});
        // History makes the times plain stamps, without the milliseconds that the day's list of
        // Taiwan orders has.
        WriteWholeOrder(*order, question.GetTime(), List::History, row);
    }
}

// Orders, fills and positions, each in a section with its number.
template <void (*listPositions)(Question&)>
void ListEverything(Question& question)
{
    // Orders are section 0, fills 1 and positions 2. The numbers come from the sequence in the
    // loop, so changing it changes the answer.
    int type = 0;
    for (const auto list : {ListOrders, ListFills, listPositions}) {
        // Each section is a question of its own, with the same office, account and values but a
        // new Data element beside the original one. The list functions can then add rows as usual
        // without knowing that they fill a section.
        Question section{
            question.office, question.account, question.values, question.data.GetParent().AppendChild("Data")};
        section.data.SetAttribute("Type", type++);
        list(section);
    }
}

// The same functions serve all three markets, as the writers above choose the fields by the
// order's venue. Only the list of positions differs, and the template argument supplies it.
constexpr Query kQueries[] = {
    {"eQueryAll", Venue::Taiwan, ListOrders},
    {"eMatch", Venue::Taiwan, ListFills},
    {"eMatchOrderNo", Venue::Taiwan, ListFillsOfOrder},
    {"eMatchSum", Venue::Taiwan, SumFills},
    {"eQueryHisOrder", Venue::Taiwan, ListPastOrders},
    {"eHisMatch", Venue::Taiwan, ListPastFills},
    {"eQueryTrade", Venue::Taiwan, ListEverything<ListHoldings>},
    {"eQueryTradeEx1000", Venue::Taiwan, ListEverything<ListHoldings>},
    {"efQueryAll", Venue::Futures, ListOrders},
    {"efMatch", Venue::Futures, ListFills},
    {"efQueryHisOrder", Venue::Futures, ListPastOrders},
    {"efHisMatch", Venue::Futures, ListPastFills},
    {"efQueryTrade", Venue::Futures, ListEverything<ListOpenInterest>},
    {"eHKQueryAll", Venue::HongKong, ListOrders},
    {"eHKMatch", Venue::HongKong, ListFills},
    {"eHKQueryHisOrder", Venue::HongKong, ListPastOrders},
    {"eHKHisMatch", Venue::HongKong, ListPastFills},
};
} // namespace

// Gives other code the row of one order in the form of the day's list, but without the details
// that AddOrder would add.
void WriteOrder(const Order& order, Time now, CXmlNode row) { WriteWholeOrder(order, now, List::Today, row); }

void ListOrders(Question& question)
{
    // Takes every order the account keeps, whether open, filled or cancelled.
    for (const Order* order : question.account.orders)
        AddOrder(question, *order, List::Today);
}

void ListFills(Question& question) { AddFills(question, question.GetTodaysTrades(), List::Today); }

Queries GetOrderLists() { return kQueries; }
} // namespace brokerage
