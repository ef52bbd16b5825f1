// How the grid of small charts is drawn.
#include "draw/ColorSet.h"
#include "kyUtil/ExchAuth.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "market/grid/MultiChartBase.h"
#include "market/grid/MultiChartPaneWnd.h"
#include "panes/OwnerColors.h"
#include "resources/colors/Schemes.h"
#include "resources/texts/Tick.h"
#include "symbols/StockMgr.h"
#include "ui/DC.h"

namespace
{
constexpr int kSmaller = -1;
constexpr unsigned kOneLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;
} // namespace

CMultiChartCell::Look CMultiChartBase::GetLook() const
{
    // Look holds references to the colours and fonts, so it is made anew for each paint and not
    // kept.
    return {.colors = GetOwnerColorSet(*this),
            .fonts = pane_.GetFonts(),
            .halfScale = halfScale_,
            .lineWidth = pane_.GetMultiChartModeData().lineWidth};
}

void CMultiChartBase::OnPaint()
{
    CPaintDC dc(*this);
    const CMultiChartCell::Look look = GetLook();
    // OnEraseBkgnd does nothing, so the ground between the charts has to be filled here.
    dc.FillSolidRect(dc.GetClipBox(), look.colors.GetColor(color::Ground));
    // Comes before the cells, since DrawCell hands the visible marks to the same manager again.
    if (IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr()) marks->Forget(GetSafeHwnd(), dc);
    DrawScale(dc, look);
    for (int cell = 0; cell < GetVisibleCount(); ++cell) {
        if (dc.RectVisible(GetCell(cell).GetRect())) DrawCell(dc, look, cell);
    }
}

// Beside the first chart of each row: its ends, and where there is room the middle.
void CMultiChartBase::DrawScale(CDC& dc, const CMultiChartCell::Look& look) const
{
    const CFontRef& font = look.fonts.GetFont(FontKind::Digits, kSmaller);
    const CDCFontSelector selected(dc, font.GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    // Steps from row to row: with 3 columns it takes cells 0, 3 and 6. A column count of 0 would
    // never end.
    for (int cell = 0; cell < GetVisibleCount(); cell += GetPages().columns) {
        const CMultiChartCell& chart = GetCell(cell);
        const ValueScale scale = chart.GetScale(halfScale_);
        if (scale.IsEmpty() || font.GetHeight() >= chart.GetPlot().Height()) continue;
        for (const double value : {halfScale_, 0.0, -halfScale_}) {
            // With a font 12 high, a plot of 13 to 23 gets its two ends only, and the middle joins
            // them from 24 on.
            if (value == 0 && chart.GetPlot().Height() < 2 * font.GetHeight()) continue;
            const color::Slot slot = value > 0 ? color::Rise : value < 0 ? color::Fall : color::Title;
            const CColorText ink(dc, look.colors.GetColor(slot));
            const int top = scale.ToY(value) - font.GetHeight() / 2;
            // The scale is in hundredths of a percent, so 300 is shown as 3%.
            dc.DrawText(Format("%.f%%", value / 100),
                        {0, top, chart.GetPlot().left - 2, top + font.GetHeight()},
                        kOneLine | DT_RIGHT);
        }
    }
}

void CMultiChartBase::DrawCell(CDC& dc, const CMultiChartCell::Look& look, int cell)
{
    const CMultiChartCell& chart = GetCell(cell);
    const CStockKey* const key = GetCellKey(cell);
    const CString symbol = GetCellSymbol(cell), name = GetCellName(cell);
    // Such a symbol gets a text in place of ground, bars and lines, but keeps its name and header
    // below.
    if (key && CExchAuthUtil::IsEOD(key->GetField(field::Authorisation))) {
        const CDCFontSelector font(dc, look.fonts.GetFont(FontKind::Text).GetFont());
        const CColorText ink(dc, look.colors.GetColor(color::Text));
        dc.DrawText(CString(text::NoDataOfToday), chart.GetPlot(), kOneLine | DT_CENTER | DT_END_ELLIPSIS);
    } else {
        chart.DrawGround(dc, look);
        if (pane_.GetMultiChartModeData().volChart) chart.DrawVolume(dc, look);
        // The order is what lies on top: bars, then the benchmark, then the symbol's own line. The
        // benchmark is one pixel thinner, but never under 1.
        if (key && OverlapsBenchmark(*key))
            chart.DrawCourse(dc, look, benchmark_, color::FirstBenchmark, std::max(look.lineWidth - 1, 1));
        chart.DrawCourse(dc, look, chart.GetCourse(), color::PlainLine, look.lineWidth);
    }

    const CRect place = GetNameRect(cell);
    const COLORREF color = look.colors.GetSymbolTextColor(symbol, *GetStockMgr()->GetSymbolTableMgr());
    const CDCFontSelector font(dc, look.fonts.GetFont(FontKind::Text).GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, color);
    dc.DrawText(name, place, kOneLine | DT_END_ELLIPSIS);
    // While no cell is hovered the optional is empty and equals no index, not even 0.
    if (hovered_ == cell) dc.FillSolidRect({place.left, place.bottom - 1, place.right, place.bottom}, color);
    if (!key) return;
    const CRect mark = chart.GetAlertMarkRect(look.fonts, name);
    // Without marks their place stays free all the same, because DrawHeader measures it by itself;
    // the values don't shift.
    IZelkSymbolAlertMgr* const marks = look.colors.IsMainFrameStyle2() ? nullptr : GetIZelkSymbolAlertMgr();
    if (marks && !mark.IsEmpty()) marks->Draw(*this, dc, {symbol, mark});
    // Comes after the lines, since the second row lies over the top of the plot. The mode is that
    // of all charts, so that their headers are split alike.
    chart.DrawHeader(dc, look, *key, name, headerMode_);
}
