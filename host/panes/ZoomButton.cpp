#include "panes/ZoomButton.h"

#include "draw/ColorSet.h"
#include "panes/OwnerColors.h"
#include "panes/PaneFrame.h"
#include "resources/commands/Pages.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Pages.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"
#include "ui/ToolTip.h"

void CZoomButton::OnPaint()
{
    static const CImageList signs(bitmap::ZoomButtons);
    CPaintDC dc(*this);
    const CColorSet& colors = GetOwnerColorSet(*this);
    const bool isDown = frame_.IsZoomed();
    dc.FillSolidRect(GetClientRect(), colors.GetColor(isDown ? color::HeaderPressed : color::Ground));
    signs.Draw(dc, colors.GetKind(), {0, 0});
    if (isHovered_) dc.FrameRect(GetClientRect(), CBrush{colors.GetColor(color::HeaderPressed)});
}

void CZoomButton::SetHovered(bool isHovered)
{
    if (std::exchange(isHovered_, isHovered) != isHovered) Invalidate();
}

void CZoomButton::OnLButtonUp(Keys, CPoint at)
{
    if (!HasCapture()) return;
    ReleaseCapture();
    if (GetClientRect().Contains(at)) frame_.ExecuteCommand(cmd::ZoomPane);
}

std::optional<ToolTip> CZoomButton::OnToolHitTest(CPoint)
{
    return ToolTip{GetClientRect(), frame_.IsZoomed() ? text::Shrink : text::Enlarge};
}
