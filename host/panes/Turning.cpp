/*
 * Answers from the mouse, the menus and the focus as they are at this moment and stores nothing,
 * so the answer is good only for a change made right away.
 */
#include "panes/Turning.h"

#include "kyTrade/OrderForm.h"
#include "printing/ViewPrinting.h"
#include "symbols/SymbolComboBox.h"
#include "ui/Around.h"
#include "ui/ClickAside.h"
#include "ui/Input.h"
#include "ui/OpenMenu.h"

namespace
{
// Also while he looks into another window.
bool IsEntering(CWnd& view)
{
    CWnd* const focus = GetFocusIn(*view.GetTopLevel());
    const auto* const symbol = FindAround<CSymbolComboBox>(focus);
    const auto* const order = FindAround<CMiniTradeBase>(focus);
    // The focus alone does not count: a symbol box with unchanged text or an untouched order form
    // holds nothing up.
    return (symbol && symbol->IsChanged()) || (order && !order->IsUntouched());
}
} // namespace

bool MayChangeByItself(CWnd& view)
{
    const Keys held = GetHeldKeys();
    const bool isHeld = held.leftButton || held.rightButton || held.middleButton;
    return view.IsWindowVisible() && view.IsWindowEnabled() && !isHeld && !IsMenuOpen() && !IsEntering(view) &&
           !IsPrintPreview(view);
}
