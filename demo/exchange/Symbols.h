// The house market's tables: what is listed, in which groups, and what the program keeps beside the quotes.
#pragma once

#include "exchange/Model.h"

#include "RvProxy/Feed.h"

namespace house
{
int MultiplierOf(std::string_view product); // of futures and options: dollars for a point
int UnitsOf(const Security& security);      // of one lot: its shares, or the dollars for a point
int VolumeUnitOf(const Security& security); // by which the program multiplies what it shows of its volumes

std::vector<ExchangeInfo> ListExchanges();
std::vector<SpreadRule> ListSpreadRules();
std::vector<FeedSymbol> ListSymbols(const Model& model, int exchange);
std::vector<FeedGroup> ListGroups(const Listing& listing);

DataTable GetInfoSet(const Listing& listing, int set);
DataTable GetDataSet(const Model& model, int security, int set, const CString& key);
} // namespace house
