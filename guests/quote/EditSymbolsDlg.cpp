/*
 * Turns buttons and the Enter key into changes of a quote table's list, all made through
 * CQuoteListEditor. Typed text is first resolved to a symbol, with a search if it names none. Each
 * move or change ends in Show, which tells the table and then brings the buttons up to date. The
 * editor and the lists are held by reference and must outlive the dialog.
 */
#include "quote/EditSymbolsDlg.h"

#include "RvProxy/Fields.h"
#include "kySymbol/SymbolList.h"
#include "kySymbol/TypedSymbol.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Symbols.h"
#include "ui/Bitmap.h"
#include "ui/MessageBox.h"

CEditSymbolsDlg::CEditSymbolsDlg(CWnd& table, CQuoteListEditor& editor, const CKYSymbolListMgr& lists)
    : CDialog(Item::Id, &table), table_(table.GetSafeHwnd()), editor_(editor), lists_(lists)
{
    On(Item::CursorUp, [this] { MoveCursor(RowStep::Up); });
    On(Item::CursorDown, [this] { MoveCursor(RowStep::Down); });
    On(Item::MoveUp, [this] { Show(editor_.MoveSymbol(RowStep::Up)); });
    On(Item::MoveDown, [this] { Show(editor_.MoveSymbol(RowStep::Down)); });
    On(Item::Delete, [this] { Show(editor_.DeleteSymbol()); });
    On(Item::Search, [this] { SearchSymbol(); });
    On(Item::InsertBefore, [this] { AddSymbol(CStockList::Place::Before); });
    On(Item::InsertAfter, [this] { AddSymbol(CStockList::Place::After); });
    On(Item::Replace, &CEditSymbolsDlg::ReplaceSymbol);
}

CEditSymbolsDlg::~CEditSymbolsDlg() = default;

bool CEditSymbolsDlg::OnInitDialog()
{
    SetupButtons();
    UpdateButtons();
    entry_.SetFocus();
    // False keeps the focus on the entry; true would let the dialog choose the control itself.
    return false;
}

void CEditSymbolsDlg::SetupButtons()
{
    static constexpr std::pair<ControlId<CButton>, int> kPictures[] = {
        {Item::Search, 2},
        {Item::CursorUp, 3},
        {Item::CursorDown, 4},
        {Item::MoveUp, 3},
        {Item::MoveDown, 4},
        {Item::InsertBefore, 8},
        {Item::InsertAfter, 9},
        {Item::Replace, 10},
    };
    constexpr int kDeletePicture = 1;
    const CImageList pictures(bitmap::ListButtons);
    for (const auto& [button, picture] : kPictures)
        GetDlgItem(button)->SetBitmap(pictures.GetImage(picture));
    GetDlgItem(Item::Delete)->SetBitmap(CImageList(bitmap::FileButtons).GetImage(kDeletePicture));
}

void CEditSymbolsDlg::UpdateButtons()
{
    const auto enable = [this](ControlId<CButton> first, ControlId<CButton> second, bool isEnabled) {
        GetDlgItem(first)->EnableWindow(isEnabled);
        GetDlgItem(second)->EnableWindow(isEnabled);
    };
    const CString symbol = editor_.GetCursorSymbol();
    // Both buttons of a direction share one condition: there must be a symbol on that side to go
    // to or to change places with.
    enable(Item::CursorUp, Item::MoveUp, editor_.HasSymbolBeyondCursor(RowStep::Up));
    enable(Item::CursorDown, Item::MoveDown, editor_.HasSymbolBeyondCursor(RowStep::Down));
    enable(Item::Delete, Item::Replace, !symbol.empty());
    cursorSymbol_.SetWindowText(FormatSymbolText(symbol));
}

CString CEditSymbolsDlg::FormatSymbolText(const CString& symbol) const
{
    const CSymbolTableMgr& table = lists_.GetSymbolTableMgr();
    SymbolInfo info;
    // A symbol that the table does not know is shown just as it is.
    return table.GetSymbolInfo(symbol, info) ? table.HandleDefaultExchangeSymbol(symbol) + " " + info.name : symbol;
}

// --- The entry

std::optional<CString> CEditSymbolsDlg::FindTypedSymbol() const
{
    return LookUpTypedSymbol(lists_.GetSymbolTableMgr(), entry_.GetWindowText());
}

CString CEditSymbolsDlg::SearchSymbol()
{
    SymbolInfo found;
    // The dialog can be gone when the search returns, and then there is no entry left to write to.
    if (!lists_.DoSearchUI(this, Trim(entry_.GetWindowText()), found) || !GetSafeHwnd())
        return {}; // it ends with its table
    entry_.SetWindowText(FormatSymbolText(found.id));
    return found.id;
}

CString CEditSymbolsDlg::ResolveEntry()
{
    const std::optional<CString> symbol = FindTypedSymbol();
    return symbol ? *symbol : SearchSymbol();
}

// Adds what was typed; it would close the dialog otherwise, after each symbol. What had to be searched for is shown
// first.
bool CEditSymbolsDlg::OnEnter()
{
    if (!entry_.HasFocus()) return false;
    // A search only fills the entry, so it takes another Enter to add what was found.
    if (!FindTypedSymbol()) SearchSymbol();
    else AddSymbol(CStockList::Place::After);
    return true;
}

// --- Changes

void CEditSymbolsDlg::MoveCursor(RowStep step)
{
    editor_.MoveCursor(step);
    // A moved cursor concerns the table as much as a changed row; this outcome brings no message.
    Show(CQuoteListEditor::Outcome::Changed);
}

void CEditSymbolsDlg::AddSymbol(CStockList::Place place)
{
    const CString symbol = ResolveEntry();
    if (symbol.empty()) return;
    // The entry is emptied before Show, which may stop at a message box; the symbol is already in
    // hand.
    entry_.SetWindowText({});
    entry_.SetFocus();
    Show(editor_.AddSymbol(symbol, place));
}

void CEditSymbolsDlg::ReplaceSymbol()
{
    const CString symbol = ResolveEntry();
    if (symbol.empty()) return;
    entry_.SetWindowText({});
    Show(editor_.ReplaceSymbol(symbol));
}

void CEditSymbolsDlg::Show(CQuoteListEditor::Outcome outcome)
{
    // Sent and not posted, so the table has dealt with the change before the buttons are set. The
    // message box comes last because it waits for the customer.
    SendMessage(table_, WM_ROWSEDITED());
    UpdateButtons();
    if (outcome == CQuoteListEditor::Outcome::Exists) ShowMessage(this, text::SymbolExists);
}
