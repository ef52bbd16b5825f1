// The best bid and ask of a future that follow from the orders for other contracts.
#pragma once

#include "tick/views/TickChildWnd.h"

class CTickDerivedOrdersWnd : public CTickChildWnd
{
protected:
    void OnPaintDraw(CDC& dc) override;
};
