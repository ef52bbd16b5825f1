#include "ui/inside/WindowWidget.h"

#include "ui/Wnd.h"

#include <QCloseEvent>

WindowWidget::WindowWidget(CWnd& window, QWidget* parent, bool isChild)
    : QWidget(parent, isChild ? Qt::Widget : Qt::Window), window_(&window)
{
}

WindowWidget* WindowWidget::Of(const CWnd& window) { return window.widget_; }

void WindowWidget::Discard()
{
    hide();
    setParent(nullptr);
    deleteLater();
}

void WindowWidget::closeEvent(QCloseEvent* event)
{
    event->ignore();
    if (window_) window_->OnClose();
}

void WindowWidget::resizeEvent(QResizeEvent*)
{
    if (window_) window_->TellSize();
}
