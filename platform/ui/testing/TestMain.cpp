#include "testing/Hurry.h"
#include "testing/ToolkitMessages.h"
#include "ui/inside/Toolkit.h"

#include <gtest/gtest.h>

int main(int argc, char** argv)
{
    testing::InitGoogleTest(&argc, argv);
    input::HearToolkit();
    const Toolkit toolkit(argc, argv);
    input::SeeAtOnce();
    return RUN_ALL_TESTS();
}
