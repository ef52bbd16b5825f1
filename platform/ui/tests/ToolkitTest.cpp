#include "core/Text.h"

#include <clocale>

namespace
{
// On a desktop with a decimal comma, a price of 7.5 would be read as 7.
TEST(Toolkit, LeavesNumbersToTheProgram)
{
    EXPECT_STREQ(std::setlocale(LC_NUMERIC, nullptr), "C");
    EXPECT_EQ(Format("%.2f", "7.5"), "7.50");
}
} // namespace
