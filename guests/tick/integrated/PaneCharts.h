// The two small charts of a symbol at one glance: the line of the day, and candles of days.
#pragma once

#include "ta/charts/TAChartOf.h"
#include "tick/hosted/MQChartOf.h"
#include "tick/intraday/TickChartWnd.h"

// Looks as the customer has his chart of the day, without all that surrounds the line there.
class CPaneChartWnd : public CMQChartOf<CTickChartWnd>
{
public:
    CPaneChartWnd();
    ~CPaneChartWnd() override;

    void OnShowView(bool shown) override;
    void OnSettingsChanged() override;
    void OnChartOptionsChanged() override;
    CTickModeData* GetPaneModeData() const override { return settings_.get(); }

protected:
    std::vector<DealMark> LoadDealMarks() const override { return {}; }
    void DoDrawMinutePriceData(CSketchLayer& layer) const override;

private:
    void FollowSettings();

    const std::unique_ptr<CTickModeData> settings_;
};

class CPaneKWnd : public CMQChartOf<CTAChartOf<CTickChildWnd>>
{
public:
    void OnShowView(bool shown) override;
    void OnSymbolChanged() override { LoadData(); }
    void OnDataReload() override { LoadData(); }
    void OnSettingsChanged() override { CalcLayout(); }
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;
    void OnPaneActivate(bool active) override { OnShowView(active); }

protected:
    void OnSize(CSize) override { CalcLayout(); }
    void OnPaintDraw(CDC& dc) override;

private:
    void LoadData();
    void CalcLayout();
};
