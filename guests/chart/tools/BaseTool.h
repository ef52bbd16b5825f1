// What all tools share: they turn the mouse and the keys into places on a chart, and show what follows the mouse.
//
// That is drawn by inversion, so that no chart repaints for a move of the mouse. A tool only tells what is to be seen
// now (GetFeedback); what was drawn last is remembered pixel by pixel, and is taken away exactly.
#pragma once

#include "chart/ToolPaneBase.h"
#include "chart/tools/Figure.h"
#include "panes/Tool.h"
#include "resources/colors/Schemes.h"

class CBaseTool : public CTool
{
public:
    explicit CBaseTool(int kind) : kind_(kind) {}

    int GetKind() const final { return kind_; }
    int GetPaneMask() const override { return 0x3006; }
    void Activate(bool active) override;
    void BindPane(CWnd& chart, bool bound) final;
    ToolAnswer OnMouse(CWnd& chart, const Msg& msg) final;
    ToolAnswer OnKey(CWnd& chart, const Msg& msg) final;
    bool WantsText(const CString& typed) const final;
    bool SetToolCursor(CWnd& chart) override;
    void CancelAction(CWnd& chart) final;
    void DrawTracking(CWnd& chart, CDC& dc) override;

    static COLORREF GetColor(const CWnd& chart, color::Slot slot);
    // Those of the scheme; -1 where the kind has none.
    static int GetKindLineColor(const CWnd& chart, int kind);
    static int GetKindFillColor(const CWnd& chart, int kind);
    // The customer's own or, where he has chosen none, those.
    static int GetLineColor(const CWnd& chart, const ToolDataItem& item);
    static int GetFillColor(const CWnd& chart, const ToolDataItem& item);

protected:
    enum class Mouse { Move, Press, Release, DoubleClick, RightPress, RightRelease };
    struct Feedback {
        std::vector<Figure> figures;
        std::optional<SubChartPoint> cursor;  // its value is shown
        std::optional<color::Slot> hairColor; // and a cross-hair, in this colour of the scheme
    };

    static CToolPaneBase& AsChart(CWnd& window) { return dynamic_cast<CToolPaneBase&>(window); }

    virtual ToolAnswer OnChartMouse(CToolPaneBase& chart, Mouse what, Keys keys, CPoint at) = 0;
    virtual ToolAnswer OnChartKey(CToolPaneBase& chart, const Key& key) = 0;
    virtual void Abandon() {}             // what was begun with a press
    virtual void OnLeave() { Abandon(); } // it no longer works on its chart
    virtual Feedback GetFeedback(const CToolPaneBase&) const { return {}; }
    void ShowFeedback(CToolPaneBase& chart); // follows all input by itself

    // --- Places.
    CPoint GetMouse(const CToolPaneBase& chart) const;
    void MoveMouse(const CToolPaneBase& chart, CPoint to);
    // Under the mouse, or where a key has put it. A drag names its sub-chart, and does not leave it.
    std::optional<SubChartPoint> PositionAnchor(const CToolPaneBase& chart, CPoint at, int within = kNoSubChart) const;
    // Arrow keys move the place, others put it on a price of its bar. The mouse goes along. None: no key for that.
    std::optional<SubChartPoint> MoveByKey(CToolPaneBase& chart, const SubChartPoint& from, const Key& key);
    static ChartToolRef StoreAnchor(const CToolPaneBase& chart, const ChartPoint& point);
    static bool IsConfirmKey(const Key& key) { return key.code == VK_RETURN || key.code == VK_SPACE; }
    void ShowStatusValue(const CToolPaneBase& chart, const std::optional<SubChartPoint>& at) const;
    void ClearStatus() const; // unless somebody else has written there since

private:
    // What is inverted on the chart at this moment.
    struct Overlay {
        std::vector<Figure> figures;
        std::optional<CPoint> cross;
        CRect crossRoom;
        COLORREF crossColor;
        void Draw(CDC& dc) const;
        friend bool operator==(const Overlay&, const Overlay&) = default;
    };

    static Overlay MakeOverlay(const CToolPaneBase& chart, const Feedback& feedback);
    void Show(CToolPaneBase& chart, const Feedback& feedback);
    void ShowValue(CToolPaneBase& chart, const std::optional<SubChartPoint>& at);
    void Leave(CToolPaneBase& chart);
    bool IsEcho(CPoint at);

    const int kind_;
    WndPtr<CToolPaneBase> shownOn_;
    Overlay shown_;
    bool showsValue_ = false;

    HWND mouseOn_;
    CPoint mouse_;
    std::optional<SubChartPoint> keyed_; // more exact than its pixel; good until the mouse moves
    mutable CString status_;             // what it has written into the status line
    std::vector<CPoint> echoes_;         // moves that were not the customer's, and are still to come
};
