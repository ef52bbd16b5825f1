/*
 * Writes watch lists into a store of numbered entries and takes them in again, also from texts and
 * tables. ImportSymbolListFile chooses by the file's ending: stores are read entry by entry, while
 * .txt and .csv files become rows of cells. FindSymbolColumn then decides whether one column makes
 * a single list or the rows name their own lists. Both ways look cells up with FindSymbol, count
 * the rows without a symbol and hand the result to the program's shared list manager.
 */
#include "links/packages/SymbolListFiles.h"

#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/LmProxy.h"
#include "RvProxy/RvProxy.h"
#include "core/CodePage.h"
#include "core/File.h"
#include "core/Table.h"
#include "kySSFile/SSFile.h"
#include "kySymbol/ListNames.h"
#include "kySymbol/TypedSymbol.h"
#include "links/packages/Package.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Quotes.h"
#include "symbols/StockMgr.h"

#include <algorithm>
#include <array>

namespace
{
using Rows = std::vector<std::vector<CString>>; // of cells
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

// Characters of two bytes that are frequent in a code page, less all others.
int CountFrequent(std::string_view bytes, int firstLead, int lastLead, int leastTrail)
{
    int count = 0;
    // A lone byte at the end has no partner and is left out, which also keeps the read of the
    // trail byte in range.
    for (std::size_t at = 0; at + 1 < bytes.size(); ++at) {
        const int lead = static_cast<unsigned char>(bytes[at]);
        if (lead < 0x80) continue;
        const int trail = static_cast<unsigned char>(bytes[++at]);
        // The pair 0xC8 0xC1 adds one for simplified and takes one for traditional, 0xB0 0x40 the
        // other way round; 0xB0 0xA1 adds one to both and so decides nothing.
        count += lead >= firstLead && lead <= lastLead && trail >= leastTrail ? 1 : -1;
    }
    return count;
}

CString FindCodePage(std::string_view bytes)
{
    const int simplified = CountFrequent(bytes, 0xB0, 0xD7, 0xA1);
    const int traditional = CountFrequent(bytes, 0xA4, 0xC6, 0x40);
    // A tie, as with plain ASCII where both counts are 0, leaves the choice to LmGetCodePage.
    if (simplified == traditional) return LmGetCodePage();
    return simplified > traditional ? "gb2312" : "big5";
}

// Spreadsheets write UTF-8 or the code page of their machine.
std::vector<CString> ReadLines(const CString& path)
{
    constexpr std::string_view kUnknown = "\xEF\xBF\xBD";
    CString bytes;
    if (!ReadFile(path, bytes)) return {};
    CString text = FromCodePage(bytes, "utf-8");
    // U+FFFD stands for bytes that could not be decoded, so a single one sends the whole file
    // through the guess, again from its original bytes.
    if (text.find(kUnknown) != CString::npos) text = FromCodePage(bytes, FindCodePage(bytes));
    return SplitLines(text);
}

// Tables of this program write "2330.TW" or a name, exchanges "2330". A spreadsheet drops the zeros before a number, so
// "50" is none.
CString FindSymbol(const CString& cell)
{
    const CString text = Trim(cell), id = RvGetZelkID(kExchNone, text);
    // An empty cell ends here too, as it has no character other than a digit; only other texts are
    // looked up as names.
    if (!id.empty() || text.find_first_not_of("0123456789") == CString::npos) return id;
    return LookUpTypedSymbol(GetLists().GetSymbolTableMgr(), text).value_or(CString());
}

bool IsCode(const CString& cell)
{
    const CString text = MakeUpper(Trim(cell));
    // "2330" finds "2330.TW", which starts with it; a name finds the same symbol but does not.
    // Empty text needs its own test, since any string starts with it.
    return !text.empty() && MakeUpper(FindSymbol(cell)).starts_with(text);
}

// Read as a list's name and its code, each such line would make a list.
bool HasNameBehindCode(const std::vector<CString>& cells)
{
    return cells.size() > 1 && IsCode(cells[0]) && !IsCode(cells[1]);
}

// The first line may have titles. Any other one without a known symbol is told as lost.
bool IsLost(const Rows& rows, const std::vector<CString>& cells)
{
    const std::vector<CString> titles = Split(CString(text::ListFileTitles), ",");
    const auto isTitle = [&titles](const CString& cell) {
        return std::ranges::any_of(titles, [&cell](const CString& title) { return Find(MakeLower(cell), title) >= 0; });
    };
    // Rows are told apart by address, so callers have to pass an element of rows and not a copy.
    return &cells != &rows.front() || std::ranges::none_of(cells, isTitle);
}

// None where each line has a list's name before its code. Brokerages write the code in the fourth column.
std::optional<std::size_t> FindSymbolColumn(const Rows& rows, bool isTable)
{
    constexpr std::size_t kLeastColumns = 6, kCode = 3;
    const std::vector<CString>& titles = rows.front();
    const auto titled = std::ranges::find_first_of(titles, std::array<CString, 2>{text::SymbolCode, text::SymbolName});
    const std::size_t width = std::ranges::max(rows, {}, &Rows::value_type::size).size();
    const bool isShort = !isTable || width < kLeastColumns;
    // Column 0 also serves short rows such as "2330,name", and one such row decides for the whole
    // file.
    if (width == 1 || titled == titles.begin() || (isShort && std::ranges::any_of(rows, HasNameBehindCode))) return 0;
    if (isShort) return {};
    // A title in the third cell gives column 2; without a known title it is column 3.
    return titled == titles.end() ? kCode : static_cast<std::size_t>(titled - titles.begin());
}

ListFileContent ImportNamedLists(const Rows& rows)
{
    constexpr std::string_view kForbidden = "&/\\:*?<>|\"'";
    const auto isForbidden = [kForbidden](const std::vector<CString>& cells) {
        return cells.front().find_first_of(kForbidden) != CString::npos;
    };
    // Checked for all rows before a list is touched, so one bad name such as "a:b" leaves
    // everything as it was.
    if (std::ranges::any_of(rows, isForbidden)) return {.outcome = ListImport::BadLetters};

    Groups groups;
    ListFileContent content{.outcome = ListImport::NoSymbols};
    for (const std::vector<CString>& cells : rows) {
        const CString symbol = cells.size() < 2 ? CString() : FindSymbol(cells[1]);
        if (symbol.empty()) {
            content.lost += IsLost(rows, cells);
            continue;
        }
        const CString name = Trim(cells.front());
        auto group = std::ranges::find(groups, name, &Groups::value_type::first);
        // insert returns the place of the new group; the old iterator is void once the vector has
        // grown.
        if (group == groups.end()) group = groups.insert(group, {name, {}});
        group->second.push_back(symbol);
    }
    for (auto& [name, found] : groups) {
        std::vector<CString> symbols;
        AddMissing(symbols, found);
        content.symbols += static_cast<int>(std::ssize(symbols));
        found = std::move(symbols);
    }
    // A group arises only with a symbol, so no groups means that NoSymbols stands.
    if (!groups.empty()) content.outcome = Finish(GetLists().ImportSymbolLists(groups));
    return content;
}

ListFileContent ImportColumn(const Rows& rows, std::size_t column)
{
    std::vector<CString> found;
    ListFileContent content{.outcome = ListImport::NoSymbols};
    for (const std::vector<CString>& cells : rows) {
        const CString symbol = cells.size() > column ? FindSymbol(cells[column]) : CString();
        if (!symbol.empty()) found.push_back(symbol);
        else content.lost += IsLost(rows, cells);
    }
    std::vector<CString> symbols;
    AddMissing(symbols, found);
    if (symbols.empty()) return content;
    content.symbols = static_cast<int>(std::ssize(symbols));
    const CString joined = Join(symbols, ",");
    // The id is made from the symbols, since the name is the same for each import of this kind.
    CListID list(kListUser, MakeListID(joined));
    list.SetNameAndList("CSV" + CString(text::ImportLists), joined);
    content.outcome = Finish(GetLists().AddSymbolList(list, CKYSymbolListMgr::Add::Import));
    return content;
}

ListImport ImportPackage(const CString& path)
{
    std::shared_ptr<ISSFile> store;
    if (!ssFileOpen(path, kStore, 0, kSSFileRead, store)) return ListImport::Failed;
    bool isWhole = true;
    int found = 0;
    for (CString text; found < kMaxLists && store->Read(GetKey(found), text); ++found) {
        CListID list;
        // One bad entry makes the outcome Failed, but those after it are still taken in, so the
        // event below is sent whatever isWhole says.
        isWhole &= list.FromStringForList(text) && GetLists().AddSymbolList(list, CKYSymbolListMgr::Add::Import);
    }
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
        // Unknown ids use up no number: ImportPackage stops at the first missing key, so a gap
        // would cut off the lists behind it.
        if (!GetLists().GetKYSymbolListName(id, name, kListUser)) continue;
        GetLists().GetSymbolListIDs(kListUser, id, symbols);
        CListID list(kListUser, id);
        list.SetNameAndList(name, symbols);
        store->Write(GetKey(count++), list.ToStringForList());
    }
    store->Write(kCount, PackInt(count));
    return store->Close();
}

ListFileContent ImportSymbolListFile(const CString& path)
{
    const CString name = MakeLower(path);
    const bool isTable = name.ends_with(".csv");
    if (!isTable && !name.ends_with(".txt")) return {.outcome = ImportPackage(path)};
    Rows rows;
    for (const CString& line : ReadLines(path))
        if (!Trim(line).empty()) rows.push_back(SplitCells(line));
    // FindSymbolColumn and IsLost take a first row for granted.
    if (rows.empty()) return {.outcome = ListImport::NoSymbols};
    const std::optional<std::size_t> column = FindSymbolColumn(rows, isTable);
    // Column 0 is a value too: only an empty optional leads to ImportNamedLists.
    return column ? ImportColumn(rows, *column) : ImportNamedLists(rows);
}
