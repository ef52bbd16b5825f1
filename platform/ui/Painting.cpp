// How windows are drawn: their own operations, and the contexts that draw on them.
#include "ui/DC.h"
#include "ui/SystemColors.h"
#include "ui/Wnd.h"
#include "ui/inside/Convert.h"
#include "ui/inside/Surface.h"
#include "ui/inside/Typeface.h"
#include "ui/inside/WindowPicture.h"
#include "ui/inside/WindowWidget.h"

namespace
{
// A window that is none, or that nobody sees, is drawn on without effect.
std::shared_ptr<Surface> FindSurface(const CWnd& window)
{
    return window.IsWindowVisible() ? WindowPicture::Of(window)->GetSurface() : std::make_shared<Surface>(CSize{});
}

double GetPixelsPerPoint(const CWnd& window)
{
    const WindowWidget* const widget = WindowWidget::Of(window);
    return widget ? widget->devicePixelRatio() : 1;
}

void ShowChanges(HWND window, Surface& surface)
{
    // The context has kept only the handle, as the window may have ended while it was drawn on.
    const CWnd* const living = FromHandle(window);
    if (living) WindowPicture::Of(*living)->ShowChanges(surface);
}
} // namespace

void CWnd::Invalidate(bool erase) { InvalidateRect(GetClientRect(), erase); }

void CWnd::InvalidateRect(const CRect& rect, bool erase)
{
    if (widget_) widget_->picture.Invalidate(ToToolkit(rect), erase);
}

void CWnd::UpdateWindow()
{
    if (!widget_) return;
    // Painting runs the window's own handlers, which may destroy it; the pointer is null then, and
    // nothing is repainted.
    const QPointer<WindowWidget> widget(widget_);
    widget->picture.Paint();
    if (widget) widget->repaint();
}

void CWnd::ScrollWindow(CPoint by, const CRect& area)
{
    if (widget_) widget_->picture.Scroll(ToToolkit(by), ToToolkit(Intersect(area, GetClientRect())));
}

void CWnd::DrawTo(CDC& dc)
{
    if (widget_) widget_->picture.DrawTo(dc);
}

void CWnd::SetFont(const CFont& font)
{
    if (!widget_) return;
    widget_->picture.font = font;
    widget_->setFont(font.GetTypeface().GetToolkitFont());
}

CFont CWnd::GetFont() const
{
    // Without a font of its own a child takes its parent's, and so on upwards. A top-level window
    // does not ask its owner: it ends with the default font.
    if (widget_ && widget_->picture.font) return *widget_->picture.font;
    return parent_ && widget_ && !widget_->isWindow() ? parent_->GetFont() : CFont();
}

void CWnd::OnEraseBkgnd(CDC& dc) { dc.FillSolidRect(dc.GetClipBox(), GetSysColor(COLOR_BTNFACE)); }

// A window that its children cover, as frames and hosts of controls are, needs no picture.
void CWnd::OnPaint()
{
    // The context does the work by itself: it erases when it is made and shows the changes when it
    // ends.
    if (!widget_->picture.IsCovered()) CPaintDC dc(*this);
}

CDC::Canvas CPaintDC::Begin(CWnd& window)
{
    WindowPicture* const picture = WindowPicture::Of(window);
    if (!picture) return {FindSurface(window), {}, {}, {}};
    // The window is being drawn into another context, as by DrawTo: it shares that one's surface
    // and origin, and its clip is cut to the client area. What is invalid on the screen is not
    // taken here, and so still waits for its own painting.
    if (const CDC* const target = picture->target) {
        return {target->canvas_.surface,
                target->clip_ & CRgn(target->ToDevice(window.GetClientRect())),
                target->x_,
                target->y_};
    }
    return MakeCanvas(picture->GetSurface(), CRgn(picture->TakeInvalid()), GetPixelsPerPoint(window));
}

CPaintDC::CPaintDC(CWnd& window) : CDC(Begin(window)), window_(window.GetSafeHwnd())
{
    WindowPicture* const picture = WindowPicture::Of(window);
    if (!picture) return;
    if (picture->target) printing_ = picture->target->IsPrinting();
    // With a target the background is drawn in any case, and TakeErase is not called, so an erase
    // that is due on the screen stays due.
    if (picture->target || picture->TakeErase()) window.OnEraseBkgnd(*this);
}

CPaintDC::~CPaintDC() { ShowChanges(window_, GetSurface()); }

// Unlike CPaintDC it may draw on the whole client area, whatever is invalid, and erases nothing
// first. For a hidden window the clip is empty.
CClientDC::CClientDC(CWnd& window)
    : CDC(MakeCanvas(FindSurface(window), CRgn(window.IsWindowVisible() ? window.GetClientRect() : CRect{}),
                     GetPixelsPerPoint(window))),
      window_(window.GetSafeHwnd())
{
}
CClientDC::~CClientDC() { ShowChanges(window_, GetSurface()); }
