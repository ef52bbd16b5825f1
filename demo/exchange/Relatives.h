// Which products belong to a symbol: its warrants, the futures on its indices, funds that hold it, and others like it.
#pragma once

#include "RvProxy/Feed.h"
#include "exchange/Listing.h"

namespace house
{
DataTable ListProducts(const Listing& listing, int security);       // see dataset::Products
DataTable ListRelatedFutures(const Listing& listing, int security); // see dataset::RelatedFutures

// A group of each symbol that has warrants, and of each index that has futures; and the symbols name their groups.
std::vector<FeedGroup> ListWarrantGroups(const Listing& listing);
std::vector<FeedGroup> ListFuturesGroups(const Listing& listing);
void NameRelatives(const Listing& listing, std::vector<FeedSymbol>& symbols);
} // namespace house
