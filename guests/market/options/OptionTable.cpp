/*
 * Holds what the grids of an option chain show: it turns rows into series for two quote engines,
 * reckons the values that the market does not send, and answers for single cells. After new rows
 * the columns are set up, which sizes the reckoned cells, and then the rows in view are
 * subscribed. News goes to the engines, and Recompute brings the reckoned values after it. Engines
 * and reckoned cells are addressed by a row's id, which sorting leaves alone, whereas the view
 * counts places; spreads are not sorted and use their row number for both.
 */
#include "market/options/OptionTable.h"

#include "RvProxy/RvProxy.h"
#include "draw/ColorSet.h"
#include "kyStock/OptionValues.h"
#include "kyStock/ShownField.h"
#include "kyTrade/OrderUtil.h"

namespace
{
// What a leg of a spread needs. GetSpreadCell looks its columns up in this list, so a field it
// shows must stand here.
const std::vector<int> kLegFields = {field::BestBid, field::BestAsk, field::BestBidVolume, field::BestAskVolume};

double GetPrice(const CStockKey& key, int field)
{
    const double price = COrderUtil::GetPrice(key, field);
    // A price of 0 or less means that there is none, so that nothing is reckoned with it.
    return price > 0 ? price : kNoReal;
}

SpreadPrices GetPrices(const CStockKey* key)
{
    return key ? SpreadPrices{GetPrice(*key, field::BestBid), GetPrice(*key, field::BestAsk)} : SpreadPrices();
}
} // namespace

// --- Rows and columns

void COptionTable::SetRows(std::vector<OptionRow> rows)
{
    const View view = settings_.GetView();
    // Where only one side is shown, a row without a series on that side would be an empty line.
    // With both sides shown, it stays for the other one.
    if (settings_.IsTFXCustGroup() && (view == View::Calls || view == View::Puts))
        std::erase_if(rows, [&](const OptionRow& row) { return row.GetSymbol(view == View::Calls).empty(); });
    // Made before the rows are moved away below.
    spreads_ = view == View::Spreads ? MakeSpreadRows(rows, settings_.GetStrikeGap(), settings_.GetStrategy())
                                     : std::vector<SpreadRow>();
    // Spreads are left as they were made, and a chain by strike keeps its order.
    if (settings_.priceSortType == COptionModeData::Falling && !settings_.IsByStrike() && view != View::Spreads)
        std::ranges::reverse(rows);
    rows_.SetRows(std::move(rows));
}

int COptionTable::GetLineCount() const
{
    if (settings_.GetView() == View::Spreads) return static_cast<int>(spreads_.size());
    if (!settings_.IsOnItsSide()) return rows_.GetCount();
    // On its side a chain has a line for each field. The list of the puts is asked since it is the
    // longer one when there are own columns. Without rows there are no lines either.
    return rows_.GetCount() > 0 ? static_cast<int>(GetColumnFields(false).size()) : 0;
}

// The chain's own columns stand behind the puts.
std::vector<int> COptionTable::GetColumnFields(bool isCall) const
{
    std::vector<int> fields = settings_.GetFields();
    if (!isCall && settings_.ShowsOwnColumns())
        fields.insert(fields.end(), owncolumn::kAll.begin(), owncolumn::kAll.end());
    return fields;
}

void COptionTable::SetUpColumns()
{
    callFields_ = GetColumnFields(true);
    putFields_ = GetColumnFields(false);
    // One table serves the spreads and the chain's own columns, whichever the view shows. Its
    // height comes from the rows, so SetRows must have gone before.
    reckoned_.Reset(settings_.GetView() == View::Spreads ? static_cast<int>(spreads_.size()) : rows_.GetCount(),
                    spread::Price + 1);
}

const CString& COptionTable::GetLongestText(bool isCall, int field)
{
    return (isCall ? callEngine_ : putEngine_).GetChangeSet().Lookup(field);
}

// --- Subscriptions

void COptionTable::SubscribeVisibleRows()
{
    if (settings_.GetView() == View::Spreads) FeedSpreads();
    else FeedEngines();
    // Rows that have just come into view get their reckoned values now, not with the next news.
    Recompute(CReckonedCells::Track::Quietly);
}

