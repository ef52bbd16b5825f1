// The brokerage's book: accounts with their money and holdings, orders and fills. Every event is a line in a file of
// the customer's folder, written before it counts; a new start reads them again.
#pragma once

#include "clock/Clock.h"
#include "core/File.h"

#include <deque>
#include <map>

struct BookFill {
    CString id;
    int quantity = 0;
    int price = 0; // hundredths of a dollar
    house::Time time;
};

struct BookOrder {
    enum Side { Buy, Sell };

    CString id;
    CString number;
    CString account;
    CString stockId;
    Side side = Buy;
    int quantity = 0; // in shares
    int price = 0;
    house::Time created;
    CString tradeType;
    CString condition; // 0 cash, 3 margin ...
    CString priceType;
    CString duration;
    CString customerId; // what the customer calls the order

    int takenOff = 0;
    house::Time updated;
    std::vector<BookFill> fills;

    int GetFilled() const;
    int GetOpen() const { return quantity - takenOff - GetFilled(); }
};

struct BookHolding {
    int quantity = 0;
    std::int64_t cost = 0;
};

struct BookAccount {
    std::int64_t money = 0;
    std::map<CString, BookHolding> holdings;
};

class CBook
{
public:
    // Goes on with what the file holds.
    explicit CBook(CString file);

    // Each gives false when the event could not be written; then it did not happen.
    bool OpenAccount(const CString& id, std::int64_t money);
    bool GiveStock(const CString& account, const CString& stockId, int quantity, std::int64_t cost);
    bool Place(const BookOrder& order);
    bool Fill(BookOrder& order, const BookFill& fill, std::int64_t fee);
    bool TakeOff(BookOrder& order, int quantity, house::Time time);
    bool ChangePrice(BookOrder& order, const CString& priceType, int price, house::Time time);
    bool BeginDay(int date); // orders of the day before are over

    BookAccount* FindAccount(const CString& id);
    BookOrder* FindOrder(const CString& id);
    std::deque<BookOrder>& GetOrders() { return orders_; } // of the day, as they came
    int GetDate() const { return date_; }
    CString NextNumber(char kind); // for orders and fills

private:
    using Words = std::vector<CString>;
    bool Record(Words words);
    void Apply(const Words& words);
    void Settle(const BookOrder& order, const BookFill& fill, std::int64_t fee);

    CString file_;
    int date_ = 0;
    int lastNumber_ = 0;
    std::map<CString, BookAccount> accounts_;
    std::deque<BookOrder> orders_;
};
