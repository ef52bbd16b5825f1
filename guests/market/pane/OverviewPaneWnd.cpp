/*
 * Keeps a market pane subscribed just while it is ready, active and not covered. Activation,
 * covering and the first update meet in FollowVisibility, which compares what is seen with
 * isFollowing_ and subscribes or unsubscribes when they differ. News goes on to the derived pane,
 * while a change of exchange or settings subscribes anew. Changes of look end in Layout.
 */
#include "market/pane/OverviewPaneWnd.h"

#include "draw/ColorSet.h"
#include "model/ModeData.h"
#include "panes/PaneMessages.h"
#include "resources/commands/Panes.h"
#include "symbols/StockMgr.h"
#include "ui/Menu.h"

COverviewPaneWnd::COverviewPaneWnd(MenuId menu) : menu_(menu)
{
    using Me = COverviewPaneWnd;
    On(WM_RVNOTIFY, &Me::OnRvDataNotify);
    On(WM_RELOAD, &Me::Resubscribe);
    On(WM_COLORSCHANGED, &Me::OnColorsChanged);
    On(cmd::ShowPaneTitle, &Me::ToggleTitle).When([this] { return GetShowTitle() != nullptr; }).Checked([this] {
        return GetShowTitle() && *GetShowTitle();
    });
}

// --- Its life

void COverviewPaneWnd::OnInitialUpdate()
{
    CPaneWnd::OnInitialUpdate();
    TakeFonts();
    FollowVisibility();
    Layout();
}

void COverviewPaneWnd::OnDestroy()
{
    // The flag falls first, so the subscription is ended once at most, and while the window still
    // stands.
    if (std::exchange(isFollowing_, false)) Unsubscribe();
    CPaneWnd::OnDestroy();
}

void COverviewPaneWnd::Activate(bool active)
{
    CPaneWnd::Activate(active);
    FollowVisibility();
}

void COverviewPaneWnd::OnViewShown(bool shown)
{
    isCovered_ = !shown;
    FollowVisibility();
}

void COverviewPaneWnd::FollowVisibility()
{
    const bool isSeen = IsActive() && !isCovered_;
    // Before the pane is ready only the flags change; OnInitialUpdate calls again and catches up.
    if (!IsReady() || isSeen == isFollowing_) return;
    isFollowing_ = isSeen;
    if (!isSeen) return Unsubscribe();
    Subscribe();
    Invalidate();
}

void COverviewPaneWnd::Resubscribe()
{
    if (!IsReady() || !isFollowing_) return;
    // ApplyModeSetting comes here with the new settings already in place, so a derived pane must
    // itself remember what it subscribed.
    Unsubscribe();
    Subscribe();
    Layout();
}

int COverviewPaneWnd::OnRvDataNotify(const RvNotify& notify)
{
    if (!IsReady() || !isFollowing_) return 0;
    if (notify.code == RvCode::ExchChange) Resubscribe();
    else OnNews(notify);
    return 1;
}

void COverviewPaneWnd::InvalidateOrDefer(const CRect& rect)
{
    if (IsSplitterTracking()) SetDeferredUpdate();
    else InvalidateRect(rect);
}

// --- Its look

void COverviewPaneWnd::TakeFonts()
{
    const CModeData& settings = *GetCurrentModeData();
    fonts_.SetFontSize(settings.fontSize);
    fonts_.SetFontFaces(settings.textFont, settings.digitFont);
}

void COverviewPaneWnd::OnFontChanged()
{
    if (!IsReady()) return;
    TakeFonts();
    Layout();
}

void COverviewPaneWnd::OnColorsChanged()
{
    if (IsReady()) Layout();
}

void COverviewPaneWnd::ApplyModeSetting(const CModeData& changed)
{
    CPaneWnd::ApplyModeSetting(changed);
    Resubscribe();
}

COLORREF COverviewPaneWnd::GetRightsColor(const CString& symbol) const
{
    int authorized = 0;
    const bool isKnown = GetStockMgr() && GetStockMgr()->IsSymbolExchAuthorized(symbol, authorized);
    // A symbol whose rights are not known is coloured like one without them.
    return GetColors().GetColor(isKnown && authorized ? color::Text : color::SymbolWithoutData);
}

void COverviewPaneWnd::ToggleTitle()
{
    // The command is enabled only where GetShowTitle() gives a pointer.
    bool& isShown = *GetShowTitle();
    isShown = !isShown;
    SetPageModified(PageChange::Content);
    Layout();
}

void COverviewPaneWnd::OnContextMenu(CPoint onScreen)
{
    CMenu menu(menu_);
    CompleteMenu(menu);
    ShowContextMenu(std::move(menu), onScreen);
}
