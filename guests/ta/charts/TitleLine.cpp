/*
 * Lays out and draws the strip above a chart, from left to right: state badge, name, alert mark
 * and the quote of one bar. Layout has to come before Draw, for it supplies the fonts, the name
 * and the rectangle. DrawName finds the final places of badge and name and returns where they end,
 * and DrawQuote goes on from there. The badge of the last paint is kept, so HasOldBadge can tell
 * when the strip is out of date.
 */
#include "ta/charts/TitleLine.h"

#include "draw/ColorSet.h"
#include "draw/SymbolStates.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "resources/colors/Schemes.h"
#include "resources/texts/Kchart.h"
#include "ta/analysis/TAPlot.h"
#include "ui/DC.h"

namespace
{
constexpr int kMargin = 4;
constexpr unsigned kOneLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;
} // namespace

void CTitleLine::Layout(CRect& room, const CModeFontSet& fonts, CString name)
{
    // Only the address is kept, so the font set has to live until the next Layout or Hide.
    fonts_ = &fonts;
    name_ = std::move(name);
    const CFontRef& font = fonts.GetFont(FontKind::Text, 1);
    rect_ = {room.left, room.top, room.right, std::min(room.top + font.GetHeight() + kMargin, room.bottom)};
    // The place without a badge; DrawName moves it to the right when there is one.
    nameRect_ = {rect_.left + kMargin, rect_.top, rect_.left + kMargin + font.GetTextExtent(name_).cx, rect_.bottom};
    room.top = rect_.bottom;
}

bool CTitleLine::HasOldBadge(const CStockKey& key) const
{
    const std::optional<StateBadge> badge = FindStateBadge(key);
    // An empty text stands for no badge, so its coming, its going and a change of meaning all
    // count.
    return !rect_.IsEmpty() && (badge ? CString(badge->meaning) : CString()) != (badge_ ? badge_->text : CString());
}

void CTitleLine::Draw(CWnd& chart, CDC& dc, const CColorSet& colors, COLORREF nameColor, const CTAObj& analysis,
                      int bar)
{
    // Also keeps a hidden line from using fonts_, which Hide has set to null.
    if (rect_.IsEmpty() || !dc.RectVisible(rect_)) return;
    const CBkMode mode(dc, TRANSPARENT);
    DrawQuote(dc, colors, DrawName(chart, dc, colors, nameColor, analysis), analysis, bar);
}

int CTitleLine::DrawName(CWnd& chart, CDC& dc, const CColorSet& colors, COLORREF nameColor, const CTAObj& analysis)
{
    const CFontRef& font = fonts_->GetFont(FontKind::Text, 1);
    // Badge and mark are squares as high as the font, but no higher than the strip. In a strip of
    // 20 with a font of 16 they begin 2 below its top.
    const int side = std::min(font.GetHeight(), rect_.Height());
    const auto placeAt = [&](int x) {
        return CRect{0, 0, side, side}.Offset({x, rect_.top + (rect_.Height() - side) / 2});
    };
    int x = rect_.left + kMargin;
    badge_.reset();
    if (const std::optional<StateBadge> badge = FindStateBadge(analysis.GetKey())) {
        badge_ = {placeAt(x), badge->meaning};
        DrawStateBadge(dc, colors, fonts_->GetFont(FontKind::Text), *badge, badge_->rect);
        x = badge_->rect.right + kMargin;
    }
    // Moved by the difference to the wanted place, so repeated paints do not add up, and the name
    // returns to the left once the badge is gone.
    nameRect_ = nameRect_.Offset({x - nameRect_.left, 0});
    const CDCFontSelector selected(dc, font.GetFont());
    dc.SetTextColor(nameColor);
    dc.DrawText(name_, nameRect_, kOneLine);
    if (isHovered_) dc.FillSolidRect({nameRect_.left, rect_.bottom - 1, nameRect_.right, rect_.bottom}, nameColor);

    const CRect mark = placeAt(nameRect_.right + kMargin);
    IZelkSymbolAlertMgr* const marks = colors.IsMainFrameStyle2() ? nullptr : GetIZelkSymbolAlertMgr();
    // The order matters: Draw both paints the mark and tells whether there is one, so it is called
    // only with a manager and a known symbol.
    const bool hasAlert =
        marks && analysis.GetKey().IsKnown() && marks->Draw(chart, dc, {analysis.GetKey().GetID(), mark});
    return hasAlert ? mark.right : nameRect_.right;
}

