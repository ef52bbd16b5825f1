/*
 * Gives the main frame its one alert bar, passes the frame's tool checks and colour changes on to
 * it, and lets other windows find it.
 */
#include "alerts/inspector/AlertInspectorPart.h"

#include "frame/MainFrame.h"
#include "panes/PaneMessages.h"
#include "panes/ToolWnd.h"

namespace
{
const FramePart<CAlertInspectorPart> part;
}

CAlertInspectorPart::CAlertInspectorPart(CMainFrame& frame)
    : bar_(std::make_unique<CAlertInspectBar>(static_cast<CWnd&>(frame)))
{
    On(WM_CHECKTOOL, &CAlertInspectorPart::OnCheckTool);
    On(WM_COLORSCHANGED, &CAlertInspectorPart::OnColorsChanged);
}

CAlertInspectorPart::~CAlertInspectorPart() = default;

void CAlertInspectorPart::OnCheckTool(HWND pane) { SendMessage(bar_->GetSafeHwnd(), WM_CHECKTOOL(pane)); }
void CAlertInspectorPart::OnColorsChanged() { SendMessage(bar_->GetSafeHwnd(), WM_COLORSCHANGED()); }

IAlertInspector* FindAlertInspector(CWnd& window)
{
    const CMainFrame* const frame = GetOwnerFrame(window);
    const auto* const found = frame ? frame->FindPart<CAlertInspectorPart>() : nullptr;
    // Null without a frame or part. The part keeps ownership of the bar, so callers must not
    // delete it.
    return found ? &found->GetAlertInspectBar() : nullptr;
}
