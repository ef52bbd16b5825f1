/*
 * Moves and sizes a window by the mouse, and brings windows back onto a monitor. Begin notes the
 * window's rectangle, the grabbed point and the edge under it; each Follow works from these, not
 * from the last position, until End lets go. The remaining functions fit rectangles into a
 * monitor's work area and keep the least size in the Qt widget.
 */
#include "ui/FrameDrag.h"

#include "ui/Screen.h"
#include "ui/inside/WindowInput.h"
#include "ui/inside/WindowWidget.h"

#include <QApplication>
#include <QCursor>

namespace
{
CPoint FindEdge(const CWnd& window, CPoint at)
{
    constexpr int kCorner = 12;
    if (!CFrameDrag::IsOnBorder(window, at)) return {};
    // Corners reach 12 pixels along the border, though it is only 4 thick. In a window 200 wide, x
    // = 8 on the top border gives -1, x = 100 gives 0 and x = 188 gives 1.
    const auto side = [](int place, int length) { return place < kCorner ? -1 : place >= length - kCorner ? 1 : 0; };
    return {side(at.x, window.GetClientRect().right), side(at.y, window.GetClientRect().bottom)};
}
} // namespace

bool CFrameDrag::IsOnBorder(const CWnd& window, CPoint at)
{
    return window.GetClientRect().Contains(at) && !window.GetClientRect().Inflate(-kBorder, -kBorder).Contains(at);
}

void CFrameDrag::SetBorderCursor(const CWnd& window, CPoint at)
{
    const CPoint edge = FindEdge(window, at);
    // Equal signs mean top left or bottom right, which share one diagonal; unequal ones mean the
    // other two corners.
    if (edge.x && edge.y) WindowInput::Get().SetCursor(edge.x == edge.y ? Qt::SizeFDiagCursor : Qt::SizeBDiagCursor);
    else SetCursor(edge.x ? Cursor::SizeWidth : edge.y ? Cursor::SizeHeight : Cursor::Arrow);
}

void CFrameDrag::Begin(CWnd& window, CPoint at, CSize least)
{
    window_ = &window;
    start_ = window.GetWindowRect();
    grabbed_ = window.ClientToScreen(at);
    edge_ = FindEdge(window, at);
    least_ = least;
}

void CFrameDrag::Follow(CPoint onScreen)
{
    if (!window_) return;
    const CPoint by = onScreen - grabbed_;
    // Without an edge the whole window moves; with one, the opposite side stays where it was.
    CRect rect = edge_ == CPoint{} ? start_.Offset(by) : start_;
    // The least width stops the edge: from 100 to 400 with a least width of 200, a pull of 150 to
    // the right leaves the left edge at 200, not 250.
    if (edge_.x < 0) rect.left = std::min(rect.left + by.x, rect.right - least_.cx);
    if (edge_.x > 0) rect.right = std::max(rect.right + by.x, rect.left + least_.cx);
    if (edge_.y < 0) rect.top = std::min(rect.top + by.y, rect.bottom - least_.cy);
    if (edge_.y > 0) rect.bottom = std::max(rect.bottom + by.y, rect.top + least_.cy);
    window_->MoveWindow(rect);
}

CRect MoveOntoScreen(const CRect& rect)
{
    const CRect screen = MonitorFromRect(rect).workArea;
    // The size is cut first, so that the lower limit of each clamp is never above the upper one.
    // On a work area from 0 to 1920, a window 800 wide at 1500 moves to 1120.
    const CSize size{std::min(rect.Width(), screen.Width()), std::min(rect.Height(), screen.Height())};
    const CPoint corner{std::clamp(rect.left, screen.left, screen.right - size.cx),
                        std::clamp(rect.top, screen.top, screen.bottom - size.cy)};
    return CRect{0, 0, size.cx, size.cy}.Offset(corner);
}

void MoveOntoScreen(CWnd& window)
{
    const CRect rect = MoveOntoScreen(window.GetWindowRect());
    const QWidget& widget = *WindowWidget::Of(window);
    const QSize least = widget.minimumSize().boundedTo({rect.Width(), rect.Height()});
    // Lowered before the move, or the old least size would keep the window larger than its
    // monitor. Equal least and greatest sizes mark a window of fixed size, whose limits stay.
    if (widget.minimumSize() != widget.maximumSize()) SetMinimumSize(window, {least.width(), least.height()});
    window.MoveWindow(rect);
}

void FetchLostWindows()
{
    for (QWidget* const widget : QApplication::topLevelWidgets()) {
        CWnd* const window = WindowWidget::FindWindow(widget);
        if (!window || widget->isMaximized() || widget->isFullScreen()) continue;
        const CRect rect = window->GetWindowRect();
        const CRect screen = MonitorFromRect(rect).workArea;
        const bool isLarger = rect.Width() > screen.Width() || rect.Height() > screen.Height();
        // A window that fits and has its centre on the work area stays, even if part of it hangs
        // over the edge.
        if (isLarger || !screen.Contains(rect.CenterPoint())) MoveOntoScreen(*window);
    }
}

void SetMinimumSize(CWnd& window, CSize size)
{
    if (WindowWidget* const widget = WindowWidget::Of(window)) widget->setMinimumSize(size.cx, size.cy);
}

CSize GetMinimumSize(const CWnd& window)
{
    const QSize size = WindowWidget::Of(window)->minimumSize();
    return {size.width(), size.height()};
}
