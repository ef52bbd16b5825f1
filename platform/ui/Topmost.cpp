#include "ui/Topmost.h"

#include "ui/inside/WindowWidget.h"

#include <QApplication>

// The toolkit hides a window whose flags change.
void SetTopmost(CWnd& window, bool topmost)
{
    WindowWidget* const widget = WindowWidget::Of(window);
    if (!widget || widget->windowFlags().testFlag(Qt::WindowStaysOnTopHint) == topmost) return;
    const bool wasShown = widget->isVisible();
    widget->setWindowFlag(Qt::WindowStaysOnTopHint, topmost);
    if (wasShown) widget->show();
}

bool IsAnyTopmost()
{
    return std::ranges::any_of(QApplication::topLevelWidgets(), [](const QWidget* widget) {
        return widget->isVisible() && widget->windowFlags().testFlag(Qt::WindowStaysOnTopHint);
    });
}

void SetOpacity(CWnd& window, int opacity)
{
    if (WindowWidget* const widget = WindowWidget::Of(window)) widget->setWindowOpacity(opacity / 255.0);
}
