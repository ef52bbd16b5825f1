#include "ui/inside/WindowInput.h"

#include "core/Resource.h"
#include "core/Thread.h"
#include "ui/Around.h"
#include "ui/Bitmap.h"
#include "ui/ClickAside.h"
#include "ui/Controls.h"
#include "ui/Dialog.h"
#include "ui/HeldKeys.h"
#include "ui/Wnd.h"
#include "ui/inside/Front.h"
#include "ui/inside/KeyCodes.h"
#include "ui/inside/LineEdit.h"
#include "ui/inside/Presses.h"
#include "ui/inside/TipWindow.h"
#include "ui/inside/Visits.h"
#include "ui/inside/WindowWidget.h"

#include <QApplication>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPixmap>
#include <QPointer>
#include <QTimer>
#include <map>
#include <set>

namespace
{
constexpr int kWheelStep = 120;

CPoint FromToolkit(QPointF at) { return {at.toPoint().x(), at.toPoint().y()}; }

Keys ToKeys(Qt::KeyboardModifiers keys, Qt::MouseButtons buttons)
{
    return {.control = keys.testFlag(Qt::ControlModifier),
            .shift = keys.testFlag(Qt::ShiftModifier),
            .alt = keys.testFlag(Qt::AltModifier),
            .leftButton = buttons.testFlag(Qt::LeftButton),
            .rightButton = buttons.testFlag(Qt::RightButton),
            .middleButton = buttons.testFlag(Qt::MiddleButton)};
}

// A disabled child leaves the mouse to what lies behind it.
CWnd* FindEnabled(CWnd* window)
{
    while (window && !window->IsWindowEnabled())
        window = window->GetTopLevel() == window ? nullptr : window->GetParent();
    return window;
}

// Null over other programs, and over pop-ups of the toolkit.
CWnd* FindWindowAt(QPoint onScreen) { return WindowWidget::FindWindow(QApplication::widgetAt(onScreen)); }

CWnd* FindWindowIn(QWidget& topLevel, QPoint onScreen)
{
    const QPoint at = topLevel.mapFromGlobal(onScreen);
    if (!topLevel.rect().contains(at)) return nullptr;
    QWidget* const child = topLevel.childAt(at);
    return WindowWidget::FindWindow(child ? child : &topLevel);
}

Qt::CursorShape ToShape(Cursor cursor)
{
    switch (cursor) {
    case Cursor::Arrow: return Qt::ArrowCursor;
    case Cursor::Hand: return Qt::PointingHandCursor;
    case Cursor::Cross: return Qt::CrossCursor;
    case Cursor::Wait: return Qt::WaitCursor;
    case Cursor::No: return Qt::ForbiddenCursor;
    case Cursor::Text: return Qt::IBeamCursor;
    case Cursor::SizeWidth: return Qt::SizeHorCursor;
    case Cursor::SizeHeight: return Qt::SizeVerCursor;
    case Cursor::SizeAll: return Qt::SizeAllCursor;
    }
    return Qt::ArrowCursor;
}

// From the window up to its top-level one; the first that takes the message ends its way.
bool Translate(CWnd& window, const Msg& msg)
{
    CWnd* const topLevel = window.GetTopLevel();
    for (CWnd* each = &window; each; each = each == topLevel ? nullptr : each->GetParent()) {
        const HWND asked = each->GetSafeHwnd();
        if (each->PreTranslateMessage(msg) || FromHandle(asked) != each) return true;
    }
    return false;
}
} // namespace

bool IsWithin(const CWnd& window, const CWnd* outer)
{
    const CWnd* each = &window;
    while (each && each != outer)
        each = each->GetParent();
    return each != nullptr;
}

WindowInput& WindowInput::Get()
{
    static WindowInput input;
    return input;
}

