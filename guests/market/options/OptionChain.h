// The series of an option product, without a window: calls and puts side by side, grouped by month and by strike, in an
// order of their own or that of a column, and the part of them that is in view.
#pragma once

#include "core/Missing.h"
#include "core/Text.h"

#include <optional>

// By their value, whatever decimals they are written with.
int CompareStrikes(const CString& first, const CString& second);

// What a series is, as its attributes tell.
struct OptionSeries {
    CString symbol;
    CString month; // "01"
    CString label; // of its month: "2027/01", or "2027/0106W1" of a series that ends on a day of its own
    CString strike;
    bool isRegular = true; // it ends with its month
    bool isCall = false;
};
// None for what is no series, or tells too little. Both texts are the market's: the end date counts for dated series.
std::optional<OptionSeries> ParseOptionSeries(const CString& symbol, const CString& attributes, int endDate);

// A call and a put that share month and strike. An empty symbol: there is no such series.
struct OptionRow {
    CString month;
    CString label;
    CString strike;
    CString call;
    CString put;

    const CString& GetSymbol(bool isCall) const { return isCall ? call : put; }
};

struct OptionGroup {
    CString name; // a month's label, or a strike
    bool isRegular = true;
    std::vector<OptionRow> rows;
};

class COptionChain
{
public:
    // Reads the facts that the market has of these symbols; others are left out.
    void BuildChain(const std::vector<CString>& symbols);
    void BuildChain(std::vector<OptionSeries> series);

    const std::vector<OptionGroup>& GetMonths() const { return months_; }   // the nearest first, by rising strike
    const std::vector<OptionGroup>& GetStrikes() const { return strikes_; } // the lowest first, by month
    const std::vector<OptionGroup>& GetGroups(bool isByStrike) const { return isByStrike ? strikes_ : months_; }
    bool IsEmpty() const { return months_.empty(); }

    // Where a chain opens: the group of that name, else the first month that is no week. -1: there is none.
    int FindGroup(bool isByStrike, const CString& name) const;
    int GetDefaultGroup(bool isByStrike) const;

private:
    std::vector<OptionGroup> months_;
    std::vector<OptionGroup> strikes_;
};

// Rows in sight of all that there are.
class CRowView
{
public:
    void SetSize(int count, int page); // the last row stays at the bottom, and his own place his for any other size
    int GetCount() const { return count_; }
    int GetPage() const { return page_; }
    int GetTop() const { return top_; }
    int GetChosen() const { return chosen_; }                     // at which he has put the top; it may not fit now
    int GetEnd() const { return std::min(top_ + page_, count_); } // behind the last one in sight
    bool Overflows() const { return page_ > 0 && count_ > page_; }

    void Restore(int chosen);
    bool ScrollTo(int row); // false: it stays
    bool TurnPage();        // the last page is a full one, and the first follows it
    bool CentreOn(int row);

private:
    int count_ = 0;
    int page_ = 0;
    int top_ = 0;
    int chosen_ = 0;
};

// The rows of one group as they are shown. A row's id is its place in the group, and stays when the order changes.
class COptionRows
{
public:
    void SetRows(std::vector<OptionRow> rows);
    int GetCount() const { return static_cast<int>(rows_.size()); }
    const OptionRow& operator[](int place) const { return rows_[order_[place]]; }
    const OptionRow& GetById(int id) const { return rows_[id]; }
    int GetId(int place) const { return order_[place]; }
    int FindPlace(const CString& symbol) const; // -1

    // By one value for each id. Missing ones stand last either way, rows without that series behind them.
    enum class Order { Ascending, Descending };
    void SortBy(const std::vector<double>& values, Order order, bool isCall);
    void RestoreOrder();

    // The row whose strike is nearest to a price, the first of two; -1 without a price or a row.
    int FindAtTheMoneyRow(double price) const;

private:
    std::vector<OptionRow> rows_;
    std::vector<int> order_;
};
