/*
 * Draws the small panels of prices and figures beside the charts. GetRow spreads the rows of a
 * panel over its height, for the price levels as for the labelled figures. The price panels first
 * measure all five levels, then draw price, volume and a bar for each level that fits, with asks
 * and bids as mirror images. News about the symbol only asks for a repaint, and the values are
 * read again while drawing.
 */
#include "tick/integrated/PaneInfoWnd.h"

#include "kyStock/StockKey.h"
#include "tick/views/DetailFields.h"
#include "ui/DC.h"

namespace
{
using namespace field;

const RuntimeClass<CPaneAskWnd> askRecord;
const RuntimeClass<CPaneBidWnd> bidRecord;
const RuntimeClass<CLeftInfoWnd> leftRecord;
const RuntimeClass<CRightInfoWnd> rightRecord;

constexpr int kGap = 5;
constexpr int kLeastBar = 50;
constexpr int kMargin = 20; // between the figures and the middle
} // namespace

bool HasOrderBook(const CStockKey& key)
{
    const int type = key.GetSymbolType();
    return type == kTypeStock || type == kTypeFuture || type == kTypeOption || type == kTypeOtherStock;
}

void CPaneChildWnd::OnRvDataNotify(const RvNotify&, bool concernsSymbol)
{
    if (concernsSymbol) InvalidateSoon();
}

// Needs at least two rows, as the spare height is shared among the gaps between them. Five rows of
// 20 in a height of 200 leave 100: the gap is 25 cut to 20, and the rows start at 10, 50, 90, 130
// and 170. An empty rectangle means that the row does not fit, with one pixel of overhang allowed.
CRect CPaneChildWnd::GetRow(const CRect& area, int rows, int row) const
{
    const int height = GetRowHeight(), spare = std::max(area.Height() - rows * height, 0);
    const int gap = std::min(spare / (rows - 1), height);
    const int top = area.top + (spare - (rows - 1) * gap) / 2 + row * (height + gap);
    return top + height <= area.bottom + 1 ? CRect{area.left, top, area.right, top + height} : CRect();
}

// --- The best five of a side

CPaneBABaseWnd::Widths CPaneBABaseWnd::Measure() const
{
    const bool isBid = GetSide() == Side::Bid;
    Widths widths;
    for (int level = 0; level < kBookLevels; ++level) {
        CString price, volume;
        GetFieldValueText(Level(isBid ? BidPrice : AskPrice, level), price);
        // The greatest volume of this side is the measure for the bars of all its levels.
        widths.mostVolume =
            std::max(widths.mostVolume, GetFieldValueText(Level(isBid ? BidVolume : AskVolume, level), volume));
        widths.price = std::max(widths.price, GetTextWidth(FontKind::Digits, price) + 2 * kCellTextMargin);
        widths.volume = std::max(widths.volume, GetTextWidth(FontKind::Digits, volume) + 2 * kCellTextMargin);
    }
    return widths;
}

// The best price of each side lies next to the other side; the prices of both stand at the middle of the whole.
void CPaneBABaseWnd::DrawAll(CDC& dc, const CRect&, CStockKey& key)
{
    if (!HasOrderBook(key)) return;
    const bool isBid = GetSide() == Side::Bid;
    const CRect area = GetClientRect().Inflate(0, -1);
    const Widths widths = Measure();
    const int room = area.Width() - widths.price - widths.volume - 2 * kGap;
    // The bar is twice the wider cell, or what is left. With cells of 60 and 50 a width of 300
    // leaves 180 and the bar is 120; a width of 160 leaves 40, below the least, and no bar is
    // drawn.
    const int bar = std::min(2 * std::max(widths.price, widths.volume), room);
    const bool isNarrow = bar < kLeastBar;
    int rows = kBookLevels; // where there is no room for all, the worst prices are left out
    // Rows of 20 in a height of 90 get no gap and the fifth ends at 100, so four remain.
    while (rows > 0 && GetRow(area, kBookLevels, rows - 1).IsEmpty())
        --rows;
    for (int row = 0; row < rows; ++row) {
        const CRect rect = GetRow(area, kBookLevels, row);
        // Asks run upwards from the best at the bottom: with four rows the levels are 3, 2, 1, 0.
        // Without bars they start with the best at the top, like the bids.
        const int level = isBid || isNarrow ? row : rows - 1 - row;
        const int volumeField = Level(isBid ? BidVolume : AskVolume, level);
        CRect price = rect, volume = rect, between = rect;
        if (isBid) {
            volume.right = std::min(volume.left + widths.volume, rect.right);
            // In a very narrow window the price gives way, so that it does not cover the volume.
            price.left = std::max(price.right - widths.price, volume.right);
            between.right = price.left - kGap;
            between.left = between.right - bar;
        } else {
            price.right = std::min(price.left + widths.price, rect.right);
            // Here the volume gives way to the price.
            volume.left = std::max(volume.right - widths.volume, price.right);
            between.left = price.right + kGap;
            between.right = between.left + bar;
        }
        DrawFieldValue(dc, price, Level(isBid ? BidPrice : AskPrice, level));
        DrawFieldValue(dc, volume, volumeField);
        if (!isNarrow) DrawLevelBar(dc, between, GetSide(), volumeField, widths.mostVolume);
    }
}

// --- Figures

void CPaneInfoWnd::DrawFields(CDC& dc, const CRect& area, std::span<const int> fields)
{
    const int rows = static_cast<int>(fields.size());
    for (int row = 0; row < rows; ++row) {
        const int field = fields[static_cast<std::size_t>(row)];
        const CRect rect = GetRow(area, rows, row);
        // If one row has no place, those below it have none either.
        if (rect.IsEmpty()) return;
        DrawFieldLabel(dc, rect, field, DT_LEFT);
        const int left = rect.left + GetTextWidth(FontKind::Text, GetFieldLabel(field)) + kGap;
        // A label wider than the row leaves an empty rectangle for the value, not one turned
        // inside out.
        DrawFieldValue(dc, {std::min(left, rect.right), rect.top, rect.right, rect.bottom}, field);
    }
}

void CLeftInfoWnd::DrawAll(CDC& dc, const CRect& area, CStockKey&)
{
    constexpr int kFields[] = {Price, Change, ChangeRatio, Volume, TotalVolume, Time};
    // The margin is taken on the right, the side facing the middle.
    DrawFields(dc, {area.left, area.top, area.right - kMargin, area.bottom}, kFields);
}

void CRightInfoWnd::DrawAll(CDC& dc, const CRect& area, CStockKey&)
{
    constexpr int kFields[] = {High, Low, Open, AveragePrice, field::Amplitude, Turnover};
    // The mirror image: the margin is on the left.
    DrawFields(dc, {area.left + kMargin, area.top, area.right, area.bottom}, kFields);
}
