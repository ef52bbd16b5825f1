// A tool with which the customer works on charts: it draws, selects, erases or reads values. One object serves all
// charts of a main window, so each call names the chart.
#pragma once

#include "core/Geometry.h"
#include "core/Text.h"
#include "panes/ToolKinds.h"
#include "ui/Message.h"

#include <optional>

class CDC;
class CToolMgr;
class CWnd;

// What a chart is to do after it has offered its input to a tool.
enum class ToolAnswer {
    NotTaken,
    Taken,
    BeginsDrag, // and captures the mouse
    EndsDrag,
};

class CTool
{
public:
    virtual ~CTool() = default;

    virtual int GetKind() const = 0;
    virtual int GetPaneMask() const { return 0; } // the families of charts that it works on
    virtual bool Reset() { return true; }         // once, when all tools are there. False: it cannot work
    virtual void Activate(bool /*active*/) {}

    // --- The chart that it works on.
    virtual void BindPane(CWnd& /*chart*/, bool /*bound*/) {}
    virtual void ResetAnchors() {}
    virtual int GetSubChart(const CWnd& /*chart*/) const { return -1; }

    // --- Input.
    virtual ToolAnswer OnMouse(CWnd& /*chart*/, const Msg&) { return ToolAnswer::NotTaken; }
    virtual ToolAnswer OnKey(CWnd& /*chart*/, const Msg&) { return ToolAnswer::NotTaken; }
    virtual bool WantsText(const CString& /*typed*/) const { return false; } // else it begins a symbol
    virtual bool SetToolCursor(CWnd& /*chart*/) { return false; }
    virtual void CancelAction(CWnd& /*chart*/) {}
    virtual void Stop(CWnd& chart) { CancelAction(chart); }
    virtual void EndDrag() {}

    // --- Drawing: what follows the mouse, and a stored drawing of its kind. Null: what it has selected.
    virtual void DrawTracking(CWnd& /*chart*/, CDC&) {}
    virtual void DrawItem(CWnd& /*chart*/, CDC&, const ToolDataItem*, int /*subChart*/) {}
    virtual bool HitTestItem(CWnd& /*chart*/, CPoint, const ToolDataItem&, int /*subChart*/) { return false; }

    // --- For a tool that stands on a bar: where it is, where it is to go, and that the bar has changed.
    virtual std::optional<ChartToolRef> QueryPoint(const CWnd& /*chart*/) const { return {}; }
    virtual void NotifyValue(CWnd& /*chart*/, const ChartToolRef&) {}
    virtual void OnPaneRefresh(CWnd& /*chart*/) {}

protected:
    CToolMgr& GetToolMgr() const { return *manager_; } // from Reset on
    // During OnMouse: the key that makes the click snap to a price of its bar; 0 without one.
    int GetHeldKey() const { return heldKey_; }

private:
    friend class CToolMgr;

    CToolMgr* manager_ = nullptr;
    int heldKey_ = 0;
};
