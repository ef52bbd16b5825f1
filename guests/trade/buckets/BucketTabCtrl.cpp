/*
 * Draws a menu button at the left of the tab header and opens the menu below it. GetButtonRect
 * alone says where the button lies; painting, clicks and the tip go by it. SetMenu must come
 * before the first click, which uses the receiver stored there.
 */
#include "resources/texts/OrderLists.h"
#include "trade/buckets/BucketWnd.h"
#include "ui/DC.h"
#include "ui/SystemColors.h"

namespace
{
constexpr int kButtonWidth = 16;
} // namespace

void CBucketTabCtrl::SetMenu(MenuId menu, CWnd& receiver)
{
    menu_ = menu;
    receiver_ = &receiver;
}

bool CBucketTabCtrl::OnCreate()
{
    SetHeaderMargin(kButtonWidth);
    return CRarEvarEva::OnCreate();
}

CRect CBucketTabCtrl::GetButtonRect() const { return {0, 2, kButtonWidth, GetHeaderRect().bottom - 1}; }

void CBucketTabCtrl::OnPaint()
{
    CPaintDC dc(*this);
    const CRect button = GetButtonRect();
    const CPoint center = button.CenterPoint();
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_BTNFACE));
    const CDCPenSelector pen(dc, CPen{PS_SOLID, 1, GetSysColor(COLOR_BTNSHADOW)});
    const CDCBrushSelector brush(dc, CBrush{GetSysColor(COLOR_BTNTEXT)});
    // With a width of 16 the centre lies at 8, so the arrow spans 4 to 12 and points down.
    dc.Polygon({{center.x - 4, center.y - 2}, {center.x + 4, center.y - 2}, {center.x, center.y + 2}});
}

void CBucketTabCtrl::OnLButtonDown(Keys, CPoint at)
{
    if (GetButtonRect().Contains(at))
        CMenu(menu_).TrackPopupMenu(ClientToScreen({0, GetHeaderRect().bottom}), *receiver_);
}

std::optional<ToolTip> CBucketTabCtrl::OnToolHitTest(CPoint at)
{
    return GetButtonRect().Contains(at) ? std::optional(ToolTip{GetButtonRect(), text::BucketMenuTip}) : std::nullopt;
}
