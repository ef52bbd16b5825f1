// The row about the pane's own symbol: the newest bar of the chosen period, and today's volumes.
#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "kyGraphic/DrawFunc.h"
#include "market/performance/EffectPaneWnd.h"
#include "resources/texts/Performance.h"
#include "resources/texts/Symbols.h"
#include "ui/DC.h"

namespace
{
constexpr unsigned kOneLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;

// The default ground, color::Ground, means no fill: DrawTitleRow paints behind a value only when
// its ground differs from it.
struct Ink {
    int text = color::Text;
    int ground = color::Ground;
};

// A price at the day's limit stands out, where a bar is no longer than a day.
Ink GetPriceInk(const CStockKey& key, int frequency, int price, int before)
{
    // The limits are tested before the direction, so a price at its limit gets the limit colours
    // even if it equals the close before.
    if (CFrequencyUtility::IsDAdjustD(frequency) && price == key.GetField(field::LimitUp))
        return {color::LimitUpText, color::LimitUpGround};
    if (CFrequencyUtility::IsDAdjustD(frequency) && price == key.GetField(field::LimitDown))
        return {color::LimitDownText, color::LimitDownGround};
    return {price > before ? color::Rise : price < before ? color::Fall : color::Text};
}

CString GetPriceUnit(int type)
{
    if (type == kTypeStock || type == kTypeEmergingStock) return text::Dollars;
    // Types outside this list and the two above get an empty unit, which takes no room in the row.
    constexpr int kInPoints[] = {
        kTypeMarketIndex, kTypeSectorIndex, kTypeSubIndex, kTypeFuture, kTypeForeignFuture, kTypeForeignFutureSpot};
    return std::ranges::count(kInPoints, type) > 0 ? CString(text::Points) : CString();
}
} // namespace

// One entry of the row, drawn from left to right as label, triangle, value and unit. Only the
// value takes its colours from ink; the triangle shares its text colour, while label and unit stay
// in color::Text.
struct CEffectPaneWnd::TitleItem {
    CString label;
    CString value;
    Ink ink;
    CString unit;
    std::optional<bool> rises = {}; // with a triangle
};

// Without a bar before it there is no change; nothing of a former symbol stays.
std::vector<CEffectPaneWnd::TitleItem> CEffectPaneWnd::GetTitleItems() const
{
    const CTAObj& symbol = comparison_.GetSymbol(0);
    const CStockKey& key = symbol.GetKey();
    const KBars bars = symbol.GetBars();
    const CString missing = "--";
    // Each item starts as "--" and is overwritten as far as the bars allow: one bar gives date and
    // price, two are needed for change and ratio.
    TitleItem date{.value = missing}, price{text::TitlePrice, missing}, change{text::TitleChange, missing},
        ratio{text::TitleChangeRatio, missing};
    if (!bars.empty()) {
        const CKBar& newest = bars.back();
        date.value = symbol.FormatDate(newest);
        price.value = key.GetPriceString(newest.GetClose());
        price.unit = GetPriceUnit(key.GetSymbolType());
    }
    if (bars.size() > 1) {
        const int close = bars.back().GetClose();
        const int before = bars[bars.size() - 2].GetClose();
        // With a single bar this is not reached, and the price keeps the plain default ink.
        price.ink = GetPriceInk(key, symbol.GetFrequency(), close, before);
        // Written without a sign, because colour and triangle show the direction: 95 after 100
        // gives a change of 5, in the colour of a fall.
        change.value = key.GetPriceString(std::abs(close - before), PriceForm::AllDecimals);
        ratio.value = key.GetPriceChangeRatioString(close, before, SignForm::Both);
        change.ink = ratio.ink = {close > before ? color::Rise : close < before ? color::Fall : color::Text};
        // An unchanged close leaves rises empty, so that no triangle is drawn and no width is kept
        // for one. An empty optional is therefore not the same as false, which points down.
        if (close != before) change.rises = close > before;
    }
    const auto writeVolume = [&key](int field) {
        // The volumes come from fields of the key and not from the bars, so they do not depend on
        // the chosen period. A negative field is written as 0.
        return FormatFieldValue(key, field, std::max(key.GetField(field), 0));
    };
    const CString unit = GetVolumeUnitText(key);
    const TitleItem volume{text::TitleVolume, writeVolume(field::Volume), {}, unit};
    const TitleItem total{text::TitleTotalVolume, writeVolume(field::TotalVolume), {}, unit};
    return {date, price, change, ratio, volume, total};
}

// The first one that has no room ends the row.
void CEffectPaneWnd::DrawTitleRow(CDC& dc)
{
    const CColorSet& colors = GetColors();
    const CRect& row = title_.GetRect();
    const CTAObj& symbol = comparison_.GetSymbol(0);
    const CBkMode mode(dc, TRANSPARENT);
    const CFontRef& words = GetFontRef(FontKind::Text, 1);
    const CFontRef& digits = GetFontRef(FontKind::Digits, 1);
    const int gap = digits.GetDigitWidth();
    int x = title_.DrawName(*this, dc, colors, color::SymbolName, symbol) + gap;
    // For an unknown symbol the row ends after its name, before any bars or fields are read.
    if (!symbol.GetKey().IsKnown()) return;
    for (const TitleItem& item : GetTitleItems()) {
        // Two thirds of the digit height: 15 gives a side of 10. The triangle itself is 2 smaller,
        // which leaves a space before the value.
        const int side = item.rises ? digits.GetHeight() * 2 / 3 : 0;
        const int label = item.label.empty() ? 0 : words.GetTextExtent(item.label).cx + gap / 2;
        const int value = digits.GetTextExtent(item.value).cx;
        const int unit = item.unit.empty() ? 0 : words.GetTextExtent(item.unit).cx + gap / 2;
        // The gap after an item is not counted, so an item may end exactly at the right edge.
        // Widths must be added up here just as x advances below, or the test would no longer fit
        // what is drawn.
        if (x + label + side + value + unit > row.right) return;
        const auto write = [&](const CFontRef& font, const CString& text, int left, int color) {
            const CDCFontSelector selected(dc, font.GetFont());
            const CColorText ink(dc, colors.GetColor(color));
            dc.DrawText(text, {left, row.top, row.right, row.bottom}, kOneLine);
        };
        write(words, item.label, x, color::Text);
        x += label;
        if (item.rises) {
            // Centres the triangle in the row: with a row from 0 to 24 and a side of 10, top is 7.
            const int top = (row.top + row.bottom - side) / 2;
            CDrawFunc::DrawTriangle(
                dc, {x, top, x + side - 2, top + side - 2}, colors.GetColor(item.ink.text), *item.rises);
            x += side;
        }
        // Filled before the value is written, since the text is drawn transparently and would
        // otherwise be covered.
        if (item.ink.ground != color::Ground)
            dc.FillSolidRect({x, row.top + 2, x + value, row.bottom - 2}, colors.GetColor(item.ink.ground));
        write(digits, item.value, x, item.ink.text);
        x += value;
        if (unit) write(words, item.unit, x + gap / 2, color::Text);
        x += unit + gap;
    }
}
