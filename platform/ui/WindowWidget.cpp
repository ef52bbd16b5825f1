/*
 * Joins a toolkit widget to the CWnd it stands for and passes the toolkit's events on to that
 * window and to Presses, Visits, Questions and WindowInput. A move or resize goes first to
 * TellPlace, which compares the frame with the one kept in place_, and then to the window's own
 * TellMove or TellSize. The widget can outlive its window: CWnd::Remove calls LetGo, while the
 * widget waits for its deferred deletion, so handlers test window_ before they use it.
 */
#include "ui/inside/WindowWidget.h"

#include "ui/Wnd.h"
#include "ui/inside/Convert.h"
#include "ui/inside/Front.h"
#include "ui/inside/Presses.h"
#include "ui/inside/Visits.h"
#include "ui/inside/WindowInput.h"

#include <QCloseEvent>

WindowWidget::WindowWidget(CWnd& window, QWidget* parent, Qt::WindowFlags kind)
    : QWidget(parent, kind), window_(&window)
{
    setMouseTracking(true);
    setFocusPolicy(Qt::NoFocus); // a window asks for it
}

WindowWidget* WindowWidget::Of(const CWnd& window) { return window.widget_; }

namespace
{
bool IsRestored(const QWidget& widget, const QEvent& event)
{
    if (event.type() != QEvent::WindowStateChange || widget.isMinimized()) return false;
    return static_cast<const QWindowStateChangeEvent&>(event).oldState().testFlag(Qt::WindowMinimized);
}

// Stops at the first top-level widget, so a dialog's owner is never taken for what lies around it.
WindowWidget* FindAround(QWidget* widget)
{
    for (; widget; widget = widget->isWindow() ? nullptr : widget->parentWidget()) {
        if (auto* const own = dynamic_cast<WindowWidget*>(widget)) return own;
    }
    return nullptr;
}
} // namespace

CWnd* WindowWidget::FindWindow(QWidget* widget)
{
    const WindowWidget* const own = FindAround(widget);
    return own ? own->window_ : nullptr;
}

// Tells a widget whose window has ended from one with no WindowWidget around it; FindWindow gives
// null for both.
bool WindowWidget::HasLostWindow(QWidget& widget)
{
    const WindowWidget* const own = FindAround(&widget);
    return own && !own->window_;
}

void WindowWidget::LetGo()
{
    window_ = nullptr;
    if (control_) control_->blockSignals(true);
}

void WindowWidget::Discard()
{
    hide();
    setParent(nullptr);
    // Deferred, because this may run inside one of the widget's own events.
    deleteLater();
}

void WindowWidget::SetControl(QWidget* control)
{
    setCursor(Qt::ArrowCursor); // it would show the last one of the window around it
    control_ = control;
    control->setParent(this);
    control->setGeometry(rect());
    control->show();
    setFocusProxy(control);
}

bool WindowWidget::event(QEvent* event)
{
    if (window_ && isWindow()) {
        const QEvent::Type type = event->type();
        const bool isActivated = type == QEvent::WindowActivate;
        if (isActivated || type == QEvent::Show || type == QEvent::ZOrderChange) FollowRaise(*this);
        constexpr QEvent::Type kPlaces[] = {QEvent::Hide, QEvent::Move, QEvent::Resize, QEvent::WindowStateChange};
        if (std::ranges::count(kPlaces, type) > 0) UncoverWork();
        if (IsRestored(*this, *event)) Presses::Get().OnShow(*window_);
        if (type == QEvent::WindowStateChange && isMinimized()) Questions::Get().KeepUnread(*window_);
        if (isActivated) WindowInput::Get().Activate(*window_, true);
        if (type == QEvent::WindowDeactivate) WindowInput::Get().Activate(*window_, false);
    }
    return QWidget::event(event);
}

void WindowWidget::closeEvent(QCloseEvent* event)
{
    // An accepted close would let the toolkit hide the widget before OnClose has decided.
    event->ignore();
    // Posted, so that a window never ends inside somebody else's call.
    if (!window_ || !window_->IsWindowEnabled() || Questions::Get().IsUnread(window_->GetSafeHwnd())) return;
    PostMessage(window_->GetSafeHwnd(), WM_FRAMECLOSED());
}

void WindowWidget::resizeEvent(QResizeEvent*)
{
    TellPlace();
    if (control_) control_->setGeometry(rect());
    if (window_) window_->TellSize();
}

void WindowWidget::moveEvent(QMoveEvent*)
{
    TellPlace();
    if (window_ && isWindow() && windowType() != Qt::ToolTip) WindowInput::Get().CancelPassivePopups(*window_);
    if (window_) window_->TellMove();
}

void WindowWidget::hideEvent(QHideEvent* event)
{
    if (!window_ || !isWindow()) return;
    // Hiding by the program is not spontaneous; ShowWindow and DestroyWindow have told Presses of
    // it already.
    if (event->spontaneous()) Presses::Get().OnHide(*window_); // by its frame
    Visits::Get().OnPutAway(*window_);
}

// Whoever moves or resizes it, he or the program: neither what it lays bare was there before, nor what it brings there.
void WindowWidget::TellPlace()
{
    if (!isWindow() || windowType() == Qt::ToolTip) return;
    // Kept up to date while hidden too, so that the next comparison starts from the latest frame.
    const QRect before = std::exchange(place_, frameGeometry());
    if (!isVisible()) return;
    // Moved from x 0 to 30, a frame 100 wide lays bare a strip 30 wide, and its new place is told
    // as well. Growing to the right or downwards tells nothing.
    for (const QRect& bare : QRegion(before) - place_)
        Presses::Get().OnChange(FromToolkit(bare));
    if (before.topLeft() != place_.topLeft()) Presses::Get().OnChange(FromToolkit(place_));
}
