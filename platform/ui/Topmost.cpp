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

// A pinned window that lies over what he was led to. Once he turns to it, it stands above all others again.
class StandsBack : public QObject
{
public:
    explicit StandsBack(WindowWidget& pinned) : QObject(&pinned)
    {
        SetTopmost(*pinned.GetWindow(), false);
        pinned.installEventFilter(this);
    }

protected:
    bool eventFilter(QObject* pinned, QEvent* event) override
    {
        if (event->type() != QEvent::WindowActivate) return false;
        pinned->removeEventFilter(this);
        deleteLater();
        if (CWnd* const window = static_cast<WindowWidget*>(pinned)->GetWindow()) SetTopmost(*window, true);
        return false;
    }
};

// A question stays where it is, for it waits for an answer.
void Uncover(const QWidget& part)
{
    const QPoint middle = part.mapToGlobal(part.rect().center());
    const std::vector<HWND> questions = Presses::Get().GetModal();
    for (QWidget* const widget : QApplication::topLevelWidgets()) {
        const CWnd* const window = WindowWidget::FindWindow(widget);
        const bool isPinned = window && widget->windowFlags().testFlag(Qt::WindowStaysOnTopHint) &&
                              std::ranges::find(questions, window->GetSafeHwnd()) == questions.end();
        if (isPinned && widget != part.window() && widget->isVisible() && widget->geometry().contains(middle))
            new StandsBack(*WindowWidget::Of(*window));
    }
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

// Told by itself of other flags, the toolkit would hide the window and make the desktop a new one.
void SetTopmost(CWnd& window, bool topmost)
{
    WindowWidget* const widget = WindowWidget::Of(window);
    if (!widget || widget->windowFlags().testFlag(Qt::WindowStaysOnTopHint) == topmost) return;
    widget->overrideWindowFlags(widget->windowFlags().setFlag(Qt::WindowStaysOnTopHint, topmost));
    if (QWindow* const handle = widget->windowHandle()) handle->setFlag(Qt::WindowStaysOnTopHint, topmost);
}

// The window manager learns whose a window is as it comes up.
void KeepInSight(CWnd& window, bool keep)
{
    WindowWidget* const widget = WindowWidget::Of(window);
    if (!widget) return;
    const bool wasShown = widget->isVisible();
    widget->hide();
    widget->setWindowFlag(Qt::WindowStaysOnTopHint, keep);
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
    if (!widget->isWindow()) Uncover(*widget);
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
