#pragma once

#include "kySymbol/ListID.h"
#include "news/store/NewsSettings.h"

class CNewsModeData : public CNewsSettings
{
public:
    // Pages store these numbers.
    enum Type : int { Headlines = 1, HeadlinesAndArticle = 2, Ticker = 3, ArticleAlone = 4 };
    enum Speed : int { Fast = 1, Medium = 2, Slow = 3 };

    int type = Headlines;
    bool showDetailWnd = false; // the article below the headlines
    int speed = Medium;
    bool showTitle = true;
    bool filterSymbol = false; // only news of the list
    CListID watchList;

    bool WantsNewsOf(const CNewsModeData& other) const; // the same headlines, however they are shown
    bool HasHeadlines() const { return type == Headlines || type == HeadlinesAndArticle; }
    bool HasArticle() const { return type == ArticleAlone || (type == HeadlinesAndArticle && showDetailWnd); }
    int GetLayout() const { return type; }
    void SetLayout(int layout);

    // As heights or as shares: only their proportion counts.
    std::pair<int, int> GetSplitSizes() const;
    void SetSplitSizes(int top, int down) { topSize_ = top, downSize_ = down; }

    void CopyFrom(const CModeData& source) override { *this = static_cast<const CNewsModeData&>(source); }
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;
    void ResetFonts() override;
    void ApplyUserFlags() override;
    void SetParamHead(const CString& text) override; // a provider's code, or "ALL"

    const CListID* GetListID() const override { return &watchList; }
    void SetListID(const CListID& list) override { watchList = list; }
    bool UsesSymbolList() const override { return true; }

private:
    int topSize_ = 1;
    int downSize_ = 1;
};
