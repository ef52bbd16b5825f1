/*
 * Two dialogs edit the customer's symbol lists, and the manager's methods at the end open them.
 * CEditListDlg changes the name and lines of one list; CSymbolListsDlg adds, removes and orders
 * whole lists and opens the other dialog for a single one. Both work on copies, so Cancel drops
 * the changes, and after OK TakeEdited merges them into what the manager holds by then. A row on
 * screen is the place in the vector behind it, hence each change of a vector is followed by
 * showing it again.
 */
#include "kySymbol/ListNames.h"
#include "kySymbol/SymbolList.h"
#include "resources/dialogs/Lists.h"
#include "resources/texts/Lists.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Services.h"
#include "ui/DialogKeys.h"
#include "ui/Lists.h"
#include "ui/MessageBox.h"

namespace
{
// One row up or down.
template <class Items>
bool MayMove(const Items& items, int row, int by)
{
    // Without a selection the row is -1 and nothing moves. Of three items, row 0 may not go up
    // (-1) and row 2 may not go down (3). The signed size keeps the comparison right for negative
    // numbers.
    return row >= 0 && row + by >= 0 && row + by < std::ssize(items);
}

// One list: its name, and its symbols and headings in their order.
class CEditListDlg : public CXTResizeDialog, public ITakesEnter
{
    using Item = dialog::EditList;

public:
    // The other lists are referred to, not copied, and must outlive the dialog; the edited list is
    // a copy that the caller fetches with GetList after OK.
    CEditListDlg(CWnd* owner, const CKYSymbolListMgr& manager, const std::vector<CKYSymbolList>& lists,
                 CKYSymbolList list)
        : CXTResizeDialog(Item::Id, owner), manager_(manager), lists_(lists), list_(std::move(list))
    {
        // These conditions are what Delete and Move rely on: they use the selected row without
        // checking it themselves.
        On(Item::Delete, &CEditListDlg::Delete).When([this] { return lines_.GetCurSel() >= 0; });
        On(Item::Up, [this] { Move(-1); }).When([this] { return MayMove(list_.lines, lines_.GetCurSel(), -1); });
        On(Item::Down, [this] { Move(1); }).When([this] { return MayMove(list_.lines, lines_.GetCurSel(), 1); });
        On(Item::Add, &CEditListDlg::AddSymbols).When(&CEditListDlg::HasTypedLine);
        On(Item::AddHeading, &CEditListDlg::AddHeading);
    }

    const CKYSymbolList& GetList() const { return list_; }

    // Adds what he has typed, and he goes on.
    bool OnEnter() override
    {
        // Noted before AddSymbols, which empties the line on success. The answer is true for
        // refused symbols as well, so Enter is used up and he can correct them.
        const bool isTyping = line_.HasFocus() && HasTypedLine();
        if (isTyping) AddSymbols();
        return isTyping;
    }

protected:
    void DoDataExchange(CDataExchange& dx) override { dx(Item::Name, list_.name); }

    bool OnInitDialog() override
    {
        SetResize(kWide, {Item::Name.value});
        SetResize(kWhole, {Item::Lines.value});
        SetResize(kTopRight, {Item::Delete.value, Item::Up.value, Item::Down.value});
        SetResize(kBottomRight, {Item::Add.value, Item::AddHeading.value, Item::Ok.value, Item::Cancel.value});
        lines_.InsertColumn(0, text::SymbolCode, 110);
        lines_.InsertColumn(1, text::SymbolName, 166);
        ShowLines(0);
        // A list whose id is not among the others has just been made by New and is not stored yet.
        const bool isNew = std::ranges::find(lists_, list_.id, &CKYSymbolList::id) == lists_.end();
        if (!isNew) line_.SetFocus(); // he comes for its symbols, not for its name
        // False tells the dialog that the focus was set here; true leaves it to the first control,
        // so a new list begins with its name.
        return isNew;
    }

