// Edits the watch list of a quote table in sight of it. Every button acts at once; the table stores the list
// afterwards.
#pragma once

#include "quote/QuoteListEditor.h"
#include "resources/dialogs/Panes.h"
#include "ui/Controls.h"
#include "ui/Dialog.h"
#include "ui/DialogKeys.h"

class CKYSymbolListMgr;

// To the table, after its rows or its cursor changed.
inline constexpr Message<void()> WM_ROWSEDITED{0x5AB};

class CEditSymbolsDlg : public CDialog, public ITakesEnter
{
public:
    CEditSymbolsDlg(CWnd& table, CQuoteListEditor& editor, const CKYSymbolListMgr& lists);
    ~CEditSymbolsDlg() override;

    void UpdateButtons(); // and the symbol that they are about: the table's cursor
    bool OnEnter() override;

private:
    using Item = dialog::EditSymbols;

    bool OnInitDialog() override;
    void SetupButtons();
    CString FormatSymbolText(const CString& symbol) const;

    // What was typed is a symbol's code or name, or else what the customer finds with it. Empty: none.
    std::optional<CString> FindTypedSymbol() const;
    CString SearchSymbol();
    CString ResolveEntry();

    void MoveCursor(RowStep step);
    void AddSymbol(CStockList::Place place);
    void ReplaceSymbol();
    void Show(CQuoteListEditor::Outcome outcome);

    HWND table_;
    CQuoteListEditor& editor_;
    const CKYSymbolListMgr& lists_;
    CEdit cursorSymbol_{this, Item::Cursor};
    CEdit entry_{this, Item::Typed};
};
