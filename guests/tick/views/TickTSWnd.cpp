/*
 * Lists the trades of one symbol in as many rows as the window holds, and lets scrolling, keys,
 * the order button and the chart choose which. GetTickKind picks the series, and the rows, counts
 * and scroll positions are indexes into it, counted from its oldest trade. The position is kept as
 * the oldest trade in sight, or as nothing while the list follows the newest, so trades that
 * arrive never move what a scrolled reader sees. A paint reads the cells in sight, fits the widths
 * to them, places the titles and then draws column by column. The widths last from paint to paint
 * until the symbol or the settings change.
 */
#include "tick/views/TickTSWnd.h"

#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "draw/OddShares.h"
#include "draw/Scrolling.h"
#include "kyStock/StockKey.h"
#include "kyStock/ValidValues.h"
#include "resources/pictures/Tick.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Tick.h"
#include "tick/pane/TickModeData.h"
#include "tick/views/Cells.h"
#include "tick/views/DetailFields.h"
#include "ui/DC.h"

#include <algorithm>
#include <numeric>
#include <ranges>

namespace
{
const RuntimeClass<CTickTSWnd> record;

// Fonts and row heights of the list take this size step, while titles are written in the usual
// size.
constexpr int kSmaller = -1;
// FitColumns hides columns until this gap fits between those left, but PlaceTitles goes down to
// half of it where nothing more can be hidden.
constexpr int kLeastGap = 10;
constexpr int kMostGap = 70;

// Decides for which symbols a second series is asked for and room for marks is kept beside the
// prices.
bool UsesTickKind52(const CStockKey& key)
{
    const int subType = key.GetSubType();
    return key.GetSymbolType() == kTypeOtherStock &&
           (subType == kSubHongKongStock || (subType >= 201 && subType <= 205) || (subType >= 301 && subType <= 304));
}

bool IsIndex(int type)
{
    return type == kTypeMarketIndex || type == kTypeSectorIndex || type == kTypeSubIndex ||
           type == kTypeEmergingIndex || type == kTypeIndex;
}
} // namespace

CTickTSWnd::CTickTSWnd()
{
    using Me = CTickTSWnd;
    On(kSortButton, &Me::ToggleOrder);
    On(kScrollBar, WM_VSCROLL, &Me::OnVScroll);
    On(WM_VSCROLL, &Me::OnVScroll);
}

CTickTSWnd::~CTickTSWnd() = default;

bool CTickTSWnd::OnCreate()
{
    if (!CTickChildWnd::OnCreate() || !scrollBar_.Create(*this, kScrollBar.value, GetColorSet().GetKind()) ||
        !sortButton_.Create(*this, kSortButton.value))
        return false;
    sortButton_.InitBitmap(bitmap::TradeOrders, {kScrollColumn, kScrollColumn}, 0);
    // Both controls must exist by now, as this hands them their colours.
    OnColorSetChanged();
    return true;
}

// --- What it lists

// A feed may lack the series of all trades.
int CTickTSWnd::GetTickKind() const
{
    const CStockKey& key = *GetCurrentStockAttr();
    // The answer can change while a symbol is shown, as soon as the second series has its first
    // trade. An index got under one kind means nothing under the other.
    return UsesTickKind52(key) && key.GetTickCurrentIndex(tick::AllTrades) > 0 ? tick::AllTrades : tick::Trades;
}

void CTickTSWnd::UpdateTicks(CStockKey& key)
{
    key.UpdateTick(GetTickKind());
    // GetTickKind names this series only once it has trades, so it has to be asked for here by
    // name, or it might never be chosen.
    if (UsesTickKind52(key)) key.UpdateTick(tick::AllTrades);
}

int CTickTSWnd::GetTickCount() const
{
    const CStockKey* const key = GetCurrentStockAttr();
    return key ? key->GetTickCurrentIndex(GetTickKind()) : 0;
}

