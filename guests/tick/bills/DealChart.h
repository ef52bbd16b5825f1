// The rate of all deals in short-term bills that the page's choices let through, minute by minute.
#pragma once

#include "tick/bills/RateCharts.h"

class CDealFilter;
class CDealSource;

class CTickChartChequeRateModuleWnd : public CRateChartWnd
{
public:
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;
    CRect GetHeaderRect() const override; // empty where it has no room

protected:
    std::shared_ptr<CTickSource> CreateSource(const CString& symbol) const override;
    std::vector<SessionHours> InitSessions() const override;
    CRect GetChartRoom() const override;
    void DrawHeader(CDC& dc) const override;
    void DoDrawMinutePriceData(CSketchLayer& layer) const override;
    CString WriteChange(int price, int reference) const override;
    CString WritePreviousClose() const override { return {}; } // its changes are reckoned from the day itself
    void FillCursorInfo(std::vector<InspectRow>& rows, int subChart, const ChartPoint& point) const override;

private:
    int GetTitleHeight() const;
    void DrawStatusBanner(CSketchLayer&) const override {}

    mutable std::shared_ptr<CDealSource> source_; // of its symbol
};
