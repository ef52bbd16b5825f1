#include "kyUI/DropDownGrid.h"

#include "ui/FrameDrag.h"

bool CDropDownGrid::Open(const CRect& fromOnScreen, CWnd& owner, CSize size)
{
    const CRect rect = MoveOntoScreen(CRect{0, 0, size.cx, size.cy}.Offset({fromOnScreen.left, fromOnScreen.bottom}));
    if (!Create({.parent = &owner, .rect = rect, .style = WS_POPUP | WS_VISIBLE})) return false;
    SetForegroundWindow();
    SetFocus();
    return true;
}

std::optional<int> CDropDownGrid::FindCell(CPoint at) const
{
    for (int cell = cells_.first; cell < cells_.count; ++cell)
        if (GetCellRect(cell).Contains(at)) return cell;
    return {};
}

void CDropDownGrid::PointTo(int cell)
{
    if (std::exchange(pointed_, cell) != cell) Invalidate();
}

void CDropDownGrid::OnMouseMove(Keys, CPoint at)
{
    if (const std::optional<int> cell = FindCell(at)) PointTo(*cell);
}

// The end of the click that opened it chooses nothing.
void CDropDownGrid::OnLButtonUp(Keys, CPoint at)
{
    if (const std::optional<int> cell = FindCell(at); cell && isPressed_) End(cell);
}

void CDropDownGrid::OnKeyDown(Key key)
{
    const auto step = [this](int by) {
        PointTo(std::clamp(pointed_ ? *pointed_ + by : 0, cells_.first, cells_.count - 1));
    };
    switch (key.code) {
    case VK_ESCAPE: return End({});
    case VK_RETURN:
    case VK_SPACE: return pointed_ ? End(pointed_) : PointTo(0);
    case VK_LEFT: return step(-1);
    case VK_RIGHT: return step(1);
    case VK_UP: return step(-cells_.columns);
    case VK_DOWN: return step(pointed_ == -1 ? 1 : cells_.columns);
    default: return;
    }
}

void CDropDownGrid::OnActivate(bool active)
{
    if (!active) PostMessage(GetSafeHwnd(), WM_CLOSE());
}

void CDropDownGrid::End(std::optional<int> chosen)
{
    const HWND owner = GetParent()->GetSafeHwnd();
    if (GetActiveWindow() == this) GetParent()->SetForegroundWindow();
    DestroyWindow();
    TellOwner(owner, chosen);
}
