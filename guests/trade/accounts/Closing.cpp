/*
 * Offers the order to the list's own top window first, and to the trading frame only if that
 * declines.
 */
#include "trade/accounts/Closing.h"

#include "trade/frame/FrameTrading.h"

bool HandOverOrder(CWnd& from, const COrder& order)
{
    if (SendMessage(from.GetTopLevel()->GetSafeHwnd(), WM_ORDERWISH(OrderWish::FillIn, order))) return true;
    CFrameTrading* const trading = CFrameTrading::Of(from);
    return trading && trading->DispatchOrderToTradeTarget(order);
}
