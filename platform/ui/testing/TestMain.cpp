#include "testing/Hurry.h"
#include "testing/ToolkitMessages.h"
#include "ui/inside/Presses.h"
#include "ui/inside/Toolkit.h"

#include <gtest/gtest.h>

namespace
{
// Else the customer of a test would still miss the form that the end of the one before has taken from him.
class AnotherCustomer : public testing::EmptyTestEventListener
{
    void OnTestStart(const testing::TestInfo&) override { Presses::Get() = {}; }
};
} // namespace

int main(int argc, char** argv)
{
    testing::InitGoogleTest(&argc, argv);
    input::HearToolkit();
    const Toolkit toolkit(argc, argv);
    input::SeeAtOnce();
    testing::UnitTest::GetInstance()->listeners().Append(new AnotherCustomer); // which owns it
    return RUN_ALL_TESTS();
}
