#include "ui/Topmost.h"

#include "core/Thread.h"
#include "ui/Popup.h"
#include "ui/Seen.h"
#include "ui/Wnd.h"
#include "ui/inside/Convert.h"
#include "ui/inside/Front.h"
#include "ui/inside/Presses.h"
#include "ui/inside/Visits.h"
#include "ui/inside/WindowInput.h"
#include "ui/inside/WindowWidget.h"

#include <QApplication>
#include <QPointer>
#include <QWindow>
#include <map>

namespace
{
std::vector<QPointer<QWindow>> stack; // the program's windows as they lie over each other, the uppermost last

std::vector<HWND> inFront; // not pinned, but above the pinned ones: what he works in, and its owners

// Pinned, but not above the window of a form while he works there: it lay over that form when he was led to it. He ends
// this when he turns to the pinned one, or to another part of the form's window. But who was led there out of another
// window has an order ready in the form, which it would only cover.
struct StandsBack {
    HWND pinned;
    HWND form; // null: it waits until he calls it
};
std::vector<StandsBack> inBack;

bool IsAnyTopmostBut(const QWidget* window)
{
    return std::ranges::any_of(QApplication::topLevelWidgets(), [window](const QWidget* widget) {
        return widget != window && widget->isVisible() && widget->windowFlags().testFlag(Qt::WindowStaysOnTopHint);
    });
}

// A main window would cover all that he has pinned. A question may have come up without an owner.
bool NeedsFront(const CWnd& window)
{
    const WindowWidget& widget = *WindowWidget::Of(window);
    const bool isQuestion = Questions::Get().Find(window.GetSafeHwnd()) != nullptr;
    return (isQuestion || widget.windowType() == Qt::Dialog) && IsAnyTopmostBut(&widget);
}

bool IsQuestion(const QWindow* window)
{
    return std::ranges::any_of(Questions::Get().List(), [window](HWND each) {
        const CWnd* const dialog = FromHandle(each);
        return dialog && WindowWidget::Of(*dialog)->windowHandle() == window;
    });
}

enum class Layer { Plain, Pinned, Question, Notice };

// What belongs to a pinned window lies above that. A pinned question, or the one in which he works, lies above all.
Layer GetLayer(const QWindow* window)
{
    if (window->type() == Qt::ToolTip) return Layer::Notice;
    while (window && !window->flags().testFlag(Qt::WindowStaysOnTopHint))
        window = window->transientParent();
    if (!window) return Layer::Plain;
    return IsQuestion(window) ? Layer::Question : Layer::Pinned;
}

// By its id the toolkit does not find one that it has made the desktop anew as it came up.
QWidget* FindWidget(const QWindow* window)
{
    const QWidgetList widgets = QApplication::topLevelWidgets();
    const auto found = std::ranges::find(widgets, window, &QWidget::windowHandle);
    return found == widgets.end() ? nullptr : *found;
}

bool IsShown(const QWindow& window)
{
    return window.isVisible() && !window.windowStates().testFlag(Qt::WindowMinimized);
}

// Of each window what no other one of the program covers.
std::map<const QWindow*, QRegion> FindInSight()
{
    std::map<const QWindow*, QRegion> inSight;
    QRegion covered;
    for (const QWindow* const window : std::views::reverse(stack)) {
        if (!IsShown(*window)) continue;
        inSight[window] = QRegion(window->frameGeometry()) - covered;
        covered += window->frameGeometry();
    }
    return inSight;
}

// Told by itself of other flags, the toolkit would hide the window and make the desktop a new one.
void SetAbove(QWidget& window, bool isAbove)
{
    if (window.windowFlags().testFlag(Qt::WindowStaysOnTopHint) == isAbove) return;
    window.overrideWindowFlags(window.windowFlags().setFlag(Qt::WindowStaysOnTopHint, isAbove));
    if (QWindow* const handle = window.windowHandle()) handle->setFlag(Qt::WindowStaysOnTopHint, isAbove);
    FollowRaise(window);
    if (const QWidget* const active = QApplication::activeWindow()) FollowRaise(*active); // it comes beneath that one
}

// False: it does not stand back.
bool LeaveBack(const CWnd& window)
{
    return std::erase_if(inBack, [&window](const StandsBack& each) { return each.pinned == window.GetSafeHwnd(); }) > 0;
}

bool Waits(const CWnd& window)
{
    return std::ranges::any_of(
        inBack, [&window](const StandsBack& each) { return each.pinned == window.GetSafeHwnd() && !each.form; });
}

void Forget(const CWnd& window)
{
    std::erase(inFront, window.GetSafeHwnd());
    LeaveBack(window);
}

// A window manager hides a dialog together with its owner.
void Restore(QWidget& topLevel)
{
    if (QWidget* const owner = topLevel.parentWidget()) Restore(*owner->window());
    if (topLevel.isVisible() && topLevel.isMinimized())
        topLevel.setWindowState(topLevel.windowState() & ~Qt::WindowMinimized);
}

// Those that lie over the field.
void SetPinnedBack(const CWnd& field, const CWnd& form)
{
    const QWidget& part = *WindowWidget::Of(field);
    const QPoint middle = part.mapToGlobal(part.rect().center());
    const HWND until = part.window()->isActiveWindow() ? form.GetSafeHwnd() : HWND();
    for (QWidget* const widget : QApplication::topLevelWidgets()) {
        const CWnd* const window = WindowWidget::FindWindow(widget);
        if (!window) continue;
        const bool isAbove = widget->windowFlags().testFlag(Qt::WindowStaysOnTopHint) &&
                             std::ranges::find(inFront, window->GetSafeHwnd()) == inFront.end();
        if (Waits(*window) || (!LeaveBack(*window) && !isAbove)) continue;
        const bool isOver = widget != part.window() && widget->isVisible() && widget->geometry().contains(middle);
        if (isOver) inBack.push_back({window->GetSafeHwnd(), until});
        SetAbove(*widget, !isOver);
    }
}

// He sees them while he works elsewhere, and finds the form as he has left it.
void FollowForms(const CWnd* active)
{
    bool hasChanged = false;
    for (const StandsBack& each : inBack) {
        const CWnd* const pinned = FromHandle(each.pinned);
        CWnd* const form = FromHandle(each.form);
        if (!pinned || !form) continue;
        QWidget& widget = *WindowWidget::Of(*pinned);
        const bool isAbove = !active || !IsWithin(*active, form->GetTopLevel());
        hasChanged |= widget.windowFlags().testFlag(Qt::WindowStaysOnTopHint) != isAbove;
        SetAbove(widget, isAbove);
    }
    if (hasChanged && active) WindowWidget::Of(*active)->raise(); // where they go now, they lie on top
}

// When he made his last press on a window; that itself may have brought another one over it.
bool WasSeen(const CWnd& window)
{
    const WindowWidget* const widget = WindowWidget::Of(window);
    if (!widget || !widget->isVisible() || widget->isMinimized()) return false;
    return IsUncovered(*widget) || Visits::Get().GetFront() == window.GetSafeHwnd();
}
} // namespace

