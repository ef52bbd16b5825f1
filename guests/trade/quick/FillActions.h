// What a quick-trade window does by itself once an order is filled, as the customer has set it for each side. It has no
// window, and only says what is due. Several windows may show one fill: the first of them that can act does.
#pragma once

#include "kyTrade/Order.h"

#include <set>

enum class FillAction { None, Replace, CancelPrices };

class CFillActions
{
public:
    using OrderKey = std::tuple<int, CString, CString>; // day, account and name: numbers come again

    struct Rule {
        FillAction action = FillAction::None;
        int prices = 1; // that are cancelled: the order's own, and others behind it
        friend bool operator==(const Rule&, const Rule&) = default;
    };
    struct Due {
        Rule rule;
        Lm_BS side;
        int price; // as ladders file it
        OrderKey order;
    };

    CFillActions();

    void SetRule(Lm_BS side, Rule rule) { (side == Lm_BS::Buy ? buy_ : sell_) = rule; }
    const Rule& GetRule(Lm_BS side) const { return side == Lm_BS::Buy ? buy_ : sell_; }

    void Reset();                                // another product or account: what is filled there is history
    void Watch(const std::vector<COrder>& sent); // just now; one may be filled before any list has it
    // A newer list of an account. Each order starts one action at most.
    std::vector<Due> Take(const CString& account, const SharedOrders& orders);

    bool Begin(const Due& due); // false: another window has acted on it
    // Before the action sends these: their fills, and those of the orders that come in their place, start none.
    void Exclude(const OrderArray& orders);

private:
    struct Begun;

    const std::shared_ptr<Begun> begun_; // by all windows, as long as one lives
    Rule buy_;
    Rule sell_;
    bool hasList_ = false;
    std::map<OrderKey, int> known_; // filled volumes
    std::set<OrderKey> done_;
};
