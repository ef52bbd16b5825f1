#include "ui/Topmost.h"

#include "core/Thread.h"
#include "ui/Seen.h"
#include "ui/Wnd.h"
#include "ui/inside/Presses.h"
#include "ui/inside/WindowWidget.h"

#include <QApplication>
#include <QWindow>

namespace
{
// A window manager hides a dialog together with its owner.
void Restore(QWidget& topLevel)
{
    if (QWidget* const owner = topLevel.parentWidget()) Restore(*owner->window());
    if (topLevel.isVisible() && topLevel.isMinimized())
        topLevel.setWindowState(topLevel.windowState() & ~Qt::WindowMinimized);
}

// When he made his last press on a window; that itself may have brought another one over it.
bool WasSeen(const CWnd& window)
{
    const WindowWidget* const widget = WindowWidget::Of(window);
    if (!widget || !widget->isVisible() || widget->isMinimized()) return false;
    const QWidget* const onTop = QApplication::topLevelAt(widget->mapToGlobal(widget->rect().center()));
    return onTop == widget || Presses::Get().GetFront() == window.GetSafeHwnd();
}
} // namespace

// The toolkit hides a window whose flags change.
void SetTopmost(CWnd& window, bool topmost)
{
    WindowWidget* const widget = WindowWidget::Of(window);
    if (!widget || widget->windowFlags().testFlag(Qt::WindowStaysOnTopHint) == topmost) return;
    const bool wasShown = widget->isVisible();
    widget->setWindowFlag(Qt::WindowStaysOnTopHint, topmost);
    if (wasShown) widget->show();
}

// The window manager learns whose a window is as it comes up.
void KeepInSight(CWnd& window, bool keep)
{
    WindowWidget* const widget = WindowWidget::Of(window);
    if (!widget) return;
    const bool wasShown = widget->isVisible();
    widget->hide();
    SetTopmost(window, keep);
    widget->winId(); // makes what the system knows of it
    if (keep) widget->windowHandle()->setTransientParent(nullptr);
    if (wasShown) widget->show();
}

bool IsAnyTopmost()
{
    return std::ranges::any_of(QApplication::topLevelWidgets(), [](const QWidget* widget) {
        return widget->isVisible() && widget->windowFlags().testFlag(Qt::WindowStaysOnTopHint);
    });
}

void BringForward(CWnd& window)
{
    WindowWidget* const widget = WindowWidget::Of(window);
    if (!widget || !widget->window()->isVisible()) return;
    Restore(*widget->window());
    window.SetForegroundWindow();
}

void ShowBesideWork(CWnd& window)
{
    if (WindowWidget* const widget = WindowWidget::Of(window)) widget->setAttribute(Qt::WA_ShowWithoutActivating);
}

void CWindowToggle::Press(const CWnd* window, const std::function<void(bool show)>& show)
{
    if (HasBeenSeen(pressed_)) shows_ = !window || !WasSeen(*window);
    show(shows_);
    pressed_ = GetTickCount();
}

void SetOpacity(CWnd& window, int opacity)
{
    if (WindowWidget* const widget = WindowWidget::Of(window)) widget->setWindowOpacity(opacity / 255.0);
}