namespace
{
std::set<int> heldKeys;
std::pair<quint32, quint64> released; // the last key that went up, by its place on the keyboard, and when

// A key that is let go in another program is never heard of.
void FollowKeys(const QEvent& event)
{
    if (event.type() == QEvent::WindowDeactivate) heldKeys.clear();
    if (event.type() != QEvent::KeyPress && event.type() != QEvent::KeyRelease) return;
    const auto& key = static_cast<const QKeyEvent&>(event);
    const int code = ToVirtualKey(key.key(), key.modifiers().testFlag(Qt::KeypadModifier));
    if (event.type() == QEvent::KeyPress) {
        heldKeys.insert(code);
    } else {
        heldKeys.erase(code);
        released = {key.nativeScanCode(), key.timestamp()};
    }
}

// A key that is held down goes up and down again at one moment. The toolkit overlooks that every other time. Keys that
// come without a place or a time, as some input methods and tools pass them on, are never taken for held ones.
bool IsOverlookedRepeat(const QKeyEvent& press)
{
    const std::pair place(press.nativeScanCode(), press.timestamp());
    return !press.isAutoRepeat() && place.first != 0 && place.second != 0 && place == released;
}

// As what it is: else it would press the toolkit's buttons too, once for each time.
void SendRepeat(QWidget& receiver, QKeyEvent& press)
{
    QKeyEvent repeat(press.type(),
                     press.key(),
                     press.modifiers(),
                     press.nativeScanCode(),
                     press.nativeVirtualKey(),
                     press.nativeModifiers(),
                     press.text(),
                     true,
                     static_cast<ushort>(press.count()));
    repeat.setTimestamp(press.timestamp());
    QCoreApplication::sendEvent(&receiver, &repeat);
    press.setAccepted(repeat.isAccepted());
}

void LetGo(CPoint place, QWidget& receiver, const QMouseEvent& release)
{
    const QPointF at(place.x, place.y);
    for (const bool isMove : {true, false}) {
        QMouseEvent event(isMove ? QEvent::MouseMove : release.type(),
                          receiver.mapFromGlobal(at),
                          receiver.window()->mapFromGlobal(at),
                          at,
                          isMove ? Qt::NoButton : release.button(),
                          isMove ? release.buttons() | release.button() : release.buttons(),
                          release.modifiers(),
                          release.pointingDevice());
        const QPointer<QWidget> alive(&receiver);
        QCoreApplication::sendEvent(&receiver, &event);
        if (!alive) return;
    }
}

bool IsMouse(const QEvent& event)
{
    return event.type() == QEvent::MouseMove || event.type() == QEvent::MouseButtonPress ||
           event.type() == QEvent::MouseButtonRelease || event.type() == QEvent::MouseButtonDblClick;
}
} // namespace

bool IsKeyHeld(int code) { return heldKeys.contains(code); }

bool WindowInput::Take(QWidget& receiver, QEvent& event)
{
    FollowKeys(event);
    if (event.type() == QEvent::KeyPress && IsOverlookedRepeat(static_cast<QKeyEvent&>(event)))
        return SendRepeat(receiver, static_cast<QKeyEvent&>(event)), true;
    if (IsMouse(event)) {
        const auto& mouse = static_cast<const QMouseEvent&>(event);
        if (const auto place = Presses::Get().FollowMouse(mouse)) return LetGo(*place, receiver, mouse), true;
    }
    // As the second click of two, when the first has closed the window.
    if (event.isInputEvent() && WindowWidget::HasLostWindow(receiver)) return true;
    const QPointer<QWidget> alive(event.isInputEvent() ? &receiver : nullptr);
    const bool isTaken = TellWindows(receiver, event);
    return isTaken || (event.isInputEvent() && !alive); // a handler that lets the program run may outlive its widget
}

bool WindowInput::TellWindows(QWidget& receiver, QEvent& event)
{
    switch (event.type()) {
    case QEvent::MouseMove:
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick: return TakeMouse(receiver, static_cast<QMouseEvent&>(event));
    case QEvent::Wheel: return TakeWheel(receiver, static_cast<QWheelEvent&>(event));
    case QEvent::KeyPress:
    case QEvent::KeyRelease: return TakeKey(receiver, static_cast<QKeyEvent&>(event));
    case QEvent::Paint: Questions::Get().OnPaint(*receiver.window()); return false;
    case QEvent::FocusIn:
        if (CWnd* const window = WindowWidget::FindWindow(&receiver);
            window && &receiver != WindowWidget::Of(*window)) {
            // Told late that a window is active which is hidden by then, the toolkit passes over what cannot be seen.
            CWnd* const last = receiver.isVisible() ? nullptr : FromHandle(window->GetTopLevel()->lastFocus_);
            if (last && last != window) last->SetFocus();
            else SetFocus(window);
        }
        return false;
    case QEvent::Leave:
        if (receiver.isWindow() && WindowWidget::FindWindow(&receiver)) SetHover(nullptr);
        return false;
    default: return false;
    }
}

