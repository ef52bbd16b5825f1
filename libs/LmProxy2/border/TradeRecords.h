// The typed records that a trading-server plug-in makes out of orders, fills and holdings. Their members are texts
// with numbers, counted from 1; both sides of the border read them by number. Values are as the server gave them,
// in UTF-8, unless a comment tells otherwise.
#pragma once

#include "LmProxy2/border/CopyText.h"

#include <array>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class CTradeRecord
{
public:
    enum Member { Account = 1, ErrorCode = 2, ErrorText = 3, Section = 4 };

    virtual ~CTradeRecord() = default;

    // A number outside the record reads as an empty text.
    std::string Get(int member) const
    {
        const Place place = Has(member) ? GetPlace(member) : 0;
        return place != 0 ? &block_[place] : "";
    }
    void Set(int member, std::string_view text)
    {
        if (!Has(member)) return;
        const Place place = text.empty() ? 0 : used_;
        if (place != 0) used_ += static_cast<Place>(text.size() + 1);
        if (used_ > block_.size()) Grow();
        char* const block = block_.data();
        std::memcpy(block + sizeof(Place) * (member - 1), &place, sizeof(Place));
        CopyText(block + place, text);
    }
    int GetNumber(int member) const { return std::atoi(Get(member).c_str()); }
    int GetCount() const { return count_; }

    // When the order was made or filled; 0 where a record has no such moment.
    int GetDate() const { return GetNumber(moment_.date); }
    int GetTime() const { return GetNumber(moment_.time); }
    int GetMilliseconds() const { return GetNumber(moment_.milliseconds); }

    std::vector<std::unique_ptr<CTradeRecord>> children; // an order's fills, an interval order's orders

protected:
    struct Moment { // members that tell it
        int date = 0;
        int time = 0;
        int milliseconds = 0;
    };
    using Place = std::uint32_t; // of a member's text; 0: it has none

    CTradeRecord(int count, Moment moment) : moment_(moment), count_(count), used_(count * Place{sizeof(Place)}) {}
    void SetBlock(std::span<char> block) { block_ = block; }

private:
    bool Has(int member) const { return member >= 1 && member <= count_; }
    Place GetPlace(int member) const
    {
        Place place = 0;
        std::memcpy(&place, &block_[sizeof(Place) * (member - 1)], sizeof(Place));
        return place;
    }
    void Grow()
    {
        std::vector<char> larger(block_.begin(), block_.end());
        larger.resize(used_ + used_ / 2);
        block_ = grown_ = std::move(larger);
    }

    Moment moment_;
    int count_;
    Place used_;
    // The places of all members, then their texts, each ended by one of the zeros that the block is made of.
    std::span<char> block_;
    std::vector<char> grown_;
};

// A record of so many members. A day has tens of thousands, so each holds the room that it usually needs.
template <int count>
class CTradeRecordOf : public CTradeRecord
{
protected:
    explicit CTradeRecordOf(Moment moment = {}) : CTradeRecord(count, moment) { SetBlock(room_); }

private:
    static constexpr std::size_t kUsualText = 6;
    std::array<char, (sizeof(Place) + kUsualText) * count> room_{};
};

using TradeRecordList = std::vector<std::unique_ptr<CTradeRecord>>;

// A stock order.
class COrderRecord : public CTradeRecordOf<51>
{
public:
    enum Member {
        TradeDate = 5,
        TradeType = 6,
        StockId = 7,
        Side = 8, // 1 to 6: B, S, MB, MS, OB, OS
        OrderCondition = 9,
        PriceType = 10,
        Price = 11,
        Ordered = 12, // in shares
        OrderNo = 13,
        OrderKind = 14, // of a query: 1 is an order for the next day
        Matched = 15,
        TakenOff = 16,
        Actions = 17, // 1 can be cancelled, 2 changed, 4 raised
        CreateDate = 18,
        CreateTime = 19,
        IsFinal = 20,
        State = 21,
        StateText = 22,
        OrderId = 23,
        Source = 24,
        CustomerId = 25,
        ResultCode = 26,
        ResultText = 27,
        Current = 28,
        Open = 29,
        PayType = 30,
        AveragePrice = 31,
        UpdateDate = 32,
        UpdateTime = 33,
        Mode = 34, // 1: the answer carries the whole order
        Broker = 36,
        Amount = 37,
        ConfirmDate = 38,
        ConfirmTime = 39,
        PayValue = 40,
        Currency = 46,
        Duration = 47, // rest of day, all or nothing, at once
        MarketPriceType = 48,
        DayTrade = 49,
        CreateMilliseconds = 50,
        UpdateMilliseconds = 51,
    };
    COrderRecord() : CTradeRecordOf({CreateDate, CreateTime, CreateMilliseconds}) {}
};

// What happened to a stock order, a fill above all; it stands among its order's children.
class CFillRecord : public CTradeRecordOf<32>
{
public:
    enum Member {
        Action = 1,
        CreateDate = 2,
        CreateTime = 3,
        TakenOff = 4,
        Current = 5,
        TradeDate = 7,
        TradeType = 8,
        StockId = 9,
        Side = 10, // B, S ... as the server writes it
        OrderCondition = 11,
        Price = 12,
        Matched = 13,
        OrderNo = 14,
        MatchTime = 15,
        Fee = 16,
        Tax = 17,
        OrderId = 18,
        MatchId = 19,
        Source = 21,
        CreateMilliseconds = 24,
        MatchMilliseconds = 25,
        DayTrade = 28,
    };
    CFillRecord() : CTradeRecordOf({CreateDate, CreateTime, CreateMilliseconds}) {}
};

