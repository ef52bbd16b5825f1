#pragma once

#include "core/Color.h"
#include "core/Text.h"

// A line of the inspector bar.
struct InspectRow {
    enum class Mark { None, Up, Down, Level };

    CString label;
    CString value;
    COLORREF color; // of the value
    Mark mark = Mark::None;
    friend bool operator==(const InspectRow&, const InspectRow&) = default;
};
