// The indicators that are reckoned from the bars.
#include "formulas/Accumulation.h"
#include "formulas/Average.h"
#include "formulas/Band.h"
#include "formulas/DataSeries.h"
#include "formulas/Directional.h"
#include "formulas/Distance.h"
#include "formulas/Momentum.h"
#include "formulas/Overlay.h"
#include "formulas/PriceLine.h"
#include "formulas/Stochastic.h"
#include "formulas/Strength.h"
#include "formulas/Volatility.h"
#include "formulas/Volume.h"
#include "resources/colors/Schemes.h"
#include "resources/texts/Indicators.h"
#include "ta/indicators/IndicatorRows.h"

namespace
{
using enum IndicatorUnit;
using Choice = IndicatorChoice;

// The three numbers are the preset and the bounds: RSI's first parameter starts at 6 days and may
// go from 1 to 360. These four makers differ only in the label.
IndicatorParam Days(int usual, int least, int most) { return {text::ParamDays, usual, least, most}; }
IndicatorParam Days1(int usual, int least, int most) { return {text::ParamDays1, usual, least, most}; }
IndicatorParam Days2(int usual, int least, int most) { return {text::ParamDays2, usual, least, most}; }
IndicatorParam Days3(int usual, int least, int most) { return {text::ParamDays3, usual, least, most}; }
// A parameter with text 0 has no label of its own, but its place in the list still counts, since
// formulas and lines go by places.
IndicatorParam Unlabelled(int usual, int least, int most) { return {{0}, usual, least, most}; }
// With equal bounds the value cannot be set otherwise, yet the formula receives it like any
// parameter: ADI gets its 420 as params[0].
IndicatorParam Fixed(int value) { return Unlabelled(value, value, value); }
constexpr IndicatorParam kRSVWeight{text::ParamRSVWeight, 3, 2, 720};
constexpr IndicatorParam kKWeight{text::ParamKWeight, 3, 2, 720};
constexpr IndicatorParam kAbove{text::ParamAbove, 200, 1, 1000, 2};
constexpr IndicatorParam kBelow{text::ParamBelow, 200, 1, 1000, 2};

// days is a place in the parameter list, not a number of days. In RSI, 0 is the parameter preset
// to 6 and 1 the one preset to 12; MACD's line with 2 goes by the third, the signal days. -1 ties
// the line to no single parameter.
IndicatorLine Line(const char* name, int days = -1) { return {.name = name, .days = days}; }
IndicatorLine Columns(const char* name, int days = -1)
{
    return {.name = name, .days = days, .style = LineStyle::Columns};
}
// One number is the parameter's place, the colour's offset and shownBy, so the four averages have
// to be listed in the order of their parameters. They take the first four colours of the price
// averages.
IndicatorLine VolumeAverage(int line)
{
    return {.name = "MA", .days = line, .color = color::FirstAverage + line, .shownBy = line};
}
IndicatorLine Named(TextId name, color::Slot color, LineStyle style = LineStyle::Line)
{
    return {.text = name, .style = style, .color = color};
}
IndicatorLine Level(const char* name, int place)
{
    return {.name = name, .style = LineStyle::Levels, .color = color::FirstCDP + place};
}
// Has no name, only the place of its parameter, so Bias tells its three lines apart by their days.
IndicatorLine Own(int days) { return {.days = days}; }
// The numbers in braces are places in the parameter list: with 9, 3 and 3 this gives K(9,3). KD
// and KDJ share these lines, so both must list the days, the RSV weight and the K weight in this
// order.
constexpr IndicatorLine kKLine{.name = "K({0},{1})"};
constexpr IndicatorLine kDLine{.name = "D({0},{2})"};
constexpr IndicatorLine kRSVLine{.name = "RSV{0}", .shownBy = 3};
constexpr IndicatorLine kBoxes{.style = LineStyle::Boxes};

template <AccumulatedFormula formula>
bool FromStart(KBars bars, TAResults results, TAParams params)
{
    // Lets a formula that wants its starting bar as an argument pass for one that takes only bars,
    // results and parameters. The start travels in params at kAccumulationStart, so the caller has
    // to fill that place even for WAD, which lists no parameters.
    return formula(bars, results, params, params[kAccumulationStart]);
}
template <AccumulatedRange formula>
bool OnFromStart(KBars bars, TAResults results, TAParams params, int positionCount, int from, int to)
{
    // The accumulation start and from are different things: the bar where the sum begins and the
    // first one to be reckoned in this call.
    return formula(bars, results, params, params[kAccumulationStart], positionCount, from, to);
}
template <bool formula(KBars, TAResults, TAParams, int lastPosition)>
bool UpToLast(KBars bars, TAResults results, TAParams params)
{
    // Passes an index, not a count: 249 for 250 bars, and -1 for none.
    return formula(bars, results, params, static_cast<int>(bars.size()) - 1);
}

// The volume itself is its average of one day.
bool CalcVolumes(KBars bars, TAResults results, TAParams params, int positionCount, int from, int to)
{
    // The 1 put in front makes five lengths of four parameters: 5, 10, 20 and 60 become 1, 5, 10,
    // 20 and 60, in the order of the entry's five lines. So result 0 is the volume, and the
    // average of params[0] is result 1. The array is gone once the call returns, so the formula
    // may not keep a reference to it.
    return CalcVolumeMA(
        bars, results, std::array{1, params[0], params[1], params[2], params[3]}, positionCount, from, to);
}

// A new close moves the lagging line, a base period earlier.
bool CalcIchimoku(KBars bars, TAResults results, TAParams params, int positionCount, int from, int to)
{
    // params[1] is the base period: with 26 and a change at bar 100, reckoning starts at 74. Near
    // the start the difference would be negative, so it stops at 0.
    return CalcIKH(bars, results, params, positionCount, std::max(0, from - params[1]), to, params[kDataCount]);
}
} // namespace

