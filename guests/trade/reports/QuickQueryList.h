// The rows of one list of a day's orders or fills, without a window. A row is made when it is asked for: an account may
// have ten thousand. Whatever acts on an order takes a copy from here, never a row's number.
#pragma once

#include "LmProxy2/Queries.h"
#include "trade/reports/QuickQueries.h"

class CQuickQueryList
{
public:
    explicit CQuickQueryList(const QuickQuery& query) : query_(&query) {}

    const QuickQuery& GetQuery() const { return *query_; }

    // The server's answer for this account. False: it is none, and the former rows stay. Ticks stay with their orders
    // as long as these can be cancelled.
    bool OnQueryResult(const ResultPtr& result, const COrder& blank);
    bool IsKnown() const { return isKnown_; } // by an answer to the last question; else there may be others
    void Clear();
    void RereadProducts() { shown_.clear(); } // the market has told more of them
    void ShowChange(const COrder& changed);   // which the brokerage has accepted

    // --- Rows, in the order in which they are shown. An order with two legs has two.
    struct Row {
        COrder order;
        int leg = 0;
    };
    int GetRowCount() const { return static_cast<int>(rows_.size()); }
    const Row* GetRowOrder(int row) const;         // good until the next one is asked for; null beyond them
    std::optional<COrder> GetOrder(int row) const; // as it is to be changed
    QuickCell GetCell(int row, int column) const;
    CString GetRowID(int row) const; // it stays with the order or fill
    int FindRow(const CString& id) const;

    // Only orders that may still be filled, of a symbol or of all; none: every order.
    void ShowOpenOnly(std::optional<CString> symbol);
    bool ShowsOpenOnly() const { return openOnly_.has_value(); }
    // The fills of one order as one row, at their average price. It shows with the next answer.
    void SumFills(bool sums) { sumsFills_ = sums; }
    bool SumsFills() const { return sumsFills_; }

    // 1 ascending, -1 descending, 0 as the server has them. Each row stays where it is until he sorts again, whatever
    // changes in it.
    void Sort(int column, int direction);

    // --- Ticks, of orders that can be cancelled
    bool CanTick(int row) const;
    bool IsRowChecked(int row) const;
    void ToggleRow(int row);
    enum class Ticks { Buys, Sells, All, None };
    void CheckRows(Ticks ticks);
    OrderArray CollectCheckedOrders() const; // as they are shown
    OrderArray CollectOpenOrders() const;    // ticked or not

    // --- The newest rows, as long as they are marked
    bool MarkNewRows(); // those that came or changed last; false: nothing is newer than before
    bool IsMarked(int row) const;
    void ClearMarks() { markedMoment_ = 0; }
    void ForgetMarks() { newestMoment_ = markedMoment_ = 0; } // all is new once more

private:
    struct Entry {
        const LMP_QUERYORDER_RECORD* order = nullptr;
        const LMP_QUERYMATCH_RECORD* fill = nullptr; // without an order
        bool isChecked = false;

        const LmProduct& GetProduct() const;
        CString GetID() const;
        std::int64_t GetMoment() const;
        bool CanBeCancelled() const;
        Lm_BS GetSide() const;
    };
    struct Place {
        int entry;
        int leg;
    };

    const Entry* FindEntry(int row) const;
    COrder Import(const Entry& entry) const;
    bool IsListed(const Entry& entry) const;
    using SortKey = std::pair<double, CString>;
    SortKey ReadSortKey(const Entry& entry) const;
    void Arrange();

    const QuickQuery* query_;
    bool isKnown_ = false;
    COrder blank_;
    LmList<ITSResultQueryOrder> orders_; // of the server's answer, for all who show it
    LmList<ITSResultQueryMatch> fills_;
    ITSResultQueryOrder changed_; // since that came
    ITSResultQueryMatch sums_;
    std::vector<Entry> entries_; // each has its record in one of these
    std::vector<Place> rows_;
    std::optional<CString> openOnly_;
    bool sumsFills_ = false;
    int sortColumn_ = -1;
    int sortDirection_ = 0;
    std::map<CString, SortKey> sortedBy_; // the keys of its rows, by their names
    std::int64_t newestMoment_ = 0;
    std::int64_t markedMoment_ = 0;
    mutable std::map<int, Row> shown_; // that were asked for last, as all their cells are
};
