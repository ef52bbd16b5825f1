/*
 * Draws the parts of a report, such as titles, captions, boxes and arrows, and measures how much
 * room their texts need. SetTextFont comes first, since the fonts and the row height that the rest
 * works with are set there. Measuring and drawing count the same margins and borders, so a column
 * of the measured width shows its text uncut; whoever changes one side must change the other. The
 * drawing methods keep nothing between calls except what they leave selected in the dc.
 */
#include "ui/ReportPaintManager.h"

#include "ui/DC.h"

namespace
{
constexpr int kMargin = 4;
constexpr int kSortMarkHeight = 5; // above the title, which keeps its room
constexpr unsigned kOneLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;

// The side is 2 * reach + 1, an odd number, so there is a middle pixel: a reach of 6 gives 13. In
// a place 20 high the middle is 9 below the top.
CRect GetSquare(const CRect& place, int reach)
{
    return CRect{-reach, -reach, reach + 1, reach + 1}.Offset(
        {place.CenterPoint().x, place.top + (place.Height() - 1) / 2});
}
} // namespace

// This replaces captionFont too, so a different font for titles has to be set afterwards.
void CXTPReportPaintManager::SetTextFont(const CFont& font)
{
    LOGFONT bold = font.GetLogFont();
    bold.weight = FW_BOLD;
    captionFont = textFont_ = font;
    boldFont_ = CFont(bold);
    rowHeight_ = GetTextMetrics(font).height + 6;
}

const CFont& CXTPReportPaintManager::GetFont(const ReportMetrics& metrics) const
{
    return metrics.font ? *metrics.font : metrics.isBold ? boldFont_ : textFont_;
}

int CXTPReportPaintManager::GetHeaderHeight() const
{
    return std::max(leastHeaderHeight, GetTextMetrics(captionFont).height + 7);
}

// An empty text needs no room, not even its margins; the tool tip relies on that 0. The two
// margins are those that DrawItemCaption takes off.
int CXTPReportPaintManager::MeasureCaption(const ReportMetrics& metrics) const
{
    return metrics.text.empty() ? 0 : GetTextExtent(GetFont(metrics), metrics.text).cx + 2 * kMargin;
}

int CXTPReportPaintManager::MeasureColumn(const CXTPReportColumn& column) const
{
    // The extra pixel is the border that DrawTitle draws at the right edge.
    return GetTextExtent(captionFont, column.caption).cx + column.icon.GetSize().cx + 2 * kMargin + 1;
}

void CXTPReportPaintManager::DrawTitle(CDC& dc, const CString& text, const CRect& rect, unsigned alignment) const
{
    const CDCFontSelector font(dc, captionFont);
    dc.FillSolidRect(rect, colors.header);
    dc.FillSolidRect({rect.left, rect.bottom - 1, rect.right, rect.bottom}, colors.border);
    dc.FillSolidRect({rect.right - 1, rect.top, rect.right, rect.bottom}, colors.border);
    dc.SetTextColor(colors.headerText);
    dc.DrawText(text,
                {rect.left + kMargin, rect.top, rect.right - kMargin - 1, rect.bottom - 1},
                kOneLine | DT_END_ELLIPSIS | alignment);
}

void CXTPReportPaintManager::DrawColumn(CDC& dc, const CXTPReportColumn& column, const CRect& rect, int sortOrder) const
{
    // Called without text for the ground and the borders alone, since the caption has to make way
    // for the sort mark and the icon.
    DrawTitle(dc, {}, rect, DT_LEFT);
    CRect room{rect.left + kMargin, rect.top, rect.right - kMargin - 1, rect.bottom - 1};
    if (sortOrder) {
        const CRect mark{rect.left, rect.top, rect.right, rect.top + kSortMarkHeight};
        DrawArrow(dc, mark, sortOrder > 0 ? Arrow::Up : Arrow::Down, colors.accent);
        room.top += kSortMarkHeight - 1;
    }
    if (const CSize icon = column.icon.GetSize(); icon.cx > 0) {
        const int left = column.caption.empty() ? room.CenterPoint().x - icon.cx / 2 : room.left;
        dc.DrawBitmap({left, room.CenterPoint().y - icon.cy / 2}, column.icon);
        room.left += icon.cx;
    }
    const CDCFontSelector font(dc, captionFont);
    dc.DrawText(column.caption, room, kOneLine | DT_END_ELLIPSIS | column.alignment);
}

