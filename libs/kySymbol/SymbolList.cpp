/*
 * Keeps the customer's lists, the lists of what his accounts hold, and the file behind the former.
 * Loading reads the file, adds shipped lists that are missing and puts the result in place through
 * TakeStored. Changes are made under the exclusive lock and marked by isChanged; SaveSymbolList
 * then writes them and takes over what the file merged in from another program. Holdings are never
 * written; they are rebuilt when an account service logs in. Questions are answered with copies
 * made under the shared lock.
 */
#include "kySymbol/SymbolList.h"

#include "kyRcFile/RcFile.h"
#include "kySymbol/Inside.h"
#include "kySymbol/ListNames.h"
#include "resources/texts/Symbols.h"

namespace
{
using Lists = std::vector<CKYSymbolList>;

constexpr const char* kFileName = "\\SymbolList.xml";
constexpr const char* kSystemList = "ZELKSYSLIST"; // followed by its number
constexpr const char* kAllHoldings = "ALLMYSTOCKLISTS";

// A template, so that it gives a changeable iterator for changeable lists and a const one for
// others.
template <class Of>
auto Find(Of& lists, const CString& id)
{
    return std::ranges::find(lists, id, &CKYSymbolList::id);
}

Lists ReadLists(const CXmlNode& root)
{
    Lists lists;
    for (const CXmlNode& node : root.GetChildren("List"))
        lists.push_back(
            {{node.GetAttribute("ID"), node.GetAttribute("Name")}, Split(node.GetAttribute("Symbols"), ",")});
    return lists;
}

// Appends to the root it is given, so MergeListFiles can refill an existing element; otherwise a
// new one is made.
CXmlNode WriteLists(const Lists& lists, CXmlNode root = MakeXml("SymbolList"))
{
    for (const CKYSymbolList& list : lists) {
        CXmlNode node = root.AppendChild("List");
        node.SetAttribute("ID", list.id);
        node.SetAttribute("Name", list.name);
        node.SetAttribute("Symbols", Join(list.lines, ","));
    }
    return root;
}

Lists GetShippedLists(const std::vector<CString>& firstSymbols)
{
    CString contents;
    kyRcLoadFile("lists.xml", contents);
    Lists lists = ReadLists(ReadXml(contents));
    // The first lists take their members from firstSymbols, by position. With three lists and two
    // entries, the third keeps the members from the shipped file.
    for (std::size_t list = 0; list < std::min(lists.size(), firstSymbols.size()); ++list)
        lists[list].lines = Split(firstSymbols[list], ",");
    return lists;
}

void AddShippedLists(Lists& lists, const std::vector<CString>& firstSymbols)
{
    int place = 0;
    for (CKYSymbolList& shipped : GetShippedLists(firstSymbols)) {
        // A missing list goes where it stands among the shipped ones: with A,B,C shipped and A,X
        // present, the result is A,B,C,X. Lists that are there already keep their place and
        // contents.
        if (Find(lists, shipped.id) == lists.end())
            lists.insert(lists.begin() + std::min(place, static_cast<int>(lists.size())), std::move(shipped));
        ++place;
    }
}

// The text forms of a list are cut at these two.
CString MakeListName(const CString& name) { return Replace(Replace(name, ",", "_"), ";", "_"); }

CString MakeFreeName(const Lists& lists, const CString& name)
{
    CString free = name;
    // Counts from 2: where "Tech" and "Tech(2)" are taken, the result is "Tech(3)".
    for (int number = 2; std::ranges::find(lists, free, &CKYSymbolList::name) != lists.end(); ++number)
        free = Format("%s(%d)", name, number);
    return free;
}

// All that the accounts hold, and a list for each account.
Lists MakeHoldingLists(const std::map<CString, std::vector<AccountHolding>>& holdings)
{
    Lists lists;
    std::vector<CString> all;
    for (const auto& [service, accounts] : holdings) {
        for (const AccountHolding& holding : accounts) {
            AddMissing(all, holding.symbols);
            // The kind is part of the id, so equal account names of two kinds stay apart: kind 2
            // and account "AB" give "2AB".
            lists.push_back({{Format("%d%s", holding.kind, holding.account), holding.account}, holding.symbols});
        }
    }
    // The list of everything comes first, with each symbol once. Without accounts there is no list
    // at all, not an empty one.
    if (!lists.empty()) lists.insert(lists.begin(), {{kAllHoldings, text::MyHoldings}, std::move(all)});
    return lists;
}

// Checked before positions are cast to an unsigned type, where a negative one would become huge.
bool IsIn(const std::vector<CString>& lines, int position)
{
    return position >= 0 && position < static_cast<int>(lines.size());
}

// A comma would split the line in two when the list is read again, and a semicolon would cut the
// text form. A colon is allowed, as headings have one.
bool IsLine(const CString& text) { return !text.empty() && text.find_first_of(",;") == CString::npos; }
} // namespace