// What has no room is left out as a whole, so the close comes first where the pane is narrow. An earlier close
// never stands without its date.
void CTitleLine::DrawQuote(CDC& dc, const CColorSet& colors, int x, const CTAObj& analysis, int bar) const
{
    struct Piece {
        CString label;
        CString value;
        color::Slot color;
        bool isEssential = false;
    };
    std::vector<Piece> pieces = {{{}, CFrequencyUtility::GetDlgString(analysis.GetFrequency()), color::Title, true}};
    const KBars bars = analysis.GetPeriodBars().GetBars();
    // A bar outside the range, such as -1, leaves the period as the only piece.
    if (bar >= 0 && bar < std::ssize(bars)) {
        const CKBar& own = bars[bar];
        // Colors and change are measured against this price. Where there is none before, the bar's
        // own open takes its place.
        const int before = GetPriceBefore(analysis, bars, bar).value_or(own.GetOpen());
        const auto write = [&](double whole) { return analysis.FormatPrice(analysis.GetUnits().ToPrice(whole)); };
        const auto price = [&](TextId name, int value) {
            return Piece{name, write(value), GetChangeColor(value, before)};
        };
        Piece close = price(text::BarClose, own.GetClose());
        close.isEssential = true;
        // Only a rise needs a sign put in front. The factor 1.0 makes the subtraction one of
        // doubles.
        const CString change = (own.GetClose() > before ? "+" : "") + write(1.0 * own.GetClose() - before) + " (" +
                               analysis.GetKey().GetPriceChangeRatioString(own.GetClose(), before, SignForm::Both) +
                               ")";
        // The date is essential for each bar but the last, so an earlier close keeps it even in a
        // narrow pane.
        pieces.insert(pieces.end(),
                      {{{}, analysis.FormatDate(own), color::Text, bar + 1 < std::ssize(bars)},
                       price(text::BarOpen, own.GetOpen()),
                       price(text::BarHigh, own.GetHigh()),
                       price(text::BarLow, own.GetLow()),
                       close,
                       {{}, change, close.color, true},
                       {text::BarVolume, analysis.FormatVolume(own), color::KChartVolume}});
    }

    const CFontRef& font = fonts_->GetFont(FontKind::Digits);
    const auto measure = [&](const Piece& piece) {
        return font.GetTextExtent(piece.label + piece.value).cx + font.GetDigitWidth() +
               (piece.label.empty() ? 0 : kMargin);
    };
    x += font.GetDigitWidth();
    // The end of the line if every piece were drawn. When it lies beyond the right edge, all
    // pieces that are not essential go together, not just as many as would be enough.
    int needed = x;
    for (const Piece& piece : pieces)
        needed += measure(piece);
    const CDCFontSelector selected(dc, font.GetFont());
    for (const Piece& piece : pieces) {
        if (needed > rect_.right && !piece.isEssential) continue;
        const CRect place{x, rect_.top, x + measure(piece) - font.GetDigitWidth(), rect_.bottom};
        x += measure(piece);
        // Even essential pieces may not fit. The first that would be cut ends the line, so no half
        // number is shown.
        if (place.right > rect_.right) break;
        dc.SetTextColor(colors.GetColor(color::ChartLabel));
        dc.DrawText(piece.label, place, kOneLine);
        dc.SetTextColor(colors.GetColor(piece.color));
        // Label and value share one rectangle, the label at its left and the value at its right;
        // the margin added by measure keeps them apart.
        dc.DrawText(piece.value, place, kOneLine | DT_RIGHT);
    }
}
