// Intraday charts whose prices are rates: what the market tells as shares of a hundred percent they write in percent.
#pragma once

#include "tick/intraday/TickChartWnd.h"

inline constexpr const char* kNoDate = "--/--/--";
CString WriteRate(const CStockAttr& symbol, int rate); // in percent
CString WriteDataDate(const CStockKey* key);           // of the trading day: "2026/12/24"

// To the page around a chart's pane: the day whose data it shows.
inline constexpr Message<void(const CString& date)> WM_DATADATE{0x5F4};

// A chart that is all of its workspace.
class CTickChartModuleWnd : public CTickChartWnd
{
public:
    void OnInspectMode(bool on) override; // the keyboard follows

protected:
    void OnLButtonDown(Keys keys, CPoint at) override;
};

class CRateChartWnd : public CTickChartModuleWnd
{
public:
    void OnSymbolChanged() override;
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;

protected:
    CString WritePrice(int price, PriceUse use = PriceUse::Trade) const override;
    CString WriteChange(int price, int reference) const override;

private:
    void TellDate();
    CString date_;
};

// The rate of the day's deals for one term, as it moves.
class CTickChartChequeSymbolRateModuleWnd : public CRateChartWnd
{
protected:
    void FillCursorInfo(std::vector<InspectRow>& rows, int subChart, const ChartPoint& point) const override;

private:
    void DrawStatusBanner(CSketchLayer&) const override {}
};

// The rate of all deals so far for one term.
class CTickChartChequeAccRateModuleWnd : public CRateChartWnd
{
};
