// The symbols that the customer entered last, for the entry boxes to offer them first.
#pragma once

#include "core/Text.h"

class CRecentSymbols
{
public:
    void Load();
    void Save() const;

    void AddSymbol(const CString& symbol); // now the newest one
    void Clear() { symbols_.clear(); }
    const std::vector<CString>& GetSymbols() const { return symbols_; } // the newest first

private:
    std::vector<CString> symbols_;
};

CRecentSymbols& GetRecentSymbols();
