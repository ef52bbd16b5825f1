// The pane of the leading indicators: the day of an index, and beside it what the indicator has told since the index's
// newest entry. The indices of mainland China have one chart with a leading line.
#pragma once

#include "chart/TimeAxis.h"
#include "chart/ValueScale.h"
#include "kyStock/StockkeyPool.h"
#include "market/leading/AdvScale.h"
#include "market/pane/OverviewPaneWnd.h"
#include "model/MarketModeData.h"
#include "resources/colors/Schemes.h"

class CAdvPaneWnd : public COverviewPaneWnd
{
public:
    // Values above, volumes below or behind them. Without room it is empty.
    struct Chart {
        CRect area;
        AdvScale scale;
        ValueScale values;
        ValueScale volumes; // empty: there are none
    };

    CAdvPaneWnd();

    const AdvSeries& GetSeries() const { return series_; }
    const std::vector<AdvRecord>& GetRecords() const { return CAdvHistory::Of(GetAdvModeData().advID).GetRecords(); }
    const Chart& GetIndexChart() const { return index_; }
    CString GetTitle(Title title) const override;

protected:
    void Subscribe() override;
    void Unsubscribe() override;
    void OnNews(const RvNotify& notify) override;
    bool* GetShowTitle() const override { return &GetAdvModeData().showTitle; }
    void Layout() override;
    void DrawBody(CDC& dc) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    enum class Side { Left, Right }; // of a chart, where its labels stand

    CAdvModeData& GetAdvModeData() const;
    const AdvChoice& GetChoice() const { return GetAdvChoice(GetAdvModeData().advID); }
    const CStockKey* GetIndexKey() const;
    const CStockKey* GetIndicatorKey() const;
    bool ShowsIndex() const;
    void LoadIndex();
    bool HasEnded() const; // the index's day

    // --- Where things lie (AdvLayout.cpp).
    int GetTitleHeight() const;
    void LayoutScales(int height);
    void PlaceChart(Chart& chart, const CRect& area) const;
    int MeasureLabels(const Chart& chart, Side side) const;
    int RecordToX(int record) const;
    std::vector<CPoint> GetIndexLine(const AdvLine& line) const;
    std::vector<CPoint> GetIndicatorLine(std::size_t line) const;

    // --- Painting (AdvDrawing.cpp).
    CString FormatValue(double value, Side side) const; // on an axis
    CString FormatVolume(double value) const;
    AdvRecord GetNewestRecord() const; // without a time before there is any
    void DrawTitle(CDC& dc) const;
    void DrawChart(CDC& dc, const Chart& chart, Side side) const;
    void DrawValueGrid(CDC& dc, const Chart& chart, Side side) const;
    void DrawVolumeGrid(CDC& dc, const Chart& chart, Side side) const;
    void DrawTimeAxis(CDC& dc) const;
    void DrawLine(CDC& dc, const std::vector<CPoint>& points, color::Slot slot, int width) const;
    void DrawIndexSeries(CDC& dc) const;
    void DrawMinuteSeries(CDC& dc) const;
    void DrawIndicatorSeries(CDC& dc) const;

    // --- What is under the mouse (AdvTips.cpp).
    std::optional<ToolTip> FindIndexTip(CPoint at) const;
    std::optional<ToolTip> FindIndicatorTip(CPoint at) const;
    CString WriteTip(int time, std::size_t line, double value) const;
    CString WriteVolumeTip(int time, double value, int decimals) const;

    CStockkeyPoolMgr pool_;
    AdvSeries series_;
    CTimeAxis axis_;
    Chart index_;
    Chart indicator_;
};
