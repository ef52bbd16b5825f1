/*
 * Asks for past orders and fills and turns the answers into the library's records. Each request
 * function sends its command with the two dates through Ask, and the result function of the same
 * name passes the same command to ReadAll. ReadAll checks the answer and gives each XML node,
 * wrapped in a Record, to the reader for that command. The readers differ because each command
 * numbers its fields in its own way.
 */
#include "LmProxy2/History.h"

#include "LmProxy2/Inside.h"

namespace
{
// Group and number of each command. A request and its result function must use the same one, or
// ReadAll refuses the answer.
constexpr TSCommandID kOrders{2, 33}, kContractOrders{4, 36}, kFills{2, 9};

// One row of an answer, whose values are attributes named F and the field's number: field 8 is F8.
struct Record {
    CString Text(int field) const { return node.GetAttribute("F" + std::to_string(field)); }
    int Number(int field) const { return ToInt(Text(field)); }
    double Real(int field) const { return ToDouble(Text(field)); }
    // Only the first six characters of the time are used, hhmmss, so further digits can't spoil
    // the number.
    CTime Moment(int date, int time) const { return ReadMoment(Number(date), ToInt(Left(Text(time), 6))); }
    LmProduct Product(int type, int id, int side, int credit) const
    {
        return {.TT = ReadStockType(Number(type)),
                .StockID = ToSymbol(AccountKind::Securities, Text(id)),
                .BS = ReadSide(Text(side)),
                .OT = static_cast<Lm_OT>(Number(credit))};
    }

    CXmlNode node;
};

LMP_QUERYORDER_RECORD ReadOrder(const Record& record)
{
    // The names are field numbers and their order counts: Date follows Day as 3, and Average ends
    // at 15. A name put in between would shift all after it.
    enum {
        OID,
        Day = 2,
        Date,
        Time,
        Type,
        Credit,
        Side,
        ID,
        Ordered,
        Price,
        PriceType,
        OrderNo,
        Cut,
        Matched,
        Average
    };
    enum { Code = 18, CodeText, IsFinal, StateText };
    // The braces fill the product first, then the order number and then the OID.
    LMP_QUERYORDER_RECORD order{record.Product(Type, ID, Side, Credit), record.Text(OrderNo), record.Text(OID)};
    order.PT = static_cast<Lm_PT>(record.Number(PriceType));
    order.Price = record.Real(Price);
    order.Vol = record.Number(Ordered);
    order.MatchVol = record.Number(Matched);
    order.CancelVol = record.Number(Cut);
    order.AvgPrice = record.Real(Average);
    order.IsFailed = record.Number(IsFinal) == 1;
    order.StateText = record.Text(StateText);
    order.Code = record.Text(Code);
    order.CodeText = record.Text(CodeText);
    order.TDate = CTime::FromDate(record.Number(Day));
    // The answer has one moment for an order, which serves as both its time and the time of its
    // last change. The trading day comes from a field of its own.
    order.Time = order.ChangeTime = record.Moment(Date, Time);
    return order;
}

LMP_QUERYORDER_RECORD ReadContractOrder(const Record& record)
{
    // These numbers belong to the contract command alone: Matched is 14 in both kinds of order,
    // but Average is 21 here and 15 for stocks.
    enum { Day, ID = 2, Side = 4, Ordered = 7, OrderNo = 13, Matched, Average = 21, OID = 24 };
    // Type, price and time aren't read for contracts, so they keep the defaults of the record.
    LMP_QUERYORDER_RECORD order{
        {.StockID = ToSymbol(AccountKind::Futures, record.Text(ID)), .BS = ReadSide(record.Text(Side))},
        record.Text(OrderNo),
        record.Text(OID)};
    order.Vol = record.Number(Ordered);
    order.MatchVol = record.Number(Matched);
    order.AvgPrice = record.Real(Average);
    order.TDate = CTime::FromDate(record.Number(Day));
    return order;
}

LMP_QUERYMATCH_RECORD ReadFill(const Record& record)
{
    // Day is 0 and the names count on to Time at 8; then OMID starts again at 11, which makes
    // OrderNo 13.
    enum { Day, Type, ID, Side, Credit, Price, Matched, Amount, Time, OMID = 11, OID, OrderNo };
    LMP_QUERYMATCH_RECORD fill{
        record.Product(Type, ID, Side, Credit), record.Text(OrderNo), record.Text(OID), record.Text(OMID)};
    fill.Vol = record.Number(Matched);
    fill.Price = record.Real(Price);
    fill.Amount = record.Real(Amount);
    fill.TDate = CTime::FromDate(record.Number(Day));
    fill.Time = record.Moment(Day, Time);
    return fill;
}

RequestPtr Ask(ITSObject& object, TSCommandID command, int firstDate, int lastDate)
{
    // Both dates go as text in a single row, the first date before the last.
    return LmpRequest(object, {.id = command, .rows = {{std::to_string(firstDate), std::to_string(lastDate)}}});
}

template <class Row>
std::optional<std::deque<Row>> ReadAll(const ResultPtr& result, TSCommandID command, Row (*read)(const Record&))
{
    // An empty list means a good answer without records, while nullopt means that there is no
    // usable answer. Callers must keep the two apart.
    if (!result || !result->IsGood() || result->command != command) return std::nullopt;
    std::deque<Row> rows;
    for (const CXmlNode& node : result->GetRecords())
        rows.push_back(read({node}));
    return rows;
}
} // namespace

RequestPtr LmpRequest_QueryHisOrder(ITSObject& object, int firstDate, int lastDate)
{
    return Ask(object, kOrders, firstDate, lastDate);
}

RequestPtr LmpRequest_TFXQueryHisOrder(ITSObject& object, int firstDate, int lastDate)
{
    return Ask(object, kContractOrders, firstDate, lastDate);
}

RequestPtr LmpRequest_QueryHisMatch(ITSObject& object, int firstDate, int lastDate)
{
    return Ask(object, kFills, firstDate, lastDate);
}

std::optional<ITSResultQueryOrder> LmpResult_QueryHisOrder(const ResultPtr& result)
{
    return ReadAll(result, kOrders, ReadOrder);
}

std::optional<ITSResultQueryOrder> LmpResult_TFXQueryHisOrder(const ResultPtr& result)
{
    return ReadAll(result, kContractOrders, ReadContractOrder);
}

std::optional<ITSResultQueryMatch> LmpResult_QueryHisMatch(const ResultPtr& result)
{
    return ReadAll(result, kFills, ReadFill);
}
