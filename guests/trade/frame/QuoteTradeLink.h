// From a price that the customer points at to an order. A window with an order form of its own answers WM_QUICKORDER
// with this, for the panes in it; the main window does so for all others.
#pragma once

#include "kyTrade/Order.h"
#include "panes/QuickOrder.h"

class IQuoteTradeTarget
{
public:
    virtual bool TakeOrder(COrder order) = 0;

protected:
    ~IQuoteTradeTarget() = default;
};

struct CQuoteTradeLink {
    // An order with nothing but the symbol. None when he cannot trade that now.
    static std::optional<COrder> MakeOrder(const CString& symbol);
    static bool OnQuoteField(IQuoteTradeTarget& target, const QuoteOffer& offer);
};
