// What hinders a symbol's trading, for those who have its codes: the state, and the trend of a delayed match.
#pragma once

#include "core/Color.h"
#include "core/Text.h"

#include <optional>

class CColorSet;

// One character, for CDrawFunc::DrawTextICON.
struct StateMark {
    CString text;
    COLORREF ink;
    COLORREF ground;
};
struct StateLabel {
    CString text;
    COLORREF color;
};

// Halts and delays. None, or empty, while it trades as usual.
std::optional<StateMark> GetHaltMarkText(int state, int trend, const CColorSet& colors);
std::optional<StateLabel> GetHaltStatusText(int state, int trend, const CColorSet& colors);
CString GetHaltTipText(int state, int trend);

// The special sessions of Hong Kong: 10 closing auction, 11 cooling off, 12 another one.
std::optional<StateMark> GetHKSessionBand(int kind, const CColorSet& colors);
std::optional<StateLabel> GetHKSessionLabelAndColor(int kind, const CColorSet& colors);
CString GetHKSessionLabel(int kind);
