// What the cells of a ladder show.
#include "kyStock/CurrentQuote.h"
#include "kyStock/ShownField.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/StockMgr2.h"
#include "resources/texts/QuickTrade.h"
#include "trade/ladder/PriceWnd.h"

namespace
{
using enum ColorIndexVaz;
using enum LadderCell;

// The levels of the book that are read for the depth cells, their totals and the centring.
constexpr int kLevels = 5;
constexpr int kPause = 30; // milliseconds between two refreshes; nobody sees more

// In the order of the settings' colors.
constexpr ColorIndexVaz kColorOrder[] = {BuyColumn,
                                         BidVolume,
                                         PriceColumn,
                                         AskVolume,
                                         SellColumn,
                                         TradedAtBid,
                                         TradedAtAsk,
                                         KeyboardBuyRow,
                                         KeyboardSellRow,
                                         OwnBuys,
                                         BidTotal,
                                         QueryTime,
                                         OwnSells,
                                         AskTotal};

int GetVolumeAt(const CStockKey& key, Lm_BS side, int price)
{
    // Gives 0 for a price that is not in the book. MakeCell rules out price 0 beforehand, since an
    // empty level could match it.
    const bool isBuy = side == Lm_BS::Buy;
    for (int level = 0; level < kLevels; ++level) {
        if (key.GetField(Level(isBuy ? field::BidPrice : field::AskPrice, level)) == price)
            return key.GetField(Level(isBuy ? field::BidVolume : field::AskVolume, level));
    }
    return 0;
}

// Zero and negative counts leave the cell blank.
CString ShowCount(int count) { return count > 0 ? std::to_string(count) : CString(); }
} // namespace

std::pair<COLORREF, COLORREF> CQTPriceWnd::GetColors(ColorIndexVaz color) const
{
    // The position in kColorOrder is the index into colors_, so both must keep the same order:
    // BidVolume is 1 and takes the second color of the settings. If the settings hold fewer
    // colors, the default ground is used with black text.
    const auto place = std::ranges::find(kColorOrder, color) - std::begin(kColorOrder);
    if (place >= std::ssize(colors_)) return {GetColor(color), COLORREF()};
    return {colors_[place].background, colors_[place].text};
}

// The busier the market, the more changes a refresh shows.
void CQTPriceWnd::RefreshLadder()
{
    // A refresh that is already due will show this change too. Otherwise the first change after a
    // pause is shown at once and a later one waits for the rest: 12 ms after the last refresh, the
    // timer runs for 18.
    if (refresh_.IsRunning()) return;
    const std::int64_t since = GetTickCount() - refreshed_;
    if (since >= kPause) RefreshNow();
    else refresh_.StartOnce(static_cast<int>(kPause - since));
}

// The prices of the keys stay as far from the last one, also when other limits have made other rows.
void CQTPriceWnd::RefreshNow()
{
    refreshed_ = GetTickCount();
    // The symbol or the settings may be set before the grid has a window.
    if (!grid_->GetSafeHwnd()) return;
    const CStockKey* const key = GetKey();
    // Taken before Build replaces the rows. The top is kept as a price, because its row number may
    // mean another price afterwards.
    const int centre = rows_.GetCentre(), last = rows_.GetPrice(centre), top = rows_.GetPrice(grid_->GetTopRow());
    const std::set<int> own = host_ ? host_->ListOwnPrices() : std::set<int>();
    // Without a key there is nothing to build, but rows still in the grid have to be made anew
    // once.
    const bool isNew = key ? rows_.Build(*key, own) : grid_->GetRowCount() > 0;
    if (isNew) {
        grid_->CreateRows();
        PlaceButtons(); // the bar beside the rows comes and goes with them
        // FindRow gives a negative row when the price is no longer among the rows; the grid's
        // position is then left alone.
        if (const int row = rows_.FindRow(top); row >= 0) grid_->SetTopRow(row); // what he aims at stays there
    }
    const bool hasMoved = rows_.GetCentre() != centre;
    // Cursors are row numbers. If the centre goes from row 40 to 43, they move by 3 as well.
    if (hasMoved) trader_.MoveCursors(rows_.GetCentre() - centre);
    // A last price of 0 means that none was known before, so nothing has moved away from him.
    if (last > 0 && rows_.GetPrice(rows_.GetCentre()) != last) trader_.OnLastPriceMoved(last);
    // A pending centring does not ask FollowsMarket, but CenterLastPrice itself still waits while
    // the mouse holds or aims at something.
    if (mustCentre_ || ((isNew || keepsCentre_) && FollowsMarket())) CenterLastPrice();
    else UpdateRows();
}

