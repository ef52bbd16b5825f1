// What a quick-trade window does by itself once an order is filled, as the customer has set it for each side. It has no
// window, and only says what is due.
#pragma once

#include "kyTrade/Order.h"

#include <set>

enum class FillAction { None, Replace, CancelPrices };

class CFillActions
{
public:
    struct Rule {
        FillAction action = FillAction::None;
        int prices = 1; // that are cancelled: the order's own, and others behind it
        friend bool operator==(const Rule&, const Rule&) = default;
    };
    struct Due {
        Rule rule;
        Lm_BS side;
        int price; // as ladders file it
    };

    void SetRule(Lm_BS side, Rule rule) { (side == Lm_BS::Buy ? buy_ : sell_) = rule; }
    const Rule& GetRule(Lm_BS side) const { return side == Lm_BS::Buy ? buy_ : sell_; }

    void Reset() { known_.clear(); }      // another product or account: what is filled there is history
    void Watch(const OrderArray& sent);   // just now; one may be filled before any list has it
    void Exclude(const OrderArray& sent); // by such an action: their fills start none
    std::vector<Due> Take(const std::vector<COrder>& orders); // a newer list. Each order starts one action at most

private:
    Rule buy_;
    Rule sell_;
    std::map<CString, int> known_; // filled volumes by the orders' names
    std::set<CString> done_;
};
