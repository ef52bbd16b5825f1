// The whole program with a customer, and in it the page of technical analysis. Unless the test brings a feed of its
// own, the house market stands still in the middle of a trading day, until the test sets its clock.
#pragma once

#include "clock/Clock.h"
#include "exchange/Market.h"
#include "ta/charts/TAChartWnd.h"
#include "ta/pane/KChartPaneWnd.h"
#include "testing/TestProgram.h"

class CKChartPage
{
public:
    static constexpr house::Time kMorning{.date = 20261224, .millisecond = (10 * 60 + 30) * 60'000};

    explicit CKChartPage(house::Time time = kMorning, std::shared_ptr<IFeed> feed = nullptr);
    ~CKChartPage();

    // The first one logs in. Each returns when the chart has all that the market has.
    CKChartPaneWnd& Open(const CString& symbol);
    void Change(const std::function<void(CKChartModeData&)>& edit); // as its settings sheet does
    void Do(CommandId command);
    void AwaitData();

    CKChartPaneWnd& GetPane() const;
    CKChartModeData& GetSettings() const { return GetPane().GetKChartModeData(); }
    CTAChartWnd& GetChart() const { return dynamic_cast<CTAChartWnd&>(*GetPane().GetChartWnd()); }
    const CTAObj& GetAnalysis() const { return GetChart().GetAnalysis(); }
    const CTAPlot& GetPlot() const { return GetChart().GetPlot(); }
    CMainFrame& GetFrame() const { return program_->GetFrame(); }
    CTestProgram& GetProgram() { return *program_; }
    house::Market& GetMarket() { return market_; }

private:
    house::Market market_;
    std::optional<CTestProgram> program_;
};

// Returns when the feed has answered all that was asked so far, and the windows have heard it.
void AwaitAnswers();
// The same, and the key has the trades of its quote.
void AwaitTrades(const CStockKey& key);
