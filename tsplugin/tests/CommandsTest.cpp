#include "commands/Commands.h"

#include <gtest/gtest.h>

#include <map>

namespace
{
// All entries of a number are sent, so an order that two subjects list would be placed twice.
TEST(Commands, AnOrderIsSentOnce)
{
    std::map<std::pair<int, int>, int> orders;
    for (const auto& entries : GetCommandEntries()) {
        for (const auto& [group, subCommand, command] : entries)
            orders[{group, subCommand}] += command->Has(DUDCommand::Signed);
    }
    for (const auto& [number, count] : orders)
        EXPECT_LE(count, 1) << number.first << "/" << number.second;
}
} // namespace