// The last price stands in the middle, as far as all prices of the book fit in beside it. Where these are too many, it
// is the best ones that do. What the keys order at is in sight in any case.
int CQTPriceWnd::FindCentredTop() const
{
    // At least 1, because std::clamp needs its lower bound not above the upper one: with 0 rows,
    // row - rows + 1 would lie above row.
    const int rows = std::max(grid_->GetPageRowCount(), 1);
    // Without a current quote both lists stay empty, and only the last price and the cursors
    // count.
    const CStockKey* const key = HasCurrentQuote(symbol_) ? GetKey() : nullptr;
    const auto list = [&](IntField best) {
        std::vector<int> found; // the best one first
        for (int level = 0; key && level < kLevels; ++level)
            if (const int row = rows_.FindRow(key->GetField(Level(best, level))); rows_.IsPrice(row))
                found.push_back(row);
        return found;
    };
    std::vector<int> bids = list(field::BidPrice), asks = list(field::AskPrice);
    // With a one-sided book the missing side borrows the best price of the other, so the span
    // below is defined whenever any level is there.
    if (bids.empty() && !asks.empty()) bids = {asks.front()};
    if (asks.empty() && !bids.empty()) asks = {bids.front()};
    int top = rows_.GetCentre() - rows / 2;
    if (!bids.empty()) {
        // Higher prices have smaller row numbers, so the worst ask is the top end of the book and
        // the worst bid the bottom end.
        const int highest = asks.back(), lowest = bids.back(), middle = (asks.front() + bids.front()) / 2;
        // With 20 rows in sight, a centre at row 50 wants top 40. A book from row 38 to 52 fits
        // and moves the top to 38. One from 30 to 60 does not fit; with best prices at 44 and 46
        // the middle is 45 and the top 35.
        top = lowest - highest < rows ? std::clamp(top, lowest - rows + 1, highest) : middle - rows / 2;
    }
    // Done last, so the cursors take precedence over the book: with 20 rows and a cursor at row
    // 65, a top of 38 becomes 46 and the cursor is the lowest row in sight. If both cursors do not
    // fit, the sell side, handled second, stays in sight.
    for (const Lm_BS side : {Lm_BS::Buy, Lm_BS::Sell})
        if (const int row = trader_.GetCursor(side); trader_.HasHotKeys()) top = std::clamp(top, row - rows + 1, row);
    return top;
}

// No other price comes under a mouse that waits for the moment, as long as the market is well in sight.
bool CQTPriceWnd::FollowsMarket() const
{
    if (grid_->IsHeld() || grid_->IsAimedAt()) return false;
    // If the mouse only rests on the grid, the rows follow once they are more than a quarter of a
    // page off: with 20 rows, from 6 rows on.
    return !grid_->IsPointedAt() || std::abs(FindCentredTop() - grid_->GetTopRow()) > grid_->GetPageRowCount() / 4;
}

void CQTPriceWnd::UpdateRows()
{
    const CStockKey* const key = GetKey();
    if (!key || !host_) return;
    // True only at the step from an outdated quote to a current one. In the other direction
    // isCurrent_ is just updated, and the cells below lose what depends on it.
    if (!std::exchange(isCurrent_, HasCurrentQuote(symbol_)) && isCurrent_) {
        trader_.OnPricesShown();
        if (!price_.HasFocus() && !ReadLadderPrice(price_.GetWindowText(), symbol_)) ForgetPrice(); // it said so
    }
    // Rows out of sight are not filled, so whatever scrolls the grid has to call this afterwards.
    for (const int row : grid_->GetVisibleRows())
        if (FillRow(*key, row)) grid_->RedrawRow(row);
}