void MergeListFiles(CXmlNode own, const CXmlNode& before, const CXmlNode& now)
{
    // All three are read before the elements are removed, since own is both a source and the
    // target.
    const Lists merged = MergeLists(ReadLists(before), ReadLists(own), ReadLists(now));
    for (CXmlNode& list : own.GetChildren())
        list.Remove();
    WriteLists(merged, own);
}

// Takes the lock itself, so callers must not hold it.
void CKYSymbolListMgr::Inside::TakeStored(Lists stored)
{
    AddShippedLists(stored, firstSymbols);
    // The file learns the state with the shipped lists already in it, the same as what is kept in
    // memory.
    file.Know(WriteLists(stored));
    const std::scoped_lock guard(lock);
    lists = std::move(stored);
}

bool IsHeading(const CString& line) { return line.find(':') != CString::npos; }

CKYSymbolListMgr::CKYSymbolListMgr(const ISymbolSource& source) : inside_(std::make_unique<Inside>(source)) {}
// Defined here because unique_ptr needs the complete Inside to delete it.
CKYSymbolListMgr::~CKYSymbolListMgr() = default;

CSymbolTableMgr& CKYSymbolListMgr::GetSymbolTableMgr() const { return inside_->table; }

bool CKYSymbolListMgr::Init(const CString& userDataFolder, const std::vector<CString>& firstSymbols)
{
    // Changes still waiting belong to the old folder, so they are written before the new one is
    // set.
    SaveSymbolList();
    inside_->folder = userDataFolder;
    inside_->firstSymbols = firstSymbols;
    UpdateKYSymbolList();
    UpdateGroups();
    return true;
}

void CKYSymbolListMgr::UpdateKYSymbolList()
{
    // Loading replaces the lists in memory, so unsaved changes have to be written first.
    SaveSymbolList();
    inside_->TakeStored(ReadLists(inside_->file.Load(inside_->folder + kFileName, inside_->trouble)));
}

// Hands a trouble out once; the next call gets None until a load reports another.
FileTrouble CKYSymbolListMgr::TakeFileTrouble() { return std::exchange(inside_->trouble, FileTrouble::None); }

bool CKYSymbolListMgr::SaveSymbolList()
{
    // With nothing changed the file is left alone, and that counts as success.
    if (!std::exchange(inside_->isChanged, false)) return true;
    const CXmlNode root = WriteLists(inside_->lists);
    const bool isSaved = inside_->file.Save(root);
    // Saving may change root by merging, so it is read back and compared with what is in memory.
    Lists merged = ReadLists(root);
    if (merged != inside_->lists) inside_->TakeStored(std::move(merged)); // another program has changed some since
    return isSaved;
}

int CKYSymbolListMgr::GetKYSymbolListCount(int kind) const
{
    const std::shared_lock guard(inside_->lock);
    return static_cast<int>(inside_->GetLists(kind).size());
}

bool CKYSymbolListMgr::GetKYSymbolListInfo(int index, KYSymbolListInfo& info, int kind) const
{
    const std::shared_lock guard(inside_->lock);
    const Lists& lists = inside_->GetLists(kind);
    if (index < 0 || index >= static_cast<int>(lists.size())) return false;
    // Only the id and the name are taken, without the lines.
    info = lists[static_cast<std::size_t>(index)];
    return true;
}

bool CKYSymbolListMgr::GetSymbolList(const CString& id, CKYSymbolList& list, int kind) const
{
    const std::shared_lock guard(inside_->lock);
    const Lists& lists = inside_->GetLists(kind);
    const auto found = Find(lists, id);
    if (found == lists.end()) return false;
    // Copied under the lock, so the methods built on this one can work on the list after it is
    // released.
    list = *found;
    return true;
}

