// What each of some currencies costs in any other. All is reckoned from what one dollar of America costs in them; the
// dollar itself is number 0.
#pragma once

#include "core/Text.h"

#include <cstdint>
#include <optional>

// How the market quotes a currency. Without a value, prices are 0 or less.
struct FXQuote {
    double bid = 0;
    double ask = 0;
    double last = 0;
};
std::optional<double> MidPrice(const FXQuote& quote); // none: there is no price at all

// Whether a price is what a dollar costs in the currency, or what the currency costs in dollars.
enum class FXDirection { PerDollar, InDollars };

class CFXRateModel
{
public:
    struct Currency {
        bool isKnown = false; // the market has it
        std::optional<double> perDollar;

        static Currency Of(const FXQuote& quote, FXDirection direction);
        friend bool operator==(const Currency&, const Currency&) = default;
    };

    void Build(std::vector<Currency> currencies); // without the dollar
    int GetSize() const { return static_cast<int>(currencies_.size()); }

    std::optional<double> GetRate(int row, int column) const; // of one of the row's in the column's currency
    CString GetText(int row, int column) const;               // "--" without a rate

    // The cells of its row and column whose texts change are marked for a second. False: there are none.
    bool OnQuoteChanged(int index, const Currency& currency, std::int64_t now);
    bool IsChanged(int row, int column) const;
    bool ClearExpired(std::int64_t now); // false: all marks stay

private:
    std::int64_t& GetMark(int row, int column) { return marks_[row * GetSize() + column]; }

    std::vector<Currency> currencies_{{true, 1.0}};
    std::vector<std::int64_t> marks_{0}; // until when, in milliseconds; 0: there is none
};
