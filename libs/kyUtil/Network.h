// This computer in its network.
#pragma once

#include "core/Text.h"

struct NetworkAdapter {
    CString hardware; // its address in decimal numbers: "000-027-033-120-001-255"
    CString ip;       // empty without one
};

std::vector<NetworkAdapter> GetNetworkAdapters(); // those that have a hardware address

CString GetLocalIP(); // empty without a network
