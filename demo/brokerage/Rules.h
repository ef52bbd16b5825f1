// What a brokerage refuses.
#pragma once

#include "brokerage/Book.h"
#include "market/Prices.h"

struct Refusal {
    const char* code = nullptr; // null: nothing speaks against it
    const char* text = "";

    explicit operator bool() const { return code != nullptr; }
};

inline constexpr Refusal kNoQuantity{"E103", "委託數量錯誤"};

// What the brokerage takes of a fill, and the state of a sale. In hundredths of a dollar, as the amount.
std::int64_t GetFee(std::int64_t amount);
std::int64_t GetTax(BookOrder::Side side, std::int64_t amount);

// A new order, or one of the book as it would be after a change.
Refusal CheckOrder(CBook& book, const BookOrder& order, const StockPrices& prices);