template <class R, class... A>
bool WindowInput::Tell(CWnd& window, const Message<R(A...)>& kind, std::type_identity_t<A>... arguments)
{
    auto call = kind(std::move(arguments)...);
    const HWND target = window.GetSafeHwnd();
    const Msg msg{call.number, message::SignatureOf<R(A...)>(), &call.arguments, nullptr, target};
    const bool isTranslated = Translate(window, msg);
    if (!isTranslated) {
        passOn_ = false;
        message::Deliver(target, msg);
    }
    isTranslated_ = isTranslated; // whatever else came meanwhile
    return isTranslated || !std::exchange(passOn_, false);
}

namespace
{
// With the window itself, up to its top-level one.
std::vector<HWND> ListAround(CWnd* window)
{
    std::vector<HWND> around;
    for (CWnd* const topLevel = window->GetTopLevel(); window;
         window = window == topLevel ? nullptr : window->GetParent())
        around.push_back(window->GetSafeHwnd());
    return around;
}

// False: that has ended the window.
bool TellOfClick(CWnd& clicked)
{
    const auto* const around = FindAround<ILeavesKeyboard>(&clicked);
    if (around && around->LeavesKeyboard(clicked)) {
        Visits::Get().PassThrough(clicked.GetTopLevel()->GetSafeHwnd());
        return true;
    }
    const HWND window = clicked.GetSafeHwnd();
    for (const HWND each : ListAround(GetFocusIn(*clicked.GetTopLevel())))
        if (FromHandle(window)) SendMessage(each, WM_CLICKED(clicked));
    return FromHandle(window) != nullptr;
}
} // namespace

// In a menu, or in a list that has dropped down, or beside it.
bool WindowInput::TakePopupPress(QWidget& popup, QMouseEvent& press)
{
    QWidget* const clicked = QApplication::widgetAt(press.globalPosition().toPoint());
    if (!WindowWidget::FindWindow(clicked)) return !Presses::Get().Counts({}, press);
    const auto turn = [this, clicked] { TurnTo(*clicked); };
    if (clicked != popup.window()->parentWidget()) QMetaObject::invokeMethod(clicked, turn, Qt::QueuedConnection);
    return false;
}

void WindowInput::TurnTo(QWidget& clicked)
{
    CWnd* window = WindowWidget::FindWindow(&clicked);
    CWnd* const topLevel = window ? window->GetTopLevel() : nullptr;
    const bool isPassive = clicked.window()->windowType() == Qt::ToolTip;
    if (!topLevel || isPassive || !topLevel->IsWindowEnabled()) return;
    if (topLevel != GetActiveWindow()) topLevel->SetForegroundWindow();
    const QPointer<QLineEdit> field = qobject_cast<QLineEdit*>(&clicked);
    if (!TellOfClick(*window)) return;
    for (const HWND each : std::views::reverse(ListAround(window)))
        SendMessage(each, WM_CLICKEDASIDE());
    if (field) field->setFocus(Qt::MouseFocusReason);
}

