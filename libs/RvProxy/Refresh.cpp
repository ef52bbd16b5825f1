#include "RvProxy/Market.h"
#include "RvProxy/Reload.h"

namespace
{
constexpr int kTables = kRefreshSystem | kRefreshExchanges | kRefreshGroups;

// The questions before have been answered.
bool AwaitAnswers(const CEvent& stop)
{
    constexpr int kPatience = 60'000;
    const CEvent done;
    CMarket::Get().Ask([done](IFeed&) { done.SetEvent(); });
    return WaitForAny({done, stop}, kPatience) == 0;
}
} // namespace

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
