// A call and a put of one strike together are a future at a price of their own. What that is, and what it is worth
// against the real one, stands in columns beside the quotes.
#pragma once

#include "core/Ids.h"
#include "market/options/SpreadRows.h"

#include <optional>

namespace owncolumn
{
// Columns of the chain itself, beyond all quote fields.
enum Id : int {
    SyntheticLong = 1000,
    LongSpread = 1001,
    SyntheticShort = 1002,
    ShortSpread = 1003,
};
inline constexpr std::array kAll = {int{SyntheticLong}, int{LongSpread}, int{SyntheticShort}, int{ShortSpread}};
constexpr bool IsOwn(int field) { return field >= SyntheticLong; }
constexpr bool IsSpread(int field) { return field == LongSpread || field == ShortSpread; }
CString GetTitle(int field);
} // namespace owncolumn

struct StrikePrices {
    double strike = 0;
    SpreadPrices call;
    SpreadPrices put;
    SpreadPrices future;
};
double OwnColumnValue(const StrikePrices& prices, int column); // kNoReal where a price is missing
