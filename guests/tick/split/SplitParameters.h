// What a split page shows: a list of symbols, some of them at a time, each in one pane or in two. The page stores it as
// a small XML text.
#pragma once

#include "core/Text.h"

#include <array>
#include <optional>

struct SplitParameters {
    static constexpr std::array kCounts = {2, 3, 4, 6, 9}; // of symbols on a page
    static constexpr std::array kContents = {
        1, 2, 3, 30, 37, 4, 5, 21, 31}; // views, in the order in which they take turns

    int symbolCount = 3;
    int subChart1 = 3; // what the panes of the symbols show,
    int subChart2 = 1; // and those of the second row, which 2 and 3 symbols have
    int fontSize = 0;
    CString textFontFace;
    CString digitFontFace;
    CString watchListID; // "type,id"
    int baseSymbolIndex = 0;
    CString extra;
    friend bool operator==(const SplitParameters&, const SplitParameters&) = default;

    static std::optional<SplitParameters> Load(const CString& text); // none: it is damaged
    CString Save() const;

    // The page of a brokerage, on which one place has orders and another one information about the symbol.
    static constexpr int kInformationPlace = 3;
    static constexpr int kOrderPlace = 4;
    bool IsSpecial() const { return Find(extra, "BruxSPPage") >= 0; }
    void MakeSpecialCount();

    const char* GetLayoutName() const; // of the package; empty for a count that there is not
    int GetPageLength() const { return IsSpecial() ? symbolCount - 2 : symbolCount; }
    // Which symbol of the page a place shows. None: it has no symbol of the list.
    std::optional<int> GetPosition(int place) const;
    bool IsSecondRow(int place) const { return !IsSpecial() && place >= symbolCount; }

    void TurnPage(int step, int listLength); // around both ends
    static std::optional<int> GetNextContent(int content, int step);
};
