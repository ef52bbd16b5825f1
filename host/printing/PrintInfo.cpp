/*
 * Maps window pixels to the dots of a sheet and writes the lines around the room left for them.
 * Both scaling functions set the origin and scale of the DC through Map, so windows can draw in
 * their usual pixels. The header and footer are laid out in dots and so must be drawn before any
 * scaling.
 */
#include "printing/PrintInfo.h"

#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "resources/texts/Printing.h"
#include "ui/DC.h"

namespace
{
constexpr CSize kMargin{150, 200};

// Makes divisor pixels as long as scale dots: 131 and 100 give 1.31 dots per pixel. The mode comes
// first, since extents have no effect in the fixed modes.
void Map(CDC& dc, CPoint origin, int scale, int divisor = 1)
{
    dc.SetMapMode(MM_ISOTROPIC);
    dc.SetWindowExt({divisor, divisor});
    dc.SetViewportExt({scale, scale});
    dc.SetViewportOrg(origin);
}
} // namespace

CRect CPrintInfo::GetRoom() const { return CRect{0, 0, sheet.cx, sheet.cy}.Inflate(-kMargin.cx, -kMargin.cy); }

void ScaleToSheet(CDC& dc, const CPrintInfo& info, int scale) { Map(dc, info.GetRoom().TopLeft(), scale); }

void FitToSheet(CDC& dc, const CPrintInfo& info, CSize area)
{
    const CRect room = info.GetRoom();
    constexpr int kParts = 100; // of a dot: whole ones for a pixel would leave up to a third of the sheet empty
    // A room 2100 dots wide and an area of 1600 pixels give 131, if the height allows it. The
    // inner limits prevent division by zero, the outer one a scale of 0.
    const int scale = std::max(
        1, std::min(room.Width() * kParts / std::max(1, area.cx), room.Height() * kParts / std::max(1, area.cy)));
    Map(dc, {std::max(0, (info.sheet.cx - area.cx * scale / kParts) / 2), room.top}, scale, kParts);
}

void DrawHeaderAndFooter(CDC& dc, const CPrintInfo& info, const CString& title)
{
    constexpr int kScale = 2;
    constexpr unsigned kLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;
    const CRect room = info.GetRoom();
    const CRect header{room.left, 0, room.right, room.top};
    const CRect footer{room.left, room.bottom, room.right, info.sheet.cy};
    const CString number = Format(CString(text::PageOfPages), info.page, info.pageCount);

    const CDCFontSelector font(dc, CFont({.height = -kFontSizes.back() * kScale}));
    const CColorText ink(dc, GetSchemeColor(color::PrintedText, kPaperScheme));
    const CBkMode transparent(dc, TRANSPARENT);
    // Drawn first, because its left edge tells where the title must end.
    const int numberLeft = dc.DrawText(number, header, kLine | DT_RIGHT).left;
    dc.DrawText(title, {header.left, header.top, numberLeft - kMargin.cx, header.bottom}, kLine | DT_END_ELLIPSIS);
    dc.DrawText(info.begun.Format("%Y/%-m/%-d %H:%M:%S"), footer, kLine | DT_RIGHT);
}
