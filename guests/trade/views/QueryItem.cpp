/*
 * Puts a cell's text and sort number into a report item and colours it, a gain like a purchase and
 * a loss like a sale.
 */
#include "trade/views/QueryItem.h"

#include "kyTrade/TradeColor.h"

void CQueryItem::Show(QueryCell cell)
{
    caption_ = std::move(cell.text);
    number_ = cell.number;
}

void CQueryItem::ColorGain()
{
    // A cell without a number counts as 0 and so loses its colour.
    const double gain = number_.value_or(0);
    ColorSide(gain > 0 ? Lm_BS::Buy : gain < 0 ? Lm_BS::Sell : Lm_BS::None);
}

void CQueryItem::ColorSide(Lm_BS side)
{
    if (side == Lm_BS::None) textColor.reset();
    else textColor = GetColor(side == Lm_BS::Buy ? ColorIndexVaz::Buy : ColorIndexVaz::Sell);
}
