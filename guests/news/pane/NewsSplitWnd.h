// Headlines above the article, or one of them alone.
#pragma once

#include "news/pane/NewsDetailWnd.h"
#include "news/pane/NewsTitleWnd.h"
#include "panes/PaneSplitWnd.h"

class CNewsModeData;

class CNewsSplitWnd : public CPaneSplitWnd
{
public:
    explicit CNewsSplitWnd(CNewsPaneWnd& pane) : pane_(pane), title_(pane), detail_(pane) {}
    ~CNewsSplitWnd() override;

    void ShowParts(const CNewsModeData& settings);
    CNewsTitleWnd& GetTitleWnd() { return title_; }
    CNewsDetailWnd& GetDetailWnd() { return detail_; }

protected:
    bool OnCreate() override;
    void OnBarMoved(const CArea& former) override;

private:
    // Not owned: the pane has to outlive this window, whose title part keeps the same reference.
    CNewsPaneWnd& pane_;
    // Both parts are members, so they are built after pane_ and go with this window, detail_
    // before title_.
    CNewsTitleWnd title_;
    CNewsDetailWnd detail_;
};
