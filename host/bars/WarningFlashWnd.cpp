/*
 * Paints an exclamation mark on a coloured square. Activate starts a countdown that Flash lowers
 * at each tick of the timer, and OnPaint picks the colours from the steps left and from the mouse.
 */
#include "bars/WarningFlashWnd.h"

#include "program/FrameMgr.h"
#include "resources/commands/Connection.h"
#include "ui/DC.h"

namespace
{
struct Look {
    COLORREF ground;
    COLORREF text;
};
constexpr Look kSteady{RGB(212, 20, 20), RGB(255, 255, 255)};
constexpr Look kLight{RGB(22, 161, 155), RGB(255, 255, 255)};
constexpr Look kHovered{RGB(255, 202, 19), RGB(164, 113, 13)};

constexpr int kSteps = 12; // light at the odd ones
constexpr int kStepTime = 500;
} // namespace

// Raising it again during the flashing starts the twelve steps anew.
void CWarningFlashWnd::Activate(bool isOn)
{
    stepsLeft_ = isOn ? kSteps : 0;
    if (isOn) flashing_.Start(kStepTime);
    else flashing_.Stop();
    Invalidate();
}

void CWarningFlashWnd::Flash()
{
    // Counts 12, 11 and so on to 0; the six odd values are light, and 0 leaves the resting look.
    if (--stepsLeft_ == 0) flashing_.Stop();
    Invalidate();
}

void CWarningFlashWnd::SetHovered(bool isHovered)
{
    // Mouse moves keep coming, so it repaints just on a change.
    if (std::exchange(isHovered_, isHovered) != isHovered) Invalidate();
}

void CWarningFlashWnd::OnLButtonDown(Keys, CPoint) { PostMessage(manager_.GetSafeHwnd(), WM_COMMAND(cmd::QuoteLog)); }

void CWarningFlashWnd::OnPaint()
{
    const Look& resting = isHovered_ ? kHovered : kSteady;
    // A light step goes before the hover colours.
    const Look& look = stepsLeft_ % 2 == 1 ? kLight : resting;
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), look.ground);
    dc.SelectObject(CFont({.height = -18, .weight = FW_BOLD}));
    dc.SetTextColor(look.text);
    dc.DrawText("!", GetClientRect(), DT_CENTER | DT_VCENTER | DT_SINGLELINE);
}
