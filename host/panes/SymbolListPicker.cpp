/*
 * Fills two boxes from the symbol list manager and keeps categories_ and lists_ beside them, so
 * that a position in a box is an index into its vector. SelectListID rebuilds the categories;
 * choosing one empties and refills the lists. Attach has to come first, and without a manager both
 * boxes stay empty.
 */
#include "panes/SymbolListPicker.h"

#include "model/ModeData.h"
#include "resources/texts/Symbols.h"
#include "symbols/StockList.h"
#include "symbols/StockMgr.h"

namespace
{
const CKYSymbolListMgr* GetLists() { return GetStockMgr() ? GetStockMgr()->GetSymbolListMgr() : nullptr; }

// The kinds of lists that a kind of pane is offered.
std::vector<int> GetListKinds(int paneKind)
{
    switch (paneKind) {
    case pane::Tick:
    case pane::Quote:
    case pane::KChart: return {kListUser, kListHoldings, kListGroup, kListSpecial, kListExtraGroup};
    case pane::Deals:
    case pane::Signal:
    case pane::News:
    case pane::MultiChart:
    case pane::Effect: return {kListUser, kListHoldings, kListGroup, kListExtraGroup};
    default: return {};
    }
}

// The customer's default list has a name of its own. A new pane, which names none yet, will take it.
CListID GetPlainID(const CListID& list, const CKYSymbolListMgr& lists)
{
    KYSymbolListInfo usual;
    const bool isUsual = list.GetType() == kListDefault || list == CListID();
    // If there is no default list to be found, the list goes on to the next line unchanged.
    if (isUsual && lists.GetKYSymbolListInfo(lists.GetDefaultListIdx(), usual, kListUser)) return {kListUser, usual.id};
    return list.GetType() == kListAllSymbols ? CListID(kListUser, list.GetID()) : list;
}
} // namespace

void CSymbolListPicker::Attach(CComboBox& categories, CComboBox& lists)
{
    categoryBox_ = &categories;
    listBox_ = &lists;
    SelectListID(pane::None, nullptr);
}

void CSymbolListPicker::SelectListID(int paneKind, const CListID* list)
{
    if (!categoryBox_ || !listBox_) return;
    paneKind_ = paneKind;
    FillCategories();
    // Select may have chosen a category before it failed to find the list; -1 takes that back and
    // empties the second box.
    if (!list || !GetLists() || !Select(GetPlainID(*list, *GetLists()))) SelectCategory(-1);
}

bool CSymbolListPicker::Select(const CListID& list)
{
    // The id of a group's list is the group's key, a comma and the member's key, as FillLists
    // builds it: "G1,A" gives "G1". For other kinds the group is empty, which matches the
    // categories without one.
    const CString group = GetGroupTypeOfList(list.GetType()) ? list.GetID().substr(0, list.GetID().find(',')) : "";
    const auto category = std::ranges::find_if(categories_, [&](const Category& each) {
        return each.listKind == list.GetType() && CompareNoCase(each.group, group) == 0;
    });
    if (category == categories_.end()) return false;
    // Fills lists_ for this category, so the search below has to come after it. The first list is
    // selected until the right one is found.
    SelectCategory(static_cast<int>(category - categories_.begin()));

    const auto found = std::ranges::find_if(
        lists_, [&](const CListID& each) { return CompareNoCase(each.GetID(), list.GetID()) == 0; });
    if (found == lists_.end()) return false;
    SelectList(static_cast<int>(found - lists_.begin()));
    return true;
}

void CSymbolListPicker::Reload()
{
    // A copy, since refilling clears lists_ while the pointer passed on is still needed.
    const std::optional<CListID> selected = GetSelection();
    SelectListID(paneKind_, selected ? &*selected : nullptr);
}

void CSymbolListPicker::FillCategories()
{
    categoryBox_->ResetContent();
    categories_.clear();
    const CKYSymbolListMgr* const lists = GetLists();
    if (!lists) return;
    const auto add = [this](const CString& name, Category category) {
        categoryBox_->AddString(name);
        categories_.push_back(std::move(category));
    };
    for (const int kind : GetListKinds(paneKind_)) {
        if (kind == kListUser) add(text::MyLists, {.listKind = kind});
        // Holdings are offered only if there is a list of them, his own lists even when there are
        // none.
        if (kind == kListHoldings && lists->GetKYSymbolListCount(kind) > 0) add(text::MyHoldings, {.listKind = kind});
        const int type = GetGroupTypeOfList(kind);
        GroupInfo group;
        // A kind that has no group type gives 0 and adds nothing here.
        for (int index = 0; type != 0 && lists->GetGroupInfo(type, {}, index, group); ++index)
            add(group.name, {.listKind = kind, .group = group.key});
    }
}

void CSymbolListPicker::OnCategoryChanged()
{
    if (!categoryBox_ || !listBox_) return;
    listBox_->ResetContent();
    lists_.clear();
    const int chosen = categoryBox_->GetCurSel();
    if (chosen >= 0 && GetLists()) FillLists(categories_[chosen]);
    // Does nothing if no lists were added.
    SelectList(0);
}

void CSymbolListPicker::FillLists(const Category& category)
{
    const CKYSymbolListMgr& lists = *GetLists();
    const auto add = [&](const CString& name, const CString& id) {
        listBox_->AddString(name);
        lists_.emplace_back(category.listKind, id);
    };
    if (category.group.empty()) {
        KYSymbolListInfo list;
        for (int index = 0; lists.GetKYSymbolListInfo(index, list, category.listKind); ++index)
            add(list.name, list.id);
    } else if (HKYGROUP parent; lists.GetGroupHandle(GetGroupTypeOfList(category.listKind), category.group, parent)) {
        GroupInfo member;
        // The key of the group goes in front, so that Select can find the category again from the
        // id alone.
        for (int index = 0; lists.GetGroupInfo(parent.type, parent, index, member); ++index)
            add(member.name, category.group + "," + member.key);
    }
}

void CSymbolListPicker::SelectCategory(int index)
{
    // Only the upper end is checked, because -1 is allowed and means no category.
    if (!categoryBox_ || index >= std::ssize(categories_)) return;
    categoryBox_->SetCurSel(index);
    // Setting the selection from code sends no notification, so the second box has to be refilled
    // by hand.
    OnCategoryChanged();
}

void CSymbolListPicker::SelectList(int index)
{
    if (listBox_ && index < std::ssize(lists_)) listBox_->SetCurSel(index);
}

std::optional<CListID> CSymbolListPicker::GetSelection() const
{
    const int chosen = listBox_ ? listBox_->GetCurSel() : -1;
    if (chosen < 0 || chosen >= std::ssize(lists_)) return std::nullopt;
    return lists_[chosen];
}
