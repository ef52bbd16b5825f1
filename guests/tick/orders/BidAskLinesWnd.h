// The base of the charts of bids against asks: lines, and below them the differences as bars. Of a market the customer
// chooses whether warrants count.
#pragma once

#include "chart/ValueScale.h"
#include "resources/colors/Schemes.h"
#include "tick/views/ScopeButtons.h"
#include "tick/views/TickChildWnd.h"

// One point of the chart, either a moment of a day or a whole day. A time of 0 marks the latter
// and changes how the inspector names the period.
struct BidAskEntry {
    int date = 0;
    int time = 0; // seconds since midnight; 0 of a day
    double bids = 0;
    double asks = 0;
    double traded = 0; // of a market
    // Positive when bids outweigh asks: 120 against 150 gives -30, a bar below the zero line.
    double GetDifference() const { return bids - asks; }
    friend bool operator==(const BidAskEntry&, const BidAskEntry&) = default;
};

// The entries must be in time order with the newest last, since the last one tells the period and
// GetBarCount runs to the end of the list. Entries before GetFirstShown are kept but neither drawn
// nor counted as bars. A derived class whose first shown entry changes outside of loading needs a
// new layout, because the difference scale depends on it.
class CBidAskLinesWnd : public CTickChildWnd
{
public:
    // The values index plots_ and scales_, and kSubCharts is their size, so it must stay last.
    enum SubChart { kLines, kDifferences, kSubCharts };

    CBidAskLinesWnd();

    const std::vector<BidAskEntry>& GetEntries() const { return entries_; }

    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnDataReload() override { OnSymbolChanged(); }
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;
    // Settings may change sizes and scales and need a full layout, which ends by invalidating.
    // Chart options only need a repaint.
    void OnSettingsChanged() override { LayoutChart(); }
    void OnChartOptionsChanged() override { Invalidate(); }
    void OnColorSetChanged() override;

    // --- The inspector.
    PaneMask GetPaneMask() const override { return PaneMask::TickChart; }
    bool UsesDrawingTools() const override { return true; }
    bool CanInspect() const override { return !entries_.empty(); }
    void OnInspectMode(bool on) override;
    int GetSubChartCount() const override { return kSubCharts; }
    CString GetSubChartName(int subChart) const override;
    std::optional<SubChartInfo> GetSubChartInfo(int subChart) const override;
    std::optional<ChartPoint> AnchorOfBar(int subChart, int bar) const override;
    // With 300 entries of which 60 are skipped, there are 240 bars, numbered 0 to 239.
    int GetBarCount() const override { return static_cast<int>(entries_.size()) - GetFirstShown(); }
    // Both plots have the same left and right edges, so the place in the upper one holds for the
    // lower one too.
    int BarToX(int bar) const override { return EntryToX(plots_[kLines], GetFirstShown() + bar); }
    ValueScale GetScale(int subChart) const override { return scales_[subChart]; }
    CRect GetDateAxisRect() const override { return timeRow_; }
    CString FormatValue(int subChart, double value) const override;
    CString FormatChartPoint(int subChart, const ChartPoint& point) const override;
    std::vector<InspectRow> GetToolExtent(int subChart, const ChartPoint& point) const override;

protected:
    struct Line {
        TextId name;
        // Names the member of BidAskEntry to draw, so one drawing routine serves every line.
        double BidAskEntry::*value;
        color::Slot color; // of its line
        color::Slot ink;   // and of its texts
    };
    virtual std::vector<Line> GetLines(const CStockKey& key) const = 0; // none: the symbol has no such chart
    virtual void Subscribe(CStockKey& key) const = 0;
    // Receives the entries kept so far, or an empty list after they were marked stale. It must
    // return true when it changed them, or no new layout follows.
    virtual bool LoadEntries(const CStockKey& key, std::vector<BidAskEntry>& entries) = 0; // false: as they were
    virtual void ForgetEntries() {}                                                        // they are told anew
    virtual int GetFirstShown() const { return 0; }
    virtual int EntryToX(const CRect& plot, int entry) const = 0;
    virtual int GetBarWidth() const { return 1; }
    // A fraction from 0 to 1; the lines get the rest.
    virtual double GetDifferenceShare() const = 0; // of the height
    virtual ValueScale GetLineScale() const = 0;   // its values
    virtual void DrawTimeAxis(CDC& dc, const CRect& chart) const = 0;
    virtual CString FormatEntryTime(const BidAskEntry& entry) const = 0;
    // Must refer into the given settings, not to a copy, since SetScope assigns through it.
    virtual int& GetScopeSetting(CTickModeData& settings) const = 0;

    bool HasScopes(const CStockKey& key) const;
    MarketScope GetScope() const;
    static double GetScaleEnd(double most); // a round value above it
    const CRect& GetTimeRow() const { return timeRow_; }
    void DrawTimeGrid(CDC& dc, const CRect& chart, int x) const;

    void ShowNews() override;
    bool OnCreate() override;
    void OnSize(CSize) override { LayoutChart(); }
    void OnPaintDraw(CDC& dc) override;
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;

private:
    void SetScope(MarketScope scope);
    void LayoutChart();
    int CalcLabelWidth() const;
    CString GetUnit() const;
    CString WriteValue(double value) const;
    void DrawLegend(CDC& dc, const std::vector<Line>& lines) const;
    void DrawValueAxis(CDC& dc, int subChart) const;
    void DrawLine(CDC& dc, const Line& line) const;
    void DrawDifferences(CDC& dc) const;

    std::vector<BidAskEntry> entries_;
    // Set when the kept entries no longer hold, and taken back by ShowNews.
    bool isStale_ = false;

    CRect legend_;
    CRect timeRow_;
    std::array<CRect, kSubCharts> plots_;
    // Hold both the value range and the pixel range of each plot, and are valid only after
    // LayoutChart.
    std::array<ValueScale, kSubCharts> scales_;

    CScopeButtons scopes_;
};