// clang-format off
std::vector<IndicatorEntry> ListTechnicalIndicators()
{
    // Entries without field names give id, name, parameters, lines, the formula for a range, the
    // one for the whole history, the unit and the decimals in this order. {} keeps a place empty,
    // so RC has no whole formula, but Plain as its unit and 4 decimals. Entries that set choice or
    // accumulates name their fields. The ids are written out, so moving an entry does not change
    // its id.
    return {
        {1001, text::IndicatorRSI, {Days1(6, 1, 360), Days2(12, 1, 360)},
         {Line("RSI", 0), Line("RSI", 1)}, CalcRSIRange, CalcRSI},
        {.id = 1002, .name = text::IndicatorKD, .params = {Days(9, 2, 720), kRSVWeight, kKWeight},
         .lines = {kKLine, kDLine, kRSVLine}, .range = CalcKDRange, .choice = Choice::RSVLine},
        {1003, text::IndicatorFastKD, {Days(9, 2, 720), kRSVWeight}, {Line("fK", 0), Line("fD({0},{1})")}, CalcFastKDRange},
        {1004, text::IndicatorMACD,
         {{text::ParamShortDays, 12, 1, 360}, {text::ParamLongDays, 26, 1, 360}, {text::ParamSignalDays, 9, 1, 360}},
         {Line("DIF{0}-{1}"), Line("MACD", 2), Columns("OSC")}, CalcMACDRange, {}, Price},
        {1005, text::IndicatorAR, {Days(26, 2, 90)}, {Line("AR", 0)}, CalcARRange},
        {1006, text::IndicatorBR, {Days(26, 2, 90)}, {Line("BR", 0)}, CalcBRRange},
        {1007, text::IndicatorBias, {Days1(5, 2, 180), Days2(10, 2, 180), Days3(20, 2, 180)},
         {Own(0), Own(1), Own(2)}, CalcBiasRange},
        {1008, text::IndicatorBias36, {Days1(3, 2, 45), Days2(6, 1, 90)}, {Columns(nullptr)}, CalcBias36Range},
        {1009, text::IndicatorMAOsc, {Days1(5, 2, 45), Days2(10, 1, 90)}, {Columns("OSC")}, CalcMAOsc, {}, Price},
        {1010, text::IndicatorMTM, {Days(10, 1, 90)}, {Own(0), Line("MA", 0)}, CalcMTMRange, {}, Price},
        {1011, text::IndicatorACC, {Days(10, 1, 90)}, {Line("ACC", 0)}, CalcACCRange, {}, Price},
        {1012, text::IndicatorWilliamsR, {Days1(14, 1, 90), Days2(28, 1, 90), Days3(42, 1, 90)},
         {Line("%R", 0), Line("%R", 1), Line("%R", 2)}, CalcWilliamsRRange},
        {1013, text::IndicatorDMI, {Days(14, 2, 90)}, {Line("+DI"), Line("-DI"), Line("ADX")},
         CalcDMIRange, CalcDMI},
        {1014, text::IndicatorDMIOsc, {Days(14, 2, 90)}, {Columns("OSC"), Line("+DI"), Line("-DI")},
         CalcDMIOscRange, CalcDMIOsc},
        {1015, text::IndicatorPsy, {Days1(12, 2, 90), Days2(24, 2, 90)}, {Line("PSY", 0), Line("PSY", 1)},
         CalcPsyRange},
        {1016, text::IndicatorCCI, {Days1(14, 2, 90), Days2(28, 2, 90), Days3(42, 2, 90)},
         {Line("CCI", 0), Line("CCI", 1), Line("CCI", 2)}, CalcCCIRange},
        {1017, text::IndicatorADOsc, {}, {Line("A/D")}, CalcADOscRange},
        {1018, text::IndicatorADI, {Fixed(420)}, {Line("ADI")}, CalcADIRange, UpToLast<CalcADI>, Price},
        {1019, text::IndicatorHLOsc, {Fixed(2)}, {Line("HLO")}, CalcHLOscRange},
        {1020, text::IndicatorTower, {Days(3, 1, 10)}, {kBoxes}, CalcTowerLineRange, {}, Price},
        {1021, text::IndicatorATR, {Days(14, 1, 360)}, {Line("ATR", 0)}, CalcATRRange, {}, Price},
        {1022, text::IndicatorDPO, {Days(10, 1, 360)}, {Line("DPO", 0)}, CalcDPORange, {}, Price},
        {1023, text::IndicatorMI, {Days1(9, 1, 360), Days2(25, 1, 360)}, {Line("MI")}, CalcMIRange},
        {1024, text::IndicatorMO, {Days(10, 1, 360)}, {Line("MO", 0)}, CalcMORange},
        {1025, text::IndicatorRC, {Days(12, 1, 360), {text::ParamSmoothing, 12, 1, 360}},
         {Line("RC", 0), Line("ERC", 1)}, CalcRCRange, {}, Plain, 4},
        {1026, text::IndicatorTRIX, {Days(9, 1, 360), Days2(15, 1, 360)}, {Line("TRIX", 0), Line("TRIX", 1)},
         CalcTRIXRange, {}, Plain, 3},
        {1027, text::IndicatorVHF, {Days(42, 1, 360)}, {Line("VHF", 0)}, CalcVHFRange, {}, Plain, 3},
        {.id = 1028, .name = text::IndicatorWAD, .lines = {Line("WAD")}, .range = CalcWADRange,
         .whole = FromStart<CalcWAD>, .unit = Price, .accumulates = true},
        {1029, text::IndicatorMAM, {Days1(10, 1, 360), Days2(10, 1, 360)}, {Line("MAM")}, CalcMAMRange, {}, Price},
        {.id = 1030, .name = text::IndicatorKDJ, .params = {Days(9, 2, 720), kRSVWeight, kKWeight, Unlabelled(1, 1, 2)},
         .lines = {kKLine, kDLine, Line("J"), kRSVLine}, .range = CalcKDJRange,
         .choice = Choice::JFormAndRSV},
        {1031, text::IndicatorNewPrice, {Days(3, 1, 1000)}, {kBoxes}, CalcNewPriceLineRange, CalcNewPriceLine, Price},
        {1032, text::IndicatorRSV, {Days(9, 1, 720)}, {Line("RSV", 0)}, CalcRSV},
        {.id = 1033, .name = text::IndicatorBandWidth,
         .params = {Days(20, 1, 720), kAbove, kBelow, {text::ParamEMA, 3, 1, 720}},
         .lines = {Line("BBand width"), Line("Band%EMA"), {.name = "Band%B", .shownBy = 2}}, .range = CalcBBandWidth,
         .choice = Choice::PercentB},
    };
}

