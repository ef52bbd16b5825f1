// What hinders a symbol's trading, in a badge and in words.
#pragma once

#include "core/Geometry.h"
#include "core/Ids.h"
#include "resources/colors/Schemes.h"

#include <optional>

class CColorSet;
class CDC;
class CFontRef;
class CStockKey;

struct StateBadge {
    TextId mark; // one character
    TextId meaning;
    color::Slot ink;
    color::Slot ground;
};

// Halts, delays, and the special sessions of Hong Kong.
std::optional<StateBadge> FindStateBadge(const CStockKey& key);
void DrawStateBadge(CDC& dc, const CColorSet& colors, const CFontRef& font, const StateBadge& badge,
                    const CRect& place);

// The same of its trading in odd lots, at the left of a title and a little smaller than the context's font. The answer
// is the room that is left; all of it without a badge, or when there is too little for one.
std::optional<StateBadge> FindOddLotBadge(const CStockKey& key);
CRect DrawHaltMark(CDC& dc, const CRect& title, const CStockKey& key, const CColorSet& colors);

// Of the field State: those and the trial matches. Empty while it trades as usual.
CString GetStateText(int state);