bool WindowInput::TakeMouse(QWidget& receiver, QMouseEvent& event)
{
    CWnd* const owner = WindowWidget::FindWindow(&receiver);
    const QPoint onScreen = event.globalPosition().toPoint();
    const bool isPress = event.type() == QEvent::MouseButtonPress || event.type() == QEvent::MouseButtonDblClick;
    if (event.type() == QEvent::MouseButtonRelease && Presses::Get().IsLetGo(event)) return true;
    if (!owner) return isPress && TakePopupPress(receiver, event);
    if (isPress) UncoverQuestions(*receiver.window());
    const bool isControl = &receiver != WindowWidget::Of(*owner);

    CWnd* window = FromHandle(capture_);
    if (!window) {
        // A real control keeps the mouse that was pressed in it.
        window = FindEnabled(isControl ? owner : FindWindowIn(*receiver.window(), onScreen));
        SetHover(window);
        if (!window && isPress) Visits::Get().OnReturn(*owner->GetTopLevel());
        if (!window) return true;
        if (!isControl) AskCursor(*window, onScreen);
        if (FromHandle(hover_) != window) return true;
    }

    const Keys keys = ToKeys(event.modifiers(), event.buttons());
    const CPoint at = window->ScreenToClient({onScreen.x(), onScreen.y()});
    if (event.type() == QEvent::MouseMove && event.buttons() == Qt::NoButton)
        TipWindow::Get().Follow(*window, onScreen);
    else TipWindow::Get().Leave();
    if (event.type() == QEvent::MouseMove) return Tell(*window, WM_MOUSEMOVE, keys, at);

    if (isPress && !Presses::Get().Counts(window->GetTopLevel()->GetSafeHwnd(), event, window)) return true;
    const bool isSecond = isPress && Presses::Get().EndsDoubleClick(event, window->GetSafeHwnd());
    const bool isDouble = isSecond && window->wantsDoubleClicks_;
    if (isPress) CancelPassivePopups(*window);
    if (isPress && !isDouble && !TellOfClick(*window)) return true;
    switch (event.button()) {
    case Qt::LeftButton:
        return Tell(*window, isDouble ? WM_LBUTTONDBLCLK : isPress ? WM_LBUTTONDOWN : WM_LBUTTONUP, keys, at);
    case Qt::RightButton:
        return Tell(*window, isDouble ? WM_RBUTTONDBLCLK : isPress ? WM_RBUTTONDOWN : WM_RBUTTONUP, keys, at);
    case Qt::MiddleButton: return Tell(*window, isPress ? WM_MBUTTONDOWN : WM_MBUTTONUP, keys, at);
    default: return !isControl;
    }
}

bool WindowInput::TakeWheel(QWidget& receiver, QWheelEvent& event)
{
    CWnd* const owner = WindowWidget::FindWindow(&receiver);
    if (!owner) return false;
    const QPoint onScreen = event.globalPosition().toPoint();
    const bool isControl = &receiver != WindowWidget::Of(*owner);
    CWnd* window = FindEnabled(isControl ? owner : FindWindowIn(*receiver.window(), onScreen));
    if (!window) return true;

    wheelRest_ += event.angleDelta().y();
    const int steps = wheelRest_ / kWheelStep;
    TipWindow::Get().Leave();
    wheelRest_ %= kWheelStep;
    if (steps == 0) return !isControl;
    const Keys keys = ToKeys(event.modifiers(), event.buttons());
    CWnd* const topLevel = window->GetTopLevel();
    for (; window; window = window == topLevel ? nullptr : window->GetParent()) {
        const CWnd::Call call(*window);
        passOn_ = false;
        const bool taken = window->OnMouseWheel(keys, steps, window->ScreenToClient({onScreen.x(), onScreen.y()}));
        if (std::exchange(passOn_, false) && isControl) return false;
        if (taken || !call.HasWindow()) return true;
    }
    return true;
}

// The focus window, if it lies in the top-level window that got the key; that one itself otherwise. A button that
// awaits an answer leaves the keys to what lies around it: half a code would be another one.
CWnd* WindowInput::GetKeyTarget(QWidget& receiver) const
{
    CWnd* const topLevel = WindowWidget::FindWindow(receiver.window());
    if (!topLevel || !topLevel->IsWindowEnabled()) return nullptr;
    CWnd* const focus = FromHandle(focus_);
    return focus && focus->GetTopLevel() == topLevel ? FindEnabled(focus) : topLevel;
}

// The display goes on telling the window behind of his keys until the dialog has the keyboard. Half a code would be
// another one.
void WindowInput::TypeAhead(QWidget& receiver, QKeyEvent& press)
{
    const CWnd* const blocked = WindowWidget::FindWindow(receiver.window());
    const CWnd* const dialog = blocked ? FindDialogFor(*blocked) : nullptr;
    QWidget* const field = dialog ? WindowWidget::Of(*dialog)->focusWidget() : nullptr;
    const CWnd* const holder = WindowWidget::FindWindow(field);
    const bool isText = !IsCommand(press) && !press.text().isEmpty() && press.text().front().isPrint();
    if (dialog && Writes(press)) Questions::Get().CutOff(dialog->GetSafeHwnd());
    if (isText && IsField(holder)) static_cast<QObject*>(field)->event(&press); // it is not active yet
    else if (dialog && isText) QApplication::beep();                            // nobody takes it
}

