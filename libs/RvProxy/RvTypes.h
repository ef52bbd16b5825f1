// What the market data libraries and their callers have in common: codes, and records with named members.
// Dates are yyyymmdd, times of day hhmmss unless a member says otherwise; 0 is "none" in both.
#pragma once

#include "RvProxy/Fields.h"

// Exchanges; a symbol's id ends in "." and the exchange's suffix.
enum ExchangeID : int {
    kExchNone = 0,
    kExchTW = 1, // stocks
    kExchTE = 2, // over the counter
    kExchTF = 3, // futures and options
    kExchSG = 4,
    kExchFX = 5,
    kExchFS = 6,
    kExchHK = 7,
    kExchSH = 8,
    kExchSZ = 9,
    kExchJP = 11,
    kExchUS = 12,
    kExchLN = 21,
    kExchGE = 22,
};

// "TW"; empty for an exchange that has none.
constexpr std::string_view GetExchangeSuffix(int exchange)
{
    constexpr std::string_view kSuffixes[] = {"", "TW", "TE", "TF", "SG", "FX", "FS", "HK", "SH", "SZ", "", "JP", "US"};
    if (exchange == kExchLN) return "LN";
    if (exchange == kExchGE) return "GE";
    return exchange >= 0 && exchange < static_cast<int>(std::size(kSuffixes)) ? kSuffixes[exchange] : "";
}

enum SymbolType : int {
    kTypeStock = 1,
    kTypeMarketIndex = 2,
    kTypeSectorIndex = 3,
    kTypeSubIndex = 4, // of China and Hong Kong
    kTypeFuture = 6,
    kTypeFutureSpot = 7,
    kTypeOption = 9,
    kTypeOptionSpot = 10,
    kTypeEmergingIndex = 11,
    kTypeEmergingStock = 12,
    kTypeForeignFuture = 13,
    kTypeForeignFutureSpot = 14,
    kTypeIndex = 15,
    kTypeOtherStock = 16, // of Hong Kong, China and all other markets
    kTypeForex = 17,
    kTypeGeneralFuture = 18,
    kTypeGeneralFutureSpot = 19,
    kTypeAlertList = 21, // its sub-type tells what its entries promise
    kTypeBondIndex = 26,
    kTypeBond = 27,
    kTypeBill = 31,
    kTypeShortBill = 32,
};

// Sub-types of kTypeStock and kTypeOtherStock.
enum SymbolSubType : int {
    kSubStock = 0,
    kSubFund = 1, // traded on the exchange
    kSubWarrant = 2,
    kSubClosedFund = 3,
    kSubForeignStock = 6,
    kSubDerivedSide = 8,
    kSubHongKongStock = 2,
    kSubHongKongBond = 201,
    kSubHongKongFund = 203,
    kSubHongKongWarrant = 204,
    kSubHongKongTradedFund = 205,
};

// Kinds of relations between symbols.
enum class Relation : int {
    Products = 3, // also the underlying of an option
    Series = 4,   // of an option product
    News = 5,     // ids under which its news is filed
    Strip = 6,    // indices of the strip
    Reference = 7,
};

struct SymbolInfo {
    int exchange = 0;
    CString id;   // "2330.TW"
    CString code; // "2330"
    CString name;
    int type = 0;
};

struct BaseAttr : SymbolInfo {
    int subType = 0;
    int direction = 0; // of alert lists, 0 to 2
    CString productCode;
    int lastTradingDate = 0;
    bool isDatedSeries = false;
};

struct SymbolBenchmark : SymbolInfo {
    bool isShown = false;
};

// Texts beside the fields, by number: 'V1="2024" V2="12" V3="23000" V4="C"'.
struct ExtendAttr {
    int number = 0;
    CString text;
    friend bool operator==(const ExtendAttr&, const ExtendAttr&) = default;
};

struct ExchangeInfo {
    int id = 0;
    CString name;
    int tradingDate = 0; // whose quotes and series the feed has now
    friend bool operator==(const ExchangeInfo&, const ExchangeInfo&) = default;
};

struct GroupInfo {
    int id = 0; // the kind of group; 7 holds the text pages
    CString key;
    CString name;
    bool hasSubGroups = false;
    friend bool operator==(const GroupInfo&, const GroupInfo&) = default;
};

// The price steps that the symbols of a rule share. An upper price of -1 is open.
struct SpreadRule {
    struct Range {
        int lower = 0;
        int upper = -1; // the first price that is not in the range
        int step = 1;
        friend bool operator==(const Range&, const Range&) = default;
    };
    int rule = 0;
    int decimals = 0;
    int fixedStep = 0; // 0: the ranges hold
    std::vector<Range> ranges;
    friend bool operator==(const SpreadRule&, const SpreadRule&) = default;
};

// A finished bar. The anchor tells bars of the same date and time apart.
struct KYHistData {
    int tradeDate = 0;
    int date = 0;
    int time = 0; // the end of a minute, 0 of a day
    double volume = 0;
    int anchor = 0;
    int close = 0;
    int open = 0;
    int high = 0;
    int low = 0;
    friend bool operator==(const KYHistData&, const KYHistData&) = default;
};

// Values of an indicator at a date; how many there are depends on its type.
struct TAData {
    int date = 0;
    std::array<double, 4> values = {kNoReal, kNoReal, kNoReal, kNoReal};
    friend bool operator==(const TAData&, const TAData&) = default;
};

// Rows of texts, or one text as a whole (a page, a template).
struct DataRow {
    std::vector<CString> texts;
    int date = 0;
    friend bool operator==(const DataRow&, const DataRow&) = default;
};
struct DataTable {
    std::vector<DataRow> rows;
    CString block;
    int date = 0;
    bool IsEmpty() const { return rows.empty() && block.empty(); }
    friend bool operator==(const DataTable&, const DataTable&) = default;
};

// A page of text, or the values that an HTML page shows in its numbered places.
struct FixPage {
    enum class Mark { None, Rise = 1, Fall = 2 };
    struct Field {
        CString text;
        Mark mark = Mark::None;
        friend bool operator==(const Field&, const Field&) = default;
    };
    CString text;
    std::vector<Field> fields;
    friend bool operator==(const FixPage&, const FixPage&) = default;
};

struct NewsProvider {
    CString code;
    CString name;
    friend bool operator==(const NewsProvider&, const NewsProvider&) = default;
};

struct NewsCategory {
    CString parent;
    CString code;
    CString name;
    friend bool operator==(const NewsCategory&, const NewsCategory&) = default;
};

struct NewsDay {
    CString provider;
    int date = 0;
    int count = 0; // headlines
    friend bool operator==(const NewsDay&, const NewsDay&) = default;
};

struct NewsHeadlineRec {
    CString provider;
    int date = 0;
    int time = 0;
    int sequence = 0;         // from 1, of its provider and day
    std::vector<CString> ids; // with a "." a symbol, else a category
    CString title;
    friend bool operator==(const NewsHeadlineRec&, const NewsHeadlineRec&) = default;
};

// One entry of an alert list ("AL000134.TW"): something remarkable happened to a symbol.
struct AlertListItem {
    int time = 0; // seconds since midnight
    int price = 0;
    int volume = 0;
    int totalVolume = 0;
    char side = '0';
    CString symbol;
    int referencePrice = 0;
    int baseVolume = 0;
    int kind = 24; // or 25
};
