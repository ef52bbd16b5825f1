/*
 * Puts a chart's lack of bars into words, as a text in place of an empty chart or as a notice over
 * a plot that names the symbols still loading.
 */
#include "ta/charts/ChartNotices.h"

#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "resources/texts/Kchart.h"
#include "resources/texts/Quotes.h"
#include "services/Standstill.h"
#include "ui/DC.h"

CString GetBarsNotice(const CTAObj& analysis)
{
    // Loading is asked first, for until it ends a count of zero does not mean that there are no
    // bars.
    if (analysis.IsLoading()) return GetWaitingText(text::Loading);
    return analysis.GetBarCount() == 0 ? GetWaitingText(text::ChartHasNoBars) : CString();
}

void DrawLinesNotice(CDC& dc, const CRect& plot, const CFontRef& font, const CColorSet& colors,
                     std::span<const CTAObj> symbols)
{
    CString names;
    for (const CTAObj& symbol : symbols)
        if (symbol.IsHistoryComing()) names += symbol.GetKey().GetName() + " ";
    if (names.empty()) return;
    const CDCFontSelector selected(dc, font.GetFont());
    const CColorText ink(dc, colors.GetColor(color::Text));
    const CBkMode mode(dc, TRANSPARENT);
    dc.DrawText(names + GetWaitingText(text::Loading), plot, DT_CENTER | DT_WORDBREAK | DT_NOPREFIX);
}
