// Which headline of a list is chosen, and which stands at the top of the view. Until the customer chooses one, it is
// always the newest. What he has chosen stays chosen, and where he has scrolled to he stays, whatever comes in.
#pragma once

#include "news/store/HeadlineRowList.h"

class CHeadlineCursor
{
public:
    // As indexes; 0 in an empty list.
    int GetSelected() const { return selected_; }
    int GetTop() const { return top_; }
    int GetPage() const { return page_; }
    int GetCount() const { return count_; }

    void SetPage(int rows); // that fit into the view
    void FollowRows(const CHeadlineRowList& former, const CHeadlineRowList& now);

    void Select(int index); // and brings it into view
    enum class Step { Up, Down, PageUp, PageDown, First, Last };
    void Move(Step step);
    void ScrollTo(int top);
    void ShowNewest(); // and stays with the newest

private:
    int count_ = 0;
    int page_ = 0;
    int selected_ = 0;
    int top_ = 0;
    bool hasChosen_ = false;
};
