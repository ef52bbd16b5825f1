// The intraday chart of a stock's odd lots, with their quote above it. The customer chooses at its button what else it
// shows: the line of whole lots, how far the two are apart, the extremes, and the scale.
#pragma once

#include "draw/QuoteCell.h"
#include "kyUI/Buttons.h"
#include "tick/intraday/TickChartWnd.h"
#include "tick/pane/TickModeData.h"

class COddTickChart : public CTickChartWnd
{
public:
    COddTickChart();

    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnSettingsChanged() override;
    void OnColorSetChanged() override;

    CRect GetHeaderRect() const override;             // empty without odd lots
    std::vector<int> FitHeaderFields(int room) const; // the most important ones, in the order of the quote
    CString FormatValue(int subChart, double value) const override;
    std::vector<InspectRow> GetToolExtent(int subChart, const ChartPoint& point) const override;

protected:
    TickChartOptions GetOptions() const override;
    std::shared_ptr<CTickSource> CreateSource(const CString& symbol) const override;
    void SubscribeStreams(CStockKey& key) const override;
    std::vector<DealMark> LoadDealMarks() const override { return {}; }
    std::vector<SessionHours> InitSessions() const override;
    PriceRange GetShownPriceRange(const SlotAxis& slots) const override;
    CString WriteVolume(int field, double volume) const override;
    int ToolIndexToTickIndex(int trade) const override;

    CRect GetChartRoom() const override;
    void DrawHeader(CDC& dc) const override;
    void DoDrawOddPriceData(CSketchLayer& layer) const override;
    void FillCursorInfo(std::vector<InspectRow>& rows, int subChart, const ChartPoint& point) const override;
    bool DrawUnsupportedNotice(CDC& dc) override;

    bool OnCreate() override;
    void OnSize(CSize size) override;

private:
    bool HasOddLots() const;
    int GetButtonSize() const;
    void PlaceOptionButton();
    QuoteValue GetHeaderValue(int field) const;
    int GetHeaderWidth(int field) const;
    void FillBenchmarkCursorInfo(std::vector<InspectRow>& rows, int trade) const;

    void OnOptionButton();
    void Flip(bool TickViewOptions::*option);
    void FlipScale();
    void OnOptionChanged();

    CKYIconButton optionButton_;
};
