// The house brokerage: a trading server that speaks the protocol of the trading plug-in from the other side. Its own
// thread runs it on a free port of this machine.
#pragma once

#include "market/Prices.h"

#include <memory>
#include <vector>

struct BrokerageCustomer {
    CString userId;
    CString password; // stays in memory
    CString account;
    std::int64_t money = 0; // dollars that a new account begins with
};

class CBrokerage
{
public:
    // Its book and the keys that it shares with its customers' programs lie in the folder.
    CBrokerage(CString folder, IPrices& prices, std::vector<BrokerageCustomer> customers);
    ~CBrokerage();

    CString GetAddress() const; // ends with "/"

    // The settings with which the trading plug-in reaches it.
    CString GetConfiguration() const;

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};
