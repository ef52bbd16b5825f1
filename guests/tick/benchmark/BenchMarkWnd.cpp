/*
 * Shows the quote, market statistics and intraday chart of a benchmark beside the page's own
 * symbol. The base chart draws whatever GetCurrentStockAttr and GetPaneModeData return, and these
 * are overridden to give benchmark_ and settings_. Calls qualified with CTickChildWnd go past the
 * overrides to the page's real symbol and settings. ChooseBenchmark and FollowSettings therefore
 * run before the base class handles an event. Painting sets link_, which the mouse handlers then
 * use to tell whether the name was hit.
 */
#include "tick/benchmark/BenchMarkWnd.h"

#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "resources/texts/Dayviews.h"
#include "resources/texts/Market.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Tick.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "tick/intraday/OwnChartSettings.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/TickPaneWnd.h"
#include "tick/views/Cells.h"
#include "tick/views/DetailFields.h"
#include "ui/DC.h"

#include <algorithm>

namespace
{
using namespace field;

const RuntimeClass<CBenchMarkWnd> record;

// Used when the page has no related symbol chosen.
constexpr const char* kUsualBenchmark = "TSE.TW";
constexpr int kGridRows = 2, kGridColumns = 3, kTableRows = 5;
constexpr int kGap = 8;

// Multiplying before dividing spreads the rounding, so the last column ends 2 short of the width.
// With width 300 and 3 columns the cells run from 2 to 98, 108 to 198 and 208 to 298.
CRect GetCell(int width, int top, int height, int columns, int column)
{
    return {width * column / columns + (column > 0 ? kGap : 2), top, width * (column + 1) / columns - 2, top + height};
}
} // namespace

CBenchMarkWnd::CBenchMarkWnd() : settings_(MakeChartSettings(tickview::Benchmark)) {}

// The window goes while this class and its members still exist; in a base destructor, virtual
// calls would no longer reach the overrides here.
CBenchMarkWnd::~CBenchMarkWnd() { DestroyWindow(); }

// --- Its symbol

void CBenchMarkWnd::ChooseBenchmark()
{
    const CTickModeData* const page = CTickChildWnd::GetPaneModeData();
    // Cleared first, so that each early return below leaves no benchmark rather than the previous
    // one.
    benchmark_ = nullptr;
    if (!page || !CTickChildWnd::GetCurrentStockAttr()) return;
    const auto& choice = page->GetRelatedChoice().GetItems();
    auto key = std::make_unique<CStockKey>();
    // The first related symbol wins. The key becomes the benchmark only after Setup has accepted
    // it.
    if (!key->Setup(choice.empty() ? CString(kUsualBenchmark) : choice.front().symbol)) return;
    key->UpdateQuote();
    benchmark_ = std::move(key);
}

// When shown, settings and benchmark must be ready before the base class asks for them. When
// hidden, the base class finishes first and only then is the benchmark released.
void CBenchMarkWnd::OnShowView(bool shown)
{
    if (shown) {
        FollowSettings();
        ChooseBenchmark();
    }
    CTickChartWnd::OnShowView(shown);
    if (!shown) benchmark_ = nullptr;
}

void CBenchMarkWnd::OnSymbolChanged()
{
    ChooseBenchmark();
    CTickChartWnd::OnSymbolChanged();
}

void CBenchMarkWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    // A new quote of the benchmark repaints only the strip above the chart. The base class gets
    // the notice in either case, for the chart itself.
    if (benchmark_ && benchmark_->OnRvSDataNotify(notify))
        InvalidateRect({0, 0, GetClientRect().right, GetChartRoom().top});
    CTickChartWnd::OnRvDataNotify(notify, concernsSymbol);
}

void CBenchMarkWnd::FollowSettings()
{
    const CTickModeData* const page = CTickChildWnd::GetPaneModeData();
    if (!page) return;
    // The page's look is taken first, then volume, average line and extremes are switched off, so
    // these three hold whatever the page has chosen.
    TakeChartLook(*settings_, *page);
    settings_->volume = CTickModeData::NoVolume;
    settings_->showAvgLine = false;
    settings_->showMaxMinPrice = false;
}