CRect CXTPReportPaintManager::DrawItemCaption(CDC& dc, const CRect& room, const ReportMetrics& metrics) const
{
    if (metrics.text.empty()) return {};
    // The font is changed only where it differs, and it stays selected after the return; the
    // caller has to put back the old one.
    if (const CFont& font = GetFont(metrics); font != dc.GetCurrentFont()) dc.SelectObject(font);
    dc.SetTextColor(metrics.color);
    return dc.DrawText(metrics.text, room.Inflate(-kMargin, 0), kOneLine | DT_END_ELLIPSIS | metrics.alignment);
}

void CXTPReportPaintManager::DrawCheckBox(CDC& dc, const CRect& place, Face face) const
{
    const CRect box = GetSquare(place, 6);
    const COLORREF edge = !face.isEnabled ? colors.border : face.isChecked ? colors.accent : colors.grey;
    dc.FillSolidRect(box, face.isChecked ? edge : face.isEnabled ? colors.ground : colors.grid);
    dc.FrameRect(box, CBrush{edge});
    for (int step = 0; face.isChecked && step < 7; ++step) {
        // The tick is made of seven columns, each 3 pixels high. Their tops lie 5, 6, 7, 6, 5, 4
        // and 3 below that of the box, so it turns at the third.
        const int top = box.top + 7 - std::abs(step - 2);
        dc.FillSolidRect({box.left + 3 + step, top, box.left + 4 + step, top + 3}, RGB(255, 255, 255));
    }
}

void CXTPReportPaintManager::DrawRadio(CDC& dc, const CRect& place, Face face, COLORREF color) const
{
    const COLORREF edge = !face.isEnabled ? colors.border : face.isChecked ? color : colors.grey;
    const CDCPenSelector pen(dc, CPen{PS_SOLID, 1, edge});
    const CDCBrushSelector brush(dc, CBrush{colors.ground});
    dc.Ellipse(GetSquare(place, 6));
    dc.SelectObject(CBrush{edge});
    if (face.isChecked) dc.Ellipse(GetSquare(place, 3));
}

void CXTPReportPaintManager::DrawArrow(CDC& dc, const CRect& place, Arrow arrow, COLORREF color) const
{
    for (int reach = 0; reach <= 3; ++reach) {
        // The four lines are 1, 3, 5 and 7 pixels long. Up puts them at -2 to 1, with the tip on
        // top; Down and Right run from 1 back to -2, with the tip at the bottom or on the right.
        const int along = arrow == Arrow::Up ? reach - 2 : 1 - reach;
        const CRect line = arrow == Arrow::Right ? CRect{along, -reach, along + 1, reach + 1}
                                                 : CRect{-reach, along, reach + 1, along + 1};
        dc.FillSolidRect(line.Offset(place.CenterPoint()), color);
    }
}

void CXTPReportPaintManager::DrawButton(CDC& dc, const CRect& rect, const CString& text, Face face) const
{
    const bool isLit = face.isHot && face.isEnabled;
    const CDCFontSelector font(dc, textFont_);
    dc.FillSolidRect(rect, isLit ? colors.selection : colors.header);
    dc.FrameRect(rect, CBrush{isLit ? colors.accent : face.isEnabled ? colors.border : colors.grid});
    dc.SetTextColor(face.isEnabled ? colors.text : colors.border);
    dc.DrawText(text, rect, kOneLine | DT_CENTER);
}
