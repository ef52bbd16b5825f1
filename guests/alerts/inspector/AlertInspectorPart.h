// Gives every main window its alert inspector.
#pragma once

#include "alerts/inspector/AlertInspectBar.h"
#include "frame/FramePart.h"

class CAlertInspectorPart : public CFramePart
{
public:
    explicit CAlertInspectorPart(CMainFrame& frame);
    ~CAlertInspectorPart() override;

    void OnFrameDestroy() override { bar_->DestroyWindow(); }
    void EndSession() override { bar_->Hide(); }
    CAlertInspectBar& GetAlertInspectBar() const { return *bar_; }

private:
    // The main window owns the bar, which is none of the windows within it and does not hear what they are told.
    void OnCheckTool(HWND pane);
    void OnColorsChanged();

    const std::unique_ptr<CAlertInspectBar> bar_;
};

// That of the main window in which the window stands; null when it stands in none.
IAlertInspector* FindAlertInspector(CWnd& window);
