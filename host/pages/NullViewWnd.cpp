/*
 * Paints the whole client area in the ground color of its owner's color set, and again when the
 * colors change.
 */
#include "draw/ColorSet.h"
#include "pages/ChildViewWnd.h"
#include "panes/OwnerColors.h"
#include "panes/PaneMessages.h"
#include "ui/DC.h"

namespace
{
// Fills a workspace that shows nothing yet.
class CNullViewWnd : public CChildViewWnd
{
public:
    CNullViewWnd() { On(WM_COLORSCHANGED, &CNullViewWnd::OnColorsChanged); }

protected:
    // OnPaint covers everything, so erasing before it would only flicker.
    void OnEraseBkgnd(CDC&) override {}
    void OnPaint() override
    {
        CPaintDC dc(*this);
        dc.FillSolidRect(GetClientRect(), GetOwnerColorSet(*this).GetColor(color::Ground));
    }

private:
    void OnColorsChanged() { Invalidate(); }
};

const RuntimeClass<CNullViewWnd> record;
} // namespace
