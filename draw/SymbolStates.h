// What hinders a symbol's trading, in a badge and in words.
#pragma once

#include "core/Geometry.h"
#include "core/Ids.h"

#include <optional>

class CColorSet;
class CDC;
class CFontRef;
class CStockKey;

struct StateBadge {
    TextId mark; // one character
    TextId meaning;
    int ink = 0; // colors of the scheme
    int ground = 0;
};

// Halts, delays, and the special sessions of Hong Kong.
std::optional<StateBadge> FindStateBadge(const CStockKey& key);
void DrawStateBadge(CDC& dc, const CColorSet& colors, const CFontRef& font, const StateBadge& badge,
                    const CRect& place);

// Of the field State: those and the trial matches. Empty while it trades as usual.
CString GetStateText(int state);
