// A view that is made of other views, and hands on to those that are seen what its own pane tells it.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "tick/views/TickChildWnd.h"

class CTickGroupWnd : public CTickChildWnd
{
public:
    CTickGroupWnd();

    virtual std::vector<CTickChildWnd*> GetShownViews() = 0;

    void OnSymbolChanged() override;
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;
    void OnDataReload() override;
    void OnSettingsChanged() override;
    void OnChartOptionsChanged() override;
    void OnResumeUpdate() override;
    void OnPaneActivate(bool active) override;

private:
    void OnKysNews(const KYSNotify& notify);
};
