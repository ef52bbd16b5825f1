// What ladders have on its way for one account in one symbol: new orders that no list has yet, and cancellations. All
// of them share it, so each also cancels what another one has sent, and none cancels an order twice.
#pragma once

#include "kyTrade/DealMgr.h"
#include "kyTrade/ServerName.h"

class CSentOrders
{
public:
    static std::shared_ptr<CSentOrders> Get(const CString& account, const CString& symbol); // lives while it is held

    // Through the gate. What he is asked about is on its way once he agrees: until then others may cancel it too.
    SendResult Send(const OrderArray& orders, AUTH_OPTION option, SendWay way);
    void Follow(const SharedOrders& orders); // a newer list

    // --- A new one whose answer is awaited has no name to cancel it by, and is cancelled with the answer.
    void Unwant(std::optional<Lm_BS> side, const std::vector<int>& prices);             // none: all sides, all prices
    bool AwaitsAnswer() const { return std::ranges::any_of(sent_, &Sent::isUnwanted); } // of an unwanted one
    OrderArray TakeUnwanted(const OrderArray& done = {}); // these have been answered, or never left

    // --- One by one
    void Begin(const OrderArray& orders, AUTH_OPTION option);
    bool IsCancelling(const CString& name) const;
    void GiveBack(const CString& name, int after = 0); // to be cancelled again, where it stands after milliseconds

private:
    struct Sent {
        std::shared_ptr<COrder> order;
        CString before; // the name of the one that it replaces
        bool isUnwanted = false;
        bool IsAnswered() const { return GetServerName(*order) != before; }
    };
    std::vector<Sent> sent_;
    std::map<CString, std::int64_t> cancelling_; // the ticks from which they are offered again
};
