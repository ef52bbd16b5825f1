/*
 * Lets a reader follow one symbol: requests go to CMarket, reads go to symbol_. In a live key
 * symbol_ and live_ point to the same object; a private copy has symbol_ alone, so its requests
 * return at once. wantsQuote_ and kinds_ record what was asked for, and Leave gives back just
 * that, so every switch to another symbol or to a copy has to pass through it. Bars and data sets
 * are not kept here but fetched from the archive on each call.
 */
#include "kyStock/StockKey.h"

#include "kyStock/ExtendAttr.h"
#include "kyStock/SymbolFields.h"
#include "kyUtil/Frequency.h"

#include <cmath>

CStockKey::~CStockKey() { Leave(); }

// The market keeps what it knows; only this key wants nothing any more.
void CStockKey::Leave()
{
    // Nothing can be open without live_, because every request checks it before it records
    // anything.
    if (!live_) return;
    // The list is emptied as it is taken over, so after Setup the key starts without series and
    // they must be asked for again.
    for (const int kind : std::exchange(kinds_, {}))
        CMarket::Get().ReleaseTicks(live_, GetSource(kind));
    if (std::exchange(wantsQuote_, false)) CMarket::Get().Release({live_});
    live_ = nullptr;
    related_ = nullptr;
}

bool CStockKey::Setup(std::string_view id)
{
    // The lookup comes before Leave because the id may be a view into the text of the related key,
    // which Leave destroys.
    const SymbolPtr symbol = CMarket::Get().Find(id);
    Leave();
    live_ = symbol;
    // An unknown id borrows the symbol of a default key, so symbol_ is never null and the getters
    // need no check.
    symbol_ = symbol ? symbol : CStockKey().symbol_;
    if (symbol) CMarket::Get().Refresh(*symbol);
    return symbol != nullptr;
}

void CStockKey::fnDupCopy(const CStockKey& key)
{
    // Copied before Leave, as the source may be the related key, which does not outlive it, or
    // this key itself.
    const auto copy = std::make_shared<const Symbol>(*key.symbol_);
    Leave();
    symbol_ = copy;
}

void CStockKey::fnDupDay(const CStockKey& key, int date)
{
    CArchive& archive = CMarket::Get().GetArchive();
    // Names, type and decimals are those the source key has now; only the quote and the series
    // belong to the date.
    auto day = std::make_shared<Symbol>();
    day->facts = key.symbol_->facts;
    day->quote = *archive.GetDayQuote(key.GetID(), date);
    // IsQuoteValid looks at this date alone, so it says nothing about whether the archive had that
    // day's quote.
    day->tradingDate = date;
    for (const int kind : {tick::Trades, tick::Minutes, tick::MinuteStatistics})
        day->series.emplace_back(kind, *archive.GetDayTicks(key.GetID(), kind, date));
    // Only now may the old state go: all reads from the source key, perhaps this key's related
    // one, are done.
    Leave();
    symbol_ = std::move(day);
}

bool CStockKey::SetupCopy(std::string_view id)
{
    // No subscription is taken, and live_ stays null, so the copy does not move on with the
    // market.
    std::shared_ptr<const Symbol> copy = CMarket::Get().Copy(id);
    Leave();
    symbol_ = copy ? copy : CStockKey().symbol_;
    return copy != nullptr;
}

bool CStockKey::OnRvSDataNotify(const RvNotify& notify)
{
    switch (notify.code) {
    // This change is matched by exchange instead of by id. The empty key has to be ruled out
    // first, since its exchange number means nothing.
    case RvCode::ExchChange: return IsKnown() && notify.GetExchange() == GetExchID();
    case RvCode::ExchSymbolChange:
    case RvCode::Sunrise:
    case RvCode::SymbolChange:
    case RvCode::SymbolTick:
    case RvCode::SymbolTickListChange: return IsMyID(notify.GetSymbol());
    // Codes not listed above give false, so whoever shows bars, pages or data sets must look at
    // their notifications himself.
    default: return false;
    }
}

// --- Requests

void CStockKey::UpdateQuote()
{
    if (!live_) return;
    // Only the first call subscribes; later ones just refresh. So there is one Want for the one
    // Release in Leave.
    if (std::exchange(wantsQuote_, true)) CMarket::Get().Refresh(*live_);
    else CMarket::Get().Want({live_});
}

void CStockKey::UpdateQuotes(std::span<CStockKey* const> keys)
{
    std::vector<SymbolPtr> wanted;
    for (CStockKey* key : keys) {
        // The flag is set while testing, so a key that stands twice in the list is asked for once.
        // live_ is tested first, which leaves private copies unmarked. Unlike UpdateQuote, keys
        // that are already subscribed are not refreshed.
        if (key->live_ && !std::exchange(key->wantsQuote_, true)) wanted.push_back(key->live_);
    }
    if (!wanted.empty()) CMarket::Get().Want(wanted);
}

