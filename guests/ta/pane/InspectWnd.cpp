/*
 * Paints the rows that the chart gives for the inspected bar, from top to bottom: label at the
 * left, value at the right, then a triangle for up or down. The rows are asked for anew at each
 * painting, and nothing is kept here. Without a chart just the ground is filled.
 */
#include "ta/pane/InspectWnd.h"

#include "draw/ColorSet.h"
#include "kyGraphic/DrawFunc.h"
#include "panes/OwnerColors.h"
#include "resources/colors/Schemes.h"
#include "ta/charts/TABaseWnd.h"
#include "ta/pane/KChartPaneWnd.h"
#include "ui/DC.h"

// The value is whole; the label gives way to it.
void CInspectWnd::OnPaint()
{
    constexpr int kMargin = 4;
    constexpr int kMark = 7;
    constexpr unsigned kOneLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;
    CPaintDC dc(*this);
    const CColorSet& colors = GetOwnerColorSet(*this);
    const CRect client = GetClientRect();
    // The whole area is filled here, since OnEraseBkgnd does nothing.
    dc.FillSolidRect(client, colors.GetColor(color::Ground));
    if (!pane_.GetChartWnd()) return;

    const CFontRef& font = pane_.GetFonts().GetFont(FontKind::Digits, -1);
    const CDCFontSelector selected(dc, font.GetFont());
    const CBkMode mode(dc, TRANSPARENT);
    // Room for the triangle stays free at the right. In a width of 100 the text ends at 89 and the
    // triangle takes 91 to 98.
    CRect line{kMargin, kMargin, client.right - kMark - kMargin, kMargin + font.GetHeight() + 1};
    for (const InspectRow& row : pane_.GetChartWnd()->GetInspectRows()) {
        const int width = font.GetTextExtent(row.value).cx;
        dc.SetTextColor(colors.GetColor(color::InspectorTitle));
        dc.DrawText(
            row.label, {line.left, line.top, line.right - width - kMargin, line.bottom}, kOneLine | DT_END_ELLIPSIS);
        dc.SetTextColor(row.color);
        // A value too wide for the line becomes dots, as a cut number could be read as another
        // one.
        dc.DrawText(width > line.Width() ? "..." : row.value, line, kOneLine | DT_RIGHT);

        const bool isUp = row.mark == InspectRow::Mark::Up;
        const int top = line.CenterPoint().y - kMark / 2;
        if (isUp || row.mark == InspectRow::Mark::Down)
            CDrawFunc::DrawTriangle(dc,
                                    {line.right + 2, top, line.right + 2 + kMark, top + kMark},
                                    colors.GetColor(isUp ? color::KChartRise : color::KChartFall),
                                    isUp);
        line = line.Offset({0, line.Height()});
    }
}
