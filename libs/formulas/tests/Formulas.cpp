/*
 * Holds the table of formulas that the tests walk through, and builds bars for them. Formulas
 * whose signatures differ are brought into the two shapes of TestedFormula: small adapters add the
 * starting bar, the last bar or the number of positions. Where a formula exists only as a range
 * form, CalcWhole makes the whole form from it, so both entries of that row rest on the same
 * function. MakeBars turns the short TestBar notation into the CKBar that the formulas read.
 */
#include "formulas/tests/Formulas.h"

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

namespace
{
// Lets accumulated lines start at the bar that the last parameter names.
template <AccumulatedFormula formula>
bool From(KBars bars, TAResults results, TAParams params)
{
    // Reads the last parameter, so the list must not be empty. The rows that use this pass {20},
    // which makes bar 20 the start.
    return formula(bars, results, params, params.back());
}
// Has the same name as the adapter above; the type of the template argument decides which of the
// two is meant. From<CalcPVI> is a whole form, From<CalcPVIRange> a range form.
template <AccumulatedRange formula>
bool From(KBars bars, TAResults results, TAParams params, int positionCount, int from, int to)
{
    return formula(bars, results, params, params.back(), positionCount, from, to);
}

// For formulas that want the position of the last bar. Without bars this passes -1, which the
// formula has to refuse, as RefuseEmptySeries expects.
template <bool formula(KBars, TAResults, TAParams, int)>
bool UpToLast(KBars bars, TAResults results, TAParams params)
{
    return formula(bars, results, params, static_cast<int>(bars.size()) - 1);
}

// Takes the whole chart as filled with bars: positions and data have the same count, so there is
// no room at the right end. The row has no range form because the lagging line writes behind the
// newest bar: in OverlayTest the close of bar 99 stands at position 73.
bool CalcWholeIKH(KBars bars, TAResults results, TAParams params)
{
    const int count = static_cast<int>(bars.size());
    return CalcIKH(bars, results, params, count, 0, count, count);
}
} // namespace

