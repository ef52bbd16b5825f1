// Series of a symbol's trading day: trades, minutes, order statistics and all other kinds.
#pragma once

#include "RvProxy/Fields.h"

#include <memory>

// Kinds of series. Each entry has field::Time unless its line says otherwise.
namespace tick
{
inline constexpr int Trades = 1;        // Price, BestBid, BestAsk, Volume, TotalVolume, Side; rates: Bank
inline constexpr int Orders = 2;        // of an index, future or option: BidOrderVolume, BidOrders, AskOrderVolume,
                                        // AskOrders, TradedVolume, TradeCount; the first one at the opening
inline constexpr int OrdersByPrice = 3; // Price, Volume, QueueSide; no Time
inline constexpr int TradedIssues = 4;  // InnerIssues, OuterIssues
inline constexpr int TradedAmounts = 5; // InnerVolume, OuterVolume
inline constexpr int Issues = 6;        // RisingIssues to LimitDownIssues
inline constexpr int IssueVolumes = 7;  // RisingVolume to UnchangedVolume
inline constexpr int FiveLevels = 8;    // FiveBidVolume to FiveAskAmount
inline constexpr int Brokers = 9;       // Broker, Price, QueueVolume, QueueSide; no Time
inline constexpr int Members = 10;      // Member; no Time
inline constexpr int FiveLevelsValid = 19;
inline constexpr int FiveLevelsHeavy = 20;
inline constexpr int OptionValues = 21;
inline constexpr int NewHighsLows = 26; // NewHighIssues, NewLowIssues
inline constexpr int Marks = 28;        // Mark, MarkedTrade
inline constexpr int OrdersAll = 33;    // as Orders: whole market, funds, stocks, call warrants, put warrants
inline constexpr int OrdersFunds = 34;
inline constexpr int OrdersStocks = 35;
inline constexpr int OrdersCalls = 36;
inline constexpr int OrdersPuts = 37;
inline constexpr int AmountsNoWarrants = 44; // TradedAmounts, Issues, TradedIssues, IssueVolumes without warrants
inline constexpr int IssuesNoWarrants = 45;
inline constexpr int TradedIssuesNoWarrants = 46;
inline constexpr int IssueVolumesNoWarrants = 47;
inline constexpr int TrialFutures = 48; // trial matches: Price, BestBid, BestAsk, Volume, Side
inline constexpr int TrialStocks = 49;
inline constexpr int Minutes = 50;      // MinuteTrades to MinuteTotalVolume; Time is the minute's end
inline constexpr int AllTrades = 52;    // of Hong Kong, also those beside the order book: as Trades, some with a Mark
inline constexpr int PriceVolumes = 54; // Price, Volume; made of the trades by the library
inline constexpr int MinuteStatistics = 55;
inline constexpr int OddTrades = 58; // as Trades, Minutes
inline constexpr int OddTrials = 59;
inline constexpr int OddMinutes = 60;
inline constexpr int OddPriceDifference = 62; // Basis
inline constexpr int OrdersBoard = 63;        // as Orders: the exchange's own market alone
} // namespace tick

// Entries of one kind, the oldest first. Copies are cheap: they share all but the newest entries.
class Ticks
{
public:
    // An entry's values in any order: Add({{field::Time, 32400}, {field::Price, 58000}}).
    void Add(std::initializer_list<FieldValue> entry);
    void Append(const Ticks& more, int from = 0); // the entries from that one on
    void Append(const Ticks& more, int from, int to);
    void AppendAt(int time, const Ticks& more, int entry); // that entry, with this time instead of its own
    void Clear();

    int GetCount() const { return count_; }
    int GetInt(int entry, int field) const; // as those of Fields; what lies outside is missing
    double GetReal(int entry, int field) const;
    const CString& GetText(int entry, int field) const;

private:
    static constexpr int kBlock = 128; // entries

    struct Column {
        std::uint16_t field;
        FieldType type;
        std::uint8_t place; // in cells of an entry; a real number takes two
    };
    const Column* FindColumn(int field) const;
    const Column& TakeColumn(int field, FieldType type);
    const std::int32_t* GetEntry(int entry) const;
    std::int32_t* AddEntry();
    void CloseBlock();
    int KeepText(std::string_view text);

    std::vector<Column> columns_;
    std::vector<std::shared_ptr<const std::int32_t[]>> full_; // blocks that never change again
    std::vector<std::int32_t> newest_;                        // the entries behind them
    std::vector<CString> texts_;                              // each one once; cells hold their places
    int count_ = 0;
    int width_ = 0;
};
