// The colors that controls wear among the panes. A color kind is the number of a scheme: on black, blue and white
// ground, then the same three for projectors.
#pragma once

#include "core/Color.h"

inline constexpr int kWhiteKind = 2;

struct KindLook {
    COLORREF ground;
    COLORREF face; // of what is raised
    COLORREF hot;  // of what is under the mouse, pressed or chosen
    COLORREF border;
    COLORREF text;
    COLORREF grey;
    COLORREF accent;
};

const KindLook& GetKindLook(int kind); // an unknown kind counts as the black one for projectors

COLORREF MixColors(COLORREF first, COLORREF second, int percentOfSecond);