bool WindowInput::TakeKey(QWidget& receiver, QKeyEvent& event)
{
    const bool isPress = event.type() == QEvent::KeyPress;
    if (!WindowWidget::FindWindow(&receiver)) return isPress && !Presses::Get().CountsInMenu(event);
    CWnd* const window = GetKeyTarget(receiver);
    if (!window && isPress) TypeAhead(receiver, event);
    if (!window) return true;
    if (isPress && !Presses::Get().Counts(window->GetTopLevel()->GetSafeHwnd(), event, FromHandle(focus_))) return true;
    const HWND target = window->GetSafeHwnd();
    const bool isOnPad = event.modifiers().testFlag(Qt::KeypadModifier);
    const Key key{ToVirtualKey(event.key(), isOnPad),
                  ToKeys(event.modifiers(), QApplication::mouseButtons()),
                  event.isAutoRepeat(),
                  isOnPad};
    if (!isPress) return Tell(*window, WM_KEYUP, key);

    TipWindow::Get().Leave();
    const bool isControl = WindowWidget::FindWindow(&receiver) == window && &receiver != WindowWidget::Of(*window);
    const QPointer<QWidget> control(isControl ? &receiver : nullptr);
    const bool isTaken = Tell(*window, WM_KEYDOWN, key);
    if (key.code == VK_RETURN && control && focus_ == target) LineEdit::OnEntered(*control);
    if (isTranslated_ || (isControl && isTaken)) return true; // a command's key is no text
    const CString text = event.text().toStdString();
    if (key.held.alt && !text.empty()) return true; // a letter that no menu has is no text either
    if (text.empty() || FromHandle(target) != window) return !isControl;
    const bool isCommand = key.held.control && event.text().front().isPrint(); // such as Control with a figure
    const bool isText = !isCommand && Tell(*window, WM_CHAR, text);
    const bool isForControl = isControl && !dynamic_cast<const CButton*>(FromHandle(target));
    const bool isCharacter = event.key() < Qt::Key_Escape;
    if (isCharacter && !isTaken && !isText && !isForControl) Presses::Get().OnUntaken();
    return isText;
}

void WindowInput::SetHover(CWnd* window)
{
    const HWND now = window ? window->GetSafeHwnd() : HWND{};
    if (now == hover_) return;
    CWnd* const last = FromHandle(std::exchange(hover_, now));
    if (!window) TipWindow::Get().Leave();
    if (!last) return;
    const CWnd::Call call(*last);
    last->OnMouseLeave();
}

void WindowInput::AskCursor(CWnd& window, QPoint onScreen)
{
    CWnd* const topLevel = window.GetTopLevel();
    for (CWnd* each = &window; each; each = each == topLevel ? nullptr : each->GetParent()) {
        const CWnd::Call call(*each);
        if (each->OnSetCursor(each->ScreenToClient({onScreen.x(), onScreen.y()})) || !call.HasWindow()) return;
    }
    SetCursor(Qt::ArrowCursor);
}

void WindowInput::SetCursor(const QCursor& cursor)
{
    const CWnd* const window = FromHandle(capture_ ? capture_ : hover_);
    if (!window) return;
    // Unless a button is held, the toolkit shows the cursor of the window under the pointer, whoever has the capture.
    WindowWidget* const pointed =
        capture_ ? dynamic_cast<WindowWidget*>(QApplication::widgetAt(QCursor::pos())) : nullptr;
    for (WindowWidget* const widget : {WindowWidget::Of(*window), pointed}) {
        if (widget && widget->cursor() != cursor) widget->setCursor(cursor);
    }
}

void WindowInput::SetFocus(CWnd* window)
{
    const HWND now = window ? window->GetSafeHwnd() : HWND{};
    if (window) {
        const CWnd* const before = FromHandle(std::exchange(window->GetTopLevel()->lastFocus_, now));
        if (before) FollowFocus(*before, *window);
    }
    // In another window than the one that he works in this is a wish. Activate fulfils it when he comes there.
    const CWnd* const active = GetActiveWindow();
    if (now == focus_ || (window && active && active != window->GetTopLevel())) return;
    CWnd* const last = FromHandle(std::exchange(focus_, now));
    if (last) {
        const CWnd::Call call(*last);
        last->OnKillFocus();
    }
    if (CWnd* const next = focus_ == now ? FromHandle(now) : nullptr) {
        const CWnd::Call call(*next);
        next->OnSetFocus();
    }
}