void SetTopmost(CWnd& window, bool topmost)
{
    WindowWidget* const widget = WindowWidget::Of(window);
    if (!widget) return;
    Forget(window);
    const bool isInFront = !topmost && widget->isActiveWindow() && NeedsFront(window);
    if (isInFront) inFront.push_back(window.GetSafeHwnd());
    SetAbove(*widget, topmost || isInFront);
}

void StandInFront(const CWnd& window)
{
    WindowWidget& widget = *WindowWidget::Of(window);
    if (LeaveBack(window)) return SetAbove(widget, true);
    if (widget.windowFlags().testFlag(Qt::WindowStaysOnTopHint) || !NeedsFront(window)) return;
    inFront.push_back(window.GetSafeHwnd());
    SetAbove(widget, true);
}

void RaiseOpener(const CWnd& question)
{
    const CWnd* beneath = &question;
    while (const Question* const each = Questions::Get().Find(beneath->GetSafeHwnd())) {
        const CWnd* const opener = FromHandle(each->opener);
        if (!opener || !IsWithin(*beneath, opener)) break;
        beneath = opener;
    }
    const CWnd* const last = FromHandle(Visits::Get().GetLast());
    if (beneath != &question && last && !IsWithin(*last, beneath)) WindowWidget::Of(*beneath)->raise();
}

void FollowRaise(const QWidget& topLevel)
{
    QWindow* const raised = topLevel.windowHandle();
    if (!raised) return;
    std::erase(stack, nullptr);
    if (std::ranges::find(stack, raised, &QPointer<QWindow>::data) == stack.end()) stack.emplace_back(raised);
    std::map<const QWindow*, QRegion> before = FindInSight();
    std::ranges::stable_partition(stack, [raised](const QWindow* each) {
        return each != raised && !raised->isAncestorOf(each, QWindow::IncludeTransients);
    });
    std::ranges::stable_sort(stack, {}, GetLayer);
    for (const auto& [window, inSight] : FindInSight()) {
        const CWnd* const risen = WindowWidget::FindWindow(FindWidget(window));
        for (const QRect& part : inSight - before[window])
            Presses::Get().OnRise(risen ? risen->GetSafeHwnd() : HWND(), FromToolkit(part));
    }
    UncoverQuestions(topLevel);
    UncoverWork();
}

void UncoverQuestions(const QWidget& raised)
{
    const QWindow* const window = raised.windowHandle();
    const bool isAbove = window && (IsQuestion(window) || GetLayer(window) >= Layer::Question); // or is about to be
    if (!window || isAbove) return;
    for (const QPointer<QWindow>& each : std::vector(stack)) {
        if (!each || !IsShown(*each) || GetLayer(each) != Layer::Question) continue;
        if (QWidget* const question = FindWidget(each)) question->raise();
    }
}

