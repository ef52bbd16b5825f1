#include "panes/Turning.h"

#include "printing/ViewPrinting.h"
#include "symbols/SymbolComboBox.h"
#include "ui/Input.h"
#include "ui/OpenMenu.h"

namespace
{
bool IsTypingSymbol(CWnd& view)
{
    CWnd* each = GetFocus();
    while (each && !dynamic_cast<CSymbolComboBox*>(each))
        each = each->GetParent();
    return each && each->GetTopLevel() == view.GetTopLevel() && dynamic_cast<CSymbolComboBox*>(each)->IsChanged();
}
} // namespace

bool MayChangeByItself(CWnd& view)
{
    const Keys held = GetHeldKeys();
    const bool isHeld = held.leftButton || held.rightButton || held.middleButton;
    return view.IsWindowVisible() && view.IsWindowEnabled() && !isHeld && !IsMenuOpen() && !IsTypingSymbol(view) &&
           !IsPrintPreview(view);
}
