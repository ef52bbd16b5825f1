// What the customer has agreed to, held against what stands at the brokerage.
#pragma once

#include "brokerage/Book.h"

namespace life
{
// A row of the question that shows what is about to go out, in its own words.
struct Promise {
    CString side;
    CString product;
    CString volume;
    CString price;
    CString kind;
    CString condition;
    CString account;
    CString orderNo; // of one that the brokerage has

    CString ToText() const { return Join({side, product, volume, price, kind, condition, account, orderNo}, " "); }
};

enum class Wish { Order, Change };

class CLedger
{
public:
    void Open(); // whatever is at the brokerage by now is none of his doing
    void Agree(Wish wish, std::vector<Promise> rows);
    void Tell(const CString& text) { told_.push_back(text); } // what the program has told him since the last look

    // At rest: what is at the brokerage without his word, and what he agreed to and neither is there nor was told.
    std::vector<CString> FindFaults();

    static brokerage::CBook ReadBook(); // of this customer's folder

private:
    void CheckOrder(const brokerage::Order& order, std::vector<CString>& faults);
    static std::vector<const brokerage::Order*> ListOrders(brokerage::CBook& book);

    std::vector<Promise> orders_;
    std::vector<Promise> changes_;
    std::vector<CString> told_;
    std::map<int, std::size_t> known_; // the brokerage's orders, and how many events each had
};
} // namespace life
