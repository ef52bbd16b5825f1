// How the bar of groups looks where a service's layout does not want it plain.
#pragma once

#include "core/Geometry.h"

class CDC;

struct CGroupViewBarTheme {
    static void FillCommandBarEntry(CDC& dc, const CRect& bar);
};
