/*
 * Turns market news into changed cells. A load replaces columns and rows, subscribes the symbols
 * and records in users_ which rows follow which symbol; news then finds its rows there, and the
 * kind of update decides which columns are looked at. UpdateItem may raise that kind, then
 * UpdateCell compares the new value with the old one and sets cues, longest texts and bar ranges
 * on the way. Change marks outlast further news until SetItemChanged takes them back. places_ and
 * users_ hold positions in items_, so a load rebuilds them with it.
 */
#include "quote/QuoteFieldEngine.h"

#include "core/Thread.h"
#include "draw/FieldColors.h"
#include "quote/QuoteColumns.h"
#include "symbols/StockList.h"

namespace
{
int GetSign(double difference) { return (difference > 0) - (difference < 0); }

// Stands in for a symbol that the pool doesn't know, so key_ can be read without a test once Bind
// has run.
const CStockKey& GetEmptyKey()
{
    static const CTAStockKey kEmpty;
    return kEmpty;
}
} // namespace

void CQuoteChangeSet::Reset() { *this = {}; }

void CQuoteChangeSet::Offer(int field, const CString& text)
{
    CString& longest = longest_[field];
    // size() is compared, not the drawn width; a text of equal length is no growth.
    if (text.size() <= longest.size()) return;
    longest = text;
    hasChanges_ = true;
}

const CString& CQuoteChangeSet::Lookup(int field) const
{
    static const CString kNone;
    const auto found = longest_.find(field);
    return found == longest_.end() ? kNone : found->second;
}

CQuoteFieldItem::Look CQuoteFieldItem::ReadLook() const
{
    const CStockKey& key = *key_;
    // UpdateItem compares these ten with the last ones; a single difference has the whole row
    // drawn again.
    return {key.GetTradingDate(),
            key.GetField(field::ReferencePrice),
            key.GetField(field::LimitUp),
            key.GetField(field::LimitDown),
            GetSign(key.GetField(GetShownField(key, field::Change))), // a customer may color every field by it
            key.GetField(field::State),
            key.GetField(field::MatchDelayed),
            key.GetField(field::OddState),
            key.GetField(field::Authorisation),
            GetShownField(key, field::Price)};
}

CQuoteFieldEngine::CQuoteFieldEngine() = default;
CQuoteFieldEngine::~CQuoteFieldEngine() = default;

// --- Loading

void CQuoteFieldEngine::LoadListItems(const CStockList& list, const CKYTitle& title, std::span<const int> indexes)
{
    std::vector<CQuoteFieldItem> items;
    for (const int index : indexes) {
        if (index < 0 || index >= list.GetCount()) continue;
        // The id is the place in the list, not in items_: indexes 40 and 41 become places 0 and 1.
        items.emplace_back().id_ = index;
        items.back().symbol_ = list.GetSymbolID(index);
    }
    Load(std::move(items), GetTitleFields(title));
}

void CQuoteFieldEngine::LoadFieldItems(const std::vector<CString>& symbols, const std::vector<int>& fields)
{
    std::vector<CQuoteFieldItem> items(symbols.size());
    for (int index = 0; index < std::ssize(symbols); ++index) {
        items[index].id_ = index;
        items[index].symbol_ = symbols[index];
    }
    Load(std::move(items), fields);
}

void CQuoteFieldEngine::Clear() { Load({}, {}); }

void CQuoteFieldEngine::Load(std::vector<CQuoteFieldItem> items, const std::vector<int>& fields)
{
    columns_.clear();
    for (const int field : fields) {
        columns_.push_back({.field = field,
                            .isData = field != field::Message && IsDataField(field),
                            .isLinked = NeedsUnderlying(field) || NeedsMarkets(field),
                            .hasCue = field != field::Message && IsCueField(field),
                            .isOption = IsOptionField(field),
                            .range = HasTrait(field, trait::Bar) ? std::optional(Range()) : std::nullopt});
    }
    // Kept to the end of the load for KeepMarks, which must not touch the keys of these items:
    // Subscribe may have let go of the pools behind them.
    const std::vector<CQuoteFieldItem> before = std::exchange(items_, std::move(items));
    places_.clear();
    for (int place = 0; place < GetItemCount(); ++place) {
        places_.emplace(items_[place].id_, place);
        items_[place].cells_.resize(columns_.size());
    }
    changeSet_.Reset();
    optionInputs_.Clear();
    Subscribe();
    // Order matters: filling the cells marks them as changed, the loop below wipes that, and
    // KeepMarks then brings back the marks of rows that stayed.
    UpdateItems(Update::Load);
    for (const CQuoteFieldItem& item : items_)
        SetItemChanged(item.id_, false);
    for (const CQuoteFieldItem& old : before) {
        if (const auto place = places_.find(old.id_); place != places_.end()) KeepMarks(items_[place->second], old);
    }
}

