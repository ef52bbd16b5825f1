// The row about the pane's own symbol: the newest bar of the chosen period, and today's volumes.
#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "draw/QuoteCell.h"
#include "draw/QuoteFields.h"
#include "frame/MainFrame.h"
#include "kyGraphic/DrawFunc.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "market/performance/EffectPaneWnd.h"
#include "menus/SymbolMenu.h"
#include "resources/colors/Schemes.h"
#include "resources/texts/Performance.h"
#include "resources/texts/Symbols.h"
#include "symbols/StockMgr.h"
#include "ui/DC.h"

namespace
{
// DT_VCENTER has an effect only together with DT_SINGLELINE, and DT_NOPREFIX keeps an ampersand in
// a name from becoming an underline.
constexpr unsigned kOneLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;

// A ground of color::Ground means that nothing is filled behind the value.
struct Ink {
    color::Slot text = color::Text;
    color::Slot ground = color::Ground;
};
Ink GetChangeInk(int price, int before)
{
    // An unchanged price is Even here, for the change and its ratio, while GetPriceInk leaves the
    // price itself in the colour of text.
    if (price == before) return {color::Even};
    return {price > before ? color::Rise : color::Fall};
}

// A price at the day's limit stands out, where a bar is no longer than a day.
Ink GetPriceInk(const CStockKey& key, int frequency, int price, int before)
{
    // The limits are compared before the direction, since a price at the upper limit would
    // otherwise be drawn as an ordinary rise.
    if (CFrequencyUtility::IsDAdjustD(frequency) && price == key.GetField(field::LimitUp))
        return {color::LimitUpText, color::LimitUpGround};
    if (CFrequencyUtility::IsDAdjustD(frequency) && price == key.GetField(field::LimitDown))
        return {color::LimitDownText, color::LimitDownGround};
    return {price > before ? color::Rise : price < before ? color::Fall : color::Text};
}

CString GetPriceUnit(int type)
{
    if (type == kTypeStock || type == kTypeEmergingStock) return text::Dollars;
    constexpr int kInPoints[] = {
        kTypeMarketIndex, kTypeSectorIndex, kTypeSubIndex, kTypeFuture, kTypeForeignFuture, kTypeForeignFutureSpot};
    // Other types get an empty unit, for which DrawTitleRow leaves no room.
    return std::ranges::count(kInPoints, type) > 0 ? CString(text::Points) : CString();
}
} // namespace

// One piece of the row, drawn as label, triangle, value and unit. Without a value in rises there
// is neither a triangle nor room for one. The color replaces the ink for the value alone.
struct CEffectPaneWnd::TitleItem {
    CString label;
    CString value;
    Ink ink;
    CString unit;
    std::optional<bool> rises = {};     // with a triangle
    std::optional<COLORREF> color = {}; // instead of the ink's
};

// Without a bar before it there is no change; nothing of a former symbol stays.
std::vector<CEffectPaneWnd::TitleItem> CEffectPaneWnd::GetTitleItems() const
{
    const CTAObj& symbol = comparison_.GetSymbol(0);
    const CStockKey& key = symbol.GetKey();
    const KBars bars = symbol.GetBars();
    const CString missing = "--";
    // Each piece starts with dashes and is filled in as far as there are bars: one bar gives date
    // and price, and only a second one gives change and ratio.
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
        price.ink = GetPriceInk(key, symbol.GetFrequency(), close, before);
        // The amount has no sign, as the triangle tells the direction: 90 after 100 gives a change
        // of 10 with rises false. An equal close leaves rises unset.
        change.value = key.GetPriceString(std::abs(close - before));
        ratio.value = key.GetPriceChangeRatioString(close, before, SignForm::Both);
        change.ink = ratio.ink = GetChangeInk(close, before);
        if (close != before) change.rises = close > before;
    }
    // As in a table: by the side of the last trade, and without it where he has no right to it. But trial matches,
    // which stand there in an auction, are in no bar.
    const CString unit = GetVolumeUnitText(key);
    const CQuoteFieldValue last = ReadTradedValue(key, field::Volume), sum = ReadTradedValue(key, field::TotalVolume);
    const TitleItem volume{.label = text::TitleVolume,
                           .value = last.text,
                           .unit = unit,
                           .color = GetQuoteFieldColor(GetColors(), key, last, nullptr)};
    // DrawTitleRow stops at the first piece without room, so the order is one of importance: in a
    // narrow pane the total volume goes first.
    return {date, price, change, ratio, volume, {.label = text::TitleTotalVolume, .value = sum.text, .unit = unit}};
}

