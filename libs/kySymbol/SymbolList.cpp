#include "kySymbol/SymbolList.h"

#include "core/Xml.h"
#include "kyRcFile/RcFile.h"
#include "kySymbol/ListNames.h"
#include "resources/Texts.h"

#include <map>
#include <shared_mutex>

namespace
{
using Lists = std::vector<CKYSymbolList>;

constexpr const char* kFileName = "\\SymbolList.xml";
constexpr const char* kSystemList = "ZELKSYSLIST"; // followed by its number
constexpr const char* kAllHoldings = "ALLMYSTOCKLISTS";
constexpr const char* kExtraFeature = "BRUX01";
constexpr int kExtraGroups = 101;
constexpr int kVersion = 1;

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

CXmlNode WriteLists(const Lists& lists)
{
    CXmlNode root = MakeXml("SymbolList");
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
    for (std::size_t list = 0; list < std::min(lists.size(), firstSymbols.size()); ++list)
        lists[list].lines = Split(firstSymbols[list], ",");
    return lists;
}

// The text forms of a list are cut at these two.
CString MakeListName(const CString& name) { return Replace(Replace(name, ",", "_"), ";", "_"); }

CString MakeFreeName(const Lists& lists, const CString& name)
{
    CString free = name;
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
            lists.push_back({{Format("%d%s", holding.kind, holding.account), holding.account}, holding.symbols});
        }
    }
    if (!lists.empty()) lists.insert(lists.begin(), {{kAllHoldings, text::MyHoldings}, std::move(all)});
    return lists;
}

bool IsIn(const std::vector<CString>& lines, int position)
{
    return position >= 0 && position < static_cast<int>(lines.size());
}

bool IsLine(const CString& text) { return !text.empty() && text.find_first_of(",;") == CString::npos; }
} // namespace

bool IsHeading(const CString& line) { return line.find(':') != CString::npos; }

struct CKYSymbolListMgr::Inside {
    explicit Inside(const ISymbolSource& from) : source(from), table(from) {}

    const ISymbolSource& source;
    CSymbolTableMgr table;
    CString folder;
    std::vector<CString> firstSymbols;
    std::vector<int> userOrder;

    mutable std::shared_mutex lock; // guards all that follows; only the windows' thread changes it
    Lists lists;
    bool isChanged = false;
    Lists holdingLists;
    std::map<CString, std::vector<AccountHolding>> holdings; // by trading service
    std::vector<FeedGroup> groups;
    bool hasExtraGroups = false;

    const Lists& GetLists(int kind) const { return kind == kListHoldings ? holdingLists : lists; }

    // A change that answers false is none.
    template <class Change>
    bool ChangeList(const CString& id, Change change)
    {
        const std::scoped_lock guard(lock);
        const auto list = Find(lists, id);
        if (list == lists.end() || !change(list->lines)) return false;
        isChanged = true;
        return true;
    }

    SymbolInfo GetInfo(const CString& id) const
    {
        SymbolInfo info;
        if (!table.GetSymbolInfo(id, info)) {
            info.id = id;
            info.code = IsHeading(id) ? id : table.GetSymbolAndExchID(id).first;
        }
        return info;
    }

    bool IsOpen(int type) const { return type != kExtraGroups || hasExtraGroups; }

    std::vector<const FeedGroup*> GetGroupsBelow(int type, const HKYGROUP& parent) const
    {
        std::vector<const FeedGroup*> below;
        for (const FeedGroup& group : groups) {
            if (IsOpen(type) && group.info.id == type && CompareNoCase(group.parent, parent.key) == 0)
                below.push_back(&group);
        }
        return below;
    }

