// Finds symbols by a part of their code or name while somebody types, among all there are.
#pragma once

#include "RvProxy/RvTypes.h"

class CSymbolSearch
{
public:
    CSymbolSearch() = default;
    explicit CSymbolSearch(std::vector<SymbolInfo> symbols);

    // The best first: those whose code begins with the text, then those whose name does, then those that hold it
    // elsewhere; of these the shortest name, so that a stock stands before all that is named after it. Exchange 0 is
    // every one, most -1 no limit. Letters have no case, and names are found in either Chinese script.
    std::vector<SymbolInfo> Find(std::string_view text, int exchange = 0, int most = -1) const;

private:
    bool IsPartOf(std::string_view text, std::size_t place) const;

    std::vector<SymbolInfo> symbols_; // the shortest names first
    std::vector<std::size_t> byId_;   // their places, in the order of their ids
    std::vector<CString> ids_;        // in lower case, as the names, which are simplified
    std::vector<CString> names_;
    std::vector<std::uint64_t> marks_; // of the characters in code and name: by them most symbols drop out at once
};
