// The toolkit's control inside a window.
#pragma once

#include "ui/inside/WindowWidget.h"

inline QString ToToolkit(std::string_view text)
{
    return QString::fromUtf8(text.data(), static_cast<qsizetype>(text.size()));
}

// Null while the window has none.
template <class Widget>
Widget* GetControl(const CWnd& window)
{
    const WindowWidget* const widget = WindowWidget::Of(window);
    return widget ? qobject_cast<Widget*>(widget->GetControl()) : nullptr;
}

template <class Widget>
Widget& MakeControl(const CWnd& window)
{
    auto* const control = new Widget;
    WindowWidget::Of(window)->SetControl(control);
    return *control;
}