// Rows out of sight have no symbol for the engines, unless their order hangs on their values.
void COptionTable::FeedEngines()
{
    // On its side the rows are the columns, and the view counts fields, so it cannot tell which
    // rows are in sight.
    const bool needsAll = settings_.IsSorted() || settings_.IsOnItsSide();
    const int first = needsAll ? 0 : view_.GetTop(), end = needsAll ? rows_.GetCount() : view_.GetEnd();
    // As long as all rows, and filled by id: if the row at place 0 has the id 7, its call becomes
    // item 7. A new order of the same full set therefore gives equal lists, and Feed has nothing
    // to load.
    std::vector<CString> calls(rows_.GetCount()), puts(rows_.GetCount());
    for (int place = first; place < end; ++place) {
        if (settings_.GetView() != View::Puts) calls[rows_.GetId(place)] = rows_[place].call;
        if (settings_.GetView() != View::Calls) puts[rows_.GetId(place)] = rows_[place].put;
    }
    Feed({std::move(calls), std::move(puts), settings_.GetFields()});
}

void COptionTable::FeedSpreads()
{
    // Both legs go to the engine of the calls, even when they are puts, and the other engine gets
    // nothing. Row 3 has the items 6 and 7, and GetSpreadCell counts in the same way.
    std::vector<CString> legs(2 * spreads_.size());
    for (int row = view_.GetTop(); row < view_.GetEnd(); ++row) {
        legs[2 * row] = spreads_[row].first.symbol;
        legs[2 * row + 1] = spreads_[row].second.symbol;
    }
    Feed({std::move(legs), {}, kLegFields});
}

// What they have already they keep.
void COptionTable::Feed(Series series)
{
    // The fields are compared too, so a change of columns loads the engines again even for the
    // same series.
    if (series == fed_) return;
    fed_ = std::move(series);
    callEngine_.LoadFieldItems(fed_.calls, fed_.fields);
    putEngine_.LoadFieldItems(fed_.puts, fed_.fields);
}

void COptionTable::Clear()
{
    callEngine_.Clear();
    putEngine_.Clear();
}

bool COptionTable::OnDataNotify(const RvNotify& notify)
{
    // Not a logical or: that would leave the puts untold whenever the calls had taken the news.
    return callEngine_.OnDataNotify(notify) | putEngine_.OnDataNotify(notify);
}

void COptionTable::RecalcItems()
{
    callEngine_.RecalcItems();
    putEngine_.RecalcItems();
}

const CStockKey* COptionTable::GetSeriesKey(const CString& symbol) const
{
    if (symbol.empty()) return nullptr;
    const CStockKey* const key = callEngine_.GetPoolKeyAny(symbol);
    // The caller need not know the side, and the legs of spreads are with the calls in any case.
    return key ? key : putEngine_.GetPoolKeyAny(symbol);
}

int COptionTable::CountMissingQuotes() const
{
    int missing = 0;
    for (const CQuoteFieldEngine* const engine : {&callEngine_, &putEngine_}) {
        for (int id = 0; id < engine->GetItemCount(); ++id) {
            const CQuoteFieldItem& item = *engine->FindItem(id);
            // Items without a symbol are out of sight or have no series, and wait for nothing.
            missing += !item.GetSymbol().empty() && !item.GetKey().IsQuoteValid();
        }
    }
    return missing;
}

// --- What it reckons

StrikePrices COptionTable::GetStrikePrices(const OptionRow& row) const
{
    return {.strike = ToDouble(row.strike),
            .call = GetPrices(GetSeriesKey(row.call)),
            .put = GetPrices(GetSeriesKey(row.put)),
            .future = GetPrices(references_.Find(references_.GetFuture(row)))};
}

void COptionTable::Recompute(CReckonedCells::Track track)
{
    if (settings_.GetView() == View::Spreads) RecomputeSpreads(track);
    else if (settings_.ShowsOwnColumns()) RecomputeOwnColumns(track);
}

// Trial matches are no prices at which anybody could trade.
void COptionTable::RecomputeOwnColumns(CReckonedCells::Track track)
{
    const bool isTrial = IsPreMarketSimulation();
    for (int id = 0; id < rows_.GetCount(); ++id) {
        const OptionRow& row = rows_.GetById(id);
        // Nothing is fed for this row, so its cells stay as they are.
        if (!GetSeriesKey(row.call) && !GetSeriesKey(row.put)) continue;
        // With the prices left at their defaults, the trial values do not enter the columns.
        const StrikePrices prices = isTrial ? StrikePrices() : GetStrikePrices(row);
        for (const int column : owncolumn::kAll)
            reckoned_.Set(id, column - owncolumn::kAll.front(), OwnColumnValue(prices, column), "%.1f", track);
    }
}

