// Divides a pane among windows of several classes, such as headlines above an article.
#pragma once

#include "draw/SplitWnd.h"

class CPaneSplitWnd : public CKYSplitWnd
{
public:
    CPaneSplitWnd();
    ~CPaneSplitWnd() override;

    // One class with a record for each cell; the windows have the ids from 1 on, and take the place of the former ones.
    // False: one could not be made, and nothing changed.
    bool CreatePanes(const CArea& area, const std::vector<std::string_view>& classes);
    using CKYSplitWnd::GetArea; // as the customer has dragged it
    using CKYSplitWnd::GetCells;

protected:
    COLORREF GetTrackerColor() const override;
    void OnEraseBkgnd(CDC& dc) override;
    void OnDestroy() override { SetCells({}, {}); }

private:
    void OnColorsChanged() { Invalidate(); }
};
