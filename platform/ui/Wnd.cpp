#include "ui/Wnd.h"

#include "core/Log.h"
#include "ui/Topmost.h"
#include "ui/inside/Convert.h"
#include "ui/inside/Front.h"
#include "ui/inside/Handling.h"
#include "ui/inside/Presses.h"
#include "ui/inside/Visits.h"
#include "ui/inside/WindowInput.h"
#include "ui/inside/WindowList.h"
#include "ui/inside/WindowWidget.h"

#include <QApplication>
#include <QPointer>
#include <QWindow>
#include <cassert>
#include <exception>

namespace
{
Qt::WindowFlags GetKind(const CreateStruct& create)
{
    if (create.style & WS_CHILD) return Qt::Widget;
    if (create.passive) return Qt::ToolTip;
    Qt::WindowFlags kind = create.parent ? Qt::Dialog : Qt::Window;
    kind.setFlag(Qt::FramelessWindowHint, (create.style & WS_POPUP) && !(create.style & WS_CAPTION));
    kind.setFlag(Qt::WindowStaysOnTopHint, create.topmost);
    return kind;
}

// It comes to the front, but not over the question, the order form or the ladder that he works in: his next press would
// go to it. With it some window managers bring its owner forward. In sight already, it covers nothing else that he has
// pinned.
void RaiseBesideWork(QWidget& beside)
{
    FollowWork(); // it may be pinned
    if (!IsUncovered(beside)) beside.raise();
    QWidget* const active = QApplication::activeWindow();
    if (!active) return;
    const QWidget* const owner = beside.parentWidget();
    const bool bringsOwner = owner && owner->window()->isVisible() && owner->window() != active;
    const bool coversWork = active->windowType() == Qt::Dialog && CoversWork(beside, *active);
    if (bringsOwner || coversWork) active->raise();
}

// Hints and notices are none: he works on beside them.
bool IsWorkedIn(const QWidget& widget) { return widget.isWindow() && widget.windowType() != Qt::ToolTip; }

// A desktop that learns of a short hiding only after the window is shown again forgets that it stands above all others.
// The toolkit makes the desktop a new window when the flags change.
void HideTopmost(QWidget& widget)
{
    const bool wasSeen = widget.windowHandle() && widget.windowHandle()->isExposed();
    const QPointer<QWidget> self(&widget);
    widget.hide();
    if (wasSeen || !self) return;
    widget.setWindowFlag(Qt::WindowStaysOnTopHint, false);
    widget.setWindowFlag(Qt::WindowStaysOnTopHint, true);
}
} // namespace

std::vector<HWND>& GetHandlingWindows()
{
    static std::vector<HWND> windows;
    return windows;
}

// The destructor takes the address back, unless the window has ended; the optimiser sees only the "unless".
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdangling-pointer"
CWnd::Call::Call(CWnd& window)
    : window_(&window), hwnd_(window.hwnd_), outer_(std::exchange(window.innermostCall_, this))
{
    GetHandlingWindows().push_back(hwnd_);
}
#pragma GCC diagnostic pop

CWnd::Call::~Call()
{
    GetHandlingWindows().pop_back();
    if (!window_) return;
    window_->innermostCall_ = outer_;
    if (!outer_ && window_->endsWithWindow_ && !window_->hwnd_) delete window_;
}

CWnd::CWnd() = default;

CWnd::~CWnd()
{
    for (Call* call = innermostCall_; call; call = call->outer_)
        call->window_ = nullptr;
    assert(!hwnd_ && "DestroyWindow comes before the object's end");
    if (!hwnd_) return;
    widget_->Discard();
    Remove();
}

