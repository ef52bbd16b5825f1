#include "RvProxy/Market.h"

#include "RvProxy/inside/Checks.h"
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

// More changes than this are told as one change of the whole exchange.
constexpr int kMostSingleChanges = 100;

RvStatus GetStatus(FeedState state, int dataMode)
{
    constexpr int kPulling = 2;
    const bool isPushed = dataMode == 0;
    switch (state) {
    case FeedState::Connected:
        if (dataMode == kPulling) return RvStatus::PullConnected;
        return isPushed ? RvStatus::PushConnected : RvStatus::StreamConnected;
    case FeedState::Lost:
        if (dataMode == kPulling) return RvStatus::PullLost;
        return isPushed ? RvStatus::PushLost : RvStatus::StreamLost;
    case FeedState::Failed: return isPushed ? RvStatus::PushFailed : RvStatus::StreamFailed;
    case FeedState::NoResponse: return RvStatus::NoResponse;
    case FeedState::UseOtherServer: return RvStatus::UseOtherServer;
    }
    return RvStatus::PushFailed;
}

bool AddOnce(std::vector<int>& kinds, int kind)
{
    if (std::ranges::find(kinds, kind) != kinds.end()) return false;
    kinds.push_back(kind);
    return true;
}

constexpr std::uint64_t GetBit(RvCode code) { return std::uint64_t{1} << static_cast<int>(code); }

RvNotify MakeSymbolUpdate(const FeedSymbol& symbol, SymbolUpdate update)
{
    return RvNotify(RvCode::ExchSymbolChange)
        .SetInt(0, 1)
        .SetText(4, 19 + 1, symbol.id)
        .SetShort(196, symbol.exchange)
        .SetInt(200, static_cast<int>(update));
}
} // namespace

LiveSymbol::Series* LiveSymbol::FindWanted(int kind)
{
    const auto wanted = std::ranges::find(wanted_, kind, &Series::kind);
    return wanted != wanted_.end() ? &*wanted : nullptr;
}

CMarket& CMarket::Get()
{
    static CMarket market;
    return market;
}

// --- The connection

std::shared_ptr<IFeed> CMarket::GetFeed() const
{
    const std::scoped_lock guard(lock_);
    return feed_;
}

void CMarket::SetFeed(std::shared_ptr<IFeed> feed)
{
    Disconnect();
    const std::scoped_lock guard(lock_);
    feed_ = std::move(feed);
}

bool CMarket::Connect(const FeedLogin& login)
{
    const std::shared_ptr<IFeed> feed = GetFeed();
    if (!feed) return false;
    {
        const std::scoped_lock guard(lock_);
        dataMode_ = login.dataMode;
        summary_ = {};
        loggedFaults_.clear();
    }
    feed->Connect(login, *this);
    return true;
}

void CMarket::Disconnect()
{
    const std::shared_ptr<IFeed> feed = GetFeed();
    if (!feed) return;
    subscriptions_.Clear();
    answers_.Clear();
    feed->Disconnect();
    subscriptions_.Finish();
    answers_.Finish();
    const std::scoped_lock guard(lock_);
    isConnected_ = false;
}

void CMarket::Forget()
{
    Disconnect();
    archive_.Clear();
    const std::scoped_lock guard(lock_);
    open_.clear();
    symbols_.clear();
    exchanges_.clear();
    days_.clear();
    spreadRules_ = std::make_shared<std::vector<SpreadRule>>();
    groups_ = std::make_shared<std::vector<FeedGroup>>();
}

bool CMarket::IsConnected() const
{
    const std::scoped_lock guard(lock_);
    return isConnected_;
}

FrameSummary CMarket::GetSummary() const
{
    const std::scoped_lock guard(lock_);
    return summary_;
}

void CMarket::AddExchange(int exchange)
{
    {
        const std::scoped_lock guard(lock_);
        if (!open_.insert(exchange).second) return;
    }
    Subscribe(exchange);
}

void CMarket::RemoveExchange(int exchange)
{
    std::vector<CString> ids;
    const std::scoped_lock calls(calls_);
    {
        const std::scoped_lock guard(lock_);
        for (const auto& [id, symbol] : symbols_) {
            if (symbol->facts->exchange == exchange && symbol->IsWanted() && IsOpen(*symbol)) ids.push_back(id);
        }
        open_.erase(exchange);
    }
    const std::shared_ptr<IFeed> feed = GetFeed();
    if (feed && !ids.empty()) feed->RemoveQuotes(ids);
}

