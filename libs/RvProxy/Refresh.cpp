#include "RvProxy/Market.h"
#include "RvProxy/Reload.h"

namespace
{
constexpr int kTables = kRefreshSystem | kRefreshExchanges | kRefreshGroups;

// The last to hold it gives the sign.
struct Sign {
    explicit Sign(const CEvent& given) : event(given) {}
    Sign(const Sign&) = delete;
    ~Sign() { event.SetEvent(); }
    const CEvent event;
};

// The questions before have been answered. A connection that ends meanwhile drops them all.
bool AwaitAnswers(const CEvent& stop, int patience = 60'000)
{
    const CEvent over;
    CMarket::Get().Ask([sign = std::make_shared<Sign>(over)](IFeed&) {});
    return WaitForAny({over, stop}, patience) == 0 && CMarket::Get().IsConnected();
}
} // namespace

void RvReloadQuotes() { CMarket::Get().AskAnew(); }

int RvRefreshSetting(int parts, const CEvent& stop)
{
    if (parts & kRefreshNews) CMarket::Get().GetArchive().ReloadNews({});
    if (parts & kTables) CMarket::Get().OnGroupsChanged(0); // all of them come together
    return AwaitAnswers(stop) ? parts : 0;
}

bool RvRefreshSymbol(int exchange, const CEvent& stop)
{
    CMarket::Get().OnSymbolsChanged(exchange);
    return AwaitAnswers(stop);
}

// The questions of a connection follow right after its news, so they are there at the second look.
bool RvAwaitTables(int patience, const CEvent& stop)
{
    constexpr int kLook = 5;
    const std::int64_t end = GetTickCount() + patience;
    bool isReading = false;
    for (std::int64_t left = patience; left > 0; left = end - GetTickCount()) {
        const bool wasReading = isReading;
        isReading = CMarket::Get().IsAlive() && !CMarket::Get().GetExchanges().empty();
        if (isReading && wasReading && AwaitAnswers(stop, static_cast<int>(left))) return true;
        if (stop.Wait(kLook)) return false;
    }
    return false;
}