bool CQTPriceWnd::FillRow(const CStockKey& key, int row)
{
    bool hasChanged = false;
    for (int column = 0; column < std::ssize(layout_.columns); ++column)
        hasChanged |= FillCell(key, row, column);
    return hasChanged;
}

bool CQTPriceWnd::FillCell(const CStockKey& key, int row, int column)
{
    const CXTPReportRecord* const record = grid_->GetRowRecord(row);
    const LadderColumn& place = layout_.columns[column];
    if (!record) return false;
    // The kind of item in the column decides: a button is only switched on or off, and anything
    // else is treated as text.
    if (auto* const button = record->GetItem<CQTReportItemButton>(column)) {
        const bool isThere = HasButton(row, place);
        // Reports a change only when the button appears or vanishes, so an unchanged row is not
        // redrawn.
        return std::exchange(button->actions.front().isEnabled, isThere) != isThere;
    }
    auto& item = *record->GetItem<CQTReportItemText>(column);
    // Price and clickability are set before the comparison below, so they stay right even when
    // nothing visible changes and no redraw follows.
    item.value = rows_.GetPrice(row);
    item.isClickable = trader_.IsClickable(column, rows_.GetPrice(row));
    const Cell cell = row == rows_.GetSums() ? MakeSum(key, place) : MakeCell(key, row, place);
    const auto [ground, ink] = GetColors(cell.color);
    const COLORREF background = cell.ground.value_or(ground);
    if (item.GetCaption() == cell.text && item.backgroundColor == background && item.textColor == ink &&
        item.isEmphasized == cell.isFramed)
        return false;
    item.SetCaption(cell.text);
    item.backgroundColor = background;
    item.textColor = ink;
    item.isEmphasized = cell.isFramed;
    return true;
}

// Orders at the market stand once, in the row of their side.
bool CQTPriceWnd::HasButton(int row, const LadderColumn& column) const
{
    const int price = rows_.GetPrice(row);
    // Price 0 marks rows without a price, such as the sums. Row 0 holds the market orders to buy,
    // the other market row those to sell, so a sell column in row 0 gets no button.
    if (price == 0 || (price == kAtMarket && (row == 0) != (column.side == Lm_BS::Buy))) return false;
    if (column.cell == CancelTouched) return host_->GetMITVolume(column.side, price) > 0;
    return host_->GetOrders().GetSum(column.side, price).isOpen;
}

CString CQTPriceWnd::DescribeOrders(const CLadderOrders::Sum& sum) const
{
    const bool showsFills = host_->GetModeData().matchRpt;
    // An order for 5000 with 2000 filled and a unit of 1000 reads "3(2)" with matchRpt, the rest
    // and the reported fills, and "5(2)" without it, the whole order and its matched part.
    const int ordered = showsFills ? sum.volume - sum.matched : sum.volume;
    const int filled = showsFills ? sum.reported : sum.matched; // perhaps at a better price than was ordered
    return ordered > 0 || filled > 0 ? Format("%d(%d)", ordered / unit_, filled / unit_) : CString();
}

CQTPriceWnd::Cell CQTPriceWnd::MakeCell(const CStockKey& key, int row, const LadderColumn& column) const
{
    if (column.cell == Price) return MakePriceCell(key, row);
    const bool isBuy = column.side == Lm_BS::Buy;
    const int price = rows_.GetPrice(row);
    Cell cell{.color = column.cell == Depth ? (isBuy ? BidVolume : AskVolume) : isBuy ? BuyColumn : SellColumn};
    // Only the ground becomes white; the text keeps the color from the settings.
    if (column.cell == Depth && host_->GetModeData().quotWhite) cell.ground = RGB(255, 255, 255);
    // The same rule as in HasButton. The cell returns without text but with its color, so the
    // column looks unbroken.
    if (price == 0 || (price == kAtMarket && (row == 0) != isBuy)) return cell;
    if (column.cell == Own) cell.text = DescribeOrders(host_->GetOrders().GetSum(column.side, price));
    if (column.cell == Touched) cell.text = ShowCount(host_->GetMITVolume(column.side, price) / unit_);
    // The mark is added even when the count is blank, so a waiting order for less than one unit
    // still shows.
    if (column.cell == Touched && host_->AwaitsMITRights(column.side, price)) cell.text += "…";
    // The volumes of an outdated book are left out instead of being shown as the market's.
    if (column.cell == Depth && isCurrent_) cell.text = ShowCount(GetVolumeAt(key, column.side, price));
    return cell;
}

