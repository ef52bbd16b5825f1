// The typed records of futures and options. Orders and fills may have two legs.
#pragma once

#include "LmProxy2/border/TradeRecords.h"

class DUDFutOrderItem : public CTradeRecord
{
public:
    enum Member {
        TradeDate = 5,
        ProductType = 6,
        ContractId = 7,
        ContractName = 8,
        Side = 9,
        PriceType = 10,
        Price = 11,
        Ordered = 12,
        Offset = 13,
        Condition = 14,
        ContractId2 = 15,
        ContractName2 = 16,
        Side2 = 17,
        OrderKind = 18,
        OrderNo = 19,
        Matched = 20,
        TakenOff = 21,
        Actions = 22,
        CreateDate = 23,
        CreateTime = 24,
        IsFinal = 25,
        State = 26,
        StateText = 27,
        OrderId = 28,
        Source = 29,
        CustomerId = 30,
        Current = 31,
        Open = 32,
        AveragePrice = 33,
        UpdateDate = 34,
        UpdateTime = 35,
        Mode = 36,
        ResultCode = 38,
        ResultText = 39,
        NextDayText = 44,
        PriceBefore = 45,
    };
    DUDFutOrderItem() : CTradeRecord(49, {CreateDate, CreateTime}) {}
};

// What happened to an order; it stands among its order's children.
class DUDFutFillItem : public CTradeRecord
{
public:
    DUDFutFillItem() : CTradeRecord(35, {2, 3}) {}
};

class DUDFutMatchItem : public CTradeRecord
{
public:
    DUDFutMatchItem() : CTradeRecord(28, {5, 21}) {}
};

// Open interest; a total of it; and its sum over accounts.
class DUDFutPositionItem : public CTradeRecord
{
public:
    DUDFutPositionItem() : CTradeRecord(41) {}
};
class DUDFutPositionTotalItem : public CTradeRecord
{
public:
    DUDFutPositionTotalItem() : CTradeRecord(30) {}
};
class DUDFutPositionSumItem : public CTradeRecord
{
public:
    DUDFutPositionSumItem() : CTradeRecord(31) {}
};

// An order that the server keeps under conditions, and the orders that came of it.
class DUDFutIntervalOrderItem : public CTradeRecord
{
public:
    enum Member { Date = 5, IntervalId = 21, CreateDate = 25, CreateTime = 26, Mode = 39 };
    DUDFutIntervalOrderItem() : CTradeRecord(52, {CreateDate, CreateTime}) {}
};
class DUDFutChildOrderItem : public CTradeRecord
{
public:
    DUDFutChildOrderItem() : CTradeRecord(31) {}
};
