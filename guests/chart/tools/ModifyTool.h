// The pointer: selects a drawing, drags all of it or a handle, deletes it, and opens its menu.
#pragma once

#include "chart/tools/DrawingTool.h"
#include "chart/tools/Handles.h"

class CModifyTool : public CBaseTool
{
public:
    using CBaseTool::CBaseTool;

    int GetPaneMask() const override { return 0x3417; }
    bool SetToolCursor(CWnd& chart) override;
    void DrawItem(CWnd& chart, CDC& dc, const ToolDataItem*, int subChart) override; // the marks of the selected one

    using StyleEditor = std::optional<ToolDataItem> (*)(CWnd& chart, const ToolDataItem& item);
    void RestyleSelected(CToolPaneBase& chart, StyleEditor edit);

protected:
    ToolAnswer OnChartMouse(CToolPaneBase& chart, Mouse what, Keys keys, CPoint at) override;
    ToolAnswer OnChartKey(CToolPaneBase& chart, const Key& key) override;
    void Abandon() override { drag_.reset(); }
    void OnLeave() override;
    Feedback GetFeedback(const CToolPaneBase& chart) const override;

private:
    // By its value and not by its place in the list, which may be read anew at any time.
    struct Selection {
        WndPtr<CToolPaneBase> chart;
        CString symbol;
        ToolDataItem item;
        int subChart = 0;
    };
    struct Drag {
        Handle handle;
        CPoint from;
        ToolDataItem item; // as it would be stored
    };

    const CDrawingTool* GetToolOf(const ToolDataItem& item) const;
    std::optional<Placement> PlaceSelected(const CToolPaneBase& chart) const;
    void Select(std::optional<Selection> selection);
    std::optional<Handle> PickDrawing(CToolPaneBase& chart, CPoint at);
    void DragTo(const CToolPaneBase& chart, CPoint at);
    ToolAnswer Drop(CToolPaneBase& chart);
    void ChangeSelected(CToolPaneBase& chart, const Selection& selected, std::optional<ToolDataItem> to);

    std::optional<Selection> selection_;
    std::optional<Drag> drag_;
};
