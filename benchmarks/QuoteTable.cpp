// The quote table in a running program: 200 symbols with 20 columns, all in view, under 20,000 changes a second.
#include "RvProxy/Market.h"
#include "RvProxy/RvProxy.h"
#include "benchmarks/BusyFeed.h"
#include "benchmarks/Comparison.h"
#include "draw/FieldColors.h"
#include "draw/Fonts.h"
#include "draw/QuoteCell.h"
#include "quote/QuotePaneWnd.h"
#include "symbols/StockMgr.h"
#include "testing/TestPage.h"
#include "testing/TestProgram.h"
#include "ui/DC.h"

#include <random>
#include <thread>

namespace
{
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

// ShowChanges expects half of these rows in the first grid, and GetNextFirstRow scrolls through a
// quarter of them.
constexpr int kSymbols = 200;
constexpr int kChanges = 20'000; // a second
constexpr int kSortedRows = 5'000;
constexpr CSize kScreen{3840, 2200}; // for two grids of a hundred rows
constexpr const char* kFields = "1,2,48,78,79,161,49,50,51,52,158,80,7,8,9,6,77,225,13,47";

// The IDs are joined with commas into the list's own ID, which OfferChanges splits again to get
// the symbols back.
CListID MakeList(int count)
{
    std::vector<CString> ids;
    for (int symbol = 0; symbol < count; ++symbol)
        ids.push_back(GetID(symbol));
    return {kListSymbols, Join(ids, ",")};
}

// A logged-in program with one quote pane on a page. The constructor returns after the pane has
// had 200 ms to fill, so callers find it laid out, and GetPane lends a pane that lives no longer
// than the table.
class Table
{
public:
    explicit Table(int symbols) : program_(std::make_shared<BusyFeed>(symbols))
    {
        program_.LogIn(GetID(symbols - 1));
        // The titles are registered before the settings below refer to them as "wide".
        GetStockMgr()->GetTitleMgr()->AddNewTitle("wide", "wide", 10, kFields);
        auto tab = std::make_unique<CPaneDescriptor>();
        tab->mode = pane::Quote;
        // The cast relies on the data of a quote pane being CQuoteModeData, so the kind asked for
        // and the type have to change together.
        auto& settings = static_cast<CQuoteModeData&>(*tab->NeedModeData(pane::Quote));
        settings.SetListID(MakeList(symbols));
        settings.titleListID = "wide";
        // Two grids side by side: 200 symbols make a hundred rows in each.
        settings.SetColumn(2);
        settings.fontSize = 14;
        pane_ = static_cast<CQuotePaneWnd*>(page_.AddPlace(std::move(tab)).GetCurrentPaneWnd());
        RunFor(200ms);
    }

