/*
 * Symbols are put into one of the customer's lists or into a new one. DoSymbolAddUI gives the
 * dialog a copy of the lists, which Add changes once its checks have passed, and TakeEdited then
 * brings the result together with the lists the manager holds by that time. On Cancel the copy is
 * dropped.
 */
#include "kySymbol/ListNames.h"
#include "kySymbol/SymbolList.h"
#include "resources/dialogs/Lists.h"
#include "resources/texts/Symbols.h"
#include "ui/Lists.h"
#include "ui/MessageBox.h"

namespace
{
// Symbols go into one of the lists or into a new one.
class CAddToListDlg : public CXTResizeDialog
{
    using Item = dialog::AddToList;

public:
    // Holds the caller's lists by reference and changes them in place, so they must outlive the
    // dialog.
    CAddToListDlg(CWnd* owner, const CKYSymbolListMgr& manager, std::vector<CKYSymbolList>& lists, CString symbols,
                  int list)
        : CXTResizeDialog(Item::Id, owner), manager_(manager), lists_(lists), symbols_(std::move(symbols)), list_(list)
    {
        On(Item::Lists, LBN_DBLCLK, &CAddToListDlg::OnDoubleClick);
    }

    // A typed name wins over the selected list. The answer stays good after the dialog has closed,
    // as the caller asks for it then.
    bool IsNewList() const { return !name_.empty(); }

protected:
    void DoDataExchange(CDataExchange& dx) override
    {
        dx(Item::Symbols, symbols_);
        dx(Item::NewList, name_);
    }

    bool OnInitDialog() override
    {
        SetResize(kWide, {Item::Symbols.value});
        SetResize(kWhole, {Item::Lists.value});
        SetResize(kBottomRight, {Item::Ok.value, Item::Cancel.value});
        for (const CKYSymbolList& list : lists_)
            shown_.AddString(list.name);
        shown_.SetCurSel(list_);
        return true;
    }

    void OnOK() override
    {
        // When a check fails the dialog stays open, so he can correct his entry.
        if (FromControls() && Add()) EndDialog(DialogResult::Ok);
    }

private:
    bool Add()
    {
        std::vector<CString> ids;
        // Trimmed before IsNewList is asked, or mere blanks would count as the name of a new list.
        name_ = Trim(name_);
        // Comes before any change to the lists, so symbols that are refused leave them untouched.
        if (!ResolveSymbols(*this, manager_, symbols_, ids)) return false;
        if (IsNewList()) {
            if (!CheckListName(*this, lists_, name_)) return false;
            lists_.push_back({{MakeListID(), name_}, ids});
            return true;
        }
        const int list = shown_.GetCurSel();
        if (list < 0) return false;
        std::vector<CString>& lines = lists_[static_cast<std::size_t>(list)].lines;
        // Equal sizes before and after mean that the list had all the symbols: A,B plus B,C grows
        // to three lines, A,B plus B stays at two and he is told so.
        const std::size_t before = lines.size();
        AddMissing(lines, ids);
        if (lines.size() > before) return true;
        ShowMessage(this, text::SymbolExists);
        return false;
    }

    void OnDoubleClick(int row)
    {
        // A double click beside the rows gives a negative row.
        if (row >= 0) OnOK();
    }

    const CKYSymbolListMgr& manager_;
    std::vector<CKYSymbolList>& lists_;
    CString symbols_;
    CString name_;
    int list_;

    CListBox shown_{this, Item::Lists};
};
} // namespace

bool CKYSymbolListMgr::DoSymbolAddUI(CWnd* owner, const CString& symbols, const CString& list)
{
    // The owner may be gone when the dialog ends, so it is held by a WndPtr and asked for again
    // afterwards.
    const WndPtr<CWnd> window(owner);
    const std::vector<CKYSymbolList> before = GetSymbolLists();
    std::vector<CKYSymbolList> lists = before;
    // Callers know the list by its id or by its name.
    const auto chosen =
        std::ranges::find_if(lists, [&](const CKYSymbolList& known) { return known.id == list || known.name == list; });
    // An unknown list selects the first row.
    const int place = chosen == lists.end() ? 0 : static_cast<int>(chosen - lists.begin());

    CAddToListDlg dialog(owner, *this, lists, symbols, place);
    if (dialog.DoModal() != DialogResult::Ok) return false;
    TakeEdited(window.get(), before, lists);
    TellListsChanged(dialog.IsNewList());
    return true;
}
