/*
 * Registers CTickKHKModuleWnd, a CTickKWnd with nothing added, as a runtime class.
 */
#include "tick/views/TickKWnd.h"

namespace
{
class CTickKHKModuleWnd : public CTickKWnd
{
};
const RuntimeClass<CTickKHKModuleWnd> record;
} // namespace