void CStockKey::UpdateTick(int kind)
{
    if (!live_) return;
    // A series brings the quote along, and RemoveTickID does not take it back.
    if (!wantsQuote_) UpdateQuote();
    if (std::ranges::find(kinds_, kind) != kinds_.end()) return CMarket::Get().Refresh(*live_);
    // Kept as asked, not as its source: Trades and PriceVolumes together make two requests for
    // Trades, and each is later released by itself.
    kinds_.push_back(kind);
    CMarket::Get().WantTicks(live_, GetSource(kind));
}

void CStockKey::RemoveTickID(int kind)
{
    if (live_ && std::erase(kinds_, kind) > 0) CMarket::Get().ReleaseTicks(live_, GetSource(kind));
}

// --- The quote

int CStockKey::GetField(int field) const { return GetFieldValue(*symbol_, field); }

int CStockKey::GetFieldString(int field, CString& text, TextMode mode) const
{
    return ::GetFieldString(*this, *symbol_, field, text, mode);
}

double CStockKey::GetDoubleFieldString(int field, CString& text) const
{
    // The text has two decimals whatever the symbol's own number of decimals is.
    const double value = GetRealValue(*symbol_, field);
    text = value == kNoReal ? kNoText : Format("%.2f", value);
    return value;
}

bool CStockKey::GetStockValue(double& value) const
{
    // Three sources in turn: the volume of an index, the turnover told, and last average price
    // times shares. The value is written even when the result is false, so it must not be used
    // then.
    if (IsShowStockValueFieldAsVol(GetSymbolType())) {
        const int volume = GetField(field::TotalVolume);
        value = volume;
        return volume != kNoInt;
    }
    value = symbol_->GetReal(field::Turnover);
    if (value != kNoReal) return true;
    const int average = GetField(field::AveragePrice);
    const int volume = GetField(field::TotalVolume);
    if (average == kNoInt || volume == kNoInt) return false;
    // The average is stored without its decimal point: 5025 with 2 decimals is 50.25, and 10 lots
    // of 1000 shares give 502500.
    value = average / std::pow(10.0, GetDecimalPt()) * volume * GetLotSize();
    return true;
}

// The volumes of indices are amounts.
bool CStockKey::IsShowStockValueFieldAsVol(int symbolType)
{
    constexpr int kIndices[] = {kTypeMarketIndex,
                                kTypeSectorIndex,
                                kTypeSubIndex,
                                kTypeEmergingIndex,
                                kTypeIndex,
                                kTypeBondIndex,
                                kTypeFutureSpot,
                                kTypeOptionSpot};
    return std::ranges::find(kIndices, symbolType) != std::end(kIndices);
}

int CStockKey::GetTradingDate() const { return symbol_->tradingDate ? symbol_->tradingDate : kNoInt; }

// --- Series

// Volume by price is a way to read the trades.
int CStockKey::GetSource(int kind) { return kind == tick::PriceVolumes ? tick::Trades : kind; }
const Ticks& CStockKey::GetTicks(int kind) const { return symbol_->GetTicks(GetSource(kind)); }

int CStockKey::GetTickField(int kind, int entry, int field) const
{
    return GetTickValue(*symbol_, GetTicks(kind), entry, field);
}

int CStockKey::GetTickFieldString(int kind, int entry, int field, CString& text, TextMode mode) const
{
    const int value = GetTickField(kind, entry, field);
    if (value != kNoInt) {
        int shown = 0;
        // Asked at the lowest price, where the step is smallest, so all prices of a series are
        // written with equally many decimals.
        FindSpread(1, &shown);
        text = FormatField(field, value, GetDecimalPt(), shown, mode);
        return value;
    }
    const CString& own = GetTicks(kind).GetText(entry, field);
    text = own.empty() ? kNoText : own;
    return own.empty() ? kNoInt : ToInt(own);
}

double CStockKey::GetDoubleTickField(int kind, int entry, int field) const
{
    return GetTicks(kind).GetReal(entry, field);
}

// --- History

std::vector<KYHistData> CStockKey::GetBars(int frequency) const
{
    if (!IsKnown()) return {};
    CArchive& archive = CMarket::Get().GetArchive();
    // The archive is asked by the plain name of the period, the one under which notifications
    // come.
    const int told = beta_From(frequency);
    if (GetMinutes(frequency) > 0)
        return MergeMinutes(*archive.GetBars(GetID(), BarKind::Minutes, told), *symbol_->facts, frequency);
    const auto plain = archive.GetBars(GetID(), BarKind::Days, told);
    if (!CFrequencyUtility::IsAdjustDWM(frequency)) return MergeDays(*plain, frequency);
    const auto adjusted = archive.GetBars(GetID(), BarKind::AdjustedDays, told);
    // Until adjusted days are there the plain ones stand in, so a filled result does not prove
    // adjustment; IsAdjustDataAvailable does.
    return MergeDays(adjusted->empty() ? *plain : *adjusted, frequency);
}

