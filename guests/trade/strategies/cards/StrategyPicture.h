// What a strategy earns at its end over the levels of the index, as a small picture with a frame.
#pragma once

#include "core/Geometry.h"

#include <vector>

class CDC;
class CRuleBase;

class CStrategyPicture
{
public:
    CStrategyPicture() = default; // empty
    // A wizard's shows the ways that the market may take.
    explicit CStrategyPicture(const CRuleBase& rule);

    void Draw(CDC& dc, const CRect& rect) const;

private:
    static void DrawWays(CDC& dc, const CRect& rect);
    void DrawPayOff(CDC& dc, const CRect& rect) const;

    std::vector<double> payOff_;
    bool showsWays_ = false;
};
