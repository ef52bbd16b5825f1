// The intraday chart of a symbol. Whenever something has changed it brings its days up to date, plans its scales, and
// sketches everything anew; it repaints where the sketch has changed, and paints nothing but the sketch.
//
// It reads through keys of its own, so what it subscribes and gives up never concerns the other views.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "chart/Sketch.h"
#include "chart/ToolYValueWnd.h"
#include "kyUI/BalloonHelp.h"
#include "resources/colors/Schemes.h"
#include "tick/intraday/AxisValues.h"
#include "tick/intraday/ChartLayout.h"
#include "tick/intraday/DealMarks.h"
#include "tick/intraday/Levels.h"
#include "tick/intraday/RealTimeIndicator.h"
#include "tick/intraday/TickDay.h"
#include "tick/views/TickChildWnd.h"

struct TickChartOptions;

inline color::Slot GetBenchmarkColor(int index)
{
    return std::min(color::FirstBenchmark + index, color::LastBenchmark);
}

class CTickChartWnd : public CTickChildWnd
{
public:
    enum SubChart : int { kPrices, kVolumes, kIndicator, kSubCharts };

    // Where everything lies. A scale is missing while there is nothing to show on it.
    struct Plan {
        ChartLayout layout;
        SlotAxis slots;
        std::optional<CPriceScale> prices;
        std::vector<int> priceLabels;
        std::optional<VolumeScale> volumes;
        std::optional<IndicatorScale> indicator;
    };

    CTickChartWnd();
    ~CTickChartWnd() override;

    // --- What its pane tells it (TickChartWnd.cpp).
    void OnShowView(bool shown) override;
    void OnPaneActivate(bool active) override { OnShowView(active); }
    void OnSymbolChanged() override;
    void OnDataReload() override { OnSymbolChanged(); }
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;
    void OnChartOptionsChanged() override; // also the indicator, and the symbols that it is compared with
    void OnSettingsChanged() override { Redraw(); }
    void OnColorSetChanged() override { Redraw(); }
    void OnResumeUpdate() override { Redraw(); }

    void Refresh();                                              // takes in what is new, at once
    const CTickDay* GetDay() const { return day_.get(); }        // null without a symbol
    const std::optional<Plan>& GetPlan() const { return plan_; } // none without a symbol, or without room
    const CSketch& GetSketch() const { return sketch_; }

    // --- The inspector (TickChartTools.cpp, TickChartInspector.cpp). Its bars are trades: since many share a second, a
    // point's time is the number of its trade.
    PaneMask GetPaneMask() const override { return PaneMask::TickChart; }
    bool UsesDrawingTools() const override { return true; }
    bool IsToolTarget() const override;
    using CTickChildWnd::IsToolUsable;
    bool IsToolUsable(int kind) const override;
    bool CanInspect() const override { return day_ && !HidesTrades(); }
    void OnInspectMode(bool on) override;
    int GetSubChartCount() const override { return kSubCharts; }
    CString GetSubChartName(int subChart) const override;
    std::optional<SubChartInfo> GetSubChartInfo(int subChart) const override;
    std::optional<ChartPoint> PointToChartPoint(int subChart, CPoint at) const override;
    std::optional<CPoint> ChartPointToPoint(int subChart, const ChartPoint& point) const override;
    std::optional<ChartPoint> FindAnchorBar(int subChart, const ChartToolRef& anchor) const override;
    std::optional<ChartPoint> AnchorOfBar(int subChart, int bar) const override;
    std::optional<SubChartPoint> NudgeChartPoint(const SubChartPoint& from, int bars, int steps) override;
    void ShowToolValue(const std::optional<SubChartPoint>& at) override;
    void UpdateAtLatest(const SubChartPoint& at) override;
    CString FormatValue(int subChart, double value) const override;
    CString FormatChartPoint(int subChart, const ChartPoint& point) const override;
    std::vector<InspectRow> GetToolExtent(int subChart, const ChartPoint& point) const override;

protected:
    enum class Joint { Close, Step, Full }; // how a minute or a bucket joins its line
    struct Stroke {
        Joint joint = Joint::Step;
        std::optional<color::Slot> color; // none: by rise and fall
        bool hasTail = true;
        std::optional<int> reference; // from which it starts, when it is another symbol's
    };

