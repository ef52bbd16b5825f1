#pragma once

#include "core/Text.h"

struct ChartPoint;

// The bar's date or time as a label on the date axis, as fine as the chart's frequency is.
CString FormatBarTime(int frequency, const ChartPoint& bar);