int CTickTSWnd::GetTickValue(int index, int field) const
{
    return GetCurrentStockAttr()->GetTickField(GetTickKind(), index, field);
}

std::vector<int> CTickTSWnd::GetColumns() const
{
    using namespace field;
    const int type = GetCurrentStockAttr()->GetSymbolType();
    // Has to come before the switch, whose default would give these types bid and ask columns.
    if (IsIndex(type) || type == kTypeBondIndex) return {Time, Price, Volume, TotalVolume};
    switch (type) {
    case kTypeStock:
    case kTypeFuture:
    case kTypeOption:
    case kTypeEmergingStock:
    case kTypeForeignFuture:
    case kTypeOtherStock:
    case kTypeGeneralFuture:
    case kTypeBond: return {Time, BestBid, BestAsk, Price, Volume, TotalVolume};
    case kTypeFutureSpot:
    case kTypeOptionSpot:
    case kTypeForeignFutureSpot:
    case kTypeGeneralFutureSpot: return {Time, Price};
    case kTypeForex: return {Time, BestBid, BestAsk, Bank};
    default: return {Time, BestBid, BestAsk, Volume, TotalVolume};
    }
}

CString CTickTSWnd::GetColumnTitle(int field) const
{
    const CStockKey& key = *GetCurrentStockAttr();
    return field == field::Price && IsIndex(key.GetSymbolType()) ? CString(text::IndexColumn)
                                                                 : GetDetailLabel(key, field);
}

CString CTickTSWnd::GetTickText(int index, int field) const
{
    CString text;
    GetCurrentStockAttr()->GetTickFieldString(GetTickKind(), index, field, text);
    return text;
}

QuoteValue CTickTSWnd::GetCell(int index, int field) const
{
    const CStockKey& key = *GetCurrentStockAttr();
    const CColorSet& colors = GetColorSet();
    // Sums up the field with its odd shares, read from the same row. Only the two volume fields
    // call it.
    const auto formatVolume = [&] {
        return FormatFieldValue(
            key, field, AddOddShares(key, field, [&](int each) { return GetTickValue(index, each); }));
    };
    QuoteValue cell{.value = GetTickValue(index, field), .color = colors.GetColor(color::Even)};
    switch (field) {
    case field::Price:
    case field::BestBid:
    case field::BestAsk:
        // The special value is tested before the price is checked and formatted, since it stands
        // for words and has no digits to show. A price that is neither this nor valid leaves its
        // cell without text.
        if (cell.value == kAtMarket) {
            cell.text = text::AtMarketPrice;
        } else if (IsValidPrice(cell.value, key.GetSymbolType(), key.GetSubType())) {
            const bool isOffLadder = GetTickValue(index, field::Mark) == 'P';
            cell.text = key.GetPriceString(cell.value, isOffLadder ? PriceForm::AllDecimals : PriceForm::Usual);
            cell.color = GetTradeColor(colors, key, cell.value);
        }
        break;
    case field::Volume: {
        // Marks change the form of a volume only for this sub type; elsewhere the 0 matches none
        // of the letters below.
        const int mark = key.GetSubType() == kSubHongKongStock ? GetTickValue(index, field::Mark) : 0;
        const bool isInShares = (mark == 'D' || mark == 'M' || mark == 'P') && cell.value != kNoInt;
        cell.text = isInShares ? FormatValueWithLetterUnit(cell.value) : formatVolume();
        // The first trade is compared with itself, which gives a step of 0. Prices of 10000 and
        // then 10050 give 50. The subtraction is done in double because that of two extreme ints
        // could overflow.
        const double step =
            double(GetTickValue(index, field::Price)) - GetTickValue(std::max(index - 1, 0), field::Price);
        const bool hasSides = !IsIndex(key.GetSymbolType()) && key.GetSymbolType() != kTypeForex;
        // Indexes and forex are coloured by the step from the trade before, all others by the side
        // of the trade.
        cell.color = hasSides ? GetSideColor(colors, GetTickValue(index, field::Side)) : GetSignColor(colors, step);
        break;
    }
    case field::TotalVolume: cell.text = formatVolume(); break;
    default: cell.text = GetTickText(index, field);
    }
    return cell;
}

