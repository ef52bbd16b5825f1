// The indicators that can stand below an intraday chart: what each one reads, how it reckons, and how it is written.
#pragma once

#include "core/Ids.h"
#include "core/Text.h"

#include <array>
#include <vector>

class CStockAttr;
class CStockKey;

struct Indicator {
    // An entry's fields are A, B and C. A single line is C.
    enum class Formula {
        Line,
        Ratio,         // A of A and B, in percent
        RatioOfBoth,   // only when there is some of each
        Difference,    // A less B
        DifferenceIfA, // only when there is some of A
        DifferenceIfB, // or of B
        OrderSize,     // lots of the average order
        OrderSizeRatio,
        TradeSize, // of the minute's average trade
        SideSize,  // lots of the average trade at the ask, and at the bid
        SideSizeRatio,
        Eagerness, // the five best levels, of all that is still ordered
        FundFlow,  // a sector's share of the market's turnover
        Basis,
        Spread,     // the basis with the other sign
        InnerValue, // of an option, from the prices of its underlying
        NetBuying,
        LargeTraders,    // orders less the market's volume
        OrderFlow,       // bought less sold, by orders of some size
        OrderFlowChange, // in each minute
    };
    enum class Value { Ratio, Scaled, Volume, Amount, Whole, Hundredths, Option, OptionPercent, Price, InnerValue };
    enum class Unit { None, Volume, Orders, Lots, Contracts, Issues, Percent };

    int id = 0;
    int series = 0;
    int marketSeries = 0; // in its place for the index of a whole market; 0: the same
    std::array<int, 3> fields{};
    Formula formula = Formula::Line;
    int lines = 1;
    Value value = Value::Ratio;
    Unit unit = Unit::None;
    std::array<TextId, 3> names{}; // of A, B and C in the inspector
    int companion = 0;             // of a ratio: the indicator whose lines are its A and B

    bool IsBars() const;
    int GetSeries(int symbolType) const;
};

const Indicator* FindIndicator(int id); // null: there is no such
CString GetIndicatorName(int id);       // empty then
bool IsFixedRangeIndicatorId(int id);   // a percentage, on a scale from 0 to 100

// Those that make sense for a type of symbol, in the order in which they are offered.
std::vector<int> GetAvailableIndicators(int symbolType, int subType);

// The customer's choice; where that does not suit the symbol, what he last chose for its type, or the first. 0: none.
int GetShownIndicator(const CStockAttr& symbol, int chosen);
bool StoreIndicator(int symbolType, int chosen);

std::array<CString, 3> GetIndicatorLineNames(const Indicator& indicator, int symbolType); // empty: no such line

enum class Precision { Axis, Cursor, Exact };
CString FormatIndicatorValue(const Indicator& indicator, const CStockKey& key, double value, Precision precision);
CString GetIndicatorUnitText(const Indicator& indicator, const CStockKey& key);
