// Every command of the trading server, by subject. A subject is one source file: its tables, its commands, and at its
// end the entries that name group and sub-command of each.
#pragma once

#include "protocol/Command.h"

#include <array>
#include <span>

using CommandEntries = std::span<const DUDCommandEntry>;

CommandEntries GetStockOrderCommands();
CommandEntries GetIntervalOrderCommands();
CommandEntries GetMatchCommands();
CommandEntries GetPositionCommands();
CommandEntries GetAccountCommands();

inline auto GetCommandEntries()
{
    return std::array{GetStockOrderCommands(),
                      GetIntervalOrderCommands(),
                      GetMatchCommands(),
                      GetPositionCommands(),
                      GetAccountCommands()};
}