    CQuotePaneWnd& GetPane() const { return *pane_; }

private:
    CTestProgram program_;
    // Declared after the program, so the page and its windows are gone before the program ends.
    CTestPage page_{kScreen};
    CQuotePaneWnd* pane_ = nullptr;
};

// Each change is a trade, with the best prices after it. The last symbol is left alone.
void OfferChanges(const std::stop_token& stop)
{
    constexpr int kBatch = 20;
    // One symbol fewer than the table shows. ShowOnePrice needs the last row for itself, since a
    // foreign change there would overwrite the price that it waits for.
    std::vector<CString> ids = Split(MakeList(kSymbols - 1).GetID(), ",");
    // Without a seed of its own the generator gives the same changes in every run.
    std::minstd_rand chance;
    const auto start = Clock::now();
    for (int change = 0; !stop.stop_requested(); ++change) {
        const int price = 9'900 + static_cast<int>(chance() % 200);
        // The prices lie between 9,900 and 10,099, with bid and ask one below and one above. The
        // time moves on by a second after 20,000 changes.
        CMarket::Get().OnQuote(ids[chance() % ids.size()],
                               {{field::Price, price},
                                {field::BidPrice, price - 1},
                                {field::AskPrice, price + 1},
                                {field::Volume, 1 + change % 9},
                                {field::TotalVolume, 10'000 + change},
                                {field::Time, 9 * 3600 + change / kChanges}});
        // Each change is due 50 microseconds after the one before, so change 40 is due at 2 ms.
        // Counting from the start rather than from the last sleep lets a late thread catch up, and
        // sleeping once in 20 changes keeps the sleeps a millisecond apart.
        if (change % kBatch == 0) std::this_thread::sleep_until(start + change * 1'000'000us / kChanges);
    }
}

// With the work of the feed and of the market's own threads.
void ShowChanges(benchmark::State& state)
{
    const Table table(kSymbols);
    // With fewer rows in view there would be less to draw, and the result would look better than
    // it is.
    if (table.GetPane().GetGrid(0).GetVisibleRowCount() < kSymbols / 2)
        return state.SkipWithError("rows are out of view");
    // Declared after the table: its destructor asks the thread to stop and joins it while the
    // table still exists.
    const std::jthread feed(OfferChanges);
    MeasureWork(state);
}

const Comparison share{"A second of a busy quote table", 0.25, ShowChanges, LetRunPass, Comparison::Clock::Own};

// The slowest of some prices, from the feed until its cell is drawn.
void ShowOnePrice(benchmark::State& state)
{
    constexpr int kPrices = 20;
    const Table table(kSymbols);
    const std::jthread feed(OfferChanges);
    // The feed gets time to keep the table busy before the first price is sent.
    RunFor(300ms);
    int price = 10'000;
    const auto isDrawn = [&] {
        // The new value alone is not enough, as it can be in the cell before it is on the screen;
        // the mark of a change has to be gone too.
        const QuoteFieldCell& cell = *table.GetPane().GetFieldEngine().FindCell(kSymbols - 1, field::Price);
        return cell.value == price && !cell.isChanged;
    };
    for (auto _ : state) {
        Clock::duration slowest{};
        for (int count = 0; count < kPrices; ++count) {
            RunFor(count * 3ms); // at any point between two frames
            const auto start = Clock::now();
            // Raised each time, so a cell that still shows the price before can't be taken for
            // drawn.
            CMarket::Get().OnQuote(GetID(kSymbols - 1), {{field::Price, ++price}});
            while (!isDrawn())
                RunFor(1ms);
            // The table is looked at after each millisecond of RunFor, so the result is no finer
            // than that.
            slowest = std::max(slowest, Clock::now() - start);
        }
        state.SetIterationTime(Seconds(slowest));
    }
}

// Only reports 100 ms for each turn and doesn't wait for them.
void LetATenthPass(benchmark::State& state)
{
    for (auto _ : state)
        state.SetIterationTime(Seconds(100ms));
}

const Comparison delay{"A price's way into a busy quote table", 1, ShowOnePrice, LetATenthPass, Comparison::Clock::Own};

// Row by row, and no further than the rows that have their quotes.
int GetNextFirstRow(int row) { return (row + 1) % (kSymbols / 4); }

void ScrollGrid(benchmark::State& state)
{
    const Table table(kSymbols);
    // Empty cells would be drawn faster than prices, so a table without them is not measured.
    if (table.GetPane().GetFieldEngine().FindCell(0, field::Price)->value == kNoInt)
        return state.SkipWithError("the table has no prices");
    CQuoteGridWnd& grid = table.GetPane().GetGrid(0);
    for (auto _ : state) {
        grid.SetFirstRow(GetNextFirstRow(grid.GetFirstRow()));
        // Paints at once, so that each step is drawn within its own turn and several steps don't
        // end in one painting.
        grid.UpdateWindow();
    }
}

// The texts of a table's first grid in the same places and fonts, without marks, bars or colours of their own.
class PlainGrid : public CWnd
{
public:
    // Takes places, fonts and texts out of the pane once. Later paintings read only these copies,
    // so the time of Scroll holds no work of the quote table.
    explicit PlainGrid(CQuotePaneWnd& pane)
    {
        const CQuoteGridWnd& grid = pane.GetGrid(0);
        CModeFontSet fonts;
        fonts.SetFontSize(pane.GetSettings().fontSize);
        for (int index = 0; index < grid.GetColumnCount(); ++index) {
            const int field = grid.GetColumnField(index);
            const bool isText = IsTextField(field);
            Column column{.font = fonts.GetFont(isText ? FontKind::Text : FontKind::Digits).GetFont(),
                          .side = isText ? DT_LEFT : DT_RIGHT};
            for (int line = 0; line < grid.GetVisibleRowCount(); ++line) {
                // Cells without an area are left out here, so OnPaint doesn't have to look for
                // them.
                if (const CRect cell = grid.GetCellRect(line, index); !cell.IsEmpty()) column.cells.push_back(cell);
            }
            // Texts are kept for all 200 rows and not only for those in view, because scrolling
            // brings the others up.
            for (int row = 0; row < kSymbols; ++row)
                column.texts.push_back(pane.GetFieldEngine().GetFieldString(row, field));
            columns_.push_back(std::move(column));
        }
        Create({.rect = grid.GetClientRect(), .style = WS_POPUP | WS_VISIBLE});
    }
    ~PlainGrid() override { DestroyWindow(); }

    void Scroll()
    {
        firstRow_ = GetNextFirstRow(firstRow_);
        // UpdateWindow paints only what is marked as invalid, so without this line nothing would
        // be drawn.
        Invalidate();
        UpdateWindow();
    }

private:
    struct Column {
        CFont font;
        unsigned side;
        std::vector<CRect> cells = {};
        std::vector<CString> texts = {}; // of all rows
    };

    // OnPaint fills the whole area itself; erasing before it would be paid twice.
    void OnEraseBkgnd(CDC&) override {}
    void OnPaint() override
    {
        constexpr COLORREF kGround = RGB(10, 10, 30), kLine = RGB(60, 60, 60), kText = RGB(255, 255, 255);
        CPaintDC dc(*this);
        dc.FillSolidRect(GetClientRect(), kGround);
        dc.SetBkMode(TRANSPARENT);
        dc.SetTextColor(kText);
        for (const Column& column : columns_) {
            dc.SelectObject(column.font);
            // Each column starts again at the first row, and its cells follow from top to bottom.
            for (int row = firstRow_; const CRect& cell : column.cells) {
                // The last row and the last column of pixels of a cell are its lines.
                dc.FillSolidRect({cell.left, cell.bottom - 1, cell.right, cell.bottom}, kLine);
                dc.FillSolidRect({cell.right - 1, cell.top, cell.right, cell.bottom}, kLine);
                dc.DrawText(column.texts[row++ % kSymbols],
                            cell.Inflate(-kCellTextMargin, 0),
                            column.side | DT_VCENTER | DT_SINGLELINE);
            }
        }
    }

    std::vector<Column> columns_;
    int firstRow_ = 0;
};

void ScrollPlainCells(benchmark::State& state)
{
    const Table table(kSymbols);
    PlainGrid grid(table.GetPane());
    RunFor(100ms);
    for (auto _ : state)
        grid.Scroll();
}

const Comparison scrolling{"Scrolling a quote table", 1.5, ScrollGrid, ScrollPlainCells};

// By several fields in turn: a processor learns the branches of one sort that is repeated, and never of a real one.
constexpr IntField kSortedFields[] = {field::Price,
                                      field::Open,
                                      field::High,
                                      field::Low,
                                      field::BestBid,
                                      field::BestAsk,
                                      field::Volume,
                                      field::TotalVolume};

// The field is the seed, so SortTable and SortValues get the same numbers for the same field. They
// are whole numbers from 1,000 to 90,999, which lose nothing when SortTable turns them into int
// for the quotes.
std::vector<double> MakeValues(int field)
{
    std::minstd_rand chance(field);
    std::vector<double> values(kSortedRows);
    std::ranges::generate(values, [&] { return static_cast<double>(1'000 + chance() % 90'000); });
    return values;
}

// With reading each row's value out of its quote.
void SortTable(benchmark::State& state)
{
    const Table table(kSortedRows);
    CStockList& list = *table.GetPane().GetStockList();
    // Kept until after the loop and given back at the end of the function.
    const int subscription = RvAddQuote(list.BuildIDText());
    for (const IntField field : kSortedFields) {
        for (int symbol = 0; const double value : MakeValues(field))
            CMarket::Get().OnQuote(GetID(symbol++), {{field, static_cast<int>(value)}});
    }
    RunFor(300ms);
    CQuoteRows rows = table.GetPane().GetRows();
    // Loaded after the pause, when the quotes sent above have had time to arrive.
    list.LoadQuotes();
    for (auto _ : state) {
        // One turn sorts by all eight fields, as SortValues does. Each sort starts from the order
        // that the field before has left.
        for (const IntField field : kSortedFields)
            if (!SortRows(rows, list, {field, SortState::Descending})) state.SkipWithError("a field has no values");
    }
    RvRemoveQuote(subscription);
}

void SortValues(benchmark::State& state)
{
    std::vector<std::vector<double>> columns;
    std::ranges::transform(kSortedFields, std::back_inserter(columns), MakeValues);
    for (auto _ : state) {
        // Copied on purpose: sorting the column itself would leave it in order, and from the
        // second turn on there would be nothing left to sort. The copying is part of the time.
        for (std::vector<double> values : columns) {
            std::ranges::sort(values, std::greater());
            benchmark::DoNotOptimize(values.data());
        }
    }
}

const Comparison sorting{"Sorting a quote table of 5,000 rows", 3, SortTable, SortValues};

// All that a click on a title takes, when the quotes are there.
template <int count>
void ClickTitles(benchmark::State& state)
{
    // The whole table is built anew for each count, outside the measured loop.
    const Table table(count);
    CStockList& list = *table.GetPane().GetStockList();
    const int subscription = RvAddQuote(list.BuildIDText());
    list.LoadQuotes();
    RunFor(500ms);
    for (auto _ : state)
        for (const IntField field : kSortedFields)
            table.GetPane().SortByField(field);
    RvRemoveQuote(subscription);
}

// Six times the rows should take a little more than six times as long: with n log n comparisons it
// is 6 * 14.9 / 12.3, about 7.3, and 8 lies just above that.
const Comparison clicking{"Sorting a quote table: a click on a title with 30,000 rows, beside 5,000",
                          8,
                          ClickTitles<30'000>,
                          ClickTitles<5'000>};
} // namespace
