/*
 * Keeps a symbol together with the text the edit box shows for it, so that only text the user has
 * changed is looked up.
 */
#include "ta/dialogs/SymbolField.h"

#include "resources/commands/Symbols.h"
#include "symbols/SymbolResolution.h"
#include "ui/Bitmap.h"

void CSymbolField::Show(const CString& symbol)
{
    symbol_ = symbol;
    text_ = GetSymbolInfoText(symbol).value_or(symbol);
    edit_.SetWindowText(text_);
    search_.SetBitmap(CBitmap(cmd::SearchSymbol));
}

void CSymbolField::Search()
{
    if (const std::optional<CString> symbol = AskForSymbol(edit_.GetTopLevel(), {})) Show(*symbol);
}

std::optional<CString> CSymbolField::Read()
{
    const CString typed = Trim(edit_.GetWindowText());
    // Emptied input counts as unchanged: the last symbol is returned and its text put back.
    const std::optional<CString> symbol =
        typed.empty() || typed == text_ ? symbol_ : FindSymbolInList(edit_.GetTopLevel(), typed);
    if (symbol) Show(*symbol);
    return symbol;
}
