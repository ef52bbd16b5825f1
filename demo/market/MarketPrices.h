// The house market's prices as the brokerage asks for them.
#pragma once

#include "market/Market.h"
#include "market/Prices.h"

namespace house
{
class MarketPrices final : public IPrices
{
public:
    explicit MarketPrices(Market& market) : market_(market) {}

    // Nobody offers before the opening, in the closing auction and where trading is halted: orders wait.
    bool GetPrices(const CString& stockId, StockPrices& prices) override;
    bool IsOpen() override;
    std::optional<StockTrade> FindTrade(const CString& stockId, int lowest, int highest, Time after,
                                        Time until) override;

private:
    Market& market_;
};
} // namespace house
