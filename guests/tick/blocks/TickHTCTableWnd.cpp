/*
 * Lists block orders and block trades in one of four layouts, chosen in the settings of the pane.
 * GetType reads the choice, and GetFacts supplies its kind of tick and its columns, on which
 * requests, titles, widths and rows depend. DrawList paints from the back to the front: titles,
 * then the grounds of the bands, then the rows over them. GetCell makes the texts both for
 * measuring and for drawing, so the two agree. Rows may belong to different contracts, which is
 * why names and prices come from the ID of the row and not from the symbol of the window.
 */
#include "tick/blocks/TickHTCTableWnd.h"

#include "RvProxy/BlockTrades.h"
#include "base/AppSettings.h"
#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "kyGraphic/DrawFunc.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Blocks.h"
#include "resources/texts/Intraday.h"
#include "resources/texts/Notices.h"
#include "resources/texts/Tick.h"
#include "tick/pane/TickModeData.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"

#include <algorithm>

namespace
{
const RuntimeClass<CTickHTCTableWnd> record;

// Passed wherever a row is measured or drawn; heights and widths only match the texts if all of
// them use the same step.
constexpr int kSmaller = -1;
constexpr int kCaption = 32; // above the orders, which have no times of their own
constexpr int kPadding = 4;  // at each side of a cell

struct TypeFacts {
    int kind = 0;
    std::vector<int> columns;
};

// The type is an index into the table and is not checked here, so it has to come from GetType. The
// entries must stay in the order of the type's values, with the empty one for None in front.
const TypeFacts& GetFacts(int type)
{
    using namespace field;
    static const TypeFacts kFacts[] = {
        {},
        {tick::BlockOrders, {ID, BestBid, BestBidVolume, BestAsk, BestAskVolume}},
        {tick::BlockTrades, {Time, ID, BestBid, BestAsk, Price, Volume}},
        {tick::BlockLegOrders, {ID, QueueSide, Price, Volume}},
        {tick::BlockLegTrades, {Time, ID, Price, Volume}},
    };
    return kFacts[type];
}

unsigned GetAlignment(int field)
{
    // 0 means left: names and times start at the left edge, while numbers end at the right one.
    if (field == field::ID || field == field::Time) return 0;
    return field == field::QueueSide ? DT_CENTER : DT_RIGHT;
}

bool IsText(int field) { return field == field::ID || field == field::QueueSide; }
} // namespace

// --- What it lists

int CTickHTCTableWnd::GetType() const
{
    const CTickModeData* const settings = GetPaneModeData();
    // Missing settings and values outside the four types all become None, which has no columns and
    // the tick kind 0.
    return settings && settings->htType >= Orders && settings->htType <= LegTrades ? settings->htType : int{None};
}

int CTickHTCTableWnd::GetTickKind() const { return GetFacts(GetType()).kind; }
std::vector<int> CTickHTCTableWnd::GetColumns() const { return GetFacts(GetType()).columns; }
// Also serves to tell lists of trades from lists of orders, for the title of the price and in
// ShowNews.
bool CTickHTCTableWnd::HasOrderButton() const { return GetType() == Trades || GetType() == LegTrades; }

void CTickHTCTableWnd::UpdateTicks(CStockKey& key)
{
    if (GetTickKind() != 0) key.UpdateTick(GetTickKind());
}

CString CTickHTCTableWnd::GetColumnTitle(int field) const
{
    switch (field) {
    case field::ID: return text::InspectName;
    case field::Time: return text::MessageTime;
    case field::Price: return HasOrderButton() ? text::BlockPriceColumn : text::BlockOrderPriceColumn;
    case field::BestBid: return text::BidLabel;
    case field::BestAsk: return text::AskLabel;
    case field::BestBidVolume: return text::BlockBidVolumeColumn;
    case field::BestAskVolume: return text::BlockAskVolumeColumn;
    case field::QueueSide: return text::BlockSideColumn;
    case field::Volume: return text::BlockVolumeColumn;
    default: return {};
    }
}

