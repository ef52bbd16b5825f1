// What this computer is and how full its memory is, for the log, the support desk and the login.
#pragma once

#include "core/Text.h"

CString GetSystemName(); // "Debian GNU/Linux 12 (bookworm)"
CString GetProcessorName();

struct MemoryStatus {
    int total = 0; // in MB, as the next two
    int available = 0;
    int ownUse = 0; // by this process
    int load = 0;   // in percent
};
MemoryStatus GetMemoryStatus();
void ReleaseFreeMemory(); // what this process has freed goes back to the system

struct NetworkAdapter {
    CString address;   // of the hardware, in decimal: "000-022-062-001-002-003"
    CString ipAddress; // the first one, empty without any
};
std::vector<NetworkAdapter> GetNetworkAdapters(); // those with an address of their own
CString GetLocalAddress();                        // of the first one that has any; empty without a network
