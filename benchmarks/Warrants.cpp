// 2,000 warrants on one underlying: scrolled with every column that is reckoned, and tried with another price.
#include "RvProxy/testing/TestFeed.h"
#include "benchmarks/BusyFeed.h"
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"
#include "quote/QuotePaneWnd.h"
#include "quote/warrants/WarrantAnalysis.h"
#include "symbols/StockMgr.h"
#include "testing/Steps.h"
#include "testing/TestPage.h"
#include "testing/TestProgram.h"

namespace
{
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr int kWarrants = 2'000;
constexpr const char* kUnderlying = "2330.TW";
// Both lists name 17 columns and share the first two. Keep the numbers equal, or the comparison
// would also measure the drawing of more cells.
constexpr const char* kReckoned = "2,48,114,137,138,139,140,141,142,143,144,151,213,268,270,271,320";
constexpr const char* kPlain = "2,48,78,79,49,50,51,52,80,7,8,9,6,77,13,17,18";

// One underlying at 500.00 with its warrants, prices being given in hundredths. The strikes rise
// by 0.10 from 400.00 to 599.90, so they lie on both sides of that price.
std::shared_ptr<TestFeed> MakeFeed()
{
    auto feed = std::make_shared<TestFeed>();
    FeedSymbol stock = MakeStock(kUnderlying, "标的");
    stock.attributes = {{16, R"(V1="权证.标的")"}};
    feed->symbols.push_back(stock);
    feed->SetQuote(kUnderlying,
                   {{field::Price, 500'00}, {field::ReferencePrice, 500'00}, {field::HistoricalVolatility, 30.0}});
    feed->groups = {{.info = {1, "G", "权证", true}}, {.info = {1, "S", "标的"}, .parent = "G"}};
    for (int number = 0; number < kWarrants; ++number) {
        FeedSymbol warrant = MakeStock(Format("%06d.TW", 30'000 + number), "权证");
        warrant.subType = kSubWarrant;
        warrant.underlying = kUnderlying;
        warrant.facts = {{field::WarrantKind, 'C'},
                         {field::StrikePrice, 400'00 + number * 10},
                         {field::ExerciseRatio, 0.1},
                         {field::LastTradingDate, 20270324}};
        // The price falls by 0.01 with every second warrant, from 12.00 to 2.01 for number 1,999.
        // With more than 2,400 warrants it would come down to zero.
        feed->SetQuote(warrant.id, {{field::Price, 12'00 - number / 2}, {field::TotalVolume, 100}});
        // The group of the underlying must stay the last in the list, since the warrants are added
        // to whichever group is at the back. The move below comes after the last use of the
        // warrant.
        feed->groups.back().symbols.push_back(warrant.id);
        feed->symbols.push_back(std::move(warrant));
    }
    return feed;
}

class Table
{
public:
    // The title list is added before the stored mode that names it as wide is loaded, and the
    // mode's ListID names the groups G and S of the feed. ShowType is set on the parsed node, so
    // one text serves both the plain table and the analysis. The 500 ms at the end give the rows
    // time to arrive before a caller counts them.
    Table(const CString& fields, ShowType type) : program_(MakeFeed())
    {
        program_.LogIn(kUnderlying);
        GetStockMgr()->GetTitleMgr()->AddNewTitle("wide", "wide", 10, fields);
        CXmlNode stored = ParseXml("<Mode ListID='2,G,S' TitleListID='wide' ShowTitle='0' LockSymbol='0' Column='1' "
                                   "CycleMode='0' SortColumn='-1' Ascending='0' CycleTime='10' BaseSymbol='2330.TW'/>");
        stored.SetAttribute("ShowType", static_cast<int>(type));
        auto tab = std::make_unique<CPaneDescriptor>();
        tab->mode = pane::Quote;
        CAttrSet element(stored, CAttrSet::Use::Read);
        tab->NeedModeData(pane::Quote)->Load(element, kPageVersion);
        pane_ = static_cast<CQuotePaneWnd*>(page_.AddPlace(std::move(tab)).GetCurrentPaneWnd());
        RunFor(500ms);
    }
    CQuotePaneWnd& GetPane() const { return *pane_; }

private:
    // Declared before the page, so that the program is there first and is destroyed last.
    CTestProgram program_;
    CTestPage page_{{1600, 1000}};
    CQuotePaneWnd* pane_ = nullptr;
};

// Screen by screen, with new rows to reckon and to draw each time.
void Scroll(benchmark::State& state, const char* fields)
{
    const Table table(fields, ShowType::Table);
    CQuoteGridWnd& grid = table.GetPane().GetGrid(0);
    if (table.GetPane().GetRows().GetCount() != kWarrants) return state.SkipWithError("warrants are missing");
    int way = -1;
    for (auto _ : state) {
        const int before = grid.GetFirstRow();
        input::Wheel(grid, {50, 100}, way);
        grid.UpdateWindow();
        // When the first row has not moved, the grid has reached its end, and the wheel turns the
        // other way from the next round on. The loop can thus run for any number of iterations.
        if (grid.GetFirstRow() == before) way = -way;
    }
}

void ScrollReckoned(benchmark::State& state) { Scroll(state, kReckoned); }
void ScrollPlain(benchmark::State& state) { Scroll(state, kPlain); }
const Comparison scrolling{"Scrolling 2,000 warrants", 3, ScrollReckoned, ScrollPlain};

void TryPrices(benchmark::State& state)
{
    const Table table(kReckoned, ShowType::WarrantAnalysis);
    auto& analysis = dynamic_cast<CWarrantAnalysis&>(*table.GetPane().GetCompanion());
    if (analysis.GetChart().GetCurves().empty()) return state.SkipWithError("there are no curves");
    TrialConditions conditions{.underlying = kUnderlying};
    int price = 450;
    for (auto _ : state) {
        // The first trial is at 500, since 450 % 100 + 450 = 500. It rises to 549, goes back to
        // 450 and then repeats the range from 450 to 549. The price differs from the one before in
        // each round, so a result kept from the last trial would not serve.
        conditions.price = std::to_string(price++ % 100 + 450);
        const auto start = Clock::now();
        // SendMessage returns only when the pane has handled the conditions, and UpdateWindow then
        // paints at once. The measured time therefore holds both the reckoning done in the handler
        // and the drawing.
        SendMessage(table.GetPane().GetSafeHwnd(), WM_TRIALCONDITIONS(conditions));
        table.GetPane().UpdateWindow();
        state.SetIterationTime(Seconds(Clock::now() - start));
    }
}

const Comparison trial{"A trial of an underlying's warrants", 1, TryPrices, LetPass<50>, Comparison::Clock::Own};
} // namespace
