// Where the data comes from, and who wants which.
#include "RvProxy/Market.h"

#include "RvProxy/inside/RawTickSource.h"

namespace
{
// Mode 0 is pushed and mode 2 pulls; other modes are told as a stream.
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
} // namespace

// Null when nobody wants the kind. The pointer leads into wanted_, so it holds under lock_ and
// until an entry is added or erased.
LiveSymbol::Series* LiveSymbol::FindWanted(int kind)
{
    const auto wanted = std::ranges::find(wanted_, kind, &Series::kind);
    return wanted != wanted_.end() ? &*wanted : nullptr;
}

CMarket::CMarket()
{
    subscriptions_.Start();
    answers_.Start();
}

CMarket& CMarket::Get()
{
    static CMarket market;
    return market;
}

// --- The connection

std::shared_ptr<IFeed> CMarket::GetFeed() const
{
    // The caller gets a share of its own, so the feed outlives a call even when SetFeed replaces
    // it meanwhile, and lock_ need not be held during that call.
    const std::scoped_lock guard(lock_);
    return feed_;
}

void CMarket::SetFeed(std::shared_ptr<IFeed> feed)
{
    // Must reach the old feed, so it comes before the exchange. It also takes lock_ itself, which
    // this thread may not hold already.
    Disconnect();
    const std::scoped_lock guard(lock_);
    feed_ = std::move(feed);
}

bool CMarket::Connect(const FeedLogin& login)
{
    const std::shared_ptr<IFeed> feed = GetFeed();
    if (!feed) return false;
    {
        // Set before the feed is called, since OnState needs dataMode_ to choose the status. The
        // guard ends first because OnState takes lock_ too.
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
    // With isConnected_ false, IsOpen turns down each symbol, so ChangeUse and Subscribe gather
    // nothing more for the feed.
    const auto close = [this] {
        const std::scoped_lock guard(lock_);
        isConnected_ = false;
    };
    close(); // nobody asks it for anything more
    subscriptions_.Clear();
    answers_.Clear();
    feed->Disconnect();
    close(); // it may have told a last Connected
    subscriptions_.Finish();
    answers_.Finish();
}

void CMarket::Forget()
{
    // The wishes in alertLists_ outlast this; Subscribe(0) asks for them again after the next
    // connection.
    Disconnect();
    archive_.Clear();
    const std::scoped_lock guard(lock_);
    open_.clear();
    symbols_.clear();
    tradeIDs_.clear();
    exchanges_.clear();
    days_.clear();
    // Readers may still hold the former tables, so empty ones take their place instead of the old
    // ones being cleared under them.
    spreadRules_ = std::make_shared<std::vector<SpreadRule>>();
    groups_ = std::make_shared<std::vector<FeedGroup>>();
}

// A symbol whose news was thrown away must be told of again.
void CMarket::SetWindow(HWND window)
{
    announcer_.Stop();
    {
        const std::scoped_lock guard(lock_);
        // Tell holds back a code whose bit is set in posted. With the queue thrown away no Fetch
        // would clear that bit, and the symbol would stay silent.
        for (const auto& [id, symbol] : symbols_)
            symbol->marks_ = {};
    }
    if (window) announcer_.Start(window);
}

bool CMarket::IsConnected() const
{
    const std::scoped_lock guard(lock_);
    return isConnected_;
}

bool CMarket::IsAlive() const
{
    const std::scoped_lock guard(lock_);
    return isConnected_ && !isSilent_;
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
        // An exchange that is open already is not asked for twice. The guard ends before
        // Subscribe, which takes calls_ and then lock_.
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
            // Gathered before the exchange leaves open_, because IsOpen looks there and would
            // afterwards turn down all of these ids.
            if (symbol->facts->exchange == exchange && symbol->IsWanted() && IsOpen(*symbol)) ids.push_back(id);
        }
        open_.erase(exchange);
    }
    const std::shared_ptr<IFeed> feed = GetFeed();
    if (feed && !ids.empty()) feed->RemoveQuotes(ids);
}