CQTPriceWnd::Cell CQTPriceWnd::MakePriceCell(const CStockKey& key, int row) const
{
    constexpr COLORREF kMarketGround = RGB(255, 128, 0), kHighest = RGB(255, 0, 0), kLowest = RGB(0, 255, 0);
    const int price = rows_.GetPrice(row);
    if (price == 0) return {.color = PriceColumn};
    if (price == kAtMarket)
        return {.text = text::LadderAtMarket,
                .color = PriceColumn,
                .ground = layout_.marksMarketRows ? std::optional(kMarketGround) : std::nullopt};
    Cell cell{.text = key.GetPriceString(price), .color = PriceColumn};
    // hadHotKeys_ is the setting as last applied. Unlike the trader's HasHotKeys it ignores the
    // lock, so the cursors stay marked while trading is locked.
    const bool hasKeys = hadHotKeys_ && isCurrent_;
    const bool buys = hasKeys && row == trader_.GetCursor(Lm_BS::Buy);
    const bool sells = hasKeys && row == trader_.GetCursor(Lm_BS::Sell);
    const bool isLast = price == CLadderRows::GetLastPrice(key) && isCurrent_;
    const auto [highest, lowest] = GetOrderLimits(key);
    // Price 0 has returned above, so an unknown limit of 0 matches no row.
    const bool isLimit = price == highest || price == lowest;
    // A cursor cannot show its color on a limit, whose ground covers it, nor when both cursors
    // share a row and neither color would tell the truth. Such a row is framed instead.
    const bool isUnmarked = (buys || sells) && (isLimit || buys == sells); // by the color of a key
    cell.isFramed = isUnmarked || (isLast && keepsCentre_);
    // The limit comes first, then a single cursor, then the last trade; a last price under a
    // cursor shows the cursor's color.
    if (isLimit) cell.ground = price == highest ? kHighest : kLowest;
    else if (buys != sells) cell.color = buys ? KeyboardBuyRow : KeyboardSellRow;
    else if (isLast) {
        // The field holds a character code, so it is compared with '1' and '2'; any other value
        // keeps the plain price color.
        const int side = key.GetField(GetShownField(key, field::Side, true));
        cell.color = side == '1' ? TradedAtBid : side == '2' ? TradedAtAsk : PriceColumn;
    }
    return cell;
}

CQTPriceWnd::Cell CQTPriceWnd::MakeSum(const CStockKey& key, const LadderColumn& column) const
{
    const bool isBuy = column.side == Lm_BS::Buy;
    switch (column.cell) {
    case Own: return {DescribeOrders(host_->GetOrders().GetTotal(column.side)), isBuy ? OwnBuys : OwnSells};
    case Touched:
        // Without a price the host is asked for the volume of the whole side.
        return {ShowCount(host_->GetMITVolume(column.side, std::nullopt) / unit_), isBuy ? OwnBuys : OwnSells};
    case Depth: {
        int total = 0;
        // The loop does not run for an outdated quote, so the total stays 0 and the cell blank.
        // Negative volumes count as 0 and cannot lower the sum.
        for (int level = 0; level < kLevels && isCurrent_; ++level)
            total += std::max(key.GetField(Level(isBuy ? field::BidVolume : field::AskVolume, level)), 0);
        return {ShowCount(total), isBuy ? BidTotal : AskTotal};
    }
    // The remaining text columns, such as the price, have nothing to add up and show the quote's
    // time in this row.
    default: {
        CString time;
        key.GetFieldString(GetShownField(key, field::Time, true), time);
        return {time, QueryTime};
    }
    }
}
