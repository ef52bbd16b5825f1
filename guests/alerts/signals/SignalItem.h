// A strategy's signal: one entry of an alert list. It never changes, so all threads and windows share it.
#pragma once

#include "RvProxy/AlertTrades.h"

#include <memory>

struct CSignalItem {
    AlertTrade trade; // that set it off
    int baseVolume = 0;
    CString list; // "AL000134.TW"
    int tradeDate = 0;
    int kind = 0; // serial numbers are counted within list, day and kind
    int serial = 0;
};
using SignalPtr = std::shared_ptr<const CSignalItem>;
using Signals = std::vector<SignalPtr>; // the oldest first
using SharedSignals = std::shared_ptr<const Signals>;
