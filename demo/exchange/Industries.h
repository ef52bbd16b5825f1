// What companies do: their trade on either board of Taiwan or in Hong Kong, and some themes.
#pragma once

#include "RvProxy/Feed.h"
#include "exchange/Listing.h"

namespace house
{
// It has a group of its stocks and an index of them.
struct Industry {
    char board;
    const char* name;
    std::vector<int> sectors; // of its stocks

    int Number() const { return sectors.front(); }
    bool Has(const Security& security) const;
};
const std::vector<Industry>& ListIndustries();
const Industry* FindIndustry(const Security& stock); // null: it belongs to none

std::vector<FeedGroup> ListIndustryGroups(const Listing& listing);
} // namespace house
