// The headlines of a news pane, under a line that says which ones these are.
#pragma once

#include "news/list/HeadlineView.h"

class CNewsModeData;
class CNewsPaneWnd;

class CNewsTitleWnd : public CHeadlineView
{
public:
    explicit CNewsTitleWnd(CNewsPaneWnd& pane) : pane_(pane) {}

    void ApplySettings(const CNewsModeData& settings);
    void AppendRowsHtml(CString& page) const; // the line and the headlines in sight
    void OnKeyDown(Key key) override;

protected:
    void OnOpenHeadline(const HeadlinePtr& headline, How how) override;
    void OnSelectHeadline() override;
    int GetHeaderHeight() const override;
    void DrawHeader(CDC& dc) const override;

private:
    CNewsPaneWnd& pane_;
    CString header_; // empty: there is none
    HeadlinePtr opened_;
};
