// The brokerage's messages: a file for each day, which stays for a week.
#pragma once

#include "services/Pushes.h"

#include <vector>

void KeepMessage(const ServerMessage& message); // also while no notice may be shown
std::vector<ServerMessage> LoadMsgRecords();
