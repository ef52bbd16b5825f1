// The page of the single deals in short-term bills ("module://19"): the list, below the customer's choices among them.
#pragma once

#include "tick/bills/DealFilterBar.h"
#include "tick/bills/DealPage.h"
#include "tick/bills/PaneModuleWnd.h"
#include "ui/Timer.h"

class CTickTSModuleWnd;

class CTickPaneTSModuleWnd : public CModulePaneWnd
{
public:
    ~CTickPaneTSModuleWnd() override { DestroyWindow(); }

    void OnInitialUpdate() override;
    void OnFontChanged() override;
    CTickTSModuleWnd& GetList() const;
    DUDChequeRateDetailHtmlWnd& GetChoices() { return choices_; }
    void ChooseDealKind(int kind); // 0: all

protected:
    std::string_view GetChildViewClass(int kind) const override;
    void Layout() override;
    bool OnCreate() override;

private:
    void RefreshDataDate();
    void FollowPage();

    DUDChequeRateDetailHtmlWnd choices_;
    CTickChartTSSelectWnd filters_; // while the page cannot be reached
    CTimer clock_{this, &CTickPaneTSModuleWnd::FollowPage};
};

class CTickTSBaseModuleWnd : public CPaneModuleWnd
{
public:
    CTickTSBaseModuleWnd();
    ~CTickTSBaseModuleWnd() override { DestroyWindow(); }

    void InitialUpdate() override;
    CTickPaneTSModuleWnd& GetPane() const override { return pane_; }
    CString GetViewState() const override; // the filter of the list

private:
    mutable CTickPaneTSModuleWnd pane_;
};
