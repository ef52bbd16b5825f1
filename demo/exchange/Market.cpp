/*
 * Keeps the model of the current trading days and one of an earlier day, builds them on demand
 * under a lock, and hands them out as shared pointers, so a caller's model outlives its
 * replacement.
 */
#include "exchange/Market.h"

#include "clock/Calendar.h"

#include "RvProxy/RvTypes.h"

namespace house
{
std::shared_ptr<const Model> Market::GetModel()
{
    const int day = ToTradingDay(TradingDateOf(kExchTF)), stocksDay = ToTradingDay(TradingDateOf(kExchTW));
    const std::lock_guard guard(lock_);
    const Listing* const known = model_ ? &model_->GetListing() : nullptr;
    if (!known || known->Day() != day || known->StocksDay() != stocksDay)
        model_ = std::make_shared<const Model>(seed_, day, stocksDay, model_.get());
    return model_;
}

std::shared_ptr<const Model> Market::GetModelOf(int date)
{
    // Before the lock is taken, since GetModel locks the same mutex, which isn't recursive.
    const auto today = GetModel();
    const int day = ToTradingDay(date);
    if (day < FirstDay() || day >= today->GetListing().StocksDay()) return today;
    const std::lock_guard guard(lock_);
    if (!earlier_ || earlier_->GetListing().Day() != day) earlier_ = today->On(day);
    return earlier_;
}

int Market::TradingDateOf(int exchange)
{
    // Hong Kong goes by Taiwan's trading date as well.
    const auto kind = exchange == kExchTF ? HoursKind::Futures : HoursKind::Taiwan;
    return Hours::Of(kind).TradingDate(Now());
}
} // namespace house
