// The rows of a quote table: the symbols and headings of its list, in the order in which they are shown.
#pragma once

#include "quote/QuoteModeData.h"

#include <span>
#include <vector>

struct QuoteRow {
    static constexpr int kSectionIndex = 100'000; // pages store the k-th heading as k times this

    int listIndex = -1; // of its symbol in the list
    int position = -1;  // among the lines of the list, headings included
    CString symbol;
    CString caption; // of a heading

    bool IsSymbol() const { return listIndex >= 0 && listIndex < kSectionIndex; }
    friend bool operator==(const QuoteRow&, const QuoteRow&) = default;
};

enum class RowStep { Up = -1, Down = 1 };

class CQuoteRows
{
public:
    enum class Headings {
        Hidden,
        AtEnd,   // all symbols are sorted together
        InPlace, // each section is sorted by itself
    };
    using Section = std::pair<int, CString>; // its position and its caption

    // Both leave the rows in the list's own order.
    void BuildRows(const std::vector<CString>& symbols, const std::vector<Section>& sections);
    void SetHeadings(Headings headings);

    int GetCount() const; // of the rows that are shown
    int GetSymbolCount() const { return static_cast<int>(lines_.size()) - sectionCount_; }
    int GetSectionCount() const { return sectionCount_; }
    const QuoteRow& operator[](int row) const { return lines_[order_[row]]; }
    bool IsSymbolRow(int row) const { return row >= 0 && row < GetCount() && (*this)[row].IsSymbol(); }
    CString GetSymbol(int row) const { return IsSymbolRow(row) ? (*this)[row].symbol : CString(); }
    std::vector<CString> GetSymbols() const;
    bool HasSameLines(const CQuoteRows& other) const { return lines_ == other.lines_; } // however they are sorted

    // -1: there is none.
    int FindRowOfSymbol(const CString& symbol) const;
    int FindRowOfPosition(int position) const;
    int FindSymbolRow(int from, RowStep step) const;        // this row, or the next one with a symbol
    int FindNearestSymbolRow(int from, RowStep step) const; // the same, or else the other way; from anywhere

    // One key for each symbol, by its index in the list. Rows without a value come last, equal ones stay in the list's
    // order.
    void Sort(std::span<const double> values, SortState state);
    void Sort(std::span<const CString> texts, SortState state);
    void RestoreNaturalOrder();

    // The order as pages keep it, hidden headings included.
    std::vector<int> GetPositions() const { return order_; }
    std::vector<int> GetListIndexes() const;
    // False, and nothing changes, unless it names every line once and leaves the headings where they belong.
    bool ApplyOrder(const std::vector<int>& positions);

    // The same change as the list had. All other rows keep their order.
    void InsertRow(int row, int position, const CString& symbol);
    void RemoveRow(int row);
    void ReplaceSymbol(int row, const CString& symbol) { lines_[order_[row]].symbol = symbol; }
    void SwapSymbols(int row, int other) { std::swap(lines_[order_[row]].symbol, lines_[order_[other]].symbol); }

private:
    std::vector<int> MakeNaturalOrder() const;
    void Renumber();
    template <class Key, class ReadKey, class IsLess>
    void SortSections(SortState state, ReadKey readKey, IsLess isLess);

    std::vector<QuoteRow> lines_; // by position
    std::vector<int> order_;      // the position of each row
    int sectionCount_ = 0;
    Headings headings_ = Headings::InPlace;
};