// Each row gives the name, the parameters, the whole form, the range form and, if not all slots
// are to be compared, the number of lines. An empty pair of braces in the fourth place leaves the
// range form out, and the tests ask for that before they call it. A new row is picked up by each
// test that loops over the table.
const std::vector<TestedFormula>& GetFormulas()
{
    // Built at the first call and kept until the program ends, so references to its rows stay
    // valid. OBV and ADI end with 1 and 2: only that many slots are compared between their two
    // forms, while the other rows compare all kMostSlots.
    static const std::vector<TestedFormula> formulas = {
        {"SMA", {5, 0, PriceTypical}, CalcWhole<CalcMA>, CalcMA},
        {"EMA", {5, 1, PriceWeighted}, CalcWhole<CalcMA>, CalcMA},
        {"WMA", {5, 2, PriceAverage}, CalcWhole<CalcMA>, CalcMA},
        {"VolumeMA", {1, 5, 10, 20, 60}, CalcWhole<CalcVolumeMA>, CalcVolumeMA},
        {"MAChannel", {10, 3, 3, 1}, CalcWhole<CalcMAChannel>, CalcMAChannel},
        {"BBand", {20, 200, 200, 3}, CalcWhole<CalcBBand>, CalcBBand},
        {"BBandWidth", {20, 200, 200, 3}, CalcWhole<CalcBBandWidth>, CalcBBandWidth},

        {"MAOsc", {5, 10}, CalcWhole<CalcMAOsc>, CalcMAOsc},
        {"Bias", {5, 10, 20}, CalcBias, CalcBiasRange},
        {"Bias36", {3, 6}, CalcBias36, CalcBias36Range},
        {"DPO", {10}, CalcDPO, CalcDPORange},
        {"MAM", {10, 10}, CalcMAM, CalcMAMRange},
        {"PVC", {10}, CalcPVC, CalcPVCRange},

        {"Alligator", {}, CalcAlligator, CalcAlligatorRange},
        {"SAR", {2, 2, 2}, CalcSAR, CalcSARRange},
        {"CDP", {}, CalcWhole<CalcCDP>, CalcCDP},
        {"Gates", {}, CalcWhole<CalcGates>, CalcGates},
        {"ZigZag", {5, 0, 3}, CalcWhole<CalcZigZag>, CalcZigZag},
        {"IKH", {9, 26, 52}, CalcWholeIKH, {}},

        {"KD", {9, 3, 3}, CalcWhole<CalcKDRange>, CalcKDRange},
        {"FastKD", {9, 3}, CalcWhole<CalcFastKDRange>, CalcFastKDRange},
        {"KDJ", {9, 3, 3, 1}, CalcWhole<CalcKDJRange>, CalcKDJRange},
        {"RSV", {9}, CalcWhole<CalcRSV>, CalcRSV},
        {"WilliamsR", {14, 28, 42}, CalcWilliamsR, CalcWilliamsRRange},

        {"MACD", {12, 26, 9}, CalcWhole<CalcMACDRange>, CalcMACDRange},
        {"MTM", {10}, CalcMTM, CalcMTMRange},
        {"ACC", {10}, CalcACC, CalcACCRange},
        {"MO", {10}, CalcMO, CalcMORange},
        {"RC", {12, 12}, CalcRC, CalcRCRange},
        {"VRC", {12}, CalcVRC, CalcVRCRange},
        {"TRIX", {9, 15}, CalcTRIX, CalcTRIXRange},

        {"RSI", {6, 12}, CalcRSI, CalcRSIRange},
        {"Psy", {12, 24}, CalcPsy, CalcPsyRange},
        {"AR", {26}, CalcAR, CalcARRange},
        {"BR", {26}, CalcBR, CalcBRRange},
        {"ADOsc", {}, CalcADOsc, CalcADOscRange},
        {"HLOsc", {2}, CalcHLOsc, CalcHLOscRange},

        {"ATR", {14}, CalcATR, CalcATRRange},
        {"MI", {9, 25}, CalcMI, CalcMIRange},
        {"VHF", {42}, CalcVHF, CalcVHFRange},
        {"CCI", {14, 28, 42}, CalcCCI, CalcCCIRange},

        {"DMI", {14}, CalcDMI, CalcDMIRange},
        {"DMIOsc", {14}, CalcDMIOsc, CalcDMIOscRange},

        {"TowerLine", {3}, CalcTowerLine, CalcTowerLineRange},
        {"NewPriceLine", {3}, CalcNewPriceLine, CalcNewPriceLineRange},

        {"VAOsc", {}, CalcVAOsc, CalcVAOscRange},
        {"TAPI", {}, CalcTAPI, CalcTAPIRange},
        {"VR", {26}, CalcVR, CalcVRRange},
        {"EMV", {14}, CalcEMV, CalcEMVRange},
        {"MFI", {6}, CalcMFI, CalcMFIRange},

        {"WAD", {20}, From<CalcWAD>, CalcWADRange},
        {"NVI", {20}, From<CalcNVI>, CalcNVIRange},
        {"PVI", {20}, From<CalcPVI>, From<CalcPVIRange>},
        {"PVT", {20}, From<CalcPVT>, From<CalcPVTRange>},
        {"VA", {20}, From<CalcVA>, From<CalcVARange>},
        {"VVA", {20}, From<CalcVVA>, CalcVVARange},
        {"CV", {20}, From<CalcCV>, CalcCVRange},
        {"CVI", {}, CalcCVI, CalcCVIRange},
        {"OBV", {300}, UpToLast<CalcOBV>, CalcOBVRange, 1},
        {"ADI", {420}, UpToLast<CalcADI>, CalcADIRange, 2},

        {"AvgTradeVolume", {}, CalcAvgTradeVolume, {}},
        {"TrustOpenInterest", {}, CalcTrustOpenInterest, {}},
        {"Spread", {}, CalcSpread, {}},
        {"ExtraSeries", {}, CalcExtraSeries, CalcExtraSeriesRange},
        {"InOutVolume", {}, CalcInOutVolume, {}},
        {"BuySellCount", {}, CalcBuySellCount, {}},
        {"BidAsk", {}, CalcBidAsk, {}},
        {"InOutRatio", {}, CalcInOutRatio, {}},
        {"OpenBid", {}, CalcOpenBid, {}},
        {"OpenAsk", {}, CalcOpenAsk, {}},
        {"BTEADTHTHRUST", {10}, CalcBTEADTHTHRUST, {}},
        {"BullBearRatio", {10}, CalcBullBearRatio, {}},
        {"ExtraDiffMA", {5, 20}, CalcWhole<CalcExtraDiffMA>, CalcExtraDiffMA},
    };
    return formulas;
}

// The name must be one from the table, spelled the same way, because the result of the search is
// used at once. If a name stood there twice, the first row would be taken.
const TestedFormula& GetFormula(const std::string& name)
{
    // GetFormulas answers with a reference to the lasting table, so the iterator found in it stays
    // good after this line.
    return *std::ranges::find(GetFormulas(), name, &TestedFormula::name);
}

// A field that the test does not name is 0, not missing: a missing price has to be given as
// kNoInt. The date is set by default and the same for all bars, so a bar counts as undated only
// where the test writes .date = 0.
std::vector<CKBar> MakeBars(const std::vector<TestBar>& bars)
{
    std::vector<CKBar> made;
    for (const TestBar& bar : bars) {
        // This reference holds only until the next emplace_back, which may move the bars, so it is
        // used within one turn of the loop.
        CKBar& last = made.emplace_back();
        last.SetDate(bar.date);
        last.SetOpen(bar.open);
        last.SetHigh(bar.high);
        last.SetLow(bar.low);
        last.SetClose(bar.close);
        last.SetVolume(bar.volume);
        last.SetExtras(bar.extras);
    }
    return made;
}