// A holding of a Taiwan stock. A group from "Cash" to "Short" has six quantities: held, net, buys ordered and filled,
// sales ordered and filled. One from "LotsHeld" to "ShortHeld" has seven: held this morning, buys ordered and filled,
// sales ordered and filled, what may be sold, held now.
class CStockPositionRecord : public CTradeRecordOf<107>
{
public:
    enum Member {
        TradeType = 5,
        StockId = 6,
        StockName = 7,
        Cash = 8, // in shares
        Margin = 14,
        Short = 20,
        LotsHeld = 26,
        OddLotHeld = 33, // in shares
        MarginHeld = 40,
        ShortHeld = 47,
        LotsLeft = 54, // that no open order takes
        OddLotLeft = 55,
        MarginLeft = 56,
        ShortLeft = 57,
        LastPrice = 73,
        Value = 85,
        Gain = 86,
        LotSize = 88,
        Market = 89,
        CashPrice = 93, // that he paid on average
        MarginPrice = 94,
        ShortPrice = 95,
        CanSellToday = 97,
        Currency = 102,
    };
};

// An order that the server keeps under conditions, and gives to the market bit by bit.
class CIOrderRecord : public CTradeRecordOf<56>
{
public:
    enum Member {
        Date = 5,
        FirstDate = 6,
        LastDate = 7,
        TradeType = 8,
        StockId = 9,
        Side = 10,
        OrderCondition = 11,
        PriceType = 12,
        Price = 13,
        Ordered = 14, // in shares
        IntervalId = 15,
        CreateDate = 21,
        CreateTime = 22,
        PayType = 33,
        Mode = 38,
        TriggerTime = 42, // and the other conditions up to 48
        Exchange = 48,
    };
    CIOrderRecord() : CTradeRecordOf({CreateDate, CreateTime}) {}
};

// What came of such an order: an order in the market, or a step of the server.
class DUDStockChildOrderItem : public CTradeRecordOf<30>
{
};

// One fill of a stock order.
class CMatchRecord : public CTradeRecordOf<30>
{
public:
    enum Member {
        TradeDate = 5,
        TradeType = 6,
        StockId = 7,
        StockName = 8,
        Side = 9,
        OrderCondition = 10,
        Price = 11,
        Matched = 12,
        Amount = 13,
        OrderNo = 14,
        MatchDate = 15,
        MatchTime = 16,
        Fee = 17,
        Tax = 18,
        OrderId = 19,
        MatchId = 20,
        Source = 21,
        CustomerId = 22,
        Duration = 24,
        MatchMilliseconds = 25,
        DayTrade = 27,
    };
    CMatchRecord() : CTradeRecordOf({MatchDate, MatchTime, MatchMilliseconds}) {}
};

// A holding of Hong Kong stocks: members 5 to 22 are the columns 0 to 16 and 18 of its query.
class CPositionRecord : public CTradeRecordOf<22>
{
public:
    enum Member {
        StockId = 5,
        Held = 7, // this morning
        BuyOrdered = 8,
        Bought = 9,
        SellOrdered = 10,
        Sold = 11,
        Currency = 12,
        StockName = 13,
        TradeType = 14,
        Blocked = 15,
        SettleCurrency = 16,
        Cost = 17,
        HeldNow = 18,
        Gain = 19,
        Value = 21,
    };
};

// Hong Kong orders and fills; their members are those of the list queries' columns.
class CTSHKOrderItem : public CTradeRecordOf<40>
{
public:
    enum Member {
        TradeDate = 5,
        TradeType = 6,
        StockId = 7,
        Side = 8,
        PriceType = 10,
        Price = 11,
        Ordered = 12,
        OrderNo = 13,
        Matched = 14,
        Actions = 16,
        CreateDate = 17,
        CreateTime = 18,
        IsFinal = 19,
        State = 20,
        StateText = 21,
        OrderId = 22,
        Source = 23,
        ResultCode = 25,
        ResultText = 26,
        Currency = 27,
        AveragePrice = 28,
        OrderKind = 29,
        Current = 32,
        SettleCurrency = 33,
        TypeText = 36,
        TriggerPrice = 37,
        LastDate = 40,
    };
    CTSHKOrderItem() : CTradeRecordOf({CreateDate, CreateTime}) {}
};
class CTSHKMatchItem : public CTradeRecordOf<27>
{
public:
    enum Member {
        TradeDate = 5,
        TradeType = 6,
        StockId = 7,
        Side = 8,
        Price = 10,
        Matched = 11,
        OrderNo = 13,
        MatchTime = 15,
        Fee = 17,
        OrderId = 18,
        Currency = 20,
        Source = 21,
        MatchId = 26,
        SettleCurrency = 27,
    };
    CTSHKMatchItem() : CTradeRecordOf({TradeDate, MatchTime}) {}
};
// What an account with the sub-brokerage holds of one currency: members 5 to 15 are the columns of its query.
class CTSHKBalanceItem : public CTradeRecordOf<15>
{
};
