// The groups that say what a company does: its trade on either board of Taiwan or in Hong Kong, and some themes.
#pragma once

#include "RvProxy/Feed.h"
#include "market/Listing.h"

namespace house
{
std::vector<FeedGroup> ListIndustries(const Listing& listing);
}
