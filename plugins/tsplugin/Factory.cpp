/*
 * Finds the commands for a group and sub-command by walking the command table in its own order,
 * once the group's market is known to be switched on.
 */
#include "tsplugin/Factory.h"

#include "commands/Commands.h"

namespace
{
bool IsServed(int marketFlags, int group)
{
    // One of these three flags is enough to switch group 4 on.
    constexpr int kFutures = DUDObject::Futures | DUDObject::Options | DUDObject::Combinations;
    switch (group) {
    case 2:
    case 3: return marketFlags & DUDObject::Securities;
    case 4: return marketFlags & kFutures;
    case 5: return marketFlags & DUDObject::Overseas;
    // Groups outside 2 to 5 are tied to no market flag.
    default: return true;
    }
}
} // namespace

std::vector<const DUDCommand*> CreateTSCommand(int marketFlags, int group, int subCommand)
{
    std::vector<const DUDCommand*> found;
    if (!IsServed(marketFlags, group)) return found;
    for (const auto& entries : GetCommandEntries()) {
        for (const DUDCommandEntry& entry : entries) {
            if (entry.group == group && entry.subCommand == subCommand) found.push_back(entry.command);
        }
    }
    return found;
}
