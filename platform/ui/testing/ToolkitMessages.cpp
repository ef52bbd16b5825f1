#include "testing/ToolkitMessages.h"

#include <QString>
#include <cstdio>

namespace
{
// Windows of tests have no place above or below others, and need not say so each time.
void Print(QtMsgType, const QMessageLogContext&, const QString& text)
{
    if (!text.startsWith("This plugin does not support")) std::fprintf(stderr, "%s\n", qPrintable(text));
}
} // namespace

void input::HearToolkit() { qInstallMessageHandler(Print); }
