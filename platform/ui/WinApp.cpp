#include "ui/WinApp.h"

#include "ui/inside/Toolkit.h"

#include <optional>

CWinApp::CWinApp() = default;
CWinApp::~CWinApp() = default;

int CWinApp::Run(int argc, char** argv)
{
    // A test program has brought the toolkit up already.
    std::optional<Toolkit> toolkit;
    if (!QCoreApplication::instance()) toolkit.emplace(argc, argv);
    if (InitInstance()) exitCode_ = QCoreApplication::exec();
    return ExitInstance();
}

void PostQuitMessage(int exitCode)
{
    // Later, so that it also holds before the loop has begun. Not quit: that asks every window first, and one that
    // refuses would keep the program alive.
    const auto exit = [exitCode] { QCoreApplication::exit(exitCode); };
    QMetaObject::invokeMethod(QCoreApplication::instance(), exit, Qt::QueuedConnection);
}
