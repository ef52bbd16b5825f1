// What charts say about bars that they lack, so that nobody takes what still loads for all there is.
#pragma once

#include "ta/analysis/TAObj.h"

class CColorSet;
class CDC;
class CFontRef;

// In the place of a chart that has nothing to draw; empty: it has.
CString GetBarsNotice(const CTAObj& analysis);
// At the top of a plot with a line for each symbol: whose are still to come.
void DrawLinesNotice(CDC& dc, const CRect& plot, const CFontRef& font, const CColorSet& colors,
                     std::span<const CTAObj> symbols);
