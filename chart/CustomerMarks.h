// What charts show of the customer himself: his orders, fills and price alerts. Those who keep them say here how they
// are read, so a chart knows neither trading nor alerts.
#pragma once

#include "core/Text.h"
#include "ui/Message.h"

#include <vector>

class CStockKey;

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

// To the windows that have subscribed: his orders or fills have changed.
inline constexpr Message<void()> WM_DEALMARKS{0x538};

// Null while nobody keeps such things. That alerts have changed is told by WM_KYSNEWS.
struct CustomerMarks {
    std::vector<DealMark> (*listDeals)(const CStockKey& symbol) = nullptr;
    void (*subscribeDeals)(HWND window, bool wanted) = nullptr;
    std::vector<double> (*listAlertPrices)(const CStockKey& symbol) = nullptr; // those that are on, for the last price
};
inline constinit CustomerMarks customerMarks;
