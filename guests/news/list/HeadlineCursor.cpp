/*
 * Keeps the selection and the top row within a list that changes underneath. FollowRows finds both
 * again by headline, not by index; the other moves end in ScrollTo, which sets the limits, or in
 * ShowNewest, which returns to row 0.
 */
#include "news/list/HeadlineCursor.h"

#include <algorithm>

void CHeadlineCursor::SetPage(int rows)
{
    page_ = rows;
    ScrollTo(top_);
}

void CHeadlineCursor::FollowRows(const CHeadlineRowList& former, const CHeadlineRowList& now)
{
    const auto findNow = [&](int index) {
        const HeadlinePtr headline = former.GetRow(index);
        return headline ? now.FindRow(*headline) : -1;
    };
    count_ = now.GetCount();
    selected_ = hasChosen_ ? findNow(selected_) : 0;
    if (selected_ < 0) hasChosen_ = false; // it is gone
    selected_ = std::max(selected_, 0);
    // At the top it stays there, so that new headlines come into view. If the top headline is
    // gone, the -1 becomes 0.
    ScrollTo(top_ > 0 ? findNow(top_) : 0);
}

void CHeadlineCursor::Select(int index)
{
    if (count_ == 0) return;
    selected_ = std::clamp(index, 0, count_ - 1);
    hasChosen_ = true;
    // Scrolls as little as needed: with a page of 5 and top 2, index 9 gives top 5, and rows 5 to
    // 9 show.
    ScrollTo(std::clamp(top_, selected_ - std::max(page_, 1) + 1, selected_));
}

void CHeadlineCursor::Move(Step step)
{
    const int page = std::max(page_, 1);
    switch (step) {
    case Step::Up: return Select(selected_ - 1);
    case Step::Down: return Select(selected_ + 1);
    // Scrolling first keeps the chosen row at its height in the view.
    case Step::PageUp: ScrollTo(top_ - page); return Select(selected_ - page);
    case Step::PageDown: ScrollTo(top_ + page); return Select(selected_ + page);
    case Step::First: return Select(0);
    case Step::Last: return Select(count_ - 1);
    }
}

void CHeadlineCursor::ScrollTo(int top) { top_ = std::clamp(top, 0, std::max(count_ - page_, 0)); }

void CHeadlineCursor::ShowNewest()
{
    hasChosen_ = false;
    selected_ = top_ = 0;
}
