// The picture of a window, which everything drawn on the window goes to and the screen is served from. It knows what
// has become invalid, and has the window paint it once nothing else waits.
#pragma once

#include "ui/Font.h"

#include <QObject>
#include <QPointer>
#include <QRegion>
#include <memory>
#include <optional>

class CDC;
class CRgn;
class CWnd;
class QPaintEvent;
class Surface;
class WindowWidget;

class WindowPicture : public QObject
{
public:
    explicit WindowPicture(WindowWidget& widget);
    ~WindowPicture() override;

    // Null when the object has no window.
    static WindowPicture* Of(const CWnd& window);

    void Invalidate(const QRegion& region, bool erase);
    void Scroll(QPoint by, const QRect& area);

    // Has this window and all within it paint what is invalid.
    void Paint();

    bool IsCovered() const; // by its children

    // What is invalid, as the paint begins; it is valid from now on.
    QRegion TakeInvalid();
    bool TakeErase();

    // As large as the window. Its pixels are had at the first use and given back when the window is hidden.
    std::shared_ptr<Surface> GetSurface();
    void ShowChanges(Surface& surface);

    // Has this window and all within it draw on another context.
    void DrawTo(CDC& dc);
    CDC* target = nullptr; // that context, meanwhile

    std::optional<CFont> font;

protected:
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    void Collect(std::vector<QPointer<WindowPicture>>& invalid);
    void PaintThis();
    static void LetPaint(CWnd& window);
    void Blit(const QPaintEvent& event);

    WindowWidget& widget_;
    std::shared_ptr<Surface> surface_;
    QSize size_; // that it was made for, and where
    double scale_ = 1;
    QRegion invalid_;
    bool erase_ = false;
};
