#include "market/Market.h"

#include "clock/Calendar.h"

#include "RvProxy/RvTypes.h"

namespace house
{
std::shared_ptr<const Model> Market::GetModel()
{
    // The futures exchange is the first to begin a new day.
    const int day = ToTradingDay(TradingDateOf(kExchTF));
    const std::lock_guard guard(lock_);
    if (!model_ || model_->GetListing().Day() != day) model_ = std::make_shared<const Model>(seed_, day);
    return model_;
}

int Market::TradingDateOf(int exchange)
{
    const auto kind = exchange == kExchTF ? HoursKind::Futures : HoursKind::Taiwan;
    return Hours::Of(kind).TradingDate(Now());
}
} // namespace house
