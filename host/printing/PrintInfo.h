// What is printed, and how a window finds its place on the sheet.
#pragma once

#include "core/Geometry.h"
#include "core/Text.h"
#include "core/Time.h"

class CDC;

inline constexpr int kPaperScheme = 2; // the colors for a white ground

enum class PrintScope { All = 1, Page = 2, Pane = 3 };

struct CPrintInfo {
    PrintScope scope = PrintScope::All;
    CSize sheet; // in dots
    int pageCount = 1;
    int page = 1;
    CTime begun = CTime::GetCurrentTime(); // all sheets bear it: their figures are as old

    CRect GetRoom() const; // between header and footer
};

// From now on a pixel is so many dots, and the origin is the corner of the room.
void ScaleToSheet(CDC& dc, const CPrintInfo& info, int scale);
// The same with the largest scale at which an area fits, and with that area in the middle of the top.
void FitToSheet(CDC& dc, const CPrintInfo& info, CSize area);

// The title and the number of the sheet above the room, the time below it.
void DrawHeaderAndFooter(CDC& dc, const CPrintInfo& info, const CString& title);
