#include "ui/inside/WindowPicture.h"

#include "core/Log.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"
#include "ui/SystemColors.h"
#include "ui/Wnd.h"
#include "ui/inside/Convert.h"
#include "ui/inside/Surface.h"
#include "ui/inside/WindowWidget.h"

#include <QCoreApplication>
#include <QPaintEvent>
#include <QWindow>
#include <exception>

WindowPicture::WindowPicture(WindowWidget& widget) : widget_(widget)
{
    widget.setAttribute(Qt::WA_OpaquePaintEvent);
    widget.installEventFilter(this);
}

WindowPicture::~WindowPicture() = default;

WindowPicture* WindowPicture::Of(const CWnd& window)
{
    WindowWidget* const widget = WindowWidget::Of(window);
    return widget ? &widget->picture : nullptr;
}

void WindowPicture::Invalidate(const QRegion& region, bool erase)
{
    const QRegion added = region & widget_.rect();
    if (added.isEmpty()) return;
    invalid_ += added;
    erase_ = erase_ || erase;
    if (!widget_.isVisible()) return;
    // The toolkit drops the event when one is on its way already.
    QCoreApplication::postEvent(widget_.window(), new QEvent(QEvent::UpdateRequest), Qt::LowEventPriority);
}

void WindowPicture::Scroll(QPoint by, const QRect& area)
{
    const double scale = widget_.devicePixelRatio();
    const QRect pixels = ToPixels(area, scale), way = ToPixels({{}, QSize(by.x(), by.y())}, scale);
    const QPoint shift(way.width(), way.height());
    if (QPointF(by) * scale != QPointF(shift)) return Invalidate(area, true); // between two pixels
    const QRegion moved = (invalid_ & area).translated(by) & area;
    if (surface_)
        surface_->Copy(pixels, *surface_, pixels.topLeft() - shift, QRegion(pixels) & pixels.translated(shift));
    if (surface_) ShowChanges(*surface_);
    Invalidate(moved + (QRegion(area) - area.translated(by)), true);
}

// Parents first: they may place, show and invalidate what lies within them.
void WindowPicture::Collect(std::vector<QPointer<WindowPicture>>& invalid)
{
    if (!widget_.isVisible()) return;
    if (!invalid_.isEmpty()) invalid.emplace_back(this);
    for (QObject* const child : widget_.children()) {
        if (auto* const window = dynamic_cast<WindowWidget*>(child); window && !window->isWindow()) {
            window->picture.Collect(invalid);
        }
    }
}

void WindowPicture::Paint()
{
    std::vector<QPointer<WindowPicture>> invalid;
    Collect(invalid);
    for (const auto& window : invalid) {
        if (window && window->widget_.isVisible()) window->PaintThis();
    }
}

void WindowPicture::PaintThis()
{
    CWnd* const window = widget_.GetWindow();
    if (!window || invalid_.isEmpty()) return;
    const QRegion due = invalid_;
    const QPointer<WindowPicture> self(this);
    LetPaint(*window);
    // A window that made no paint context has nothing to paint there.
    if (self && invalid_ == due) TakeInvalid();
}

void WindowPicture::DrawTo(CDC& dc)
{
    CWnd* const window = widget_.GetWindow();
    if (!window) return;
    const CDCClipSelector clip(dc, window->GetClientRect());
    const QPointer<WindowPicture> self(this);
    target = &dc;
    LetPaint(*window);
    if (!self) return;
    target = nullptr;

    const CPoint origin = dc.SetWindowOrg({});
    for (QObject* const each : QObjectList(widget_.children())) {
        auto* const child = qobject_cast<QWidget*>(each);
        if (!child || child->isWindow() || child->isHidden()) continue;
        dc.SetWindowOrg(origin - FromToolkit(child->pos()));
        if (auto* const own = dynamic_cast<WindowWidget*>(child)) own->picture.DrawTo(dc);
        else dc.StretchBitmap({0, 0, child->width(), child->height()}, CBitmap(child->grab().toImage()));
    }
    dc.SetWindowOrg(origin);
}

// What goes wrong in one window must not keep the others from being painted.
void WindowPicture::LetPaint(CWnd& window)
{
    const CWnd::Call call(window);
    try {
        window.OnPaint();
    } catch (const std::exception& fault) {
        LogLine(Format("A window was not painted to its end: %s", fault.what()));
    }
}

bool WindowPicture::IsCovered() const
{
    QRegion open = widget_.rect();
    for (const QObject* const each : widget_.children()) {
        const auto* const child = qobject_cast<const QWidget*>(each);
        if (child && !child->isWindow() && !child->isHidden()) open -= child->geometry();
    }
    return open.isEmpty();
}

QRegion WindowPicture::TakeInvalid() { return std::exchange(invalid_, {}); }
bool WindowPicture::TakeErase() { return std::exchange(erase_, false); }

std::shared_ptr<Surface> WindowPicture::GetSurface()
{
    const double scale = widget_.devicePixelRatio();
    if (surface_ && size_ == widget_.size() && scale_ == scale) return surface_;
    size_ = widget_.size();
    scale_ = scale;
    const auto surface = MakeSurface(size_, scale, ToToolkit(GetSysColor(COLOR_BTNFACE)));
    if (surface_) surface->Copy(surface_->GetRect(), *surface_, {}, surface->GetRect());
    return surface_ = surface;
}

void WindowPicture::ShowChanges(Surface& surface)
{
    const double scale = widget_.devicePixelRatio();
    for (const QRect& change : surface.TakeChanges())
        widget_.update(QRectF(QPointF(change.topLeft()) / scale, QSizeF(change.size()) / scale).toAlignedRect());
}

// The toolkit brings windows to the screen on two events: a request to its widget, an exposure to its window.
bool WindowPicture::eventFilter(QObject* object, QEvent* event)
{
    if (object != &widget_) {
        if (event->type() == QEvent::Expose) Paint();
        return false;
    }
    switch (event->type()) {
    case QEvent::UpdateRequest: Paint(); return false;
    case QEvent::Paint: Blit(static_cast<const QPaintEvent&>(*event)); return true;
    case QEvent::Resize: Invalidate(widget_.rect(), true); return false;
    case QEvent::Show:
        if (event->spontaneous()) return false;
        if (widget_.isWindow()) widget_.windowHandle()->installEventFilter(this);
        Invalidate(widget_.rect(), true);
        return false;
    case QEvent::Hide:
        if (!event->spontaneous()) surface_.reset();
        return false;
    default: return false;
    }
}

void WindowPicture::Blit(const QPaintEvent& event)
{
    QPainter painter(&widget_);
    // In pixels of the screen, for any scaling, and be it by 1, would blur. Where one covers parts of two windows, it
    // belongs to the one that has its middle.
    const QTransform toScreen = painter.deviceTransform();
    const auto toPixel = [&toScreen](QPoint at) { return toScreen.map(QPointF(at)).toPoint(); };
    painter.setWorldTransform(toScreen.inverted());
    for (const QRect& part : event.region()) {
        const QRect pixels(toPixel(part.topLeft()), toPixel(part.bottomRight() + QPoint(1, 1)) - QPoint(1, 1));
        // Within one rectangle the toolkit copies rows; within several it blends them, and wakes other threads for it.
        painter.setClipRect(pixels);
        if (surface_) painter.drawImage(pixels.topLeft(), surface_->GetPicture(), pixels.translated(-toPixel({})));
        else painter.fillRect(pixels, QColor::fromRgb(ToToolkit(GetSysColor(COLOR_BTNFACE))));
    }
}