// Asks the feed for all that is wanted of an exchange.
void CMarket::Subscribe(int exchange)
{
    struct Wanted {
        CString id;
        int kind;
        int from;
    };
    std::vector<CString> ids;
    std::vector<Wanted> series;
    std::vector<CString> lists;
    const std::scoped_lock calls(calls_);
    const std::shared_ptr<IFeed> feed = GetFeed();
    {
        const std::scoped_lock guard(lock_);
        for (const auto& [id, symbol] : symbols_) {
            if ((exchange != 0 && symbol->facts->exchange != exchange) || !IsOpen(*symbol)) continue;
            if (symbol->IsWanted()) ids.push_back(id);
            for (LiveSymbol::Series& wanted : symbol->wanted_) {
                wanted.isAsked = false;
                series.push_back({id, wanted.kind, wanted.received});
            }
        }
        for (const auto& [list, wanted] : alertLists_) {
            if (exchange == 0 && isConnected_) lists.push_back(list);
        }
    }
    if (feed && !ids.empty()) feed->AddQuotes(ids);
    for (const Wanted& wanted : series)
        feed->AddTicks(wanted.id, wanted.kind, wanted.from);
    for (const CString& list : lists)
        feed->AddAlertList(list);
}

void CMarket::AddAlertList(const CString& list)
{
    const std::scoped_lock calls(calls_);
    {
        const std::scoped_lock guard(lock_);
        if (alertLists_[list].users++ > 0 || !isConnected_) return;
    }
    GetFeed()->AddAlertList(list);
}

void CMarket::RemoveAlertList(const CString& list)
{
    const std::scoped_lock calls(calls_);
    {
        const std::scoped_lock guard(lock_);
        const auto known = alertLists_.find(list);
        if (known == alertLists_.end() || --known->second.users > 0) return;
        alertLists_.erase(known);
        if (!isConnected_) return;
    }
    GetFeed()->RemoveAlertList(list);
}

// After a new connection the feed tells the items of the day again.
void CMarket::OnAlerts(const CString& list, int first, const std::vector<AlertListItem>& items)
{
    int known = 0;
    {
        const std::scoped_lock guard(lock_);
        const auto wanted = alertLists_.find(list);
        if (wanted == alertLists_.end()) return;
        const int last = first + static_cast<int>(std::ssize(items)) - 1;
        known = std::max(wanted->second.received - first + 1, 0);
        if (wanted->second.received >= last) return;
        wanted->second.received = last;
    }
    callbacks_.OnAlerts(list, first + known, {items.begin() + known, items.end()});
}

void CMarket::OnState(FeedState state, const CString& detail)
{
    {
        const std::scoped_lock guard(lock_);
        isConnected_ = state == FeedState::Connected || (isConnected_ && state != FeedState::Lost);
        const RvStatus status = GetStatus(state, dataMode_);
        RvNotify notify(RvCode::SystemStatus);
        notify.SetInt(0, static_cast<int>(status)).SetText(4, 64, detail);
        announcer_.Add({.notify = notify}, Announcer::Haste::AtOnce);
    }
    if (state != FeedState::Connected) return;
    archive_.AskAgain();
    subscriptions_.Add([this] { Subscribe(0); });
    Ask([this](IFeed& feed) { ReadTables(feed); });
}

void CMarket::OnClock(int date, int time)
{
    {
        const std::scoped_lock guard(lock_);
        summary_.lastTime = time;
        clockDate_ = date;
        clockTime_ = time;
    }
    callbacks_.OnClock(date, time);
}

// --- Tables

void CMarket::ReadTables(IFeed& feed)
{
    std::vector<ExchangeInfo> exchanges = feed.GetExchanges();
    auto rules = std::make_shared<const std::vector<SpreadRule>>(feed.GetSpreadRules());
    auto groups = std::make_shared<const std::vector<FeedGroup>>(feed.GetGroups());
    for (const ExchangeInfo& exchange : exchanges)
        OnTradingDay(exchange.id, exchange.tradingDate);
    {
        const std::scoped_lock guard(lock_);
        exchanges_ = exchanges;
        if (*rules != *spreadRules_) {
            spreadRules_ = rules;
            announcer_.Add({.notify = RvNotify(RvCode::SpreadTableChange)});
        }
        if (*groups != *groups_) {
            std::set<int> types;
            for (const FeedGroup& group : *groups)
                types.insert(group.info.id);
            groups_ = groups;
            for (const int type : types)
                announcer_.Add({.notify = RvNotify(RvCode::GroupTypeChange).SetShort(0, type)});
        }
    }
    for (const ExchangeInfo& exchange : exchanges)
        ReadSymbols(feed, exchange.id);
}

