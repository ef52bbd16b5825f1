// Each trade as a packet of bytes, told on the feed's thread as soon as it has come: for orders that go out when a
// price is touched. What was traded before the line came back is history, and is not told here.
#pragma once

#include "core/Text.h"

#include <string_view>

// The packet is lent for the call. Its bytes, all in the machine's order:
//      0 int    record type, 2
//      4 short  exchange, and from 6 on 17 bytes of code
//     23 int    1: its volumes are counted in shares or contracts
//     27 int    kind and length of part A; the market tells none
//     35 int    time, hhmmss
//     39 int    kind and length of part B
//     55        part A, and part B behind it
namespace rawtick
{
inline constexpr int kType = 0, kExchange = 4, kCode = 6, kCodeLength = 17, kUnit = 23, kKindA = 27, kLengthA = 31;
inline constexpr int kTime = 35, kKindB = 39, kLengthB = 43, kParts = 55;
inline constexpr int kTickUpdate = 2;
} // namespace rawtick

using RvPacketEvent = void (*)(std::string_view packet);

void RvAddAlertEvent(RvPacketEvent event);
void RvRemoveAlertEvent(RvPacketEvent event); // it does not run any more afterwards

// Of these symbols. Counted; on the windows' thread. False: unknown.
bool RvSymbolAddTick(const CString& id);
void RvSymbolRemoveTick(const CString& id);
