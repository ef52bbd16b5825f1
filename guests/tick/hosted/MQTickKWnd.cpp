/*
 * Registers the K chart without tools, to be created by name.
 */
#include "tick/hosted/MQChartOf.h"
#include "tick/views/TickKWnd.h"

namespace
{
class CMQTickKWnd : public CMQChartOf<CTickKWnd>
{
};
const RuntimeClass<CMQTickKWnd> record;
} // namespace
