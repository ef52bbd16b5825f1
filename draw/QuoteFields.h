// What a quote field of a symbol is in a table: its value, its text, and what else its look hangs on.
#pragma once

#include "core/Missing.h"
#include "core/Text.h"

#include <array>
#include <span>

class CStockKey;

// Fields of tables beside those of RvProxy/Fields.h: the market does not tell them, or not as tables show them.
namespace quotefield
{
inline constexpr int BankRemark = 100;
inline constexpr int Rate = 103; // of a currency
inline constexpr int RateBefore = 104;
inline constexpr int AverageBidOrder = 117;
inline constexpr int AverageOrderGap = 120;
inline constexpr int Trend = 126;         // "U", "E" and "D" for the last trades
inline constexpr int TurnoverShare = 159; // of its market, in percent
inline constexpr int TurnoverShareBar = 160;
inline constexpr int ChangeBar = 161;
inline constexpr int VolumeGap = 163;
inline constexpr int TrendOfDays = 168;
inline constexpr int FirstBookRatio = 180;
inline constexpr int SecondBookRatio = 181;
inline constexpr int WeekChangeRatio = 199;
inline constexpr int LongestChangeRatio = 204;
inline constexpr int Spread = 217;
inline constexpr int Amplitude = 225;
inline constexpr int DayBar = 253; // open, high, low and last price as one candle
inline constexpr int PriceEarningsRatio = 302;
inline constexpr int ClosingDelayed = 393;
inline constexpr int FineRatio = 976;
inline constexpr int ShareGap = 998; // the turnover's share less the usual one

inline constexpr int IntrinsicValue = 114;
inline constexpr int Delta = 137;
inline constexpr int Gamma = 138;
inline constexpr int Theta = 139;
inline constexpr int Vega = 140;
inline constexpr int TheoryPrice = 143;
inline constexpr int Rho = 144;
inline constexpr int TimeValue = 151;
inline constexpr int WarrantDate = 212;
inline constexpr int InTheMoney = 213; // percent
inline constexpr int UnderlyingPrice = 268;
inline constexpr int UnderlyingChange = 269;
inline constexpr int UnderlyingChangeRatio = 270;
inline constexpr int VolatilityGap = 271; // historical less implied
inline constexpr int ProfitRate = 320;

inline constexpr int NetAssetValue = 381; // of a fund's share
inline constexpr int PremiumRatio = 383;  // of its price over that
inline constexpr int Premium = 485;
inline constexpr int EstimatedValue = 486; // the net asset value at this moment

inline constexpr int OddTrialTime = 847;
inline constexpr int OddTrialPrice = 848;
inline constexpr int OddGap = 861; // between the prices of odd lots and whole ones
inline constexpr int OddChange = 863;
} // namespace quotefield

// What a customer assumes, to see what warrants and options would be worth. Without a value the market's own holds.
struct WarrantTrial {
    double price = kNoReal;      // of the underlying
    double volatility = kNoReal; // as a fraction
    int holdDays = 0;            // until he sells
    friend bool operator==(const WarrantTrial&, const WarrantTrial&) = default;
};

// A symbol with those others that some of its fields need. Without them these fields are missing.
struct QuoteKeys {
    const CStockKey& key;
    const CStockKey* underlying = nullptr;     // of a warrant or an option; of a fund its counterpart
    std::span<const CStockKey* const> markets; // of which its turnover is a share; null where one is unknown
    double volatility = kNoReal;               // in percent; without one it is reckoned anew each time
    const WarrantTrial* trial = nullptr;
};

struct CQuoteFieldValue {
    int field = 0;
    int value = kNoInt;      // as the market counts: prices in the symbol's decimals, ratios x 100, greeks x 10000
    double number = kNoReal; // as it is read, so that symbols can be compared; texts have none
    CString text = kNoText;
    int source = 0; // the market's field whose value this is and on which alone the text hangs; 0: it is reckoned
};

// Every table gets its values here; draw/QuoteCell.h adds their colours and draws them.
CQuoteFieldValue CalcFieldValue(const QuoteKeys& keys, int field);
// The other symbols are those whose quotes are at hand: nothing is subscribed.
CQuoteFieldValue CalcFieldValue(const CStockKey& key, int field, const WarrantTrial* trial = nullptr);

// As the market tells it, of real trades alone: tables may show trial matches in their place.
CQuoteFieldValue ReadTradedValue(const CStockKey& key, int field);

// Other values by which the cell is drawn, beside those that concern all cells of the symbol. When the first one
// changes, the cell lights up although it reads the same.
using QuoteExtras = std::array<int, 3>;
QuoteExtras GetFieldExtras(const QuoteKeys& keys, int field);

// The other symbols that a field needs.
bool NeedsUnderlying(int field);
bool IsOptionField(int field); // reckoned from both of them
bool NeedsVolatility(int field);
bool NeedsMarkets(int field);
std::vector<CString> GetMarketIDs(const CStockKey& key);
std::vector<CString> GetLinkedIDs(const CStockKey& key, int field); // of both kinds

// For sorting rows that nobody shows: from the quotes that are at hand, those of GetLinkedIDs included. Text fields
// (IsTextField) are sorted by their text, all others by their number.
double GetSortNumber(const CStockKey& key, int field, const WarrantTrial* trial = nullptr); // kNoReal: it has none
CString GetSortText(const CStockKey& key, int field);

bool IsDataField(int field);       // changes with the quote; the others are facts of the symbol
bool IsCueField(int field);        // lights up when it changes
bool IsSymbolNameField(int field); // its id or one of its names
bool IsUnderlyingField(int field); // shows the quote of the underlying
