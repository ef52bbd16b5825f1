// The part of all headlines that one window shows.
#pragma once

#include "news/store/HeadlineRowList.h"

#include "core/Text.h"

#include <optional>

class CNewsCage;
class CStockList;

// A headline passes with any of the ids. None: this says nothing.
struct CNewsFilterInfo {
    using Ids = std::optional<std::vector<CString>>;
    Ids providers;
    Ids categories;
    Ids symbols;
    int firstDate = 0;

    bool Matches(const NewsHeadlineRec& headline) const;
};

// The ids under which the news of a symbol is filed.
std::vector<CString> GetNewsIds(const CString& symbol);
std::vector<CString> GetNewsIds(const CStockList& symbols);

class CNewsHeadlineList : public CHeadlineRowList
{
public:
    static constexpr int kAll = -1;
    void Build(std::span<const HeadlinePtr> headlines, CNewsFilterInfo filter, int limit = kAll);
};