// The related symbol may have changed along with the options, so the benchmark is chosen again,
// unlike in OnSettingsChanged.
void CBenchMarkWnd::OnChartOptionsChanged()
{
    FollowSettings();
    ChooseBenchmark();
    CTickChartWnd::OnChartOptionsChanged();
}

void CBenchMarkWnd::OnSettingsChanged()
{
    FollowSettings();
    CTickChartWnd::OnSettingsChanged();
}

int CBenchMarkWnd::GetSessionTailMinutes() const
{
    // Reads showBenchmark from the page, not from settings_, which is this view's own copy.
    const CTickModeData* const page = CTickChildWnd::GetPaneModeData();
    return page && page->showBenchmark ? 10 : CTickChartWnd::GetSessionTailMinutes();
}

// --- Its look

bool CBenchMarkWnd::HasStatistics() const { return benchmark_ && benchmark_->GetSymbolType() == kTypeMarketIndex; }

// The chart gets what is left below title, grid and table. With a title of 20 and rows of 18 it
// starts at 20 + 7 * 18 + 2 = 148 for a market index and at 58 otherwise. The limit to the bottom
// gives a low window an empty room instead of a reversed one.
CRect CBenchMarkWnd::GetChartRoom() const
{
    CRect room = GetClientRect();
    const int rows = kGridRows + (HasStatistics() ? kTableRows : 0);
    room.top = std::min(room.top + GetTitleHeight() + rows * GetRowHeight() + 2, room.bottom);
    return room;
}

void CBenchMarkWnd::OnPaintDraw(CDC& dc)
{
    CTickChartWnd::OnPaintDraw(dc);
    // Without a benchmark no name is drawn, and the old rectangle must not go on answering clicks.
    link_ = {};
    if (!benchmark_) return;
    DrawTitle(dc);
    DrawQuoteGrid(dc, GetTitleHeight());
    if (HasStatistics()) DrawStatistics(dc, GetTitleHeight() + kGridRows * GetRowHeight());
}

void CBenchMarkWnd::DrawTitle(CDC& dc)
{
    const CTickModeData* const page = CTickChildWnd::GetPaneModeData();
    const bool hasCode = page && page->showSymbolID;
    const CString name = ConvertSymbolID(benchmark_->GetID(), hasCode ? SymbolNaming::NameAndCode : SymbolNaming::Name);
    const CFontRef& font = GetModeFont(FontKind::Text, 1);
    // Only the name itself is the link, cut at the window's edge, not the whole title row.
    const int width = std::min(font.GetTextExtent(name).cx, GetClientRect().right);
    link_ = {0, 0, width, GetTitleHeight()};
    const COLORREF ink = GetColorSet().GetSymbolTextColor(benchmark_->GetID(), *GetStockMgr()->GetSymbolTableMgr());
    DrawCellText(dc, font, name, link_, ink);
    if (isHovered_) dc.FillSolidRect({0, link_.bottom - 1, link_.right, link_.bottom}, ink);
}

// Needs a benchmark, as do the other Draw methods here; OnPaintDraw checks that before calling
// them.
void CBenchMarkWnd::DrawQuoteGrid(CDC& dc, int top) const
{
    constexpr int kFields[kGridRows][kGridColumns] = {{Price, Change, Volume}, {Time, ChangeRatio, TotalVolume}};
    const int height = GetRowHeight(), width = GetClientRect().right;
    for (int row = 0; row < kGridRows; ++row) {
        for (int column = 0; column < kGridColumns; ++column) {
            DrawDetailCell(dc,
                           GetColorSet(),
                           GetModeFont(FontKind::Text),
                           GetModeFont(FontKind::Digits),
                           *benchmark_,
                           kFields[row][column],
                           GetCell(width, top + row * height, height, kGridColumns, column));
        }
    }
}