bool CKYSymbolListMgr::GetKYSymbolListName(const CString& id, CString& name, int kind) const
{
    CKYSymbolList list;
    if (!GetSymbolList(id, list, kind)) return false;
    name = list.name;
    return true;
}

bool CKYSymbolListMgr::CheckValidSymbolList(const CString& id, int kind) const
{
    CString name;
    return GetKYSymbolListName(id, name, kind);
}

int CKYSymbolListMgr::GetDefaultListIdx() const { return GetKYSymbolListCount(kListUser) > 0 ? 0 : -1; }
bool CKYSymbolListMgr::IsSystemList(const CString& id) const { return id.starts_with(kSystemList); }

// Headings stay in the text here; GetSymoblIDList leaves them out. Lines "Banks:", "A", "B" give
// "Banks:,A,B" here and "A,B" there.
bool CKYSymbolListMgr::GetSymbolListIDs(int kind, const CString& id, CString& joined) const
{
    CKYSymbolList list;
    if (!GetSymbolList(id, list, kind)) return false;
    joined = Join(list.lines, ",");
    return true;
}

bool CKYSymbolListMgr::GetSymoblIDList(const CString& id, CString& joined, int kind) const
{
    CKYSymbolList list;
    if (!GetSymbolList(id, list, kind)) return false;
    std::erase_if(list.lines, IsHeading);
    joined = Join(list.lines, ",");
    return true;
}

bool CKYSymbolListMgr::GetKYSymbolInfo(const CString& id, int position, int kind, SymbolInfo& info) const
{
    CKYSymbolList list;
    // Positions count all lines, headings too.
    if (!GetSymbolList(id, list, kind) || !IsIn(list.lines, position)) return false;
    info = inside_->GetInfo(list.lines[static_cast<std::size_t>(position)]);
    return true;
}

bool CKYSymbolListMgr::InsertSymbolList(const CString& id, int position, const CString& symbol, bool before)
{
    return IsLine(symbol) && inside_->ChangeList(id, [&](std::vector<CString>& lines) {
        // An empty list has no valid position, so 0 is let through for its first line.
        if (!IsIn(lines, position) && !(lines.empty() && position == 0)) return false;
        // For lines A,B and position 1, X goes to A,X,B with before and to A,B,X without. In an
        // empty list before makes no difference, since position + 1 would lie past the end.
        lines.insert(lines.begin() + (before || lines.empty() ? position : position + 1), symbol);
        return true;
    });
}

bool CKYSymbolListMgr::ReplaceSymbolList(const CString& id, int position, const CString& symbol)
{
    return IsLine(symbol) && inside_->ChangeList(id, [&](std::vector<CString>& lines) {
        if (!IsIn(lines, position)) return false;
        lines[static_cast<std::size_t>(position)] = symbol;
        return true;
    });
}

bool CKYSymbolListMgr::DeleteSymbolList(const CString& id, int position)
{
    return inside_->ChangeList(id, [&](std::vector<CString>& lines) {
        if (!IsIn(lines, position)) return false;
        lines.erase(lines.begin() + position);
        return true;
    });
}

bool CKYSymbolListMgr::SwapSymbolList(const CString& id, int first, int second)
{
    return inside_->ChangeList(id, [&](std::vector<CString>& lines) {
        // Both are checked before either line moves.
        if (!IsIn(lines, first) || !IsIn(lines, second)) return false;
        std::swap(lines[static_cast<std::size_t>(first)], lines[static_cast<std::size_t>(second)]);
        return true;
    });
}

