/*
 * Makes the settings of a chart from scratch and copies parts of other settings over them.
 * MakeChartSettings is complete in itself; TakeFonts or TakeChartLook may follow to bring in those
 * of a page.
 */
#include "tick/intraday/OwnChartSettings.h"

#include "tick/pane/TickModeData.h"

std::unique_ptr<CTickModeData> MakeChartSettings(int view)
{
    constexpr int kByMinute = 2;
    auto settings = std::make_unique<CTickModeData>();
    settings->chart = kByMinute;
    settings->showInd = false;
    settings->showBenchmark = false;
    settings->layout = ticklayout::Single;
    settings->subchart = view;
    settings->ApplyDefaultFonts();
    return settings;
}

void TakeFonts(CTickModeData& settings, const CTickModeData* from)
{
    // Without a page the fonts stay as they are, those that MakeChartSettings applied if it made
    // the settings.
    if (!from) return;
    settings.fontSize = from->fontSize;
    settings.textFont = from->textFont;
    settings.digitFont = from->digitFont;
    settings.useDefaultFaces = from->useDefaultFaces;
    settings.ApplyDefaultFonts();
}

void TakeChartLook(CTickModeData& settings, const CTickModeData& from)
{
    TakeFonts(settings, &from);
    settings.chart = from.chart;
    settings.yScale = from.yScale;
    settings.percent = from.percent;
    settings.yLabel = from.yLabel;
    settings.lineWidth = from.lineWidth;
}
