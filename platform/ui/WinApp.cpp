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

// Not quit: that asks every window first, and one that refuses would keep the program alive.
void PostQuitMessage(int exitCode) { QCoreApplication::exit(exitCode); }
