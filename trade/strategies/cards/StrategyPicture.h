// What a strategy earns at its end over the levels of the index, as a small picture.
#pragma once

#include "ui/Bitmap.h"

#include <vector>

struct StrategyRule;

class CStrategyPicture
{
public:
    explicit CStrategyPicture(const StrategyRule* rule); // null: no strategy, and an empty picture

    void Draw(CDC& dc, const CRect& rect) const;
    CBitmap MakeSign() const; // for menus

    // Of a wizard: the ways that the market may take.
    static void DrawWays(CDC& dc, const CRect& rect);

private:
    std::vector<double> payOff_;
};