void CMarket::ReadSymbols(IFeed& feed, int exchange)
{
    std::vector<FeedSymbol> symbols = feed.GetSymbols(exchange);
    std::vector<RvNotify> updates;
    const std::scoped_lock guard(lock_);
    SymbolMap<bool> listed;
    for (FeedSymbol& symbol : symbols) {
        listed.emplace(symbol.id, true);
        const auto known = symbols_.find(symbol.id);
        const bool isKnown = known != symbols_.end() && known->second->isListed_;
        if (isKnown && *known->second->GetNewestFacts() == symbol) continue;
        const auto facts = std::make_shared<const FeedSymbol>(std::move(symbol));
        updates.push_back(MakeSymbolUpdate(*facts, Store(facts)));
    }
    for (const auto& [id, symbol] : symbols_) {
        if (symbol->facts->exchange != exchange || !symbol->isListed_ || listed.contains(id)) continue;
        symbol->isListed_ = false;
        updates.push_back(MakeSymbolUpdate(*symbol->facts, SymbolUpdate::Removed));
    }

    const auto tell = [&](RvCode code) { announcer_.Add({.notify = RvNotify(code).SetShort(0, exchange)}); };
    if (std::ssize(updates) > kMostSingleChanges) return tell(RvCode::ExchChange);
    if (updates.size() > 1) tell(RvCode::ExchChangeStart);
    for (const RvNotify& update : updates)
        announcer_.Add({.notify = update});
    if (updates.size() > 1) tell(RvCode::ExchChangeEnd);
}

// What the windows' thread reads stays as it is until that thread takes the new facts over.
SymbolUpdate CMarket::Store(std::shared_ptr<const FeedSymbol> facts)
{
    SymbolPtr& symbol = symbols_[facts->id];
    if (!symbol) {
        symbol = std::make_shared<LiveSymbol>();
        symbol->facts = std::move(facts);
        return SymbolUpdate::Added;
    }
    symbol->GetNews().facts = std::move(facts);
    return std::exchange(symbol->isListed_, true) ? SymbolUpdate::Changed : SymbolUpdate::Added;
}

void CMarket::OnSymbol(const FeedSymbol& symbol)
{
    const std::scoped_lock guard(lock_);
    const auto known = symbols_.find(symbol.id);
    if (known != symbols_.end() && known->second->isListed_ && *known->second->GetNewestFacts() == symbol) return;
    const SymbolUpdate update = Store(std::make_shared<const FeedSymbol>(symbol));
    announcer_.Add({.notify = MakeSymbolUpdate(symbol, update)});
    if (update == SymbolUpdate::Changed) Tell(*symbols_[symbol.id], RvCode::SymbolChange);
}

void CMarket::OnSymbolRemoved(const CString& id)
{
    const std::scoped_lock guard(lock_);
    const auto known = symbols_.find(id);
    if (known == symbols_.end() || !std::exchange(known->second->isListed_, false)) return;
    announcer_.Add({.notify = MakeSymbolUpdate(*known->second->facts, SymbolUpdate::Removed)});
}

void CMarket::OnSymbolsChanged(int exchange)
{
    Ask([this, exchange](IFeed& feed) { ReadSymbols(feed, exchange); });
}

void CMarket::OnGroupsChanged(int)
{
    Ask([this](IFeed& feed) { ReadTables(feed); });
}

void CMarket::OnInfoSetChanged(int set) { archive_.OnInfoSetChanged(set); }
void CMarket::OnDataSetChanged(const CString& id, int set) { archive_.OnDataSetChanged(id, set); }
void CMarket::OnFixPageChanged(const CString& id, int page) { archive_.OnFixPageChanged(id, page); }
void CMarket::OnNews(const NewsHeadlineRec& headline) { archive_.OnNews(headline); }
void CMarket::OnMessage(const CString& xml) { callbacks_.OnMessage(xml); }