// --- What it is told

void CTickTSWnd::OnShowView(bool shown)
{
    // Showing the view starts it afresh: it subscribes again, goes to the newest trade and
    // measures its columns anew.
    if (shown) OnSymbolChanged();
}

void CTickTSWnd::OnSymbolChanged()
{
    if (CStockKey* const key = GetCurrentStockAttr()) UpdateTicks(*key);
    oldestInSight_.reset();
    // Widths only grow while they are kept, so those of the last symbol would stay too wide for
    // this one.
    widths_.clear();
    Layout();
}

void CTickTSWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    if (!concernsSymbol) return;
    // Starts over as for a new symbol, since a position among the earlier trades would no longer
    // fit.
    if (notify.code == RvCode::Sunrise) return OnSymbolChanged();
    // A tick of the listed series only adds rows, so it leaves the flag alone. Any other code may
    // alter rows already painted, and ShowNews then has to repaint even a list that was scrolled
    // away.
    if (notify.code != RvCode::SymbolTick) areAllRowsStale_ = true; // other limits, or corrected trades
    else if (!notify.ConcernsKind(GetTickKind())) return;
    InvalidateSoon();
}

void CTickTSWnd::ShowNews()
{
    // While every trade fits there is nothing to scroll to, so a kept position is dropped and the
    // list follows the newest once it overflows.
    if (GetHiddenCount() == 0) oldestInSight_.reset();
    UpdateScrollBar();
    // The exchange stands first so that it runs each time and clears the flag. With the operands
    // swapped, a list that follows the newest would leave it set. A scrolled list that isn't stale
    // needs no paint, as its rows are the same.
    if (std::exchange(areAllRowsStale_, false) || !oldestInSight_) Invalidate();
}

void CTickTSWnd::OnSettingsChanged()
{
    widths_.clear();
    Layout();
}

void CTickTSWnd::OnColorSetChanged()
{
    scrollBar_.ColorSetChange(GetColorSet().GetKind());
    sortButton_.ColorSetChange(GetColorSet().GetKind());
    Invalidate();
}

// --- Which trades are in sight

CRect CTickTSWnd::GetListRect() const
{
    const CRect client = GetClientRect();
    return {1, 1, client.right - kScrollColumn - 2, client.bottom - 1};
}

void CTickTSWnd::Layout()
{
    PlaceScrollColumn(GetClientRect(), scrollBar_, HasOrderButton() ? &sortButton_ : nullptr);
    // A pressed button means that the newest trade is at the bottom.
    sortButton_.SetCheck(!IsLatestAtTop());
    sortButton_.SetToolTip(IsLatestAtTop() ? text::LatestAtTop : text::LatestAtBottom);
    sortButton_.ShowWindow(HasOrderButton());
    UpdateScrollBar();
    Invalidate();
}

bool CTickTSWnd::IsLatestAtTop() const { return GetPaneModeData() && GetPaneModeData()->latestAtTop; }

int CTickTSWnd::GetLineHeight() const { return GetRowHeight(kSmaller); }

int CTickTSWnd::GetVisibleRowCount() const
{
    // Counts whole rows only: 200 pixels with a title of 20 and lines of 18 give 10. A window
    // lower than its title gives 0, not a negative count.
    return std::max((GetListRect().Height() - GetTitleHeight()) / GetLineHeight(), 0);
}

// Also the index of the oldest trade in sight when the newest is shown: 100 trades in 20 rows give
// 80.
int CTickTSWnd::GetHiddenCount() const { return std::max(GetTickCount() - GetVisibleRowCount(), 0); }

