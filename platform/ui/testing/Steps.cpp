#include "testing/Steps.h"

#include "ui/Wnd.h"
#include "ui/inside/Convert.h"
#include "ui/inside/KeyCodes.h"
#include "ui/inside/MessageQueue.h"
#include "ui/inside/WindowWidget.h"

#include <QApplication>
#include <QDir>
#include <QInputMethodEvent>
#include <QTest>
#include <QTimer>
#include <QWheelEvent>
#include <gtest/gtest.h>
#include <memory>

namespace
{
void TakeNext(std::shared_ptr<std::vector<std::function<void()>>> steps, std::size_t next)
{
    if (next == steps->size()) return;
    QTimer::singleShot(0, [steps, next] {
        if (AreMessagesWaiting()) return TakeNext(steps, next);
        // The next step is due before this one runs, because this one may open a modal loop.
        TakeNext(steps, next + 1);
        (*steps)[next]();
    });
}

Qt::MouseButton ToToolkit(input::Button button)
{
    switch (button) {
    case input::Button::Right: return Qt::RightButton;
    case input::Button::Middle: return Qt::MiddleButton;
    default: return Qt::LeftButton;
    }
}

// The toolkit's tests know only top-level windows.
struct Place {
    Place(const CWnd& window, CPoint at)
    {
        QWidget* const widget = WindowWidget::Of(window);
        inWindow = widget->mapTo(widget->window(), QPoint(at.x, at.y));
        topLevel = widget->window()->windowHandle();
    }
    QWindow* topLevel;
    QPoint inWindow;
};

void Mouse(QTest::MouseAction action, const CWnd& window, CPoint at, input::Button button = input::Button::Left)
{
    const Place place(window, at);
    QTest::mouseEvent(action, place.topLevel, ToToolkit(button), {}, place.inWindow);
}

QWindow* GetActiveWindow()
{
    QWindow* const window = QGuiApplication::focusWindow();
    if (!window) ADD_FAILURE() << "no window is active, so keys go nowhere";
    return window;
}
} // namespace

void PrintTo(CPoint point, std::ostream* out) { *out << Format("(%d, %d)", point.x, point.y); }
void PrintTo(CSize size, std::ostream* out) { *out << Format("%d x %d", size.cx, size.cy); }
void PrintTo(COLORREF color, std::ostream* out)
{
    *out << Format("RGB(%d, %d, %d)", GetRValue(color), GetGValue(color), GetBValue(color));
}
void PrintTo(const CRect& rect, std::ostream* out)
{
    *out << Format("(%d, %d)-(%d, %d)", rect.left, rect.top, rect.right, rect.bottom);
}

int input::Run(CWinApp& app, std::vector<std::function<void()>> steps)
{
    TakeNext(std::make_shared<std::vector<std::function<void()>>>(std::move(steps)), 0);
    return app.Run(0, nullptr);
}

void input::Settle()
{
    do {
        QCoreApplication::processEvents();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    } while (AreMessagesWaiting());
}

void input::Close(CWnd& window) { WindowWidget::Of(window)->close(); }

void input::Move(const CWnd& window, CPoint at) { Mouse(QTest::MouseMove, window, at); }
void input::Press(const CWnd& window, CPoint at, Button button) { Mouse(QTest::MousePress, window, at, button); }
void input::Release(const CWnd& window, CPoint at, Button button) { Mouse(QTest::MouseRelease, window, at, button); }
void input::Click(const CWnd& window, CPoint at, Button button) { Mouse(QTest::MouseClick, window, at, button); }
void input::DoubleClick(const CWnd& window, CPoint at) { Mouse(QTest::MouseDClick, window, at); }

void input::Wheel(const CWnd& window, CPoint at, int steps)
{
    constexpr int kStep = 120;
    const Place place(window, at);
    const QPoint onScreen = place.topLevel->mapToGlobal(place.inWindow);
    QWidget* const widget = QApplication::widgetAt(onScreen);
    if (!widget) return;
    QWheelEvent event(widget->mapFromGlobal(onScreen), onScreen, {}, {0, steps * kStep}, {}, {}, Qt::NoScrollPhase, false);
    QApplication::sendEvent(widget, &event);
}

void input::PressKey(int virtualKey, Keys held)
{
    Qt::KeyboardModifiers keys;
    keys.setFlag(Qt::ControlModifier, held.control);
    keys.setFlag(Qt::ShiftModifier, held.shift);
    keys.setFlag(Qt::AltModifier, held.alt);
    if (QWindow* const window = GetActiveWindow()) QTest::keyClick(window, ToToolkitKey(virtualKey), keys);
}

void input::Type(const CString& text)
{
    for (const QChar letter : QString::fromStdString(text)) {
        if (letter.unicode() < 0x80) {
            if (QWindow* const window = GetActiveWindow()) QTest::keyClick(window, letter.toLatin1());
        } else if (QObject* const focus = QGuiApplication::focusObject()) {
            QInputMethodEvent event;
            event.setCommitString(letter);
            QApplication::sendEvent(focus, &event);
        }
    }
}

void input::SavePicture(const CWnd& window, const CString& name)
{
    const QString folder = qEnvironmentVariable("TEST_PICTURES", ".");
    QDir().mkpath(folder);
    WindowWidget::Of(window)->grab().save(folder + "/" + QString::fromStdString(name) + ".png");
}

COLORREF input::PixelOf(const CWnd& window, CPoint at)
{
    const QPixmap pixel = WindowWidget::Of(window)->grab({at.x, at.y, 1, 1});
    return FromToolkit(pixel.toImage().pixel(0, 0));
}