// The first one that has no room ends the row.
void CEffectPaneWnd::DrawTitleRow(CDC& dc)
{
    const CColorSet& colors = GetColors();
    const CRect& row = title_.GetRect();
    const CTAObj& symbol = comparison_.GetSymbol(0);
    // Text must not paint its own background, or it would cover the ground that is filled behind a
    // price at its limit.
    const CBkMode mode(dc, TRANSPARENT);
    const CFontRef& words = GetFontRef(FontKind::Text, 1);
    const CFontRef& digits = GetFontRef(FontKind::Digits, 1);
    const int gap = digits.GetDigitWidth();
    const COLORREF nameColor = colors.GetSymbolTextColor(GetSymbolId(), *GetStockMgr()->GetSymbolTableMgr());
    int x = title_.DrawName(*this, dc, colors, nameColor, symbol) + gap;
    // An unknown symbol has its name in the row and nothing else.
    if (!symbol.GetKey().IsKnown()) return;
    for (const TitleItem& item : GetTitleItems()) {
        // The triangle is two thirds as high as the digits: 12 for a height of 18.
        const int side = item.rises ? digits.GetHeight() * 2 / 3 : 0;
        const int label = item.label.empty() ? 0 : words.GetTextExtent(item.label).cx + gap / 2;
        const int value = digits.GetTextExtent(item.value).cx;
        const int unit = item.unit.empty() ? 0 : words.GetTextExtent(item.unit).cx + gap / 2;
        // The whole piece is measured before any of it is drawn, so none is cut in half. With x at
        // 700 and parts of 30, 12, 50 and 20 it would end at 812, which is too far for a row that
        // ends at 800.
        if (x + label + side + value + unit > row.right) return;
        // Font and colour are chosen by locals, which live no longer than the one call.
        const auto write = [&](const CFontRef& font, const CString& text, int left, COLORREF color) {
            const CDCFontSelector selected(dc, font.GetFont());
            const CColorText ink(dc, color);
            dc.DrawText(text, {left, row.top, row.right, row.bottom}, kOneLine);
        };
        write(words, item.label, x, colors.GetColor(color::Text));
        x += label;
        if (item.rises) {
            // Centred in the row: from 0 to 24 a side of 12 begins at 6. It is drawn two pixels
            // smaller, which keeps it off the value.
            const int top = (row.top + row.bottom - side) / 2;
            CDrawFunc::DrawTriangle(
                dc, {x, top, x + side - 2, top + side - 2}, colors.GetColor(item.ink.text), *item.rises);
            x += side;
        }
        // The ground lies behind the value only, and has to be filled before the value is written
        // on it.
        if (item.ink.ground != color::Ground)
            dc.FillSolidRect({x, row.top + 2, x + value, row.bottom - 2}, colors.GetColor(item.ink.ground));
        write(digits, item.value, x, item.color.value_or(colors.GetColor(item.ink.text)));
        x += value;
        // The width in unit includes half a gap before the word. With a gap of 8 and a word of 20
        // it is 24: the word starts at x + 4, and the next piece at x + 32.
        if (unit) write(words, item.unit, x + gap / 2, colors.GetColor(color::Text));
        x += unit + gap;
    }
}

// --- The row about its symbol answers the mouse: badge, name and mark.

std::optional<ToolTip> CEffectPaneWnd::OnToolHitTest(CPoint at)
{
    const std::optional<ToolTip>& badge = title_.GetBadgeTip();
    // The tip belongs to the badge alone; elsewhere on the row there is none from here.
    return badge && badge->rect.Contains(at) ? badge : std::nullopt;
}

void CEffectPaneWnd::OnMouseMove(Keys keys, CPoint at)
{
    // The row is drawn again only when SetHovered returns true, not with every move of the mouse.
    if (title_.SetHovered(title_.GetNameRect().Contains(at))) InvalidateRect(title_.GetRect());
    COverviewPaneWnd::OnMouseMove(keys, at);
}

void CEffectPaneWnd::OnMouseLeave()
{
    if (title_.SetHovered(false)) InvalidateRect(title_.GetRect());
}

void CEffectPaneWnd::OnLButtonDown(Keys keys, CPoint at)
{
    const WndPtr<CEffectPaneWnd> self(this);
    ActivateFrame();
    // Activating the frame may close the pane, so nothing of it is used before this check.
    if (!self) return;
    COverviewPaneWnd::OnLButtonDown(keys, at);
    // A mark comes before the name: a click that it takes does not link the symbol too.
    if (IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr(); marks && marks->OnClick(*this, at)) return;
    if (title_.GetNameRect().Contains(at)) LinkSymbol({.symbol = GetSymbolId()});
}

void CEffectPaneWnd::OnContextMenu(CPoint onScreen)
{
    CMainFrame* const frame = GetOwnerFrame(*this);
    // Kept as a copy, so the menu opens below the name as it stood at the click, even if
    // activating the frame lays out the row anew.
    const CRect name = title_.GetNameRect();
    if (!frame || GetSymbolId().empty() || !name.Contains(ScreenToClient(onScreen)))
        return COverviewPaneWnd::OnContextMenu(onScreen);
    ActivateFrame();
    frame->SetMenuSymbol(GetSymbolLinkText());
    TrackSymbolMenu(*this, GetSymbolId(), ClientToScreen({name.left, name.bottom}));
}