bool CWnd::Create(const CreateStruct& create)
{
    assert(!hwnd_);
    if (create.parent && !create.parent->hwnd_) return false;
    parent_ = create.parent;
    id_ = create.id;
    isEnabled_ = (create.style & WS_DISABLED) == 0;
    wantsDoubleClicks_ = create.doubleClicks;
    widget_ = new WindowWidget(*this, parent_ ? parent_->widget_ : nullptr, GetKind(create));
    widget_->setGeometry(ToToolkit(create.rect));
    widget_->hide(); // else it would appear together with its parent
    hwnd_ = AddWindow(*this);
    if (parent_) parent_->children_.push_back(hwnd_);
    if (!create.title.empty()) SetWindowText(create.title);

    const Call call(*this);
    bool accepted = false;
    try {
        accepted = OnCreate();
    } catch (const std::exception& fault) {
        LogLine(Format("A window could not be made: %s", fault.what()));
    }
    if (call.HasWindow() && !accepted) DestroyWindow();
    if (call.HasWindow()) TellSize();
    if (call.HasWindow() && (create.style & WS_VISIBLE)) ShowWindow(true);
    return call.HasWindow();
}

void CWnd::DestroyWindow()
{
    // From inside its own end nothing is left to do; told already by a parent that ends, it may go at once.
    if (!hwnd_ || end_ == End::Telling) return;
    const Call call(*this);
    // Not the active window alone: there is none yet behind a question that he has answered by this.
    const bool isHere = QApplication::applicationState() == Qt::ApplicationActive && Visits::Get().IsIn(hwnd_);
    const WndPtr<CWnd> next(isHere ? Visits::Get().FindNext(*this, false) : nullptr);
    if (end_ == End::None) TellDestroy();
    if (IsWorkedIn(*widget_) && widget_->isVisible()) Presses::Get().OnHide(*this);
    widget_->Discard();
    Remove();
    // Or else whoever waits for an answer behind this window would be without the keyboard.
    if (!next || !next->IsWindowVisible()) return;
    Visits::Get().LeadOn(*next);
}

void CWnd::TellDestroy()
{
    end_ = End::Telling;
    OnDestroy();
    // Handles, because a window may end others of them on its way out.
    for (const HWND child : std::vector(children_)) {
        CWnd* const window = FromHandle(child);
        if (window && window->end_ == End::None) window->TellDestroy();
    }
    end_ = End::Told;
}

void CWnd::Remove()
{
    const Call call(*this);
    for (const HWND child : std::exchange(children_, {})) {
        if (CWnd* const window = FromHandle(child)) window->Remove();
    }
    WindowInput::Get().Forget(hwnd_);
    if (parent_) std::erase(parent_->children_, hwnd_);
    RemoveWindow(std::exchange(hwnd_, {}));
    std::exchange(widget_, nullptr)->LetGo();
    parent_ = nullptr;
    end_ = End::None;
    toldSize_.reset();
    PostNcDestroy();
}

bool CWnd::WindowProc(const Msg& msg)
{
    if (Handle(msg)) return true;
    if (msg.Get(WM_FRAMECLOSED)) {
        const Presses::Handling press(hwnd_);
        SendMessage(hwnd_, WM_CLOSE());
        return true;
    }
    static const std::array lines{
        MakeLine(WM_MOUSEMOVE, &CWnd::OnMouseMove),
        MakeLine(WM_LBUTTONDOWN, &CWnd::OnLButtonDown),
        MakeLine(WM_LBUTTONUP, &CWnd::OnLButtonUp),
        MakeLine(WM_LBUTTONDBLCLK, &CWnd::OnLButtonDblClk),
        MakeLine(WM_RBUTTONDOWN, &CWnd::OnRButtonDown),
        MakeLine(WM_RBUTTONUP, &CWnd::OnRButtonUp),
        MakeLine(WM_RBUTTONDBLCLK, &CWnd::OnRButtonDblClk),
        MakeLine(WM_MBUTTONDOWN, &CWnd::OnMButtonDown),
        MakeLine(WM_MBUTTONUP, &CWnd::OnMButtonUp),
        MakeLine(WM_CONTEXTMENU, &CWnd::OnContextMenu),
        MakeLine(WM_KEYDOWN, &CWnd::OnKeyDown),
        MakeLine(WM_KEYUP, &CWnd::OnKeyUp),
        MakeLine(WM_CHAR, &CWnd::OnChar),
        MakeLine(WM_COMMAND, &CWnd::OnCommand),
        MakeLine(WM_CANCELMODE, &CWnd::OnCancelMode),
        MakeLine(WM_CLOSE, &CWnd::OnClose),
    };
    const auto line = std::ranges::find_if(lines, [&msg](const Line& each) { return each.Fits(msg); });
    if (line != lines.end()) line->Run(*this, msg);
    return line != lines.end();
}

