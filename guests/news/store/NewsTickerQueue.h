// What a ticker shows next: new headlines first, and then the last ten again and again.
#pragma once

#include "news/store/HeadlineRowList.h"

#include <deque>

class CNewsTickerQueue
{
public:
    static constexpr std::size_t kMost = 10;

    void TakeNewHeadlines(const CHeadlineRowList& list);
    HeadlinePtr PopNext(const CHeadlineRowList& list); // null: there has never been one
    void Reset() { *this = {}; }

private:
    std::deque<HeadlinePtr> waiting_;
    std::deque<HeadlinePtr> history_;
    HeadlinePtr last_; // the newest one that was taken
};