    // By key, by "group,sub-group", at last by name.
    const FeedGroup* FindGroup(int type, const CString& text) const
    {
        if (!IsOpen(type) || text.empty()) return nullptr;
        const auto comma = text.rfind(',');
        const CString parent = comma == CString::npos ? CString() : text.substr(0, comma);
        const CString key = comma == CString::npos ? text : text.substr(comma + 1);
        const FeedGroup* byName = nullptr;
        for (const FeedGroup& group : groups) {
            if (group.info.id != type || (!parent.empty() && CompareNoCase(group.parent, parent) != 0)) continue;
            if (CompareNoCase(group.info.key, key) == 0) return &group;
            if (!byName && group.info.name == key) byName = &group;
        }
        return byName;
    }
};

CKYSymbolListMgr::CKYSymbolListMgr(const ISymbolSource& source) : inside_(std::make_unique<Inside>(source)) {}
CKYSymbolListMgr::~CKYSymbolListMgr() = default;

CSymbolTableMgr& CKYSymbolListMgr::GetSymbolTableMgr() const { return inside_->table; }

bool CKYSymbolListMgr::Init(const CString& userDataFolder, const std::vector<CString>& firstSymbols)
{
    SaveSymbolList(); // of the customer before
    inside_->folder = userDataFolder;
    inside_->firstSymbols = firstSymbols;
    inside_->isChanged = false;
    UpdateKYSymbolList();
    UpdateGroups();
    return true;
}

void CKYSymbolListMgr::UpdateKYSymbolList()
{
    if (!SaveSymbolList()) return; // what is in memory is all there is of the last changes
    Lists lists = ReadLists(LoadXmlFile(inside_->folder + kFileName, kVersion));
    int place = 0;
    for (CKYSymbolList& shipped : GetShippedLists(inside_->firstSymbols)) {
        if (Find(lists, shipped.id) == lists.end())
            lists.insert(lists.begin() + std::min(place, static_cast<int>(lists.size())), std::move(shipped));
        ++place;
    }
    const std::scoped_lock guard(inside_->lock);
    inside_->lists = std::move(lists);
}

bool CKYSymbolListMgr::SaveSymbolList()
{
    if (!inside_->isChanged) return true;
    if (!SaveXmlFile(inside_->folder + kFileName, WriteLists(inside_->lists), kVersion)) return false;
    const std::scoped_lock guard(inside_->lock);
    inside_->isChanged = false;
    return true;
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
    info = lists[static_cast<std::size_t>(index)];
    return true;
}

bool CKYSymbolListMgr::GetSymbolList(const CString& id, CKYSymbolList& list, int kind) const
{
    const std::shared_lock guard(inside_->lock);
    const Lists& lists = inside_->GetLists(kind);
    const auto found = Find(lists, id);
    if (found == lists.end()) return false;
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
    if (!GetSymbolList(id, list, kind) || !IsIn(list.lines, position)) return false;
    info = inside_->GetInfo(list.lines[static_cast<std::size_t>(position)]);
    return true;
}

bool CKYSymbolListMgr::InsertSymbolList(const CString& id, int position, const CString& symbol, bool before)
{
    return IsLine(symbol) && inside_->ChangeList(id, [&](std::vector<CString>& lines) {
        if (!IsIn(lines, position) && !(lines.empty() && position == 0)) return false;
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
        if (!IsIn(lines, first) || !IsIn(lines, second)) return false;
        std::swap(lines[static_cast<std::size_t>(first)], lines[static_cast<std::size_t>(second)]);
        return true;
    });
}

bool CKYSymbolListMgr::AddSymbolList(const CListID& list, Add mode)
{
    if (list.GetType() != kListUser || list.GetID().empty()) return false;
    CKYSymbolList added{{list.GetID(), MakeListName(list.GetName())}, Split(list.GetSymbolList(), ",")};
    CKYSymbolList old;
    const bool exists = GetSymbolList(added.id, old, kListUser);
    if (exists && (mode == Add::Register || old.lines == added.lines)) return true;
    if (mode == Add::Register && added.lines.empty()) return false;
    if (exists) added.id = MakeListID();
    {
        const std::scoped_lock guard(inside_->lock);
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
            const CString name = MakeListName(text);
            auto list = std::ranges::find(inside_->lists, name, &CKYSymbolList::name);
            if (list == inside_->lists.end())
                list = inside_->lists.insert(list, CKYSymbolList{{MakeListID(), name}, {}});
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
        inside_->lists = std::move(lists);
        inside_->isChanged = true;
    }
    return SaveSymbolList();
}