void WindowInput::SetCapture(CWnd* window)
{
    const HWND now = window ? window->GetSafeHwnd() : HWND{};
    if (now == capture_) return;
    CWnd* const last = FromHandle(std::exchange(capture_, now));
    if (!last) return;
    const CWnd::Call call(*last);
    last->OnCaptureLost();
}

void WindowInput::Forget(HWND window)
{
    for (HWND* const place : {&focus_, &capture_, &hover_}) {
        if (*place == window) *place = {};
    }
}

// The innermost one over that window, or over the one beside which it floats. Once he has answered that, it can only go
// on after those that have opened later.
CWnd* WindowInput::FindDialogFor(const CWnd& window)
{
    const std::vector<HWND> waiting = Questions::Get().List();
    CWnd* found = nullptr;
    for (const HWND each : waiting)
        if (CWnd* const dialog = FromHandle(each); dialog && IsWithin(window, dialog->GetParent())) found = dialog;
    return found || waiting.empty() ? found : FromHandle(waiting.back());
}

namespace
{
// A click beside a question must not leave the keyboard with a window that takes no keys. But several that come up
// together have it in turn, each for a moment, until the desktop gives it to the one to which he is led.
void LeadToDialogOf(const CWnd& topLevel)
{
    constexpr int kMoment = 50; // milliseconds
    QTimer::singleShot(kMoment, [window = topLevel.GetSafeHwnd()] {
        const CWnd* const active = GetActiveWindow();
        if (!active || active->GetSafeHwnd() != window || active->IsWindowEnabled()) return;
        Visits::Get().OnReturn(*active);
        if (CWnd* const dialog = WindowInput::FindDialogFor(*active)) dialog->SetForegroundWindow();
    });
}
} // namespace

void WindowInput::Activate(CWnd& topLevel, bool active)
{
    const CWnd::Call call(topLevel);
    FollowWork();
    if (active) {
        if (!topLevel.IsWindowEnabled() && FindDialogFor(topLevel)) return LeadToDialogOf(topLevel);
        Presses::Get().OnActivate(topLevel);
        const bool comesBack = Visits::Get().ComesBack(topLevel.GetSafeHwnd());
        RaiseOpener(topLevel);
        Visits::Get().OnActivate(topLevel);
        topLevel.OnActivate(true);
        if (!call.HasWindow()) return;
        QWidget* const widget = WindowWidget::Of(topLevel);
        CWnd* last = FromHandle(topLevel.lastFocus_);
        if (last && !WindowWidget::Of(*last)->isVisibleTo(widget)) last = nullptr; // a button, gone with what it opened
        // He does not know any more which button Enter would press.
        if (comesBack && dynamic_cast<CButton*>(last)) return topLevel.SetFocus();
        // An editor of its own, such as that of a label, keeps the keyboard; so does what he has pressed to come here.
        QWidget* const within = widget->focusWidget();
        if (last && within && within != WindowWidget::Of(*last))
            if (CWnd* const holder = WindowWidget::FindWindow(within)) return SetFocus(holder);
        if (!GetFocus() || FromHandle(focus_)->GetTopLevel() != &topLevel) (last ? last : &topLevel)->SetFocus();
        return;
    }
    CWnd* const focus = FromHandle(focus_);
    if (focus && focus->GetTopLevel() == &topLevel) SetFocus(nullptr);
    // What holds the mouse in the other window may be the press that has activated it.
    CWnd* const capturing = FromHandle(capture_);
    if (capturing && !WindowWidget::Of(*capturing->GetTopLevel())->isActiveWindow())
        SendMessage(capturing->GetSafeHwnd(), WM_CANCELMODE());
    if (call.HasWindow()) topLevel.OnActivate(false);
}

// Posted, so that no window ends while the press is on its way.
void WindowInput::CancelPassivePopups(const CWnd& userTurnedTo)
{
    for (QWidget* const widget : QApplication::topLevelWidgets()) {
        const bool isPassive = widget->isVisible() && widget->windowType() == Qt::ToolTip;
        const CWnd* const popup = isPassive ? WindowWidget::FindWindow(widget) : nullptr;
        if (popup && popup->GetParent() && !IsWithin(userTurnedTo, popup->GetParent()))
            PostMessage(popup->GetSafeHwnd(), WM_CANCELMODE());
    }
}

