// What the table draws, by the type of its symbol.
#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Dayviews.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Tick.h"
#include "tick/orders/TextGrid.h"
#include "tick/orders/TickBATableWnd.h"
#include "tick/pane/ViewKinds.h"
#include "tick/views/Cells.h"
#include "tick/views/DetailFields.h"
#include "tick/views/QuoteLayouts.h"
#include "ui/DC.h"

#include <algorithm>

namespace
{
// The rows of a stock's detail are drawn as levels of a book. These numbers are no fields of the market.
constexpr int kMostLevels = 1000;
// Row n of a column is its first number plus n, so 12'005 is the ask price of row 5. The columns
// lie 1000 apart and start at multiples of 1000, which lets FindDetail get the row back from the
// remainder. The sums stand above all columns.
constexpr IntField kDetailBid{10'000}, kDetailBidVolume{11'000}, kDetailAsk{12'000}, kDetailAskVolume{13'000};
constexpr IntField kDetailBidSum{14'000}, kDetailAskSum{14'001}, kNoDelay{14'002};

bool IsOf(IntField first, int field) { return field >= first && field < first + kMostLevels; }
bool IsDetailPrice(int field) { return IsOf(kDetailBid, field) || IsOf(kDetailAsk, field); }

int SumUp(const std::vector<CTickBATableWnd::PriceVolume>& rows)
{
    // The sum runs in 64 bits and is held to what an int can tell, so many large volumes cannot
    // overflow it.
    std::int64_t sum = 0;
    for (const auto& row : rows)
        sum += row.volume;
    return static_cast<int>(std::clamp<std::int64_t>(sum, 0, std::numeric_limits<int>::max()));
}

// A missing bid or ask gets the even ink instead of its side's color, and a missing difference is
// inked like zero.
COLORREF GetRowInk(const CTickChildWnd& view, OrderStatistics::Row row, int value)
{
    switch (row) {
    case OrderStatistics::Bids: return view.GetColor(value == kNoInt ? color::Even : color::Rise);
    case OrderStatistics::Asks: return view.GetColor(value == kNoInt ? color::Even : color::Fall);
    case OrderStatistics::Difference: return GetSignColor(view.GetColorSet(), value == kNoInt ? 0 : value);
    default: return view.GetColor(color::Even);
    }
}

GridRow MakeTitles(const CTickChildWnd& view, std::initializer_list<TextId> titles)
{
    const COLORREF ink = view.GetColor(color::Text);
    GridRow row{.kind = GridRow::Kind::Titles, .label = {"", ink}};
    for (const TextId title : titles)
        row.cells.push_back({title, ink});
    return row;
}

// It appends exactly four rows, in the order of the Row enum. ListContractRows finds its rows by
// that order, so a row added or moved here must be followed there.
void AddStatistics(std::vector<GridRow>& rows, const CTickChildWnd& view, const OrderStatistics& statistics,
                   Moment moment, int indent = 0)
{
    const bool isOpening = moment == Moment::Opening;
    const std::pair<OrderStatistics::Row, TextId> kRows[] = {
        {OrderStatistics::Bids, isOpening ? text::OpeningBids : text::BidOrdersLabel},
        {OrderStatistics::Asks, isOpening ? text::OpeningAsks : text::AskOrdersLabel},
        {OrderStatistics::Trades, isOpening ? text::OpeningTrades : text::FillColumn},
        {OrderStatistics::Difference, text::BidsLessAsks}};
    for (const auto& [row, label] : kRows) {
        GridRow line{.label = {label, view.GetColor(color::Text)}, .indent = indent};
        for (const auto column : {OrderStatistics::Volume, OrderStatistics::Count, OrderStatistics::Average})
            line.cells.push_back(
                {statistics.GetText(row, column), GetRowInk(view, row, statistics.GetValue(row, column))});
        rows.push_back(std::move(line));
    }
}
} // namespace

// --- The cells of a stock's detail

const CTickBATableWnd::PriceVolume* CTickBATableWnd::FindDetail(int field) const
{
    // Real fields and the two sums belong to no row.
    if (field < kDetailBid || field >= kDetailBidSum) return nullptr;
    const std::vector<PriceVolume>& rows =
        IsOf(kDetailBid, field) || IsOf(kDetailBidVolume, field) ? detail_.bids : detail_.asks;
    // 11'007 gives row 7. The two sides may differ in length, so a row past the end of the shorter
    // one is null.
    const int row = field % kMostLevels;
    return row < std::ssize(rows) ? &rows[row] : nullptr;
}

CString CTickBATableWnd::GetFieldLabel(int field) const
{
    if (IsOf(kDetailBid, field)) return text::DetailBids;
    return IsOf(kDetailAsk, field) ? CString(text::DetailAsks) : CTickFieldWnd::GetFieldLabel(field);
}

// Returns the value and fills in its text. Real fields go to the base class, the sums are added up
// here, and what is left is looked up in the detail. A row that is not there gives an empty text
// and kNoInt.
int CTickBATableWnd::GetFieldValueText(int field, CString& text) const
{
    if (field < kDetailBid) return CTickFieldWnd::GetFieldValueText(field, text);
    text.clear();
    // The sums come before the lookup, because FindDetail answers null for them.
    if (field >= kDetailBidSum) {
        const int sum = SumUp(field == kDetailBidSum ? detail_.bids : detail_.asks);
        text = "(" + std::to_string(sum) + ")";
        return sum;
    }
    const PriceVolume* const row = FindDetail(field);
    if (!row) return kNoInt;
    text = IsDetailPrice(field) ? GetCurrentStockAttr()->GetPriceString(row->price) : std::to_string(row->volume);
    return IsDetailPrice(field) ? row->price : row->volume;
}

COLORREF CTickBATableWnd::GetFieldColor(int field, int value) const
{
    if (IsDetailPrice(field)) return GetTradeColor(GetColorSet(), *GetCurrentStockAttr(), value);
    return field >= kDetailBid ? GetColor(color::Text) : CTickFieldWnd::GetFieldColor(field, value);
}

void CTickBATableWnd::DrawShownValue(CDC& dc, const CRect& cell, int field, const QuoteValue& shown) const
{
    // The base class gets a field of the market in place of a made-up number: detail prices are
    // drawn like the best bid price, and volumes and sums like its volume. The value itself is
    // passed on as it was.
    const int like = IsDetailPrice(field) ? int{field::BidPrice} : field >= kDetailBid ? int{field::BidVolume} : field;
    CTickFieldWnd::DrawShownValue(dc, cell, like, shown);
}

// A filled price row of the detail stands for the best price field of its side, so 12'005 becomes
// AskPrice. Empty rows, volumes and other fields are returned unchanged.
int CTickBATableWnd::GetOrderField(int field) const
{
    if (!IsDetailPrice(field) || !FindDetail(field)) return field;
    return IsOf(kDetailBid, field) ? field::BidPrice : field::AskPrice;
}

// --- By type

void CTickBATableWnd::DrawAll(CDC& dc, const CRect& area, CStockKey& key)
{
    // An empty list means that the type has no statistics, and the choice by type follows. The
    // rows are moved, since they are of no more use here.
    if (std::vector<GridRow> rows = ListStatistics(key); !rows.empty())
        return DrawStatistics(dc, area, std::move(rows));
    switch (key.GetSymbolType()) {
    case kTypeStock: return DrawStock(dc, area);
    case kTypeEmergingStock:
    case kTypeBond: return DrawQueues(dc, area, key);
    case kTypeOtherStock:
        // Such a stock shows its brokers when there are some, and otherwise its book over the
        // whole area.
        return queues_.CountLines() > 0 ? DrawQueues(dc, area, key)
                                        : DrawBook(dc, area, area, GetBookLevels(key), kTightBook);
    default: return DrawNotice(dc, CString(text::ProductLacks) + GetViewName(GetViewKind()));
    }
}

// Draws two books with the same rule, so that their columns match: the best levels at the top,
// unless they are hidden, and the detail below. The second is an ordinary book whose fields are
// the made-up numbers, so its texts, colors and labels come back through the overrides above.
void CTickBATableWnd::DrawStock(CDC& dc, const CRect& area)
{
    constexpr BookRule kRule{.gap = 5, .barSpace = 15, .barPrices = 3, .leastBar = 50};
    const CRect list = GetListRect();
    if (!HidesBestPrices()) DrawBook(dc, {area.left, area.top, list.right, area.bottom}, area, kBookLevels, kRule);
    const int first = scrollBar_.GetScrollPos(), page = std::max(list.Height() / GetRowHeight(), 0);
    // The area begins in the row that GetListRect leaves free above the list.
    DrawBook(dc,
             {list.left, list.top - GetRowHeight(), list.right, list.bottom},
             area,
             std::min(page, CountLines() - first),
             kRule,
             {::Level(kDetailBid, first),
              ::Level(kDetailBidVolume, first),
              ::Level(kDetailAsk, first),
              ::Level(kDetailAskVolume, first),
              kDetailBidSum,
              kDetailAskSum,
              kNoDelay});
}

// Under the best prices, and at the emerging board under who traded with whom.
void CTickBATableWnd::DrawQueues(CDC& dc, const CRect& area, const CStockKey& key)
{
    const CRect list = GetListRect();
    // The head takes one row for labels and one for values, and the row of volumes above them
    // where there is one. GetListRect has to skip the same number of rows, or the list would run
    // into the head.
    CRect head{area.left, area.top, list.right, area.top + GetRowHeight()};
    if (key.GetSymbolType() == kTypeEmergingStock && !HidesBestPrices()) {
        DrawInOutRow(dc, *this, head, volumes_.GetInOutValues(key));
        head = head.Offset({0, head.Height()});
    }
    constexpr IntField kBest[] = {field::BidPrice, field::BidVolume, field::AskPrice, field::AskVolume};
    // Four equal columns, each narrowed by two text margins. The labels are aligned right above
    // their values.
    const int width = head.Width() / static_cast<int>(std::size(kBest));
    CRect cell{head.left, head.top, head.left + width - 2 * kCellTextMargin, head.bottom};
    for (const IntField field : kBest) {
        DrawFieldLabel(dc, cell, field, DT_RIGHT);
        DrawFieldValue(dc, cell.Offset({0, cell.Height()}), field);
        cell = cell.Offset({width, 0});
    }
    DrawOrderQueues(dc, *this, list, queues_, scrollBar_.GetScrollPos());
}

void CTickBATableWnd::DrawStatistics(CDC& dc, const CRect& area, std::vector<GridRow> rows) const
{
    CRect list = GetListRect();
    // Without a scroll bar to make room for, the table also takes its column.
    if (scrollBar_.GetScrollInfo().page == 0) list.right = area.right;
    // The position may lie past the end when the rows have become fewer, so the erasing stops at
    // their number. The rows are a copy of the caller's list and may be cut.
    rows.erase(rows.begin(), rows.begin() + std::min<std::ptrdiff_t>(scrollBar_.GetScrollPos(), std::ssize(rows)));
    DrawTextGrid(dc, *this, list, rows);
}

// DrawAll and CountLines both go by this list, so what is drawn and how far it scrolls agree. An
// empty list leaves the symbol to the other ways of drawing.
std::vector<GridRow> CTickBATableWnd::ListStatistics(const CStockKey& key) const
{
    switch (key.GetSymbolType()) {
    case kTypeMarketIndex: return ListMarketRows(key);
    case kTypeFuture:
    case 8:
    case kTypeOption:
    case kTypeEmergingIndex:
    case kTypeBondIndex: return ListContractRows(key);
    default: return {};
    }
}

// The titles and four rows for now come first. Warrants add a heading and four indented rows for
// each of calls and puts, 15 rows in all. Funds end after the first five, and the other classes
// add the opening with titles of its own, which makes 10.
std::vector<GridRow> CTickBATableWnd::ListMarketRows(const CStockKey& key) const
{
    const LimitOrders limits = LeavesLimitsOut() ? LimitOrders::LeftOut : LimitOrders::Counted;
    const GridRow titles = MakeTitles(*this, {text::LotsColumn, text::OrderCountColumn, text::AverageLotsColumn});
    const MarketClass of = GetClass();
    std::vector<GridRow> rows = {titles};
    AddStatistics(rows, *this, ReadMarketStatistics(key, of, Moment::Now, limits), Moment::Now);
    if (of == MarketClass::Warrants) {
        const std::tuple<MarketClass, TextId, color::Slot> kParts[] = {
            {MarketClass::Calls, text::CallsClass, color::CallsTitle},
            {MarketClass::Puts, text::PutsClass, color::PutsTitle}};
        for (const auto& [part, name, ink] : kParts) {
            rows.push_back({.label = {name, GetColor(ink)}});
            AddStatistics(rows, *this, ReadMarketStatistics(key, part, Moment::Now, limits), Moment::Now, 1);
        }
    } else if (of != MarketClass::Funds) {
        rows.push_back(titles);
        AddStatistics(rows, *this, ReadMarketStatistics(key, of, Moment::Opening, limits), Moment::Opening);
    }
    return rows;
}

// Of contracts it also tells how many orders were filled.
std::vector<GridRow> CTickBATableWnd::ListContractRows(const CStockKey& key) const
{
    // Row 0 holds the titles, rows 1 to 4 the present, row 5 the titles again and rows 6 to 9 the
    // opening. The changes below count on these places.
    const bool isIndex = key.GetSymbolType() == kTypeEmergingIndex || key.GetSymbolType() == kTypeBondIndex;
    const GridRow titles =
        isIndex ? MakeTitles(*this, {text::LotsColumn, text::OrderCountColumn, text::AverageLotsColumn})
                : MakeTitles(*this, {text::ContractsColumn, text::OrderCountColumn, text::AverageContractsColumn});
    std::vector<GridRow> rows = {titles};
    AddStatistics(rows, *this, ReadContractStatistics(key, Moment::Now), Moment::Now);
    if (!isIndex) {
        // The extra title goes into the copy in rows, not into titles, so the opening block below
        // keeps its three columns.
        rows[0].cells.push_back({text::FilledOrdersColumn, GetColor(color::Text)});
        const std::pair<int, IntField> kFilled[] = {{OrderStatistics::Bids, field::FilledBids},
                                                    {OrderStatistics::Asks, field::FilledAsks},
                                                    {OrderStatistics::Difference, field::FilledDifference}};
        for (const auto& [row, field] : kFilled) {
            const int value = key.GetField(field);
            const bool hasSign = field == field::FilledDifference && value > 0;
            // The enum gives the row: bids go to row 1, asks to row 2 and the difference to row 4.
            // Row 3, the trades, gets no such cell.
            rows[1 + row].cells.push_back({value == kNoInt ? kNoText : (hasSign ? "+" : "") + std::to_string(value),
                                           GetRowInk(*this, OrderStatistics::Row(row), value)});
        }
    }
    rows.push_back(titles);
    AddStatistics(rows, *this, ReadContractStatistics(key, Moment::Opening), Moment::Opening);
    if (!isIndex) { // nobody counts its trades
        // These are rows 3 and 8, the trades of now and of the opening. Cutting them to Count,
        // which is 1, leaves the volume and drops the count and the average.
        for (const std::size_t row : {1 + OrderStatistics::Trades, 6 + OrderStatistics::Trades})
            rows[row].cells.resize(OrderStatistics::Count);
    }
    return rows;
}
