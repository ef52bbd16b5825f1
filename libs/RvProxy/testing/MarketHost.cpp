/*
 * Connects the market to a test's feed and collects its notifications. The market posts an id to
 * this window, OnPosted fetches the record for it, appends it to told and passes it to onNotify.
 * This happens while messages are handled, so tests wait with WaitFor or Settle, which keep the
 * program running.
 */
#include "RvProxy/testing/MarketHost.h"

#include "testing/Steps.h"

#include <chrono>

namespace
{
bool IsOf(const RvNotify& notify, RvCode code, std::string_view symbol)
{
    return notify.code == code && (symbol.empty() || notify.GetSymbol() == symbol);
}

std::shared_ptr<TestFeed> MakeFeed(std::vector<FeedSymbol> symbols, std::vector<SpreadRule> rules)
{
    auto feed = std::make_shared<TestFeed>();
    feed->symbols = std::move(symbols);
    feed->spreadRules = std::move(rules);
    return feed;
}
} // namespace

MarketHost::MarketHost(std::vector<FeedSymbol> symbols, std::vector<SpreadRule> rules)
    : MarketHost(MakeFeed(std::move(symbols), std::move(rules)))
{
}

// feed is a plain reference and own ends with the constructor, so the feed lives on only while
// somebody else holds it.
MarketHost::MarketHost(std::shared_ptr<TestFeed> own) : feed(*own)
{
    On(WM_RVPOSTED, &MarketHost::OnPosted);
    Create({});
    CMarket& market = CMarket::Get();
    market.SetFeed(own);
    market.SetWindow(GetSafeHwnd());
    for (const ExchangeInfo& exchange : feed.exchanges)
        market.AddExchange(exchange.id);
    market.Connect({});
    WaitFor([&] {
        return std::ranges::all_of(feed.symbols,
                                   [&](const auto& symbol) { return market.GetFacts(symbol.id) != nullptr; });
    });
    Settle();
    // Tests begin with an empty list, without the notifications of the start.
    told.clear();
}

MarketHost::~MarketHost()
{
    // The market lets go of the window before it is destroyed, so that nothing is posted to a dead
    // handle.
    CMarket::Get().SetWindow({});
    CMarket::Get().Forget();
    DestroyWindow();
}

void MarketHost::OnPosted(RvCode, int id)
{
    const RvNotify notify = RvGetNotify(id);
    if (notify.code == RvCode::Invalid) return;
    told.push_back(notify);
    if (onNotify) onNotify(notify);
}

bool MarketHost::WaitFor(const std::function<bool()>& isTrue)
{
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(3);
    while (!isTrue()) {
        // The condition is tested before the clock, so one that holds already succeeds at once;
        // the limit is three minutes.
        if (std::chrono::steady_clock::now() > end) return false;
        input::Settle();
    }
    return true;
}

bool MarketHost::WaitFor(RvCode code, std::string_view symbol)
{
    const auto find = [&] {
        return std::ranges::find_if(told, [&](const RvNotify& notify) { return IsOf(notify, code, symbol); });
    };
    if (!WaitFor([&] { return find() != told.end(); })) return false;
    // If A, B and C were told, waiting for B leaves C. A match from before the call counts too,
    // and a failed wait leaves told as it was.
    told.erase(told.begin(), find() + 1);
    return true;
}

void MarketHost::Settle()
{
    WaitFor([] { return CMarket::Get().IsIdle(); });
}

int MarketHost::Count(RvCode code, std::string_view symbol) const
{
    return static_cast<int>(
        std::ranges::count_if(told, [&](const RvNotify& notify) { return IsOf(notify, code, symbol); }));
}
