/*
 * Plays the feed's side of the market from memory. SetQuote and AddTrade store what a test tells
 * and pass it to the receiver if the symbol is subscribed and the line stands; AddQuotes and
 * AddTicks subscribe and deliver what was stored before. lock_ guards the stored data, the
 * subscriptions and the counters. It is released before each call to the receiver, which may call
 * back into the feed, and a std::mutex cannot be locked twice by one thread.
 */
#include "RvProxy/testing/TestFeed.h"

static std::vector<KYHistData> GetSince(std::vector<KYHistData> bars, int day)
{
    // bars is a copy, so the feed's own list stays whole for the next question.
    std::erase_if(bars, [day](const KYHistData& bar) { return bar.tradeDate < day; });
    return bars;
}

FeedSymbol MakeStock(const CString& id, const CString& name)
{
    return {.id = id,
            .name = name,
            .exchange = kExchTW,
            .type = kTypeStock,
            .tradeTimes = {9001330, -1, -1, -1},
            .facts = {{field::LotSize, 1000}, {field::VolumeUnit, 1}}};
}

void TestFeed::SetQuote(const CString& id, const Fields& changed)
{
    {
        const std::scoped_lock guard(lock_);
        quotes_[id].Set(changed);
        // The change is stored by now, so a later AddQuotes delivers it. The receiver gets just
        // the changed fields, not the whole quote.
        if (isLost_ || !quoted_.contains(id)) return;
    }
    receiver_->OnQuote(id, changed);
}

void TestFeed::AddTrade(const CString& id, int time, int price, int volume)
{
    Ticks trade;
    int first = 0;
    {
        const std::scoped_lock guard(lock_);
        Ticks& trades = trades_[id];
        first = trades.GetCount();
        // TotalVolume runs on from the trade before: after a total of 5, a volume of 3 gives 8.
        // The day's first trade starts from 0.
        const int before = first > 0 ? trades.GetInt(first - 1, field::TotalVolume) : 0;
        trade.Add({{field::Time, time},
                   {field::Price, price},
                   {field::Volume, volume},
                   {field::TotalVolume, before + volume}});
        trades.Append(trade);
        if (isLost_ || !ticked_.contains(id)) return;
    }
    receiver_->OnTicks(id, tick::Trades, first, trade);
}

void TestFeed::BeginDay(int exchange, int date)
{
    {
        const std::scoped_lock guard(lock_);
        for (ExchangeInfo& info : exchanges) {
            if (info.id == exchange) info.tradingDate = date;
        }
        for (const FeedSymbol& symbol : symbols) {
            if (symbol.exchange != exchange) continue;
            // The new day starts without quotes and trades, so the next trade has place 0 again.
            // Subscriptions stay. All this happens even while the line is down, when just the
            // message is left out.
            quotes_.erase(symbol.id);
            trades_.erase(symbol.id);
        }
        if (isLost_) return;
    }
    receiver_->OnTradingDay(exchange, date);
}

void TestFeed::Break()
{
    {
        const std::scoped_lock guard(lock_);
        isLost_ = true;
        // Subscriptions end with the connection. Restore does not bring them back, so the receiver
        // has to subscribe again to hear more.
        quoted_.clear();
        ticked_.clear();
    }
    receiver_->OnState(FeedState::Lost);
}

void TestFeed::Restore()
{
    {
        const std::scoped_lock guard(lock_);
        isLost_ = false;
    }
    receiver_->OnState(FeedState::Connected);
}

int TestFeed::GetAsked(const CString& question)
{
    const std::scoped_lock guard(lock_);
    // The question must be spelled as the getters below count it, such as "days 2330" or "days
    // 2330 since 20261201". One that never came gives 0.
    return asked_[question];
}

std::vector<CString> TestFeed::GetSubscribed()
{
    const std::scoped_lock guard(lock_);
    std::vector<CString> ids;
    for (const auto& [id, isQuoted] : quoted_)
        ids.push_back(id);
    std::ranges::sort(ids);
    return ids;
}

void TestFeed::Connect(const FeedLogin&, IFeedReceiver& receiver)
{
    // Set before the state is told, because the receiver may subscribe from within OnState. The
    // feed does not own it.
    receiver_ = &receiver;
    receiver.OnState(FeedState::Connected);
}

void TestFeed::Disconnect()
{
    const std::scoped_lock guard(lock_);
    quoted_.clear();
    ticked_.clear();
}

void TestFeed::AddQuotes(const std::vector<CString>& ids)
{
    for (const CString& id : ids) {
        Fields quote;
        {
            const std::scoped_lock guard(lock_);
            // Subscribing and copying under one lock loses no change: a SetQuote from another
            // thread is either in this copy or told by itself.
            quoted_[id] = true;
            quote = quotes_[id];
        }
        if (!quote.IsEmpty()) receiver_->OnQuote(id, quote);
    }
}

void TestFeed::RemoveQuotes(const std::vector<CString>& ids)
{
    const std::scoped_lock guard(lock_);
    for (const CString& id : ids)
        quoted_.erase(id);
}

void TestFeed::AddTicks(const CString& id, int kind, int from)
{
    if (kind != tick::Trades) return;
    Ticks trades;
    {
        const std::scoped_lock guard(lock_);
        ticked_[id] = true;
        const Ticks& all = trades_[id];
        // With 5 trades stored and from 3, trades 3 and 4 are delivered, told as beginning at
        // place 3.
        if (from < all.GetCount()) trades.Append(all, from, all.GetCount());
    }
    if (trades.GetCount() > 0) receiver_->OnTicks(id, kind, from, trades);
}

void TestFeed::RemoveTicks(const CString& id, int kind)
{
    if (kind != tick::Trades) return;
    const std::scoped_lock guard(lock_);
    ticked_.erase(id);
}

std::vector<FeedSymbol> TestFeed::GetSymbols(int exchange)
{
    std::vector<FeedSymbol> listed;
    std::ranges::copy_if(
        symbols, std::back_inserter(listed), [=](const auto& symbol) { return symbol.exchange == exchange; });
    return listed;
}

std::vector<KYHistData> TestFeed::GetDays(const CString& id, int since)
{
    const std::scoped_lock guard(lock_);
    ++asked_[since == 0 ? "days " + id : Format("days %s since %d", id, since)];
    // An id without days gets an empty list, and since 0 leaves nothing out.
    return GetSince(days[id], since);
}

std::vector<KYHistData> TestFeed::GetMinutes(const CString& id, int since)
{
    const std::scoped_lock guard(lock_);
    ++asked_[since == 0 ? "minutes " + id : Format("minutes %s since %d", id, since)];
    return GetSince(minutes[id], since);
}

DataTable TestFeed::GetInfoSet(int set)
{
    const std::scoped_lock guard(lock_);
    ++asked_["infoset " + std::to_string(set)];
    return infoSets[set];
}

DataTable TestFeed::GetDataSet(const CString& id, int set, const CString&)
{
    const std::scoped_lock guard(lock_);
    // Counted by id alone, whichever set is asked for; the key plays no part in the answer.
    ++asked_["dataset " + id];
    return dataSets[{id, set}];
}
