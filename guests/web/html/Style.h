// How pages of the program look: in the colors of their main window, and in a font size of the program.
#pragma once

#include "core/Text.h"

class CColorSet;

// A style element; on paper the page has the colors of that. Its classes: "tr" a rise, "tg" a fall, "t10" a notice,
// "t01" and "tcalBody" plain ground.
CString BuildCssType(const CColorSet& colors, int fontSize);

// Puts sizes in pixels in place of "[FONTSIZE_NORMAL]", "[FONTSIZE_LARGE]", "[FONTSIZE_SMALL]" and its smaller kin.
CString FillFontSizes(CString text, int fontSize);

CString MakeNoticeBody(const CString& notice);
