// The frame's window: where it lies, its layout and its border.
#include "panes/PaneFrame.h"

#include "frame/Clicks.h"
#include "frame/MainFrame.h"
#include "model/Page.h"
#include "pages/PageTabBar.h"
#include "panes/MsgWnd.h"
#include "panes/OwnerColors.h"
#include "panes/PaneFrameCommands.h"
#include "panes/ZoomButton.h"
#include "resources/commands/Pages.h"
#include "ui/Around.h"
#include "ui/ClickAside.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<CPaneFrame> record;

constexpr int kBorder = 2;
constexpr int kTabBarId = 9300;
constexpr int kTabBarHeight = 16; // the zoom button is a square of it
constexpr int kTabFontSize = 12;
constexpr int kSyncColors = 9;
} // namespace

CPaneFrame::CPaneFrame()
    : commands_(std::make_unique<CPaneFrameCommands>(*this)),
      tabBar_(std::make_unique<CPageTabBar>(CPageTabBar::Orientation::Horizontal)),
      zoomButton_(std::make_unique<CZoomButton>(*this)), notice_(std::make_unique<CMsgWnd>())
{
    On(WM_PANETABSELECTED, &CPaneFrame::OnTabSelected);
    On(WM_TABMENUOPENING, &CPaneFrame::OnTabMenuOpening);
    On(WM_COLORSCHANGED, &CPaneFrame::OnColorsChanged);
    On(WM_CLICKEDASIDE, &CPaneFrame::OnClickedAside);
}

CPaneFrame::~CPaneFrame() = default;

bool CPaneFrame::Create(CWnd& parent, PagePane& place, const CRect& rect, int id)
{
    place_ = &place;
    return CWnd::Create({.parent = &parent, .id = id, .rect = rect, .style = WS_CHILD | WS_VISIBLE});
}

bool CPaneFrame::OnCreate()
{
    if (!place_ || !place_->GetActiveTab()) return false;
    auto panes = MakePanes(place_->tabs);
    if (!panes) return false;
    panes_ = std::move(*panes);
    if (!tabBar_->Create({.parent = this, .id = kTabBarId, .style = WS_CHILD}) ||
        !zoomButton_->Create({.parent = this, .id = cmd::ZoomPane.value, .style = WS_CHILD}) || !notice_->Create(*this))
        return false;

    CModeFontSet fonts;
    fonts.SetFontSize(kTabFontSize);
    tabBar_->SetTabFont(fonts.GetFont(FontKind::Text).GetFont());
    RefreshTitles();
    OnColorsChanged();
    return true;
}

void CPaneFrame::OnDestroy() { panes_.clear(); }

void CPaneFrame::OnInitialUpdate()
{
    CPaneWnd* const pane = GetCurrentPaneWnd();
    if (pane && !pane->IsReady()) pane->OnInitialUpdate();
    RefreshTitles();
    UpdateRotateTimer(true);
}

void CPaneFrame::SuspendAll()
{
    rotation_.Stop();
    for (CPaneWnd* const pane : panes_)
        pane->Suspend();
}

CWnd* CPaneFrame::GetPageView() const { return dynamic_cast<CWnd*>(GetHost()); }

IPaneHost* CPaneFrame::GetHost() const { return FindAround<IPaneHost>(GetParent()); }

PageModel* CPaneFrame::GetPageModel() const
{
    const IPaneHost* const host = GetHost();
    return host ? host->GetPageModel() : nullptr;
}

PageData* CPaneFrame::GetPageData() const
{
    const PageModel* const model = GetPageModel();
    if (!model) return nullptr;
    const auto holdsPlace = [this](const Owned<PageData>& page) {
        return std::ranges::find(page->panes, place_, &Owned<PagePane>::get) != page->panes.end();
    };
    const auto found = std::ranges::find_if(model->pages, holdsPlace);
    return found == model->pages.end() ? nullptr : found->get();
}

bool CPaneFrame::IsActiveFrame() const
{
    const IPaneHost* const host = GetHost();
    return host && host->GetActivePaneFrame() == this;
}

void CPaneFrame::ActivateFrame()
{
    IPaneHost* const host = GetHost();
    if (host && !IsActiveFrame()) host->ActivatePaneFrameOf(*this);
}

void CPaneFrame::SetPageModified(PageChange change)
{
    if (IPaneHost* const host = GetHost()) host->SetPageModified(change);
}

std::vector<CCmdTarget*> CPaneFrame::GetSubTargets()
{
    if (CPaneWnd* const pane = GetCurrentPaneWnd()) return {commands_.get(), pane};
    return {};
}

