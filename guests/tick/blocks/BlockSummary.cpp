/*
 * Paints the block market of a future or an option: its book, and below it a table of the orders
 * so far. A change of symbol requests the statistics and repaints. DrawAll passes the block fields
 * in kBook to the shared drawing of books, and the methods for label, text, color and cell answer
 * for those fields. GetStatistics turns the newest tick of statistics into finished cells, which
 * DrawStatistics first measures and then draws. A missing number is kNoInt in the calculations and
 * becomes kNoText when it is written.
 */
#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Blocks.h"
#include "resources/texts/Dayviews.h"
#include "resources/texts/Tick.h"
#include "tick/blocks/TickHTSTableWnd.h"
#include "tick/views/Cells.h"
#include "tick/views/DetailFields.h"
#include "ui/DC.h"

#include <cmath>

namespace
{
// The sums are not set here and keep the fields that BookFields gives them; GetFieldValueText
// recognizes them by those.
constexpr BookFields kBook{.bidPrice = field::BlockBidPrice,
                           .bidVolume = field::BlockBidVolume,
                           .askPrice = field::BlockAskPrice,
                           .askVolume = field::BlockAskVolume};

// Relies on the levels of one side having consecutive field numbers, starting with the best.
bool IsLevelOf(IntField best, int field) { return field >= best && field < best + kBookLevels; }
bool IsBlockPrice(int field)
{
    return IsLevelOf(field::BlockBidPrice, field) || IsLevelOf(field::BlockAskPrice, field);
}

// Missing levels are skipped, because adding kNoInt would spoil the sum. A side without any orders
// therefore gives 0 and not kNoInt.
int SumLevels(const CStockKey& key, IntField best)
{
    int sum = 0;
    for (int level = 0; level < kBookLevels; ++level) {
        const int volume = key.GetField(Level(best, level));
        if (volume != kNoInt) sum += volume;
    }
    return sum;
}

// In hundredths, as it is shown.
int GetAverage(int contracts, int orders)
{
    // 7 contracts in 3 orders give 233, shown as 2.33. Multiplying by 100.0 before dividing keeps
    // the decimals, and no orders give no average instead of a division by zero.
    return contracts == kNoInt || orders == kNoInt || orders == 0
               ? kNoInt
               : static_cast<int>(std::lround(100.0 * contracts / orders));
}

// kNoInt is an ordinary int to the compiler, so it has to be caught before it enters the
// subtraction.
int Subtract(int first, int second) { return first == kNoInt || second == kNoInt ? kNoInt : first - second; }

CString FormatCount(int count, bool isAverage)
{
    if (count == kNoInt) return kNoText;
    // An average of 250 is written as 2.50, but zero as a plain 0.
    return isAverage && count != 0 ? Format("%.2f", count / 100.0) : CString(std::to_string(count));
}
} // namespace

void CBlockSummaryWnd::OnSymbolChanged()
{
    if (CStockKey* const key = GetCurrentStockAttr()) key->UpdateTick(tick::BlockStatistics);
    Invalidate();
}

CString CBlockSummaryWnd::GetFieldLabel(int field) const
{
    return field == kBook.bidPrice ? text::BidLabel : field == kBook.askPrice ? text::AskLabel : CString();
}

int CBlockSummaryWnd::GetFieldValueText(int field, CString& text) const
{
    text = kNoText;
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key) return kNoInt;
    // The sum is written in parentheses, with kNoText inside when it is 0; the value returned is
    // still 0.
    if (field == kBook.bidSum || field == kBook.askSum) {
        const int sum = SumLevels(*key, field == kBook.bidSum ? kBook.bidVolume : kBook.askVolume);
        text = "(" + (sum == 0 ? CString(kNoText) : CString(std::to_string(sum))) + ")";
        return sum;
    }
    const int value = key->GetField(field);
    // A price of 0 means that the level is empty, so it is shown like a missing one. A volume of 0
    // is a real value and goes on to be written.
    if (value == kNoInt || (IsBlockPrice(field) && value == 0)) return kNoInt;
    text = IsBlockPrice(field) ? key->GetPriceString(value) : FormatFieldValue(*key, field::BidVolume, value);
    return value;
}

COLORREF CBlockSummaryWnd::GetFieldColor(int field, int value) const
{
    // Leaving early also covers a window without a key: GetFieldValueText then gives kNoInt, and
    // the key below is not touched.
    if (!IsBlockPrice(field) || value == kNoInt) return GetColor(color::Even);
    return GetTradeColor(GetColorSet(), *GetCurrentStockAttr(), value);
}

// Prices at a limit look like those of the usual book.
void CBlockSummaryWnd::DrawShownValue(CDC& dc, const CRect& cell, int field, const QuoteValue& shown) const
{
    // Asks too are drawn with the look of bids, since only the difference between price and volume
    // counts here.
    const int look = IsBlockPrice(field) ? field::BidPrice : field::BidVolume;
    DrawValueCell(
        dc, GetColorSet(), GetModeFont(FontKind::Digits), *GetCurrentStockAttr(), look, cell, shown, Marks::None);
}

