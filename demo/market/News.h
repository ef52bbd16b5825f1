// The house market's news. What they tell of prices is true in this market, all else is made up.
#pragma once

#include "clock/Clock.h"
#include "market/Model.h"

#include "RvProxy/RvTypes.h"

namespace house
{
std::vector<NewsProvider> ListNewsProviders();
std::vector<NewsCategory> ListNewsCategories();

// Until that moment. The oldest first.
std::vector<NewsDay> ListNewsDays(const CString& provider, Time now);
std::vector<NewsHeadlineRec> ListNews(const Model& model, const CString& provider, int date, Time now);
std::vector<NewsHeadlineRec> ListStockNews(const Model& model, const CString& id, int until, int days, Time now);
CString WriteArticle(const Model& model, const CString& provider, int date, int sequence);
} // namespace house