// The last prices of an earlier customer, or of a right that has ended, would look alive.
void CMarket::EmptyClosed()
{
    const std::scoped_lock guard(lock_);
    for (const auto& [id, symbol] : symbols_)
        if (!open_.contains(symbol->facts->exchange)) BeginAnew(*symbol);
}

bool CMarket::IsClosed(const LiveSymbol& symbol) const
{
    const std::scoped_lock guard(lock_);
    // False without a connection or with no exchange open at all: then nothing sets this symbol
    // apart from the others.
    return isConnected_ && !open_.empty() && !open_.contains(symbol.facts->exchange);
}

void CMarket::AskAnew()
{
    // Posted, because OnState comes here on a thread of the feed, which must not wait for calls_.
    subscriptions_.Post([this] { Subscribe(0); });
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
    // Held from the gathering to the last request. Otherwise a Release in between could send its
    // RemoveQuotes first, and the AddQuotes from here would bring back a quote that nobody wants.
    const std::scoped_lock calls(calls_);
    const std::shared_ptr<IFeed> feed = GetFeed();
    {
        const std::scoped_lock guard(lock_);
        for (const auto& [id, symbol] : symbols_) {
            if ((exchange != 0 && symbol->facts->exchange != exchange) || !IsOpen(*symbol)) continue;
            if (symbol->IsWanted()) ids.push_back(id);
            for (LiveSymbol::Series& wanted : symbol->wanted_) {
                // The request below covers a gap that was waiting to be asked for, so a later gap
                // may be asked for anew.
                wanted.isAsked = false;
                // Goes on where the series stopped: with 120 entries received the feed is asked
                // from 120. After BeginAnew it is 0, the whole day.
                series.push_back({id, wanted.kind, wanted.received});
            }
        }
        for (const auto& [list, wanted] : alertLists_) {
            // Alert lists belong to no exchange, so they are asked for only when everything is.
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
        ++alertLists_[list];
        // The count is kept without a connection too; OnState has the list asked for once there is
        // one.
        if (!isConnected_) return;
    }
    GetFeed()->AddAlertList(list);
}

void CMarket::RemoveAlertList(const CString& list)
{
    const std::scoped_lock calls(calls_);
    {
        const std::scoped_lock guard(lock_);
        const auto known = alertLists_.find(list);
        // After two calls of AddAlertList the first removal leaves 1 and ends here; the second
        // reaches 0 and tells the feed. An unknown list changes nothing.
        if (known == alertLists_.end() || --known->second > 0) return;
        alertLists_.erase(known);
        if (!isConnected_) return;
    }
    GetFeed()->RemoveAlertList(list);
}

// Entries may repeat, and come late: those who listen sort them out. Without any the list's day begins.
void CMarket::OnAlerts(const CString& list, int first, const std::vector<AlertListItem>& items)
{
    {
        // The feed may still tell of a list that was just removed. The guard ends before the
        // listeners are called, so they may call the market themselves.
        const std::scoped_lock guard(lock_);
        if (!alertLists_.contains(list)) return;
    }
    callbacks_.OnAlerts(list, first, items);
}

// Needs lock_, for dataMode_.
void CMarket::TellState(FeedState state, const CString& detail)
{
    RvNotify notify(RvCode::SystemStatus);
    notify.SetInt(0, static_cast<int>(GetStatus(state, dataMode_))).SetText(4, 64, detail);
    announcer_.Add({.notify = notify}, Announcer::Haste::AtOnce);
}

// The server is heard again, over the line that has stood all the time.
void CMarket::EndSilence()
{
    // The flag falls even without a connection, but Connected is told only over a line that
    // stands.
    if (std::exchange(isSilent_, false) && isConnected_) TellState(FeedState::Connected);
}

void CMarket::OnState(FeedState state, const CString& detail)
{
    {
        const std::scoped_lock guard(lock_);
        // Connected sets it and Lost clears it; other states leave it. So NoResponse on a standing
        // line keeps IsConnected true while IsAlive turns false.
        isConnected_ = state == FeedState::Connected || (isConnected_ && state != FeedState::Lost);
        isSilent_ = state == FeedState::NoResponse;
        if (state == FeedState::Connected) // all quotes come anew
            for (const auto& [id, symbol] : symbols_)
                symbol->isCurrent_ = false;
        TellState(state, detail);
    }
    CRawTickSource::Get().OnConnection();
    if (state != FeedState::Connected) return;
    archive_.AskAgain();
    // This and the next call only post jobs, so the feed's thread waits for no answer here.
    AskAnew();
    Ask([this](IFeed& feed) { ReadTables(feed); });
}

// A clock that falls replays its day, and what was written after this moment is still to come.
void CMarket::OnClock(int date, int time)
{
    constexpr int kMinute = 100;
    bool hasFallen = false;
    {
        const std::scoped_lock guard(lock_);
        // The date is compared first: going from 235959 to 0 of the next day is no fall, an
        // earlier date is one at whatever time. The first clock meets 0 and 0, and cannot fall.
        hasFallen = std::pair(date, time + kMinute) < std::pair(clockDate_, clockTime_);
        summary_.lastTime = time;
        // A time that is merely repeated does not end the silence. Compared before clockTime_ is
        // overwritten.
        if (time != clockTime_) EndSilence();
        clockDate_ = date;
        clockTime_ = time;
    }
    CRawTickSource::Get().OnClock(date, time);
    if (!hasFallen) return;
    archive_.ReloadNews({});
    announcer_.Add({.notify = RvNotify(RvCode::NewsProviderChange)});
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
    // Keeps the feed's calls in the order of the counts: a Want and a Release on two threads
    // cannot reach it the wrong way round.
    const std::scoped_lock calls(calls_);
    {
        const std::scoped_lock guard(lock_);
        for (const SymbolPtr& symbol : symbols) {
            // users_ and loads_ count together: a Load of a symbol that a window wants already
            // asks nothing, and its Unload removes nothing.
            const bool wasWanted = symbol->IsWanted();
            (*symbol).*count += change;
            // Falls with the last wish, so the next one waits for a fresh quote and does not count
            // the old one as loaded.
            symbol->isCurrent_ &= symbol->IsWanted();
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
    // News that came while only Load wanted the symbol was not announced, so it is fetched here.
    for (const SymbolPtr& symbol : symbols)
        Refresh(*symbol);
}

void CMarket::Release(const std::vector<SymbolPtr>& symbols) { ChangeUse(symbols, &LiveSymbol::users_, -1); }
void CMarket::Load(const std::vector<SymbolPtr>& symbols) { ChangeUse(symbols, &LiveSymbol::loads_, 1); }
void CMarket::Unload(const std::vector<SymbolPtr>& symbols) { ChangeUse(symbols, &LiveSymbol::loads_, -1); }

int CMarket::CountLoaded(const std::vector<SymbolPtr>& symbols) const
{
    const std::scoped_lock guard(lock_);
    return static_cast<int>(std::ranges::count_if(symbols, [](const SymbolPtr& symbol) { return symbol->isCurrent_; }));
}

void CMarket::WantTicks(const SymbolPtr& symbol, int kind)
{
    const std::scoped_lock calls(calls_);
    // Means that nothing is to be asked, as 0 is a real place to begin.
    int from = -1;
    {
        const std::scoped_lock guard(lock_);
        LiveSymbol::Series* series = symbol->FindWanted(kind);
        if (!series) series = &symbol->wanted_.emplace_back(LiveSymbol::Series{.kind = kind});
        // Only the first user asks. It finds received at 0, because ReleaseTicks erases the series
        // with its last user.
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
        // A kind that nobody wanted is passed over. The pointer must not be used after the erasing
        // below, which moves or destroys what it points to.
        if (!series || --series->users > 0) return;
        std::erase_if(symbol->wanted_, [kind](const auto& wanted) { return wanted.kind == kind; });
        std::erase_if(symbol->series, [kind](const auto& own) { return own.first == kind; });
        isOpen = IsOpen(*symbol);
    }
    if (isOpen) GetFeed()->RemoveTicks(symbol->GetID(), kind);
}
