// The button in the corner of a place that makes it fill the page, and brings the others back.
#pragma once

#include "ui/Wnd.h"

class CPaneFrame;

class CZoomButton : public CWnd
{
public:
    explicit CZoomButton(CPaneFrame& frame) : frame_(frame) {}

protected:
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnMouseMove(Keys, CPoint) override { SetHovered(true); }
    void OnMouseLeave() override { SetHovered(false); }
    void OnLButtonDown(Keys, CPoint) override { SetCapture(); }
    void OnLButtonUp(Keys, CPoint at) override;
    std::optional<ToolTip> OnToolHitTest(CPoint) override;

private:
    void SetHovered(bool isHovered);

    CPaneFrame& frame_;
    bool isHovered_ = false;
};
