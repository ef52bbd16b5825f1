// A part of the program as a whole, as main windows have theirs (frame/FramePart.h). It gets the commands and messages
// of the frame manager:
//
//     static const ProgramPart<CLogPart> record;
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "ui/CmdTarget.h"

class CFrameMgr;
class CMainFrame;

class CProgramPart : public CCmdTarget
{
public:
    virtual void OnProgramStart() {}                // the services run, and there is no main window yet
    virtual void OnProgramEnd() {}                  // they still run, and all main windows are gone
    virtual void OnConnectionState(ConnectState) {} // after the main windows have shown it
    virtual void OnFrameRemoved(CMainFrame&) {}     // it ends, and is no longer counted
    // Before any main window gets a key or a click. True: taken.
    virtual bool PreTranslateMessage(const Msg&) { return false; }
};

using ProgramPartMaker = std::unique_ptr<CProgramPart> (*)(CFrameMgr& manager);
std::vector<ProgramPartMaker>& GetProgramPartMakers();

template <class Part>
struct ProgramPart {
    ProgramPart()
    {
        GetProgramPartMakers().push_back(
            [](CFrameMgr& manager) -> std::unique_ptr<CProgramPart> { return std::make_unique<Part>(manager); });
    }
};
