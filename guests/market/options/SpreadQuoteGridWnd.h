// The spreads of a month: what they win and lose, and the prices of both legs. The row above its titles, which names
// the legs, is its owner's.
#pragma once

#include "market/options/OptionGridWnd.h"
#include "market/options/SpreadRows.h"

class CSpreadQuoteGridWnd : public COptionGridWnd
{
public:
    using COptionGridWnd::COptionGridWnd;

    void DefineColumns(const CModeFontSet& fonts, const std::vector<int>& widths); // none: as their titles need
    CRect GetGroupRect(int first, int last) const; // over these columns; empty when they are out of view

protected:
    bool TakesQuoteOrders() const override { return false; } // a leg alone is another bet than the spread
};
