// What an account holds, as rows: one for each product and way of holding it.
#pragma once

#include "kyTrade/Order.h"

// The side is how it was opened, the volume what is held now. The blank row has the account.
std::vector<COrder> SplitHolding(const LMP_HOLDING_RECORD& holding, const COrder& blank);
const LmHeld& GetHeld(const COrder& row); // of such a row

// All that is held of a stock, in whatever way, at this price. None: nobody knows what some of it has cost.
double GetWorth(const LMP_HOLDING_RECORD& holding, double price);
std::optional<double> GetGain(const LMP_HOLDING_RECORD& holding, double price);

// Positions in one product that were opened the same way become one, at their average price. One with two legs has the
// second below it.
std::vector<COrder> MergePositions(const std::vector<COrder>& positions);

// At the living price, or else at the one that the server knew. Of both legs.
double GetLastPrice(const COrder& row);
double GetCost(const COrder& row);
double GetWorth(const COrder& row);
double GetGain(const COrder& row); // before the charges of closing
bool HasGain(const COrder& row);   // it is known what it has cost, and what it is worth

bool IsWarrant(const CString& symbol);

// Makes a copy of the row the order that closes all that may be closed of it. False: that is nothing.
bool ClosePosition(COrder& order);
bool CloseTodaysPosition(COrder& order); // no more than was opened today
