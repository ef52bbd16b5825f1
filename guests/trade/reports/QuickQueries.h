// The lists of a day's orders and fills as data: what their columns say in each market, and how they sort.
#pragma once

#include "core/Ids.h"
#include "kyTrade/Order.h"

#include <span>

struct QuickCell {
    CString text;
    std::optional<double> number; // by which it sorts; none: by its key
    CString key;                  // none: its text
};

struct QuickColumn {
    enum class Role { Value, Price, Side, State, Tick, Buttons, Details };

    TextId title{0};
    QuickCell (*read)(const COrder& row, int leg) = nullptr; // null: it has no text
    unsigned alignment = 0;
    Role role = Role::Value;
    bool isOfEachLeg = false; // the second leg's row has this too

    bool IsPressed() const { return role >= Role::Tick; }
};

enum class QuickRows { Orders, Fills };

struct QuickQuery {
    AccountKind market;
    QuickRows rows;
    std::span<const QuickColumn> columns;

    int Find(QuickColumn::Role role) const; // -1: it has none
};

const QuickQuery& GetQuickQuery(AccountKind market, QuickRows rows);

// The names that its service gives to its market, currency, exchange and source: for a list, not to be sent.
void CompleteOrder(COrder& order);
