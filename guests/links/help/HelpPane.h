// The docking pane beside the pages of a main window. Web pages bring it with their menu; beside other pages it stands
// if the customer wants it there.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "frame/FramePart.h"
#include "links/help/HelpDlg.h"
#include "ui/Docking.h"

class RvNotify;

class CZelkHelpPaneManager : public CXTPDockingPaneManager
{
public:
    static constexpr int kPane = 6704;

    explicit CZelkHelpPaneManager(CWnd& frame);
    ~CZelkHelpPaneManager() override;

    bool Install(CWnd& frame);
    CHelpDlg& GetContent() { return content_; }
    bool IsOpen() const;
    void Open(bool open);
    void Collapse(bool collapse); // to the width of the arrow
    void LetFloat();

private:
    CHelpDlg content_;
    int width_;
};

class CFrameHelp : public CFramePart
{
public:
    explicit CFrameHelp(CMainFrame& frame);
    ~CFrameHelp() override;

    bool OnFrameCreate() override { return panes_.Install(GetWindow()); }
    void BeginSession() override;
    void EndSession() override { panes_.Open(false); }

    CZelkHelpPaneManager& GetPanes() { return panes_; }

private:
    CWnd& GetWindow() const;
    void KeepChoices(bool isWantedOnPages, HelpTab pageTab);
    void ShowForDocument();
    void OnChildActivated(int) { ShowForDocument(); }
    void Toggle();
    bool IsOffered() const;
    bool OnPaneAction(CXTPDockingPane& pane, PaneAction action);
    void OnChosen(const HelpNode& node);
    void OnTabChosen(HelpTab tab);
    void OnFolded(bool folded) { panes_.Collapse(folded); }
    void OnKysNews(const KYSNotify& notify);
    int OnRvNotify(const RvNotify& notify);

    CMainFrame& frame_;
    CZelkHelpPaneManager panes_;
    HelpTab pageTab_ = HelpTab::Products;
    bool isWantedOnPages_ = false;
};
