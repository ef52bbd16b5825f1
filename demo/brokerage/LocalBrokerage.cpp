#include "brokerage/LocalBrokerage.h"

#include "brokerage/Brokerage.h"
#include "market/MarketPrices.h"

namespace
{
constexpr std::int64_t kFirstMoney = 10'000'000;

class LocalBrokerage final : public ILocalServer
{
public:
    LocalBrokerage(house::Market& market, BrokerageCustomer guest) : prices_(market), guest_(std::move(guest)) {}

    CString Start() override
    {
        if (!brokerage_) brokerage_.emplace("User/Brokerage", prices_, std::vector{guest_});
        return brokerage_->GetConfiguration();
    }

private:
    house::MarketPrices prices_;
    BrokerageCustomer guest_;
    std::optional<CBrokerage> brokerage_;
};
} // namespace

std::shared_ptr<ILocalServer> house::MakeLocalBrokerage(Market& market, const CString& guest, const CString& password)
{
    return std::make_shared<LocalBrokerage>(
        market,
        BrokerageCustomer{
            .userId = guest, .password = password, .account = kGuestTradingAccount, .money = kFirstMoney});
}
