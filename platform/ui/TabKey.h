// The Tab key in a window that holds several parts, each with controls of its own.
#pragma once

#include "ui/Message.h"

// Asked from the last control of a part, upwards: true leaves the key to the window that answers, for what lies beside
// that part. A dialog goes on by itself.
inline constexpr Message<bool()> WM_LEADSTABON{0x6DC};