// Adds a list that came from elsewhere. Register is content with any list of that id, whatever its
// members, while the other mode adds a second list if the members differ. The new id is made from
// the old one and the members, so the same list coming again takes the same steps, meets its
// earlier copy and is not added twice.
bool CKYSymbolListMgr::AddSymbolList(const CListID& list, Add mode)
{
    if (list.GetType() != kListUser || list.GetID().empty()) return false;
    CKYSymbolList added{{list.GetID(), MakeListName(list.GetName())}, Split(list.GetSymbolList(), ",")};
    // Where its id has other members, it gets one that follows from what it is, and so the same when it comes again.
    for (CKYSymbolList own; GetSymbolList(added.id, own, kListUser);
         added.id = MakeListID(added.id + ";" + list.GetSymbolList()))
        if (mode == Add::Register || own.lines == added.lines) return true;
    // A list that is not known yet cannot be registered without members.
    if (mode == Add::Register && added.lines.empty()) return false;
    {
        // Taken only now, as GetSymbolList above locks by itself, and released before
        // SaveSymbolList, which may reach TakeStored.
        const std::scoped_lock guard(inside_->lock);
        // Chosen under the same lock as the insertion, so no other thread can take the name in
        // between.
        added.name = MakeFreeName(inside_->lists, added.name);
        inside_->lists.push_back(std::move(added));
        inside_->isChanged = true;
    }
    return SaveSymbolList();
}

bool CKYSymbolListMgr::ImportSymbolLists(const std::vector<std::pair<CString, std::vector<CString>>>& lists)
{
    {
        const std::scoped_lock guard(inside_->lock);
        for (const auto& [text, symbols] : lists) {
            // Matched by the cleaned name, the one that is stored; otherwise "A,B" would not find
            // its own "A_B" on the next import.
            const CString name = MakeListName(text);
            auto list = std::ranges::find(inside_->lists, name, &CKYSymbolList::name);
            if (list == inside_->lists.end())
                list = inside_->lists.insert(list, CKYSymbolList{{MakeListID(), name}, {}});
            // Existing members keep their order, and only new ones are appended.
            AddMissing(list->lines, symbols);
            inside_->isChanged = true;
        }
    }
    return SaveSymbolList();
}

std::vector<CKYSymbolList> CKYSymbolListMgr::GetSymbolLists() const
{
    const std::shared_lock guard(inside_->lock);
    return inside_->lists;
}

bool CKYSymbolListMgr::SetSymbolLists(std::vector<CKYSymbolList> lists)
{
    {
        const std::scoped_lock guard(inside_->lock);
        // Replaces everything, so changes made since the caller took his copy have to be merged in
        // beforehand, as MergeLists does.
        inside_->lists = std::move(lists);
        inside_->isChanged = true;
    }
    return SaveSymbolList();
}

void CKYSymbolListMgr::TellListsChanged(bool isCountChanged) const { inside_->source.TellListsChanged(isCountChanged); }

void CKYSymbolListMgr::UpdateTSLogin(const CString& service)
{
    // Asked before locking, so readers are not held up by the source.
    auto accounts = inside_->source.GetHoldings(service);
    const std::scoped_lock guard(inside_->lock);
    inside_->holdings[service] = std::move(accounts);
    // Rebuilt from all services, because the first list joins the holdings of every account.
    inside_->holdingLists = MakeHoldingLists(inside_->holdings);
}

bool CKYSymbolListMgr::GetTSSymbolLists(const CString& service, int accountKind, const CString& account,
                                        CString& joined) const
{
    const std::shared_lock guard(inside_->lock);
    const auto accounts = inside_->holdings.find(service);
    if (accounts == inside_->holdings.end()) return false;
    std::vector<CString> symbols;
    bool found = false;
    for (const AccountHolding& holding : accounts->second) {
        // An empty account stands for all accounts of that kind.
        if (holding.kind != accountKind || (!account.empty() && holding.account != account)) continue;
        AddMissing(symbols, holding.symbols);
        found = true;
    }
    // An account without symbols gives true and an empty text; where no account matches, joined is
    // left alone.
    if (found) joined = Join(symbols, ",");
    return found;
}

void CKYSymbolListMgr::ReLoadDefaultExch()
{
    // The customer's own order comes before the one from the login. Setting an empty order goes
    // back to the latter.
    inside_->table.SetDefaultExchanges(inside_->userOrder.empty() ? inside_->source.GetDefaultExchanges()
                                                                  : inside_->userOrder);
}

void CKYSymbolListMgr::SetUserDefaultExch(const std::vector<int>& order)
{
    inside_->userOrder = order;
    ReLoadDefaultExch();
}

bool CKYSymbolListMgr::IsDefaultExchange(int exchange) const
{
    // Only the first in the order counts: with 3,7 the answer is true for 3 and false for 7.
    return inside_->table.GetDefaultExchanges().front() == exchange;
}
