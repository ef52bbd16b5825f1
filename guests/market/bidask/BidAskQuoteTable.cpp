/*
 * Shows the rows of CBidAskRows in a grid, whose last visible line holds the sums of the day.
 * Those rows are cumulated, so GetLine turns them into the figures of a line, and GetCellText
 * writes them for drawing and for callers alike. The grid draws what first_ and the number of
 * visible lines select. Changes of size, data, settings or scroll position end in Layout, which
 * bounds first_ and sets the scroll bar. FollowSettings has to run once before anything shows,
 * since Layout does nothing while the grid has no columns.
 */
#include "market/bidask/BidAskQuoteTable.h"

#include "draw/ColorSet.h"
#include "draw/Scrolling.h"
#include "kyStock/StockKey.h"
#include "kyStock/Texts.h"
#include "kyStock/TradeSessions.h"
#include "market/bidask/BidAskPaneWnd.h"
#include "panes/OwnerColors.h"
#include "resources/colors/Schemes.h"
#include "resources/texts/Intraday.h"
#include "resources/texts/Market.h"
#include "ui/DC.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr int kSmaller = -1;
constexpr int kGap = 5;

struct ColumnKind {
    TextId title;
    color::Slot color;
    bool isRelation = false;
};
// The index is CBidAskQuoteTable::Column, so the relations have to stand at 4, 8 and 12. Within
// each group the order is bids, asks, trades.
constexpr ColumnKind kKinds[] = {
    {text::BidAskTime, color::Text},
    {text::BidLots, color::Rise},
    {text::AskLots, color::Fall},
    {text::TradedLots, color::PlainLine},
    {text::BidAskRelation, color::Text, true},
    {text::BidOrderCount, color::Rise},
    {text::AskOrderCount, color::Fall},
    {text::BidAskTradeCount, color::PlainLine},
    {text::BidAskRelation, color::Text, true},
    {text::BidAverage, color::Rise},
    {text::AskAverage, color::Fall},
    {text::TradeAverage, color::PlainLine},
    {text::BidAskRelation, color::Text, true},
};
static_assert(std::size(kKinds) == CBidAskQuoteTable::kColumns);

struct Piece {
    CString text;
    color::Slot color = color::Text;
};

// The largest first: "成>买=卖".
std::vector<Piece> CompareValues(const std::array<double, 3>& values)
{
    constexpr std::pair<TextId, color::Slot> kSides[] = {
        {text::BoughtMark, color::Rise}, {text::SoldMark, color::Fall}, {text::TradedSide, color::PlainLine}};
    std::array<std::size_t, 3> order{0, 1, 2};
    // Stable, so equal values keep the order bids, asks, trades. {5, 9, 5} gives the order 1, 0, 2
    // and the pieces sold > bought = traded.
    std::ranges::stable_sort(order, std::greater(), [&](std::size_t side) { return values[side]; });
    std::vector<Piece> pieces;
    for (std::size_t place = 0; place < order.size(); ++place) {
        if (place > 0) pieces.push_back({values[order[place]] == values[order[place - 1]] ? "=" : ">"});
        pieces.push_back({kSides[order[place]].first, kSides[order[place]].second});
    }
    return pieces;
}
} // namespace

class CBidAskQuoteTable::CGrid : public CListGridWnd
{
public:
    explicit CGrid(CBidAskQuoteTable& table) : CListGridWnd(GetOwnerColorSet(table)), table_(table)
    {
        SetColumnResizable(false);
    }

    int GetTextHeight() const override { return table_.pane_.GetFontRef(FontKind::Text).GetHeight() + 1; }

protected:
    void DrawBackground(CDC& dc, const CRect& clip) override
    {
        CListGridWnd::DrawBackground(dc, clip);
        for (int row = 0; row < GetVisibleRowCount(); ++row)
            dc.FillSolidRect(Intersect(clip, GetRowRect(row)),
                             GetColors().GetColor(row % 2 == 0 ? color::EvenRow : color::OddRow));
        const CRect sums = GetRowRect(table_.CountLines());
        dc.FillSolidRect({sums.left, sums.top, sums.right, sums.top + 1}, GetColors().GetColor(color::HeaderShadow));
    }

