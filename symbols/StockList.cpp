/*
 * Makes the entries of a symbol list and keeps them in step with the market. Setup resolves the
 * id, lets the virtual Read collect the content and gives it to Take, which rebuilds the items and
 * the lookup table with the same indexes. Notifications are looked up in a table to find the
 * entries concerned. Edits go to the customer's stored list first, and then the list is made anew
 * from there.
 */
#include "symbols/StockList.h"

#include "RvProxy/Attributes.h"
#include "RvProxy/RvProxy.h"
#include "kyStock/StockKey.h"
#include "kySymbol/SymbolList.h"
#include "resources/texts/Symbols.h"

#include <numeric>
#include <shared_mutex>

namespace
{
bool IsSame(const SymbolInfo& a, const SymbolInfo& b)
{
    return a.exchange == b.exchange && a.id == b.id && a.code == b.code && a.name == b.name && a.type == b.type;
}

bool Collect(std::string_view id, const CStockTable& table, std::vector<int>* changed)
{
    // A symbol may stand in the list more than once, so all its indexes are added. Without changed
    // only the answer counts.
    const std::span<const int> indexes = table.LookupAll(id);
    if (changed) changed->insert(changed->end(), indexes.begin(), indexes.end());
    return !indexes.empty();
}
} // namespace

int GetGroupTypeOfList(int listKind)
{
    switch (listKind) {
    case kListGroup: return 1;
    case kListSpecial: return 3;
    case kListExtraGroup: return 101;
    default: return 0;
    }
}

CStockList::CStockList(CKYSymbolListMgr& lists) : lists_(lists) {}

CStockList::~CStockList() {}

// --- Making it

bool CStockList::Setup(CListID& list, ListNeed need)
{
    resolvedID_ = Resolve(list);
    std::optional<Content> content = Read(resolvedID_);
    // Only a holdings list that is optional may be missing: it starts empty. In all other cases
    // the entries from before stay.
    if (!content && (list.GetType() != kListHoldings || need == ListNeed::Required)) return false;
    Take(std::move(content).value_or(Content()));

    CString lines;
    if (IsEditable() && lists_.GetSymbolListIDs(kListUser, resolvedID_.GetID(), lines))
        list.SetNameAndList(name_, lines);
    // Kept as it was asked for, not as resolved, so that IsUpToDate notices when another list has
    // become the default.
    listID_ = list;
    return true;
}

void CStockList::SetupFromInfoRecords(std::vector<SymbolInfo> records) { Take({.symbols = std::move(records)}); }

CListID CStockList::Resolve(const CListID& list) const
{
    KYSymbolListInfo info;
    if (list.GetType() != kListDefault) return list;
    lists_.GetKYSymbolListInfo(lists_.GetDefaultListIdx(), info, kListUser);
    return {kListUser, info.id};
}

std::optional<CStockList::Content> CStockList::Read(const CListID& list) const
{
    CKYSymbolList stored;
    switch (list.GetType()) {
    case kListUser:
    case kListHoldings:
        if (!lists_.GetSymbolList(list.GetID(), stored, list.GetType())) return {};
        return ReadLines(stored);
    case kListAllSymbols: return Content{.name = text::AllSymbols, .symbols = lists_.GetSymbolTableMgr().GetSymbols()};
    case kListSymbols: return Content{.symbols = RvGetSymbolInfos(list.GetID())};
    default: return {};
    }
}

// A symbol that the market does not know keeps its place: it may be listed later.
CStockList::Content CStockList::ReadLines(const CKYSymbolList& list) const
{
    const CSymbolTableMgr& table = lists_.GetSymbolTableMgr();
    Content content{.name = list.name};
    // Of the lines heading, A, heading, B the headings get the positions 0 and 2, while A and B
    // become the entries 0 and 1.
    for (int position = 0; position < std::ssize(list.lines); ++position) {
        CString line = list.lines[position];
        if (IsHeading(line)) {
            content.separators.push_back({position, line.erase(line.find(':'), 1)});
            continue;
        }
        SymbolInfo& info = content.symbols.emplace_back();
        if (!table.GetSymbolInfo(line, info)) info = {.id = line, .code = table.GetSymbolAndExchID(line).first};
    }
    return content;
}

void CStockList::Take(Content content)
{
    name_ = std::move(content.name);
    separators_ = std::move(content.separators);
    items_.clear();
    // ContainsID reads the table from other threads, so the rebuilding shuts them out. The items
    // have no such lock.
    const std::scoped_lock guard(tableLock_);
    table_.RemoveAll();
    for (SymbolInfo& info : content.symbols) {
        // GetCount is still the index that the new item will get. This must come before the push,
        // which moves the id away.
        table_.Add(info.id, GetCount());
        items_.push_back({.info = std::move(info)});
    }
}

bool CStockList::IsUpToDate() const
{
    // A default list is out of date as soon as another one is the default, even if both hold the
    // same symbols.
    if (Resolve(listID_) != resolvedID_) return false;
    const std::optional<Content> now = Read(resolvedID_);
    return now && now->name == name_ && now->separators == separators_ &&
           std::ranges::equal(now->symbols, items_, IsSame, {}, &Item::info);
}

// --- Entries

