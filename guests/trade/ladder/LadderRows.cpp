/*
 * Turns a symbol's prices into the rows of a ladder. Build lists every price between the limits of
 * the day or, without usable limits, those around the last price, stretched to reach his own
 * orders. It makes new rows only when the present ones no longer fit; otherwise just the centre
 * moves and the rows stay where they are. The lookups by price and the spreads all work on that
 * one list.
 */
#include "trade/ladder/LadderRows.h"

#include "kyStock/StockKey.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/OrderUtil.h"

namespace
{
constexpr int kAround = 50;       // rows on each side of the last price, where there are no limits
constexpr int kRoom = 25;         // of them; with fewer ones others are made
constexpr int kMostRows = 20'000; // a market with wider limits shows what is around its last price

std::vector<int> ListPrices(const CStockKey& key, int highest, int lowest)
{
    std::vector<int> prices;
    for (int price = highest; price > lowest && std::ssize(prices) < kMostRows;) {
        prices.push_back(price);
        const int next = key.FindLowerPrice(price);
        // If no lower price is found, one spread is taken off, that of the prices just below, so
        // the loop always gets on.
        price = next < price ? next : price - key.FindSpread(price - 1);
    }
    // Added outside the loop, so it is there even if the steps miss it; Build compares it to see
    // whether the rows still fit.
    prices.push_back(lowest);
    return prices;
}

std::vector<int> ListPricesAround(const CStockKey& key, int last, const std::set<int>& own)
{
    std::deque<int> prices{last};
    // Needs at least one own price, which Build ensures by adding the last one.
    for (int i = 1; i < kAround || prices.front() < *own.rbegin(); ++i) {
        const int up = key.FindUpperPrice(prices.front());
        prices.push_front(up > prices.front() ? up : prices.front() + key.FindSpread(prices.front() + 1));
    }
    for (int i = 1; i < kAround || prices.back() > *own.begin(); ++i) {
        const int down = key.FindLowerPrice(prices.back());
        // Near zero the ladder ends early, with fewer rows below than above.
        if (down <= 0 || down >= prices.back()) break;
        prices.push_back(down);
    }
    return {prices.begin(), prices.end()};
}

// Nobody scrolls to one that he has mistyped by far.
bool IsInReach(const CStockKey& key, int last, int price)
{
    // Counted in spreads: at a spread of 5, a price 50,000 away is 10,000 rows off and just too
    // far.
    return std::abs(price - last) / key.FindSpread(std::min(price, last)) < kMostRows / 2;
}

// A new fund may trade at nearly any price.
bool HasLimits(const CStockKey& key, int highest, int lowest)
{
    return lowest > 0 && highest > lowest && (highest - lowest) / key.FindSpread(highest) < kMostRows;
}
} // namespace

int CLadderRows::GetLastPrice(const CStockKey& key)
{
    return COrderUtil::FindFitPrice(key, Lm_BS::None, Lm_TT::Regular).value_or(0);
}

bool CLadderRows::Build(const CStockKey& key, std::set<int> own)
{
    const auto [highest, lowest] = GetOrderLimits(key);
    const int last = GetLastPrice(key);
    const bool hasLimits = HasLimits(key, highest, lowest);
    // Without a last price there is nothing to measure from, and this test has to come first.
    std::erase_if(own, [&](int price) { return last == 0 || !IsInReach(key, last, price); });
    own.insert(last);
    const auto spansOwn = [&] {
        return GetPrice(GetLowest()) <= *own.begin() && GetPrice(GetHighest()) >= *own.rbegin();
    };
    const bool isBuilt =
        !prices_.empty() && (hasLimits ? GetPrice(GetHighest()) == highest && GetPrice(GetLowest()) == lowest
                                       : last == 0 || (HasRoomAround(key, last) && spansOwn()));
    if (!isBuilt) {
        std::vector<int> prices = hasLimits  ? ListPrices(key, highest, lowest)
                                  : last > 0 ? ListPricesAround(key, last, own)
                                             : std::vector<int>();
        prices_.clear();
        prices_.push_back(kAtMarket);
        std::ranges::copy(prices, std::back_inserter(prices_));
        prices_.push_back(kAtMarket);
        // Three prices make six rows: market, the prices in 1 to 3, market, sums. GetHighest and
        // GetLowest count on this frame.
        prices_.push_back(0);
    }
    const auto first = prices_.begin() + GetHighest(), end = prices_.begin() + std::max(GetLowest() + 1, GetHighest());
    // The first price not above the last: with rows 102, 101 and 99 and a last price of 100, the
    // row of 99. Below them all it gives the market row, which Clamp takes back to the lowest
    // price.
    const auto centre = std::ranges::find_if(first, end, [last](int price) { return price <= last; });
    if (last > 0) centre_ = static_cast<int>(centre - prices_.begin()); // a new day begins without a price
    centre_ = Clamp(centre_);
    return !isBuilt;
}

bool CLadderRows::HasRoomAround(const CStockKey& key, int price) const
{
    const int row = FindRow(price);
    // At the bottom no more rows can be made, so too few of them must not cause a new list each
    // time.
    const bool isLowEnough = GetLowest() - row >= kRoom || key.FindLowerPrice(GetPrice(GetLowest())) <= 0;
    return row >= GetHighest() + kRoom && isLowEnough;
}

int CLadderRows::FindRow(int price) const
{
    const auto found = std::ranges::find(prices_, price);
    // The row of sums holds 0 and must not be found as a price.
    return price > 0 && found != prices_.end() ? static_cast<int>(found - prices_.begin()) : -1;
}

bool CLadderRows::IsPrice(int row) const { return GetPrice(row) > 0 && GetPrice(row) != kAtMarket; }

std::vector<int> CLadderRows::GetSpread(int price, Lm_BS side, int count, int step) const
{
    std::vector<int> prices;
    // Lower prices have higher rows: from row 10 with step 2, a buyer gets 10, 12, 14 and a seller
    // 10, 8, 6.
    const int way = std::max(step, 1) * (side == Lm_BS::Buy ? 1 : -1);
    int row = FindRow(price);
    for (int i = 0; i < count && row >= 0 && IsPrice(row); ++i, row += way)
        prices.push_back(GetPrice(row));
    return prices;
}
