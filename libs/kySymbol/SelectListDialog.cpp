/*
 * Offers the lists a customer can choose from as a tree and returns the chosen one. Each item that
 * stands for a list carries its number in lists_, counted from 1, and titles carry none, which
 * reads as 0. That number decides whether the Ok button is enabled and which list is taken.
 * DoSelectUI passes in the present list, which is marked if the tree has it.
 */
#include "RvProxy/SymbolGroups.h"
#include "kySymbol/SymbolList.h"
#include "resources/dialogs/Lists.h"
#include "resources/texts/Symbols.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

namespace
{
// Watch lists, holdings and the market's groups in one tree.
class CSelectListDlg : public CXTResizeDialog
{
    using Item = dialog::SelectList;

public:
    CSelectListDlg(CWnd* owner, const CKYSymbolListMgr& manager, CListID list)
        : CXTResizeDialog(Item::Id, owner), manager_(manager), list_(std::move(list))
    {
        On(Item::Lists, TVN_SELCHANGED, &CSelectListDlg::OnSelected);
        On(Item::Lists, TVN_DBLCLK, &CSelectListDlg::OnDoubleClick);
    }

    const CListID& GetList() const { return list_; }

protected:
    bool OnInitDialog() override
    {
        SetResize(kWhole, {Item::Lists.value});
        SetResize(kBottomRight, {Item::Ok.value, Item::Cancel.value});
        AddLists(text::MyLists, kListUser);
        AddLists(text::MyHoldings, kListHoldings);
        AddGroups();
        // Sets the button for the state at the start, when perhaps no list is marked.
        OnSelected(tree_.GetSelectedItem());
        return true;
    }

    void OnOK() override
    {
        // A double click comes here without passing the button, so titles have to be turned away
        // here too.
        const auto place = static_cast<std::size_t>(tree_.GetItemData(tree_.GetSelectedItem()));
        if (place == 0) return; // a title above lists
        list_ = lists_[place - 1];
        EndDialog(DialogResult::Ok);
    }

private:
    void Add(const CString& name, HTREEITEM parent, CListID list)
    {
        lists_.push_back(std::move(list));
        // The list is stored first, so the size is already its number: the first gets 1 and is
        // found at lists_[0].
        const HTREEITEM item = tree_.InsertItem(name, static_cast<std::int64_t>(lists_.size()), parent);
        // Equality looks at kind and id, so a changed name does not matter.
        if (lists_.back() == list_) tree_.SelectItem(item);
    }

    void AddLists(const CString& title, int kind)
    {
        // A kind without lists gets no title either.
        if (manager_.GetKYSymbolListCount(kind) == 0) return;
        const HTREEITEM parent = tree_.InsertItem(title);
        KYSymbolListInfo info;
        // Ends when the manager has no list at that index.
        for (int index = 0; manager_.GetKYSymbolListInfo(index, info, kind); ++index)
            Add(info.name, parent, CListID(kind, info.id));
        tree_.Expand(parent);
    }

    void AddGroups()
    {
        GroupInfo group, member;
        for (int index = 0; manager_.GetGroupInfo(kSystemGroups, {}, index, group); ++index) {
            const HTREEITEM parent = tree_.InsertItem(group.name);
            const HKYGROUP handle{kSystemGroups, group.key};
            // The key of the upper group selects the groups below it. Upper group "T" and member
            // "C" give the id "T,C", the form that FindGroup takes apart again.
            for (int below = 0; manager_.GetGroupInfo(kSystemGroups, handle, below, member); ++below)
                Add(member.name, parent, CListID(kListGroup, group.key + "," + member.key));
        }
    }

    void OnSelected(HTREEITEM item) { GetDlgItem(Item::Ok)->EnableWindow(tree_.GetItemData(item) != 0); }
    void OnDoubleClick(HTREEITEM) { OnOK(); }

    const CKYSymbolListMgr& manager_;
    // Holds the list to mark at first, and the chosen one after Ok.
    CListID list_;
    std::vector<CListID> lists_; // an item's data is its list's number, from 1

    CTreeCtrl tree_{this, Item::Lists};
};
} // namespace

bool CKYSymbolListMgr::DoSelectUI(CWnd* owner, CListID& list) const
{
    CSelectListDlg dialog(owner, *this, list);
    // The caller's list is replaced only on Ok.
    if (dialog.DoModal() != DialogResult::Ok) return false;
    list = dialog.GetList();
    return true;
}