std::vector<KYHistData> CStockKey::GetNewHistData(int frequency, HistPlace from, int count, HistWay way) const
{
    std::vector<KYHistData> bars = GetBars(frequency);
    // Places compare by date, then time, then anchor, and the bars must ascend in that order for
    // the binary searches. A negative date lies behind every bar: going back starts at the newest,
    // going on finds nothing.
    const std::tuple place(from.date < 0 ? std::numeric_limits<int>::max() : from.date, from.time, from.anchor);
    const auto placeOf = [](const KYHistData& bar) { return std::tuple(bar.date, bar.time, bar.anchor); };
    if (way == HistWay::Back) {
        // The bar at the place itself is included both ways. With days 1 to 10, place 7 and count
        // 3, going back gives 5, 6, 7 and going on gives 7, 8, 9. A negative count gives none.
        bars.erase(std::ranges::upper_bound(bars, place, {}, placeOf), bars.end());
        if (std::ssize(bars) > count) bars.erase(bars.begin(), bars.end() - std::max(count, 0));
    } else {
        bars.erase(bars.begin(), std::ranges::lower_bound(bars, place, {}, placeOf));
        if (std::ssize(bars) > count) bars.resize(std::max(count, 0));
    }
    return bars;
}

int CStockKey::GetHistAckDate(int frequency) const
{
    const std::vector<KYHistData> bars = GetBars(frequency);
    return bars.empty() ? 0 : bars.back().tradeDate;
}

bool CStockKey::IsAdjustDataAvailable() const
{
    return IsKnown() && !CMarket::Get().GetArchive().GetBars(GetID(), BarKind::AdjustedDays, kDay)->empty();
}

int CStockKey::beta_From(int frequency)
{
    // One shift serves all adjusted periods: kAdjustedDay becomes kDay, and the others must lie
    // equally far from their plain ones.
    return CFrequencyUtility::IsAdjustDWM(frequency) ? frequency - (kAdjustedDay - kDay) : frequency;
}

std::vector<KYMinTick> CStockKey::GetMinTickData(int frequency) const
{
    const Ticks& minutes = GetTicks(tick::Minutes);
    std::vector<KYMinTick> bars;
    for (int i = 0; i < minutes.GetCount(); ++i) {
        if (minutes.GetInt(i, field::MinuteClose) == kNoInt) continue; // nothing was traded
        bars.push_back({.time = minutes.GetInt(i, field::Time),
                        .open = minutes.GetInt(i, field::MinuteOpen),
                        .high = minutes.GetInt(i, field::MinuteHigh),
                        .low = minutes.GetInt(i, field::MinuteLow),
                        .close = minutes.GetInt(i, field::MinuteClose),
                        .volume = std::max(minutes.GetInt(i, field::MinuteVolume), 0)});
    }
    // The series already consists of one-minute bars, so only longer periods need merging.
    return frequency == kMinute1 ? bars : MergeMinutes(bars, *symbol_->facts, frequency);
}

// --- Data sets

std::shared_ptr<const FixPage> CStockKey::GetFixPage(int page) const
{
    return CMarket::Get().GetArchive().GetFixPage(GetID(), page);
}

CStockKey::Table CStockKey::GetDBData(int set, const CString& key) const
{
    return CMarket::Get().GetArchive().GetDataSet(GetID(), set, key);
}

CStockKey::Table CStockKey::GetInfoData(int set) { return CMarket::Get().GetArchive().GetInfoSet(set); }

const DataRow* CStockKey::FindInfoRow(const DataTable& table, std::string_view key)
{
    // Rows without texts are passed over, since front() on them would be undefined; of several
    // matches the first counts.
    const auto row = std::ranges::find_if(
        table.rows, [key](const DataRow& each) { return !each.texts.empty() && each.texts.front() == key; });
    return row == table.rows.end() ? nullptr : &*row;
}

// --- Attributes

bool CStockKey::GetExtendAttr(int number, CString& text) const
{
    const CString* own = FindExtendAttr(*symbol_->facts, number);
    // The text is left as it was when the attribute is absent.
    if (own) text = *own;
    return own != nullptr;
}

bool CStockKey::GetExtAttrField(int number, std::string_view name, CString& text) const
{
    return FindExtAttrField(*symbol_->facts, number, name, text);
}

int CStockKey::GetExtAttrIntField(int number, std::string_view name) const
{
    CString text;
    return GetExtAttrField(number, name, text) ? ToInt(text) : kNoInt;
}

CTAStockKey* CStockKey::GetRelatedStockKey()
{
    // Made on first use and then kept until Leave, so the pointer must not be held across a Setup
    // or a copy into this key. When the underlying is unknown nothing is stored, and the next call
    // tries again.
    if (!related_ && live_ && !GetSpotID().empty()) {
        auto related = std::make_unique<CTAStockKey>();
        if (related->Setup(GetSpotID())) related_ = std::move(related);
        if (related_) related_->UpdateQuote();
    }
    return related_.get();
}
