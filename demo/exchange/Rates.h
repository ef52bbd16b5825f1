// What has a price that follows no company: currencies, short-term bills and the indices of foreign markets.
#pragma once

#include "exchange/Listing.h"

namespace house
{
std::vector<Security> ListRates();
} // namespace house
