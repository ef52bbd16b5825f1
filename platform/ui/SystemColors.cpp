/*
 * Maps a colour number to a fixed RGB value, which does not follow the theme of the desktop.
 */
#include "ui/SystemColors.h"

COLORREF GetSysColor(int index)
{
    switch (index) {
    case COLOR_ACTIVECAPTION: return RGB(0, 84, 166);
    case COLOR_INACTIVECAPTION: return RGB(122, 150, 180);
    case COLOR_WINDOW: return RGB(255, 255, 255);
    case COLOR_CAPTIONTEXT: return RGB(255, 255, 255);
    case COLOR_HIGHLIGHT: return RGB(0, 102, 204);
    case COLOR_HIGHLIGHTTEXT: return RGB(255, 255, 255);
    case COLOR_BTNFACE: return RGB(240, 240, 240);
    case COLOR_BTNSHADOW: return RGB(160, 160, 160);
    case COLOR_GRAYTEXT: return RGB(109, 109, 109);
    case COLOR_INACTIVECAPTIONTEXT: return RGB(240, 244, 248);
    case COLOR_BTNHIGHLIGHT: return RGB(255, 255, 255);
    case COLOR_3DDKSHADOW: return RGB(105, 105, 105);
    case COLOR_3DLIGHT: return RGB(227, 227, 227);
    case COLOR_INFOBK: return RGB(255, 255, 225);
    // COLOR_WINDOWTEXT, COLOR_BTNTEXT and COLOR_INFOTEXT have no case above and end here, so they
    // come out black like an unknown number.
    default: return {};
    }
}
