// The chart above the table, or one of them alone.
#pragma once

#include "market/bidask/BidAskChart.h"
#include "market/bidask/BidAskQuoteTable.h"
#include "panes/PaneSplitWnd.h"

class CBidAskSplitWnd : public CPaneSplitWnd
{
public:
    explicit CBidAskSplitWnd(CBidAskPaneWnd& pane);
    ~CBidAskSplitWnd() override;

    CBidAskChart& GetChart() const { return *chart_; }
    CBidAskQuoteTable& GetTable() const { return *table_; }

    void FollowSettings(); // which views there are, their fonts and colors
    void ReloadViews();    // the rows are others
    void OnNewRows();

protected:
    bool OnCreate() override;
    void OnBarMoved(const CArea& former) override;

private:
    CBidAskPaneWnd& pane_;
    const std::unique_ptr<CBidAskChart> chart_;
    const std::unique_ptr<CBidAskQuoteTable> table_;
    std::pair<bool, bool> shown_{false, false};
};
