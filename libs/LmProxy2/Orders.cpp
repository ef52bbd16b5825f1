/*
 * Writes orders as the rows a plug-in expects, and reads what comes back. A table of routes joins
 * market and action to a command, to the function that writes its row, and to the places of the
 * answer's fields. LmpRequest_Order picks the route and writes each order twice from the same
 * values, once for the plug-in and once for the text to be signed. LmpResult_Order finds the route
 * again by the result's command alone and matches answers to orders by place, so its caller must
 * pass the number of orders that were sent and keep their sequence.
 */
#include "LmProxy2/Orders.h"

#include "LmProxy2/Inside.h"

namespace
{
// The plug-in takes sides and conditions as digits and sends them as letters, and what is signed is what is sent.
struct Spelling {
    const char* buy;
    const char* sell;
    const char* restOfDay;
    const char* allOrNothing;
    const char* atOnce;

    // No side gives an empty text, as for the second leg of a single contract. A condition that is
    // neither FOK nor IOC is written as the rest of the day.
    CString Of(Lm_BS side) const { return side == Lm_BS::Buy ? buy : side == Lm_BS::Sell ? sell : ""; }
    CString Of(Lm_COND condition) const
    {
        return condition == Lm_COND::FOK ? allOrNothing : condition == Lm_COND::IOC ? atOnce : restOfDay;
    }
};
constexpr Spelling kForPlugin{"1", "2", "0", "1", "2"};
constexpr Spelling kOnWire{"B", "S", "R", "F", "I"};
// Stocks number their conditions in their own way, and the same digits go into the signed text.
// Its sides are not used.
constexpr Spelling kOfStocks{"", "", "0", "4", "3"};

// The values of an order as its rows hold them.
struct Values {
    // It keeps a reference to the order and must not outlive it. The order is the first member
    // because the others are computed from it, and members are initialized in the sequence of
    // their declaration.
    Values(const LMP_ORDER& from, LmOrderAction action, const Spelling& spelling)
        : order(from), side(spelling.Of(from.BS)), side2(spelling.Of(from.BS2)), condition(spelling.Of(from.Cond)),
          change(action == LmOrderAction::Reduce    ? "1"
                 : action == LmOrderAction::Reprice ? "2"
                                                    : "0"),
          takenOff(action == LmOrderAction::Reduce ? Count(from.takenOff) : "")
    {
    }
    template <class Code>
    static CString Of(Code code)
    {
        return std::to_string(static_cast<int>(code));
    }
    static CString OfDate(int date) { return date > 0 ? std::to_string(date) : ""; }
    // With a lot of 1000, 3000 shares become "3" where the type trades in lots, and stay "3000"
    // elsewhere. A remainder is cut off. The lot is a divisor, so it must be at least 1.
    CString Count(int shares) const { return std::to_string(shares / (IsInLots(order.TT) ? order.lot : 1)); }
    // An emerging stock is ordered in shares, and so is what he takes off; what stands of its order is told in lots.
    CString CountStanding(int shares) const
    {
        return order.TT == Lm_TT::Emerging ? std::to_string(shares / order.lot) : Count(shares);
    }