CBlockSummaryWnd::Statistics CBlockSummaryWnd::GetStatistics() const
{
    const CStockKey& key = *GetCurrentStockAttr();
    // Only the last tick is read and nothing is added up over the earlier ones.
    const int newest = key.GetTickCurrentIndex(tick::BlockStatistics) - 1;
    const auto read = [&](int field) { return key.GetTickField(tick::BlockStatistics, newest, field); };
    const auto count = [](int contracts, int orders) {
        return std::array{contracts, orders, GetAverage(contracts, orders)};
    };
    const std::array bids = count(read(field::BidOrderVolume), read(field::BidOrders));
    const std::array asks = count(read(field::AskOrderVolume), read(field::AskOrders));

    Statistics statistics;
    for (std::size_t column = 0; column < bids.size(); ++column) {
        const bool isAverage = column == 2;
        const auto tell = [&](int value, int sign) {
            return QuoteValue{
                FormatCount(value, isAverage), value, GetSignColor(GetColorSet(), value == kNoInt ? 0 : sign)};
        };
        // The averages are subtracted after each was rounded to hundredths: 2.50 less 2.33 is 250
        // - 233 = 17, written as +0.17.
        const int more = Subtract(bids[column], asks[column]);
        statistics[0][column] = tell(bids[column], 1);
        statistics[1][column] = tell(asks[column], -1);
        // The difference serves as its own sign, so its color follows the stronger side. A
        // negative one brings its minus along, and only the plus has to be added.
        statistics[2][column] = tell(more, more);
        if (more > 0) statistics[2][column].text = "+" + statistics[2][column].text;
        if (more == 0) statistics[2][column].color = GetColor(color::Text);
    }
    return statistics;
}

void CBlockSummaryWnd::DrawAll(CDC& dc, const CRect& area, CStockKey& key)
{
    if (key.GetSymbolType() != kTypeFuture && key.GetSymbolType() != kTypeOption) return;
    DrawBook(dc, area, area, kBookLevels, kTightBook, kBook);
    const int top = area.top + (kBookLevels + 2) * GetRowHeight(); // under an empty row
    const CRect caption{area.left, top, area.right, top + GetRowHeight()};
    // Nothing is drawn of the table unless its caption fits completely; the book above is not
    // affected.
    if (caption.bottom > area.bottom) return;
    DrawCellText(dc, GetModeFont(FontKind::Text), CString(text::BlockOrdersSoFar), caption, GetColor(color::Text));
    DrawStatistics(dc, {area.left, caption.bottom, area.right, area.bottom});
}

void CBlockSummaryWnd::DrawStatistics(CDC& dc, const CRect& area) const
{
    constexpr int kGap = 5;
    const CFontRef &words = GetModeFont(FontKind::Text), &digits = GetModeFont(FontKind::Digits);
    const std::array<CString, 4> titles = {
        "", text::ContractsColumn, text::OrderCountColumn, text::AverageContractsColumn};
    const std::array<CString, 3> labels = {text::BidOrdersLabel, text::AskOrdersLabel, text::BidsLessAsks};
    const Statistics statistics = GetStatistics();

    std::array<int, 4> widths{};
    // Column 0 holds the row labels, so column n of the table shows column n - 1 of the
    // statistics. Each width is that of the widest text, measured in the font that draws it.
    for (std::size_t column = 0; column < widths.size(); ++column) {
        widths[column] = words.GetTextExtent(titles[column]).cx;
        for (std::size_t row = 0; row < labels.size(); ++row) {
            const int width = column == 0 ? words.GetTextExtent(labels[row]).cx
                                          : digits.GetTextExtent(statistics[row][column - 1].text).cx;
            widths[column] = std::max(widths[column], width);
        }
    }
    const int gap = FitColumns(area.Width(), widths, kGap);
    // The step adds the width of the column just drawn and only then moves on to the next, both in
    // one expression.
    for (std::size_t column = 0, left = 0; column < widths.size(); left += widths[column++] + gap) {
        const int from = area.left + static_cast<int>(left);
        CRect cell{from, area.top, std::min(from + widths[column], area.right), area.top + GetRowHeight()};
        // The titles share one height, so if one does not fit, none of them would. Further down a
        // row that does not fit only ends its column.
        if (cell.bottom > area.bottom) return;
        DrawCellText(dc, words, titles[column], cell, GetColor(color::Text), DT_RIGHT);
        for (std::size_t row = 0; row < labels.size(); ++row) {
            // Moving down before drawing puts the first row directly under the title.
            cell = cell.Offset({0, cell.Height()});
            if (cell.bottom > area.bottom) break;
            if (column == 0) {
                DrawCellText(dc, words, labels[row], cell, GetColor(color::Text));
                continue;
            }
            const QuoteValue& value = statistics[row][column - 1];
            DrawCellText(dc, digits, value.text, cell, value.color, DT_RIGHT);
        }
    }
}
