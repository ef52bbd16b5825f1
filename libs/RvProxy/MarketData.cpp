// Quotes and series: what the feed tells of them, and how it reaches the windows' thread.
#include "RvProxy/Market.h"

#include "RvProxy/inside/AlertTeller.h"
#include "RvProxy/inside/Checks.h"
#include "RvProxy/inside/RawTickSource.h"
#include "core/Log.h"
#include "core/Time.h"

namespace
{
// Views look at these only when they are told of a SymbolChange.
constexpr int kAttributes[] = {field::State,
                               field::ReferencePrice,
                               field::LimitUp,
                               field::LimitDown,
                               field::OddState,
                               field::OddReferencePrice,
                               field::OddLimitUp,
                               field::OddLimitDown};

// All that follows the course of a day finds its trades in order, so one that is told late takes the time of the one
// before it. Only what is ordered has trades; other entries are values of their moment.
bool MayBeLate(const FeedSymbol& symbol, int kind)
{
    return kind == tick::OddTrades || kind == tick::AllTrades || (kind == tick::Trades && !symbol.tradeID.empty());
}

int AddSeconds(int time, int seconds)
{
    constexpr int kDay = 24 * 60 * 60; // which ends with this time, not with 0
    // Both are in seconds: 86390 and 20 give 10, while 86380 and 20 give 86400 and not 0.
    return (time + seconds - 1) % kDay + 1;
}

bool AddOnce(std::vector<int>& kinds, int kind)
{
    if (std::ranges::find(kinds, kind) != kinds.end()) return false;
    kinds.push_back(kind);
    return true;
}

// The code must lie below 64, the width of posted.
constexpr std::uint64_t GetBit(RvCode code) { return std::uint64_t{1} << static_cast<int>(code); }
} // namespace

// --- What the feed tells of symbols

LiveSymbol* CMarket::FindWanted(const CString& id)
{
    // Null for an unknown symbol as well as for one that nobody wants. The pointer is good while
    // lock_ is held.
    const auto known = symbols_.find(id);
    return known != symbols_.end() && known->second->IsWanted() ? known->second.get() : nullptr;
}

void CMarket::Count(int values)
{
    constexpr int kBytesOfValue = 6;
    // Counted before the symbol is looked up, so data that nobody wants also ends a silence. The
    // bytes are reckoned, not measured: 5 values add 30.
    ++summary_.frames;
    EndSilence();
    summary_.bytes += values * kBytesOfValue;
}

void CMarket::Drop(const FeedSymbol& symbol, const char* fault)
{
    ++summary_.errors;
    // Each fault is logged once until Connect empties the set, for whichever symbol it came first;
    // errors counts them all.
    if (loggedFaults_.insert(fault).second) LogLine(Format("Market data dropped: %s (%s)", fault, symbol.id));
}

int CMarket::GetTradingDate(int exchange) const
{
    const std::scoped_lock guard(lock_);
    const auto known = days_.find(exchange);
    return known != days_.end() ? known->second : 0;
}

std::pair<int, int> CMarket::GetClock() const
{
    const std::scoped_lock guard(lock_);
    return {clockDate_, clockTime_};
}

void CMarket::OnTradingDay(int exchange, int date)
{
    const std::scoped_lock guard(lock_);
    BeginDay(exchange, date);
}

void CMarket::BeginDay(int exchange, int date)
{
    // An invalid date is turned away before it can touch days_. The same date told again ends here
    // too, or the day's data would be thrown away and asked for anew.
    if (!IsValidDate(date) || std::exchange(days_[exchange], date) == date) return;
    const auto known = std::ranges::find(exchanges_, exchange, &ExchangeInfo::id);
    if (known != exchanges_.end()) known->tradingDate = date;
    for (const auto& [id, symbol] : symbols_) {
        if (symbol->facts->exchange == exchange) BeginAnew(*symbol);
    }
    // Posted because lock_ is held here and Subscribe takes calls_, which must come first.
    // BeginAnew has set received to 0, so the series are asked for from their start.
    subscriptions_.Post([this, exchange] { Subscribe(exchange); });
    archive_.BeginDay();
}

