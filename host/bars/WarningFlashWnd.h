// The small form of warnings about the quotes: a square that flashes at first. A click opens the log, which says what
// is wrong.
#pragma once

#include "ui/Timer.h"
#include "ui/Wnd.h"

class CFrameMgr;

class CWarningFlashWnd : public CWnd
{
public:
    explicit CWarningFlashWnd(CFrameMgr& manager) : manager_(manager) {}

    void Activate(bool isOn);

protected:
    void OnPaint() override;
    void OnMouseMove(Keys, CPoint) override { SetHovered(true); }
    void OnMouseLeave() override { SetHovered(false); }
    void OnLButtonDown(Keys, CPoint) override;

private:
    void SetHovered(bool isHovered);
    void Flash();

    CFrameMgr& manager_;
    int stepsLeft_ = 0;
    bool isHovered_ = false;
    CTimer flashing_{this, &CWarningFlashWnd::Flash};
};
