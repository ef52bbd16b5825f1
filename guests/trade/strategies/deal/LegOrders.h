// Strategies as orders: one for each leg.
#pragma once

#include "LmProxy2/Request.h"
#include "kyTrade/FutOptSymbols.h"
#include "kyTrade/Order.h"

inline constexpr int kMostOfLeg = 1000; // contracts

Lm_OFFSET GetUsualOffset(Lm_DEAL deal); // whether a leg opens or closes a position, until he decides
// Ticked. Without a product where the symbol is unknown.
std::shared_ptr<COrder> MakeLegOrder(const CString& symbol, Lm_BS side, int volume);
// With what the list of legs shows of an order; whatever else it asks for stays behind.
std::shared_ptr<COrder> CopyLegOrder(const COrder& order);
// One contract each, without prices or accounts.
OrderArray MakeLegOrders(const CStrategyPackVector& packs);
// What an account holds of each product on each side; combinations count for both of theirs. None: it is no such
// answer.
std::optional<OrderArray> ReadOpenLegs(const ResultPtr& result);

void ChangeContract(COrder& leg, const CString& symbol);
// A position turned round closes it, and the other way. What closes leaves as that (平仓): once the position is gone,
// the server refuses it, and it opens none.
void SetLegSide(COrder& leg, Lm_BS side);
// The same contracts of the strike next to theirs. False: one of them has none, and all stay as they are.
bool ShiftStrikes(const OrderArray& orders, bool up);

// Those that SaveOrderList has written below this element, as new ones.
OrderArray LoadLegs(const CXmlNode& parent);
