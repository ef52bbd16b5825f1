/*
 * Writes the user's symbol lists into a keyed store and imports lists from three kinds of files.
 * The extension picks the reader: .csv goes to ImportTable, .txt to ImportText, and the rest is
 * opened as a package. Codes from texts and tables pass through RvGetZelkID, and those it gives
 * nothing for are skipped. The lists end in the symbol list manager, and then the program is told
 * that their number changed.
 */
#include "links/packages/SymbolListFiles.h"

#include "KYSProxy/KYSProxy.h"
#include "RvProxy/RvProxy.h"
#include "core/CodePage.h"
#include "core/File.h"
#include "kySSFile/SSFile.h"
#include "kySymbol/ListNames.h"
#include "links/packages/Package.h"
#include "resources/texts/Pages.h"
#include "symbols/StockMgr.h"

#include <algorithm>

namespace
{
using Groups = std::vector<std::pair<CString, std::vector<CString>>>;

constexpr const char* kStore = "Test";
constexpr const char* kCount = "FileHeadFileCount";
constexpr int kMaxLists = 10'000;

CString GetKey(int index) { return Format("FileContentSymbolList_%d", index); }

CKYSymbolListMgr& GetLists() { return *GetStockMgr()->GetSymbolListMgr(); }

ListImport Finish(bool isDone)
{
    if (isDone) KYSCall(ProgramEvent::SymbolListCountChanged, "ListCntChange");
    return isDone ? ListImport::Done : ListImport::Failed;
}

// Spreadsheets write UTF-8 or the code page of their machine.
std::vector<CString> ReadLines(const CString& path)
{
    constexpr std::string_view kMark = "\xEF\xBB\xBF", kUnknown = "\xEF\xBF\xBD";
    CString bytes;
    if (!ReadFile(path, bytes)) return {};
    CString text = FromCodePage(bytes, "utf-8");
    // The replacement character U+FFFD in the result shows that the bytes were not valid UTF-8, so
    // they are decoded again from the start as Big5.
    if (text.find(kUnknown) != CString::npos) text = FromCodePage(bytes, "big5");
    if (text.starts_with(kMark)) text.erase(0, kMark.size());
    return Split(Replace(text, "\r", ""), "\n");
}

ListImport ImportText(const std::vector<CString>& lines)
{
    constexpr std::string_view kForbidden = "&/\\:*?<>|\"'";
    const auto isForbidden = [kForbidden](const CString& line) {
        return line.find_first_of(kForbidden) != CString::npos;
    };
    // Looks at the whole text before a group is made, so even a line that would be skipped below
    // can refuse it.
    if (std::ranges::any_of(lines, isForbidden)) return ListImport::BadLetters;

    Groups groups;
    for (const CString& line : lines) {
        const std::vector<CString> fields = Split(line, ",");
        const CString symbol = fields.size() < 2 ? CString() : RvGetZelkID(0, Trim(fields[1]));
        if (symbol.empty()) continue;
        const CString name = Trim(fields[0]);
        // Groups keep the order in which their names first appear: lines for A, B and A again give
        // A with two symbols, then B with one.
        auto group = std::ranges::find(groups, name, &Groups::value_type::first);
        if (group == groups.end()) group = groups.insert(group, {name, {}});
        group->second.push_back(symbol);
    }
    return groups.empty() ? ListImport::NoSymbols : Finish(GetLists().ImportSymbolLists(groups));
}

// One with two columns is a text. The others have the code in the fourth.
ListImport ImportTable(const std::vector<CString>& lines)
{
    constexpr std::size_t kLeastLength = 6, kLeastColumns = 6, kCode = 3;
    std::vector<CString> symbols;
    for (const CString& line : lines) {
        const std::vector<CString> fields = line.size() < kLeastLength ? std::vector<CString>() : Split(line, ",");
        // The first line of two columns hands the whole file over, and symbols collected so far
        // are dropped.
        if (fields.size() == 2) return ImportText(lines);
        const CString symbol = fields.size() < kLeastColumns ? CString() : RvGetZelkID(0, Trim(fields[kCode]));
        // A code that comes twice keeps its first place in the list.
        if (!symbol.empty() && std::ranges::count(symbols, symbol) == 0) symbols.push_back(symbol);
    }
    if (symbols.empty()) return ListImport::NoSymbols;
    CListID list(kListUser, MakeListID());
    list.SetNameAndList("CSV" + CString(text::ImportLists), Join(symbols, ","));
    return Finish(GetLists().AddSymbolList(list, CKYSymbolListMgr::Add::Import));
}

ListImport ImportPackage(const CString& path)
{
    std::shared_ptr<ISSFile> store;
    if (!ssFileOpen(path, kStore, 0, kSSFileRead, store)) return ListImport::Failed;
    bool isWhole = true;
    int found = 0;
    // Keys count up from 0, and the first one missing ends the loop. The stored count is not
    // consulted.
    for (CString text; found < kMaxLists && store->Read(GetKey(found), text); ++found) {
        CListID list;
        // A list that fails does not stop the others, but the import as a whole is then reported
        // as failed.
        isWhole &= list.FromStringForList(text) && GetLists().AddSymbolList(list, CKYSymbolListMgr::Add::Import);
    }
    // Told even after a partial failure, since some of the lists may have been added.
    if (found > 0) KYSCall(ProgramEvent::SymbolListCountChanged, "ListCntChange");
    return isWhole && found > 0 ? ListImport::Done : ListImport::Failed;
}
} // namespace

bool WriteSymbolListPackage(const CString& path, const std::vector<CString>& lists)
{
    std::shared_ptr<ISSFile> store;
    if (lists.empty() || !ssFileOpen(path, kStore, 0, kSSFileCreate, store)) return false;
    int count = 0;
    for (const CString& id : lists) {
        CString name, symbols;
        // An id without a name is skipped before count rises, so the keys have no gap at which
        // ImportPackage would stop too early.
        if (!GetLists().GetKYSymbolListName(id, name, kListUser)) continue;
        GetLists().GetSymbolListIDs(kListUser, id, symbols);
        CListID list(kListUser, id);
        list.SetNameAndList(name, symbols);
        store->Write(GetKey(count++), list.ToStringForList());
    }
    store->Write(kCount, PackInt(count));
    return store->Close();
}

ListImport ImportSymbolListFile(const CString& path)
{
    const CString name = MakeLower(path);
    if (name.ends_with(".csv")) return ImportTable(ReadLines(path));
    if (name.ends_with(".txt")) return ImportText(ReadLines(path));
    return ImportPackage(path);
}
