// The chart tools of a main window: one of each kind, of which one is active. Charts hand their input and their
// painting to it. Where the active kind has no tool, nothing is taken and nothing drawn.
#pragma once

#include "panes/Tool.h"
#include "ui/Wnd.h"

#include <map>
#include <span>

struct ToolEntry {
    int kind; // drawings store it
    std::unique_ptr<CTool> (*make)();
};

// The tools that the program has. The charts bring them, before the first main window is made.
void SetToolTable(std::span<const ToolEntry> table);
std::span<const ToolEntry> GetToolTable();

// What shows the report on a stretch of days that the customer has marked. Without one he cannot mark any.
struct ReportPeriod {
    CString symbol;
    CString start; // "2026-12-24"
    CString end;
};
using PeriodReport = void (*)(CWnd& chart, const ReportPeriod& period);
void SetPeriodReport(PeriodReport show);
PeriodReport GetPeriodReport();

class CToolMgr
{
public:
    CToolMgr();
    ~CToolMgr();

    bool CreateTools(CWnd& mainFrame, std::span<const ToolEntry> table = GetToolTable());
    CWnd* GetMainFrame() const { return mainFrame_.get(); }

    // --- Tools. Null where there is none.
    CTool* GetTool(int kind) const;
    CTool* GetActiveTool() const { return GetTool(activeKind_); }
    int GetActiveToolKind() const;
    void SetActiveTool(int kind);
    const std::vector<int>& GetRecentTools() const { return recent_; } // the latest first

    // --- The chart that the active tool works on.
    CWnd* GetPane() const { return chart_.get(); }
    void BindPane(CWnd& chart);       // before each press and key; one that is bound stays so
    void ActivatePane(CWnd& chart);   // it has become the one in front of its pane
    void DeactivatePane(CWnd& chart); // and is no longer
    void ReleasePane(CWnd& chart);    // also ends a drag on it
    void TrackActivePane();           // another pane may have become the active one: the tool goes there
    bool IsDrawingOn(CWnd& chart) const;
    int GetToolSubChart(const CWnd& chart) const; // -1 without one

    // --- Input.
    ToolAnswer DispatchMouse(CWnd& chart, const Msg& msg);
    ToolAnswer DispatchKey(CWnd& chart, const Msg& msg);
    bool SetToolCursor(CWnd& chart);
    void CancelAction(CWnd& chart);
    void StopTool(CWnd& chart);

    // --- Painting.
    void DrawActiveTool(CWnd& chart, CDC& dc);
    void DrawItem(int kind, CWnd& chart, CDC& dc, const ToolDataItem* item, int subChart);

private:
    int FindHeldSnapKey() const;

    std::map<int, std::unique_ptr<CTool>> tools_; // by kind
    int activeKind_ = kPointerTool;
    std::vector<int> recent_;
    WndPtr<CWnd> mainFrame_;
    HWND activePane_;
    WndPtr<CWnd> chart_;
};
