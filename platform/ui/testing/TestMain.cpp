#include "ui/inside/Toolkit.h"

#include <gtest/gtest.h>

int main(int argc, char** argv)
{
    testing::InitGoogleTest(&argc, argv);
    const Toolkit toolkit(argc, argv);
    return RUN_ALL_TESTS();
}
