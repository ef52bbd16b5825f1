// Rules in a page's content that tie its places together, whatever their groups:
//
//     Warrant:list-3,chart-1,underlying-2;SplitPage:a-1,b-2
//
// Each value names a place by the number behind its "-".
#pragma once

#include "core/Text.h"

class CListID;
class CPageSplitWnd;
class CPaneFrame;
struct ListSort;

class CPageRules
{
public:
    explicit CPageRules(const CPageSplitWnd& page);

    void ApplySymbol(const CString& symbol) const;
    void ApplyList(const CListID& list) const; // the result of a search, or that one has begun
    void ApplySort(const ListSort& sort) const;

private:
    enum class Kind { Warrant, Preferred, SplitPage, TFXCust };
    struct Rule {
        Kind kind;
        std::vector<CString> values;
    };

    CPaneFrame* FindFrame(const Rule& rule, int value) const;
    void GiveSymbolToPlace(const Rule& rule, int value, const CString& symbol) const;

    const CPageSplitWnd& page_;
    std::vector<Rule> rules_;
};