QuoteValue CTickHTCTableWnd::GetCell(int index, int field) const
{
    // Where no case sets a text, the cell keeps the one that QuoteValue starts with. That happens
    // to a price of 0 and, except for ID and time, to the fields of an unknown contract.
    QuoteValue cell{.value = GetTickValue(index, field), .color = GetColor(color::Even)};
    const CStaticKey contract(GetTickText(index, field::ID));
    switch (field) {
    case field::ID: cell.text = contract.IsKnown() ? contract.GetName() : GetTickText(index, field); break;
    case field::Time: cell.text = GetTickText(index, field); break;
    case field::Price:
    case field::BestBid:
    case field::BestAsk:
        if (contract.IsKnown() && cell.value != 0) cell.text = contract.GetPriceString(cell.value);
        break;
    case field::QueueSide:
        if (!contract.IsKnown() || cell.value == kNoInt) break;
        // The side arrives as a character: '0' buys and gets the color of a rise, anything else
        // sells.
        cell.text = cell.value == '0' ? text::BlockBuys : text::BlockSells;
        cell.color = GetSignColor(GetColorSet(), cell.value == '0' ? 1 : -1);
        break;
    default:
        if (contract.IsKnown()) cell.text = FormatFieldValue(*GetCurrentStockAttr(), field, cell.value);
    }
    return cell;
}

std::vector<bool> CTickHTCTableWnd::GetBands(const std::vector<int>& ticks) const
{
    std::vector<bool> all;
    // Counting begins at the first tick of the day and not at the first one in view, so a
    // combination keeps its color while the list scrolls.
    const int end = ticks.empty() ? 0 : std::ranges::max(ticks) + 1;
    for (int index = 0, before = 0; index < end; ++index) {
        const int combination = GetTickValue(index, field::Combination);
        // The band flips whenever the combination changes. For combinations 7, 7, 8, 9 the result
        // is false, false, true, false. The first tick has nothing before it and starts with
        // false.
        all.push_back(index > 0 && all.back() != (combination != before));
        before = combination;
    }
    std::vector<bool> bands;
    for (const int index : ticks)
        bands.push_back(all[static_cast<std::size_t>(index)]);
    return bands;
}

// --- What it is told

void CTickHTCTableWnd::OnSettingsChanged()
{
    // Another type needs another kind of tick, so that is requested before the base class deals
    // with the new settings.
    if (CStockKey* const key = GetCurrentStockAttr()) UpdateTicks(*key);
    CTickTSWnd::OnSettingsChanged();
}

// Orders are told anew as a whole.
void CTickHTCTableWnd::ShowNews()
{
    CTickTSWnd::ShowNews();
    // An earlier row may have changed, so painting only what was added would not do. Lists of
    // trades are left to the base class.
    if (!HasOrderButton()) Invalidate();
}

// --- Painting

CRect CTickHTCTableWnd::GetListRect() const
{
    CRect list = CTickTSWnd::GetListRect();
    // Leaves room for the line with the time of the last update. In a very low window the top
    // stops at the bottom, so the height does not become negative.
    if (GetType() == Orders) list.top = std::min(list.top + kCaption, list.bottom);
    return list;
}

void CTickHTCTableWnd::DrawList(CDC& dc)
{
    const bool isSetUp = GetPaneModeData() && GetPaneModeData()->htType != None;
    // Someone who edits system pages sees an empty list instead of the notice, since the next line
    // returns for a type of None.
    if (!isSetUp && !GetAppSettings().editsSystemPages) return DrawNotice(dc, text::BlockTradesElsewhere);
    if (!GetCurrentStockAttr() || GetType() == None) return;
    if (GetType() == Orders) DrawUpdateTime(dc);

    const std::vector<int> ticks = GetVisibleTicks(), columns = GetColumns(), widths = FitWidths(ticks);
    const CRect list = GetListRect();
    // The title starts with no width, and each step puts it at the right edge of the one before,
    // with the width of its column.
    CRect title{list.left, list.top, list.left, list.top + GetRowHeight()};
    for (std::size_t column = 0; column < columns.size(); ++column) {
        title = {title.right, title.top, title.right + widths[column], title.bottom};
        DrawCellText(dc,
                     GetModeFont(FontKind::Text),
                     GetColumnTitle(columns[column]),
                     title.Inflate(-kPadding, 0),
                     GetColor(color::ListTitle),
                     GetAlignment(columns[column]));
    }

    const CRect rows{list.left, title.bottom, list.right, list.bottom};
    if (HasBands()) DrawBands(dc, rows, ticks);
    // Room for marks is kept only if a row in view has an 'M'. It is then kept in all rows, so
    // that the prices stay aligned.
    const bool hasMarks = GetType() == LegTrades && std::ranges::any_of(ticks, [this](int index) {
                              return GetTickValue(index, field::Mark) == 'M';
                          });
    const int markWidth = hasMarks ? GetTextWidth(FontKind::Digits, " M", kSmaller) : 0;
    CRect row{rows.left, rows.top, rows.right, rows.top + GetRowHeight(kSmaller)};
    for (const int index : ticks) {
        DrawRow(dc, row, index, widths, markWidth);
        row = row.Offset({0, row.Height()});
    }
}

