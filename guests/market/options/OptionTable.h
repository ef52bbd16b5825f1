// What stands in an option chain: the rows that are shown, the series of them that are subscribed, and the values that
// the chain reckons from their prices. It has no window, and knows nothing of places.
#pragma once

#include "kyStock/StockkeyPool.h"
#include "market/options/OptionGridWnd.h"
#include "market/options/ReckonedCells.h"
#include "market/options/SpreadRows.h"
#include "market/options/SyntheticPrices.h"
#include "quote/QuoteFieldEngine.h"

#include <map>

// What a chain's prices are compared with.
struct OptionReferences {
    CString spot;
    CString future;
    CString selected;                   // the future of the first row's month
    std::map<CString, CString> futures; // by the label of the options' month: synthetic prices are held against these
    CStockkeyPoolMgr pool;

    CString GetFuture(const OptionRow& row) const // empty: there is none
    {
        const auto found = futures.find(row.label);
        return found == futures.end() ? CString() : found->second;
    }

    const CStockKey* Find(const CString& symbol) const
    {
        return symbol.empty() ? nullptr : pool.GetPoolStockKey(symbol);
    }
};

class COptionTable
{
public:
    // All three must outlive it.
    COptionTable(const COptionModeData& settings, const OptionReferences& references, const CRowView& view)
        : settings_(settings), references_(references), view_(view)
    {
    }

    // --- Its rows: calls and puts side by side, or spreads of them
    void SetRows(std::vector<OptionRow> rows); // of a month or a strike
    const COptionRows& GetRows() const { return rows_; }
    const std::vector<SpreadRow>& GetSpreads() const { return spreads_; }
    int GetLineCount() const; // a chain on its side has one for each field
    void SortByColumn();      // as the customer has chosen

    // --- Its columns
    void SetUpColumns();
    const std::vector<int>& GetFields(bool isCall) const { return isCall ? callFields_ : putFields_; }
    const CString& GetLongestText(bool isCall, int field); // that a column has shown

    // --- Its quotes
    void SubscribeVisibleRows();
    void Unsubscribe() { Feed({}); }
    void Clear(); // at its end
    bool OnDataNotify(const RvNotify& notify);
    void RecalcItems();
    const CStockKey* GetSeriesKey(const CString& symbol) const;
    int CountMissingQuotes() const; // of those that it has subscribed
    bool HasAllQuotes() const { return CountMissingQuotes() == 0; }

    // --- What it reckons
    void Recompute(CReckonedCells::Track track);
    StrikePrices GetStrikePrices(const OptionRow& row) const;
    double GetSpreadPrice(int row) const { return reckoned_.Get(row, spread::Price).value; }
    int FindAtTheMoneyRow() const;                       // -1 as long as there is no price
    bool FollowTheMoney();                               // false: it is the same row
    int GetAtTheMoneyRow() const { return atTheMoney_; } // that stands out
    bool IsPreMarketSimulation() const;                  // nobody trades at these prices yet
    int FindDaysLeft() const;                            // with today; 0: nobody knows

    // --- Its cells
    OptionCell GetOptionCell(bool isCall, int line, int column) const;
    OptionCell GetSpreadCell(int line, int column) const;
    void SetDrawn();

private:
    using View = COptionModeData::View;
    struct Series { // of both engines, by item
        std::vector<CString> calls;
        std::vector<CString> puts;
        std::vector<int> fields;
        friend bool operator==(const Series&, const Series&) = default;
    };

    std::vector<int> GetColumnFields(bool isCall) const;
    void FeedEngines();
    void FeedSpreads();
    void Feed(Series series);
    void RecomputeOwnColumns(CReckonedCells::Track track);
    void RecomputeSpreads(CReckonedCells::Track track);
    double GetSpotPrice() const;
    std::vector<double> GetSortValues() const;

    const COptionModeData& settings_;
    const OptionReferences& references_;
    const CRowView& view_; // over the rows, the spreads, or the fields of a chain on its side
    COptionRows rows_;
    std::vector<SpreadRow> spreads_;
    std::vector<int> callFields_; // of the columns
    std::vector<int> putFields_;
    CQuoteFieldEngine callEngine_; // of spreads both legs, one after the other
    CQuoteFieldEngine putEngine_;
    Series fed_;
    CReckonedCells reckoned_; // synthetic prices by row and column, or spreads
    int atTheMoney_ = -1;
};
