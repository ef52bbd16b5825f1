// What the customer has agreed to, held against what stands at the brokerage.
#pragma once

#include "brokerage/Book.h"
#include "kyTrade/Order.h"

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
    CString orderNo;         // of one that the brokerage has
    CString replaced;        // the number of the one in whose place it comes
    int left = 0;            // of that one as it went
    brokerage::Time shown;   // when he was asked
    bool isForLater = false; // to an order for the next session

    CString ToText() const { return Join({side, product, volume, price, kind, condition, account, orderNo}, " "); }
};

enum class Wish { Order, Change, Replacement };

// What he has seen waiting in a ladder until the market touches its price.
struct Armed {
    CString side;
    CString code;
    int quantity = 0;
    double price = 0;
    CString account;
    friend auto operator<=>(const Armed&, const Armed&) = default;
};

class CLedger
{
public:
    void Open(); // at each login: the past of an account that is new to the books is none of his doing
    // A button in the row of this order: he will be asked about it, or told why not.
    void Press(const COrder& order) { pressed_.push_back(order); }
    void Agree(Wish wish, std::vector<Promise> rows);
    void Arm(const Armed& order) { armed_.push_back(order); }
    void Disarm(const Armed& order); // all at its price
    // All that it has ordered, also what has not left yet.
    void TakeBack(const CString& account) { takenBack_.insert(account); }
    void ForgetArmed(); // none waits any more, but one may have gone out just before
    int CountArmed() const { return static_cast<int>(armed_.size()); }
    bool HasNewOrders() const;
    bool IsToldOfArmed() const; // that one of them has ended or failed
    // What the program has told him since the last look. His list of reports repeats what other windows say.
    enum class Where { ByItself, InList };
    void Tell(const CString& text, Where where = Where::ByItself) { told_.emplace_back(where, text); }
    bool IsToldOfTrouble() const;
    int CountTold() const { return static_cast<int>(told_.size()); }

    // At rest: what is at the brokerage without his word, and what he agreed to and neither is there nor was told.
    // These are shown as waiting for their price.
    std::vector<CString> FindFaults(std::vector<Armed> waiting);

    static brokerage::CBook ReadBook(); // of this customer's folder

private:
    std::vector<Armed> TakeGone(std::vector<Armed> waiting, std::vector<CString>& faults);
    void CheckOrder(const brokerage::Order& order, std::vector<Armed>& gone, std::vector<CString>& faults);
    bool TakeFired(const brokerage::Order& order, std::vector<Armed>& gone);
    int CountTroubles(Where where, const std::vector<CString>& about) const; // in these words
    int CountUnnamed() const;
    bool IsToldOf(const COrder& order) const;
    bool IsToldOf(const Armed& order) const;
    void CheckRefused(const std::vector<Promise>& promises, const std::vector<Armed>& gone,
                      std::vector<CString>& faults) const;
    static std::vector<const brokerage::Order*> ListOrders(brokerage::CBook& book);

    std::set<CString> accounts_; // whose past the books have
    std::vector<COrder> pressed_;
    std::vector<Promise> orders_;
    std::vector<Promise> changes_;
    std::set<CString> takenBack_; // accounts, since the last look
    std::vector<Armed> armed_;
    std::vector<Armed> ended_;     // that waited no more at the last look
    std::vector<Promise> refused_; // at earlier looks: a list of reports that comes up later names them too
    std::vector<std::pair<Where, CString>> told_;
    std::map<int, std::size_t> known_; // the brokerage's orders, and how many events each had
};
} // namespace life