void CKYSymbolListMgr::TellListsChanged(bool isCountChanged) const { inside_->source.TellListsChanged(isCountChanged); }

void CKYSymbolListMgr::UpdateTSLogin(const CString& service)
{
    auto accounts = inside_->source.GetHoldings(service);
    const std::scoped_lock guard(inside_->lock);
    inside_->holdings[service] = std::move(accounts);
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
        if (holding.kind != accountKind || (!account.empty() && holding.account != account)) continue;
        AddMissing(symbols, holding.symbols);
        found = true;
    }
    if (found) joined = Join(symbols, ",");
    return found;
}

void CKYSymbolListMgr::UpdateGroups()
{
    auto groups = inside_->source.GetGroups();
    const std::scoped_lock guard(inside_->lock);
    inside_->groups = std::move(groups);
}

void CKYSymbolListMgr::AddExtraKYInfo(const CString& features)
{
    const std::scoped_lock guard(inside_->lock);
    inside_->hasExtraGroups = features.find(kExtraFeature) != CString::npos;
}

void CKYSymbolListMgr::RemoveExtraKYInfo() { AddExtraKYInfo({}); }

int CKYSymbolListMgr::GetGroupCount(int type, const HKYGROUP& parent) const
{
    const std::shared_lock guard(inside_->lock);
    return static_cast<int>(inside_->GetGroupsBelow(type, parent).size());
}

bool CKYSymbolListMgr::GetGroupInfo(int type, const HKYGROUP& parent, int index, GroupInfo& info) const
{
    const std::shared_lock guard(inside_->lock);
    const auto groups = inside_->GetGroupsBelow(type, parent);
    if (index < 0 || index >= static_cast<int>(groups.size())) return false;
    info = groups[static_cast<std::size_t>(index)]->info;
    return true;
}

bool CKYSymbolListMgr::GetGroupHandle(int type, const CString& key, HKYGROUP& group) const
{
    const std::shared_lock guard(inside_->lock);
    const FeedGroup* const found = inside_->FindGroup(type, key);
    if (found) group = {type, found->parent.empty() ? found->info.key : found->parent + "," + found->info.key};
    return found != nullptr;
}

bool CKYSymbolListMgr::GetGroupName(int type, const CString& key, CString& name) const
{
    const std::shared_lock guard(inside_->lock);
    const FeedGroup* const found = inside_->FindGroup(type, key);
    if (found) name = found->info.name;
    return found != nullptr;
}

std::vector<SymbolInfo> CKYSymbolListMgr::GetGroupSymbols(const HKYGROUP& group) const
{
    std::vector<CString> ids;
    {
        const std::shared_lock guard(inside_->lock);
        if (const FeedGroup* const found = inside_->FindGroup(group.type, group.key)) ids = found->symbols;
    }
    std::vector<SymbolInfo> symbols;
    for (const CString& id : ids)
        symbols.push_back(inside_->GetInfo(id));
    return symbols;
}

bool CKYSymbolListMgr::FindSymoblInGroupList(const CString& symbol, const CListID& list) const
{
    HKYGROUP group;
    const int type = list.GetType() == kListExtraGroup ? kExtraGroups : 1;
    return GetGroupHandle(type, list.GetID(), group) &&
           std::ranges::any_of(GetGroupSymbols(group),
                               [&](const SymbolInfo& info) { return CompareNoCase(info.id, symbol) == 0; });
}

void CKYSymbolListMgr::ReLoadDefaultExch()
{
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
    return inside_->table.GetDefaultExchanges().front() == exchange;
}