// All alike where the texts allow it.
std::vector<int> CTickHTCTableWnd::FitWidths(const std::vector<int>& ticks) const
{
    std::vector<int> widths;
    for (const int field : GetColumns()) {
        // Titles are measured at full size and cells at the smaller one, as each is drawn. The
        // padding is added once for each side, 8 in all.
        int width = GetTextWidth(FontKind::Text, GetColumnTitle(field));
        for (const int index : ticks) {
            const FontKind font = IsText(field) ? FontKind::Text : FontKind::Digits;
            width = std::max(width, GetTextWidth(font, GetCell(index, field).text, kSmaller));
        }
        widths.push_back(width + 2 * kPadding);
    }
    DistributeWidths(GetListRect().Width(), widths);
    return widths;
}

void CTickHTCTableWnd::DrawUpdateTime(CDC& dc) const
{
    const CStockKey& key = *GetCurrentStockAttr();
    const int date = key.GetField(field::QuoteDate);
    if (date == kNoInt) return;
    CString time;
    key.GetFieldString(field::Time, time);
    // 20261224 is taken apart into 2026, 202612 % 100 = 12 and 24. Months and days get no leading
    // zero.
    const CString words =
        CString(text::BlocksUpdatedAt) + Format("%d/%d/%d %s", date / 10000, date / 100 % 100, date % 100, time);
    const CRect strip{2, 2, GetClientRect().right, kCaption};
    DrawCellText(dc, GetModeFont(FontKind::Text, kSmaller), words, strip, GetColor(color::Text));
}

void CTickHTCTableWnd::DrawBands(CDC& dc, const CRect& rows, const std::vector<int>& ticks) const
{
    const std::vector<bool> bands = GetBands(ticks);
    const int height = GetRowHeight(kSmaller), count = static_cast<int>(bands.size());
    for (int first = 0, end = 0; first < count; first = end) {
        const bool band = bands[static_cast<std::size_t>(first)];
        // Neighboring rows of the same band share one box, so the border runs around the
        // combination and not around each row. For false, false, true the first box covers rows 0
        // and 1, and the next starts at 2.
        while (end < count && bands[static_cast<std::size_t>(end)] == band)
            ++end;
        const CRect box{rows.left, rows.top + first * height, rows.right, rows.top + end * height};
        // A true band takes the first color and a false one the color after it, because 1 - band
        // is 0 or 1. The border follows the same rule.
        dc.FillSolidRect(box, GetColor(color::FirstBlockGround + (1 - band)));
        CDrawFunc::DrawChartBorder(dc, box, GetColor(color::FirstBlockBorder + (1 - band)));
    }
}

void CTickHTCTableWnd::DrawRow(CDC& dc, CRect rect, int index, const std::vector<int>& widths, int markWidth) const
{
    const std::vector<int> columns = GetColumns();
    const CFontRef& digits = GetModeFont(FontKind::Digits, kSmaller);
    for (std::size_t column = 0; column < columns.size(); ++column) {
        const int field = columns[column];
        const QuoteValue cell = GetCell(index, field);
        rect.right = rect.left + widths[column];
        CRect inner = rect.Inflate(-kPadding, 0);
        if (field == field::Price && markWidth > 0) {
            // The mark goes to the right edge of the price cell, and only beside a price that is
            // shown.
            if (cell.text != kNoText && GetTickValue(index, field::Mark) != kNoInt)
                DrawCellText(dc, digits, GetTickText(index, field::Mark), inner, GetColor(color::Text), DT_RIGHT);
            // Narrowed in rows without a mark as well, or their prices would stand further right
            // than the others.
            inner.right -= markWidth;
        }
        const CFontRef& font = IsText(field) ? GetModeFont(FontKind::Text, kSmaller) : digits;
        DrawCellText(dc, font, cell.text, inner, cell.color, GetAlignment(field));
        rect.left = rect.right;
    }
}
