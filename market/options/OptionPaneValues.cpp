// Which series of a chain are subscribed, what stands in its cells, and the order of its rows.
#include "market/options/OptionPaneWnd.h"

#include "RvProxy/RvProxy.h"
#include "core/Time.h"
#include "draw/ColorSet.h"
#include "kyTrade/OrderUtil.h"

namespace
{
// What the spreads need of each leg: GetPrices reads bid and ask, and GetSpreadCell shows all
// four. A new column made from another field needs that field here as well.
const std::vector<int> kLegFields = {field::BestBid, field::BestAsk, field::BestBidVolume, field::BestAskVolume};
constexpr int kAtTheMoney = 466; // colour

// Zero and negative prices become kNoReal, so callers have one value to test for.
double GetPrice(const CStockKey& key, int field)
{
    const double price = COrderUtil::GetPrice(key, field);
    return price > 0 ? price : kNoReal;
}
} // namespace

// --- Subscriptions

void COptionPaneWnd::SubscribeVisibleRows()
{
    // An empty series takes the symbols from both engines, and nothing is reckoned for a chain out
    // of sight.
    if (!IsShown()) return Feed({});
    if (GetOptionModeData().GetView() == View::Spreads) FeedSpreads();
    else FeedEngines();
    // After the feeding, because the keys for reckoning are looked up in the engines.
    Recompute(CReckonedCells::Track::Quietly);
    // The days hang on the uppermost row, which may have changed with what is in view.
    daysLeft_ = FindDaysLeft();
}

// Rows out of sight have no symbol for the engines, unless their order hangs on their values.
void COptionPaneWnd::FeedEngines()
{
    const COptionModeData& settings = GetOptionModeData();
    const bool needsAll = settings.IsSorted() || settings.IsOnItsSide();
    // A chain on its side has its rows as columns, and view_ then counts fields, so its range says
    // nothing about rows. A sorted chain needs the values of hidden rows too, since these may
    // belong at the top.
    const int first = needsAll ? 0 : view_.GetTop(), end = needsAll ? rows_.GetCount() : view_.GetEnd();
    // By id, not by place: if the row with id 7 stands first, its call is still item 7. Sorting
    // therefore moves rows without changing what is fed, and cells find their item by the same id.
    // Rows left out keep an empty symbol.
    std::vector<CString> calls(rows_.GetCount()), puts(rows_.GetCount());
    for (int place = first; place < end; ++place) {
        // In a view of one side the other side stays empty; otherwise both are filled.
        if (settings.GetView() != View::Puts) calls[rows_.GetId(place)] = rows_[place].call;
        if (settings.GetView() != View::Calls) puts[rows_.GetId(place)] = rows_[place].put;
    }
    Feed({std::move(calls), std::move(puts), settings.GetFields()});
}

void COptionPaneWnd::FeedSpreads()
{
    // Row 3 has its first leg at item 6 and its second at item 7. The list has room for hidden
    // rows too, so these numbers hold while scrolling; GetSpreadCell counts on them.
    std::vector<CString> legs(2 * spreads_.size());
    for (int row = view_.GetTop(); row < view_.GetEnd(); ++row) {
        legs[2 * row] = spreads_[row].first.symbol;
        legs[2 * row + 1] = spreads_[row].second.symbol;
    }
    // Both legs go to the call engine, even when they are puts, and the put engine gets nothing.
    Feed({std::move(legs), {}, kLegFields});
}

// What they have already they keep.
void COptionPaneWnd::Feed(Series series)
{
    if (series == fed_) return;
    // From here on only fed_ may be read, for series has been moved from.
    fed_ = std::move(series);
    callEngine_.LoadFieldItems(fed_.calls, fed_.fields);
    putEngine_.LoadFieldItems(fed_.puts, fed_.fields);
}

const CStockKey* COptionPaneWnd::GetSeriesKey(const CString& symbol) const
{
    // Null for an empty symbol and for one that neither engine has. The call engine is asked
    // first, and the put engine when it knows nothing, so that callers need not know on which side
    // a series was fed.
    if (symbol.empty()) return nullptr;
    const CStockKey* const key = callEngine_.GetPoolKeyAny(symbol);
    return key ? key : putEngine_.GetPoolKeyAny(symbol);
}

// --- What the chain reckons