    const LMP_ORDER& order;
    const CString side, side2, condition, change, takenOff;
    const CString date = OfDate(order.date);
    const CString type = Of(WriteTradeType(order.TT));
    // The credit column knows no day trades: both kinds go as Cash here, and dayTrade tells them
    // apart by 7 and 10.
    const CString credit = Of(order.OT == Lm_OT::SellFirst || order.OT == Lm_OT::DayTrade ? Lm_OT::Cash : order.OT);
    const CString dayTrade = order.OT == Lm_OT::SellFirst ? "7" : order.OT == Lm_OT::DayTrade ? "10" : "";
    const CString stockCondition = kOfStocks.Of(order.Cond);
    const CString priceType = Of(order.PT);
    const CString volume = Count(order.volume);
    const CString ordered = CountStanding(order.volume);
    const CString current = CountStanding(order.current);
    const CString matched = CountStanding(order.matched);
    const CString kind = order.isPreOrder ? "1" : "0";
};

// clang-format off
DUDParamRow NewStock(const Values& v)
{
    // Columns count by position, here and in the functions below, so an empty text holds a place
    // and can't be left out. Where a route is for several, LmpRequest_Order puts the account in
    // front.
    return {v.date, v.type, v.credit, v.side, v.order.code, v.volume, v.priceType, v.order.price, "", "",
            v.order.broker, "", "", v.stockCondition, v.dayTrade, ""};
}
DUDParamRow ChangeStock(const Values& v)
{
    return {v.change, v.date, v.type, v.credit, v.order.OID, v.order.orderNo, v.order.code, v.side, v.ordered, v.current,
            v.matched, v.kind, v.takenOff, v.priceType, v.order.price, "", "", v.stockCondition, v.dayTrade};
}
DUDParamRow CancelStock(const Values& v)
{
    return {v.date, v.type, v.credit, v.order.OID, v.order.orderNo, v.order.code, v.side, v.kind};
}
DUDParamRow NewContract(const Values& v)
{
    return {v.date, v.type, v.order.code, v.side, v.priceType, v.order.price, v.volume, Values::Of(v.order.Offset),
            v.condition, v.order.code2, v.side2, "", ""};
}
DUDParamRow ChangeContract(const Values& v)
{
    return {v.change, v.date, v.order.OID, v.order.orderNo, v.ordered, v.type, v.current, v.matched, v.kind, v.takenOff,
            "", v.priceType, v.order.price, v.condition, v.side, v.side2};
}
DUDParamRow CancelContract(const Values& v) { return {v.date, v.order.OID, v.order.orderNo, "", v.kind, v.type}; }
DUDParamRow NewOverseas(const Values& v)
{
    return {v.date, v.type, v.credit, v.side, v.order.code, v.volume, v.priceType, v.order.price, v.order.currency,
            Values::OfDate(v.order.endDate), v.order.triggerPrice};
}
DUDParamRow ChangeOverseas(const Values& v)
{
    // Serves three actions: change is "1" with a takenOff to reduce, "2" to reprice and "0" to
    // keep, the last two with an empty takenOff.
    return {v.change, v.date, v.type, v.order.OID, v.order.orderNo, v.order.code, v.side, v.takenOff, v.order.price};
}
DUDParamRow CancelOverseas(const Values& v)
{
    return {v.date, v.type, v.order.OID, v.order.orderNo, v.order.code, v.side};
}
DUDParamRow Subscription(const Values& v) { return {v.order.code}; }
// clang-format on

// The fields of an answer; -1 where it has none. Those of several orders begin with status, code and text.
struct Fields {
    int kind, orderNo, date, oid;
    int success = -1; // then its code and text
};

// Routes that share a command must agree in their fields and in isForSeveral, since an answer is
// looked up by command: a reprice under {2, 2} is read by the route of Reduce. The sequence in the
// table matters too. One new stock order takes {2, 1}, because that stands before {2, 10}; a
// single cancel takes the route for several, having no other.
struct Route {
    AccountKind market;
    LmOrderAction action;
    bool isForSeveral; // each row begins with the account
    TSCommandID command;
    DUDParamRow (*write)(const Values& values);
    Fields fields;
};

using enum AccountKind;
using enum LmOrderAction;
// Success is F5 here, so code and text are F6 and F7. For several, the three leading fields shift
// each place by 3, and success is F8.
constexpr Fields kOfOne{0, 1, 2, 3, 5};
constexpr Fields kOfSeveral{3, 4, 5, 6, 8};
// The first that fits is taken.
constexpr Route kRoutes[] = {
    {Securities, New, false, {2, 1}, NewStock, kOfOne},
    {Securities, New, true, {2, 10}, NewStock, kOfSeveral},
    {Securities, Cancel, true, {2, 12}, CancelStock, kOfSeveral},
    {Securities, Reduce, false, {2, 2}, ChangeStock, kOfOne},
    {Securities, Reprice, false, {2, 2}, ChangeStock, kOfOne},
    {Securities, Subscribe, false, {3, 3}, Subscription, {}},
    {Securities, Unsubscribe, false, {3, 2}, Subscription, {}},
    {Futures, New, false, {4, 1}, NewContract, kOfOne},
    {Futures, New, true, {4, 10}, NewContract, kOfSeveral},
    {Futures, Cancel, true, {4, 11}, CancelContract, kOfSeveral},
    {Futures, Reduce, false, {4, 2}, ChangeContract, kOfOne},
    {Futures, Reprice, false, {4, 2}, ChangeContract, kOfOne},
    {HongKong, New, false, {5, 1}, NewOverseas, {3, 2, 0, 1}},
    {HongKong, New, true, {5, 10}, NewOverseas, {3, 4, 6, 5}},
    {HongKong, Cancel, true, {5, 11}, CancelOverseas, {3, 4, 6, 5}},
    {HongKong, Reduce, false, {5, 2}, ChangeOverseas, {-1, 3, 0, 1}},
    {HongKong, Reprice, false, {5, 2}, ChangeOverseas, {-1, 3, 0, 1}},
    {HongKong, KeepAfterAll, false, {5, 23}, ChangeOverseas, {-1, 2, 0, 1}},
};

LmOrderAnswer ReadAnswer(const CXmlNode& record, const Route& route)
{
    using enum LmOrderAnswer::Outcome;
    const auto field = [&record](int number) { return record.GetAttribute(Format("F%d", number)); };
    const Fields& fields = route.fields;
    if (route.isForSeveral && field(0) != "0") return {Refused, field(1), field(2)};
    if (fields.success >= 0 && field(fields.success) != "1")
        return {Refused, field(fields.success + 1), field(fields.success + 2)};
    // A new order with neither OID nor number can't be named later, so it isn't called accepted. A
    // change concerns an order that the caller can name already.
    const bool isNamed = route.action != New || !field(fields.oid).empty() || !field(fields.orderNo).empty();
    return {.outcome = isNamed ? Accepted : Unknown,
            .OID = field(fields.oid),
            .orderNo = field(fields.orderNo),
            .TDate = CTime::FromDate(ToInt(field(fields.date))),
            .isPreOrder = field(fields.kind) == "1"};
}
} // namespace

