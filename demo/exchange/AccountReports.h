// What others than its owner may see of an account.
#pragma once

#include "exchange/Prices.h"

namespace house
{
class IAccountReports
{
public:
    virtual ~IAccountReports() = default;

    // What happened to its orders today, the newest first: time, order number, event, product, side, price and
    // quantity. Nothing of an account that nobody watches. From any thread.
    using Row = std::vector<CString>;
    virtual std::vector<Row> ListWatchedReports(Venue venue, int customerNumber) = 0;
};
} // namespace house
