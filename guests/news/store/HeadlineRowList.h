// Headlines as a window lists them: the newest first, each once.
#pragma once

#include "RvProxy/RvTypes.h"

#include <memory>
#include <span>

using HeadlinePtr = std::shared_ptr<const NewsHeadlineRec>;

// The order of all lists. Equal: it is the same headline.
bool IsNewer(const NewsHeadlineRec& first, const NewsHeadlineRec& second);
bool IsSame(const HeadlinePtr& first, const HeadlinePtr& second); // whichever records tell it; null is none

// "12/24 09:30"; a provider may leave out the time of day.
CString FormatNewsTime(const NewsHeadlineRec& headline);

class CHeadlineRowList
{
public:
    int GetCount() const { return static_cast<int>(rows_.size()); }
    HeadlinePtr GetRow(int index) const;                // null outside the list
    int FindRow(const NewsHeadlineRec& headline) const; // -1: it is not there

    // In any order; those that are there already change nothing.
    void AddHeadlines(std::span<const HeadlinePtr> headlines);
    void AddStockNews(const std::vector<NewsHeadlineRec>& headlines);

    friend bool operator==(const CHeadlineRowList& first, const CHeadlineRowList& second);

protected:
    std::vector<HeadlinePtr> rows_;
};
