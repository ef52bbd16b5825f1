#include "ui/inside/Toolkit.h"

#include <QApplication>
#include <cstdio>
#include <gtest/gtest.h>

namespace
{
// Windows of tests have no place above or below others, and need not say so each time.
void Print(QtMsgType, const QMessageLogContext&, const QString& text)
{
    if (!text.startsWith("This plugin does not support")) std::fprintf(stderr, "%s\n", qPrintable(text));
}
} // namespace

int main(int argc, char** argv)
{
    testing::InitGoogleTest(&argc, argv);
    qInstallMessageHandler(Print);
    const Toolkit toolkit(argc, argv);
    QApplication::setDoubleClickInterval(1); // tests are quicker than anybody, and yet know what they answer
    return RUN_ALL_TESTS();
}
