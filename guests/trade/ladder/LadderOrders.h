// The day's orders of one account in one symbol, as a ladder shows and cancels them.
#pragma once

#include "kyTrade/Order.h"

#include <set>

class CLadderOrders
{
public:
    enum class Shown { Working, FilledToo };

    // A newer list. The blank order has the account and the symbol.
    void Set(const COrder& blank, SharedOrders orders, Shown shown);
    void AddFills(); // of these; each counts at its own price

    // --- At a price of the market data, kAtMarket for orders without one. Volumes are shares or contracts.
    struct Sum {
        int volume = 0; // without what was cancelled
        int matched = 0;
        int reported = 0; // by single fills
        bool isOpen = false;
        bool IsEmpty() const { return volume <= 0 && matched <= 0 && reported <= 0; }
    };
    Sum GetSum(Lm_BS side, int price) const;
    Sum GetTotal(Lm_BS side) const;
    std::set<int> ListOpenPrices() const; // of orders that have one

    // What has become of all of them, whatever their price.
    struct Totals {
        int ordered = 0;
        int cancelled = 0;
        int unfilled = 0;
        int filled = 0;
        int failed = 0;
    };
    Totals GetTotals(Lm_BS side) const;

    // --- Those that may still be filled. None: of all sides, at all prices.
    OrderArray CollectOpen(std::optional<Lm_BS> side, const std::vector<int>& prices = {}) const; // on their way too
    OrderArray CopyCancellable(std::optional<Lm_BS> side, const std::vector<int>& prices = {}) const; // not yet so

private:
    void Add(const LMP_QUERYORDER_RECORD& order);

    COrder blank_;
    SharedOrders orders_;
    std::map<std::pair<Lm_BS, int>, Sum> sums_;
    Shown shown_ = Shown::Working;
};

// As ladders file it. Odd lots and orders after hours have another market, and the price of a combination is none of
// the symbol's.
int GetLadderPrice(const CString& symbol, Lm_PT type, double price);
bool HasLadderPrice(Lm_TT type);
