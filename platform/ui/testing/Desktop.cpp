#include "testing/Desktop.h"

#include "ui/inside/WindowWidget.h"

#include <QApplication>

void input::LogOutOfDesktop()
{
    QEvent wish(QEvent::Quit);
    QApplication::sendEvent(qApp, &wish);
}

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
            if (event->type() == QEvent::ZOrderChange && widget && widget->isWindow())
                top = WindowWidget::FindWindow(widget);
            return false;
        }
    } watch;
    qApp->installEventFilter(&watch);
    step();
    return watch.top;
}
