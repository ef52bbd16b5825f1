// Divides a pane among windows of several classes, such as headlines above an article.
#pragma once

#include "draw/SplitWnd.h"

class CPaneSplitWnd : public CKYSplitWnd
{
public:
    CPaneSplitWnd();
    ~CPaneSplitWnd() override;

    using CKYSplitWnd::GetArea; // as the customer has dragged it

protected:
    COLORREF GetTrackerColor() const override;
    void OnEraseBkgnd(CDC& dc) override;
    void OnDestroy() override { SetCells({}, {}); }

private:
    void OnColorsChanged() { Invalidate(); }
};
