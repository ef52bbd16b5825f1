// The deals in short-term bills that the customer has chosen, each with what has become of it. Corrections and
// cancellations have no rows of their own.
#pragma once

#include "tick/bills/BillDeals.h"
#include "tick/trades/DUDBaseWnd.h"

class CTickTSModuleWnd : public DUDBaseWnd
{
public:
    CTickTSModuleWnd();

    std::vector<int> GetColumns() const override;
    CString GetColumnTitle(int field) const override;
    QuoteValue GetCell(int row, int field) const override;
    int GetTickValue(int row, int field) const override; // as it holds now; the time is that of the deal
    int GetRowCount() const override { return static_cast<int>(rows_.size()); }
    CTradeRows::Entry GetEntry(int row) const override;

    CString GetFilterText() const;         // "62&1": the kinds of bills as bits, and the kind of deals
    bool SetTradeCategoryFilter(int kind); // 0: all. False: there is no such kind, and all are shown
    int GetDealKind() const { return kind_; }
    void ApplyChoices(const CString& text);
    void ShowAllBills(); // of any term, and not only what was cancelled

protected:
    void RebuildRows(Rebuild how) override;
    void ShowNews() override;
    int GetLineHeight() const override { return DUDBaseWnd::GetLineHeight() + kFrame; }
    int GetTitleHeight() const override { return DUDBaseWnd::GetTitleHeight() + kFrame; }
    int MapChartIndex(int) const override { return -1; }
    void DrawList(CDC& dc) override;

private:
    static constexpr int kFrame = 6; // around the text of a cell
    static constexpr int kLeastDays = 1, kMostDays = 180;

    struct Row {
        int deal = 0;
        CDealChanges::Change change;
    };
    bool IsShown(int entry) const;
    bool IsOfBills() const;
    void OnBillKind(int kind);
    void OnDealKind(int kind) { SetTradeCategoryFilter(kind); }
    void FollowFilter();
    COLORREF GetRowColor(int row) const;
    std::vector<int> MeasureColumns(const std::vector<int>& fields) const;

    std::vector<Row> rows_;
    std::set<int> bills_{1, 2, 3, 4, 5};
    int kind_ = 0;
    int minDays_ = kLeastDays;
    int maxDays_ = kMostDays;
    bool showsCancelledOnly_ = false;
};
