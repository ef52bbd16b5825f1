/*
 * Hosts a Hong Kong module view within a symbol's page and creates it when the pane is first
 * shown. Symbol and fonts flow from the enclosing pane into that view. Until view_ exists the
 * handlers do nothing, so creation has to replay what they missed.
 */
#include "tick/hongkong/TickHKWnd.h"

#include "tick/hongkong/HKModuleViewWnd.h"

namespace
{
const RuntimeClass<CTickHKWnd> record;

constexpr int kViewId = 9116;
} // namespace

CTickHKWnd::~CTickHKWnd() { DestroyWindow(); }

bool CTickHKWnd::EnsureModuleView()
{
    if (view_) return true;
    auto view = std::make_unique<CHKModuleViewWnd>();
    if (!view->Create({.parent = this, .id = kViewId, .rect = GetClientRect(), .style = WS_CHILD | WS_VISIBLE}))
        return false;
    // Both handlers below return early while view_ is null, so it is stored first. InitialUpdate
    // comes last, with fonts and symbol in place.
    view_ = std::move(view);
    OnSettingsChanged();
    OnSymbolChanged();
    view_->InitialUpdate();
    return true;
}

void CTickHKWnd::OnShowView(bool shown)
{
    const bool isNew = !view_;
    if (shown && !EnsureModuleView()) return;
    if (!view_) return;
    // A view made just now has had InitialUpdate instead.
    if (!isNew) view_->OnShowStateChanged(shown);
    if (shown) OnSymbolChanged();
}

void CTickHKWnd::OnSymbolChanged()
{
    const CTickPaneWnd* const pane = GetEnclosingTickPane();
    if (view_ && pane) view_->SetSymbol(pane->GetSymbolId());
}

void CTickHKWnd::OnSettingsChanged()
{
    const CTickModeData* const settings = GetPaneModeData();
    if (!view_ || !settings) return;
    view_->GetPage().TakeFonts(*settings);
    view_->ApplyFonts();
}

void CTickHKWnd::OnResumeUpdate()
{
    if (view_) view_->GetPage().OnSplitterTracking(false);
}

void CTickHKWnd::OnPaneActivate(bool active) { OnShowView(active && IsWindowVisible()); }

CTickChildWnd* CTickHKWnd::GetToolView() { return view_ ? view_->GetPage().GetActiveChild() : nullptr; }

void CTickHKWnd::OnSize(CSize)
{
    if (view_) view_->MoveWindow(GetClientRect());
}

void CTickHKWnd::OnKeyDown(Key key)
{
    if (view_) SendMessage(view_->GetPage().GetSafeHwnd(), WM_KEYDOWN(key));
}
