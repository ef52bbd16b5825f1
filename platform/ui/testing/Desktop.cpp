/*
 * Plays the desktop's part by sending the toolkit events or requests, so that the windows answer
 * through their ordinary handlers. What goes through sendEvent is handled before the call returns,
 * while requestActivate only asks the platform. Two functions watch the whole application during a
 * step, and their filters answer false so that each event still reaches its receiver.
 */
#include "testing/Desktop.h"

#include "ui/inside/Convert.h"
#include "ui/inside/WindowWidget.h"

#include <QApplication>
#include <QPaintEvent>
#include <QWindow>

void input::LogOutOfDesktop()
{
    QEvent wish(QEvent::Quit);
    QApplication::sendEvent(qApp, &wish);
}

bool input::Fills(const CWnd& window, CPoint onScreen)
{
    const QWindow& shown = *WindowWidget::Of(window)->windowHandle();
    const QPoint at = ToToolkit(onScreen) - shown.position();
    // An empty mask means that none is set, so the whole rectangle counts. With the window at
    // (100, 50), the toolkit's point (110, 60) is tested as (10, 10).
    return QRect({}, shown.size()).contains(at) && (shown.mask().isEmpty() || shown.mask().contains(at));
}

void input::Uncover(CWnd& window, const CRect& part)
{
    QPaintEvent wish(ToToolkit(part));
    QApplication::sendEvent(WindowWidget::Of(window)->window()->windowHandle(), &wish);
}

void input::Shift(CWnd& window, CPoint way)
{
    WindowWidget& widget = *WindowWidget::Of(window);
    widget.move(widget.pos() + QPoint(way.x, way.y));
}

void input::SwitchTo(CWnd& topLevel) { WindowWidget::Of(topLevel)->windowHandle()->requestActivate(); }

CWnd* input::FindTopAfter(const std::function<void()>& step)
{
    class Watch : public QObject
    {
    public:
        CWnd* top = nullptr;

    protected:
        bool eventFilter(QObject* object, QEvent* event) override
        {
            auto* const widget = dynamic_cast<WindowWidget*>(object);
            // A later raise overwrites an earlier one; null remains if no top-level window was
            // raised.
            if (event->type() == QEvent::ZOrderChange && widget && widget->isWindow())
                top = WindowWidget::FindWindow(widget);
            return false;
        }
    } watch;
    // The filter goes with its object at the end of the scope, even if the step throws.
    qApp->installEventFilter(&watch);
    step();
    return watch.top;
}

void input::TurnToFullScreen(const std::function<void()>& step)
{
    class Desktop : public QObject
    {
    protected:
        bool eventFilter(QObject* object, QEvent* event) override
        {
            auto* const widget = dynamic_cast<WindowWidget*>(object);
            if (event->type() == QEvent::WindowStateChange && widget && widget->isFullScreen())
                widget->activateWindow();
            return false;
        }
    } desktop;
    qApp->installEventFilter(&desktop);
    step();
}
