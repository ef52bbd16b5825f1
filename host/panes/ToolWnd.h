// What pages and places know of a chart: the window of a pane on which the tools work. Charts derive from
// CToolPaneBase (chart/ToolPaneBase.h).
#pragma once

#include "ui/Wnd.h"

class CToolMgr;

// To the active pane: a tool was switched on or off. A chart then puts the inspector on its newest bar.
inline constexpr Message<void(int kind, bool on)> WM_TOOLKIND{0x603};
// To all windows below a main window: this pane, or none, is the active one now.
inline constexpr Message<void(HWND pane)> WM_CHECKTOOL{0x606};
// The drawings of a symbol have changed. The chart that changed them, if one did, need not read them again.
inline constexpr Message<void(const CString& symbol, HWND sender)> WM_TOOLDATACHANGED{0x607};

class CToolWnd : public CWnd
{
public:
    virtual CToolMgr* GetToolMgr() const; // that of its main window
    virtual bool IsToolUsable(int kind) const = 0;
    virtual void OnToolSelected() {} // the customer has chosen one for this chart

    // From the press that begins a drawing to its end the chart holds the mouse.
    bool IsToolDragging() const { return isToolDragging_; }
    void SetToolDragging(bool dragging);

    bool IsDrawingOn(); // the active tool works on this chart
    void BindTool();
    void CancelToolAction(); // and lets go of the tool
    void ActivateToolPane(bool active);

private:
    bool isToolDragging_ = false;
};
