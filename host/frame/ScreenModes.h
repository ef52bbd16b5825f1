// A main window can give its whole monitor to the page.
#pragma once

#include "ui/Wnd.h"

class CMainFrame;

enum class ScreenMode {
    Normal = 0,
    Full = 1,      // with one bar, which also leads back
    FullAlone = 2, // without any
};

class CScreenModes : public CCmdTarget
{
public:
    explicit CScreenModes(CMainFrame& frame);

    ScreenMode GetScreenMode() const { return mode_; }
    void SetScreenMode(ScreenMode mode);

    void SaveDisplayMode() const;
    void RestoreDisplayMode(); // if the customer wants that

private:
    void Toggle(ScreenMode mode) { SetScreenMode(mode == mode_ ? ScreenMode::Normal : mode); }
    bool IsFullScreen() const { return mode_ == ScreenMode::Full; }
    void OnChildActivated(int slot);
    void Minimize();

    CMainFrame& frame_;
    ScreenMode mode_ = ScreenMode::Normal;
    WINDOWPLACEMENT normal_; // to come back to
};
