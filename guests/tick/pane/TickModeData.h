// The settings of the page of one symbol. Numbers are those that pages store.
#pragma once

#include "draw/Fonts.h"
#include "kySymbol/ListID.h"
#include "kyUtil/Frequency.h"
#include "model/ModeData.h"
#include "tick/intraday/RelatedSymbolChoice.h"
#include "tick/pane/ViewKinds.h"

namespace ticklayout
{
enum Layout : int {
    Single = 1,     // the chosen view alone
    Stacked = 2,    // the chart above it
    SideBySide = 3, // the chart at its left
    Column = 4,     // the chart at the left of the quote, which stands above the chosen view
    Row = 5,        // the chart above the quote and the chosen view
    HongKong = 6,   // of the page for that market, which lays itself out
};
}

std::vector<int> GetFixedKinds(int layout); // the views that it always shows
int GetDefaultKind(int layout);             // the first of chart, quote and trades that is not among them

// How the intraday chart is drawn.
struct TickChartOptions {
    enum Scale : int { BySymbol = 1, Limits, Automatic, Fixed, Symmetric };
    enum VolumePlace : int { NoVolume = 1, VolumeBelow, VolumeOverlaid };

    int chart = 1; // 1 as fits the symbol, 2 by minute, 3 by trade, 4 closes only, 5 by second, 6 highs and lows
    int yScale = BySymbol;
    int percent = 5;   // of the fixed scale
    int yLabel = 1;    // 1 prices, 2 changes in percent
    int lineColor = 1; // 1 one color, 2 by rise and fall; so also subLineColor, of the volume
    int subLineColor = 1;
    int lineWidth = 2;
    int volume = VolumeBelow;
    int volumeScale = 1; // 1 linear, 2 logarithmic
    bool showBenchmark = true;
    bool showInd = false;
    bool showMOPrice = false; // of his orders and fills
    bool showAlertPrice = false;
    bool showMaxMinPrice = false;
    bool showCDP = false;
    bool showAvgLine = false;
    bool showPriceDiff = false;
    bool showMaxMinuteVol = false;
    bool oddPriceDif = false;
    bool oddPrice = false;

    friend bool operator==(const TickChartOptions&, const TickChartOptions&) = default;
};

// What the customer chooses in the views themselves; the settings sheet leaves it alone.
struct TickViewOptions {
    int yScaleL = 0;
    int yScaleU = 0;
    int ind = 0;                // the chart's indicator
    int relatedChoiceIndex = 0; // the chart compares with 0 benchmarks, 1 related symbols; never stored
    int pvhFreq = 1;            // 1 or 2
    int pvhZoom = 0;            // 0 to 6
    int bestBuySellQdtType = 3; // 3 asks above bids, 4 side by side
    int freqType = kDay;
    int derivedSortedCol = -1;
    int derivedSortedState = 0;
    int compareSortedCol = -1;
    int compareSortedState = 0;
    int baVertical = 0;
    int baShow = 1;
    int baMarket = 1;
    int rankType = 1;     // 1 or 2
    int preMarketSim = 1; // 1 list, 2 chart
    int tseMarket = 2;    // 1 the whole market, 2 without warrants; so also the next two
    int subMarket = 2;
    int openBAMarket = 2;
    int stockSimBtnState = 0;
    int htType = 0;
    int chartCoordTypeForOdd = 0;
    bool latestAtTop = false;
    bool noUpDown = false;
    bool oddTSSimulate = false;
    bool showTickChartForOdd = true;
    bool showHighLowPriceForOdd = false;
    bool showOddPriceDifForOdd = true;
    CString htmlSetting;
    RelatedChoices relatedChoices = {CRelatedSymbolChoice(CRelatedSymbolChoice::kBenchmarks),
                                     CRelatedSymbolChoice(CRelatedSymbolChoice::kRelations)}; // kept with the symbol

    const CRelatedSymbolChoice& GetRelatedChoice() const { return relatedChoices[relatedChoiceIndex]; }
};

class CTickModeData : public CModeData, public TickChartOptions, public TickViewOptions
{
public:
    static constexpr int kWidestLine = 5;
    enum TabAlign : int { TabsAtTop = 1, TabsAtBottom = 2 };

    void CopyFrom(const CModeData& source) override; // all but the layout override
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;
    void ApplyDefaultFonts() override; // and a list that exists, with its first symbol where there is none
    void ResetFonts() override;
    void ApplyUserFlags() override;
    void SetParamHead(const CString& text) override; // "symbol|list", or either of them

    bool GetSymbol(CString& symbol) const override;
    bool SetSymbol(const CString& symbol, Symbol how) override;
    bool AcceptsSymbol(const CString& symbol) const override;
    void CheckSymbol() override;
    bool IsSymbolLocked() const override { return lockSymbol; }
    const CListID* GetListID() const override { return &watchListID; }
    void SetListID(const CListID& list) override { watchListID = list; }
    bool UsesSymbolList() const override { return true; }
    bool AcceptsListType(int) const override { return true; }
    int GetFrequency() const override { return freqType; }

    int GetCurrentLayout() const { return layoutOverride != 0 ? layoutOverride : layout; }
    // The views that he wants as tabs. Empty: those that the configuration has for the symbol.
    const std::vector<int>& GetActiveRotationList() const;

    // Some steps larger than the pane's size, or smaller. Good until size or faces change.
    const CFontRef& GetFont(FontKind kind, int steps = 0) const;

    // Of the lists tickview::Derived and Compared; other views keep none.
    struct GridSort {
        int column = -1;
        int state = 0; // 1 descending, 2 ascending
        friend bool operator==(const GridSort&, const GridSort&) = default;
    };
    GridSort GetGridSortState(int kind) const;
    void SetGridSortState(int kind, GridSort sort);

    CString symbolID;
    CListID watchListID;
    bool lockSymbol = false;
    bool showSymbolID = true;
    bool symbolRotate = false;
    int symbolCycleTime = 5;

    int layout = ticklayout::Column;
    int layoutOverride = 0; // for a while, and never stored
    bool showTitle = true;
    bool showGroupInfo = false;

    int subchart = tickview::Trades; // the view that he has chosen
    bool showTab = true;
    int tabAlignType = TabsAtBottom;
    bool rotate = false;
    int cycleTime = 5;
    std::vector<int> rotatePaneID;       // the views that he has picked,
    std::vector<int> selectRotatePaneID; // and those of them that he has ticked

private:
    struct Fonts;

    void Repair();

    bool hasLoadedSymbol_ = false;
    mutable std::shared_ptr<const Fonts> fonts_;
};
