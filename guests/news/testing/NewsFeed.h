// A source of news that a test writes.
#pragma once

#include "RvProxy/testing/TestFeed.h"

struct NewsFeed : TestFeed {
    std::vector<NewsProvider> providers;
    std::map<std::pair<CString, int>, std::vector<NewsHeadlineRec>> news; // by provider and date
    CString article;

    // As if the provider had written it just now.
    void Publish(const NewsHeadlineRec& headline)
    {
        news[{headline.provider, headline.date}].push_back(headline);
        GetReceiver().OnNews(headline);
    }

    std::vector<NewsProvider> GetNewsProviders() override { return providers; }
    std::vector<NewsDay> GetNewsDays(const CString& provider) override
    {
        std::vector<NewsDay> offered;
        for (const auto& [day, headlines] : news)
            if (day.first == provider) offered.push_back({provider, day.second, static_cast<int>(headlines.size())});
        return offered;
    }
    std::vector<NewsHeadlineRec> GetNews(const CString& provider, int date) override { return news[{provider, date}]; }
    CString GetArticle(const CString&, int, int) override { return article; }
};
