#include "ui/WinApp.h"

#include "ui/Bitmap.h"
#include "ui/Controls.h"
#include "ui/Dialog.h"
#include "ui/DialogKeys.h"
#include "ui/Wnd.h"
#include "ui/inside/Toolkit.h"
#include "ui/inside/WindowWidget.h"

#include <QAbstractEventDispatcher>
#include <QBasicTimer>
#include <QElapsedTimer>
#include <QIcon>
#include <QTimerEvent>
#include <optional>

namespace
{
CWinApp* current = nullptr;
bool isRunning = false;    // its life, between its start and its end
QtMessageHandler listener; // of all else that the toolkit says

// The toolkit says so, and then ends the process by `exit` in the middle of its work.
void ListenForEndOfDisplay(QtMsgType kind, const QMessageLogContext& context, const QString& text)
{
    listener(kind, context, text);
    if (text.contains("connection broke")) current->OnDisplayGone();
}

// Tells the program when it is at rest. Each time it goes to sleep counts, but not the one after its own work.
class RestWatch : public QObject
{
public:
    explicit RestWatch(CWinApp& app) : app_(app)
    {
        sinceLast_.start();
        const auto* const dispatcher = QAbstractEventDispatcher::instance();
        QObject::connect(dispatcher, &QAbstractEventDispatcher::aboutToBlock, this, [this] { Rest(); });
    }

protected:
    void timerEvent(QTimerEvent*) override { Work(); }

private:
    static constexpr int kPause = 100;

    void Rest()
    {
        if (timer_.isActive() || std::exchange(hasWorked_, false)) return;
        const auto rest = std::max<qint64>(kPause - sinceLast_.elapsed(), 0);
        timer_.start(static_cast<int>(rest), this);
    }
    void Work()
    {
        timer_.stop();
        app_.OnIdle();
        sinceLast_.restart();
        hasWorked_ = true;
    }

    CWinApp& app_;
    QBasicTimer timer_;
    QElapsedTimer sinceLast_;
    bool hasWorked_ = false;
};

// A press that a dialog would refuse by a command's When is not offered. It sets all other buttons itself.
void ShowButtonFaces(CWnd& window)
{
    const auto children = window.GetChildren();
    for (CWnd* const child : children) {
        if (child->GetTopLevel() == child) continue;
        auto* const button = dynamic_cast<CDialog*>(&window) ? dynamic_cast<CButton*>(child) : nullptr;
        const CommandFace face = button ? window.GetCommandFace({button->GetDlgCtrlID()}) : CommandFace();
        if (face.isTold && !face.mayRun && button->HasFocus()) LeaveToDialog(*button, false);
        if (face.isTold) button->EnableWindow(face.mayRun);
        ShowButtonFaces(*child);
    }
}
} // namespace

CWinApp::CWinApp() = default;
CWinApp::~CWinApp() = default;

void CWinApp::SetIcon(const CBitmap& icon) { QApplication::setWindowIcon(QPixmap::fromImage(icon.GetPicture())); }

int CWinApp::Run(int argc, char** argv)
{
    // A test program has brought the toolkit up already.
    std::optional<Toolkit> toolkit;
    if (!QCoreApplication::instance()) toolkit.emplace(argc, argv);
    listener = qInstallMessageHandler(ListenForEndOfDisplay);
    current = this;
    isRunning = true;
    if (InitInstance()) {
        const RestWatch watch(*this);
        exitCode_ = QCoreApplication::exec();
    }
    isRunning = false;
    const int result = ExitInstance();
    qInstallMessageHandler(listener);
    return result;
}

void CWinApp::OnIdle()
{
    for (QWidget* const widget : QApplication::topLevelWidgets()) {
        CWnd* const window = widget->isVisible() ? WindowWidget::FindWindow(widget) : nullptr;
        if (!window) continue;
        const HWND topLevel = window->GetSafeHwnd();
        SendMessage(topLevel, WM_IDLEUPDATECMDUI());
        SendMessageToDescendants(topLevel, WM_IDLEUPDATECMDUI());
        if (CWnd* const shown = FromHandle(topLevel)) ShowButtonFaces(*shown);
    }
}

void PostQuitMessage(int exitCode)
{
    // Without a loop to end, the toolkit would end every later one at once: dialogs, menus.
    if (!isRunning) return;
    // Later, so that it also holds before the loop has begun. Not quit: that asks every window first, and one that
    // refuses would keep the program alive.
    const auto exit = [exitCode] { QCoreApplication::exit(exitCode); };
    QMetaObject::invokeMethod(QCoreApplication::instance(), exit, Qt::QueuedConnection);
}
