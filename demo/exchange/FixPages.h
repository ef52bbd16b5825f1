// Numbered pages: a screen of text for each of the first stocks of Hong Kong, their index, and the overview of the
// market's indices, whose values stand in a template.
#pragma once

#include "clock/Clock.h"
#include "exchange/Model.h"

#include "RvProxy/Feed.h"

namespace house
{
inline constexpr int kFixPageNumber = 1;      // no symbol has a second one
inline constexpr int kOverviewTemplate = 101; // among the information sets

void AddFixPageAttribute(FeedSymbol& symbol);
std::vector<FeedSymbol> ListTextPageSymbols(); // "0005.HK" is the page of "00005.HK"
std::vector<FeedGroup> ListTextPageGroups();
bool HasLivingPage(const CString& id);

FixPage WriteFixPage(const Model& model, const CString& id, Time now);
DataTable WriteOverviewTemplate(const Listing& listing);
} // namespace house
