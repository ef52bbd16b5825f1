/*
 * Turns a server's answer into rows for a list and carries ticks, sorting and marks over to the
 * next answer. OnQueryResult makes an entry for each order and fill, which points at a record that
 * orders_, fills_, sums_ or changed_ must keep alive. Arrange sorts and filters the entries into
 * rows_, where a row is an entry's index and a leg; whatever replaces the entries or changes
 * filter or sorting ends with it. Reading goes from a row's number through FindEntry and Import to
 * a COrder, which shown_ keeps for a while.
 */
#include "trade/reports/QuickQueryList.h"

#include "kyTrade/OrderModify.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/ServerName.h"
#include "kyTrade/TradeCenter.h"

#include <numeric>
#include <set>

namespace
{
std::int64_t ToMoment(CTime time, int milliseconds) { return time.GetTime() * 1000 + milliseconds; }

// Long-lasting orders of Hong Kong come first, and within both kinds the newest.
bool ComesBefore(const LMP_QUERYORDER_RECORD& a, const LMP_QUERYORDER_RECORD& b)
{
    const auto rank = [](const LMP_QUERYORDER_RECORD& order) {
        // False sorts before true, so the test for "not long-lasting" puts the long-lasting first.
        // The negated moment turns ascending into newest first: 100 s and 250 ms become -100250,
        // which comes before -100000.
        return std::pair(order.PT != Lm_PT::LongLasting, -ToMoment(order.Time, order.TimeMs));
    };
    return rank(a) < rank(b);
}

// What binds the fills of an order is its name. Their sum keeps the newest time, by which it is marked.
ITSResultQueryMatch SumByOrder(const ITSResultQueryMatch& fills)
{
    ITSResultQueryMatch sums;
    // Holds pointers into sums while it still grows, so adding a record must leave the earlier
    // ones where they are.
    std::map<std::pair<CString, CString>, LMP_QUERYMATCH_RECORD*> known;
    for (const LMP_QUERYMATCH_RECORD& fill : fills) {
        LMP_QUERYMATCH_RECORD*& sum = known[{GetServerName(fill), fill.StockID}];
        if (!sum) {
            sum = &sums.emplace_back(fill);
            // Without the number of a single fill, GetID yields the same for this sum in each
            // answer, and its tick, key and row can be found again.
            sum->OMID.clear();
            // The first fill goes through AddFill below like the others; left at its copied
            // amounts, it would count twice.
            sum->Vol = 0;
            sum->Amount = sum->Fee = sum->Tax = 0;
        }
        COrderUtil::AddFill(*sum, fill);
        if (std::pair(fill.Time, fill.TimeMs) > std::pair(sum->Time, sum->TimeMs)) {
            sum->Time = fill.Time;
            sum->TimeMs = fill.TimeMs;
        }
    }
    return sums;
}
} // namespace

const LmProduct& CQuickQueryList::Entry::GetProduct() const
{
    // Exactly one of the two pointers is set. The cast gives both branches one base type, so the
    // result refers to the record itself.
    return order ? static_cast<const LmProduct&>(*order) : *fill;
}

CString CQuickQueryList::Entry::GetID() const
{
    return fill ? GetServerName(*fill) + " " + fill->OMID : GetServerName(*order);
}

// An order is as new as what happened to it last.
std::int64_t CQuickQueryList::Entry::GetMoment() const
{
    if (fill) return ToMoment(fill->Time, fill->TimeMs);
    // Placed at 10:00, changed at 10:05 and last filled at 10:07, an order counts as of 10:07.
    std::int64_t newest = std::max(ToMoment(order->Time, order->TimeMs), ToMoment(order->ChangeTime, 0));
    for (const LMP_QUERYMATCH_RECORD& each : order->Fills)
        newest = std::max(newest, ToMoment(each.Time, each.TimeMs));
    return newest;
}

bool CQuickQueryList::Entry::CanBeCancelled() const { return order && CanCancel(*order); }

Lm_BS CQuickQueryList::Entry::GetSide() const
{
    const LmProduct& product = GetProduct();
    // With two legs the second decides: sell the first and buy the second, and CheckRows takes the
    // order for a buy.
    return HasTwoLegs(product.TT) ? product.BS2 : product.BS;
}

// --- What the server says

