// What an order would trade at in the market to which it goes: odd lots have prices of their own, and two legs have one
// together. It is the second leg's less the first one's, or their sum where both have one side.
#pragma once

#include "kyTrade/TradeSetting.h"

std::vector<CString> GetQuotedSymbols(const COrder& order); // whose quotes these prices come from, by the market's ids

// None: nobody knows one. What trades at once is the best price of the other side.
std::optional<double> GetFitPrice(const COrder& order,
                                  CTPSettingType::BarPrice which = CTPSettingType::BarPrice::OtherSide);
std::optional<double> GetLivePrice(const COrder& order); // the last one, or an auction's likely one

// Of two calls or two puts of which one is bought and one sold, the dearer one stands second: by strike and month, so
// that the pair's price means the same whichever leg he names first. A price that stands there already changes its
// sign. Any other pair stays as it is. On the windows' thread.
void ArrangeLegs(COrder& order);
