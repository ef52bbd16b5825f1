#pragma once

class CWnd;

// Tells all windows below this one that the color set holds other colors, and has each of them drawn anew: most know no
// color before they draw.
void TellColorsChanged(CWnd& top);

// The window and all that it holds or owns.
void RepaintAll(CWnd& window);
