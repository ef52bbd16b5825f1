#include "ui/Topmost.h"

#include "ui/inside/WindowWidget.h"

// The toolkit hides a window whose flags change.
void SetTopmost(CWnd& window, bool topmost)
{
    WindowWidget* const widget = WindowWidget::Of(window);
    if (!widget || widget->windowFlags().testFlag(Qt::WindowStaysOnTopHint) == topmost) return;
    const bool wasShown = widget->isVisible();
    widget->setWindowFlag(Qt::WindowStaysOnTopHint, topmost);
    if (wasShown) widget->show();
}