// An entry that accumulates has its whole formula wrapped in FromStart, which hands on the
// accumulation start; WAD among the technical ones does the same. VA, PVI and PVT need that start
// for a range too, hence OnFromStart, while the range formulas of CV, NVI and VVA do without. OBV
// has a fixed parameter of 300 instead and is reckoned up to the last bar.
std::vector<IndicatorEntry> ListVolumeIndicators()
{
    // Turnover and CVI name in .data a kind of data that they need beside the bars. TAPI's {{}} is
    // one line with nothing set, not an empty list.
    return {
        {.id = 2001, .name = text::IndicatorVolume,
         .params = {{text::ParamAverage1, 5, 0, 360}, {text::ParamAverage2, 10, 0, 360},
                    {text::ParamAverage3, 20, 0, 360}, {text::ParamAverage4, 60, 0, 360}},
         .lines = {{.style = LineStyle::Volumes, .color = color::KChartVolume},
                   VolumeAverage(0), VolumeAverage(1), VolumeAverage(2), VolumeAverage(3)},
         .range = CalcVolumes, .unit = Volume, .choice = Choice::EachLine},
        {2002, text::IndicatorOBV, {Fixed(300)}, {Line("OBV")}, CalcOBVRange, UpToLast<CalcOBV>, Volume},
        {2003, text::IndicatorVAOsc, {}, {Columns("VAO")}, CalcVAOscRange, {}, Volume},
        {.id = 2004, .name = text::IndicatorVA, .lines = {Line("VA")}, .range = OnFromStart<CalcVARange>,
         .whole = FromStart<CalcVA>, .unit = Volume, .accumulates = true},
        {2005, text::IndicatorVR, {Days(26, 2, 90)}, {Line("VR", 0)}, CalcVRRange},
        {2006, text::IndicatorTAPI, {}, {{}}, CalcTAPIRange, {}, VolumePerPrice},
        {.id = 2007, .name = text::IndicatorTurnover,
         .lines = {{.style = LineStyle::Volumes, .color = color::KChartVolume}}, .range = CalcExtraSeriesRange,
         .decimals = 0, .data = TADataType::StockValue},
        {.id = 2008, .name = text::IndicatorCVI, .lines = {Line("CVI")}, .range = CalcCVIRange, .decimals = 0,
         .data = TADataType::IssueVolumes},
        {.id = 2009, .name = text::IndicatorCV, .lines = {Line("CV")}, .range = CalcCVRange,
         .whole = FromStart<CalcCV>, .unit = PriceTimesVolume, .accumulates = true},
        {2010, text::IndicatorEMV, {Days(14, 1, 360)}, {Line("EMV"), Line("MA", 0)}, CalcEMVRange, {}, SquarePrice, 6},
        {2011, text::IndicatorMFI, {Days(6, 1, 360)}, {Line("MFI", 0)}, CalcMFIRange},
        {.id = 2012, .name = text::IndicatorNVI, .lines = {Line("NVI")}, .range = CalcNVIRange,
         .whole = FromStart<CalcNVI>, .decimals = 4, .accumulates = true},
        {.id = 2013, .name = text::IndicatorPVI, .lines = {Line("PVI")}, .range = OnFromStart<CalcPVIRange>,
         .whole = FromStart<CalcPVI>, .decimals = 4, .accumulates = true},
        {.id = 2014, .name = text::IndicatorPVT, .lines = {Line("PVT")}, .range = OnFromStart<CalcPVTRange>,
         .whole = FromStart<CalcPVT>, .unit = Volume, .accumulates = true},
        {.id = 2015, .name = text::IndicatorVVA, .lines = {Line("VVA")}, .range = CalcVVARange,
         .whole = FromStart<CalcVVA>, .unit = Volume, .accumulates = true},
        {2016, text::IndicatorVRC, {Days(12, 1, 360)}, {Line("VRC", 0)}, CalcVRCRange},
        {2017, text::IndicatorPVC, {Days(10, 1, 360)}, {Line("PVC", 0)}, CalcPVCRange},
    };
}

