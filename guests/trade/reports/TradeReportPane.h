// The bar of reports of a main window, docked at any side or floating: the day's orders, with their fills beside them,
// below them or within them.
#pragma once

#include "trade/reports/TradeReportCore.h"
#include "trade/reports/TradeReportModeData.h"

class CTradeReportPane : public CTradeReportCore
{
public:
    CTradeReportPane();
    ~CTradeReportPane() override;

    const CTradeReportModeData& GetModeData() const { return settings_; }
    bool PreTranslateMessage(const Msg& msg) override;

protected:
    ReportLayout GetReportLayout() const override;
    void SwitchStyle() override;
    double GetSplitRatio() const override { return settings_.GetRatio(settings_.GetLayout()); }
    void SetSplitRatio(double ratio) override { settings_.SetRatio(settings_.GetLayout(), ratio); }
    std::vector<BarItem> BuildControlRows() override;

    bool OnCreate() override;
    void OnSize(CSize size) override;
    void OnLButtonUp(Keys keys, CPoint at) override;
    void OnContextMenu(CPoint onScreen) override;

private:
    bool IsUpright() const; // docked at the left or the right
    CSettingsKey GetSettings() const;
    OrderArray CollectOpen() const;
    void DeleteAll();

    CTradeReportModeData settings_;
    CButton deleteAll_;
};