    void OnOK() override
    {
        // Symbols that he typed but did not add are taken along. If they are refused, the dialog
        // stays open rather than losing them.
        if ((HasTypedLine() && !AddSymbols()) || !FromControls()) return;
        list_.name = Trim(list_.name);
        // The list's own id goes along, because its present name is found among the lists too and
        // must not count as taken.
        if (CheckListName(*this, lists_, list_.name, list_.id)) EndDialog(DialogResult::Ok);
    }

private:
    void ShowLines(int selected)
    {
        lines_.DeleteAllItems();
        for (int row = 0; const CString& line : list_.lines) {
            CString name;
            // A heading is stored with a colon in front: ":Banks" shows "Banks" in the column of
            // names and leaves the code empty.
            if (IsHeading(line)) name = line.substr(line.find(':') + 1);
            else manager_.GetSymbolTableMgr().LookUpSymbolGetString(field::Name, line, {}, name);
            lines_.InsertItem(row, IsHeading(line) ? CString() : line);
            lines_.SetItemText(row++, 1, name);
        }
        // After the last of three rows is deleted, selected is 2 and becomes 1. An empty list
        // gives -1, which is no selection.
        lines_.SetCurSel(std::min(selected, static_cast<int>(list_.lines.size()) - 1));
    }

    void Delete()
    {
        const int row = lines_.GetCurSel();
        list_.lines.erase(list_.lines.begin() + row);
        ShowLines(row);
    }

    void Move(int by)
    {
        const int row = lines_.GetCurSel();
        std::swap(list_.lines[row], list_.lines[row + by]);
        ShowLines(row + by);
    }

    // Behind the selected line.
    void Insert(const std::vector<CString>& lines)
    {
        // With no selection the place is 0, the front. With row 1 selected and two new lines the
        // place is 2, and the selection moves to row 3, the last one added. If there are no new
        // lines, the selection stays where it was.
        const int place = lines_.GetCurSel() + 1;
        list_.lines.insert(list_.lines.begin() + place, lines.begin(), lines.end());
        line_.SetWindowText({});
        line_.SetFocus();
        ShowLines(place + static_cast<int>(lines.size()) - 1);
    }

    bool HasTypedLine() const { return !Trim(line_.GetWindowText()).empty(); }

    bool AddSymbols()
    {
        std::vector<CString> ids;
        const bool isTaken = ResolveSymbols(*this, manager_, line_.GetWindowText(), ids);
        if (isTaken) {
            // AddMissing works on a copy and appends what the list lacks; the tail behind the old
            // count is then inserted at the selected line instead. With A,B in the list and B,C
            // typed, the tail is C alone.
            std::vector<CString> lines = list_.lines;
            const std::ptrdiff_t count = std::ssize(lines);
            AddMissing(lines, ids);
            Insert({lines.begin() + count, lines.end()});
        } else if (GetSafeHwnd()) {
            line_.SetFocus();
            line_.SelectAll();
        }
        // OnOK stays open on false.
        return isTaken;
    }

    void AddHeading()
    {
        const CString caption = Trim(line_.GetWindowText());
        // An empty line is allowed and gives a heading without a caption. A comma or semicolon is
        // refused, and the text stays in the line.
        if (caption.find_first_of(",;") == CString::npos) Insert({":" + caption});
        else ShowMessage(this, text::WrongListName);
    }

    const CKYSymbolListMgr& manager_;
    const std::vector<CKYSymbolList>& lists_;
    CKYSymbolList list_;

    CListCtrl lines_{this, Item::Lines};
    CEdit line_{this, Item::Line};
};

// All lists of the customer.
class CSymbolListsDlg : public CXTResizeDialog
{
    using Item = dialog::SymbolLists;

public:
    // Takes its own copy of the lists, which the caller compares with the state before to see
    // whether anything changed.
    CSymbolListsDlg(CWnd* owner, const CKYSymbolListMgr& manager)
        : CXTResizeDialog(Item::Id, owner), manager_(manager), lists_(manager.GetSymbolLists())
    {
        On(Item::New, &CSymbolListsDlg::New);
        On(Item::Edit, &CSymbolListsDlg::Edit).When([this] { return shown_.GetCurSel() >= 0; });
        // Delete is barred for system lists as well as without a selection, and the handler itself
        // does not ask again.
        On(Item::Delete, &CSymbolListsDlg::Delete).When(&CSymbolListsDlg::MayDelete);
        On(Item::Up, [this] { Move(-1); }).When([this] { return MayMove(lists_, shown_.GetCurSel(), -1); });
        On(Item::Down, [this] { Move(1); }).When([this] { return MayMove(lists_, shown_.GetCurSel(), 1); });
        On(Item::Lists, LBN_DBLCLK, &CSymbolListsDlg::OnDoubleClick);
    }

