/*
 * Keeps up to 50 symbols in memory and stores them as numbered values in the user's settings, the
 * newest as KyroSymbol #1. AddSymbol changes the memory alone, so a Save must follow for it to
 * last.
 */
#include "symbols/RecentSymbols.h"

#include "base/UserFolders.h"

namespace
{
constexpr int kMost = 50;

CSettingsKey GetKey() { return GetUserSettings("KyroSymbolEntry"); }
CString GetName(int place) { return Format("KyroSymbol #%d", place + 1); }
} // namespace

CRecentSymbols& GetRecentSymbols()
{
    static CRecentSymbols symbols;
    return symbols;
}

// Codes of an earlier time, without an exchange, are left out.
void CRecentSymbols::Load()
{
    symbols_.clear();
    const CSettingsKey key = GetKey();
    for (int place = 0; place < kMost; ++place) {
        const CString symbol = key.GetText(GetName(place));
        if (Find(symbol, ".") > 0) symbols_.push_back(symbol);
    }
}

void CRecentSymbols::Save() const
{
    CSettingsKey key = GetKey();
    // Goes through all places: values left from a longer list would come back at the next Load.
    for (int place = 0; place < kMost; ++place) {
        if (place < std::ssize(symbols_)) key.Set(GetName(place), symbols_[place]);
        else key.DeleteValue(GetName(place));
    }
}

void CRecentSymbols::AddSymbol(const CString& symbol)
{
    // Without the old entry, one insertion makes the list at most one too long.
    std::erase_if(symbols_, [&symbol](const CString& each) { return CompareNoCase(each, symbol) == 0; });
    symbols_.insert(symbols_.begin(), symbol);
    if (std::ssize(symbols_) > kMost) symbols_.pop_back();
}
