/*
 * Drives an intraday chart on a market whose feed the test fills. The constructor puts the quotes
 * into the feed first, then connects the market's notifications to the chart and creates the
 * window. Show picks the symbol, AddBusyDay writes trades, and AwaitTrades refreshes until the
 * chart's day has counted them.
 */
#include "tick/testing/LoneChart.h"

#include "edition/Language.h"
#include "testing/TestProgram.h"

#include <gtest/gtest.h>

namespace
{
std::vector<FeedSymbol> ListSymbols()
{
    FeedSymbol timeless = MakeStock(CLoneChart::kTimeless, "無時");
    timeless.tradeTimes[0] = 9000900;
    FeedSymbol options = MakeStock(CLoneChart::kOptions, "台指選");
    options.type = kTypeOptionSpot;
    return {MakeStock(CLoneChart::kStock, "台積電"), MakeStock(CLoneChart::kOther, "鴻海"), options, timeless};
}
} // namespace

CLoneChart::CLoneChart(CSize size) : market(ListSymbols())
{
    LoadLanguageLibrary(0);
    for (const char* const symbol : {kStock, kOther, kOptions, kTimeless})
        market.feed.SetQuote(symbol,
                             {{field::ReferencePrice, 10000}, {field::LimitUp, 11000}, {field::LimitDown, 9000}});
    // Every notification is passed on as concerning the symbol, whichever one it is about.
    market.onNotify = [this](const RvNotify& notify) { OnRvDataNotify(notify, true); };
    settings_->ApplyDefaultFonts();
    Create({.rect = {0, 0, size.cx, size.cy}, .style = WS_POPUP | WS_VISIBLE});
}

CLoneChart::~CLoneChart()
{
    // The handler holds this, and market lives on after the destructor's body, so it is replaced
    // before the window goes.
    market.onNotify = [](const RvNotify&) {};
    DestroyWindow();
}

void CLoneChart::Show(const CString& symbol)
{
    key_ = std::make_unique<CStockKey>();
    key_->Setup(symbol);
    OnSymbolChanged();
}

void CLoneChart::AddBusyDay(const CString& symbol, int trades, int until)
{
    for (int trade = 0; trade < trades; ++trade) {
        const double passed = 1.0 * trade / trades;
        // The three waves add up to less than 320 either way, so prices stay between 9680 and
        // 10320, in steps of 5 and well within the limits.
        const double wander = 250 * std::sin(passed * 9) + 60 * std::sin(passed * 130) + 10 * std::sin(trade);
        const int time = kOpening + static_cast<int>(passed * (until - kOpening));
        market.feed.AddTrade(
            symbol, time, 10000 + static_cast<int>(wander / 5) * 5, 1 + trade * 7 % 23 * (time / 60 % 7));
    }
}

void CLoneChart::AwaitTrades(int count)
{
    // The count is that of the whole day, not of the latest addition, and must match exactly.
    EXPECT_TRUE(Await([&] {
        Refresh();
        const CTickSource& source = GetDay()->GetSource();
        return source.GetKey().IsQuoteValid() && source.GetTradeCount() == count && !GetDay()->IsWorking();
    }));
    UpdateWindow();
}

void CLoneChart::Change(const std::function<void(CTickModeData&)>& edit)
{
    edit(*settings_);
    OnChartOptionsChanged();
    UpdateWindow();
}
