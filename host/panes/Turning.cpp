#include "panes/Turning.h"

#include "printing/ViewPrinting.h"
#include "symbols/SymbolComboBox.h"
#include "ui/Around.h"
#include "ui/Input.h"
#include "ui/OpenMenu.h"

namespace
{
bool IsTypingSymbol(CWnd& view)
{
    auto* const box = FindAround<CSymbolComboBox>(GetFocus());
    return box && box->GetTopLevel() == view.GetTopLevel() && box->IsChanged();
}
} // namespace

bool MayChangeByItself(CWnd& view)
{
    const Keys held = GetHeldKeys();
    const bool isHeld = held.leftButton || held.rightButton || held.middleButton;
    return view.IsWindowVisible() && view.IsWindowEnabled() && !isHeld && !IsMenuOpen() && !IsTypingSymbol(view) &&
           !IsPrintPreview(view);
}
