/*
 * Lets the customer pick a symbol from hits that follow his typing. Each change of the text runs
 * Search, which replaces symbols_ and the rows of the list together, so a row's number is also the
 * place of its symbol in the vector. Accepting copies the marked symbol into chosen_, and
 * DoSearchUI hands it to the caller.
 */
#include "kySymbol/SymbolList.h"
#include "resources/dialogs/Lists.h"
#include "resources/texts/Lists.h"
#include "resources/texts/Quotes.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

namespace
{
constexpr int kMostShown = 200;

// Shows what fits the text while it is typed.
class CSearchSymbolDlg : public CXTResizeDialog
{
    using Item = dialog::SearchSymbol;

public:
    CSearchSymbolDlg(CWnd* owner, const CSymbolTableMgr& table, CString text)
        : CXTResizeDialog(Item::Id, owner), table_(table), text_(std::move(text))
    {
        On(Item::Text, EN_CHANGE, &CSearchSymbolDlg::Search);
        On(Item::Found, NM_DBLCLK, &CSearchSymbolDlg::OnDoubleClick);
    }

    const SymbolInfo& GetChosen() const { return chosen_; }

protected:
    bool OnInitDialog() override
    {
        SetResize(kWide, {Item::Text.value});
        SetResize(kWhole, {Item::Found.value});
        SetResize(kBottomLeft, {Item::Nothing.value});
        SetResize(kBottomRight, {Item::Ok.value, Item::Cancel.value});
        found_.InsertColumn(0, text::SymbolCode, 110);
        found_.InsertColumn(1, text::SymbolName, 220);
        input_.SetWindowText(text_);
        input_.SelectAll();
        // Fills the rows for the text that was passed in, before anything is typed.
        Search();
        return true;
    }

    void OnOK() override
    {
        const int row = found_.GetCurSel();
        // With no row marked the dialog stays open.
        if (row < 0) return;
        chosen_ = symbols_[static_cast<std::size_t>(row)]; // what he types on finds others
        EndDialog(DialogResult::Ok);
    }

    // The arrows move the mark while he types.
    bool PreTranslateMessage(const Msg& msg) override
    {
        // Only keys pressed in the input are taken; elsewhere the code is 0 and the message goes
        // the usual way.
        const auto* const pressed = msg.Get(WM_KEYDOWN);
        const int code = pressed && input_.HasFocus() ? std::get<Key>(*pressed).code : 0;
        if (code != VK_UP && code != VK_DOWN) return CXTResizeDialog::PreTranslateMessage(msg);
        const int row = found_.GetCurSel() + (code == VK_DOWN ? 1 : -1);
        // The mark stops at both ends: with three rows, down on row 2 would give 3 and changes
        // nothing.
        if (row >= 0 && row < found_.GetItemCount()) found_.SetCurSel(row);
        // Reported as handled, so the arrow does not move the cursor in the input as well.
        return true;
    }

private:
    void Search()
    {
        const CString typed = Trim(input_.GetWindowText());
        symbols_ = table_.FindSymbols(typed, 0, kMostShown);
        found_.DeleteAllItems();
        for (int row = 0; const SymbolInfo& symbol : symbols_) {
            found_.InsertItem(row, symbol.id);
            found_.SetItemText(row++, 1, symbol.name);
        }
        // An empty input is no failed search, so it brings no message.
        const bool hasNothing = symbols_.empty() && !typed.empty();
        GetDlgItem(Item::Nothing)->SetWindowText(hasNothing ? text::NoSymbolFound : CString());
        // A whole code means the symbol of the customer's first exchange.
        CString id;
        table_.LookUpSymbolGetString(field::ID, typed, {}, id);
        // The symbol that the lookup means is marked, wherever it stands among the hits. If it is
        // not among them, the first row is marked.
        const auto meant = std::ranges::find(symbols_, id, &SymbolInfo::id);
        if (!symbols_.empty())
            found_.SetCurSel(meant == symbols_.end() ? 0 : static_cast<int>(meant - symbols_.begin()));
        GetDlgItem(Item::Ok)->EnableWindow(!symbols_.empty());
    }

    void OnDoubleClick(int row, int)
    {
        // A double click beside the rows must not accept the one marked earlier.
        if (row >= 0) OnOK();
    }

    // Only referred to, so the table must outlive the dialog.
    const CSymbolTableMgr& table_;
    CString text_;
    std::vector<SymbolInfo> symbols_;
    SymbolInfo chosen_;

    CEdit input_{this, Item::Text};
    CListCtrl found_{this, Item::Found};
};
} // namespace

bool CKYSymbolListMgr::DoSearchUI(CWnd* owner, const CString& text, SymbolInfo& symbol) const
{
    CSearchSymbolDlg dialog(owner, GetSymbolTableMgr(), text);
    // When he cancels, the caller's symbol stays as it was.
    if (dialog.DoModal() != DialogResult::Ok) return false;
    symbol = dialog.GetChosen();
    return true;
}