void message::Deliver(HWND window, Msg msg)
{
    CWnd* const target = FromHandle(window);
    if (!target) return;
    msg.window = window;
    const CWnd::Call call(*target);
    try {
        target->WindowProc(msg);
    } catch (const std::exception& fault) {
        LogLine(Format("Message 0x%X was not handled to its end: %s", msg.number, fault.what()));
    }
}

std::vector<HWND> message::GetDescendants(HWND window)
{
    std::vector<HWND> found;
    const auto add = [&found](const auto& self, const CWnd& parent) -> void {
        for (CWnd* const child : parent.GetChildren()) {
            if (child->GetTopLevel() == child) continue; // owned, not inside
            found.push_back(child->GetSafeHwnd());
            self(self, *child);
        }
    };
    if (const CWnd* const top = FromHandle(window)) add(add, *top);
    return found;
}

void CWnd::TellParent(const Msg& notice)
{
    if (parent_) message::Deliver(parent_->hwnd_, notice);
}

void CWnd::TellSize()
{
    const CSize size = GetClientRect().Size();
    if (!widget_ || toldSize_ == size) return;
    toldSize_ = size;
    const Call call(*this);
    OnSize(size);
}

void CWnd::TellMove()
{
    const Call call(*this);
    OnMove(FromToolkit(widget_->pos()));
}

CWnd* CWnd::GetTopLevel()
{
    CWnd* window = this;
    while (window->widget_ && !window->widget_->isWindow())
        window = window->parent_;
    return window;
}

std::vector<CWnd*> CWnd::GetChildren() const
{
    std::vector<CWnd*> children;
    for (const HWND child : children_)
        children.push_back(FromHandle(child));
    return children;
}

CWnd* CWnd::GetDlgItem(int id) const
{
    const auto children = GetChildren();
    const auto found = std::ranges::find(children, id, &CWnd::id_);
    return found == children.end() ? nullptr : *found;
}

void CWnd::SetParent(CWnd& parent)
{
    if (!widget_ || !parent.widget_ || widget_->isWindow()) return;
    const bool wasShown = !widget_->isHidden();
    std::erase(parent_->children_, hwnd_);
    parent_ = &parent;
    parent.children_.push_back(hwnd_);
    widget_->setParent(parent.widget_);
    widget_->setVisible(wasShown);
}

void CWnd::ShowWindow(bool show)
{
    if (!widget_ || widget_->isHidden() != show) return;
    const Call call(*this);
    OnShowWindow(show);
    if (!call.HasWindow()) return;
    if (!show && HasCapture()) ReleaseCapture();
    if (IsWorkedIn(*widget_)) show ? Presses::Get().OnShow(*this) : Presses::Get().OnHide(*this);
    if (!show && widget_->windowFlags().testFlag(Qt::WindowStaysOnTopHint)) HideTopmost(*widget_);
    else widget_->setVisible(show);
    // Else what he types would go on there out of his sight, and could send an order.
    if (!show && call.HasWindow() && !widget_->isWindow() && HoldsFocus(*this)) parent_->SetFocus();
    if (show && widget_ && !IsWorkedIn(*widget_)) Presses::Get().OnPart(*this);
    if (show && widget_->testAttribute(Qt::WA_ShowWithoutActivating)) BringWindowToTop();
    // A window that was hidden for a moment only would stay without the keyboard.
    if (show && widget_->isWindow() && !widget_->isActiveWindow() &&
        QApplication::focusWindow() == widget_->windowHandle()) {
        widget_->activateWindow();
    }
}

bool CWnd::IsWindowVisible() const { return widget_ && widget_->isVisible(); }

