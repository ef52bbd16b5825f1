#include "kyUI/BalloonHelp.h"

#include "ui/DC.h"
#include "ui/Screen.h"
#include "ui/SystemColors.h"

namespace
{
constexpr int kMargin = 8;
constexpr int kGap = 4;
constexpr int kMostWidth = 420;
constexpr unsigned kLines = DT_WORDBREAK | DT_NOPREFIX;

// Answers with the room that it takes.
CRect DrawContent(CDC& dc, const CBalloonHelp::Content& content, unsigned flags)
{
    CRect room{kMargin, kMargin, kMostWidth, 2000};
    dc.SelectObject(CFont({.weight = FW_BOLD}));
    const CRect title = content.title.empty() ? CRect{} : dc.DrawText(content.title, room, flags);
    room.top = std::max(room.top, title.bottom + kGap);
    dc.SelectObject(CFont());
    return Unite(title, dc.DrawText(content.text, room, flags));
}
} // namespace

CBalloonHelp::CBalloonHelp() = default;
CBalloonHelp::~CBalloonHelp() { DestroyWindow(); }

bool CBalloonHelp::Create(CWnd& parent, CPoint anchor, const Content& content)
{
    DestroyWindow();
    content_ = content;
    mouse_ = GetCursorPos();
    CMemDC measuring({1, 1});
    const CRect taken = DrawContent(measuring, content, kLines | DT_CALCRECT);
    const CSize size{taken.right + kMargin, taken.bottom + kMargin};

    const CPoint at = parent.ClientToScreen(anchor);
    const CRect screen = MonitorFromRect({at.x, at.y, at.x + 1, at.y + 1}).workArea;
    const bool isLeft = at.x + kGap + size.cx > screen.right, isAbove = at.y + kGap + size.cy > screen.bottom;
    corner_ = {isLeft ? size.cx : 0, isAbove ? size.cy : 0};
    const CRect rect =
        CRect{0, 0, size.cx, size.cy}.Offset(at - corner_ + CPoint{isLeft ? -kGap : kGap, isAbove ? -kGap : kGap});
    if (!CWnd::Create(
            {.parent = &parent, .title = content.text, .rect = rect, .style = WS_POPUP | WS_VISIBLE, .passive = true}))
        return false;
    if (content.timeout >= 0) end_.StartOnce(content.timeout);
    if (content.mouseTolerance >= 0) watch_.Start(100);
    return true;
}

void CBalloonHelp::WatchMouse()
{
    const CPoint moved = GetCursorPos() - mouse_;
    if (std::max(std::abs(moved.x), std::abs(moved.y)) > content_.mouseTolerance) DestroyWindow();
}

void CBalloonHelp::OnPaint()
{
    CPaintDC dc(*this);
    const COLORREF color = content_.color.value_or(GetSysColor(COLOR_INFOTEXT));
    dc.FillSolidRect(GetClientRect(), content_.ground.value_or(GetSysColor(COLOR_INFOBK)));
    dc.FrameRect(GetClientRect(), CBrush{color});
    dc.SetTextColor(color);
    DrawContent(dc, content_, kLines);
    dc.SelectObject(CPen{PS_SOLID, 1, color});
    dc.SelectObject(CBrush{color});
    const CPoint inwards{corner_.x ? -kMargin : kMargin, corner_.y ? -kMargin : kMargin};
    dc.Polygon({corner_, corner_ + CPoint{inwards.x, 0}, corner_ + CPoint{0, inwards.y}});
}