void CQuoteFieldEngine::KeepMarks(CQuoteFieldItem& item, const CQuoteFieldItem& before)
{
    // An id may mean another symbol by now; with another number of columns no marks are carried
    // either.
    if (item.symbol_ != before.symbol_ || item.cells_.size() != before.cells_.size()) return;
    item.quoteTime_ = before.quoteTime_;
    for (std::size_t column = 0; column < item.cells_.size(); ++column) {
        QuoteFieldCell& cell = item.cells_[column];
        const QuoteFieldCell& old = before.cells_[column];
        if (cell.field != old.field) continue;
        cell.cueTime = old.cueTime;
        cell.move = old.move;
        // A text that differs from the former one has not been drawn yet, so the cell counts as
        // changed although the load has just cleared its mark.
        cell.isChanged = old.isChanged || old.text != cell.text;
        item.isChanged_ |= cell.isChanged;
    }
}

// The new keys come before the old ones go, so that nothing they share is asked for anew.
void CQuoteFieldEngine::Subscribe()
{
    CString ids;
    for (const CQuoteFieldItem& item : items_)
        ids += item.symbol_ + ",";
    CStockkeyPoolMgr pool;
    pool.AddQuoteListWithData(ids);
    pool_ = pool;

    // Not read again, but it must live until the end: it holds the former linked symbols while
    // Bind adds them to the new pool.
    const CStockkeyPoolMgr linkedBefore = std::exchange(linkedPool_, {});
    users_.clear();
    for (int place = 0; place < GetItemCount(); ++place)
        Bind(place);
}

void CQuoteFieldEngine::Bind(int place)
{
    // A symbol may be told under another id as well, and one that is unknown now may be listed later.
    const auto follow = [this, place](const CString& id, const CStockKey* key, bool isOwn) {
        users_[id].push_back({place, isOwn});
        if (key && key->GetReadID() != key->GetID()) users_[key->GetReadID()].push_back({place, isOwn});
        return key;
    };
    const auto link = [&](const CString& id) {
        linkedPool_.AddPoolStockKey(id);
        return follow(id, linkedPool_.GetPoolStockKey(id), false);
    };

    CQuoteFieldItem& item = items_[place];
    item.trial_ = &trial_;
    const CStockKey* const own = follow(item.symbol_, pool_.GetPoolStockKey(item.symbol_), true);
    item.key_ = own ? own : &GetEmptyKey();
    const CString& underlying = item.key_->GetSpotID();
    // Subscribed just when a column asks for it; the same holds for the markets below.
    item.underlying_ = !underlying.empty() && NeedsAny(NeedsUnderlying) ? link(underlying) : nullptr;
    item.markets_.clear();
    if (!NeedsAny(NeedsMarkets)) return;
    // An id without a key still gets its entry, null, so the order of GetMarketIDs is kept.
    for (const CString& id : GetMarketIDs(*item.key_))
        item.markets_.push_back(link(id));
}

bool CQuoteFieldEngine::NeedsAny(bool (*needs)(int field)) const
{
    return std::ranges::any_of(columns_, needs, &Column::field);
}

// --- Changes

bool CQuoteFieldEngine::OnDataNotify(const RvNotify& notify)
{
    switch (notify.code) {
    case RvCode::SymbolTick:
    case RvCode::SymbolTickListChange:
    case RvCode::SymbolTickArray: return UpdateUsers(notify.GetSymbol(), Update::Quote);
    case RvCode::Sunrise:
    case RvCode::SymbolChange:
    case RvCode::HistDataChange: // volatilities come from it
        return UpdateUsers(notify.GetSymbol(), Update::All);
    case RvCode::ExchSymbolChange:
        // This news is dropped when no row follows the symbol. Otherwise the keys may differ now,
        // so the rows are bound anew before they are recalculated.
        if (!users_.contains(notify.GetSymbol())) return false;
        [[fallthrough]];
    case RvCode::ExchChange: Subscribe(); return UpdateItems(Update::All);
    case RvCode::SpreadTableChange:
    case RvCode::ExtendDataChange: return UpdateItems(Update::All);
    default: return false;
    }
}

bool CQuoteFieldEngine::UpdateMessages()
{
    const int column = FindColumn(field::Message);
    bool isChanged = false;
    for (CQuoteFieldItem& item : items_) {
        if (column < 0 || !UpdateCell(item, column, Update::All)) continue;
        item.cells_[column].isChanged = item.isChanged_ = isChanged = true;
    }
    return isChanged;
}

