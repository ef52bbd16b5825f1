/*
 * Lays out two toggle buttons side by side in one row. The choice is not kept here: Place receives
 * it on each call and checks the buttons to match.
 */
#include "tick/views/ScopeButtons.h"

#include "resources/texts/Tick.h"
#include "tick/views/TickChildWnd.h"

bool CScopeButtons::Create(CTickChildWnd& view)
{
    if (!wholeMarket_.Create(view, kWholeMarket.value) || !noWarrants_.Create(view, kNoWarrants.value)) return false;
    wholeMarket_.SetWindowText(text::WholeMarket);
    noWarrants_.SetWindowText(text::WithoutWarrants);
    return true;
}

void CScopeButtons::ColorSetChange(int colorKind)
{
    wholeMarket_.ColorSetChange(colorKind);
    noWarrants_.ColorSetChange(colorKind);
}

void CScopeButtons::Place(const CTickChildWnd& view, int top, MarketScope chosen, bool isShown)
{
    constexpr int kGap = 4, kSmaller = -2;
    CRect rect{0, top + 1, 0, top + view.GetRowHeight() - 1};
    for (CKYTwoStateTextBtn* const button : {&wholeMarket_, &noWarrants_}) {
        // The right edge starts at 0, so the first button begins at 4. With a text of 40 pixels it
        // ends at 60, and the second begins at 64.
        rect.left = rect.right + kGap;
        rect.right = rect.left + view.GetTextWidth(FontKind::Text, button->GetWindowText(), kSmaller) + 4 * kGap;
        button->SetFont(view.GetModeFont(FontKind::Text, kSmaller).GetFont());
        button->MoveWindow(rect);
        button->SetCheck((button == &wholeMarket_) == (chosen == MarketScope::Whole));
        button->ShowWindow(isShown && rect.bottom <= view.GetClientRect().bottom);
    }
}