int CTickTSWnd::GetOldestInSight() const
{
    const int hidden = GetHiddenCount();
    // With 100 trades and 20 rows a kept 50 stays 50, and no position gives 80, which becomes 83
    // after three more trades. The limit keeps the rows filled when the window grows or the series
    // gets shorter.
    return std::min(oldestInSight_.value_or(hidden), hidden);
}

bool CTickTSWnd::IsListed(int index) const { return IsValidSeconds(GetTickValue(index, field::Time)); }

std::vector<int> CTickTSWnd::GetVisibleTicks() const
{
    const int oldest = GetOldestInSight(), end = std::min(oldest + GetVisibleRowCount(), GetTickCount());
    std::vector<int> ticks;
    for (int index = oldest; index < end; ++index) {
        // Trades without a row are dropped after the range is chosen, so fewer rows than the
        // window holds may come out.
        if (IsListed(index)) ticks.push_back(index);
    }
    if (IsLatestAtTop()) std::ranges::reverse(ticks);
    return ticks;
}

SCROLLINFO CTickTSWnd::GetScrollInfo() const
{
    // A page of 0 tells UpdateScrollBar to hide the bar and OnVScroll to do nothing.
    if (GetHiddenCount() == 0 || GetVisibleRowCount() == 0) return {};
    // The bar counts from the top row, whichever end that is. With 100 trades, 20 rows and 50 as
    // the oldest in sight, the position is 30 with the newest at the top and 50 with it at the
    // bottom.
    const int position = IsLatestAtTop() ? GetHiddenCount() - GetOldestInSight() : GetOldestInSight();
    return {.most = GetTickCount() - 1, .page = GetVisibleRowCount(), .position = position};
}

void CTickTSWnd::UpdateScrollBar()
{
    const SCROLLINFO info = GetScrollInfo();
    if (info != scrollBar_.GetScrollInfo()) scrollBar_.SetScrollInfo(info);
    scrollBar_.ShowWindow(info.page > 0 && !GetColorSet().IsMainFrameStyle2());
}

void CTickTSWnd::ShowFrom(int oldest)
{
    // Reaching the last page means following again, so the position is forgotten there and not
    // kept as a number. With 80 hidden, 79 is kept and 80 is not; a negative one becomes 0.
    oldestInSight_ = oldest < GetHiddenCount() ? std::optional(std::max(oldest, 0)) : std::nullopt;
    UpdateScrollBar();
    Invalidate();
}

// Undoes the count of GetScrollInfo: with 80 hidden and the newest at the top, position 30 leads
// back to 50.
void CTickTSWnd::ScrollTo(int position) { ShowFrom(IsLatestAtTop() ? GetHiddenCount() - position : position); }

// The end of the bar is the newest trade, also when more have come since the bar was set.
void CTickTSWnd::OnVScroll(ScrollCode code, int position)
{
    const SCROLLINFO& seen = scrollBar_.GetScrollInfo();
    const bool isDragged = code == SB_THUMBTRACK || code == SB_THUMBPOSITION;
    // The bar may still show 100 trades in pages of 20, whose end is position 80, while 103 have
    // come and the end is 83. Taken as a number, 80 would stop the list short of the newest. With
    // the newest at the top the end is 0 whatever has come, so this case is left out.
    if (isDragged && !IsLatestAtTop() && position > seen.most - seen.page) code = SB_BOTTOM;
    if (const SCROLLINFO info = GetScrollInfo(); info.page > 0) ScrollTo(GetScrolledPosition(info, code, position));
}

void CTickTSWnd::OnKeyDown(Key key)
{
    if (const std::optional<ScrollCode> code = GetScrollCode(key)) OnVScroll(*code, 0);
}

void CTickTSWnd::ToggleOrder()
{
    if (!GetPaneModeData()) return;
    GetPaneModeData()->latestAtTop = !IsLatestAtTop();
    // A list that shows the very oldest trades goes over to the newest when it is turned. From any
    // other position the same trades stay in sight in reverse order. An empty position is not
    // equal to 0 and stays empty.
    if (oldestInSight_ == 0) oldestInSight_.reset();
    SetOwnerModified();
    Layout();
}

