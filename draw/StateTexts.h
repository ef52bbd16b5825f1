// What hinders a symbol's trading, for those who have its codes: the state, and the trend of a delayed match.
#pragma once

#include "core/Color.h"
#include "core/Text.h"

#include <optional>

class CColorSet;

struct StateLabel {
    CString text;
    COLORREF color;
};

// Halts and delays. None while it trades as usual.
std::optional<StateLabel> GetHaltStatusText(int state, int trend, const CColorSet& colors);
// The special sessions of Hong Kong: 10 closing auction, 11 cooling off, 12 another one.
std::optional<StateLabel> GetHKSessionLabelAndColor(int kind, const CColorSet& colors);
