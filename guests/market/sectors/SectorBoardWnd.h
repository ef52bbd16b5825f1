// The sectors as a table, and below it or in it the chart that compares them, with the tabs of that chart.
#pragma once

#include "market/sectors/SectorBarChartWnd.h"
#include "market/sectors/SectorChartTabCtrl.h"
#include "market/sectors/SectorGridWnd.h"
#include "ui/Timer.h"

class CSectorBoardWnd : public CWnd
{
public:
    explicit CSectorBoardWnd(CSectorPaneWnd& pane);
    ~CSectorBoardWnd() override;

    CSectorGridWnd& GetTable() const { return *table_; }
    CSectorBarChartWnd& GetChart() const { return *chart_; }

    void FollowSettings();
    void OnRowsChanged();
    void OnOrderChanged();
    void OnTypeChanged();
    void OnActiveSectorChanged();

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { Layout(); }
    void OnPaint() override;

private:
    void OnTabChosen(int tab);
    void OnRotate(bool rotates);
    void Layout();
    void ShowNextType();

    CSectorPaneWnd& pane_;
    const std::unique_ptr<CSectorGridWnd> table_;
    const std::unique_ptr<CSectorBarChartWnd> chart_;
    CSectorChartTabCtrl tabs_;
    CTimer turn_{this, &CSectorBoardWnd::ShowNextType};
};
