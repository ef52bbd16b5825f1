// How the market data service tells that something changed. It posts a number to one window, whose owner fetches the
// record with RvGetNotify and sends it on to everybody. Data that a record names can be read before it is posted.
#pragma once

#include "RvProxy/RvTypes.h"
#include "ui/Message.h"

#include <cstddef>

enum class RvCode : int {
    SystemStatus = 0,
    ExchChange = 1,
    ExchSymbolChange = 2,
    Sunrise = 3,      // a symbol's trading day begins, its quote and series are empty
    SymbolChange = 4, // reference price, limits, state, name, trade times, decimals
    SymbolTick = 5,   // new trades, new entries of other series, or only the rest of the quote
    SymbolTickListChange = 6,
    DBSystemStatus = 7,
    DBDataChange = 8,
    TADataChange = 9,
    HistDataChange = 10,
    InfoDataChange = 11,
    DirectoryChange = 12,
    GroupTypeChange = 13,
    GroupChange = 14,
    SpreadTableChange = 15,
    NewsProviderChange = 16,
    NewsSunrise = 17,
    NewsTick = 18,
    NewsTickList = 19,
    NewsDetail = 20,
    StockNewsHeadline = 21,
    StockNewsDetail = 22,
    NewsCategoryChange = 23,
    SymbolFixPageChange = 24,
    SymbolTickArray = 25,
    BackProcStatus = 26,
    BackProcTAData = 27,
    BackProcTADataDirect = 28,
    IDChange = 29,
    Relogin = 30,
    TradeInfoChange = 31,
    ZelkTradeInfoChange = 32,
    ExtendDataChange = 33,
    ZelkExtendDataChange = 34,
    ExchChangeStart = 35,
    ExchChangeEnd = 36,
    TradeListChange = 37,
    ServerTime = 38,
    HtmlDataChange = 39,
    DiffSession = 40,
    DayTicks = 42,
    WarningMsg = 43,
    Invalid = 44,
    DayIndicators = 46,
};

// Statuses of RvCode::SystemStatus.
enum class RvStatus : int {
    PushConnected = 100,
    PushLost = 101,
    PushFailed = 102,
    StreamFailed = 103,
    UseOtherServer = 104, // its text names the group; "" or "0" is the next one
    NoResponse = 105,
    PullConnected = 106,
    PullLost = 107,
    StreamConnected = 108,
    StreamLost = 109,
};

// What changed about an exchange's symbol.
enum class SymbolUpdate : int { Changed = 0, Added = 1, Removed = 2 };

// One notification. Its bytes have the places that plug-ins and scripts know; the program reads by name. Each reader
// names the codes that carry what it reads.
class RvNotify
{
public:
    static constexpr int kSize = 472;
    static constexpr int kMostKinds = 25;

    RvNotify() = default;
    explicit RvNotify(RvCode of) : code(of) {}

    RvCode code = RvCode::Invalid;

    // An exchange's symbols have come, gone or changed: all of them, or one.
    bool ConcernsSymbols() const { return code == RvCode::ExchChange || code == RvCode::ExchSymbolChange; }

    std::string_view GetSymbol() const { return GetText(code == RvCode::ExchSymbolChange ? 4 : 0); } // all of a symbol
    int GetExchange() const { return GetShort(code == RvCode::ExchSymbolChange ? 196 : 0); } // 1, 2, 31, 32, 34 to 36
    RvStatus GetStatus() const { return static_cast<RvStatus>(GetInt(0)); }                  // SystemStatus
    std::string_view GetServerGroup() const { return GetText(4); }                           // SystemStatus

    // SymbolChange, SymbolTick, SymbolTickListChange. A record without kinds concerns every kind.
    bool ConcernsKind(int kind) const;
    std::vector<int> GetKinds() const;

    int GetDataSet() const { return GetInt(20); }               // DBDataChange
    int GetIndicator() const { return GetShort(20); }           // TADataChange
    int GetDay() const { return GetInt(24); }                   // DayTicks, DayIndicators
    int GetInfoSet() const { return GetShort(0); }              // InfoDataChange
    int GetGroupType() const { return GetShort(0); }            // GroupTypeChange, GroupChange
    std::string_view GetGroupKey() const { return GetText(2); } // GroupChange
    std::string_view GetProvider() const { return GetText(0); } // NewsProviderChange to NewsDetail
    int GetNewsDate() const;                                    // the same
    int GetSequence() const { return GetInt(16); }              // the same
    int GetCount() const { return GetInt(20); }                 // the same
    int GetTotal() const { return GetInt(0); }                  // BackProcStatus
    int GetDone() const { return GetInt(4); }                   // BackProcStatus
    int GetJob() const { return GetInt(8); }                    // BackProcStatus
    bool IsFinished() const { return GetInt(12) != 0; }         // BackProcStatus
    int GetWarningKind() const { return GetShort(0); }          // WarningMsg
    int GetWarningAmount() const { return GetInt(4); }          // WarningMsg
    bool IsRaised() const { return GetShort(8) != 0; }          // WarningMsg

    // By place, for those who know the bytes. A place outside the record reads 0 and takes nothing.
    int GetShort(int place) const;
    int GetInt(int place) const;
    std::string_view GetText(int place) const;
    RvNotify& SetShort(int place, int value);
    RvNotify& SetInt(int place, int value);
    RvNotify& SetText(int place, int size, std::string_view text); // size with the zero byte at its end
    const std::byte* GetData() const { return bytes_.data(); }

private:
    std::array<std::byte, kSize> bytes_{};
};

// Posted to the window of RvSInit: fetch the record with RvGetNotify.
inline constexpr Message<void(RvCode code, int id)> WM_RVPOSTED{0x464};
// Sent from window to window; the answer is the receiver's own.
inline constexpr Message<int(const RvNotify& notify)> WM_RVNOTIFY{0x464};