void CWnd::EnableWindow(bool enable)
{
    if (!hwnd_ || isEnabled_ == enable) return;
    isEnabled_ = enable;
    const Call call(*this);
    if (!enable && HasCapture()) OnCancelMode();
    if (call.HasWindow()) OnEnable(enable);
    // He has come back to it before it took keys again.
    CWnd* const focus = GetFocus();
    const bool hasKeyboard = focus && focus->GetTopLevel() == this;
    if (enable && call.HasWindow() && GetActiveWindow() == this && !hasKeyboard)
        WindowInput::Get().Activate(*this, true);
}

bool CWnd::IsWindowEnabled() const
{
    if (!hwnd_ || !isEnabled_) return false;
    return widget_->isWindow() || parent_->IsWindowEnabled();
}

void CWnd::BringWindowToTop()
{
    if (!widget_) return;
    if (widget_->testAttribute(Qt::WA_ShowWithoutActivating)) RaiseBesideWork(*widget_);
    else widget_->raise();
}

void CWnd::SetForegroundWindow()
{
    if (!widget_) return;
    widget_->window()->raise();
    const CWnd& topLevel = *GetTopLevel();
    CWnd* const dialog = topLevel.IsWindowEnabled() ? nullptr : WindowInput::FindDialogFor(topLevel);
    if (dialog && dialog != &topLevel) return dialog->SetForegroundWindow();
    if (GetActiveWindow() != &topLevel) Presses::Get().OnBring(topLevel.GetSafeHwnd());
    widget_->window()->activateWindow();
}

// The toolkit tells a hidden window its size only later, so it is told here.
void CWnd::MoveWindow(const CRect& rect)
{
    if (!widget_) return;
    const Call call(*this);
    if (rect != FromToolkit(widget_->geometry())) Presses::Get().OnPart(*this, GetWindowRect());
    widget_->setGeometry(ToToolkit(rect));
    if (call.HasWindow()) TellSize();
}

void CWnd::SetWindowPlacement(const WINDOWPLACEMENT& placement)
{
    if (!widget_ || !widget_->isWindow()) return;
    const Call call(*this);
    // The desktop remembers the place by itself, unless it is another one.
    if (placement.state == ShowState::Normal || placement.normal != GetWindowPlacement().normal) {
        widget_->setWindowState(Qt::WindowNoState);
        if (call.HasWindow()) MoveWindow(placement.normal);
    }
    if (!call.HasWindow()) return;
    switch (placement.state) {
    case ShowState::Normal: return;
    case ShowState::Minimized: return widget_->setWindowState(widget_->windowState() | Qt::WindowMinimized);
    case ShowState::Maximized: return widget_->setWindowState(Qt::WindowMaximized);
    case ShowState::FullScreen:
        const WndPtr<CWnd> active(GetActiveWindow());
        widget_->setWindowState(Qt::WindowFullScreen);
        // Some desktops give it the keyboard then. He goes on where he works.
        if (active && active.get() != this) active->SetForegroundWindow();
    }
}

WINDOWPLACEMENT CWnd::GetWindowPlacement() const
{
    if (!widget_) return {};
    const Qt::WindowStates states = widget_->windowState();
    const ShowState state = states & Qt::WindowMinimized    ? ShowState::Minimized
                            : states & Qt::WindowFullScreen ? ShowState::FullScreen
                            : states & Qt::WindowMaximized  ? ShowState::Maximized
                                                            : ShowState::Normal;
    return {state, FromToolkit(widget_->normalGeometry())};
}

CRect CWnd::GetClientRect() const { return widget_ ? CRect{0, 0, widget_->width(), widget_->height()} : CRect{}; }

CRect CWnd::GetWindowRect() const { return widget_ ? GetClientRect().Offset(ClientToScreen({})) : CRect{}; }

CPoint CWnd::ClientToScreen(CPoint at) const { return widget_ ? FromToolkit(widget_->mapToGlobal(ToToolkit(at))) : at; }

CPoint CWnd::ScreenToClient(CPoint at) const
{
    return widget_ ? FromToolkit(widget_->mapFromGlobal(ToToolkit(at))) : at;
}

void CWnd::SetWindowText(const CString& title)
{
    if (widget_) widget_->setWindowTitle(QString::fromStdString(title));
}

CString CWnd::GetWindowText() const { return widget_ ? widget_->windowTitle().toStdString() : CString(); }