bool CQuickQueryList::OnQueryResult(const ResultPtr& result, const COrder& blank)
{
    const LmList<ITSResultQueryOrder> orders = LmpResult_QueryAll(result);
    const LmList<ITSResultQueryMatch> fills = LmpResult_QueryMatch(result);
    // Turns false even though the former rows stay, so IsKnown tells that they don't answer the
    // last question.
    isKnown_ = orders || fills;
    if (!isKnown_) return false;
    ITSResultQueryMatch sums = sumsFills_ ? SumByOrder(*fills) : ITSResultQueryMatch();
    std::vector<Entry> entries;
    for (const LMP_QUERYORDER_RECORD& order : orders)
        entries.push_back({.order = &order});
    for (const LMP_QUERYMATCH_RECORD& fill : sumsFills_ ? sums : *fills)
        entries.push_back({.fill = &fill});
    // Ticks pass from old to new entries by ID, as indexes and pointers mean nothing across
    // answers. This has to happen before entries_ is replaced.
    std::set<CString> checked;
    for (const Entry& entry : entries_)
        if (entry.isChecked) checked.insert(entry.GetID());
    for (Entry& entry : entries)
        entry.isChecked = !checked.empty() && entry.CanBeCancelled() && checked.contains(entry.GetID());
    if (query_->market == AccountKind::HongKong && query_->rows == QuickRows::Orders)
        std::ranges::stable_sort(entries,
                                 [](const Entry& a, const Entry& b) { return ComesBefore(*a.order, *b.order); });
    entries_ = std::move(entries);
    orders_ = orders;
    fills_ = fills;
    // Moved, not copied: the entries point at these very records. changed_ is emptied after the
    // old entries are gone, as those may point into it.
    sums_ = std::move(sums);
    changed_.clear();
    blank_ = blank;
    Arrange();
    return true;
}

void CQuickQueryList::Clear()
{
    isKnown_ = false;
    entries_.clear();
    ForgetMarks();
    Arrange();
}

void CQuickQueryList::ShowChange(const COrder& changed)
{
    for (Entry& entry : entries_) {
        if (!entry.order || GetServerName(*entry.order) != GetServerName(changed)) continue;
        // The server's answer is shared, so the change goes into a copy of our own. A second
        // change copies the first copy and thus adds to it.
        LMP_QUERYORDER_RECORD& order = changed_.emplace_back(*entry.order);
        TakeChange(order, changed);
        entry.order = &order;
    }
    shown_.clear();
}

// --- Rows

COrder CQuickQueryList::Import(const Entry& entry) const
{
    COrder order = blank_;
    if (entry.order) order.ImportQueryResData(*entry.order);
    else order.ImportMatchResData(*entry.fill);
    return order;
}

// Maps a shown row to its entry, null outside the list. If the first of two orders has two legs,
// rows 0 and 1 give entry 0 and row 2 gives entry 1.
const CQuickQueryList::Entry* CQuickQueryList::FindEntry(int row) const
{
    return row >= 0 && row < GetRowCount() ? &entries_[rows_[row].entry] : nullptr;
}

std::optional<COrder> CQuickQueryList::GetOrder(int row) const
{
    const Entry* const entry = FindEntry(row);
    // Leaves out CompleteOrder, unlike GetRowOrder, because names made for a list must not be sent
    // with a change.
    return entry ? std::optional(Import(*entry)) : std::nullopt;
}

const CQuickQueryList::Row* CQuickQueryList::GetRowOrder(int row) const
{
    constexpr std::size_t kMostKept = 600;
    const Entry* const entry = FindEntry(row);
    if (!entry) return nullptr;
    if (const auto known = shown_.find(row); known != shown_.end()) return &known->second;
    // When full, all rows go at once, which is why a returned pointer lasts just until the next
    // call. The row is looked up first, so a known one costs nothing.
    if (shown_.size() == kMostKept) shown_.clear();
    Row& made = shown_.try_emplace(row, Row{Import(*entry), rows_[row].leg}).first->second;
    CompleteOrder(made.order);
    return &made;
}

QuickCell CQuickQueryList::GetCell(int row, int column) const
{
    const Row* const shown = GetRowOrder(row);
    if (!shown || column < 0 || column >= std::ssize(query_->columns)) return {};
    const QuickColumn& asked = query_->columns[column];
    return asked.read && (shown->leg == 0 || asked.isOfEachLeg) ? asked.read(shown->order, shown->leg) : QuickCell();
}

CString CQuickQueryList::GetRowID(int row) const
{
    const Entry* const entry = FindEntry(row);
    return entry ? entry->GetID() : CString();
}

int CQuickQueryList::FindRow(const CString& id) const
{
    // An empty ID finds nothing. Both legs share one ID, and the first leg's row stands for it.
    for (int row = 0; !id.empty() && row < GetRowCount(); ++row)
        if (rows_[row].leg == 0 && FindEntry(row)->GetID() == id) return row;
    return -1;
}

// --- Which ones, and in which order

bool CQuickQueryList::IsListed(const Entry& entry) const
{
    const LMP_QUERYORDER_RECORD* const order = entry.order;
    // Three cases: no value lists everything, an empty symbol lists all working orders, and
    // another one those of that symbol. Fills have no order and drop out of the latter two.
    return !openOnly_ || (order && order->IsWorking && (openOnly_->empty() || order->StockID == *openOnly_));
}

void CQuickQueryList::ShowOpenOnly(std::optional<CString> symbol)
{
    openOnly_ = std::move(symbol);
    Arrange();
}

