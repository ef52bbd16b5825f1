// What a brokerage refuses.
#pragma once

#include "brokerage/Book.h"
#include "brokerage/Prices.h"

struct Refusal {
    const char* code = nullptr; // null: nothing speaks against it
    const char* text = "";

    explicit operator bool() const { return code != nullptr; }
};

// The step between two prices of a stock, in hundredths of a dollar.
std::int64_t GetPriceStep(std::int64_t price);

// What the brokerage takes of a fill, and the state of a sale. In hundredths of a dollar, as the amount.
std::int64_t GetFee(std::int64_t amount);
std::int64_t GetTax(BookOrder::Side side, std::int64_t amount);

Refusal CheckPrice(std::int64_t price, const StockPrices& prices);
Refusal CheckOrder(CBook& book, const BookOrder& order, const StockPrices& prices);