void COptionTable::RecomputeSpreads(CReckonedCells::Track track)
{
    const COptionModeData::Strategy strategy = settings_.GetStrategy();
    // Only the legs of these rows have been fed.
    for (int row = view_.GetTop(); row < view_.GetEnd(); ++row) {
        const SpreadRow& spread = spreads_[row];
        const SpreadValues values = ReckonSpread(strategy,
                                                 spread,
                                                 GetPrices(GetSeriesKey(spread.first.symbol)),
                                                 GetPrices(GetSeriesKey(spread.second.symbol)));
        // The values come in the order of the columns, so GetSpreadCell can use a column up to the
        // price as their index.
        for (int column = 0; column < std::ssize(values); ++column)
            reckoned_.Set(row, column, values[column], "%.2f", track);
    }
}

// --- The money

double COptionTable::GetSpotPrice() const
{
    const CStockKey* const key = references_.Find(references_.spot);
    if (!key) return kNoReal;
    const double price = GetPrice(*key, field::Price);
    // Before the first trade the reference price stands in, so that the chain can already be
    // centred.
    return price != kNoReal ? price : GetPrice(*key, field::ReferencePrice);
}

int COptionTable::FindAtTheMoneyRow() const
{
    // A chain by strike shows a single strike, so no row of it is nearer to the money than
    // another.
    return settings_.IsByStrike() ? -1 : rows_.FindAtTheMoneyRow(GetSpotPrice());
}

bool COptionTable::FollowTheMoney()
{
    const int nearest = FindAtTheMoneyRow();
    // The new place is kept and compared with the one before: true means that the mark has moved.
    return std::exchange(atTheMoney_, nearest) != nearest;
}

// All series are in one state, but only those in view are told.
bool COptionTable::IsPreMarketSimulation() const
{
    // The kept place may come from earlier rows, so it is tested against the present ones.
    if (atTheMoney_ < 0 || atTheMoney_ >= rows_.GetCount()) return false;
    const CStockKey* key = GetSeriesKey(rows_[atTheMoney_].call);
    // The row at the money may have been scrolled out of sight and so have no key; then the first
    // row in view answers.
    if (!key) key = GetSeriesKey(rows_[std::min(view_.GetTop(), rows_.GetCount() - 1)].call);
    return key && IsBeforeOpening(key->GetField(field::State));
}

int COptionTable::FindDaysLeft() const
{
    const int today = RvGetServerDate();
    // The server's date counts, not that of the computer, and until it has come the answer is 0.
    if (rows_.GetCount() == 0 || today <= 0) return 0;
    const OptionRow& row = rows_[std::min(view_.GetTop(), rows_.GetCount() - 1)];
    CString text;
    // The rows of a month end together, so one of them is enough, and its put will do where there
    // is no call.
    const int last = CStaticKey(row.call.empty() ? row.put : row.call).GetFieldString(field::LastTradingDate, text);
    return last > 0 ? CountDaysLeft(today, last) : 0;
}

// --- The order of a column

// The row at the money is another one then.
void COptionTable::SortByColumn()
{
    // The kept place would now point at some other row. With -1, the next FollowTheMoney reports a
    // change as soon as it finds the row again.
    atTheMoney_ = -1;
    const std::vector<int> fields = GetColumnFields(settings_.call);
    // This includes a column that the customer has since taken away: the chain then goes back to
    // its natural order.
    if (!settings_.IsSorted() || settings_.IsOnItsSide() || settings_.GetView() == View::Spreads ||
        std::ranges::find(fields, settings_.sortColumn) == fields.end())
        return rows_.RestoreOrder();
    const bool isDescending = settings_.ascending == COptionModeData::Descending;
    // The values are listed by id, not by place, so they fit whatever order the rows have now.
    rows_.SortBy(
        GetSortValues(), isDescending ? COptionRows::Order::Descending : COptionRows::Order::Ascending, settings_.call);
}

// A price of 0 is none.
std::vector<double> COptionTable::GetSortValues() const
{
    // For these fields a 0 means that nothing has come. For others, such as a volume, it is a
    // value and is sorted as one.
    constexpr int kPrices[] = {field::Open,
                               field::High,
                               field::Low,
                               field::Price,
                               field::BestBid,
                               field::BestAsk,
                               field::AveragePrice,
                               field::ImpliedVolatility,
                               field::ImpliedExerciseChance};
    const CQuoteFieldEngine& engine = settings_.call ? callEngine_ : putEngine_;
    const int field = settings_.sortColumn;
    std::vector<double> values(rows_.GetCount(), kNoReal);
    for (int id = 0; id < rows_.GetCount(); ++id) {
        if (owncolumn::IsOwn(field)) values[id] = reckoned_.Get(id, field - owncolumn::kAll.front()).value;
        else values[id] = engine.GetFieldNumber(id, field);
        if (values[id] == 0 && std::ranges::find(kPrices, field) != std::end(kPrices)) values[id] = kNoReal;
    }
    return values;
}

