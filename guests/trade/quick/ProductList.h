// The products behind the buttons beside a ladder: the newest first, each once.
#pragma once

#include "kyTrade/Order.h"

// An order with nothing but this symbol, under the id by which the brokerage's lists know it. None: a ladder cannot
// trade it, since it takes single stocks, futures and options.
std::optional<COrder> MakeLadderOrder(const CString& symbol);

struct CQTProductEntry {
    CString symbol;
    Lm_DEAL deal = Lm_DEAL::Futures;
    friend bool operator==(const CQTProductEntry&, const CQTProductEntry&) = default;
};

class CProductList
{
public:
    enum class Kind { Stocks, Contracts };
    CProductList(Kind kind, int most) : kind_(kind), most_(most) {}

    const std::vector<CQTProductEntry>& GetAll() const { return products_; }
    std::vector<CString> GetSymbols() const;
    bool Takes(const CString& symbol) const; // it is known, and of this kind

    void SetProducts(const std::vector<CString>& symbols); // without those that it does not take
    bool AddRecentProduct(const CString& symbol);          // false: it was there already, and keeps its place

private:
    const Kind kind_;
    const int most_;
    std::vector<CQTProductEntry> products_;
};
