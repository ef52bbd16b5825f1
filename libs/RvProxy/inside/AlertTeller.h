// Takes the place of a guard's owner: what it holds is told when it goes, after the market's lock is free again.
#pragma once

#include "RvProxy/AlertTrades.h"
#include "RvProxy/Symbol.h"

bool IsTradeFollowed(std::string_view symbol);
AlertTrade MakeAlertTrade(const CString& symbol, const Fields& known, const Fields& news);

struct AlertTeller {
    AlertTeller() = default;
    AlertTeller(const AlertTeller&) = delete;
    AlertTeller& operator=(const AlertTeller&) = delete;
    ~AlertTeller();
    std::optional<AlertTrade> trade;
};
