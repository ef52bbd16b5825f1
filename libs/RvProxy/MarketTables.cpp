// What is known of symbols, exchanges, groups and price steps.
#include "RvProxy/Market.h"

namespace
{
// More changes than this are told as one change of the whole exchange.
constexpr int kMostSingleChanges = 100;

RvNotify MakeSymbolUpdate(const FeedSymbol& symbol, SymbolUpdate update)
{
    return RvNotify(RvCode::ExchSymbolChange)
        .SetInt(0, 1)
        .SetText(4, 19 + 1, symbol.id)
        .SetShort(196, symbol.exchange)
        .SetInt(200, static_cast<int>(update));
}
} // namespace

// What a break has cut short is read again with the next connection. A day that begins during the question is newer
// than the answer.
void CMarket::ReadTables(IFeed& feed)
{
    std::map<int, int> known;
    {
        const std::scoped_lock guard(lock_);
        known = days_;
    }
    std::vector<ExchangeInfo> exchanges = feed.GetExchanges();
    auto rules = std::make_shared<const std::vector<SpreadRule>>(feed.GetSpreadRules());
    auto groups = std::make_shared<const std::vector<FeedGroup>>(feed.GetGroups());
    if (exchanges.empty() && !IsConnected()) return;
    {
        const std::scoped_lock guard(lock_);
        for (ExchangeInfo& exchange : exchanges) {
            if (days_[exchange.id] == known[exchange.id]) BeginDay(exchange.id, exchange.tradingDate);
            exchange.tradingDate = days_[exchange.id];
        }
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
    if (symbols.empty() && !IsConnected()) return;
    std::vector<RvNotify> updates;
    const std::scoped_lock guard(lock_);
    SymbolMap<bool> listed;
    bool isOneBack = false;
    for (FeedSymbol& symbol : symbols) {
        listed.emplace(symbol.id, true);
        const auto known = symbols_.find(symbol.id);
        const bool isKnown = known != symbols_.end() && known->second->isListed_;
        if (isKnown && *known->second->GetNewestFacts() == symbol) continue;
        const auto facts = std::make_shared<const FeedSymbol>(std::move(symbol));
        updates.push_back(MakeSymbolUpdate(*facts, Store(facts)));
        isOneBack |= !isKnown && symbols_[facts->id]->IsWanted();
    }
    if (isOneBack) subscriptions_.Post([this, exchange] { Subscribe(exchange); });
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

// What the windows' thread reads stays as it is until that thread takes the new facts over. The feed has forgotten who
// wants a symbol that comes back: it must be asked again.
SymbolUpdate CMarket::Store(std::shared_ptr<const FeedSymbol> facts)
{
    if (!facts->tradeID.empty()) tradeIDs_.emplace(facts->exchange, facts->tradeID, facts->id);
    SymbolPtr& symbol = symbols_[facts->id];
    if (!symbol) {
        symbol = std::make_shared<LiveSymbol>();
        symbol->facts = std::move(facts);
        return SymbolUpdate::Added;
    }
    symbol->GetNews().facts = std::move(facts);
    if (std::exchange(symbol->isListed_, true)) return SymbolUpdate::Changed;
    symbol->isCurrent_ = false;
    return SymbolUpdate::Added;
}

void CMarket::OnSymbol(const FeedSymbol& symbol)
{
    const std::scoped_lock guard(lock_);
    const auto known = symbols_.find(symbol.id);
    if (known != symbols_.end() && known->second->isListed_ && *known->second->GetNewestFacts() == symbol) return;
    const SymbolUpdate update = Store(std::make_shared<const FeedSymbol>(symbol));
    announcer_.Add({.notify = MakeSymbolUpdate(symbol, update)});
    LiveSymbol& own = *symbols_[symbol.id];
    if (update == SymbolUpdate::Changed) Tell(own, RvCode::SymbolChange);
    else if (own.IsWanted()) subscriptions_.Post([this, exchange = symbol.exchange] { Subscribe(exchange); });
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
void CMarket::OnHtmlDataChanged(const CString& first, const CString& second)
{
    archive_.OnHtmlDataChanged(first, second);
}
void CMarket::OnNews(const NewsHeadlineRec& headline) { archive_.OnNews(headline); }
void CMarket::OnMessage(MsgEvent kind, std::string_view bytes) { callbacks_.OnMessage(kind, bytes); }

void CMarket::OnWarning(int kind, int amount, bool isRaised)
{
    RvNotify notify(RvCode::WarningMsg);
    notify.SetShort(0, kind).SetInt(4, amount).SetShort(8, isRaised);
    announcer_.Add({.notify = notify}, Announcer::Haste::AtOnce);
}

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
    const Symbol& live = *known->second;
    auto copy =
        std::make_unique<Symbol>(Symbol{.facts = live.facts, .quote = live.quote, .tradingDate = live.tradingDate});
    if (const LiveSymbol::News* const news = known->second->news_.get()) {
        if (news->beginsAnew) copy->quote.Clear();
        copy->quote.Set(news->quote);
    }
    return copy;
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
    const std::tuple wanted(exchange, CString(tradeID), CString());
    for (auto next = tradeIDs_.lower_bound(wanted); next != tradeIDs_.end(); ++next) {
        const auto& [place, name, id] = *next;
        if (place != exchange || name != tradeID) break;
        const LiveSymbol& symbol = *symbols_.find(id)->second;
        if (symbol.isListed_ && symbol.GetNewestFacts()->tradeID == tradeID) return id;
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