void CMarket::BeginAnew(LiveSymbol& symbol)
{
    symbol.isCurrent_ = false;
    // Where nothing is known and nothing waits there is nothing to empty, and no Sunrise is told.
    if (symbol.quote.IsEmpty() && symbol.series.empty() && !symbol.news_) return;
    LiveSymbol::News& news = symbol.GetNews();
    // Drops what was not taken over of the former day. Facts that wait in the same news stay, as
    // they do not depend on the day.
    news.quote.Clear();
    news.beginsAnew = true;
    // Kind and users remain; entries, received and lastTime start over, so the new day's first
    // entry is expected at 0.
    for (LiveSymbol::Series& series : symbol.wanted_)
        series = {.kind = series.kind, .users = series.users};
    // posted is left alone: those notifications are still queued, and Fetch clears their bits.
    symbol.marks_.kinds.clear();
    Tell(symbol, RvCode::Sunrise);
}

void CMarket::OnQuote(const CString& id, const Fields& told)
{
    // Declared before the guard and therefore destroyed after it, so its destructor runs without
    // lock_.
    AlertTeller teller;
    const std::scoped_lock guard(lock_);
    Count(told.GetCount());
    LiveSymbol* const symbol = FindWanted(id);
    if (!symbol) return;
    // One fault costs the whole quote. As isCurrent_ is not set yet, CountLoaded goes on waiting
    // for a good one.
    if (const char* fault = FindFault(*symbol->facts, told)) return Drop(*symbol->facts, fault);
    const std::optional<Fields> cleaned = ForgetEmptyPrices(*symbol->facts, told);
    const Fields& changed = cleaned ? *cleaned : told;

    const bool isAwaited = !std::exchange(symbol->isCurrent_, true); // told of even where nothing has changed

    static const Fields none;
    LiveSymbol::News& news = symbol->GetNews();
    // What the new fields are compared with. After BeginAnew that is nothing, though the old quote
    // stays visible until TakeOver clears it.
    const Fields& known = news.beginsAnew ? none : symbol->quote;
    // A value that still waits goes before one taken over: with 100 in the quote and 101 in the
    // news it gives 101.
    const auto newest = [&](int field) {
        return news.quote.Has(field) ? news.quote.GetInt(field) : known.GetInt(field);
    };
    // Read before SetNews mixes the new fields in; afterwards the old values could not be told
    // from the new. The same holds for hasAttributes.
    const int priceBefore = newest(field::Price), volumeBefore = newest(field::TotalVolume);
    const bool hasAttributes = std::ranges::any_of(
        kAttributes, [&](int field) { return changed.Has(field) && changed.GetInt(field) != newest(field); });
    if (!news.quote.SetNews(changed, known) && !isAwaited) return;

    // Fills in the former price where the feed does not send it: 100 followed by 101 leaves
    // PriceBefore at 100. The first price of a day has none.
    if (priceBefore != kNoInt && newest(field::Price) != priceBefore && !changed.Has(field::PriceBefore))
        news.quote.Set({field::PriceBefore, priceBefore});
    if (newest(field::TotalVolume) != volumeBefore && IsTradeFollowed(id))
        teller.trade = MakeAlertTrade(id, known, news.quote);
    symbol->marks_.quote = true;
    const auto haste = isAwaited ? Announcer::Haste::AtOnce : Announcer::Haste::Usual;
    if (hasAttributes) Tell(*symbol, RvCode::SymbolChange, 0, haste);
    Tell(*symbol, RvCode::SymbolTick, 0, haste);
}

void CMarket::OnTicks(const CString& id, int kind, int first, const Ticks& entries)
{
    const std::scoped_lock guard(lock_);
    Count(entries.GetCount());
    LiveSymbol* const symbol = FindWanted(id);
    LiveSymbol::Series* const series = symbol ? symbol->FindWanted(kind) : nullptr;
    // With 10 received, 2 entries from 8 bring nothing and end here; 5 entries from 8 are read
    // from their third on.
    if (!series || series->received >= first + entries.GetCount()) return;
    if (first > series->received) {
        // A gap: with 10 received and first at 12, these entries are left and the feed is asked
        // from 10. Further ones arriving before AskAgain runs post no second request.
        if (std::exchange(series->isAsked, true)) return;
        return subscriptions_.Post([this, id, kind] { AskAgain(id, kind); });
    }

    if (kind == tick::Trades) CRawTickSource::Get().OnTrades(*symbol->facts, entries, series->received - first);
    const bool isFirst = series->received == 0;
    bool isNews = false;
    for (int i = series->received - first; i < entries.GetCount(); ++i) {
        const char* fault = FindFault(*symbol->facts, kind, entries, i);
        const int time = fault ? 0 : GetPlaceInDay(*symbol->facts, entries.GetInt(i, field::Time));
        const bool hasOrder = kind != tick::Marks; // a mark names its trade, which may be an old one
        // With the last entry at 3600 and this one at 3590 the delay is 10. A trade is then moved
        // up to 3600, while kinds that cannot be late lose the entry.
        const int delay = fault || !hasOrder ? 0 : std::max(series->lastTime - time, 0);
        if (delay > 0 && !MayBeLate(*symbol->facts, kind)) fault = "entry out of order";
        if (fault) {
            Drop(*symbol->facts, fault);
            continue;
        }
        series->lastTime = time + delay;
        if (delay > 0) series->news.AppendAt(AddSeconds(entries.GetInt(i, field::Time), delay), entries, i);
        else series->news.Append(entries, i, i + 1);
        isNews = true;
    }
    // Follows the feed's own numbering, so dropped entries count as well. Left out, they would
    // make the next entries look like a gap, to be asked for again and again.
    series->received = first + entries.GetCount();
    series->isAsked = false;
    if (!isNews) return;
    AddOnce(symbol->marks_.kinds, kind);
    Tell(*symbol, RvCode::SymbolTick, 0, isFirst ? Announcer::Haste::AtOnce : Announcer::Haste::Usual);
}

