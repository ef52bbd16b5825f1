// How an order is shared out among the customer's accounts. It says so as a text:
// "mode;account;percent;account;percent".
#pragma once

#include "kyTrade/Order.h"

struct Allocation {
    static Allocation Read(const CString& text);
    CString Write() const;
    CString Describe() const; // "A1 60%  A2 40%"

    bool isByRatio = false; // otherwise all of it is for the account that the order names
    std::vector<std::pair<CString, int>> shares;
};

// A limit of his that holds for a whole order, and not for its parts alone: any but those on prices.
bool BreaksWholeLimit(const COrder& order);

// The orders that its AllocText makes of one, in whole lots where it has them. For the gate to refuse them, one for an
// account that is not his keeps that name, and an order that breaks a limit of his, other than on prices, stays whole.
OrderArray ShareOut(const COrder& order);
