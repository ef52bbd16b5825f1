/*
 * Constructs the static record by which CMQTickOddChartWnd can be found.
 */
#include "tick/oddlots/MQTickOddChartWnd.h"

#include "ui/Object.h"

namespace
{
const RuntimeClass<CMQTickOddChartWnd> record;
}