// An empty pane activates its place by itself, after it has seen whether that was active before. When he turns the tabs
// by a key, the keyboard goes along.
bool CPaneFrame::PreTranslateMessage(const Msg& msg)
{
    const bool isLeft = msg.Get(WM_LBUTTONDOWN) || msg.Get(WM_LBUTTONDBLCLK);
    const bool isRight = msg.Get(WM_RBUTTONDOWN) || msg.Get(WM_RBUTTONDBLCLK);
    const CPaneWnd* const pane = GetCurrentPaneWnd();
    const bool isOnEmptyPane = pane && pane->GetPaneModeKind() == pane::None && msg.window == pane->GetSafeHwnd();
    if (isRight || (isLeft && !isOnEmptyPane)) ActivateFrame();
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    const Key key = pressed ? std::get<Key>(*pressed) : Key();
    if (key.code != VK_TAB || !key.held.control || GetTabCount() < 2) return false;
    const int step = key.held.shift ? GetTabCount() - 1 : 1;
    return tabBar_->SelectTab((GetCurrentMode() + step) % GetTabCount(), CPageTabBar::Notify::Yes);
}

void CPaneFrame::OnSetFocus()
{
    if (CPaneWnd* const pane = GetCurrentPaneWnd()) pane->SetFocus();
}

void CPaneFrame::OnClickedAside()
{
    ActivateFrame();
    OfferKeyboard(*this);
}

bool CPaneFrame::IsTabBarShown() const { return GetTabCount() > 1 || place_->showTab; }

// A page that stands alone on the screen shows neither borders nor tabs.
CRect CPaneFrame::GetInnerRect() const
{
    if (GetOwnerColorSet(*this).IsMainFrameStyle2()) return GetClientRect();
    const CRect inner = GetClientRect().Inflate(-kBorder, -kBorder);
    return inner.IsEmpty() ? CRect{} : inner;
}

// Answers what is left below it.
CRect CPaneFrame::LayOutTabBar(const CRect& inner)
{
    const PageData* const page = GetPageData();
    const bool hasRoom = inner.Height() > kTabBarHeight && !GetOwnerColorSet(*this).IsMainFrameStyle2();
    const bool hasBar = hasRoom && IsTabBarShown() && notice_->GetText().empty();
    const bool hasButton = hasBar && page && page->panes.size() > 1 && !page->IsOnePicture();
    tabBar_->ShowWindow(hasBar);
    zoomButton_->ShowWindow(hasButton);
    if (!hasBar) return inner;

    const int bottom = inner.top + kTabBarHeight;
    const int buttonLeft = inner.right - (hasButton ? kTabBarHeight : 0);
    tabBar_->MoveWindow({inner.left, inner.top, std::max(buttonLeft - kTabBarHeight, inner.left), bottom});
    zoomButton_->MoveWindow({buttonLeft, inner.top, inner.right, bottom});
    zoomButton_->Invalidate();
    return {inner.left, bottom + 1, inner.right, inner.bottom};
}

bool CPaneFrame::IsZoomed() const
{
    const PageData* const page = GetPageData();
    return page && page->zoom && IsActiveFrame();
}

void CPaneFrame::RecalcLayout()
{
    const CRect content = LayOutTabBar(GetInnerRect());
    const bool hasNotice = !notice_->GetText().empty();
    notice_->MoveWindow(content);
    notice_->ShowWindow(hasNotice);
    for (CPaneWnd* const pane : Panes(panes_)) {
        pane->MoveWindow(content);
        pane->ShowWindow(!hasNotice && pane == GetCurrentPaneWnd());
    }
    Invalidate();
}

void CPaneFrame::ShowNotice(const CString& text)
{
    notice_->SetText(text);
    RecalcLayout();
}

void CPaneFrame::OnColorsChanged()
{
    tabBar_->SetColors(GetOwnerColorSet(*this));
    RecalcLayout(); // the colors also say whether the page fills the screen
}

void CPaneFrame::OnPaint()
{
    CPaintDC dc(*this);
    const CColorSet& colors = GetOwnerColorSet(*this);
    const CRect client = GetClientRect();
    dc.FillSolidRect(client, colors.GetColor(color::Ground));

    const PageData* const page = GetPageData();
    const CPaneDescriptor* const tab = GetCurrentPaneDescriptor();
    if (!page || !tab) return;
    const CMainFrame* const main = GetOwnerFrame(*this);
    const bool standsOut = !page->IsOnePicture();
    const bool showsGroup = standsOut && tab->syncID >= 0 && main && main->IsShowSync() && !page->zoom;

    const color::Slot inner = showsGroup ? color::FirstSyncBorder + tab->syncID % kSyncColors : color::PageGround;
    const color::Slot idle = showsGroup ? inner : color::InactiveBorder;
    const color::Slot outer = standsOut && IsActiveFrame() ? color::ActiveBorder : idle;
    dc.FrameRect(client, CBrush{colors.GetColor(outer)});
    dc.FrameRect(client.Inflate(-1, -1), CBrush{colors.GetColor(inner)});
}
