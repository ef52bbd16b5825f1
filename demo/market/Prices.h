// Where a brokerage learns what a stock costs.
#pragma once

#include "clock/Clock.h"
#include "core/Text.h"
#include "market/Ladder.h"

#include <optional>

// In the ladder's decimals; 0 where nobody offers.
struct StockPrices {
    CString name;
    int lotSize = 1000;
    const house::Ladder* ladder = &house::Ladder::Of(house::LadderKind::TaiwanStock);
    int reference = 0; // the last day's close
    int highest = 0;   // today's limits
    int lowest = 0;
    int last = 0;
    int bid = 0;
    int ask = 0;
};

struct StockTrade {
    int price = 0;
    house::Time time;
};

class IPrices
{
public:
    virtual ~IPrices() = default;
    virtual bool GetPrices(const CString& stockId, StockPrices& prices) = 0; // false for an unknown stock
    virtual bool IsOpen() = 0;                                               // whether orders are taken

    // The first trade at a price from lowest to highest that came after a moment, on its day and not later than until.
    virtual std::optional<StockTrade> FindTrade(const CString& stockId, int lowest, int highest, house::Time after,
                                                house::Time until) = 0;
};
