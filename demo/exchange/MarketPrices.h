// The house market's prices as the brokerage asks for them.
#pragma once

#include "exchange/Market.h"
#include "exchange/Prices.h"

namespace house
{
class MarketPrices final : public IPrices
{
public:
    explicit MarketPrices(Market& market) : market_(market) {}

    std::optional<Quotation> GetQuotation(const Pit& pit, Time now) override;
    std::vector<Print> FindPrints(const Pit& pit, const PrintSearch& search) override;
    Money GetClose(const CString& underlying, int date) override;
    std::vector<Instrument> ListContracts() override;

private:
    Market& market_;
};
} // namespace house
