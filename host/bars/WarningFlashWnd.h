// The small form of a warning about the quotes: a square that flashes at first and stays until the last warning is
// over. A click opens the log, which says what is wrong.
#pragma once

#include "program/Notices.h"
#include "ui/Timer.h"
#include "ui/Wnd.h"

#include <set>

class CWarningFlashWnd : public CWnd
{
public:
    explicit CWarningFlashWnd(CFrameMgr& manager) : manager_(manager) {}

    void Activate(DataWarning::Kind kind, bool isRaised);
    bool HasWarnings() const { return !warnings_.empty(); }

protected:
    void OnPaint() override;
    void OnMouseMove(Keys, CPoint) override { SetHovered(true); }
    void OnMouseLeave() override { SetHovered(false); }
    void OnLButtonDown(Keys, CPoint) override;

private:
    void SetHovered(bool isHovered);
    void Flash();

    CFrameMgr& manager_;
    std::set<DataWarning::Kind> warnings_;
    int stepsLeft_ = 0;
    bool isHovered_ = false;
    CTimer flashing_{this, &CWarningFlashWnd::Flash};
};
