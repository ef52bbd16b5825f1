/*
 * Decides what a ticker shows next. TakeNewHeadlines puts what is newer than last_ into both
 * queues; PopNext empties waiting_ and refills it from the list or, when that is empty, from
 * history_.
 */
#include "news/store/NewsTickerQueue.h"

void CNewsTickerQueue::TakeNewHeadlines(const CHeadlineRowList& list)
{
    const int known = last_ ? list.FindRow(*last_) : -1;
    // Goes from the oldest new row up to row 0, so that push_front leaves the newest in front:
    // with last_ at row 3 it takes 2, 1, 0. If last_ is not in the list, the whole list counts as
    // new.
    for (int index = (known < 0 ? list.GetCount() : known) - 1; index >= 0; --index) {
        last_ = list.GetRow(index);
        for (std::deque<HeadlinePtr>* const queue : {&waiting_, &history_}) {
            queue->push_front(last_);
            if (queue->size() > kMost) queue->pop_back();
        }
    }
}

HeadlinePtr CNewsTickerQueue::PopNext(const CHeadlineRowList& list)
{
    if (waiting_.empty()) {
        for (int index = 0; index < std::min(list.GetCount(), static_cast<int>(kMost)); ++index)
            waiting_.push_back(list.GetRow(index));
        if (waiting_.empty()) waiting_ = history_;
    }
    if (waiting_.empty()) return nullptr;
    HeadlinePtr next = waiting_.front();
    waiting_.pop_front();
    return next;
}