void CMarket::OnSession(SessionEvent event)
{
    if (event == SessionEvent::LoggedInElsewhere) {
        announcer_.Add({.notify = RvNotify(RvCode::DiffSession)}, Announcer::Haste::AtOnce);
        return;
    }
    const std::scoped_lock guard(lock_);
    RvNotify notify(RvCode::Relogin);
    notify.SetText(0, 9, Format("%08d", clockDate_)).SetText(9, 7, Format("%06d", clockTime_));
    announcer_.Add({.notify = notify}, Announcer::Haste::AtOnce);
}

SymbolPtr CMarket::Find(std::string_view id) const
{
    const std::scoped_lock guard(lock_);
    const auto known = symbols_.find(id);
    return known != symbols_.end() && known->second->isListed_ ? known->second : nullptr;
}

std::unique_ptr<Symbol> CMarket::Copy(std::string_view id) const
{
    const std::scoped_lock guard(lock_);
    const auto known = symbols_.find(id);
    if (known == symbols_.end() || !known->second->isListed_) return nullptr;
    return std::make_unique<Symbol>(*known->second);
}

std::shared_ptr<const FeedSymbol> CMarket::GetFacts(std::string_view id) const
{
    const std::scoped_lock guard(lock_);
    const auto known = symbols_.find(id);
    return known != symbols_.end() && known->second->isListed_ ? known->second->GetNewestFacts() : nullptr;
}

CString CMarket::FindTradeID(int exchange, std::string_view tradeID) const
{
    const std::scoped_lock guard(lock_);
    for (const auto& [id, symbol] : symbols_) {
        const FeedSymbol& facts = *symbol->facts;
        if (facts.exchange == exchange && symbol->isListed_ && facts.tradeID == tradeID) return facts.id;
    }
    return "";
}

std::vector<std::shared_ptr<const FeedSymbol>> CMarket::GetAllFacts(int exchange) const
{
    std::vector<std::shared_ptr<const FeedSymbol>> all;
    const std::scoped_lock guard(lock_);
    for (const auto& [id, symbol] : symbols_) {
        if (symbol->isListed_ && symbol->facts->exchange == exchange) all.push_back(symbol->GetNewestFacts());
    }
    std::ranges::sort(all, {}, [](const auto& facts) -> const CString& { return facts->id; });
    return all;
}

std::vector<ExchangeInfo> CMarket::GetExchanges() const
{
    const std::scoped_lock guard(lock_);
    return exchanges_;
}

std::shared_ptr<const std::vector<SpreadRule>> CMarket::GetSpreadRules() const
{
    const std::scoped_lock guard(lock_);
    return spreadRules_;
}

std::shared_ptr<const std::vector<FeedGroup>> CMarket::GetGroups() const
{
    const std::scoped_lock guard(lock_);
    return groups_;
}

// --- What is wanted

bool CMarket::IsOpen(const LiveSymbol& symbol) const
{
    return feed_ && isConnected_ && open_.contains(symbol.facts->exchange);
}

// The feed is asked once, whoever wants the quote.
void CMarket::ChangeUse(const std::vector<SymbolPtr>& symbols, int LiveSymbol::*count, int change)
{
    std::vector<CString> ids;
    const std::scoped_lock calls(calls_);
    {
        const std::scoped_lock guard(lock_);
        for (const SymbolPtr& symbol : symbols) {
            const bool wasWanted = symbol->IsWanted();
            (*symbol).*count += change;
            if (symbol->IsWanted() != wasWanted && IsOpen(*symbol)) ids.push_back(symbol->GetID());
        }
    }
    if (ids.empty()) return;
    if (change > 0) GetFeed()->AddQuotes(ids);
    else GetFeed()->RemoveQuotes(ids);
}

void CMarket::Want(const std::vector<SymbolPtr>& symbols)
{
    ChangeUse(symbols, &LiveSymbol::users_, 1);
    for (const SymbolPtr& symbol : symbols)
        Refresh(*symbol);
}

void CMarket::Release(const std::vector<SymbolPtr>& symbols) { ChangeUse(symbols, &LiveSymbol::users_, -1); }
void CMarket::Load(const std::vector<SymbolPtr>& symbols) { ChangeUse(symbols, &LiveSymbol::loads_, 1); }
void CMarket::Unload(const std::vector<SymbolPtr>& symbols) { ChangeUse(symbols, &LiveSymbol::loads_, -1); }

int CMarket::CountLoaded(const std::vector<SymbolPtr>& symbols) const
{
    const std::scoped_lock guard(lock_);
    const auto isLoaded = [](const SymbolPtr& symbol) {
        return !symbol->quote.IsEmpty() || (symbol->news_ && !symbol->news_->quote.IsEmpty());
    };
    return static_cast<int>(std::ranges::count_if(symbols, isLoaded));
}