void CMarket::AskAgain(const CString& id, int kind)
{
    const std::scoped_lock calls(calls_);
    int from = 0;
    {
        // Looked up anew, since the series may have been released, closed or continued while the
        // job waited.
        const std::scoped_lock guard(lock_);
        LiveSymbol* const symbol = FindWanted(id);
        LiveSymbol::Series* const series = symbol ? symbol->FindWanted(kind) : nullptr;
        if (!series || !IsOpen(*symbol)) return;
        from = series->received;
        // Cleared before the request, so that a gap in its answer can be asked for in turn.
        series->isAsked = false;
    }
    GetFeed()->AddTicks(id, kind, from);
}

void CMarket::OnTickList(const CString& id, int kind, const Ticks& entries)
{
    const std::scoped_lock guard(lock_);
    Count(entries.GetCount());
    LiveSymbol* const symbol = FindWanted(id);
    LiveSymbol::Series* const series = symbol ? symbol->FindWanted(kind) : nullptr;
    if (!series) return;
    series->news = entries;
    // Makes TakeOver clear the old series even when the new list is empty.
    series->replaces = true;
    series->received = entries.GetCount();
    series->lastTime = -1;
    Tell(*symbol, RvCode::SymbolTickListChange, kind);
}

// --- What the windows' thread sees

// Each kind of news waits once for each symbol; what comes until it is fetched joins it.
void CMarket::Tell(LiveSymbol& symbol, RvCode code, int kind, Announcer::Haste haste)
{
    // Nothing is marked when nobody would fetch it; the news itself waits for Refresh or a later
    // Fetch.
    if (symbol.users_ == 0 || !announcer_.HasWindow()) return;
    if (code == RvCode::SymbolTickListChange) {
        if (!AddOnce(symbol.marks_.postedLists, kind)) return;
    } else {
        // The bit stands for the code alone. Which series a SymbolTick is about is gathered in
        // marks_.kinds until it is fetched.
        if (symbol.marks_.posted & GetBit(code)) return;
        symbol.marks_.posted |= GetBit(code);
    }
    const SymbolPtr self = symbol.shared_from_this();
    announcer_.Add({.notify = RvNotify(code), .symbol = self, .kind = kind}, haste);
    if (symbol.GetReadID() != symbol.GetID())
        announcer_.Add({.notify = RvNotify(code), .symbol = self, .kind = kind, .isForReadID = true}, haste);
}