void CTickTSWnd::ToolScrollTS(int trade)
{
    const int index = GetCurrentStockAttr() ? MapChartIndex(trade) : -1;
    // The trade becomes the oldest in sight, or, if it belongs to the last page, the list goes to
    // the newest, where it is in sight too.
    if (index >= 0 && index < GetTickCount()) ShowFrom(index);
}

// The chart counts in the series tick::Trades. Where the list shows the other series, the trade is
// looked up by its time and then, among those of the same time, by its number.
int CTickTSWnd::MapChartIndex(int trade) const
{
    if (GetTickKind() != tick::AllTrades) return trade;
    const int time = GetCurrentStockAttr()->GetTickField(tick::Trades, trade, field::Time);
    const auto all = std::views::iota(0, GetTickCount());
    for (const int index :
         std::ranges::equal_range(all, time, {}, [this](int at) { return GetTickValue(at, field::Time); })) {
        // The field counts from 1 and the index from 0, so trade 41 is the row that holds 42.
        if (GetTickValue(index, field::UsualTrade) == trade + 1) return index;
    }
    return -1;
}

// --- Painting

int CTickTSWnd::GetMarkWidth() const
{
    return UsesTickKind52(*GetCurrentStockAttr()) ? GetTextWidth(FontKind::Text, "國", kSmaller) : 0;
}

bool CTickTSWnd::IsWords(int field, const QuoteValue& cell) const
{
    return field == field::Bank || cell.value == kAtMarket;
}

void CTickTSWnd::DrawCell(CDC& dc, const CRect& rect, int field, const QuoteValue& cell) const
{
    DrawValueCell(dc,
                  GetColorSet(),
                  GetModeFont(FontKind::Digits, kSmaller),
                  *GetCurrentStockAttr(),
                  field,
                  rect,
                  cell,
                  Marks::None);
}

// One column as a single paint needs it; its cells stand in the order of the ticks it was read
// for.
struct CTickTSWnd::Column {
    int field = 0;
    int markWidth = 0;
    std::vector<QuoteValue> cells; // of the trades in sight
};

// Reads the cells once for both measuring and drawing, so that a text can't differ between the
// two.
std::vector<CTickTSWnd::Column> CTickTSWnd::ReadColumns(const std::vector<int>& ticks) const
{
    std::vector<Column> columns;
    for (const int field : GetColumns()) {
        Column& column = columns.emplace_back(Column{field, field == field::Price ? GetMarkWidth() : 0, {}});
        for (const int index : ticks)
            column.cells.push_back(GetCell(index, field));
    }
    return columns;
}

// Widens each column to its title and cells, then sets to 0 the widths of those without room. A
// hidden column is measured again at the next paint, so it returns when there is room.
void CTickTSWnd::FitColumns(const std::vector<Column>& columns)
{
    const CFontRef& words = GetModeFont(FontKind::Text, kSmaller);
    const CFontRef& digits = GetModeFont(FontKind::Digits, kSmaller);
    // Keeps the widths of earlier paints by place, which holds only while the columns stay the
    // same; new places start at 0.
    widths_.resize(columns.size());
    for (std::size_t place = 0; place < columns.size(); ++place) {
        const Column& column = columns[place];
        int width = GetModeFont(FontKind::Text).GetTextExtent(GetColumnTitle(column.field)).cx;
        for (const QuoteValue& cell : column.cells)
            width = std::max(width, (IsWords(column.field, cell) ? words : digits).GetTextExtent(cell.text).cx);
        widths_[place] = std::max(widths_[place], width + column.markWidth);
    }

    // Where not all have room, the trade counts more than what was offered, its volume more than the day's, and its
    // price most.
    const auto hasRoom = [this] {
        // Hidden columns take no gap: widths of 60, 50, 0 and 40 need 150 and two gaps of 10, so
        // 170.
        const auto shown = std::ssize(widths_) - std::ranges::count(widths_, 0);
        return SumWidths() + static_cast<int>(shown - 1) * kLeastGap <= GetListRect().Width();
    };
    const auto hide = [&](int field) {
        for (std::size_t place = 0; place < columns.size(); ++place)
            if (columns[place].field == field) widths_[place] = 0;
    };
    // A list without a price column keeps all its columns, however narrow it is.
    if (hasRoom() || std::ranges::count(columns, field::Price, &Column::field) == 0) return;
    // The two best prices go together, without a look at whether one would do. The others go one
    // at a time, until the rest has room.
    hide(field::BestBid);
    hide(field::BestAsk);
    for (const int field : {field::TotalVolume, field::Volume, field::Time})
        if (!hasRoom()) hide(field);
}

