/*
 * Finds the ids that fit a typed text, and ranks them by where the text stands in them. Run tries
 * an exact symbol first, then goes through the exchanges in their order. Matching and sorting use
 * the same joined text, made by GetMatchText.
 */
#include "symbols/SymbolSearchTask.h"

#include "RvProxy/RvProxy.h"
#include "kySymbol/SymbolTable.h"
#include "symbols/SymbolResolution.h"

namespace
{
// "2330.TW" is "2330TW".
CString RemovePoint(CString text)
{
    if (const int point = ReverseFind(text, "."); point >= 0) text.erase(static_cast<std::size_t>(point), 1);
    return text;
}

CString GetMatchText(const CString& id) { return MakeUpper(RemovePoint(id) + GetSymbolName(id)); }

// The order of the fields is the order of sorting: position, then text, then id.
struct Match {
    int position;
    CString text;
    CString id;
    auto operator<=>(const Match&) const = default;
};
} // namespace

CSymbolSearchResult CSymbolSearchTask::Run(const CSymbolTableMgr& table) const
{
    CSymbolSearchResult result{.text = text};
    SymbolInfo meant;
    if (!text.starts_with('.') && table.GetSymbolInfo(text, meant)) {
        result.ids = {meant.id};
        return result;
    }
    for (const int exchange : exchanges.empty() ? std::vector<int>{kExchNone} : exchanges) {
        // Checked only between exchanges, so the total may exceed the limit: with 20, a first
        // exchange that gives 15 lets the next add up to 20 more.
        if (limit > 0 && std::ssize(result.ids) >= limit) break;
        if (text.starts_with('.')) { // a code as its exchange writes it
            if (const CString id = RvGetZelkID(exchange, Mid(text, 1)); !id.empty()) result.ids.push_back(id);
            continue;
        }
        for (const SymbolInfo& symbol :
             table.FindSymbols(text, exchange, limit > 0 ? limit : std::numeric_limits<int>::max()))
            result.ids.push_back(symbol.id);
    }
    // With a limit, the ids stay in the order of the exchanges.
    if (limit == 0) SortSymbolsByMatch(result.ids, text);
    return result;
}

bool MatchesSymbol(const CString& id, const CString& text)
{
    return Find(GetMatchText(id), MakeUpper(RemovePoint(text))) >= 0;
}

void SortSymbolsByMatch(std::vector<CString>& ids, const CString& text)
{
    const CString wanted = MakeUpper(RemovePoint(text));
    std::vector<Match> matches;
    for (const CString& id : ids) {
        const CString matchText = GetMatchText(id);
        // For "23", "2330.TW" has position 0 and comes before "1234.TW" with 1.
        matches.push_back({.position = Find(matchText, wanted), .text = matchText, .id = id});
    }
    std::ranges::sort(matches);
    std::ranges::transform(matches, ids.begin(), &Match::id);
}
