// The typed records of futures and options. Orders and fills may have two legs.
#pragma once

#include "LmProxy2/border/TradeRecords.h"

// Numbers the members of futures and options records, so that what one side of the border stores
// with Set the other finds with Get. Each class fixes how many members its record has, and some
// name the ones that GetDate and GetTime read. The numbers belong to their class alone: Price is
// 11 in an order but 12 in a fill, so a record must be read with the enum of its own class.
// Numbers within the count that have no name here can still be read.
class DUDFutOrderItem : public CTradeRecordOf<49>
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
    DUDFutOrderItem() : CTradeRecordOf({CreateDate, CreateTime}) {}
};

// What happened to an order; it stands among its order's children.
class DUDFutFillItem : public CTradeRecordOf<35>
{
public:
    // 2 and 3 are the error code and error text in CTradeRecord, but the creation date and time
    // here, so a fill must not be asked for an error through the common names.
    enum Member {
        CreateDate = 2,
        CreateTime = 3,
        TradeDate = 7,
        Side = 11,
        Price = 12,
        Matched = 13,
        Side2 = 17,
        Price2 = 18,
        OrderNo = 20,
        MatchTime = 21,
        Fee = 22,
        Tax = 23,
        OrderId = 25,
        MatchId = 26,
        Source = 28,
    };
    DUDFutFillItem() : CTradeRecordOf({CreateDate, CreateTime}) {}
};

// Some numbers agree with DUDFutFillItem, such as 20 for OrderNo, others do not: Matched is 12
// here and 13 there.
class DUDFutMatchItem : public CTradeRecordOf<28>
{
public:
    enum Member {
        TradeDate = 5,
        ProductType = 6,
        ContractId = 7,
        ContractName = 8,
        Side = 9,
        Price = 11,
        Matched = 12,
        Offset = 13,
        ContractId2 = 15,
        ContractName2 = 16,
        Side2 = 17,
        Price2 = 18,
        OrderNo = 20,
        MatchTime = 21,
        Fee = 22,
        Tax = 23,
        Currency = 24,
        OrderId = 25,
        MatchId = 26,
        Source = 27,
    };
    // GetDate gives the trading day here, which for a fill of the evening session is later than
    // the calendar day.
    DUDFutMatchItem() : CTradeRecordOf({TradeDate, MatchTime}) {}
};

// Open interest; a total of it; and its sum over accounts.
class DUDFutPositionItem : public CTradeRecordOf<41>
{
public:
    // The amounts of the second leg stand six places after those of the first: Held 12 and Held2
    // 18, up to Deposit 16 and Deposit2 22. No moment is passed on, so GetDate and GetTime give 0.
    enum Member {
        ProductType = 5,
        ContractId = 6,
        ContractName = 7,
        Side = 8,
        ContractId2 = 9,
        ContractName2 = 10,
        Side2 = 11,
        Held = 12,
        AveragePrice = 13,
        Gain = 14,
        ReferencePrice = 15,
        Deposit = 16,
        Held2 = 18,
        AveragePrice2 = 19,
        Gain2 = 20,
        ReferencePrice2 = 21,
        Deposit2 = 22,
        Currency = 26,
        LastPrice = 38,
    };
};
class DUDFutPositionTotalItem : public CTradeRecordOf<30>
{
public:
    enum Member { Side = 7, Side2 = 16 };
};
class DUDFutPositionSumItem : public CTradeRecordOf<31>
{
};

// An order that the server keeps under conditions, and the orders that came of it.
class DUDFutIntervalOrderItem : public CTradeRecordOf<52>
{
public:
    enum Member { Date = 5, IntervalId = 21, CreateDate = 25, CreateTime = 26, Mode = 39 };
    DUDFutIntervalOrderItem() : CTradeRecordOf({CreateDate, CreateTime}) {}
};
class DUDFutChildOrderItem : public CTradeRecordOf<31>
{
};
