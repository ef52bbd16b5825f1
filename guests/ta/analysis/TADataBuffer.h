// What an indicator needs beside the bars: figures of the data service, or the closes of another symbol. It keeps them
// as bars that stand side by side with those of the chart, with the figures as extra values; where there is none, the
// bar has no date.
#pragma once

#include "kyStock/StockKey.h"
#include "ta/analysis/KBarSeries.h"
#include "ta/indicators/IndicatorCatalog.h"

class CTADataBuffer
{
public:
    static bool IsNeededBy(const IndicatorEntry& entry);

    // Asks for all that it needs; what comes later is told.
    CTADataBuffer(const CString& symbol, int frequency, const IndicatorEntry& entry, const IndicatorSetting& setting);
    ~CTADataBuffer();

    const CString& GetName() const { return name_; } // of the other symbol, or of the figure; mostly empty
    KBars GetData() const { return bars_; }
    bool IsComing() const;                                    // there may be more than the market has told so far
    bool IsOfToday() const { return GetMinuteSeries() != 0; } // no earlier day has any of it in this period

    enum class News { None, Today, History };
    News Judge(const RvNotify& notify) const;

    // Takes the figures for the chart's bars from this one on, and today's as they are now. Answers with the first bar
    // that it has written.
    int UpdateInstant(const CKBarSeries& chart, int from);

private:
    using Values = std::optional<std::array<double, 4>>;

    int GetMinuteSeries() const;                       // of which its figures by the minute are made; 0: there are none
    std::vector<int> GetSeriesWithoutWarrants() const; // the quote of a market counts them; none: he wants that
    Values ReadPeriod(const CKBarSeries& chart, int bar);
    Values ReadMinutes(const CKBarSeries& chart, int bar) const;
    Values ReadCompared(const CKBar& bar) const;
    Values ReadToday();

    const IndicatorEntry& entry_;
    const int frequency_;
    CString parameter_;
    CString name_;
    CTAStockKey key_; // of the chart's symbol, or of the other one
    std::shared_ptr<const std::vector<TAData>> days_;
    CKBarSeries compared_;
    std::vector<CKBar> bars_;
};