// Orders and trades of all its stocks, and by how much the bids outweigh the asks.
void CBenchMarkWnd::DrawStatistics(CDC& dc, int top) const
{
    // The sign picks the colour: 1 for bids, -1 for asks, 0 for trades.
    struct Row {
        TextId name;
        std::array<int, 3> fields;
        int sign;
    };
    const Row rows[] = {{text::BidOrdersLabel, {BidOrderVolume, BidOrders, field::AverageBid}, 1},
                        {text::AskOrdersLabel, {AskOrderVolume, AskOrders, field::AverageAsk}, -1},
                        {text::FillColumn, {TradedVolume, TradeCount, field::AverageTrade}, 0}};
    const TextId titles[] = {text::BidAskLots, text::BidAskOrders, text::BidAskAverages};
    // Rows move closer together before the last one would be cut.
    constexpr int kRows = 5;
    // With a row height of 20, a space of 90 gives rows of 18, and a space of 60 gives 16, the
    // lower limit of four fifths.
    const int height = std::clamp((GetClientRect().bottom - top) / kRows, GetRowHeight() * 4 / 5, GetRowHeight());
    const int width = GetClientRect().right, columns = 4;
    const CFontRef &words = GetModeFont(FontKind::Text), &digits = GetModeFont(FontKind::Digits);
    const auto cellOf = [&](int row, int column) {
        return GetCell(width, top + row * height, height, columns, column);
    };
    // One unit per column: 123456 lots are written as 12.35, an average of 1234 as 12.34.
    constexpr double kUnits[] = {0.0001, 0.0001, 0.01}; // lots and orders by ten thousand
    // A missing value must be caught before scaling, or its marker would be written as a number.
    const auto write = [](const char* format, int value, double unit) {
        return value == kNoInt ? CString(kNoText) : Format(format, value * unit);
    };
    for (int column = 0; column < 3; ++column) {
        DrawCellText(dc, words, CString(titles[column]), cellOf(0, column + 1), GetColor(color::Text), DT_RIGHT);
        std::array<int, 3> values;
        for (int row = 0; row < 3; ++row) {
            CString text;
            // The returned number is used instead of the text, since the columns have their own
            // units and the difference below needs numbers.
            values[row] = GetDetailText(*benchmark_, rows[row].fields[column], text);
            DrawCellText(dc,
                         digits,
                         write("%.2f", values[row], kUnits[column]),
                         cellOf(row + 1, column + 1),
                         GetSignColor(GetColorSet(), rows[row].sign),
                         DT_RIGHT);
        }
        // Bids less asks; the trades in values[2] take no part. A missing difference gets the
        // neutral colour, not that of its marker's sign.
        const int difference = CStockAttr::CalcPriceDiff(values[0], values[1]);
        DrawCellText(dc,
                     digits,
                     write("%+.2f", difference, kUnits[column]),
                     cellOf(4, column + 1),
                     GetSignColor(GetColorSet(), difference == kNoInt ? 0 : difference),
                     DT_RIGHT);
    }
    for (int row = 0; row < 3; ++row)
        DrawCellText(dc, words, CString(rows[row].name), cellOf(row + 1, 0), GetColor(color::Text));
    DrawCellText(dc, words, CString(text::BidsLessAsks), cellOf(4, 0), GetColor(color::Text));
}

// --- Its name is a link

void CBenchMarkWnd::SetHovered(bool isHovered)
{
    // Repaints only when the state really changes, since mouse moves come in great numbers.
    if (std::exchange(isHovered_, isHovered) != isHovered) InvalidateRect(link_);
}

void CBenchMarkWnd::OnMouseMove(Keys, CPoint at) { SetHovered(link_.Contains(at)); }

bool CBenchMarkWnd::OnSetCursor(CPoint at)
{
    if (!link_.Contains(at)) return CTickChartWnd::OnSetCursor(at);
    SetCursor(Cursor::Hand);
    return true;
}

// Does nothing outside a tick pane or without a benchmark.
void CBenchMarkWnd::LinkBenchmark(bool opens)
{
    CTickPaneWnd* const pane = GetEnclosingTickPane();
    if (pane && benchmark_) pane->LinkSymbol({.symbol = CString(benchmark_->GetID()), .opens = opens});
}

void CBenchMarkWnd::OnLButtonDown(Keys, CPoint at)
{
    if (link_.Contains(at)) LinkBenchmark(false);
}

// Windows sends the first press of a double click as a plain button down, so the symbol has
// already been linked once when this opens it.
void CBenchMarkWnd::OnLButtonDblClk(Keys, CPoint at)
{
    if (link_.Contains(at)) LinkBenchmark(true);
}