SpreadPrices COptionPaneWnd::GetPrices(const CStockKey* key) const
{
    // A missing key gives prices that are not set, so a strike with one side can still be
    // reckoned.
    return key ? SpreadPrices{GetPrice(*key, field::BestBid), GetPrice(*key, field::BestAsk)} : SpreadPrices();
}

StrikePrices COptionPaneWnd::GetStrikePrices(const OptionRow& row) const
{
    // selectedProduct_ is empty while the chain's own columns are hidden; the future then has no
    // prices.
    return {.strike = ToDouble(row.strike),
            .call = GetPrices(GetSeriesKey(row.call)),
            .put = GetPrices(GetSeriesKey(row.put)),
            .future = GetPrices(selectedProduct_.empty() ? nullptr : pool_.GetPoolStockKey(selectedProduct_))};
}

void COptionPaneWnd::Recompute(CReckonedCells::Track track)
{
    // With neither spreads nor own columns in view there is nothing to reckon.
    const COptionModeData& settings = GetOptionModeData();
    if (settings.GetView() == View::Spreads) RecomputeSpreads(track);
    else if (settings.ShowsOwnColumns()) RecomputeOwnColumns(track);
}

// Trial matches are no prices at which anybody could trade.
void COptionPaneWnd::RecomputeOwnColumns(CReckonedCells::Track track)
{
    const bool isTrial = IsPreMarketSimulation();
    for (int id = 0; id < rows_.GetCount(); ++id) {
        const OptionRow& row = rows_.GetById(id);
        // With neither side in the engines the cells of the row are left alone. One side is enough
        // to go on.
        if (!GetSeriesKey(row.call) && !GetSeriesKey(row.put)) continue;
        // During trial matching the row is reckoned from empty prices instead of being skipped, so
        // that earlier values do not stay in its cells.
        const StrikePrices prices = isTrial ? StrikePrices() : GetStrikePrices(row);
        // Cells are kept by the id of the row and by the distance from the first own column: were
        // that 1000, column 1002 would be cell 2. GetSortValues and GetOptionCell subtract the
        // same number.
        for (const int column : owncolumn::kAll)
            reckoned_.Set(id, column - owncolumn::kAll.front(), OwnColumnValue(prices, column), "%.1f", track);
    }
}

void COptionPaneWnd::RecomputeSpreads(CReckonedCells::Track track)
{
    const COptionModeData::Strategy strategy = GetOptionModeData().GetStrategy();
    // Spreads are kept by row, as they are not sorted by column, and only those in view have their
    // legs fed.
    for (int row = view_.GetTop(); row < view_.GetEnd(); ++row) {
        const SpreadRow& spread = spreads_[row];
        const SpreadValues values = ReckonSpread(strategy,
                                                 spread,
                                                 GetPrices(GetSeriesKey(spread.first.symbol)),
                                                 GetPrices(GetSeriesKey(spread.second.symbol)));
        // The values must stand in the order of the grid's columns, because GetSpreadCell reads
        // them back by column number.
        for (int column = 0; column < std::ssize(values); ++column)
            reckoned_.Set(row, column, values[column], "%.2f", track);
    }
}

// --- The money

double COptionPaneWnd::GetSpotPrice() const
{
    // A spot without a price yet lends its reference price, so a nearest strike can be found
    // before the first trade. Without either the answer is kNoReal.
    const CStockKey* const key = pool_.GetPoolStockKey(spot_);
    if (!key) return kNoReal;
    const double price = GetPrice(*key, field::Price);
    return price != kNoReal ? price : GetPrice(*key, field::ReferencePrice);
}

// Once for each month. While the rows turn by themselves nobody looks for a place of his own. True: they have moved.
bool COptionPaneWnd::CentreOnAtTheMoney()
{
    const COptionModeData& settings = GetOptionModeData();
    if (isCentred_ || settings.cycleMode || settings.IsByStrike() || !view_.Overflows()) return false;
    const int row = rows_.FindAtTheMoneyRow(GetSpotPrice());
    // isCentred_ stays false while no row can be found, so a later call tries again once there is
    // a price. SelectGroup clears it for the next group.
    if (row < 0) return false;
    isCentred_ = true;
    return view_.CentreOn(row);
}