// Its value is its color.
CQuoteFieldValue CQuoteFieldEngine::GetMessage(const CString& symbol) const
{
    const std::optional<QuoteMessage> message = messages_ ? messages_->GetSignalTextAndColor(symbol) : std::nullopt;
    if (!message) return {.field = field::Message, .text = {}};
    return {.field = field::Message, .value = message->color, .text = message->text};
}

// Load keeps the cells from lighting up, though those that differ are still marked for drawing.
void CQuoteFieldEngine::RecalcItems() { UpdateItems(Update::Load); }

void CQuoteFieldEngine::SetTrial(const WarrantTrial& trial)
{
    if (std::exchange(trial_, trial) != trial) UpdateItems(Update::All);
}

bool CQuoteFieldEngine::UpdateItems(Update update)
{
    bool isChanged = false;
    // |= runs UpdateItem for each row; a short-circuiting || would stop at the first change.
    for (CQuoteFieldItem& item : items_)
        isChanged |= UpdateItem(item, update);
    return isChanged;
}

bool CQuoteFieldEngine::UpdateUsers(std::string_view symbol, Update update)
{
    const auto users = users_.find(symbol);
    if (users == users_.end()) return false;
    bool isChanged = false;
    // A tick of an underlying reaches its own row as Quote and the rows of its warrants as Linked;
    // All goes to both unchanged.
    for (const User& user : users->second)
        isChanged |= UpdateItem(items_[user.place], user.isOwn || update == Update::All ? update : Update::Linked);
    return isChanged;
}

bool CQuoteFieldEngine::UpdateItem(CQuoteFieldItem& item, Update update)
{
    const CQuoteFieldItem::Look look = item.ReadLook();
    const bool isRestyled = std::exchange(item.look_, look) != look;
    // Colors and marks of the row hang on the look, so a tick must then go through all columns. A
    // load stays one, or its cells would light up.
    if (isRestyled && update != Update::Load) update = Update::All;
    const bool hasQuote = item.key_->IsQuoteValid();
    // A quote that vanishes counts alike, and quoteTime_ stays as it was.
    if (std::exchange(item.hasQuote_, hasQuote) != hasQuote) update = Update::Load; // a first quote is no change
    if ((update == Update::Load || update == Update::All) && NeedsAny(NeedsVolatility)) {
        // GetKeys hands volatility_ to the calculation, so the old value is cleared first. The
        // cells below read the new one.
        item.volatility_ = kNoReal;
        item.volatility_ = CalcFieldValue(item.GetKeys(), field::HistoricalVolatility).number;
    }

    const bool isTick = update == Update::Quote || update == Update::Linked;
    // TakeOptionInputs must be asked before !isTick: a load has to store its inputs as well, or
    // the next tick would seem to bring news.
    const bool hasOptionNews = !NeedsAny(IsOptionField) || TakeOptionInputs(item) || !isTick;
    bool isChanged = false;
    for (int column = 0; column < std::ssize(columns_); ++column) {
        if (columns_[column].isOption && !hasOptionNews) continue;
        if (update == Update::Quote && !columns_[column].isData) continue;
        if (update == Update::Linked && !columns_[column].isLinked) continue;
        // UpdateCell has to come first, since a restyled row needs its new values too and && skips
        // what follows a false.
        if (!UpdateCell(item, column, update) && !isRestyled) continue;
        item.cells_[column].isChanged = isChanged = true;
    }
    if (isChanged && (update == Update::Quote || update == Update::All)) item.quoteTime_ = GetTickCount();
    item.isChanged_ |= isChanged;
    return isChanged;
}

// Most quotes of a warrant only change its order book. False: it has the same prices as before.
bool CQuoteFieldEngine::TakeOptionInputs(const CQuoteFieldItem& item)
{
    CCalcInputs now{.isValid = true, .values = {{field::HistoricalVolatility, item.volatility_}}};
    now.values[field::Price] = item.key_->GetField(field::Price);
    now.values[field::ReferencePrice] = item.key_->GetField(field::ReferencePrice);
    if (item.underlying_) {
        now.values[field::UnderlyingPrice] = item.underlying_->GetField(field::Price);
        // This slot holds the underlying's reference price; the inputs are just compared, so it
        // has to differ when that price does.
        now.values[field::UnderlyingChange] = item.underlying_->GetField(field::ReferencePrice);
    }
    const CCalcInputCache::Key key{item.symbol_, item.id_};
    if (optionInputs_.IsUnchanged(key, now)) return false;
    optionInputs_.Set(key, std::move(now));
    return true;
}

