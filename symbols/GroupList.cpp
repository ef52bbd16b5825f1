/*
 * Fills lists from the groups of the market. The plain list takes a group's name and symbols as
 * they are. The special one uses the group's single symbol to open a key and reads its members
 * from a tick series; notifications then replace the entries when the members differ.
 */
#include "symbols/GroupList.h"

#include "KYLog/KYLog.h"
#include "kyStock/StockKey.h"
#include "kySymbol/SymbolList.h"

std::optional<CStockList::Content> CGroupList::Read(const CListID& list) const
{
    const int type = GetGroupTypeOfList(list.GetType());
    Content content;
    HKYGROUP group;
    if (GetLists().GetGroupName(type, list.GetID(), content.name) &&
        GetLists().GetGroupHandle(type, list.GetID(), group))
        content.symbols = GetLists().GetGroupSymbols(group);
    return content;
}

CSpecialList::CSpecialList(CKYSymbolListMgr& lists) : CGroupList(lists) {}
CSpecialList::~CSpecialList() = default;

CString CSpecialList::FindSpecialID(const CListID& list) const
{
    // The plain Read always returns a value, so it needs no check here. A group with no symbol or
    // with several gives an empty id.
    const std::vector<SymbolInfo> symbols = CGroupList::Read(list)->symbols;
    return symbols.size() == 1 ? symbols.front().id : CString();
}

// Without a key it was made before the market told of its symbol.
bool CSpecialList::IsUpToDate() const
{
    return key_ && FindSpecialID(GetListID()) == specialID_ && CGroupList::IsUpToDate();
}

bool CSpecialList::Setup(CListID& list, ListNeed need)
{
    // The id and the key must be there before CGroupList::Setup, which calls the overridden Read
    // below: without key_ that finds no members.
    specialID_ = FindSpecialID(list);
    FollowMembers();
    if (!key_) MainLog.Info("The special list %s has no symbol that names its members", list.GetID());
    return CGroupList::Setup(list, need);
}

void CSpecialList::FollowMembers()
{
    key_ = std::make_unique<CTAStockKey>();
    if (key_->Setup(specialID_)) key_->UpdateTick(tick::Members);
    else key_.reset();
}

std::optional<CStockList::Content> CSpecialList::Read(const CListID& list) const
{
    CKYSymbolList members;
    GetLists().GetGroupName(GetGroupTypeOfList(kListSpecial), list.GetID(), members.name);
    for (int entry = 0; key_ && entry < key_->GetTickCurrentIndex(tick::Members); ++entry) {
        CString id;
        key_->GetTickFieldString(tick::Members, entry, field::Member, id);
        members.lines.push_back(TrimRight(id));
    }
    return ReadLines(members);
}

// False: they are the same.
bool CSpecialList::TakeMembers()
{
    // IsUpToDate reads the members anew and compares. Taking equal ones would only throw away the
    // entries' keys, since Take clears the items.
    if (!key_ || CGroupList::IsUpToDate()) return false;
    Take(*Read(GetListID()));
    return true;
}

void CSpecialList::SetActive(bool isActive)
{
    if (!isActive) return key_.reset();
    // Uses the symbol that the last Setup found. Members may have changed while there was no key,
    // so they are compared at once.
    if (!key_) FollowMembers();
    TakeMembers();
}

bool CSpecialList::OnDataNotify(const RvNotify& notify, std::vector<int>* changed, const CStockTable* table)
{
    const bool isOfSeries = notify.code == RvCode::Sunrise || notify.code == RvCode::SymbolTickListChange ||
                            notify.code == RvCode::SymbolTick;
    if (isOfSeries && key_ && key_->OnRvSDataNotify(notify)) return TakeMembers();
    return CGroupList::OnDataNotify(notify, changed, table);
}

CString CSpecialList::GetSpecialName() const
{
    CString name;
    if (!key_ || key_->GetFieldString(field::FullName, name) == kNoInt) return {};
    return name;
}
