#include "draw/ColorSet.h"
#include "pages/ChildViewWnd.h"
#include "ui/DC.h"

namespace
{
// Fills a workspace that shows nothing yet.
class CNullViewWnd : public CChildViewWnd
{
protected:
    void OnEraseBkgnd(CDC&) override {}
    void OnPaint() override
    {
        CPaintDC dc(*this);
        dc.FillSolidRect(GetClientRect(), GetSchemeColor(color::Ground, 0));
    }
};

const RuntimeClass<CNullViewWnd> record;
} // namespace