    // --- For charts of other days and other trades.
    virtual TickChartOptions GetOptions() const;
    virtual std::shared_ptr<CTickSource> CreateSource(const CString& symbol) const; // null: it is unknown
    virtual void SubscribeStreams(CStockKey& key) const;
    virtual std::vector<DealMark> LoadDealMarks() const { return ListDealMarks(GetKey()); }
    virtual int GetSessionTailMinutes() const;
    virtual std::vector<SessionHours> InitSessions() const;
    virtual CRect GetChartRoom() const { return GetClientRect(); }
    virtual CRect GetHeaderRect() const { return {}; } // above that room
    virtual void DrawHeader(CDC&) const {}
    virtual PriceRange GetShownPriceRange(const SlotAxis& slots) const;
    virtual void DoDrawOddPriceData(CSketchLayer& layer) const;
    enum class PriceUse { Trade, Axis, Cursor };
    virtual CString WritePrice(int price, PriceUse use = PriceUse::Trade) const;
    virtual CString WriteChange(int price, int reference) const;
    virtual CString WriteVolume(int field, double volume) const;
    virtual CString WritePreviousClose() const;                         // for the status bar
    virtual int ToolIndexToTickIndex(int trade) const { return trade; } // as the views beside it count
    virtual void DrawTimeAxis(CSketchLayer& layer) const;
    virtual void DrawPriceAxis(CSketchLayer& layer) const;
    virtual void DrawMinVol(CSketchLayer& layer) const;
    virtual void DoDrawMinutePriceData(CSketchLayer& layer) const;
    virtual void FillCursorInfo(std::vector<InspectRow>& rows, int subChart, const ChartPoint& point) const;

    static void Subscribe(CStockKey& key, std::span<const std::pair<int, bool>> streams); // or gives them up
    void DrawStrokes(CSketchLayer& layer, std::span<const Bucket> bars, double factor, Stroke stroke) const;
    InspectRow MakePriceRow(const CString& label, const CString& text, double price, int reference) const;

    void Redraw();
    const CTickSource& GetSource() const { return day_->GetSource(); }
    const CStockKey& GetKey() const { return GetSource().GetKey(); }
    const CTimeAxis& GetAxis() const { return day_->GetBuckets().GetAxis(); }
    const CFontRef& GetChartFont(FontKind kind = FontKind::Digits) const { return GetModeFont(kind, -1); }
    bool IsTickByTickChart() const;
    bool IsSecsMode() const;

    void OnDestroy() override;
    void OnSize(CSize) override { Redraw(); }
    void OnPaint() override;
    void OnPaintPrepare(CDC&) override {}
    void OnPaintDraw(CDC& dc) override;
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;
    void OnMouseMove(Keys keys, CPoint at) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    // An entry of a line or the bars, wherever the axis has it.
    struct Spot {
        int x = 0;
        double value = 0;
    };

    // --- Data (TickChartWnd.cpp).
    bool FollowSymbol();
    void Release();
    void ApplySettings();
    void LoadRelatedSymbols();
    void CreateIndicatorSeries();
    void LoadCustomerMarks();
    void UpdateDays();
    void RefreshSoon();
    void OnPauseOver();
    void OnKysNews(const KYSNotify& notify);
    void OnCustomerMarks();
    bool HidesTrades() const;

    // --- Scales (TickChartScales.cpp).
    std::optional<Plan> CalcChartScales() const;
    ChartMeasures GetMeasures() const;
    void CalcPriceValue(Plan& plan) const;
    int CalcMaxVolume(const SlotAxis& slots) const;
    void CalcIndLabel(Plan& plan) const;
    int CalcLabelWidth(const Plan& plan) const;
    int GetDigitRowHeight() const { return AddRowSpacing(GetChartFont().GetHeight()); }
    CString GetPriceLabel(int price) const;
    std::optional<double> GetRelatedFactor(const CTickDay& related) const; // to prices of this chart; none: not drawn
    CRect ApplyPlotMargin(const CRect& plot) const;
    int TradeToX(int trade) const;
    std::span<const IndicatorRecord> GetIndicatorRecords() const;

    // --- Axes (TickChartAxes.cpp).
    void DrawChart();
    void DrawGround(CSketchLayer& layer) const;
    virtual void DrawStatusBanner(CSketchLayer& layer) const;
    void DrawSessionTimeAxis(CSketchLayer& layer) const;
    virtual std::vector<TimeLabel> GetTimeLabels() const { return GetAxis().GetLabels(); }
    void DrawTickTimeAxis(CSketchLayer& layer) const;
    void DrawTimeGrid(CSketchLayer& layer, int x) const;
    void DrawTimeLabel(CSketchLayer& layer, const CString& text, int x, const CRect& rect) const;
    void DrawGridLine(CSketchLayer& layer, int y) const;
    CSketchLayer::Label MakeAxisLabel(const CString& text, int y, color::Slot color) const;
    void DrawVolumeAxis(CSketchLayer& layer) const;
    void DrawIndicatorScale(CSketchLayer& layer) const;
    void DrawChartBorders(CSketchLayer& layer) const;

