// The colors of order forms, ladders and reports.
#pragma once

#include "core/Color.h"
#include "core/Text.h"

#include <map>

// clang-format off
enum class ColorIndexVaz {
    // SetColor casts the ID of an entry straight to this type, so these numbers are part of the
    // format of color sets. A new name must take a free number, such as 47 or 49; one put into the
    // middle of a row would shift those after it up to the next explicit number.
    Buy, Sell, WinBuy, WinSell, BuySellNullBase, BuySellNull, WinBuySellNull, TradeBarTitle,
    PickerBk = 8, PickerP0, PickerP1, PickerP2, PickerP3, PickerP4,
    ReportBkDefault = 14, ReportBkBuy, ReportBkSell, QueryAccount, SummaryBk, SymbolInfo,
    QuoteHeaderText = 20, QuoteHeaderBk, QuoteListBk, BrokerLogo, RequestLabel,
    QuotePriceUp = 25, QuotePriceDown, QuotePriceEven, QuoteRatioBorder, ReportBkNull, RequestDescription,
    QuoteHeaderBk2 = 31, QuoteHeaderPush, QuoteHeaderPush2, QuoteHeaderShadow, QuoteHeaderSeparator,
    HoldingOT0 = 36, HoldingOT5, HoldingOT6, QueryTime = 41, FormError,
    PickerBackUp = 43, PickerBackDown, PickerBackNow,
    TrackingEvenRow = 46, LabelText = 48,
    OwnBuys = 50, BidTotal, AskTotal = 53, OwnSells,
    BuyColumn = 55, BidVolume, PriceColumn, AskVolume, SellColumn, BuySide2, SellSide2, PriceColumn2,
    TradedAtBid = 63, TradedAtAsk, KeyboardBuyRow, KeyboardSellRow,
    ReportBuy = 73, ReportBuyBk, ReportSell, ReportSellBk, ReportRows, ReportFailure, ReportFailureBk,
    ReportOther = 80, ReportOtherBk,
};
// clang-format on

class CTradeColor
{
public:
    CTradeColor();

    void SetColor(std::string_view xml);          // a "colorset"; colors that it lacks stay
    COLORREF GetColor(ColorIndexVaz index) const; // black for an unknown one

private:
    // Sparse: an index has an entry only if it is built in or a set has named it. IDs without an
    // enumerator are kept too.
    std::map<ColorIndexVaz, COLORREF> colors_;
};

COLORREF GetColor(ColorIndexVaz index); // the deal manager's
