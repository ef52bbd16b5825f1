// What the house market tells of Hong Kong's stocks alone: the special sessions of its market, ratings, and two short
// pages of facts.
#pragma once

#include "exchange/Quotes.h"

#include "RvProxy/Feed.h"

namespace house
{
// The session before the opening, a cooling-off period after a sudden move, the closing auction. Empty for others.
Fields SpecialSessionFields(const Quote& quote, int place);

DataTable ListRatings(const Model& model, int security, int today);

void AddHongKongFacts(FeedSymbol& symbol); // its pages, and the index beside it
FixPage WriteStockNote(const Model& model, const CString& id, int page);
} // namespace house
