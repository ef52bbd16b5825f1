// A text in a box. Nothing is stored before the customer has confirmed it; meanwhile the chart shows what he types.
#pragma once

#include "chart/tools/DrawingTool.h"

class CCommentTool : public CDrawingTool
{
public:
    using CDrawingTool::CDrawingTool;

    // Asks for its text and look. None: he gave it up, or the chart has ended meanwhile.
    std::optional<ToolDataItem> EditComment(CToolPaneBase& chart, const ToolDataItem& comment);

    void DrawItem(CWnd& chart, CDC& dc, const ToolDataItem* item, int subChart) override;
    Figure MakeFigure(const Placement& placed) const override;

protected:
    void DrawFigure(CDC& dc, const Placement& placed) const override;
    void Complete(CToolPaneBase& chart, ToolDataItem item) override;

private:
    struct Draft {
        HWND chart;
        CString symbol;
        ToolDataItem stored;
        ToolDataItem typed;
    };
    std::optional<Draft> draft_;
};

CFont GetCommentFont(const ToolDataItem& comment);
// The lines that fit into a box of this size. Long ones are broken between any two characters.
std::vector<CString> LayOutComment(const CString& text, const CFont& font, CSize box);