int CTickTSWnd::SumWidths() const { return std::accumulate(widths_.begin(), widths_.end(), 0); }

// Spreads the spare room between the columns and centres them. In a list 300 wide, widths of 60,
// 50 and 40 leave 150 for two gaps; 75 is cut to 70 and the last 10 are halved, so the first
// column starts 5 from the left.
void CTickTSWnd::PlaceTitles(const std::vector<Column>& columns)
{
    const CRect list = GetListRect();
    const int gaps = std::max(static_cast<int>(std::ssize(widths_) - std::ranges::count(widths_, 0)) - 1, 0);
    const int spare = list.Width() - SumWidths();
    const int gap = std::clamp(spare / std::max(gaps, 1), kLeastGap / 2, kMostGap);
    int left = list.left + std::max(spare - gaps * gap, 0) / 2;
    titles_.clear();
    for (std::size_t place = 0; place < columns.size(); ++place) {
        const int right = std::min(left + widths_[place] - columns[place].markWidth, list.right);
        // Hidden columns get a rectangle too, so that titles_ and the columns share their places.
        titles_.push_back({left, list.top, right, list.top + GetTitleHeight()});
        if (widths_[place] > 0) left += widths_[place] + gap;
    }
}

void CTickTSWnd::DrawColumn(CDC& dc, const Column& column, const CRect& title, const std::vector<int>& ticks) const
{
    const CColorSet& colors = GetColorSet();
    const CFontRef& words = GetModeFont(FontKind::Text, kSmaller);
    const CFontRef& digits = GetModeFont(FontKind::Digits, kSmaller);
    const auto write = [&dc](const CFontRef& font, const CString& text, const CRect& rect, COLORREF color) {
        DrawCellText(dc, font, text, rect, color, DT_RIGHT);
    };
    write(GetModeFont(FontKind::Text), GetColumnTitle(column.field), title, colors.GetColor(color::ListTitle));
    CRect rect = title;
    for (std::size_t row = 0; row < ticks.size(); ++row) {
        const QuoteValue& cell = column.cells[row];
        // Each row hangs below the one before, the first below the title.
        rect = {rect.left, rect.bottom, rect.right, rect.bottom + GetLineHeight()};
        if (IsWords(column.field, cell)) write(words, cell.text, rect, cell.color);
        else DrawCell(dc, rect, column.field, cell);
        if (column.markWidth == 0 || GetTickValue(ticks[row], field::Mark) == kNoInt) continue;
        const CRect beside{rect.right, rect.top, rect.right + column.markWidth, rect.bottom};
        write(digits, GetTickText(ticks[row], field::Mark), beside, colors.GetColor(color::Text));
    }
}

void CTickTSWnd::DrawList(CDC& dc)
{
    // The getters below use the symbol without asking whether there is one.
    if (!GetCurrentStockAttr()) return;
    const std::vector<int> ticks = GetVisibleTicks();
    const std::vector<Column> columns = ReadColumns(ticks);
    FitColumns(columns);
    PlaceTitles(columns);
    for (std::size_t place = 0; place < columns.size(); ++place)
        if (widths_[place] > 0) DrawColumn(dc, columns[place], titles_[place], ticks);
}