// What a window does by itself with its input: a real control inside it takes it over.
void CWnd::OnMouseMove(Keys, CPoint) { WindowInput::Get().PassOn(); }
void CWnd::OnLButtonDown(Keys, CPoint) { WindowInput::Get().PassOn(); }
void CWnd::OnLButtonUp(Keys, CPoint) { WindowInput::Get().PassOn(); }
void CWnd::OnLButtonDblClk(Keys, CPoint) { WindowInput::Get().PassOn(); }
void CWnd::OnRButtonDown(Keys, CPoint) { WindowInput::Get().PassOn(); }
void CWnd::OnRButtonDblClk(Keys, CPoint) { WindowInput::Get().PassOn(); }
void CWnd::OnMButtonDown(Keys, CPoint) { WindowInput::Get().PassOn(); }
void CWnd::OnMButtonUp(Keys, CPoint) { WindowInput::Get().PassOn(); }
void CWnd::OnKeyDown(Key) { WindowInput::Get().PassOn(); }
void CWnd::OnKeyUp(Key) { WindowInput::Get().PassOn(); }
void CWnd::OnChar(const CString&) { WindowInput::Get().PassOn(); }

std::optional<ToolTip> CWnd::OnToolHitTest(CPoint) { return {}; }

bool CWnd::OnMouseWheel(Keys, int, CPoint)
{
    WindowInput::Get().PassOn();
    return false;
}

void CWnd::OnRButtonUp(Keys, CPoint at) { SendMessage(hwnd_, WM_CONTEXTMENU(ClientToScreen(at))); }

void CWnd::OnContextMenu(CPoint onScreen)
{
    if (GetTopLevel() != this) SendMessage(parent_->hwnd_, WM_CONTEXTMENU(onScreen));
}

// What he types out of his sight could send an order.
void CWnd::SetFocus()
{
    if (!widget_) return;
    if (!widget_->isWindow() && !widget_->isVisibleTo(widget_->window())) return parent_->SetFocus();
    const Call call(*this);
    WindowInput::Get().SetFocus(this);
    if (call.HasWindow() && GetTopLevel()->lastFocus_ == hwnd_) widget_->setFocus();
}

bool CWnd::HasFocus() const { return hwnd_ && WindowInput::Get().GetFocus() == hwnd_; }

void CWnd::SetCapture()
{
    if (hwnd_) WindowInput::Get().SetCapture(this);
}

void CWnd::ReleaseCapture()
{
    if (HasCapture()) WindowInput::Get().SetCapture(nullptr);
}

bool CWnd::HasCapture() const { return hwnd_ && WindowInput::Get().GetCapture() == hwnd_; }

CWnd* WindowInput::GetFocusIn(CWnd& topLevel)
{
    CWnd* const last = FromHandle(topLevel.lastFocus_);
    return last && last->GetTopLevel() == &topLevel ? last : &topLevel;
}

CWnd* GetFocusIn(CWnd& topLevel) { return WindowInput::GetFocusIn(topLevel); }
CWnd* GetActiveWindow() { return WindowWidget::FindWindow(QApplication::activeWindow()); }
CWnd* GetFocus() { return FromHandle(WindowInput::Get().GetFocus()); }
CWnd* WindowFromPoint(CPoint onScreen) { return FindWindowAt({onScreen.x, onScreen.y}); }
void SetCursor(Cursor cursor) { WindowInput::Get().SetCursor(ToShape(cursor)); }

void SetCursor(CursorId id)
{
    // Asked for with each move of the mouse. Never ended: a picture must not outlive the toolkit.
    static auto& known = *new std::map<int, QCursor>;
    const auto [found, isNew] = known.try_emplace(id.value, Qt::ArrowCursor);
    const PictureResource* const picture = isNew ? FindResource(id) : nullptr;
    if (picture) {
        const QPixmap pixmap = QPixmap::fromImage(CBitmap(picture->file).GetPicture());
        found->second = QCursor(pixmap, picture->hotSpot.x, picture->hotSpot.y);
    }
    WindowInput::Get().SetCursor(found->second);
}
Keys GetHeldKeys() { return ToKeys(QApplication::queryKeyboardModifiers(), QApplication::mouseButtons()); }
CPoint GetCursorPos() { return FromToolkit(QCursor::pos()); }
