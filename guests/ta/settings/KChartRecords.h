// What a K chart shows in one period: a main chart with its overlays, and the sub-charts below it.
#pragma once

#include "kyUtil/AttrSet.h"
#include "ta/indicators/IndicatorSetting.h"

// Pages store these numbers.
enum class ChartType { Line, Candles, Sticks, OX, Duel, NoMainChart, LineBreak };
enum class ChartCoord { Linear = 1, Logarithmic = 2 };

// Those that CTAChartWnd shows. The others have neither overlays nor sub-charts of the customer's choice.
inline bool HasIndicators(ChartType type) { return type <= ChartType::Sticks || type == ChartType::NoMainChart; }

inline constexpr int kAverageCount = 8;
inline constexpr int kOverlayCount = 17;
inline constexpr int kSubChartCount = 5;
inline constexpr int kNewsRow = kSubChartCount; // the record behind those of the sub-charts

struct CKChartMainSetting {
    ChartType type = ChartType::Candles;
    ChartCoord coord = ChartCoord::Linear;
    std::array<int, 3> ox = {1, 50, 3}; // unit, size of a box, boxes for a reversal
    int lineBreaks = 3;
    CString compareSymbol;
    int y = 0;
    double yRatio = 0;

    // By their ids, from indicator::FirstAverage on.
    std::array<bool, kOverlayCount> isOn = {true, true, true, true};
    std::array<int, kAverageCount> averageDays{};
    std::array<int, kAverageCount> averageKinds{};
    std::array<int, kAverageCount> averageBases{};
    std::array<int, 4> channel = {10, 3, 3, 1};
    std::array<int, 4> bands = {20, 200, 200, 1};
    std::array<int, 3> sar = {2, 2, 2};
    std::array<int, 3> ichimoku = {9, 26, 52};
    std::array<int, 2> priceVolumes = {10, 0}; // ranges of prices; 1 shows volumes, 2 percent, 3 both
    std::array<int, 3> zigzag = {5, 0, 3};

    bool& IsOn(int id) { return isOn[id - indicator::FirstAverage]; }
    bool IsOn(int id) const { return isOn[id - indicator::FirstAverage]; }
    IndicatorSetting GetOverlay(int id) const;
    void SetOverlay(const IndicatorSetting& overlay);

    // Only what differs from the defaults is stored.
    void Save(CAttrSet& element, const CKChartMainSetting& defaults) const;
    void Load(const CAttrSet& element, int version, const CKChartMainSetting& defaults);

    friend bool operator==(const CKChartMainSetting&, const CKChartMainSetting&) = default;
};

struct CKChartSubSetting {
    bool isShown = false;
    IndicatorSetting indicator;
    int y = 0;
    double yRatio = 0;

    void Save(CAttrSet& element, const CKChartSubSetting& defaults) const;
    void Load(const CAttrSet& element, int version, const CKChartSubSetting& defaults);

    friend bool operator==(const CKChartSubSetting&, const CKChartSubSetting&) = default;
};

struct KChartPeriod {
    CKChartMainSetting main;
    std::array<CKChartSubSetting, kSubChartCount + 1> subs;

    bool HasSubChart() const; // the news row is none
    friend bool operator==(const KChartPeriod&, const KChartPeriod&) = default;
};

// False, and nothing changes, for a period that does not exist.
bool SetDefaultMADays(int frequency, CKChartMainSetting& main);
KChartPeriod GetDefaultPeriod(int frequency);