void CQuickQueryList::Sort(int column, int direction)
{
    sortColumn_ = column;
    sortDirection_ = direction;
    // Forgetting the keys makes Arrange read them afresh; otherwise the rows would be sorted by
    // values from an earlier time or another column.
    sortedBy_.clear();
    Arrange();
}

CQuickQueryList::SortKey CQuickQueryList::ReadSortKey(const Entry& entry) const
{
    COrder row = Import(entry);
    CompleteOrder(row);
    QuickCell cell = query_->columns[sortColumn_].read(row, 0);
    // A number of 12.5 gives {12.5, ""} and a text ABC gives {0, "ABC"}, so one comparison serves
    // both kinds. Arrange has made sure that the column can be read.
    if (cell.number) return {*cell.number, CString()};
    return {0, std::move(cell.key.empty() ? cell.text : cell.key)};
}

// Rows with one key stay as the server has them, in both directions.
void CQuickQueryList::Arrange()
{
    shown_.clear();
    std::vector<int> order(entries_.size());
    std::iota(order.begin(), order.end(), 0);
    const bool hasColumn = sortColumn_ >= 0 && sortColumn_ < std::ssize(query_->columns);
    if (hasColumn && query_->columns[sortColumn_].read && sortDirection_ != 0) {
        // Known rows keep the key they were sorted by, so a new price doesn't move them; newcomers
        // get theirs now. Keys of vanished rows are dropped with the former map.
        const std::map<CString, SortKey> former = std::exchange(sortedBy_, {});
        std::vector<SortKey> keys;
        keys.reserve(entries_.size());
        for (const Entry& entry : entries_) {
            const CString id = entry.GetID();
            const auto known = former.find(id);
            keys.push_back(known == former.end() ? ReadSortKey(entry) : known->second);
            sortedBy_.try_emplace(id, keys.back());
        }
        // Descending swaps the operands instead of reversing the result, which would turn ties
        // around: keys 5, 7, 5 give entries 0, 2, 1 ascending and 1, 0, 2 descending.
        std::ranges::stable_sort(
            order, [&](int a, int b) { return sortDirection_ > 0 ? keys[a] < keys[b] : keys[b] < keys[a]; });
    }
    rows_.clear();
    for (const int entry : order) {
        // Filtered after the sort, so hidden entries have keys too and return to their places.
        if (!IsListed(entries_[entry])) continue;
        rows_.push_back({entry, 0});
        if (HasTwoLegs(entries_[entry].GetProduct().TT)) rows_.push_back({entry, 1});
    }
}

// --- Ticks

bool CQuickQueryList::CanTick(int row) const
{
    const Entry* const entry = FindEntry(row);
    return entry && rows_[row].leg == 0 && entry->CanBeCancelled();
}

bool CQuickQueryList::IsRowChecked(int row) const
{
    const Entry* const entry = FindEntry(row);
    return entry && entry->isChecked;
}

void CQuickQueryList::ToggleRow(int row)
{
    if (CanTick(row)) entries_[rows_[row].entry].isChecked = !IsRowChecked(row);
}

void CQuickQueryList::CheckRows(Ticks ticks)
{
    for (Entry& entry : entries_) {
        // Unlisted entries keep their ticks, while listed ones are set anew: choosing the buys
        // unticks the sells.
        if (!IsListed(entry)) continue;
        const bool isWanted = ticks == Ticks::All || (ticks == Ticks::Buys && entry.GetSide() == Lm_BS::Buy) ||
                              (ticks == Ticks::Sells && entry.GetSide() == Lm_BS::Sell);
        entry.isChecked = isWanted && entry.CanBeCancelled();
    }
}

OrderArray CQuickQueryList::CollectCheckedOrders() const
{
    OrderArray orders;
    // Going through rows_ yields the shown order and leaves out ticked orders that the filter
    // hides. Taking the first leg alone keeps an order from being collected twice.
    for (const auto& [entry, leg] : rows_)
        if (leg == 0 && entries_[entry].isChecked) orders.push_back(std::make_shared<COrder>(Import(entries_[entry])));
    return orders;
}

OrderArray CQuickQueryList::CollectOpenOrders() const
{
    OrderArray orders;
    for (const auto& [entry, leg] : rows_)
        if (leg == 0 && entries_[entry].CanBeCancelled())
            orders.push_back(std::make_shared<COrder>(Import(entries_[entry])));
    return orders;
}

// --- Marks

bool CQuickQueryList::MarkNewRows()
{
    std::int64_t newest = newestMoment_;
    for (const Entry& entry : entries_)
        newest = std::max(newest, entry.GetMoment());
    // With 5000 known and entries at 4000 and 7000, the latter is marked. ClearMarks leaves
    // newestMoment_ alone, so the same rows aren't marked again.
    if (newest == newestMoment_) return false;
    newestMoment_ = markedMoment_ = newest;
    return true;
}

bool CQuickQueryList::IsMarked(int row) const
{
    const Entry* const entry = FindEntry(row);
    return entry && markedMoment_ != 0 && entry->GetMoment() == markedMoment_;
}
