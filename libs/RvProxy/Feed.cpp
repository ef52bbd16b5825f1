// What a feed need not have.
#include "RvProxy/Feed.h"

// Gives the optional operations of a feed a default: requests for alert lists are ignored, and
// questions get an empty answer, which callers take as "there is none". A feed therefore overrides
// only what it can supply. Exchanges, symbols, spread rules, days and minutes have no default
// here, nor do connecting and subscribing to quotes and series; each feed must bring those itself.
void IFeed::AddAlertList(const CString&) {}
void IFeed::RemoveAlertList(const CString&) {}
std::vector<FeedGroup> IFeed::GetGroups() { return {}; }
std::vector<KYHistData> IFeed::GetAdjustedDays(const CString&, int) { return {}; }
Fields IFeed::GetDayQuote(const CString&, int) { return {}; }
Ticks IFeed::GetDayTicks(const CString&, int, int) { return {}; }
std::vector<TAData> IFeed::GetIndicator(const CString&, int, int, const CString&) { return {}; }
DataTable IFeed::GetInfoSet(int) { return {}; }
DataTable IFeed::GetDataSet(const CString&, int, const CString&) { return {}; }
FixPage IFeed::GetFixPage(const CString&, int) { return {}; }
CString IFeed::GetHtmlData(const CString&, const CString&, const CString&) { return {}; }
std::vector<NewsProvider> IFeed::GetNewsProviders() { return {}; }
std::vector<NewsCategory> IFeed::GetNewsCategories() { return {}; }
std::vector<NewsDay> IFeed::GetNewsDays(const CString&) { return {}; }
std::vector<NewsHeadlineRec> IFeed::GetNews(const CString&, int) { return {}; }
std::vector<NewsHeadlineRec> IFeed::GetStockNews(const CString&, int, int) { return {}; }
CString IFeed::GetArticle(const CString&, int, int) { return {}; }