    void DrawCell(CDC& dc, int row, int column, const CRect& cell) override
    {
        const bool isSum = row == table_.CountLines();
        const int place = isSum ? table_.CountRows() : table_.first_ + row;
        if (row > table_.CountLines() || (!isSum && place >= table_.CountRows())) return;
        const ColumnKind& kind = kKinds[column];
        const CFontRef& font = table_.pane_.GetFontRef(kind.isRelation ? FontKind::Text : FontKind::Digits, kSmaller);
        const CDCFontSelector selected(dc, font.GetFont());
        const CBkMode transparent(dc, TRANSPARENT);
        const CRect room = cell.Inflate(-2, 0);
        const auto draw = [&](const CString& text, const CRect& rect, color::Slot slot, unsigned side) {
            const CColorText ink(dc, GetColors().GetColor(slot));
            dc.DrawText(text, rect, side | DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
        };
        const CString text = table_.GetCellText(place, column);
        // Empty text also means that there may be no rows at all, and GetLine must not be called
        // then.
        if (!kind.isRelation || text.empty() || text == kNoText)
            return draw(text, room, kind.color, column == kTime ? DT_LEFT : DT_RIGHT);
        int left = room.right - font.GetTextExtent(text).cx;
        for (const Piece& piece : CompareValues(table_.GetCompared(table_.GetLine(place), column))) {
            draw(piece.text, {left, room.top, room.right, room.bottom}, piece.color, DT_LEFT);
            left += font.GetTextExtent(piece.text).cx;
        }
    }

private:
    CBidAskQuoteTable& table_;
};

CBidAskQuoteTable::CBidAskQuoteTable(CBidAskPaneWnd& pane) : pane_(pane)
{
    On(kScrollBar, WM_VSCROLL, &CBidAskQuoteTable::Scroll);
}

CBidAskQuoteTable::~CBidAskQuoteTable() { DestroyWindow(); }
CListGridWnd& CBidAskQuoteTable::GetGrid() const { return *grid_; }

bool CBidAskQuoteTable::OnCreate()
{
    grid_ = std::make_unique<CGrid>(*this);
    return grid_->Create(*this, {}, kGrid.value) &&
           scrollBar_.Create(*this, kScrollBar.value, GetOwnerColorSet(*this).GetKind());
}

// --- What it shows

int CBidAskQuoteTable::CountRows() const { return static_cast<int>(pane_.GetRows().GetRows().size()); }

// Row CountRows() stands for the sums: it takes the last row as it is, since that already holds
// the whole day. With a dataMode other than 0, rows after the first show the difference to the row
// before: 900 and then 924 lots give 900 and 24, and the sums 924. There must be at least one row.
CBidAskQuoteTable::Line CBidAskQuoteTable::GetLine(int row) const
{
    const std::vector<BidAskRow>& rows = pane_.GetRows().GetRows();
    const bool isSum = row == std::ssize(rows);
    const auto shown = static_cast<std::size_t>(isSum ? row - 1 : row);
    const bool isOfPeriod = !isSum && shown > 0 && pane_.GetBidAskModeData().dataMode != 0;
    const BidAskRow* const before = isOfPeriod ? &rows[shown - 1] : nullptr;
    Line line{.time = rows[shown].time};
    for (int side = 0; side < 3; ++side) {
        line.lots[static_cast<std::size_t>(side)] = GetPeriodValue(before, rows[shown], &BidAskRow::lots, side);
        line.orders[static_cast<std::size_t>(side)] = GetPeriodValue(before, rows[shown], &BidAskRow::orders, side);
    }
    return line;
}

int CBidAskQuoteTable::GetDecimals() const
{
    const CBidAskRows::Choice& choice = pane_.GetRows().GetChoice();
    return choice.HasCategory(0) || choice.HasCategory(1) ? 2 : 3;
}

// A negative count, such as kNoCount, becomes kNoText. Unless the pane counts singly, the figure
// is in ten thousands: 24000 becomes 2.40, or 2.400 with three decimals.
CString CBidAskQuoteTable::WriteCount(std::int64_t count) const
{
    constexpr double kTenThousand = 10'000;
    if (count < 0) return kNoText;
    if (pane_.CountsSingly()) return Format("%.0f", static_cast<double>(count));
    return Format(GetDecimals() == 2 ? "%.2f" : "%.3f", static_cast<double>(count) / kTenThousand);
}

// Averages are compared as they are shown.
std::array<double, 3> CBidAskQuoteTable::GetCompared(const Line& line, int column) const
{
    // With two decimals, 1234 and 1231 lots in 1000 orders both round to 1.23, so the relation
    // shows "=" between figures that look the same. Columns other than the two relations of lots
    // and orders get the averages, which are 0 without lots or orders.
    const double scale = std::pow(10, GetDecimals());
    std::array<double, 3> values{};
    for (std::size_t side = 0; side < values.size(); ++side) {
        const auto lots = static_cast<double>(line.lots[side]), orders = static_cast<double>(line.orders[side]);
        values[side] = column == kLotsRelation     ? lots
                       : column == kOrdersRelation ? orders
                       : orders > 0 && lots > 0    ? std::round(lots / orders * scale) / scale
                                                   : 0;
    }
    return values;
}

// The exchange sums up five minutes after the close, when nobody orders any more.
bool CBidAskQuoteTable::IsClosingEntry(int time) const
{
    constexpr int kDelay = 5 * 60;
    // Without a key or sessions nothing is a closing entry. After a session that ends at 48600
    // (13:30:00) it is the entry at 48900 (13:35:00).
    const CStockKey* const key = pane_.GetStockKey();
    const std::vector<SessionHours> sessions = key ? BuildTradeSessions(*key) : std::vector<SessionHours>();
    return !sessions.empty() && time == sessions.back().end + kDelay;
}

CString CBidAskQuoteTable::GetCellText(int row, int column) const
{
    if (row < 0 || row > CountRows() || CountRows() == 0) return {};
    const Line line = GetLine(row);
    if (column == kTime) {
        if (row == CountRows()) return text::CumulatedValues;
        return FormatTime(line.time);
    }
    // Columns 1 to 3 become the sides 0 to 2; the orders from column 5 and the averages from
    // column 9 work alike.
    if (column < kLotsRelation) return WriteCount(line.lots[static_cast<std::size_t>(column - kFirstLots)]);
    if (column > kLotsRelation && column < kOrdersRelation)
        return WriteCount(line.orders[static_cast<std::size_t>(column - kFirstOrders)]);
    const std::array<double, 3> values = GetCompared(line, column);
    if (column > kOrdersRelation && column < kAveragesRelation)
        return Format(GetDecimals() == 2 ? "%.2f" : "%.3f", values[static_cast<std::size_t>(column - kFirstAverage)]);
    // Only the relations are left out here. The sums carry the time of the last row, so they are
    // exempted by their row.
    if (row < CountRows() && IsClosingEntry(line.time)) return kNoText;
    CString relation;
    for (const Piece& piece : CompareValues(values))
        relation += piece.text;
    return relation;
}

// --- Its place

int CBidAskQuoteTable::CountLines() const { return std::max(grid_->GetVisibleRowCount() - 1, 0); }

void CBidAskQuoteTable::FollowSettings()
{
    grid_->ClearColumns();
    // Hidden columns are added too, so that a column's index in the grid stays its index in
    // kKinds; FitColumns leaves them at width 0.
    for (int column = 0; column < kColumns; ++column)
        grid_->AddColumn({.title = kKinds[column].title, .isText = column == kTime});
    grid_->SetFixedColumnCount(kColumns);
    grid_->SetFont(pane_.GetFontRef(FontKind::Text).GetFont());
    scrollBar_.ColorSetChange(GetOwnerColorSet(*this).GetKind());
    Layout();
}

void CBidAskQuoteTable::Layout()
{
    const CRect client = GetClientRect();
    // A change of size can come before OnCreate has made the grid or FollowSettings its columns.
    if (!grid_ || grid_->GetColumnCount() == 0 || client.IsEmpty()) return;
    // The full height first: CountLines asks the grid how many lines are visible, and the scroll
    // bar depends on that.
    grid_->MoveWindow(client);
    const bool scrolls = CountRows() > CountLines() && !GetOwnerColorSet(*this).IsMainFrameStyle2();
    const int width = client.right - (scrolls ? CFlatScrollbar::kThickness : 0);
    grid_->MoveWindow({0, 0, width, client.bottom});
    scrollBar_.MoveWindow({width, 0, client.right, client.bottom});
    scrollBar_.ShowWindow(scrolls);
    FitColumns(width);
    // Callers may leave first_ out of range. With 100 rows and 20 lines it ends at 80 at most.
    first_ = std::clamp(first_, 0, std::max(CountRows() - CountLines(), 0));
    scrollBar_.SetScrollInfo({.most = std::max(CountRows() - 1, 0), .page = CountLines(), .position = first_});
    grid_->Invalidate();
}

// Without room the last columns go first; the time stays.
void CBidAskQuoteTable::FitColumns(int width)
{
    const CFontRef &words = pane_.GetFontRef(FontKind::Text), &digits = pane_.GetFontRef(FontKind::Digits, kSmaller);
    const std::vector<int>& chosen = pane_.GetBidAskModeData().showCol;
    std::vector<int> widths(kColumns), yielding;
    for (int column = 0; column < kColumns; ++column) {
        // showCol has no entry for the time, so column 1 is its entry 0; it needs kColumns - 1
        // entries.
        if (column > 0 && !chosen[static_cast<std::size_t>(column - 1)]) continue;
        const CString sample = column == kTime ? "99:99:99" : GetDecimals() == 2 ? "-9999.99" : "-9999.999";
        const CString relation =
            CString(text::BoughtMark) + "=" + CString(text::SoldMark) + "=" + CString(text::TradedSide);
        const int content =
            kKinds[column].isRelation ? words.GetTextExtent(relation).cx : digits.GetTextExtent(sample).cx;
        const int needed = std::max({content,
                                     words.GetTextExtent(CString(kKinds[column].title)).cx,
                                     column == kTime ? words.GetTextExtent(CString(text::CumulatedValues)).cx : 0}) +
                           kGap;
        widths[static_cast<std::size_t>(column)] = needed;
        // Put in front, so the last column is the first to yield.
        if (column != kTime) yielding.insert(yielding.begin(), column);
    }
    grid_->FitColumns({.widths = std::move(widths), .yielding = std::move(yielding), .room = width});
}

void CBidAskQuoteTable::ScrollToNewest()
{
    first_ = CountRows();
    Layout();
}

void CBidAskQuoteTable::FollowNewData()
{
    // The scroll bar still has the values from before the new rows. With most 99 and page 20,
    // first_ 80 showed the newest row (100 > 99) and goes on following; 79 did not (99 > 99 fails)
    // and stays. So no Layout may come between the new rows and this call.
    const SCROLLINFO& before = scrollBar_.GetScrollInfo();
    const bool showsNewest = first_ + std::max(before.page, 1) > before.most;
    showsNewest ? ScrollToNewest() : Layout();
}

void CBidAskQuoteTable::Scroll(ScrollCode code, int position)
{
    first_ = GetScrolledPosition(scrollBar_.GetScrollInfo(), code, position);
    Layout();
}
