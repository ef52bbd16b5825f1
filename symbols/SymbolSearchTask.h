// The candidates that a symbol box offers for a typed text: recent symbols, and what a search finds.
#pragma once

#include "core/Text.h"
#include "ui/Message.h"

class CSymbolTableMgr;

struct CSymbolSearchResult {
    CString text; // that was searched for
    std::vector<CString> ids;
};

inline constexpr Message<void(CSymbolSearchResult)> WM_SYMBOLSFOUND{0x649};

// A value that holds all it needs, so that any thread may run it.
struct CSymbolSearchTask {
    CString text;
    std::vector<int> exchanges; // searched one after the other; none: all at once
    int limit = 0; // of the candidates that an exchange gives; once there are so many, no other is asked. 0: none

    CSymbolSearchResult Run(const CSymbolTableMgr& table) const;
};

// Whether code, exchange and name, run together, hold the text without its point.
bool MatchesSymbol(const CString& id, const CString& text);
// The earlier the text stands in code, exchange and name, the earlier the symbol; else by the alphabet.
void SortSymbolsByMatch(std::vector<CString>& ids, const CString& text);
