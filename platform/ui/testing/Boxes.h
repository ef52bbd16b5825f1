// Message boxes that come when another thread wants them.
#pragma once

#include "core/Text.h"
#include "ui/Dialog.h"

namespace input
{
// Lets the program run until a box with this button is in front, however late that is, presses the button and answers
// with what the box said.
CString AwaitBox(DialogResult button);
} // namespace input