    // --- Lines and bars (TickChartLines.cpp).
    void DrawDataPass();
    void DrawPriceLines();
    Joint GetMinuteJoint() const;
    std::span<const Bucket> GetPriceBars() const;
    void DrawTickPrice(CSketchLayer& layer) const;
    void DrawBenchMark(CSketchLayer& layer, int index) const;
    void DoDrawMinuteAVGData(CSketchLayer& layer) const;
    void DrawTickVol(CSketchLayer& layer) const;
    void DrawVolumeBar(CSketchLayer& layer, Spot bar, color::Slot color) const;
    void DrawPriceDiff(CSketchLayer& layer, std::span<const TimedValue> differences) const;
    std::vector<Spot> ListIndicatorLine(int line) const;
    void DrawIndicator();
    void DrawIndicatorBars(CSketchLayer& layer) const;
    void DrawIndicatorTitle(CSketchLayer& layer) const;

    // --- Marks (TickChartMarks.cpp).
    std::optional<int> DrawValueLine(CSketchLayer& layer, int price, COLORREF color, const CString& name) const;
    void DrawSRLines(CSketchLayer& layer);
    void DrawAlertPrices(CSketchLayer& layer) const;
    void DrawDealMarks(CSketchLayer& layer) const;
    std::optional<CPoint> CalcDealMarkPoint(const DealMark& deal) const;
    void DrawDealMarkGroup(CSketchLayer& layer, std::span<const DealMark> deals, bool hasBothSides) const;
    std::array<CRect, 2> DrawMaxMin(CSketchLayer& layer) const;
    void DrawMaxMinVol(CSketchLayer& layer, const std::array<CRect, 2>& priceMarks) const;

    // --- The inspector.
    std::optional<ChartPoint> MakePoint(int subChart, int trade) const;
    const Bucket* FindShownMinute(int subChart, int trade) const;
    const IndicatorRecord* FindIndicatorRecord(int subChart, int trade) const;
    int StepTrade(int subChart, int trade, int direction) const;
    void MoveToolToLatest();
    void FollowWithTool();
    void ResumeInspector();
    void OnHoverLabels(CPoint at);
    CString WriteTradeVolume(int trade) const;
    void FillVolumeInfo(std::vector<InspectRow>& rows, int trade) const;
    void FillDifferenceInfo(std::vector<InspectRow>& rows, int minuteEnd) const;
    void FillBenchmarkCursorInfo(std::vector<InspectRow>& rows, int trade) const;
    void FillIndicatorInfo(std::vector<InspectRow>& rows, int subChart, const ChartPoint& point) const;

    std::unique_ptr<CTickDay> day_;
    std::vector<std::unique_ptr<CTickDay>> related_;
    std::shared_ptr<CTickSource> indicatorSource_;
    std::optional<CRealTimeIndicator> indicator_;
    Levels levels_;
    std::vector<DealMark> deals_;
    std::vector<double> alertPrices_;
    int screenWidth_ = 0;

    std::optional<Plan> plan_;
    CSketch sketch_;
    CSketch lastSketch_;
    std::vector<std::pair<int, CString>> namedLines_; // layers, and the symbols that they show
    std::array<CRect, kLevelCount> levelMarks_;
    bool isStale_ = true;
    bool hasNews_ = false;
    CTimer pause_{this, &CTickChartWnd::OnPauseOver};

    CToolYValueWnd timeValueWnd_;
    CToolYValueWnd priceValueWnd_;
    CBalloonHelp balloon_;
    int hoverLabelIndex_ = -1;
};

// Writes to the log when a step of a chart takes too long, if that is wanted.
class CChartStopwatch
{
public:
    static constexpr const char* kDrawing = "TickChart";
    static constexpr const char* kReckoning = "TickChartWnd";

    CChartStopwatch(const CStockKey& key, CString step, const char* part = kDrawing);
    ~CChartStopwatch();

private:
    const CStockKey& key_;
    const char* const part_;
    const CString step_;
    const std::int64_t began_;
};