void CMarket::WantTicks(const SymbolPtr& symbol, int kind)
{
    const std::scoped_lock calls(calls_);
    int from = -1;
    {
        const std::scoped_lock guard(lock_);
        LiveSymbol::Series* series = symbol->FindWanted(kind);
        if (!series) series = &symbol->wanted_.emplace_back(LiveSymbol::Series{.kind = kind});
        if (series->users++ == 0 && IsOpen(*symbol)) from = series->received;
    }
    if (from >= 0) GetFeed()->AddTicks(symbol->GetID(), kind, from);
    Refresh(*symbol);
}

void CMarket::ReleaseTicks(const SymbolPtr& symbol, int kind)
{
    const std::scoped_lock calls(calls_);
    bool isOpen = false;
    {
        const std::scoped_lock guard(lock_);
        LiveSymbol::Series* series = symbol->FindWanted(kind);
        if (!series || --series->users > 0) return;
        std::erase_if(symbol->wanted_, [kind](const auto& wanted) { return wanted.kind == kind; });
        std::erase_if(symbol->series, [kind](const auto& own) { return own.first == kind; });
        isOpen = IsOpen(*symbol);
    }
    if (isOpen) GetFeed()->RemoveTicks(symbol->GetID(), kind);
}

// --- What the feed tells of symbols

LiveSymbol* CMarket::FindWanted(const CString& id)
{
    const auto known = symbols_.find(id);
    return known != symbols_.end() && known->second->IsWanted() ? known->second.get() : nullptr;
}

void CMarket::Count(int values)
{
    constexpr int kBytesOfValue = 6;
    ++summary_.frames;
    summary_.bytes += values * kBytesOfValue;
}

void CMarket::Drop(const FeedSymbol& symbol, const char* fault)
{
    ++summary_.errors;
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
    if (!IsValidDate(date) || std::exchange(days_[exchange], date) == date) return;
    for (const auto& [id, symbol] : symbols_) {
        if (symbol->facts->exchange != exchange) continue;
        BeginDay(*symbol, date);
        if (const auto list = alertLists_.find(id); list != alertLists_.end()) list->second.received = 0;
    }
    subscriptions_.Add([this, exchange] { Subscribe(exchange); });
    archive_.BeginDay();
}

void CMarket::BeginDay(LiveSymbol& symbol, int date)
{
    if (symbol.quote.IsEmpty() && symbol.series.empty() && !symbol.news_) return;
    LiveSymbol::News& news = symbol.GetNews();
    news.quote.Clear();
    news.newDay = date;
    for (LiveSymbol::Series& series : symbol.wanted_)
        series = {.kind = series.kind, .users = series.users};
    symbol.marks_.kinds.clear();
    Tell(symbol, RvCode::Sunrise);
}

void CMarket::OnQuote(const CString& id, const Fields& changed)
{
    const std::scoped_lock guard(lock_);
    Count(changed.GetCount());
    LiveSymbol* const symbol = FindWanted(id);
    if (!symbol) return;
    if (const char* fault = FindFault(*symbol->facts, changed)) return Drop(*symbol->facts, fault);

    static const Fields none;
    LiveSymbol::News& news = symbol->GetNews();
    const Fields& known = news.newDay ? none : symbol->quote;
    const auto newest = [&](int field) {
        return news.quote.Has(field) ? news.quote.GetInt(field) : known.GetInt(field);
    };
    const bool isFirst = known.IsEmpty() && news.quote.IsEmpty();
    const int priceBefore = newest(field::Price);
    const bool hasAttributes = std::ranges::any_of(
        kAttributes, [&](int field) { return changed.Has(field) && changed.GetInt(field) != newest(field); });
    if (!news.quote.SetNews(changed, known)) return;

    if (priceBefore != kNoInt && newest(field::Price) != priceBefore && !changed.Has(field::PriceBefore))
        news.quote.Set({field::PriceBefore, priceBefore});
    symbol->marks_.quote = true;
    const auto haste = isFirst ? Announcer::Haste::AtOnce : Announcer::Haste::Usual;
    if (hasAttributes) Tell(*symbol, RvCode::SymbolChange, 0, haste);
    Tell(*symbol, RvCode::SymbolTick, 0, haste);
}

