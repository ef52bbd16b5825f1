/*
 * Runs the whole program for a test and leads it to a chart, waiting after each step until the
 * answers are in. The constructor sets the clock and starts the program, and Open must come before
 * Change and Do, which need a shown pane. All three end in AwaitData, so a test can look at the
 * chart at once.
 */
#include "ta/testing/KChartPage.h"

#include "exchange/HouseFeed.h"
#include "frame/MainFrame.h"
#include "testing/FindWindow.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

// An answer may lead to a second question.
void AwaitAnswers()
{
    for (int round = 0; round < 2; ++round) {
        EXPECT_TRUE(Await([] { return CMarket::Get().IsIdle(); }));
        input::Settle();
    }
}

void AwaitTrades(const CStockKey& key)
{
    // The running volume of the last trade must equal that of the quote. An unknown key, or a
    // valid quote without a price, is not waited for.
    EXPECT_TRUE(Await([&] {
        const int total = key.GetTickField(tick::Trades, key.GetTickCurrentIndex(tick::Trades) - 1, field::TotalVolume);
        return !key.IsKnown() || (key.IsQuoteValid() &&
                                  (key.GetField(field::Price) == kNoInt || total == key.GetField(field::TotalVolume)));
    }));
    AwaitAnswers();
}

CKChartPage::CKChartPage(house::Time time, std::shared_ptr<IFeed> feed)
{
    house::SetClock(time, 0);
    program_.emplace(feed ? std::move(feed) : house::MakeFeed(market_));
    GetFrame().SetWindowPlacement({.normal = {0, 0, 1400, 900}});
}

CKChartPage::~CKChartPage()
{
    // The program ends while the test's clock still holds.
    program_.reset();
    house::ResetClock();
}

CKChartPaneWnd& CKChartPage::GetPane() const { return *FindShownPanes<CKChartPaneWnd>(GetFrame()).at(0); }

CKChartPaneWnd& CKChartPage::Open(const CString& symbol)
{
    // The login gets the part before a '|', or the whole symbol if it has none.
    if (!GetFrame().IsLoggedIn()) program_->LogIn(symbol.substr(0, symbol.find('|')));
    EXPECT_TRUE(GetFrame().GetSymbolInput().OpenSymbolPage(symbol, SymbolPage::Analysis));
    GetFrame().SetForegroundWindow();
    EXPECT_TRUE(Await([this] { return !FindShownPanes<CKChartPaneWnd>(GetFrame()).empty(); }));
    AwaitData();
    GetPane().SetFocus();
    return GetPane();
}

void CKChartPage::AwaitData()
{
    if (GetPane().IsEODIntraday()) AwaitAnswers(); // it asks for no trades
    else AwaitTrades(GetPane().GetStockKey());
    GetFrame().UpdateWindow();
}

void CKChartPage::Change(const std::function<void(CKChartModeData&)>& edit)
{
    CKChartModeData settings = GetSettings();
    edit(settings);
    GetPane().ApplySettings(settings);
    AwaitData();
}

void CKChartPage::Do(CommandId command)
{
    EXPECT_TRUE(GetFrame().ExecuteCommand(command)) << command.value;
    AwaitData();
}
