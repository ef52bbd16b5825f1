// The house market as a feed: where all the program's market data come from.
#pragma once

#include "exchange/Market.h"

#include "RvProxy/Feed.h"

namespace house
{
struct FeedSpeed {
    // 0: as many as the market has. Otherwise the order books of the wanted symbols change that often, to measure
    // what the program bears.
    int changesPerSecond = 0;
};

// The market must outlive the feed.
std::unique_ptr<IFeed> MakeFeed(Market& market, FeedSpeed speed = {});

// At the next connection each exchange's table takes so long, as from a busy server. From any thread.
void SlowNextTables(int milliseconds);

// Whether the windows have taken all that they wanted of the market. While the clock stands nothing comes any more
// then, so a test that looks more than once begins with Await(house::HasToldAll). On the windows' thread.
bool HasToldAll();
} // namespace house
