// The statistics of a market's bids and asks as a table: a line for each period, the newest at the bottom, and below
// them the sums of the day.
#pragma once

#include "draw/ListGridWnd.h"
#include "kyUI/FlatControls.h"
#include "market/bidask/BidAskRows.h"

class CBidAskPaneWnd;

class CBidAskQuoteTable : public CWnd
{
public:
    static constexpr ControlId<CFlatScrollbar> kScrollBar{8058};
    static constexpr ControlId<CListGridWnd> kGrid{8059};
    enum Column : int {
        kTime,
        kFirstLots,
        kLotsRelation = 4,
        kFirstOrders,
        kOrdersRelation = 8,
        kFirstAverage,
        kAveragesRelation = 12,
        kColumns
    };

    explicit CBidAskQuoteTable(CBidAskPaneWnd& pane);
    ~CBidAskQuoteTable() override;

    void FollowSettings();
    void ScrollToNewest();
    void FollowNewData(); // stays where the customer has scrolled to
    void Scroll(ScrollCode code, int position = 0);

    int GetFirstRow() const { return first_; }
    CListGridWnd& GetGrid() const;
    // As a cell shows it; the line below the last row has the sums.
    CString GetCellText(int row, int column) const;

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { Layout(); }
    void OnEraseBkgnd(CDC&) override {}

private:
    class CGrid;

    // What a line shows: bids, asks and trades.
    struct Line {
        int time = 0;
        std::array<std::int64_t, 3> lots{};
        std::array<std::int64_t, 3> orders{};
    };
    Line GetLine(int row) const;
    std::array<double, 3> GetCompared(const Line& line, int column) const; // by a relation
    bool IsClosingEntry(int time) const;
    CString WriteCount(std::int64_t count) const;
    int GetDecimals() const;

    int CountRows() const;
    int CountLines() const; // without that of the sums
    void Layout();
    void FitColumns(int width);

    CBidAskPaneWnd& pane_;
    std::unique_ptr<CGrid> grid_;
    CFlatScrollbar scrollBar_;
    int first_ = 0;
};
