// An order that waits until the market touches its price. It has no window, and is asked on the thread that hears the
// trades.
#pragma once

#include "kyTrade/Order.h"

class TickRecord;

enum class TouchCondition { FromBelow = 1, FromAbove = 2 };
using UnarmedOrders = std::vector<std::pair<COrder, TouchCondition>>; // they await his rights

// What becomes of the price when it is touched: so many steps beyond it, or what the order says already.
namespace touchprice
{
inline constexpr int Market = -1, Limit = -2, Flat = -3, MostSteps = 10;
}

// Gives the order the kind of price that it goes out with.
void ApplyTouchPrice(COrder& order, int touchPrice);
// Its price once it is touched, as the market of the symbol counts the steps. False: there is none.
bool SetTouchedPrice(COrder& order, const CString& symbol, int touchPrice);

class CMITTask
{
public:
    struct Terms {
        CString symbol; // as the market data name it
        int touchPrice = touchprice::Market;
        TouchCondition condition = TouchCondition::FromBelow;
        int volumeMonitor = 0; // of the trade that touches, at least; 0: any
        int totalVolume = 0;   // of the day when it was armed: trades before that are not its concern
    };
    CMITTask(CString id, COrder order, Terms terms);

    const CString& GetTaskId() const { return id_; }
    const COrder& GetOrder() const { return order_; } // UserPrice is the price that it waits for
    const Terms& GetTerms() const { return terms_; }

    // True: it is touched, and its order has the price to go out with. That happens once.
    bool CheckTask(const TickRecord& tick);

private:
    bool IsTradeTime(int time);
    int GetTradingDate() const;
    bool IsNews(int totalVolume);

    CString id_;
    COrder order_;
    Terms terms_;
    std::vector<int> tradeTimes_; // of the symbol, once they are needed
    int date_ = 0;                // the trading day on which it was armed
    int lastVolume_ = 0;          // of that day, as the last trade told it
    bool isTouched_ = false;
};
