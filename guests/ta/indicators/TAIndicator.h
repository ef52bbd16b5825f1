// One indicator of one chart: a row of the catalog, the customer's parameters, and its results for all bars.
#pragma once

#include "resources/colors/Schemes.h"
#include "ta/indicators/IndicatorCatalog.h"

// How the whole numbers of a symbol's bars become what the customer reads.
struct BarUnits {
    int decimals = 2;
    double volume = 1;

    double ToPrice(double whole) const { return whole / std::pow(10.0, decimals); }
};

// As a person rounds: the half that he reckons may be a hair less in binary.
CString FormatRounded(double value, int decimals);
// With a unit from 100,000 on, where its digits no longer matter: "12.3万".
CString FormatIndicatorValue(double value, int decimals);

class CTAIndicator
{
public:
    // A line that is switched on.
    struct Line {
        CString name;
        int slot = 0;
        LineStyle style = LineStyle::Line;
        color::Slot color = {};
    };

    // The setting must have been mended.
    CTAIndicator(const IndicatorSetting& setting, BarUnits units);

    const IndicatorEntry& GetEntry() const { return *entry_; }
    const IndicatorSetting& GetSetting() const { return setting_; }
    const std::vector<Line>& GetLines() const { return lines_; }

    // The places are the bars and blank ones behind them. What lies before `from` has not changed since the last time,
    // so the cost is that of the rest.
    void Calculate(KBars places, int dataCount, int from);
    // Where lines that add up begin. True: it has to be calculated anew.
    bool SetAccumulationStart(int bar);

    int GetCount() const { return static_cast<int>(results_.GetCount()); }
    double GetSlot(int slot, int bar) const
    {
        return bar >= 0 && bar < GetCount() ? results_.GetValue(slot, bar) : kNoReal;
    }
    // As the customer reads it; kNoReal where there is none.
    double GetValue(int slot, int bar) const
    {
        const double value = GetSlot(slot, bar);
        return value == kNoReal || !std::isfinite(value) ? kNoReal : value * scale_;
    }
    double GetLineValue(const Line& line, int bar) const; // of a box, its end
    int GetDecimals() const { return decimals_; }
    CString FormatValue(double value) const;

private:
    void AddLine(const IndicatorLine& line, int slot);
    void AddBands(const IndicatorLine& middle);

    const IndicatorEntry* entry_;
    IndicatorSetting setting_;
    std::array<int, 6> params_{};
    double scale_ = 1;
    int decimals_ = 2;
    std::vector<Line> lines_;
    CTAResults results_;
};
