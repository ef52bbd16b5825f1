// The analysis of one symbol in one period: all its bars, and the indicators over them. It subscribes what it needs and
// follows the market; a trade costs what the last bars cost, however long the history is. CTAPlot shows it.
#pragma once

#include "kyStock/StockKey.h"
#include "ta/analysis/KBarSeries.h"
#include "ta/indicators/TAIndicator.h"
#include "ta/settings/KChartRecords.h"

class CTADataBuffer;

class CTAObj
{
public:
    CTAObj();
    ~CTAObj();

    // With what is at hand; the rest comes by OnRvDataNotify. With line breaks, the bars are the lines of a three-line
    // break chart of that many lines. The indicators stay.
    void LoadHistory(const CString& symbol, int frequency, int lineBreaks = 0);
    // The overlays that are switched on, and the sub-charts that are shown.
    void CreateIndicators(const KChartPeriod& period);
    void RemoveAllIndicators();
    void Clear(); // subscribes nothing any more

    // What a notification has done. New bars are among the values.
    enum class Change { None, NewestBar, Values, Reloaded };
    Change OnRvDataNotify(const RvNotify& notify);
    Change InstantDataUpdate();

    // Lines that add up do so from the beginning of this bar's year.
    void SetFirstShown(int bar);

    const CTAStockKey& GetKey() const { return key_; }
    int GetFrequency() const { return frequency_; }
    bool HasTimes() const; // its bars are shorter than a day
    const BarUnits& GetUnits() const { return units_; }
    bool IsHistoryComing() const;
    bool IsLoading() const { return GetBarCount() <= 1 && IsHistoryComing(); } // so far there is at most today
    int GetBarCount() const { return GetSeries().GetCount(); }
    KBars GetBars() const { return GetSeries().GetBars(); }
    int FindBarByDate(int date, int time) const { return GetSeries().Find(date, time); }
    const CKBarSeries& GetPeriodBars() const { return series_; } // also with line breaks

    const std::vector<CTAIndicator>& GetOverlays() const { return overlays_; }
    const CTAIndicator* GetSubChart(int slot) const; // null: not shown
    CString GetSubChartTitle(int slot) const;
    const CTADataBuffer* GetSubChartData(int slot) const; // null: the bars are enough

    // Texts as titles and inspectors show them.
    CString FormatPrice(double price) const;
    CString FormatVolume(const CKBar& bar) const;
    CString FormatDate(const CKBar& bar) const; // as exactly as the period needs
    // The same for spreadsheets: date, time, four prices and the volume.
    static std::vector<CString> GetBarTitles();
    std::vector<CString> GetBarCells(const CKBar& bar) const;

private:
    struct SubChart {
        CTAIndicator indicator;
        std::unique_ptr<CTADataBuffer> data; // null: the bars are enough
    };

    const CKBarSeries& GetSeries() const { return breaks_ ? lines_ : series_; }
    void Reload();
    bool NeedsReload(const RvNotify& notify, bool isMine) const;
    Change UpdateFigures(const RvNotify& notify);
    void MakeIndicators();
    int DrawLineBreaks(int from);
    void Calculate(int from);
    void Calculate(SubChart& sub, int from);

    CTAStockKey key_;
    CString symbol_;
    int frequency_ = 0;
    int tradingDate_ = 0;
    BarUnits units_;
    CKBarSeries series_;

    int lineBreaks_ = 0;
    std::optional<CTAIndicator> breaks_;
    CKBarSeries lines_;
    std::vector<int> lineBars_; // the bar that drew each line

    std::optional<KChartPeriod> period_;
    std::vector<CTAIndicator> overlays_;
    std::array<std::optional<SubChart>, kSubChartCount> subCharts_;
};