RequestPtr LmpRequest_Order(ITSObject& object, const LMP_ACCOUNT_INFO& account, LmOrderAction action,
                            const std::vector<LMP_ORDER>& orders)
{
    if (orders.empty()) return nullptr;
    // The first order decides the market for all of them, so they must not be mixed. Without a
    // fitting route, as for several changes at once, there is no request.
    const auto route = std::ranges::find_if(kRoutes, [&](const Route& one) {
        return one.market == GetAccountKind(orders[0].TT) && one.action == action &&
               (one.isForSeveral || orders.size() == 1);
    });
    if (route == std::end(kRoutes)) return nullptr;
    const auto write = [&](const LMP_ORDER& order, const Spelling& spelling) {
        DUDParamRow row = route->write(Values(order, action, spelling));
        if (route->isForSeveral) row.insert(row.begin(), account.tradeID);
        return row;
    };

    TSCommand command{.id = route->command, .isOrder = true, .outlivesLogout = true};
    std::vector<CString> signedRows;
    for (const LMP_ORDER& order : orders) {
        command.rows.push_back(write(order, kForPlugin));
        command.context.push_back({order.code, order.code2});
        const CString values = Join(write(order, kOnWire), ",");
        // Empty columns at the end are not signed: "A,B,," becomes "A,B". If there are only
        // commas, find_last_not_of gives npos, and npos + 1 is 0, so the text is empty.
        signedRows.push_back(values.substr(0, values.find_last_not_of(',') + 1));
    }
    const RequestPtr request = LmpRequest(object, std::move(command));
    request->SetAccountInfo(account);
    // Two cancels for account X are signed as "X|X,...;X,...", since each row of several begins
    // with the account as well.
    request->SetInitialSignString(account.tradeID + "|" + Join(signedRows, ";"));
    return request;
}

std::vector<LmOrderAnswer> LmpResult_Order(const ResultPtr& result, std::size_t count)
{
    using enum LmOrderAnswer::Outcome;
    std::vector<LmOrderAnswer> answers(count);
    if (!result) return answers;
    if (!result->IsGood()) {
        // One outcome for all orders of the request: refused when an answer came, not sent when it
        // never left, and otherwise unknown, since the orders may have arrived.
        const auto outcome = result->delivery == ITSResult::Delivery::Answered  ? Refused
                             : result->delivery == ITSResult::Delivery::NotSent ? NotSent
                                                                                : Unknown;
        std::ranges::fill(answers, LmOrderAnswer{outcome, result->items.errorCode, result->items.description});
        return answers;
    }
    const auto route = std::ranges::find(kRoutes, result->command, &Route::command);
    // Subscriptions have no fields to read, as their routes hold zeros, so this must come before
    // ReadAnswer.
    if (route != std::end(kRoutes) && route->write == Subscription) return std::vector(count, LmOrderAnswer{Accepted});
    // Answers name their orders only by their places, so with one too few none can be trusted.
    const std::vector<CXmlNode> records = result->GetRecords();
    if (route == std::end(kRoutes) || records.size() != count) return answers;
    std::ranges::transform(records, answers.begin(), [route](const CXmlNode& row) { return ReadAnswer(row, *route); });
    return answers;
}
