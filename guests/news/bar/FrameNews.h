// What news there is in every main window, whatever page it shows: the bar along its lower edge, and the window in
// which articles are read.
#pragma once

#include "bars/BottomBarHost.h"
#include "frame/FramePart.h"
#include "news/article/NewsContentDlg.h"
#include "news/bar/NewsBarWnd.h"

class CNewsBarHost : public CBottomBarHost
{
};

class CFrameNews : public CFramePart
{
public:
    explicit CFrameNews(CMainFrame& frame);
    ~CFrameNews() override;

    void BeginSession() override;
    void EndSession() override;

    CNewsContentDlg& GetHtmlContentBar() { return article_; }
    CNewsBarWnd* GetNewsBar() const { return bar_.get(); } // null until it was first shown
    void ApplySettings();                                  // to that bar

private:
    void ShowNewsBar(bool show);
    void ToggleNewsBar();
    void EditSettings();

    CMainFrame& frame_;
    CNewsContentDlg article_;
    std::unique_ptr<CNewsBarWnd> bar_;
    CNewsBarHost host_;
    CNewsBarModeData settings_;
    bool showsNewsBar_ = false;
};
