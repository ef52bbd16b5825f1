/*
 * Creates the main window, whose end also ends the message loop.
 */
#include "start/MainFrame.h"

#include "resources/Texts.h"
#include "ui/WinApp.h"

bool CMainFrame::Create()
{
    return CWnd::Create({.title = text::ApplicationTitle, .rect = {0, 0, 1280, 800}, .style = WS_VISIBLE});
}

void CMainFrame::OnDestroy() { PostQuitMessage(0); }