    const std::vector<CKYSymbolList>& GetLists() const { return lists_; }

protected:
    bool OnInitDialog() override
    {
        SetResize(kWhole, {Item::Lists.value});
        SetResize(kTopRight, {Item::New.value, Item::Edit.value, Item::Delete.value, Item::Up.value, Item::Down.value});
        SetResize(kBottomRight, {Item::Ok.value, Item::Cancel.value});
        ShowLists(0);
        return true;
    }

private:
    void ShowLists(int selected)
    {
        shown_.ResetContent();
        for (const CKYSymbolList& list : lists_)
            shown_.AddString(list.name);
        shown_.SetCurSel(std::min(selected, static_cast<int>(lists_.size()) - 1));
    }

    bool EditList(CKYSymbolList& list)
    {
        CEditListDlg dialog(this, manager_, lists_, list);
        // The list, which may be an element of lists_, is written only after OK, so a cancelled
        // edit leaves it alone.
        if (dialog.DoModal() != DialogResult::Ok) return false;
        list = dialog.GetList();
        return true;
    }

    void New()
    {
        // Stays out of lists_ until OK: that is how CEditListDlg knows it as new, and nothing has
        // to be removed on Cancel.
        CKYSymbolList list{{MakeListID(), text::NewListName}, {}};
        if (!EditList(list)) return;
        lists_.push_back(std::move(list));
        ShowLists(static_cast<int>(lists_.size()) - 1);
    }

    void Edit()
    {
        const int row = shown_.GetCurSel();
        if (EditList(lists_[static_cast<std::size_t>(row)])) ShowLists(row);
    }

    // The lists that every customer has stay.
    bool MayDelete() const
    {
        const int row = shown_.GetCurSel();
        // The row is tested first, as -1 would make a wild index in the second part.
        return row >= 0 && !manager_.IsSystemList(lists_[static_cast<std::size_t>(row)].id);
    }
    void Delete()
    {
        const int row = shown_.GetCurSel();
        lists_.erase(lists_.begin() + row);
        ShowLists(row);
    }

    void Move(int by)
    {
        const int row = shown_.GetCurSel();
        std::swap(lists_[row], lists_[row + by]);
        // The selection goes along with the moved list, so he can press the button again to move
        // it further.
        ShowLists(row + by);
    }
    void OnDoubleClick(int) { Edit(); }

    const CKYSymbolListMgr& manager_;
    std::vector<CKYSymbolList> lists_;

    CListBox shown_{this, Item::Lists};
};
} // namespace

// Other main windows go on while a dialog is open.
void CKYSymbolListMgr::TakeEdited(CWnd* owner, const std::vector<CKYSymbolList>& before,
                                  const std::vector<CKYSymbolList>& edited)
{
    // A merge of three states: before and edited show what the customer changed, and the present
    // lists what has changed elsewhere meanwhile. Setting the edited lists directly would undo the
    // latter. If the manager answers false, he is told that they will be saved later.
    if (!SetSymbolLists(MergeLists(before, edited, GetSymbolLists())))
        ShowMessage(owner, Format(text::SavedLater, CString(text::SymbolListsFile)), MB_ICONSTOP);
}

bool CKYSymbolListMgr::DoGroupListUI(CWnd* owner, const CString& id)
{
    // Held so that it can be asked for again after the dialog, when the owner may be gone.
    const WndPtr<CWnd> window(owner);
    // Kept unchanged beside the working copy, as the merge needs the state from which the editing
    // began.
    const std::vector<CKYSymbolList> before = GetSymbolLists();
    std::vector<CKYSymbolList> lists = before;
    const auto list = std::ranges::find(lists, id, &CKYSymbolList::id);
    // An unknown id opens no dialog.
    if (list == lists.end()) return false;
    CEditListDlg dialog(owner, *this, lists, *list);
    // OK without a change counts as Cancel: nothing is merged and the answer is false.
    if (dialog.DoModal() != DialogResult::Ok || dialog.GetList() == *list) return false;
    *list = dialog.GetList();
    TakeEdited(window.get(), before, lists);
    return true;
}

bool CKYSymbolListMgr::DoSymbolListUI(CWnd* owner)
{
    const WndPtr<CWnd> window(owner);
    const std::vector<CKYSymbolList> before = GetSymbolLists();
    CSymbolListsDlg dialog(owner, *this);
    // Compares order as well as content, so merely moving a list counts as a change.
    if (dialog.DoModal() != DialogResult::Ok || dialog.GetLists() == before) return false;
    TakeEdited(window.get(), before, dialog.GetLists());
    TellListsChanged(true);
    return true;
}
