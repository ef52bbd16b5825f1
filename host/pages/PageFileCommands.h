// The commands of a main window that open the dialogs for new pages, saved pages and page numbers.
#pragma once

#include "core/Text.h"
#include "ui/CmdTarget.h"

class CMainFrame;

class CPageFileCommands : public CCmdTarget
{
public:
    explicit CPageFileCommands(CMainFrame& frame);

private:
    bool MayLeavePage() const;
    void NewPage();
    void OpenPage();
    void OnPageRenamed(const CString& from, const CString& to);

    CMainFrame& frame_;
};