void CMarket::OnTicks(const CString& id, int kind, int first, const Ticks& entries)
{
    const std::scoped_lock guard(lock_);
    Count(entries.GetCount());
    LiveSymbol* const symbol = FindWanted(id);
    LiveSymbol::Series* const series = symbol ? symbol->FindWanted(kind) : nullptr;
    if (!series || series->received >= first + entries.GetCount()) return;
    if (first > series->received) {
        if (std::exchange(series->isAsked, true)) return;
        return subscriptions_.Add([this, id, kind] { AskAgain(id, kind); });
    }

    const bool isFirst = series->received == 0;
    bool isNews = false;
    for (int i = series->received - first; i < entries.GetCount(); ++i) {
        const char* fault = FindFault(*symbol->facts, kind, entries, i);
        const int time = fault ? 0 : GetPlaceInDay(*symbol->facts, entries.GetInt(i, field::Time));
        if (!fault && time < series->lastTime) fault = "entry out of order";
        if (fault) {
            Drop(*symbol->facts, fault);
            continue;
        }
        series->lastTime = time;
        series->news.Append(entries, i, i + 1);
        isNews = true;
    }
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
        const std::scoped_lock guard(lock_);
        LiveSymbol* const symbol = FindWanted(id);
        LiveSymbol::Series* const series = symbol ? symbol->FindWanted(kind) : nullptr;
        if (!series || !IsOpen(*symbol)) return;
        from = series->received;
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
    series->replaces = true;
    series->received = entries.GetCount();
    series->lastTime = -1;
    Tell(*symbol, RvCode::SymbolTickListChange, kind);
}

// --- What the windows' thread sees

// Each kind of news waits once for each symbol; what comes until it is fetched joins it.
void CMarket::Tell(LiveSymbol& symbol, RvCode code, int kind, Announcer::Haste haste)
{
    if (symbol.users_ == 0) return;
    if (code == RvCode::SymbolTickListChange) {
        if (!AddOnce(symbol.marks_.postedLists, kind)) return;
    } else {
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
    if (const std::unique_ptr<LiveSymbol::News> news = std::move(symbol.news_)) {
        if (news->facts) symbol.facts = news->facts;
        if (news->newDay) {
            symbol.quote.Clear();
            symbol.series.clear();
        }
        if (symbol.quote.IsEmpty()) symbol.quote = news->quote; // takes no more room than it needs
        else symbol.quote.Set(news->quote);
    }
    if (!symbol.quote.IsEmpty() && !symbol.quote.Has(field::TradingDate)) {
        symbol.tradingDate = days_[symbol.facts->exchange];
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
    const std::scoped_lock guard(lock_);
    TakeOver(symbol);
}

RvNotify CMarket::Fetch(int id)
{
    Announcement announcement = announcer_.Take(id);
    RvNotify& notify = announcement.notify;
    const std::scoped_lock guard(lock_);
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
        std::erase(symbol.marks_.postedLists, announcement.kind);
        symbol.changes = {.kinds = {announcement.kind}};
        notify.SetShort(20, announcement.kind).SetInt(28, symbol.GetTicks(announcement.kind).GetCount());
        return notify;
    }
    if (!announcement.isForReadID) {
        symbol.marks_.posted &= ~GetBit(notify.code);
        symbol.changes = {.quote = true};
        if (notify.code == RvCode::SymbolTick)
            symbol.changes = {std::exchange(symbol.marks_.quote, false), std::exchange(symbol.marks_.kinds, {})};
        // Volume by price is made of the trades.
        if (std::ranges::find(symbol.changes.kinds, tick::Trades) != symbol.changes.kinds.end())
            symbol.changes.kinds.push_back(tick::PriceVolumes);
    }
    if (notify.code == RvCode::SymbolTick) SetKinds(notify, symbol);
    return notify;
}

bool CMarket::IsIdle() { return subscriptions_.IsIdle() && answers_.IsIdle() && announcer_.IsIdle(); }

void CMarket::SetKinds(RvNotify& notify, const Symbol& symbol)
{
    const auto count = std::min(static_cast<int>(std::ssize(symbol.changes.kinds)), RvNotify::kMostKinds);
    notify.SetInt(20, count);
    for (int i = 0; i < count; ++i) {
        const int kind = symbol.changes.kinds[i];
        notify.SetShort(24 + 2 * i, kind).SetInt(76 + 4 * GetPlaceOfKind(kind), symbol.GetTicks(kind).GetCount());
    }
}
