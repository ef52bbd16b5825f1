#include "testing/Hurry.h"
#include "ui/inside/Toolkit.h"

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
    input::SeeAtOnce();
    return RUN_ALL_TESTS();
}
