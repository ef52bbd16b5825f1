// An intraday chart without the program around it, on a market whose trades a test writes.
#pragma once

#include "RvProxy/testing/MarketHost.h"
#include "tick/intraday/TickChartWnd.h"
#include "tick/pane/TickModeData.h"

class CLoneChart : public CTickChartWnd
{
public:
    static constexpr const char* kStock = "2330.TW";    // from 9:00 to 13:30, at 100.00 within limits of a tenth
    static constexpr const char* kOther = "2317.TW";    // the same
    static constexpr const char* kOptions = "TXO00.TF"; // all series of an index, with the same hours
    static constexpr const char* kTimeless = "0000.TW";
    static constexpr int kOpening = 9 * 3600;

    explicit CLoneChart(CSize size = {900, 500});
    ~CLoneChart() override;

    void Show(const CString& symbol); // returns at once
    void AddBusyDay(const CString& symbol, int trades, int until = 13 * 3600 + 25 * 60);
    void AwaitTrades(int count); // until they are in its buckets, and painted
    void Change(const std::function<void(CTickModeData&)>& edit);

    bool IsOwnerReady() const override { return true; }
    CStockKey* GetCurrentStockAttr() const override { return key_.get(); }
    CTickModeData* GetPaneModeData() const override { return settings_.get(); }

    MarketHost market;
    std::vector<DealMark> deals;

private:
    std::vector<DealMark> LoadDealMarks() const override { return deals; }

    const std::unique_ptr<CTickModeData> settings_ = std::make_unique<CTickModeData>();
    std::unique_ptr<CStockKey> key_;
};