void CMarket::TakeOver(LiveSymbol& symbol)
{
    // Moved out, so news that comes later starts a fresh record. Needs lock_, as the feed's
    // threads write to the same one.
    if (const std::unique_ptr<LiveSymbol::News> news = std::move(symbol.news_)) {
        if (news->facts) symbol.facts = news->facts;
        // Comes before the new fields are laid over the quote, or values of the former day would
        // show through.
        if (news->beginsAnew) {
            symbol.quote.Clear();
            symbol.series.clear();
            symbol.tradingDate = 0;
        }
        if (symbol.quote.IsEmpty()) symbol.quote = news->quote; // takes no more room than it needs
        else symbol.quote.Set(news->quote);
        // An index that is listed beside its futures has the day of its own market.
        if (const int day = news->quote.GetInt(field::TradingDate); day != kNoInt)
            symbol.tradingDate = CTime(day).GetDate();
    }
    // Stored in the quote itself, so this runs once until the quote is cleared or the feed names
    // the day.
    if (!symbol.quote.IsEmpty() && !symbol.quote.Has(field::TradingDate)) {
        const int date = days_[symbol.facts->exchange];
        symbol.tradingDate = date ? date : CTime::GetCurrentTime().GetDate(); // some feeds do not know it
        const auto time = static_cast<int>(CTime::FromDate(symbol.tradingDate).GetTime());
        symbol.quote.Set({field::TradingDate, time});
    }
    for (LiveSymbol::Series& series : symbol.wanted_) {
        if (series.news.GetCount() == 0 && !series.replaces) continue;
        auto own = std::ranges::find(symbol.series, series.kind, &std::pair<int, Ticks>::first);
        if (own == symbol.series.end()) own = symbol.series.emplace(own, series.kind, Ticks());
        if (std::exchange(series.replaces, false)) own->second.Clear();
        own->second.Append(series.news);
        series.news.Clear();
    }
}

void CMarket::Refresh(LiveSymbol& symbol)
{
    // The marks stay: a notification already queued still arrives, and Fetch then names the
    // changes although their data has been taken over.
    const std::scoped_lock guard(lock_);
    TakeOver(symbol);
}

RvNotify CMarket::Fetch(int id)
{
    Announcement announcement = announcer_.Take(id);
    RvNotify& notify = announcement.notify;
    const std::scoped_lock guard(lock_);
    // The facts of symbols that nobody wants are announced by these two codes, without a symbol
    // attached, so they are taken over here.
    if (notify.code == RvCode::ExchChange) {
        for (const auto& [name, symbol] : symbols_) {
            if (symbol->news_ && symbol->news_->facts) TakeOver(*symbol);
        }
    } else if (notify.code == RvCode::ExchSymbolChange) {
        const auto known = symbols_.find(notify.GetSymbol());
        if (known != symbols_.end()) TakeOver(*known->second);
    }
    if (!announcement.symbol) return notify;

    LiveSymbol& symbol = *announcement.symbol;
    TakeOver(symbol);
    notify.SetText(0, 20, announcement.isForReadID ? symbol.GetReadID() : symbol.GetID());
    if (notify.code == RvCode::SymbolTickListChange) {
        // Cleared under the same lock as the taking over, so a list that comes afterwards is
        // announced again.
        std::erase(symbol.marks_.postedLists, announcement.kind);
        symbol.changes = {.kinds = {announcement.kind}};
        notify.SetShort(20, announcement.kind).SetInt(28, symbol.GetTicks(announcement.kind).GetCount());
        return notify;
    }
    // The notification for the other id has no mark of its own. It leaves the marks alone and uses
    // the changes that the first one of the pair left.
    if (!announcement.isForReadID) {
        symbol.marks_.posted &= ~GetBit(notify.code);
        symbol.changes = {.quote = true};
        // Only SymbolTick empties the marks; after a SymbolChange they still wait for the
        // SymbolTick that was added with it.
        if (notify.code == RvCode::SymbolTick)
            symbol.changes = {std::exchange(symbol.marks_.quote, false), std::exchange(symbol.marks_.kinds, {})};
        // Volume by price is made of the trades.
        if (std::ranges::find(symbol.changes.kinds, tick::Trades) != symbol.changes.kinds.end())
            symbol.changes.kinds.push_back(tick::PriceVolumes);
    }
    if (notify.code == RvCode::SymbolTick) SetKinds(notify, symbol);
    return notify;
}

// In the order in which they give each other work.
bool CMarket::IsIdle() { return answers_.IsIdle() && subscriptions_.IsIdle() && announcer_.IsIdle(); }

void CMarket::SetKinds(RvNotify& notify, const Symbol& symbol)
{
    // Kinds beyond the room of the record are left out of it, but remain in symbol.changes.
    const auto count = std::min(static_cast<int>(std::ssize(symbol.changes.kinds)), RvNotify::kMostKinds);
    notify.SetInt(20, count);
    for (int i = 0; i < count; ++i) {
        const int kind = symbol.changes.kinds[i];
        // The kinds stand one after another from byte 24, but each count has a place fixed by its
        // kind: kind 1 at 76, kind 3 at 84.
        notify.SetShort(24 + 2 * i, kind).SetInt(76 + 4 * GetPlaceOfKind(kind), symbol.GetTicks(kind).GetCount());
    }
}
