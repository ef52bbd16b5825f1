// The tool bars of a main window.
#pragma once

#include "ui/CommandBars.h"

class CMainFrame;

class CMainToolBars : public CCmdTarget
{
public:
    explicit CMainToolBars(CMainFrame& frame);
    ~CMainToolBars() override;

    // Below the menu bar, and hidden.
    bool Create();
    // Fills them with what works now. After each login: the customer may have other rights.
    void Rebuild();
    // They come and go with the login, each time as the customer left them. Hiding stores how they stood.
    void Show(bool show);
    void SaveState() const;

private:
    void ToggleStandardBar();
    bool ShowsStandardBar() const { return standard_.IsShown(); }

    CMainFrame& frame_;
    CToolBar standard_;
    bool areShown_ = false;
};
