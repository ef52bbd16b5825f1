// The customer changes his watch list in its table, or takes symbols from any table into one.
#include "quote/QuotePaneWnd.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "frame/MainFrame.h"
#include "kySymbol/SymbolList.h"
#include "kyUtil/DialogGuard.h"
#include "quote/EditSymbolsDlg.h"
#include "quote/QuoteTitleWnd.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Services.h"
#include "resources/texts/Symbols.h"
#include "symbols/StockMgr.h"
#include "ui/MessageBox.h"

using Outcome = CQuoteListEditor::Outcome;

// Ties the editing commands to a table's list and carries each change through to the rows, the
// page and the saved lists. An edit by key goes to the editor and then to FinishEdit, which
// refreshes the table, saves a changed list and reports a symbol that is there already. The edit
// dialog first has the automatic turning stopped, and saves by comparing the lists before and
// after. Where the table's own list cannot be edited, a typed symbol is offered to another list
// through AddToList. Code that runs on after a dialog or a lookup checks through a WndPtr whether
// the table still exists.
void CQuotePaneWnd::HandleEditing()
{
    using Me = CQuotePaneWnd;
    On(cmd::EditSymbols, &Me::OnEditSymbol).When([this] { return editor_.CanEdit(); });
    On(cmd::AddToList, &Me::AddPointedSymbol).When(&Me::HasSymbols);
    On(cmd::AddAllToList, [this] { AddToList(list_->BuildIDText()); }).When(&Me::HasSymbols);
    On(cmd::InsertSymbol, &Me::OnInsertTypedSymbol);
    On(CQuoteTitleWnd::kId, QTN_EDITLIST, &Me::EditList);
    On(WM_ROWSEDITED, &Me::OnRowsEdited);
}

// --- With dialogs. The table may be gone when one ends.

void CQuotePaneWnd::OnEditSymbol()
{
    const WndPtr<CQuotePaneWnd> self(this);
    CSingleDBChecker onlyDialog;
    if (!onlyDialog.Check(this) || !StopCyclingToEdit()) return;
    paging_.RevealCursor();
    ShowView();

    // A copy by value, not a reference: the dialog works on the lists themselves, and only the
    // comparison afterwards tells whether there is anything to save.
    const std::vector<CKYSymbolList> before = GetLists().GetSymbolLists();
    CEditSymbolsDlg dialog(*this, editor_, GetLists());
    editDialog_ = &dialog;
    dialog.DoModal();
    // The table may be gone by now, so the lists come from the stock manager and the owner of a
    // possible message from self.
    if (GetStockMgr() && GetLists().GetSymbolLists() != before) SaveLists(self.get());
}

// True means that editing may go on. The timer stands still while the question is open, so that
// the rows do not move behind it; any answer but Yes starts it again and gives false.
bool CQuotePaneWnd::StopCyclingToEdit()
{
    if (!GetSettings().cycleMode) return true;
    const WndPtr<CQuotePaneWnd> self(this);
    symbolCycle_.Stop();
    const DialogResult answer = ShowMessage(this, text::StopRotationToEdit, MB_YESNO | MB_ICONQUESTION);
    if (!self || !IsReady()) return false;
    // The command inverts cycleMode, which was found set above, so here it switches the turning
    // off.
    if (answer == DialogResult::Yes) return ExecuteCommand(cmd::RotateSymbols);
    StartCycleTimers();
    return false;
}

void CQuotePaneWnd::EditList()
{
    // Works on a copy: whatever SetDefaultListID puts into it, the settings keep the list they
    // had.
    CListID list = *GetSettings().GetListID();
    if (list.GetType() == kListDefault) GetStockMgr()->SetDefaultListID(list);
    CSingleDBChecker onlyDialog;
    if (onlyDialog.Check(this) && GetLists().DoGroupListUI(this, list.GetID()))
        KYSCall(ProgramEvent::SymbolListCountChanged);
}

// The underlying on which the mouse rests, or else the cursor's symbol. One that the market does not know is left out.
void CQuotePaneWnd::AddPointedSymbol()
{
    CString symbol = GetSymbolId();
    // An underlying under the mouse replaces the cursor's symbol; an empty answer from a grid
    // leaves it as it is.
    for (const CQuoteGridWnd* const grid : grids_)
        if (const CString underlying = grid->GetUnderlyingAtMouse(); !underlying.empty()) symbol = underlying;
    if (CStaticKey(symbol).IsKnown()) AddToList(symbol);
    else if (!symbol.empty()) ShowMessage(this, Format(text::SymbolWithoutQuote, symbol), MB_ICONINFORMATION);
}

void CQuotePaneWnd::AddToList(const CString& symbols)
{
    if (!symbols.empty()) GetLists().DoSymbolAddUI(this, symbols, {});
}

// --- With keys

// A symbol out of sight is shown first, and not deleted.
void CQuotePaneWnd::DeleteCursorSymbol()
{
    if (!editor_.CanEdit()) return;
    if (paging_.GetGridOfRow(paging_.GetCursor()) < 0) {
        paging_.ScrollToCursor();
        return ShowView();
    }
    FinishEdit(editor_.DeleteSymbol());
}

void CQuotePaneWnd::OnInsertTypedSymbol()
{
    CMainFrame* const frame = GetOwnerFrame(*this);
    const CString typed = frame ? frame->GetSymbolInput().GetSymbolText() : CString();
    // Without a frame the text is empty and the method ends here, so frame can be used below
    // without another check. Typing the cursor's own symbol over a list that cannot be edited
    // counts as having typed nothing.
    if (typed.empty() || (!editor_.CanEdit() && typed == GetSymbolId())) return AddPointedSymbol();

    const WndPtr<CQuotePaneWnd> self(this);
    const std::optional<CString> symbol = frame->GetSymbolInput().ResolveSymbolInput(typed);
    if (!symbol || !self || !IsReady()) return;
    if (editor_.CanEdit()) FinishEdit(editor_.AddSymbol(*symbol, CStockList::Place::Before));
    else AddToList(*symbol);
}

void CQuotePaneWnd::FinishEdit(Outcome outcome)
{
    // The rows are laid out anew whatever the outcome, while only Changed leads to saving.
    OnRowsEdited();
    if (outcome == Outcome::Changed) SaveLists(this);
    else if (outcome == Outcome::Exists) ShowMessage(this, text::SymbolExists);
}

// --- Afterwards

void CQuotePaneWnd::OnRowsEdited()
{
    GetSettings().RefreshListIDName();
    SaveSortOrder();
    Relayout();
    SetPageModified(PageChange::View);
    AnnounceCursor();
}

void CQuotePaneWnd::SaveLists(CWnd* owner)
{
    MainLog.Info("[SYNC] A watch list was changed in its table");
    const bool isSaved = GetLists().SaveSymbolList();
    // Sent also when saving failed, because the lists in memory have changed all the same; the
    // message about the failure comes last.
    KYSCall(ProgramEvent::SymbolListCountChanged);
    if (!isSaved) ShowMessage(owner, Format(text::SavedLater, CString(text::SymbolListsFile)), MB_ICONSTOP);
}
