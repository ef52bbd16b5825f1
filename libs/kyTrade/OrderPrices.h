// What an order would trade at in the market to which it goes: odd lots have prices of their own, and two legs have one
// together. It is the second leg's less the first one's, or their sum where both have one side.
#pragma once

#include "kyTrade/TradeSetting.h"

class CStockKey;

std::vector<CString> GetQuotedSymbols(const COrder& order); // whose quotes these prices come from, by the market's ids

// None: nobody knows one. What trades at once is the best price of the other side.
std::optional<double> GetFitPrice(const COrder& order,
                                  CTPSettingType::BarPrice which = CTPSettingType::BarPrice::OtherSide);
std::optional<double> GetLivePrice(const COrder& order); // the last one, or an auction's likely one

// The highest and the lowest price at which an order may stand that goes out now, in the symbol's decimals; 0: there is
// none. Once a day is over, nobody knows those of the next one until the market tells them.
struct OrderLimits {
    int highest = 0;
    int lowest = 0;
};
OrderLimits GetOrderLimits(const CStockKey& key);

// What his safety limits go by, which hold then too: as far from the close as those of the day were from its reference.
struct ExpectedPrices {
    double highest = 0;
    double flat = 0;
    double lowest = 0;
};
ExpectedPrices ExpectPrices(const CStockKey& key);

// Of two options that are not both bought or both sold, the dearer one stands second, by strike and month, and a call
// behind a put: so the pair's price means the same whichever leg he names first. A price that stands there already
// changes its sign. On the windows' thread.
void ArrangeLegs(COrder& order);
