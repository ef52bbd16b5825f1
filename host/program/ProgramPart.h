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

// To the frame manager, for the part that knows about updates: the login service has told of versions, or the customer
// has asked for them; his login was refused because this version is too old.
inline constexpr Message<void(bool isAsked)> WM_VERSIONNEWS{0x786};
inline constexpr Message<void(CString reason)> WM_VERSIONERROR{0x787};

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