// --- Cells

OptionCell COptionTable::GetOptionCell(bool isCall, int line, int column) const
{
    const std::vector<int>& fields = GetFields(isCall);
    int place = view_.GetTop() + line, index = column;
    if (settings_.IsOnItsSide()) std::swap(place, index);
    // A grid can ask for lines below the last row; they are empty.
    if (place >= rows_.GetCount() || index >= std::ssize(fields)) return {};

    const int id = rows_.GetId(place), field = fields[index];
    if (owncolumn::IsOwn(field)) {
        const CReckonedCells::Cell& cell = reckoned_.Get(id, field - owncolumn::kAll.front());
        return {.field = field,
                .text = cell.text,
                .color = color::Text,
                .changedAt = cell.changedAt,
                .isChanged = cell.isChanged};
    }
    const CQuoteFieldItem* const item = (isCall ? callEngine_ : putEngine_).FindItem(id);
    // That side has no series at this strike, or the row has not been fed.
    if (!item || item->GetSymbol().empty()) return {};
    // The index also fits the engine, which was loaded with the same fields in the same order: own
    // columns, which it does not know, stand behind them.
    return {.field = field, .item = item, .quote = &item->GetValueAt(index)};
}

OptionCell COptionTable::GetSpreadCell(int line, int column) const
{
    const int row = view_.GetTop() + line;
    if (row >= std::ssize(spreads_)) return {};
    const COptionModeData::Strategy strategy = settings_.GetStrategy();
    const SpreadRow& spread = spreads_[row];
    if (column == spread::BoughtStrike || column == spread::SoldStrike) {
        const CString& strike =
            (column == spread::BoughtStrike ? spread.GetBought(strategy) : spread.GetSold(strategy)).strike;
        const bool isNearest =
            atTheMoney_ >= 0 && atTheMoney_ < rows_.GetCount() && rows_[atTheMoney_].strike == strike;
        return {.text = strike, .color = isNearest ? color::AtTheMoneyStrike : color::Text};
    }
    if (column <= spread::Price) {
        const CReckonedCells::Cell& cell = reckoned_.Get(row, column);
        // Break-even is a level of the market and not a gain or loss, so it does not get the
        // colour. The mark for no value is excluded before the sign is tested.
        const bool isLoss = column != spread::BreakEven && cell.value != kNoReal && cell.value < 0;
        return {.field = column == spread::Price ? int{owncolumn::LongSpread} : 0,
                .text = cell.text,
                .color = isLoss ? color::Fall : color::Text,
                .changedAt = cell.changedAt,
                .isChanged = cell.isChanged};
    }
    const bool isBought = column == spread::BoughtAsk || column == spread::BoughtVolume;
    // The bought leg is the first in a bullish spread and the second in a bearish one. For row 3
    // of a bearish spread, the bought columns read item 7 and the sold ones item 6.
    const bool isFirst = isBought == IsBullish(strategy);
    const CQuoteFieldItem* const item = callEngine_.FindItem(2 * row + (isFirst ? 0 : 1));
    if (!item || item->GetSymbol().empty()) return {};
    // What is bought is shown at the ask and what is sold at the bid, with the volume of that
    // side.
    const int field = column == spread::BoughtAsk      ? int{field::BestAsk}
                      : column == spread::BoughtVolume ? int{field::BestAskVolume}
                      : column == spread::SoldBid      ? int{field::BestBid}
                                                       : int{field::BestBidVolume};
    return {.field = field, .item = item, .quote = &item->GetValueAt(callEngine_.FindColumn(field))};
}

// Takes back the marks of change once the cells have been painted. Called any earlier, it would
// let changes pass that nobody has seen.
void COptionTable::SetDrawn()
{
    for (CQuoteFieldEngine* const engine : {&callEngine_, &putEngine_})
        for (int id = 0; id < engine->GetItemCount(); ++id)
            if (engine->FindItem(id)->IsChanged()) engine->SetItemChanged(id, false);
    reckoned_.SetDrawn();
}
