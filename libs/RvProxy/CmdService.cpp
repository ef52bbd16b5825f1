/*
 * Holds one service pointer without owning it; null until set.
 */
#include "RvProxy/CmdService.h"

namespace
{
IRvCmdService* known = nullptr;
} // namespace

IRvCmdService* RvGetCmdService() { return known; }
void RvSetCmdService(IRvCmdService* service) { known = service; }
