#include "ui/inside/Toolkit.h"

#include "core/Log.h"
#include "core/Termination.h"
#include "core/Thread.h"
#include "ui/FrameDrag.h"
#include "ui/Wnd.h"
#include "ui/inside/Convert.h"
#include "ui/inside/DesktopScale.h"
#include "ui/inside/Look.h"
#include "ui/inside/MessageQueue.h"
#include "ui/inside/Presses.h"
#include "ui/inside/ToolkitTexts.h"
#include "ui/inside/WindowInput.h"

#include <QFontMetrics>
#include <QPaintEvent>
#include <QScreen>
#include <QTimer>
#include <QWidget>
#include <QWindow>
#include <algorithm>
#include <atomic>
#include <clocale>
#include <cstdio>
#include <cstdlib>
#include <exception>

namespace
{
constexpr Message<void(const std::function<void()>&)> WM_RUN{0x3FF};

class Desk : public CWnd
{
public:
    Desk()
    {
        On(WM_RUN, &Desk::Run);
        Create({});
        window = GetSafeHwnd();
    }
    ~Desk() override { DestroyWindow(); }

    static inline std::atomic<HWND> window;

private:
    void Run(const std::function<void()>& work) { work(); }
};

constexpr int kNewDesktop = 1'000;

// Without a display that it can use the toolkit ends the program, and says nothing that helps.
void TellOfStart(QtMsgType kind, const QMessageLogContext&, const QString& text)
{
    const char* const kNoDesktop =
        "The program needs a desktop. One of Wayland without an X server needs the package qt6-wayland too.";
    std::fprintf(stderr, "%s\n", kind == QtFatalMsg ? kNoDesktop : text.toUtf8().constData());
    if (kind == QtFatalMsg) std::_Exit(1);
}

// What the display wants drawn anew.
CRect FindUncovered(const QObject& receiver, const QEvent& event)
{
    if (event.type() != QEvent::Paint || !receiver.isWindowType()) return {};
    const QRect part = static_cast<const QPaintEvent&>(event).region().boundingRect();
    return FromToolkit({static_cast<const QWindow&>(receiver).mapToGlobal(part.topLeft()), part.size()});
}
} // namespace

void RunOnWindowsThread(const std::function<void()>& work) { SendMessage(Desk::window, WM_RUN(work)); }

// The browser's own objects come without the type data that the sanitizer looks for.
[[gnu::no_sanitize("vptr")]] bool Application::notify(QObject* receiver, QEvent* event)
{
    // He logs out of his desktop, or shuts the machine down. The toolkit would close his windows one after the other.
    if (receiver == this && event->type() == QEvent::Quit && AskForTermination()) return true;
    const Presses::Handling handling(*event);
    try {
        if (receiver->isWidgetType() && WindowInput::Get().Take(static_cast<QWidget&>(*receiver), *event)) return true;
        const std::int64_t begun = GetTickCount();
        const bool isShown = event->type() == QEvent::UpdateRequest;
        const CRect uncovered = FindUncovered(*receiver, *event);
        const bool isTaken = QApplication::notify(receiver, event);
        if (isShown) Presses::Get().OnPicture(begun);
        if (!uncovered.IsEmpty()) Presses::Get().OnDrawn(uncovered);
        return isTaken;
    } catch (const std::exception& fault) {
        LogLine(Format("A window's work was given up: %s", fault.what()));
        return true;
    }
}

// Beside Wayland an X server is the better choice: windows may place themselves there. The program's own scale goes
// before the toolkit's, which asks nobody for room. A window that moves is drawn anew: the toolkit would only shift its
// pixels, also when it has just been shown and has none yet.
Toolkit::Environment::Environment()
{
    constexpr const char *kPlatform = "QT_QPA_PLATFORM", *kScale = "QT_SCALE_FACTOR";
    const QByteArray platform = qgetenv(kPlatform);
    const bool mayUseX = platform.isEmpty() || platform.startsWith("xcb");
    if (mayUseX && !qEnvironmentVariableIsEmpty("DISPLAY")) {
        Set(kPlatform, "xcb;wayland");
        Set(kScale, QByteArray::number(ReadDesktopScale(qgetenv(kScale).toStdString())));
        Set("QT_SCREEN_SCALE_FACTORS", ""); // KDE's, beside the scale that it leaves for all programs
    }
    Set("QT_ENABLE_HIGHDPI_SCALING", "0");
    Set("QT_FONT_DPI", "96"); // or parts of some controls would be scaled once more
    qputenv("QT_NO_FAST_MOVE", "1");
    listener_ = qInstallMessageHandler(TellOfStart);
}

Toolkit::Environment::~Environment()
{
    qInstallMessageHandler(listener_);
    for (const auto& [name, value] : former_) {
        if (value.isNull()) qunsetenv(name);
        else qputenv(name, value);
    }
}

void Toolkit::Environment::Set(const char* name, const QByteArray& value)
{
    former_[name] = qgetenv(name);
    qputenv(name, value);
}

Toolkit::Toolkit(int& argc, char** argv)
    : application_(argc, argv), queue_(StartMessageQueue()), desk_(std::make_unique<Desk>())
{
    environment_.reset();
    // The toolkit takes the user's locale over. Prices are read and written with a point, whatever that says.
    std::setlocale(LC_NUMERIC, "C");
    // The program ends when its main window does, not when for a moment no window is visible.
    QApplication::setQuitOnLastWindowClosed(false);
    // Nobody sees sooner what his press has brought (Seen.h), however short the desktop's time is.
    QApplication::setDoubleClickInterval(std::max(QApplication::doubleClickInterval(), 500));
    // A pane that floats would make system windows of all that stand beside it, and lose its own at its next move.
    QApplication::setAttribute(Qt::AA_DontCreateNativeWidgetSiblings);
    SetLook();
    SetToolkitTexts();
    // All texts would be boxes, and none could say why.
    if (!QFontMetrics(QApplication::font()).inFontUcs4(U'报'))
        std::fputs("There is no font with Chinese characters: install the package fonts-noto-cjk.\n", stderr);
    // The desktop needs a moment to say what is left of it.
    const auto fetch = [this] { QTimer::singleShot(kNewDesktop, queue_.get(), [] { FetchLostWindows(); }); };
    const auto watch = [this, fetch](const QScreen* screen) {
        QObject::connect(screen, &QScreen::geometryChanged, queue_.get(), fetch);
    };
    std::ranges::for_each(QGuiApplication::screens(), watch);
    QObject::connect(&application_, &QGuiApplication::screenAdded, queue_.get(), watch);
    QObject::connect(&application_, &QGuiApplication::screenRemoved, queue_.get(), fetch);
}

// Windows that were closed last still need the application when they go, above all those with a web page.
Toolkit::~Toolkit() { QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); }
