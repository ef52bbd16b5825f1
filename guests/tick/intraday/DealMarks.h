// The customer's own orders and fills, as a chart marks them.
#pragma once

#include "ui/Message.h"

#include <vector>

class CStockAttr;

// A fill, or an order of which something is still open.
struct DealMark {
    enum class Kind { Order, Fill };
    enum class Price { Own, LimitUp, LimitDown, Reference, Market };

    Kind kind = Kind::Order;
    bool isBuy = true;
    int time = 0; // seconds since midnight
    double price = 0;
    Price priceKind = Price::Own;
};

std::vector<DealMark> ListDealMarks(const CStockAttr& symbol); // none unless he is logged in to trade
void SubscribeDeals(HWND window, bool wanted);                 // it gets WM_DEALSCHANGED
