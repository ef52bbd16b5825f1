// The program's window.
#pragma once

#include "ui/Wnd.h"

class CMainFrame : public CWnd
{
public:
    bool Create();

protected:
    void OnDestroy() override;
};