// False: it looks the same as before.
bool CQuoteFieldEngine::UpdateCell(CQuoteFieldItem& item, int column, Update update)
{
    const Column& kind = columns_[column];
    const QuoteKeys keys = item.GetKeys();
    QuoteFieldCell& cell = item.cells_[column];
    const QuoteExtras extras = GetFieldExtras(keys, kind.field);
    const QuoteExtras before = std::exchange(cell.extras, extras);

    // Most cells of a row stay as they are, and writing their text would cost far more than this look.
    const bool isSame = update == Update::Quote && cell.source != 0 && keys.key.GetField(cell.source) == cell.value;
    bool isNew = false;
    int move = 0;
    if (!isSame) {
        CQuoteFieldValue value =
            kind.field == field::Message ? GetMessage(item.symbol_) : CalcFieldValue(keys, kind.field);
        if (!keys.key.IsKnown() && IsSymbolNameField(kind.field)) value.text = item.symbol_;
        isNew = value.field != cell.field || value.value != cell.value || value.text != cell.text;
        // Both numbers must be known: 12.5 to 12.7 gives 1, while kNoReal to 12.7 stays 0.
        if (value.number != kNoReal && cell.number != kNoReal) move = GetSign(value.number - cell.number);
        // Replaces the value part alone; extras, cue and change mark of the cell live on.
        static_cast<CQuoteFieldValue&>(cell) = std::move(value);
    }
    if (isNew) {
        changeSet_.Offer(kind.field, cell.text);
        WidenRange(column, cell.value);
    }
    // The first extra lights a cell up even when its text stays; the others merely have it drawn
    // again.
    if ((isNew || extras[0] != before[0]) && update != Update::Load) {
        // 0 also puts out an earlier cue, as when the value gives way to kNoText.
        cell.cueTime = kind.hasCue && cell.text != kNoText ? GetTickCount() : 0;
        cell.move = move;
    }
    return isNew || extras != before;
}

// The bars of all rows are drawn to one scale.
void CQuoteFieldEngine::WidenRange(int column, int value)
{
    std::optional<Range>& range = columns_[column].range;
    // kNoInt is no value and must not stretch the scale. From 0..0, a 30 gives 0..30, then -10
    // gives -10..30, and 20 changes nothing.
    if (!range || value == kNoInt || (value >= range->lowest && value <= range->highest)) return;
    range = Range{std::min(range->lowest, value), std::max(range->highest, value)};
    // A wider scale moves the bars of the other rows too, even those that this news does not
    // concern.
    for (CQuoteFieldItem& item : items_)
        item.cells_[column].isChanged = item.isChanged_ = true;
}

void CQuoteFieldEngine::SetItemChanged(int id, bool isChanged)
{
    const auto place = places_.find(id);
    if (place == places_.end()) return;
    CQuoteFieldItem& item = items_[place->second];
    item.isChanged_ = isChanged;
    for (QuoteFieldCell& cell : item.cells_)
        cell.isChanged = isChanged;
}

// --- Reading

const CQuoteFieldItem* CQuoteFieldEngine::FindItem(int id) const
{
    const auto place = places_.find(id);
    return place == places_.end() ? nullptr : &items_[place->second];
}

int CQuoteFieldEngine::FindColumn(int field) const
{
    const auto column = std::ranges::find(columns_, field, &Column::field);
    return column == columns_.end() ? -1 : static_cast<int>(column - columns_.begin());
}

const QuoteFieldCell* CQuoteFieldEngine::FindCell(int id, int field) const
{
    const CQuoteFieldItem* const item = FindItem(id);
    const int column = FindColumn(field);
    return item && column >= 0 ? &item->GetValueAt(column) : nullptr;
}

CString CQuoteFieldEngine::GetFieldString(int id, int field) const
{
    const QuoteFieldCell* const cell = FindCell(id, field);
    return cell ? cell->text : kNoText;
}

double CQuoteFieldEngine::GetFieldNumber(int id, int field) const
{
    const QuoteFieldCell* const cell = FindCell(id, field);
    return cell ? cell->number : kNoReal;
}

const CStockKey* CQuoteFieldEngine::GetPoolKeyAny(std::string_view symbol) const
{
    // The rows' own pool goes first; a symbol that both hold is read from there.
    const CStockKey* const own = pool_.GetPoolStockKey(symbol);
    return own ? own : linkedPool_.GetPoolStockKey(symbol);
}

CQuoteFieldEngine::Range CQuoteFieldEngine::GetRange(int field) const
{
    const int column = FindColumn(field);
    // A field that is shown without a bar has 0..0 as well.
    return column < 0 ? Range() : columns_[column].range.value_or(Range());
}
