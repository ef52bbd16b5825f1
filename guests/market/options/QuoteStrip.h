// One line about a symbol above a table: its name, price and change.
#pragma once

#include "core/Geometry.h"

class CColorSet;
class CDC;
class CModeFontSet;
class CStockKey;

int MeasureStripName(const CModeFontSet& fonts, const CStockKey& key);
int MeasureStrip(const CModeFontSet& fonts, const CStockKey& key);

struct QuoteStrip {
    CRect rect; // what has no room in it is left out
    bool isHot = false;
    bool hasTrialMarks = true;
};
void DrawStrip(CDC& dc, const CColorSet& colors, const CModeFontSet& fonts, const CStockKey& key,
               const QuoteStrip& strip);
