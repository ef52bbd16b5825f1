#include "ui/Wnd.h"

#include "ui/inside/WindowList.h"
#include "ui/inside/WindowWidget.h"

#include <cassert>
#include <utility>

namespace
{
QRect ToToolkit(const CRect& rect) { return {rect.left, rect.top, rect.Width(), rect.Height()}; }
} // namespace

CWnd::CWnd() = default;

CWnd::~CWnd()
{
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
    widget_ = new WindowWidget(*this, parent_ ? parent_->widget_ : nullptr, (create.style & WS_CHILD) != 0);
    widget_->setGeometry(ToToolkit(create.rect));
    hwnd_ = AddWindow(*this);
    if (parent_) parent_->children_.push_back(hwnd_);
    SetWindowText(create.title);

    const HWND self = hwnd_;
    if (!OnCreate()) DestroyWindow();
    if (FromHandle(self) != this) return false;
    TellSize();
    ShowWindow((create.style & WS_VISIBLE) != 0);
    return true;
}

void CWnd::DestroyWindow()
{
    if (!hwnd_ || destroying_) return;
    TellDestroy();
    widget_->Discard();
    Remove();
}

void CWnd::TellDestroy()
{
    destroying_ = true;
    OnDestroy();
    // Handles, because a window may end others of them on its way out.
    for (const HWND child : std::vector(children_)) {
        CWnd* const window = FromHandle(child);
        if (window && !window->destroying_) window->TellDestroy();
    }
}

void CWnd::Remove()
{
    for (const HWND child : std::exchange(children_, {})) {
        if (CWnd* const window = FromHandle(child)) window->Remove();
    }
    if (parent_) std::erase(parent_->children_, hwnd_);
    RemoveWindow(std::exchange(hwnd_, {}));
    std::exchange(widget_, nullptr)->LetGo();
    parent_ = nullptr;
    destroying_ = false;
    toldSize_.reset();
    PostNcDestroy();
}

void CWnd::TellSize()
{
    const CSize size = GetClientRect().Size();
    if (!widget_ || toldSize_ == size) return;
    toldSize_ = size;
    OnSize(size);
}

void CWnd::ShowWindow(bool show)
{
    if (widget_) widget_->setVisible(show);
}

bool CWnd::IsWindowVisible() const { return widget_ && widget_->isVisible(); }

// The toolkit tells a hidden window its size only later, so it is told here.
void CWnd::MoveWindow(const CRect& rect)
{
    if (!widget_) return;
    widget_->setGeometry(ToToolkit(rect));
    TellSize();
}

CRect CWnd::GetClientRect() const { return widget_ ? CRect{0, 0, widget_->width(), widget_->height()} : CRect{}; }

void CWnd::SetWindowText(const CString& title)
{
    if (widget_) widget_->setWindowTitle(QString::fromStdString(title));
}

CString CWnd::GetWindowText() const { return widget_ ? widget_->windowTitle().toStdString() : CString(); }
