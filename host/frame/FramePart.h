// A part that a guest brings to every main window. Like the window's own parts it gets commands and messages:
//
//     static const FramePart<CFrameTrading> record;
#pragma once

#include "ui/CmdTarget.h"

class CMainFrame;
class CMenu;

class CFramePart : public CCmdTarget
{
public:
    virtual bool OnFrameCreate() { return true; } // bars and workspaces are there
    virtual void OnFrameDestroy() {}              // and still are

    // From a login to its end; the window's settings are this customer's in both.
    virtual void BeginSession() {}
    virtual void EndSession() {}

    // Each time the menu bar is built: it fills the places that the resources keep for it.
    virtual void FillMenus(CMenu&) {}
};

using FramePartMaker = std::unique_ptr<CFramePart> (*)(CMainFrame& frame);
std::vector<FramePartMaker>& GetFramePartMakers();

template <class Part>
struct FramePart {
    FramePart()
    {
        GetFramePartMakers().push_back(
            [](CMainFrame& frame) -> std::unique_ptr<CFramePart> { return std::make_unique<Part>(frame); });
    }
};
