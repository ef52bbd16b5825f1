// The live data of a symbol. All keys of a symbol read the same data, which changes only between two notifications;
// a key decides what is subscribed: its quote as long as it lives, once UpdateQuote was called, and its series.
//
// Keys belong to the windows' thread; another one reads a private copy (fnDupCopy).
#pragma once

#include "RvProxy/Market.h"
#include "kyStock/Bars.h"
#include "kyStock/StockAttr.h"
#include "kyStock/Texts.h"

class CTAStockKey;

class CStockKey : public CStockAttr
{
public:
    CStockKey() = default;
    ~CStockKey() override;
    CStockKey(const CStockKey&) = delete;
    CStockKey& operator=(const CStockKey&) = delete;

    bool Setup(std::string_view id);      // false: unknown; the key is empty then
    void fnDupCopy(const CStockKey& key); // as it is now, for good: for a worker
    // As it was when an earlier day closed, with that day's Trades, Minutes and MinuteStatistics. DayTicks follows for
    // what is still missing: then the copy is to be made again.
    void fnDupDay(const CStockKey& key, int date);
    // From any thread: a private copy with the newest quote of a symbol that somebody shows. False: unknown.
    bool SetupCopy(std::string_view id);

    // Whether a notification changed this symbol. Its data is there already.
    virtual bool OnRvSDataNotify(const RvNotify& notify);
    // What the last one changed; it stays so until the symbol's next one.
    bool IsQuoteUpdated() const { return symbol_->changes.quote; }

    // Requests. What is at hand can be read at once, and what comes is told; asking again does no harm.
    void UpdateQuote();
    static void UpdateQuotes(std::span<CStockKey* const> keys); // asks for all of them at once
    void UpdateTick(int kind);
    void RemoveTickID(int kind);
    bool IsQuoteValid() const { return symbol_->tradingDate != 0; }

    // The quote. The value, or kNoInt; with its text, which is "--" then.
    int GetField(int field) const;
    int GetFieldString(int field, CString& text, TextMode mode = TextMode::Usual) const;
    double GetDoubleFieldString(int field, CString& text) const; // kNoReal
    bool GetStockValue(double& value) const;                     // the day's turnover
    static bool IsShowStockValueFieldAsVol(int symbolType);

    // Series, the oldest entry first.
    int GetTickCurrentIndex(int kind) const { return GetTicks(kind).GetCount(); } // their number
    int GetTickField(int kind, int entry, int field) const;
    int GetTickFieldString(int kind, int entry, int field, CString& text, TextMode mode = TextMode::Usual) const;
    double GetDoubleTickField(int kind, int entry, int field) const;

    // Finished bars, the oldest first, without the current day; what is missing comes with HistDataChange. The place
    // is the last bar's when going back and the first one's when going on, and fewer than asked means the end.
    struct HistPlace {
        int date = -1; // the newest
        int time = 0;
        int anchor = 0;
    };
    enum class HistWay { Back, On };
    std::vector<KYHistData> GetNewHistData(int frequency, HistPlace from, int count, HistWay way = HistWay::Back) const;
    int GetHistAckDate(int frequency) const; // up to which history reaches, 0 none
    bool IsAdjustDataAvailable() const;
    static int beta_From(int frequency); // as notifications name it: adjusted periods by their plain ones
    std::vector<KYMinTick>
    GetMinTickData(int frequency) const; // bars of the current day, after UpdateTick(tick::Minutes)

    // A numbered page of the symbol; SymbolFixPageChange follows, also when it changes later. Never null.
    std::shared_ptr<const FixPage> GetFixPage(int page) const;

    // Data sets of the symbol and of the whole market, see RvProxy/DataSets.h. DBDataChange and InfoDataChange follow.
    using Table = std::shared_ptr<const DataTable>; // never null; it stays as it is, a changed one is a new table
    Table GetDBData(int set, const CString& key = {}) const;
    static Table GetInfoData(int set);
    // The row whose first text is the key; null when there is none. The table must be held while it is read.
    static const DataRow* FindInfoRow(const DataTable& table, std::string_view key);

    int GetTradingDate() const; // yyyymmdd, kNoInt before the first quote

    // Attributes beside the fields.
    bool GetExtendAttr(int number, CString& text) const;
    bool GetExtAttrField(int number, std::string_view name, CString& text) const;
    int GetExtAttrIntField(int number, std::string_view name) const; // kNoInt when absent

    // What a warrant, an option or a future is derived from; of that one again, and so on. Null: of nothing known.
    CTAStockKey* GetRelatedStockKey();

    // Fields of warrants and options that hang on their underlying: volatilities (141, 142), greeks (137 to 140, 144),
    // theoretical price (143), intrinsic and time value (114, 151), profit rate (320), the underlying's own price
    // (268 to 270) and more. Of a stock, 141 is its own. Without parameters the market's values hold; otherwise they
    // are [volatility in percent] or [volatility as a fraction, price of the underlying, years left].
    double GetWarrantFieldString(int field, const CStockKey* underlying, const std::vector<double>& parameters,
                                 CString& text) const; // kNoReal and "--" without a value

private:
    double ReckonOptionField(int field, const CStockKey* underlying, const std::vector<double>& parameters) const;
    static int GetSource(int kind);
    const Ticks& GetTicks(int kind) const;
    std::vector<KYHistData> GetBars(int frequency) const;
    void Leave();

    SymbolPtr live_; // null in a private copy
    bool wantsQuote_ = false;
    std::vector<int> kinds_; // wanted series
    std::unique_ptr<CTAStockKey> related_;
};

// Every key that the library makes is one.
class CTAStockKey : public CStockKey
{
};

struct CWarrantCalcEngine {
    static bool IsWarrantSymbol(int type, int subType);
    static int GetRemDay(const CStockKey& key); // days left, kNoInt when it has no end
};

struct COptCalcEngine {
    static double CalcYearPeriod(int days); // never 0: the last day counts for almost nothing
};

// Of a year, as a fraction, with which all that is derived from this symbol is valued: what the market tells of the
// options on an index, else the historical one. Whoever knows that in percent may hand it over. kNoReal: not known.
double GetOptionVolatility(const CStockKey& underlying, double historical = kNoReal);
