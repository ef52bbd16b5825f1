// Prices and volumes as the customer types them into forms and dialogs.
#pragma once

#include "kyTrade/Order.h"

class CComboBox;

// What the exchange takes in one order.
inline constexpr int kMostLots = 499, kMostFutures = 100, kMostOptions = 200;

// Its price is the customer's own. After hours there is one price for all, whatever kind the order names.
inline bool HasLimit(const COrder& order) { return HasOwnPrice(order.PT) && order.TT != Lm_TT::FixedPrice; }
// Only two legs may cost nothing together.
inline bool LacksPrice(const COrder& order) { return HasLimit(order) && order.Price == 0 && !HasTwoLegs(order.TT); }

// Overseas he may pay in the market's own currency, or from all that he has.
inline constexpr const char* kAnyCurrency = "MUT";

// Both write into the order, and leave 0 there when the text is refused. Digits may be grouped by commas.
OrderCheck ReadPrice(const CString& text, COrder& order);
OrderCheck ReadVolume(const CString& text, int unit, int& volume);
// Why what he typed has led to no symbol; empty when it has.
CString FindSymbolFault(const CString& typed, const CString& symbol);

// What is taken off an order that stands is a multiple of this: of shares or contracts. Overseas, only what is left
// beside whole lots may end bit by bit.
int GetReductionUnit(const COrder& order);

// So many valid prices above, or below; from the market's price when it has none yet.
double StepPrice(const COrder& order, int steps);

// What an order of that kind can be given; where it is left open, the first one holds.
std::vector<Lm_COND> GetConditions(Lm_TT type, Lm_PT price);

// Each item has its code as its data.
void FillPriceTypes(CComboBox& box, Lm_TT type);
