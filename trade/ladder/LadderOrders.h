// The day's orders of one account in one symbol, as a ladder shows and cancels them. An order whose cancellation is on
// its way is not offered for it again.
#pragma once

#include "kyTrade/Order.h"
#include "kyTrade/ServerName.h"

class CLadderOrders
{
public:
    enum class Shown { Working, FilledToo };

    void Clear(); // what he has cancelled before its answer came stays cancelled
    // A newer list. The blank order has the account.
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

    // What has become of all of them, whatever their price.
    struct Totals {
        int ordered = 0;
        int cancelled = 0;
        int unfilled = 0;
        int filled = 0;
        int failed = 0;
    };
    Totals GetTotals(Lm_BS side) const;

    // --- Cancelling. Copies, and marked; none: all sides, all prices.
    OrderArray TakeCancellable(std::optional<Lm_BS> side, const std::vector<int>& prices = {});
    // With those that no list has yet. One whose answer is awaited has no name to cancel it by, and comes with the
    // answer.
    OrderArray TakeUnwanted(std::optional<Lm_BS> side, const std::vector<int>& prices = {});
    bool AwaitsAnswer() const { return std::ranges::any_of(sent_, &Sent::isUnwanted); } // of such a one
    void AddSent(const OrderArray& orders);                                             // new ones, before they leave
    OrderArray TakeAnswered(const OrderArray& sent = {}); // these have been answered, or never left
    // They are offered again, where they still stand after so many milliseconds.
    void GiveBack(const OrderArray& orders, int after = 0);

private:
    struct Sent {
        std::shared_ptr<COrder> order;
        CString before; // the name of the one that it replaces
        bool isUnwanted = false;
        bool IsAnswered() const { return GetServerName(*order) != before; }
    };
    void Add(const LMP_QUERYORDER_RECORD& order);
    bool Mark(const CString& name); // false: its cancellation is on its way

    COrder blank_;
    SharedOrders orders_;
    std::map<std::pair<Lm_BS, int>, Sum> sums_;
    std::map<CString, std::int64_t> cancelling_; // the ticks from which they are offered again, by their names
    std::vector<Sent> sent_;                     // which no list has yet
    Shown shown_ = Shown::Working;
};

// As ladders file it. Odd lots and orders after hours have another market, and the price of a combination is none of
// the symbol's.
int GetLadderPrice(const CString& symbol, Lm_PT type, double price);
bool HasLadderPrice(Lm_TT type);
