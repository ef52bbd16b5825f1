// A list of 1,000 holdings, each of which trades once a second.
#include "RvProxy/Market.h"
#include "benchmarks/BusyFeed.h"
#include "benchmarks/Comparison.h"
#include "frame/MainFrame.h"
#include "testing/TestProgram.h"
#include "trade/accounts/Position.h"
#include "trade/accounts/PositionViews.h"

#include <thread>

namespace
{
using namespace std::chrono_literals;

// Also the number of symbols in the feed, so that each holding has a symbol that trades.
constexpr int kHoldings = 1'000;

// Takes the place of the reader of a server's answer and ignores the result it is given. Only the
// first row that SplitHolding returns is kept, which makes exactly one row for each symbol.
std::vector<COrder> MakeHoldings(const ResultPtr&, const COrder& blank)
{
    std::vector<COrder> rows;
    for (int symbol = 0; symbol < kHoldings; ++symbol) {
        LMP_HOLDING_RECORD holding{{.TT = Lm_TT::Regular, .StockID = GetID(symbol)}};
        holding.LotShares = 1000;
        holding.Cash = {.yesterday = 1000, .closable = 1000, .today = 1000, .averagePrice = 99};
        rows.push_back(SplitHolding(holding, blank).front());
    }
    return rows;
}

QueryViewInfo MakeInfo()
{
    // A copy, so the program's own list of views keeps its reader.
    QueryViewInfo info = GetPositionViews().front();
    info.read = MakeHoldings;
    return info;
}

class Holdings : public CQueryView
{
public:
    explicit Holdings(CWnd& parent) : CQueryView(kInfo)
    {
        Create(parent, {});
        MoveWindow(parent.GetClientRect());
        ShowWindow(true);
        HandleResult({{}});
    }

private:
    // Static, because the base class is given it before any member of the object exists.
    inline static const QueryViewInfo kInfo = MakeInfo();
};

// Each deadline counts from the start, so a late wake-up is made good and the rate stays at 1,000
// a second. Holding 0 gets 9,900 at trade 0 and 9,905 at trade 1,000, so its price moves each
// time.
void Trade(const std::stop_token& stop)
{
    const auto start = std::chrono::steady_clock::now();
    for (int trade = 0; !stop.stop_requested(); ++trade) {
        CMarket::Get().OnQuote(GetID(trade % kHoldings),
                               {{field::Price, 9'900 + trade % 199}, {field::TotalVolume, 10'000 + trade}});
        std::this_thread::sleep_until(start + trade * 1ms);
    }
}

void FollowPrices(benchmark::State& state)
{
    CTestProgram program(std::make_shared<BusyFeed>(kHoldings));
    program.LogIn(GetID(0));
    Holdings view(program.GetFrame());
    if (view.GetReport().GetRowCount() != kHoldings) return state.SkipWithError("rows are missing");
    // Declared last and so destroyed first: its destructor requests the stop and joins, before the
    // view and the program go.
    const std::jthread feed(Trade);
    MeasureWork(state);
}

const Comparison share{"A second of 1,000 living holdings", 0.1, FollowPrices, LetRunPass, Comparison::Clock::Own};
} // namespace