// Their settings page has its own labels. The lines of both kinds of bands are made by their number.
std::vector<IndicatorEntry> ListOverlays()
{
    std::vector<IndicatorEntry> overlays;
    for (const int days : {5, 10, 20, 30, 60, 240, 300, 360}) {
        // The place is read before the entry is added, so it runs from 0 for 5 days to 7 for 360.
        // It gives the id and the colour, so this loop has to run while the list holds nothing
        // else, and both need eight values in a row.
        const int place = static_cast<int>(overlays.size());
        // The first seven averages may be set up to 2600 days, the last one, preset to 360, only
        // up to 360.
        overlays.push_back({indicator::FirstAverage + place, text::OverlayAverage,
                            {Unlabelled(days, 1, place < 7 ? 2600 : 360), Unlabelled(0, 0, 2), Unlabelled(0, 0, 5)},
                            {{.name = "MA", .days = 0, .color = color::FirstAverage + place}}, CalcMA, {}, Price});
    }
    const auto ichimoku = [](TextId name, int place) { return Named(name, color::FirstIchimoku + place); };
    const auto gate = [](TextId name, int place) { return Named(name, color::FirstGate + place, LineStyle::Levels); };
    // Channel and bands list a single line as the pattern for as many as their last parameter
    // asks, from 1 to 5. Ichimoku's ahead of 360 equals the largest base period that can be set,
    // so a change of that bound concerns both. PriceVolumes has no formula, so its range is empty
    // and may not be called.
    overlays.insert(overlays.end(), {
        {.id = indicator::Alligator, .name = text::OverlayAlligator,
         .lines = {Named(text::LineJaw, color::FirstAlligator), Named(text::LineTeeth, color::FirstAlligator + 1),
                   Named(text::LineLips, color::FirstAlligator + 2)},
         .range = CalcAlligatorRange, .unit = Price, .ahead = 8},
        {indicator::Channel, text::OverlayChannel,
         {Unlabelled(10, 1, 360), Unlabelled(3, 1, 50), Unlabelled(3, 1, 50), Unlabelled(1, 1, 5)},
         {{.name = "MA", .days = 0, .color = color::FirstChannel}}, CalcMAChannel, {}, Price},
        {indicator::Bands, text::OverlayBands, {Unlabelled(20, 1, 720), kAbove, kBelow, Unlabelled(3, 1, 5)},
         {{.name = "BBand", .days = 0, .color = color::FirstBand}}, CalcBBand, {}, Price},
        {indicator::SAR, text::OverlaySAR, {{{0}, 2, 1, 10, 2}, {{0}, 2, 1, 10, 2}, {{0}, 2, 1, 10, 1}},
         {{.style = LineStyle::Dots, .color = color::SAR}}, CalcSARRange, {}, Price},
        {indicator::CDP, text::OverlayCDP, {},
         {Level("AH", 0), Level("NH", 1), Level("CDP", 2), Level("NL", 3), Level("AL", 4)}, CalcCDP, {}, Price},
        {.id = indicator::Ichimoku, .name = text::OverlayIchimoku,
         .params = {Unlabelled(9, 1, 360), Unlabelled(26, 1, 360), Unlabelled(52, 1, 360)},
         .lines = {ichimoku(text::LineConversion, 0), ichimoku(text::LineBase, 1), ichimoku(text::LineLagging, 2),
                   ichimoku(text::LineSpan1, 3), ichimoku(text::LineSpan2, 4)},
         .range = CalcIchimoku, .unit = Price, .ahead = 360},
        // Its bars hang on what is in view, so they are reckoned as they are drawn.
        {indicator::PriceVolumes, text::OverlayPriceVolumes, {Unlabelled(10, 1, 99), Unlabelled(0, 0, 3)}},
        {indicator::Zigzag, text::OverlayZigzag, {Unlabelled(5, 1, 200), Unlabelled(0, 0, 1), Unlabelled(3, 0, 3)},
         {{.style = LineStyle::Legs, .color = color::Zigzag}}, CalcZigZag, {}, Price},
        {indicator::Gates, text::OverlayGates, {},
         {gate(text::LineUpperGate, 0), gate(text::LineMiddleGate, 1), gate(text::LineLowerGate, 2)},
         CalcGates, {}, Price},
    });
    return overlays;
}
// clang-format on
