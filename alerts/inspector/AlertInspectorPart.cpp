/*
 * Gives a main frame its one alert inspect bar and lets other windows reach it through the frame
 * that owns them, with null where there is no such frame or part.
 */
#include "alerts/inspector/AlertInspectorPart.h"

#include "frame/MainFrame.h"

namespace
{
const FramePart<CAlertInspectorPart> part;
}

CAlertInspectorPart::CAlertInspectorPart(CMainFrame& frame)
    : bar_(std::make_unique<CAlertInspectBar>(static_cast<CWnd&>(frame)))
{
}

CAlertInspectorPart::~CAlertInspectorPart() = default;

IAlertInspector* FindAlertInspector(CWnd& window)
{
    const CMainFrame* const frame = GetOwnerFrame(window);
    const auto* const found = frame ? frame->FindPart<CAlertInspectorPart>() : nullptr;
    return found ? &found->GetAlertInspectBar() : nullptr;
}
