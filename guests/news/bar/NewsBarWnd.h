// The newest headlines that the customer wants, along the lower edge of a main window.
#pragma once

#include "news/bar/NewsBarModeData.h"
#include "news/list/HeadlineView.h"
#include "news/store/NewsCage.h"

class CNewsBarWnd : public CWnd
{
public:
    static constexpr int kMost = 10; // headlines

    CNewsBarWnd();
    ~CNewsBarWnd() override;

    void SetSettings(const CNewsBarModeData& settings);
    int GetBarHeight() const; // as its settings want it
    CHeadlineView& GetView() { return view_; }

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { view_.MoveWindow(GetClientRect()); }
    void OnSetFocus() override { view_.SetFocus(); }
    void OnContextMenu(CPoint onScreen) override;

private:
    void Refresh();
    void OnReload() { cage_->Reload({}); }
    void OnFontChanged();

    CNewsBarModeData settings_;
    std::shared_ptr<CNewsCage> cage_; // while it is there
    CHeadlineView view_{CHeadlineView::Mark::None};
};
