// A click beside an open menu or list does no more than to close it, but his next keys are for what he has clicked.
#pragma once

#include "ui/Message.h"

// Told to the windows that lie there, the outermost first: who takes the keyboard by a click takes it now.
inline constexpr Message<void()> WM_CLICKEDASIDE{0x6DD};
