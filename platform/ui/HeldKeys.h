// The keyboard as it is now, whichever window of the program has the focus.
#pragma once

bool IsKeyHeld(int code); // false while another program has the keyboard
