/*
 * Keeps a symbol beside the text that its edit shows for it, so that typing is recognised as
 * trimmed text that is not empty and differs from what was shown. What reading or searching yields
 * goes back through Show, which renews both.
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
    const std::optional<CString> symbol =
        HasTypedText() ? FindSymbolInList(edit_.GetTopLevel(), Trim(edit_.GetWindowText())) : symbol_;
    if (symbol) Show(*symbol);
    return symbol;
}

bool CSymbolField::HasTypedText() const
{
    const CString typed = Trim(edit_.GetWindowText());
    return !typed.empty() && typed != text_;
}

bool CSymbolField::TakesKey(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    // Enter over unchanged text is not taken, so the dialog still gets the key.
    const bool reads = pressed && std::get<Key>(*pressed).code == VK_RETURN && edit_.HasFocus() && HasTypedText();
    if (reads) Read();
    return reads;
}
