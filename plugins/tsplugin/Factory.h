// Which commands the plug-in knows.
#pragma once

#include "protocol/Command.h"

// The commands that serve a group and its sub-command, in the order in which they are sent. Empty when there is none
// or when its market is not switched on (DUDObject::MarketFlag).
std::vector<const DUDCommand*> CreateTSCommand(int marketFlags, int group, int subCommand);
