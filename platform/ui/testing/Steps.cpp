#include "testing/Steps.h"

#include "ui/Wnd.h"
#include "ui/inside/MessageQueue.h"
#include "ui/inside/WindowWidget.h"

#include <QApplication>
#include <QDir>
#include <QTimer>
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
} // namespace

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

void input::SavePicture(const CWnd& window, const CString& name)
{
    const QString folder = qEnvironmentVariable("TEST_PICTURES", ".");
    QDir().mkpath(folder);
    WindowWidget::Of(window)->grab().save(folder + "/" + QString::fromStdString(name) + ".png");
}