void UncoverWork()
{
    for (QWidget* const widget : QApplication::topLevelWidgets()) {
        const bool isPassive = widget->isVisible() && widget->windowType() == Qt::ToolTip;
        const CWnd* const passive = isPassive ? WindowWidget::FindWindow(widget) : nullptr;
        if (!passive || !passive->GetParent() || dynamic_cast<const CPopup*>(passive)) continue; // notices find a place
        const QRegion whole(widget->geometry());
        const QRegion left = FindUncovered(widget->geometry(), *WindowWidget::Of(*passive->GetParent()->GetTopLevel()));
        const QRegion shape = left.translated(-widget->pos()) + QRect(-1, -1, 1, 1); // an empty one would be none
        widget->windowHandle()->setMask(left == whole ? QRegion() : shape);
    }
}

QRegion FindUncovered(const QRect& place, const QWidget& topLevel)
{
    const QWindow* const window = topLevel.windowHandle();
    if (window && !IsShown(*window)) return {};
    QRegion left(place);
    for (const QWindow* const each : std::views::reverse(stack)) {
        if (each == window) break;
        if (each && IsShown(*each) && GetLayer(each) != Layer::Notice) left -= each->frameGeometry();
    }
    return left;
}

bool IsUncovered(const QWidget& window)
{
    return QApplication::topLevelAt(window.mapToGlobal(window.rect().center())) == &window;
}

void FollowWork()
{
    const CWnd* const active = GetActiveWindow();
    if (!active && QApplication::applicationState() == Qt::ApplicationActive) return; // on the way to the next one
    std::erase_if(inFront, [active](HWND each) {
        const CWnd* const window = FromHandle(each);
        if (window && active && IsWithin(*active, window)) return false;
        if (window) SetAbove(*WindowWidget::Of(*window), false);
        return true;
    });
    FollowForms(active);
    if (active) StandInFront(*active);
}

void FollowFocus(const CWnd& before, const CWnd& now)
{
    std::erase_if(inBack, [&](const StandsBack& each) {
        const CWnd* const form = FromHandle(each.form);
        const CWnd* const pinned = FromHandle(each.pinned);
        if (!pinned) return true;
        if (!each.form || (form && (!IsWithin(before, form) || IsWithin(now, form)))) return false;
        if (pinned->GetWindowRect().Contains(GetCursorPos())) return false; // it would catch the rest of his click
        SetAbove(*WindowWidget::Of(*pinned), true);
        return true;
    });
}

// The window manager learns whose a window is as it comes up. That it is pinned is told only then: else this may be
// forgotten together with the hidden one.
void KeepInSight(CWnd& window, bool keep)
{
    WindowWidget* const widget = WindowWidget::Of(window);
    if (!widget) return;
    Forget(window);
    const bool wasShown = widget->isVisible();
    widget->hide();
    widget->setWindowState(widget->windowState() & ~Qt::WindowMinimized);
    widget->setWindowFlag(Qt::WindowStaysOnTopHint, false);
    widget->winId(); // makes what the system knows of it
    if (keep) widget->windowHandle()->setTransientParent(nullptr);
    if (wasShown) widget->show();
    SetAbove(*widget, keep);
}

bool IsAnyTopmost() { return IsAnyTopmostBut(nullptr); }

void BringForward(CWnd& window, const CWnd* form)
{
    WindowWidget* const widget = WindowWidget::Of(window);
    if (!widget || !widget->window()->isVisible()) return;
    Restore(*widget->window());
    if (widget->window()->windowType() == Qt::Dialog)
        StandInFront(*window.GetTopLevel()); // else it would flash beneath
    else if (form) SetPinnedBack(window, *form);
    Visits::Get().OnReturn(*window.GetTopLevel());
    window.SetForegroundWindow();
    Presses::Get().OnAsk(window.GetTopLevel()->GetSafeHwnd());
}

bool IsCoveredByOwned(const CWnd& field)
{
    const QWidget& part = *WindowWidget::Of(field);
    const QPoint middle = part.mapToGlobal(part.rect().center());
    const QWindow* const window = part.window()->windowHandle();
    return std::ranges::any_of(stack, [&](const QWindow* each) {
        if (!window || !each || each->type() != Qt::Dialog || !IsShown(*each)) return false;
        return each->frameGeometry().contains(middle) && window->isAncestorOf(each, QWindow::IncludeTransients);
    });
}

void ShowBesideWork(CWnd& window)
{
    if (WindowWidget* const widget = WindowWidget::Of(window)) widget->setAttribute(Qt::WA_ShowWithoutActivating);
}

bool HoldsFocus(const CWnd& window)
{
    const CWnd* each = GetFocus();
    while (each && each != &window)
        each = each->GetParent();
    return each != nullptr;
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
