/*
 * Helps the windows for lists with ids, names, typed symbols and the merging of edits. Merging
 * works on three states, the one before the window opened, the edited one and the present one,
 * first for whole lists and then for the lines in each.
 */
#include "kySymbol/ListNames.h"

#include "core/Cipher.h"
#include "core/Merge.h"
#include "kySymbol/TypedSymbol.h"
#include "resources/texts/Lists.h"
#include "ui/MessageBox.h"

namespace
{
// Where texts of lists are taken apart, here and by the pages of web servers.
constexpr const char* kForbidden = ",;:&/\\*?<>|\"'";
} // namespace

// Cuts 16 bytes into 4-2-2-2-6, which gives groups of 8, 4, 4, 4 and 12 hex digits, the third in
// lower case. Random bytes serve where there are no contents.
CString MakeListID(const CString& contents)
{
    const CString bytes = contents.empty() ? RandomBytes(16) : Md5(contents);
    const auto part = [&](std::size_t first, std::size_t count) {
        return MakeUpper(ToHex(bytes.substr(first, count)));
    };
    return part(0, 4) + "-" + part(4, 2) + "-" + MakeLower(part(6, 2)) + "-" + part(8, 2) + "-" + part(10, 6);
}

// Keeps the order and drops repeats within the added ones too: A,B with B,C,C gives A,B,C.
void AddMissing(std::vector<CString>& symbols, const std::vector<CString>& added)
{
    std::set<CString> known(symbols.begin(), symbols.end());
    for (const CString& symbol : added)
        if (known.insert(symbol).second) symbols.push_back(symbol);
}

std::vector<CKYSymbolList> MergeLists(std::vector<CKYSymbolList> before, const std::vector<CKYSymbolList>& edited,
                                      const std::vector<CKYSymbolList>& now)
{
    // An empty entry stands in for a list that was not there before, so that the merge of lines
    // below has an old side to compare with.
    for (const CKYSymbolList& list : edited) // one that both have added is the same list
        if (!FindEntry(before, list, &CKYSymbolList::id)) before.push_back({{list.id, {}}, {}});
    std::vector<CKYSymbolList> merged = MergeEdits(before, edited, now, &CKYSymbolList::id);
    for (CKYSymbolList& list : merged) {
        const CKYSymbolList* const old = FindEntry(before, list, &CKYSymbolList::id);
        const CKYSymbolList* const current = FindEntry(now, list, &CKYSymbolList::id);
        if (old && current) list.lines = MergeEdits(old->lines, list.lines, current->lines, std::identity{});
    }
    return merged;
}

bool CheckListName(CWnd& window, const std::vector<CKYSymbolList>& lists, const CString& name, const CString& id)
{
    const bool isWrong = name.empty() || name.find_first_of(kForbidden) != CString::npos;
    const bool isTaken =
        std::ranges::any_of(lists, [&](const CKYSymbolList& list) { return list.name == name && list.id != id; });
    if (isWrong) ShowMessage(&window, text::WrongListName);
    else if (isTaken) ShowMessage(&window, text::ListNameExists);
    return !isWrong && !isTaken;
}

bool ResolveSymbols(CWnd& window, const CKYSymbolListMgr& lists, const CString& typed, std::vector<CString>& ids)
{
    for (const CString& text : Split(typed, ",")) {
        // Blank pieces are passed over, so "A,,B" names two symbols.
        if (Trim(text).empty()) continue;
        std::optional<CString> id = LookUpTypedSymbol(lists.GetSymbolTableMgr(), text);
        if (SymbolInfo chosen; !id && lists.DoSearchUI(&window, Trim(text), chosen)) id = chosen.id;
        // The search runs a dialog, and the window may have been closed by the time it returns.
        // Ids found up to then stay in the vector.
        if (!id || !window.GetSafeHwnd()) return false;
        ids.push_back(*id);
    }
    return !ids.empty();
}
