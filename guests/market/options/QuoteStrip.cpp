/*
 * Draws a symbol's name and three of its values in one line, and measures that line beforehand so
 * that a caller can make room for it. Measuring and drawing take their widths from the same two
 * helpers, so a strip as wide as MeasureStrip says shows everything, and a narrower one loses
 * values from the right. Nothing is kept between calls: each one works from the key as it stands.
 */
#include "market/options/QuoteStrip.h"

#include "RvProxy/Fields.h"
#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "draw/QuoteCell.h"
#include "kyStock/StockKey.h"
#include "symbols/StockMgr.h"
#include "ui/DC.h"

namespace
{
constexpr int kGap = 12;
constexpr int kSteps = 1; // larger than the table below
constexpr int kValues[] = {field::Price, field::Change, field::ChangeRatio};

// Measures the text of the present quote, so a width taken earlier may no longer fit after the
// next one.
int MeasureValue(const CModeFontSet& fonts, const CStockKey& key, int field)
{
    return MeasureQuoteCell(fonts.GetFont(FontKind::Digits, kSteps), field, CalcFieldValue(key, field).text, true);
}
} // namespace

int MeasureStripName(const CModeFontSet& fonts, const CStockKey& key)
{
    return fonts.GetFont(FontKind::Text, kSteps).GetTextExtent(key.GetName()).cx;
}

int MeasureStrip(const CModeFontSet& fonts, const CStockKey& key)
{
    // Each part brings its own gap, so the sum ends with one gap to spare behind the last value.
    int width = MeasureStripName(fonts, key) + kGap;
    for (const int field : kValues)
        width += MeasureValue(fonts, key, field) + kGap;
    return width;
}

void DrawStrip(CDC& dc, const CColorSet& colors, const CModeFontSet& fonts, const CStockKey& key,
               const QuoteStrip& strip)
{
    const CRect& rect = strip.rect;
    if (rect.IsEmpty()) return;
    CStockMgr* const stocks = GetStockMgr();
    const CSymbolTableMgr* const table = stocks ? stocks->GetSymbolTableMgr() : nullptr;
    // The line under a hot name is as long as the name, even where that is wider than the strip;
    // this clip cuts it off.
    const CDCClipSelector clip(dc, rect);
    const CBkMode transparent(dc, TRANSPARENT);
    const CDCFontSelector font(dc, fonts.GetFont(FontKind::Text, kSteps).GetFont());
    const QuoteValue name = ResolveQuoteFieldText(colors, key, field::Name, table);
    const CColorText ink(dc, name.color);
    const int nameWidth = MeasureStripName(fonts, key);
    dc.DrawText(key.GetName(), rect, DT_LEFT | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
    // One pixel high, with the lowest row of the strip left free below it.
    if (strip.isHot) dc.FillSolidRect({rect.left, rect.bottom - 2, rect.left + nameWidth, rect.bottom - 1}, name.color);

    int left = rect.left + nameWidth + kGap;
    for (const int field : kValues) {
        const int right = left + MeasureValue(fonts, key, field);
        // A value is shown whole or not at all. With the strip at 0 and a name 40 wide, the first
        // value starts at 52; if it is 30 wide, the strip must reach 82. Returning also keeps a
        // narrower value further on from taking its place.
        if (right > rect.right) return;
        DrawQuoteCell(dc,
                      colors,
                      fonts.GetFont(FontKind::Digits, kSteps),
                      key,
                      {.field = field,
                       .rect = {left, rect.top, right, rect.bottom},
                       .shown = ResolveQuoteFieldText(colors, key, field, table),
                       .hasTrialMarks = strip.hasTrialMarks,
                       .hasRightMarks = false});
        left = right + kGap;
    }
}
