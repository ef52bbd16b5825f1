/*
 * Shows a company profile in a browser that belongs to its own view, and decides for which symbols
 * the basic data view is offered. Showing the view applies the fonts, then opens the current
 * symbol; hiding it ends the subscriptions. Focus given to the browser is passed on to the
 * enclosing pane.
 */
#include "tick/web/TickProfile.h"

#include "tick/pane/TickModeData.h"
#include "tick/pane/TickPaneWnd.h"

#include <algorithm>

static const RuntimeClass<CF10QuickWatchWnd> profileRecord;
static const RuntimeClass<CTickBasicInfoWnd> basicRecord;

// --- The profile

CTickF10ProfileView::CTickF10ProfileView()
{
    GetHtmlCtrl().SetNoFocus(true);
    On(kHtml, HCN_ACTIVATED, &CTickF10ProfileView::OnActivated);
}

void CTickF10ProfileView::OnActivated()
{
    if (CTickPaneWnd* const pane = FindPane()) pane->ActivateFrame();
}

CTickPaneWnd* CTickF10ProfileView::FindPane() const
{
    return static_cast<CTickChildWnd&>(*GetParent()).GetEnclosingTickPane();
}

void CTickF10ProfileView::OnSetFocus()
{
    if (CTickPaneWnd* const pane = FindPane()) pane->SetFocus();
}

// --- Its view

CF10QuickWatchWnd::CF10QuickWatchWnd() { On(WM_VSCROLL, &CF10QuickWatchWnd::OnVScroll); }

CF10QuickWatchWnd::~CF10QuickWatchWnd() { DestroyWindow(); }

bool CF10QuickWatchWnd::OnCreate()
{
    return CTickChildWnd::OnCreate() &&
           profile_.Create({.parent = this, .id = kProfile.value, .style = WS_CHILD | WS_VISIBLE});
}

void CF10QuickWatchWnd::OnShowView(bool shown)
{
    // Set before OnSymbolChanged, which opens nothing while the flag is false. A symbol that
    // changes while the view is hidden is thus loaded at the next showing.
    isShown_ = shown;
    if (!shown) return profile_.ClearSubscriptions();
    OnSettingsChanged();
    OnSymbolChanged();
}

void CF10QuickWatchWnd::OnSymbolChanged()
{
    const CStockKey* const key = GetCurrentStockAttr();
    if (isShown_ && key) profile_.OpenSymbol(key->GetID());
}

void CF10QuickWatchWnd::OnSettingsChanged()
{
    if (GetPaneModeData()) profile_.ApplyModeFonts(*GetPaneModeData());
}

void CF10QuickWatchWnd::OnVScroll(ScrollCode code, int) { profile_.GetHtmlCtrl().Scroll(code); }

// --- Basic data

bool CTickBasicInfoWnd::IsViewAvailable() const
{
    constexpr int kWithout[] = {102, 201, 203, 204};
    const CStockKey* const key = GetCurrentStockAttr();
    // Without a symbol the view stays available. Subtype 102 rules it out only together with
    // kTypeOtherStock; the same number under another type does not.
    return !key || key->GetSymbolType() != kTypeOtherStock || std::ranges::count(kWithout, key->GetSubType()) == 0;
}
