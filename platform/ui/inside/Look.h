#pragma once

// Gives the toolkit's own controls the font and the colours of the program, whatever the desktop is set to.
void SetLook();
