// What a quote field of a symbol is in a table: its value, its text, and what else its look hangs on.
#pragma once

#include "core/Missing.h"
#include "core/Text.h"
#include "kyStock/FieldTraits.h"

#include <array>
#include <span>

class CStockKey;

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
inline bool IsOptionField(int field) { return HasTrait(field, trait::OfStrike | trait::OfPrice | trait::OfVolatility); }
inline bool NeedsUnderlying(int field)
{
    return IsOptionField(field) || HasTrait(field, trait::OfUnderlying | trait::OfFund);
}
inline bool NeedsVolatility(int field) { return HasTrait(field, trait::OfVolatility); }
inline bool NeedsMarkets(int field) { return HasTrait(field, trait::OfMarkets); }
std::vector<CString> GetMarketIDs(const CStockKey& key);
std::vector<CString> GetLinkedIDs(const CStockKey& key, int field); // of both kinds

// For sorting rows that nobody shows: from the quotes that are at hand, those of GetLinkedIDs included. Text fields
// (IsTextField) are sorted by their text, all others by their number.
double GetSortNumber(const CStockKey& key, int field, const WarrantTrial* trial = nullptr); // kNoReal: it has none
CString GetSortText(const CStockKey& key, int field);

inline bool IsSymbolNameField(int field) { return HasTrait(field, trait::Naming); }
inline bool IsDataField(int field) { return !HasTrait(field, trait::Naming | trait::Fixed); } // changes with the quote
inline bool IsCueField(int field) { return !HasTrait(field, trait::Naming | trait::Still); }  // lights up on a change
inline bool IsUnderlyingField(int field) { return HasTrait(field, trait::OfUnderlying); }     // shows its quote
