// The rows of tracked strategies: what each has gained, and what all of them hold beside what the account holds.
#pragma once

#include "kyReport/Items.h"
#include "kyTrade/Order.h"
#include "trade/strategies/tracking/StrategyHistory.h"

// How a gain stands to what the customer wants to be told of.
enum class GainAlert { None, TakeProfit, NearTakeProfit, StopLoss, NearStopLoss };
GainAlert GetGainAlert(double gain, double takeProfit, double stopLoss); // thresholds: 0 for none

bool HasEnded(const COrder& leg); // it is settled: nobody holds it any more, and no order for it goes out
// Why a leg has no gain, whatever the market does. None: it has one as soon as there are prices.
std::optional<TextId> FindHindrance(const COrder& leg);

// A strategy, with its further legs below it.
class CTrackDetailRec : public CXTPReportRecord
{
public:
    enum Column { Ticked, Created, Product, Price, Lots, PL, Edit, Delete, SameWay, Reverse, Status };

    explicit CTrackDetailRec(const CStrategyHistoryItem& item);

    const CStrategyHistoryItem& GetItem() const { return item_; }
    using CXTPReportRecord::GetItem;
    const OrderArray& GetLegs() const { return legs_; } // at what they have cost
    bool IsTicked() const { return GetItem(Ticked)->isChecked; }

    void UpdateQuotes();                          // all of its cells that follow the market
    std::optional<TextId> FindHindrance() const;  // of any leg
    std::optional<double> CalcStrategyPL() const; // none while a price is missing
    std::optional<COLORREF> GetRowColor(const CXTPReportControl&, int row) const override;

private:
    void AddLegRow(int leg);

    const CStrategyHistoryItem item_;
    OrderArray legs_;
};

struct TrackTotal {
    std::shared_ptr<COrder> leg; // a product and a side, with what the account holds
    int strategies = 0;          // contracts that these hold
    bool isOpenKnown = true;     // the account has told what it holds
};
// What has ended is on neither side.
std::vector<TrackTotal> SumUp(const std::vector<CStrategyHistoryItem>& items, const std::optional<OrderArray>& open);

class CTrackTotalRec : public CXTPReportRecord
{
public:
    enum Column { Product, Strategies, Open, Price };

    explicit CTrackTotalRec(const TrackTotal& total);
    void UpdateQuote();

private:
    const CString symbol_;
};
