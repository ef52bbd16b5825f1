// The house market's news. What they tell of prices is true in this market, all else is made up.
#pragma once

#include "clock/Clock.h"
#include "exchange/Model.h"

#include "RvProxy/RvTypes.h"

namespace house
{
std::vector<NewsProvider> ListNewsProviders();
std::vector<NewsCategory> ListNewsCategories(); // each after its parent

// Until that moment. The oldest first. A provider lists the last ten trading days; what is older is only found by its
// symbol.
std::vector<NewsDay> ListNewsDays(const CString& provider, Time now);
std::vector<NewsHeadlineRec> ListNews(const Model& model, const CString& provider, int date, Time now);
std::vector<NewsHeadlineRec> ListStockNews(const Model& model, const CString& id, int until, int days, Time now);
CString WriteArticle(const Model& model, const CString& provider, int date, int sequence);
} // namespace house
