// The program as a whole: it starts, works until it is told to quit, and ends.
#pragma once

#include "ui/CmdTarget.h"

class CBitmap;

class CWinApp : public CCmdTarget
{
public:
    CWinApp();
    ~CWinApp() override;

    // Everything before and after the loop of messages. ExitInstance runs even when InitInstance refuses.
    virtual bool InitInstance() { return true; }
    virtual int ExitInstance() { return exitCode_; }
    // Something has happened and the program is at rest again; at most ten times a second, however much happens. All
    // windows that are shown hear WM_IDLEUPDATECMDUI.
    virtual void OnIdle();
    // The display has gone, and the process ends as soon as this returns. Objects of threads that still work go then.
    virtual void OnDisplayGone() {}

    // The life of the process, from main's arguments to its result.
    int Run(int argc, char** argv);

protected:
    static void SetIcon(const CBitmap& icon); // by which the desktop shows all windows of the program

private:
    int exitCode_ = 1; // unless the loop of messages ends with another
};

// Ends the loop of messages once the running handler is done.
void PostQuitMessage(int exitCode);