const SymbolInfo& CStockList::GetInfo(int index) const
{
    // Must outlive the call, since references to it and its texts are handed out for indexes
    // outside the list.
    static const SymbolInfo kNone;
    return Has(index) ? items_[index].info : kNone;
}

bool CStockList::ContainsID(std::string_view id) const
{
    const std::shared_lock guard(tableLock_);
    return table_.Lookup(id) >= 0;
}

// --- Quotes

std::vector<int> CStockList::GetIndexes(Selection selection) const
{
    std::vector<int> indexes;
    // No selection means all entries, an empty one means none. Indexes outside the list are
    // dropped.
    if (selection) {
        std::ranges::copy_if(*selection, std::back_inserter(indexes), [this](int index) { return Has(index); });
    } else {
        indexes.resize(items_.size());
        std::iota(indexes.begin(), indexes.end(), 0);
    }
    return indexes;
}

CString CStockList::BuildIDText(Selection selection) const
{
    std::vector<CString> ids;
    for (const int index : GetIndexes(selection))
        ids.push_back(GetSymbolID(index));
    return Join(ids, ",");
}

void CStockList::LoadQuotes(Selection selection)
{
    for (const int index : GetIndexes(selection)) {
        Item& item = items_[index];
        // A key that is there is set up again, not replaced. If the symbol is refused the entry
        // has none, and GetStockKey gives null.
        if (!item.key) item.key = std::make_shared<CTAStockKey>();
        if (!item.key->Setup(item.info.id)) item.key.reset();
    }
}

// --- What changes

bool CStockList::OnDataNotify(const RvNotify& notify, std::vector<int>* changed, const CStockTable* table)
{
    // The indexes that go into changed are those of the table asked for. Refreshing always goes by
    // the list's own table, because items_ has that order.
    const CStockTable& watched = table ? *table : table_;
    switch (notify.code) {
    case RvCode::ExchChange: return OnExchangeChanged(notify.GetExchange(), changed, watched);
    case RvCode::ExchSymbolChange:
        for (const int index : table_.LookupAll(notify.GetSymbol()))
            RefreshItem(index);
        [[fallthrough]];
    case RvCode::Sunrise:
    case RvCode::SymbolChange:
    case RvCode::SymbolTick:
    case RvCode::SymbolTickListChange: return Collect(notify.GetSymbol(), watched, changed);
    case RvCode::GroupTypeChange:
    case RvCode::GroupChange: return IsMyGroup(notify);
    case RvCode::ZelkTradeInfoChange:
    case RvCode::ZelkExtendDataChange:
        // Concerns the list as a whole: no index is added to changed.
        return std::ranges::any_of(items_,
                                   [&](const Item& item) { return item.info.exchange == notify.GetExchange(); });
    case RvCode::ExtendDataChange: return true;
    default: return false;
    }
}

// False: the market does not know it. It keeps the name that it had.
bool CStockList::RefreshItem(int index)
{
    Item& item = items_[index];
    // The entry stays without a key until LoadQuotes gives it a new one.
    item.key.reset();
    // The id is copied, since the call writes to the same info that holds it.
    return lists_.GetSymbolTableMgr().GetSymbolInfo(CString(item.info.id), item.info);
}

bool CStockList::OnExchangeChanged(int exchange, std::vector<int>* changed, const CStockTable& table)
{
    bool isConcerned = false;
    for (int index = 0; index < GetCount(); ++index) {
        const int own = items_[index].info.exchange;
        // Entries without an exchange are tried too, as this one may have begun to list them. They
        // count as changed only if the table now knows them.
        if (own != exchange && own != kExchNone) continue;
        if (RefreshItem(index) || own == exchange) isConcerned |= Collect(GetSymbolID(index), table, changed);
    }
    return isConcerned;
}

bool CStockList::IsMyGroup(const RvNotify& notify) const
{
    if (notify.GetGroupType() != GetGroupTypeOfList(listID_.GetType())) return false;
    const CString& id = listID_.GetID();
    // Only the part before the comma is compared: of the id 5,12 that is 5. Without a comma the
    // whole id stays.
    return notify.code == RvCode::GroupTypeChange || id.substr(0, id.find(',')) == notify.GetGroupKey();
}

// --- Changes of a watch list

bool CStockList::Reload() { return Setup(listID_, ListNeed::Required); }

bool CStockList::InsertSymbol(int position, const CString& symbol, Place place)
{
    // The stored list is changed under the resolved id, so this also works when the default list
    // was asked for. A refusal ends the chain, and nothing is loaded again.
    return IsEditable() && lists_.InsertSymbolList(resolvedID_.GetID(), position, symbol, place == Place::Before) &&
           Reload();
}

bool CStockList::ReplaceSymbol(int position, const CString& symbol)
{
    return IsEditable() && lists_.ReplaceSymbolList(resolvedID_.GetID(), position, symbol) && Reload();
}

bool CStockList::DeleteSymbol(int position)
{
    return IsEditable() && lists_.DeleteSymbolList(resolvedID_.GetID(), position) && Reload();
}

bool CStockList::SwapSymbols(int firstPosition, int secondPosition)
{
    return IsEditable() && firstPosition != secondPosition &&
           lists_.SwapSymbolList(resolvedID_.GetID(), firstPosition, secondPosition) && Reload();
}