void COptionPaneWnd::FollowTheMoney()
{
    // When a group is one strike with its months, no row is nearer than another, and none stands
    // out.
    const int nearest = GetOptionModeData().IsByStrike() ? -1 : rows_.FindAtTheMoneyRow(GetSpotPrice());
    // The new row is stored and compared with the old one in one step; without a change nothing is
    // drawn.
    if (std::exchange(atTheMoney_, nearest) == nearest) return;
    InvalidateRect(places_.strikes);
    // The spread grid colours the nearest strike in its own cells, so it must be drawn again as
    // well.
    if (GetOptionModeData().GetView() == View::Spreads) spreadGrid_->Invalidate();
}

bool COptionPaneWnd::IsPreMarketSimulation() const
{
    // The call of the nearest row speaks for the whole chain. Until FollowTheMoney has found that
    // row, or while its call has no key, the answer is false.
    const CStockKey* const key =
        atTheMoney_ < 0 || atTheMoney_ >= rows_.GetCount() ? nullptr : GetSeriesKey(rows_[atTheMoney_].call);
    const int state = key ? key->GetField(field::State) : kNoInt;
    // The field holds a character, so it is compared with the characters 4 and 5, not with the
    // numbers.
    return state == '4' || state == '5';
}

// With today; 0: nobody knows.
int COptionPaneWnd::FindDaysLeft() const
{
    const int today = RvGetServerDate();
    if (rows_.GetCount() == 0 || today <= 0) return 0;
    // On its side the chain scrolls over fields, so the top of the view may lie beyond the last
    // row; the last row is then taken.
    const OptionRow& row = rows_[std::min(view_.GetTop(), rows_.GetCount() - 1)];
    CString text;
    const int last = CStaticKey(row.call.empty() ? row.put : row.call).GetFieldString(field::LastTradingDate, text);
    // The last trading day itself counts as 1, and two days before it as 3. A date that is past or
    // missing gives 0.
    return last >= today ? CountDays(today, last) + 1 : 0;
}

// --- The order of a column

void COptionPaneWnd::SortByColumn()
{
    const COptionModeData& settings = GetOptionModeData();
    const auto fields = GetColumnFields(settings.call);
    // Sorting needs a column that is on show. If the customer has removed it, or it is an own
    // column while the calls are sorted, the rows go back to their own order.
    if (!settings.IsSorted() || settings.IsOnItsSide() || settings.GetView() == View::Spreads ||
        std::ranges::find(fields, settings.sortColumn) == fields.end())
        return rows_.RestoreOrder();
    // By id, like the engines' items, so the present order of the rows does not matter.
    const std::vector<double> values = GetSortValues();
    const bool isDescending = settings.ascending == COptionModeData::Descending;
    rows_.SortBy(values, isDescending ? COptionRows::Order::Descending : COptionRows::Order::Ascending, settings.call);
}

bool COptionPaneWnd::HasAllQuotes() const
{
    for (const CQuoteFieldEngine* const engine : {&callEngine_, &putEngine_}) {
        for (int id = 0; id < engine->GetItemCount(); ++id) {
            const CQuoteFieldItem& item = *engine->FindItem(id);
            // Items without a symbol are rows out of sight or strikes that lack a side; waiting
            // for them would have no end.
            if (!item.GetSymbol().empty() && !item.GetKey().IsQuoteValid()) return false;
        }
    }
    return true;
}

// Rows that were out of sight have their values only after a while.
void COptionPaneWnd::SortAgain()
{
    SortByColumn();
    // 0 means that the order is settled. SelectGroup sets the time: for a group chosen at tick
    // 10000 it is 12000, and the first pass after that is the last, even if quotes are still
    // missing.
    if (HasAllQuotes() || GetTickCount() > sortsUntil_) sortsUntil_ = 0;
    callGrid_->Invalidate();
    putGrid_->Invalidate();
    InvalidateRect(places_.strikes);
    // The row has moved with the others, so its old place is worthless; -1 lets FollowTheMoney
    // look for it anew.
    atTheMoney_ = -1;
}

// A price of 0 is none.
std::vector<double> COptionPaneWnd::GetSortValues() const
{
    // Only for these fields does 0 mean that there is no value. In others, 0 is a number and takes
    // its place in the order.
    constexpr int kPrices[] = {7, 8, 9, 48, 49, 50, 77, 142, 148};
    const COptionModeData& settings = GetOptionModeData();
    const CQuoteFieldEngine& engine = settings.call ? callEngine_ : putEngine_;
    const int field = settings.sortColumn;
    std::vector<double> values(rows_.GetCount(), kNoReal);
    for (int id = 0; id < rows_.GetCount(); ++id) {
        // Own columns are not among the fields of the engines; their numbers come from what was
        // last reckoned.
        if (owncolumn::IsOwn(field)) values[id] = reckoned_.Get(id, field - owncolumn::kAll.front()).value;
        else values[id] = engine.GetFieldNumber(id, field);
        if (values[id] == 0 && std::ranges::find(kPrices, field) != std::end(kPrices)) values[id] = kNoReal;
    }
    return values;
}

