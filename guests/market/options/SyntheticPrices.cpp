/*
 * Reckons the future that a call and a put of one strike make up, bought at the call's ask and the
 * put's bid or sold at the opposite prices, and what it gains against the real future.
 */
#include "market/options/SyntheticPrices.h"

#include "resources/texts/Options.h"

CString owncolumn::GetTitle(int field)
{
    switch (field) {
    case SyntheticLong: return text::SyntheticLong;
    case LongSpread: return text::LongSpread;
    case SyntheticShort: return text::SyntheticShort;
    case ShortSpread: return text::ShortSpread;
    default: return {};
    }
}

double OwnColumnValue(const StrikePrices& prices, int column)
{
    // The sum is worked out before the check and thrown away if a part is missing, so parts must
    // name every quote that the sum uses.
    const auto reckon = [](std::initializer_list<double> parts, double sum) {
        return std::ranges::find(parts, kNoReal) == parts.end() ? sum : kNoReal;
    };
    const auto& [strike, call, put, future] = prices;
    switch (column) {
    case owncolumn::SyntheticLong: return reckon({call.ask, put.bid}, strike + call.ask - put.bid);
    case owncolumn::LongSpread:
        // With strike 100, call ask 5 and put bid 3 it is bought at 102; a future bid of 103
        // leaves 1.
        return reckon({call.ask, put.bid, future.bid}, future.bid - (strike + call.ask - put.bid));
    case owncolumn::SyntheticShort: return reckon({call.bid, put.ask}, strike + call.bid - put.ask);
    case owncolumn::ShortSpread:
        return reckon({call.bid, put.ask, future.ask}, strike + call.bid - put.ask - future.ask);
    default: return kNoReal;
    }
}
