// The closes of a second symbol over the bars of a chart. Its scale spans as many times its low as the chart's own
// does, so equal moves in percent are equally high. It has no window.
#pragma once

#include "ta/analysis/TAPlot.h"

class CDuelLine
{
public:
    CDuelLine(const CTAObj& own, const CTAObj& other) : own_(own), other_(other) {}

    // The other one's bar in the same period. None: it was not traded then.
    std::optional<int> FindBar(int bar) const;
    double GetClose(int bar) const; // kNoReal without one

    // How many times its low the high is, of whichever symbol has moved more over these bars.
    double GetRatio(int first, int end) const;
    // The main chart of the plot with this line's scale, which is empty when it has no bar in view.
    CTAPlot::Area GetArea(const CTAPlot& plot) const;

private:
    const CTAObj& own_;
    const CTAObj& other_;
};