// --- Cells

OptionCell COptionPaneWnd::GetOptionCell(const COptionGridWnd& grid, int line, int column) const
{
    // Lines count from the top of the view, so the same line is another row after scrolling.
    if (&grid == spreadGrid_.get()) return GetSpreadCell(view_.GetTop() + line, column);
    const bool isCall = &grid == callGrid_.get();
    const std::vector<int>& fields = isCall ? callFields_ : putFields_;
    int place = view_.GetTop() + line, index = column;
    if (GetOptionModeData().IsOnItsSide()) std::swap(place, index);
    // The grid may ask for lines and columns beyond the last; they stay empty.
    if (place >= rows_.GetCount() || index >= std::ssize(fields)) return {};

    const int id = rows_.GetId(place), field = fields[index];
    // These have a text but no item of an engine behind them.
    if (owncolumn::IsOwn(field)) {
        const CReckonedCells::Cell& cell = reckoned_.Get(id, field - owncolumn::kAll.front());
        return {.field = field,
                .text = cell.text,
                .color = color::Text,
                .changedAt = cell.changedAt,
                .isChanged = cell.isChanged};
    }
    const CQuoteFieldItem* const item = (isCall ? callEngine_ : putEngine_).FindItem(id);
    if (!item || item->GetSymbol().empty()) return {};
    // The index of the column serves as the index of the value, so callFields_ and putFields_ must
    // begin with the fields that were fed, in the same order.
    return {.field = field, .item = item, .quote = &item->GetValueAt(index)};
}

OptionCell COptionPaneWnd::GetSpreadCell(int row, int column) const
{
    if (row >= std::ssize(spreads_)) return {};
    const COptionModeData::Strategy strategy = GetOptionModeData().GetStrategy();
    const SpreadRow& spread = spreads_[row];
    if (column == spread::BoughtStrike || column == spread::SoldStrike) {
        const CString& strike =
            (column == spread::BoughtStrike ? spread.GetBought(strategy) : spread.GetSold(strategy)).strike;
        // The strikes are compared as texts, so the row and the leg must have theirs from the same
        // source.
        const bool isNearest =
            atTheMoney_ >= 0 && atTheMoney_ < rows_.GetCount() && rows_[atTheMoney_].strike == strike;
        return {.text = strike, .color = isNearest ? kAtTheMoney : int{color::Text}};
    }
    if (column <= spread::Price) {
        const CReckonedCells::Cell& cell = reckoned_.Get(row, column);
        // A break-even is a level and no result, so it is not coloured as a loss; nor is a value
        // that is missing.
        const bool isLoss = column != spread::BreakEven && cell.value != kNoReal && cell.value < 0;
        // Of the reckoned columns only the price carries a field number.
        return {.field = column == spread::Price ? int{owncolumn::LongSpread} : 0,
                .text = cell.text,
                .color = isLoss ? color::Fall : color::Text,
                .changedAt = cell.changedAt,
                .isChanged = cell.isChanged};
    }
    const bool isBought = column == spread::BoughtAsk || column == spread::BoughtVolume;
    // A bullish spread buys its first leg, a bearish one its second. In row 3 of a bearish spread
    // the bought leg is therefore item 7 and the sold leg item 6.
    const bool isFirst = isBought == IsBullish(strategy);
    const CQuoteFieldItem* const item = callEngine_.FindItem(2 * row + (isFirst ? 0 : 1));
    if (!item || item->GetSymbol().empty()) return {};
    // What is bought is paid at the ask and what is sold is given at the bid. The place of the
    // value is looked up by field, since the legs are fed with kLegFields and not with the
    // customer's columns.
    const int field = column == spread::BoughtAsk      ? int{field::BestAsk}
                      : column == spread::BoughtVolume ? int{field::BestAskVolume}
                      : column == spread::SoldBid      ? int{field::BestBid}
                                                       : int{field::BestBidVolume};
    return {.field = field, .item = item, .quote = &item->GetValueAt(callEngine_.FindColumn(field))};
}
