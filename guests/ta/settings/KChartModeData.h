// The settings of a K chart pane. Each period has its own overlays and sub-charts.
#pragma once

#include "kySymbol/ListID.h"
#include "kyUtil/Frequency.h"
#include "model/ModeData.h"
#include "ta/settings/KChartRecords.h"

#include <map>

// A chart of the pane: the main chart, or the slot of a sub-chart or of the news row.
inline constexpr int kMainChart = -1;

class CKChartModeData : public CModeData
{
public:
    static constexpr int kWidestLine = 5;
    static constexpr int kMostBlanks = 32;
    static constexpr int kInspectorWidth = 165;
    enum Page { GeneralPage, MainChartPage, OverlayPages, SubChartPage };

    CKChartModeData();

    bool showTitle = true;
    bool lockSymbol = false;
    bool showGrid = true;
    int lineWidth = 1;
    bool symbolRotate = false;
    int symbolCycleTime = 5; // seconds
    bool showSymbolID = true;
    bool showHighLowPrice = false;
    bool fixedInspector = false;
    int inspectorWidth = kInspectorWidth;
    bool showDR = false; // ex-rights marks
    bool showTickSignal = false;
    std::array<bool, 4> showPan = {true, true, true, true}; // by Page: whether the customer may change that

    // These last as long as the pane.
    bool titleExtra = true;
    bool averageStartMarks = true;
    bool overlayAxisMarks = true;
    bool averageAxisMarks = true;

    // --- Periods. A number that is none stands for the day.
    int GetFreq() const { return frequency_; }
    void SetFreq(int frequency);
    KChartPeriod& GetPeriod(int frequency);
    const KChartPeriod& GetPeriod(int frequency) const;
    KChartPeriod& GetPeriod() { return GetPeriod(frequency_); }
    const KChartPeriod& GetPeriod() const { return GetPeriod(frequency_); }

    // --- What all periods share.
    ChartType GetChartType() const; // candles, where there would be no chart at all
    void SetChartType(ChartType type);
    ChartCoord GetCoord() const { return GetPeriod().main.coord; }
    void SetCoord(ChartCoord coord);
    int GetOXParam(int index) const { return GetPeriod(kTick).main.ox[index]; }
    void SetOXParam(int index, int value);
    int GetTLBCount() const { return GetPeriod(kTick).main.lineBreaks; }
    void SetTLB(int count);
    CString GetCompareSymbol() const; // the symbol's benchmark, unless he has chosen another one
    void SetCompareSymbolAll(const CString& symbol);

    // --- The charts of the current period, from top to bottom.
    std::vector<int> GetCharts() const;
    int CountCharts() const { return static_cast<int>(GetCharts().size()); }
    int GetSelectedChart() const; // always one of them
    void SetSelectedChart(int chart) { selected_ = chart; }
    // The selected one is shown alone.
    void MaximizeChart() { isMaximized_ = true; }
    void RestoreCharts() { isMaximized_ = false; }
    bool IsChartMaximized() const { return isMaximized_; }

    // As the customer last had that indicator in the period, or else its defaults.
    IndicatorSetting GetIndicatorSetting(int frequency, int id) const;
    void ApplyIndicatorSetting(int slot, int id); // in the current period
    // Makes room below the selected chart, and answers with the slot, which is hidden yet. None: all are taken.
    std::optional<int> InsertSubChart();

    // --- The width of a bar. False: it stays.
    bool ZoomIn();
    bool ZoomOut();
    void ResetZoom();
    int GetBarWidth() const;
    int GetNullSize(int frequency) const { return frequency == kTick ? tickNullSize_ : nullSize_; }

    bool GetShowDRForFreq(int frequency) const { return showDR && frequency >= kDay && frequency <= kYear; }
    void NameWatchList();

    // --- The period and the charts of all periods, as a named set keeps them.
    void SaveStyle(CAttrSet& element) const;
    bool LoadStyle(CAttrSet& element);
    void TakeStyle(const CKChartModeData& style);
    // In all periods, with their parameters. Which of them are shown is one click each, and does not count.
    bool HasIndicatorsOf(const CKChartModeData& other) const;

    void CopyFrom(const CModeData& source) override { *this = static_cast<const CKChartModeData&>(source); }
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;
    void ApplyDefaultFonts() override;
    void ResetFonts() override;
    void ApplyUserFlags() override;
    void SetParamHead(const CString& text) override; // "symbol|list", or one of both
    void SetParamTail(const CString& text) override; // "M_1_2,S0_1004_12_26_9_0_text,N"
    bool GetSymbol(CString& symbol) const override;
    const CString& GetSymbolID() const { return symbol_; }
    bool SetSymbol(const CString& symbol, Symbol how) override;
    bool AcceptsSymbol(const CString& symbol) const override;
    void CheckSymbol() override;
    bool IsSymbolLocked() const override { return lockSymbol; }
    const CListID* GetListID() const override { return &list_; }
    void SetListID(const CListID& list) override { list_ = list; }
    bool UsesSymbolList() const override { return true; }
    bool AcceptsListType(int) const override { return true; }
    int GetFrequency() const override { return frequency_; }

private:
    enum class Origin { Page, Set };
    void LoadPeriods(const CAttrSet& element, int version, Origin origin = Origin::Page);

    CString symbol_;
    CString pageSymbol_; // as it was loaded
    CListID list_;
    int frequency_ = kDay;
    int zoom_;
    int nullSize_ = 3;
    int tickNullSize_ = 3;
    std::map<int, KChartPeriod> periods_;

    int selected_ = kMainChart;
    bool isMaximized_ = false;
    std::map<std::pair<int, int>, IndicatorSetting> replaced_; // by period and id
};
