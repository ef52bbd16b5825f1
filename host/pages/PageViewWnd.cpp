// The window of a page set: its life, its layout, its active place and its keys.
#include "pages/PageViewWnd.h"

#include "KYLog/KYLog.h"
#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "frame/Clicks.h"
#include "frame/MainFrame.h"
#include "kyCommon/ErrorState.h"
#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/Editing.h"
#include "pages/FreqCodeMap.h"
#include "pages/LinkQuery.h"
#include "pages/PageSplitWnd.h"
#include "pages/PageTabBar.h"
#include "panes/OwnerColors.h"
#include "panes/PaneFrame.h"
#include "panes/PaneKinds.h"
#include "panes/SymbolCause.h"
#include "panes/ToolMgr.h"
#include "resources/texts/Pages.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"
#include "ui/TabKey.h"
#include "ui/Topmost.h"

namespace
{
const RuntimeClass<CPageViewWnd> record;

constexpr int kTabBarId = 9301;
constexpr int kTabBarWidth = 25;
constexpr int kTabGap = 3;
constexpr int kTabFontSize = 13;
} // namespace

CPageViewWnd::CPageViewWnd() : tabBar_(std::make_unique<CPageTabBar>(CPageTabBar::Orientation::Vertical))
{
    On(WM_COLORSCHANGED, &CPageViewWnd::OnColorsChanged);
    On(WM_LEADSTABON, &CPageViewWnd::LeadsTabOn);
    HandlePlaces();
    HandleClipboard();
    HandlePages();
    HandleSymbols();
    HandleGroups();
}

CPageViewWnd::~CPageViewWnd() { DestroyWindow(); }

bool CPageViewWnd::OnCreate()
{
    const CkyDoc* const document = GetDocument();
    if (!document || !document->GetCurrentPage()) return false;
    model_ = document->GetPageModel();
    for (const Owned<PageData>& page : model_->pages) {
        if (page->name.empty()) page->name = document->GetTitle();
    }

    if (!tabBar_->Create({.parent = this, .id = kTabBarId, .style = WS_CHILD})) return false;
    CModeFontSet fonts;
    fonts.SetFontSize(kTabFontSize);
    tabBar_->SetTabFont(fonts.GetFont(FontKind::Text).GetFont());
    tabBar_->SetTabs(GetPageNames());
    OnColorsChanged();
    return true;
}

void CPageViewWnd::InitialUpdate()
{
    CkyDoc& document = *GetDocument();
    const ModifiedLevel level = document.GetModifiedLevel();
    if (const CMainFrame* const main = GetMainFrame()) main->GetToolMgr().SetActiveTool(kPointerTool);
    if (FollowsLink()) ApplyLinkQuery(*model_, document.GetLink().GetQuery());
    ShowCurrentPage();
    UpdateRotation();
    // What panes settle as they start is no change that the customer made.
    document.SetModifiedLevel(ModifiedLevel::None);
    document.SetModifiedLevel(level);
}

void CPageViewWnd::OnDestroy() { shown_ = nullptr; }

CMainFrame* CPageViewWnd::GetMainFrame() const { return GetParent() ? GetOwnerFrame(*GetParent()) : nullptr; }

// Of what turns by itself nothing is stored: he has not chosen it.
void CPageViewWnd::SetPageModified(PageChange change)
{
    CkyDoc* const document = GetDocument();
    if (document && CSymbolChange::GetCause() != SymbolCause::Automatic)
        document->SetModifiedLevel(change == PageChange::View ? ModifiedLevel::Minor : ModifiedLevel::Major);
}

PageData* CPageViewWnd::GetCurrentPage() const { return model_ ? model_->GetCurrentPage() : nullptr; }

CPageSplitWnd* CPageViewWnd::GetCurrentSplitWnd() const { return shown_; }

CPageSplitWnd* CPageViewWnd::FindSplitWnd(const PageData* page) const
{
    const auto found = std::ranges::find(splits_, page, [](const auto& split) { return &split->GetPage(); });
    return found == splits_.end() ? nullptr : found->get();
}

void CPageViewWnd::ShowCurrentPage()
{
    tabBar_->SelectTab(model_->current);
    PageData& page = *GetCurrentPage();
    CPageSplitWnd* split = FindSplitWnd(&page);
    if (split && split == shown_) return;
    if (!split) {
        page.zoom = page.zoom && page.panes.size() > 1 && !page.IsOnePicture();
        auto made = std::make_unique<CPageSplitWnd>(page);
        if (made->Create({.parent = this, .rect = GetLayoutRect(), .style = WS_CHILD}))
            split = splits_.emplace_back(std::move(made)).get();
        else MainLog.Error("The page \"%s\" got no windows", page.name);
    }

    // The new page subscribes before the former one lets go, so what both show is not fetched again.
    const bool hadFocus = HoldsFocus(*this);
    CPageSplitWnd* const former = std::exchange(shown_, split);
    LayOut();
    if (split) {
        split->ShowWindow(true);
        SetPanesVisible(*split, true);
    }
    if (former) {
        former->ShowWindow(false);
        SetPanesVisible(*former, false);
    }
    if (hadFocus) SetFocus();
    if (const CMainFrame* const main = GetMainFrame()) main->GetToolMgr().TrackActivePane();
}

void CPageViewWnd::SetPanesVisible(const CPageSplitWnd& split, bool visible)
{
    for (CPaneFrame* const frame : split.GetFrames()) {
        CPaneWnd* const pane = frame->GetCurrentPaneWnd();
        if (!pane) continue;
        if (pane->IsReady()) pane->Activate(visible);
        else if (visible) frame->OnInitialUpdate();
        frame->UpdateRotateTimer(visible);
    }
}

void CPageViewWnd::OnShowStateChanged(bool show)
{
    for (const CPaneFrame* const frame : GetPaneFrames()) {
        if (CPaneWnd* const pane = frame->GetCurrentPaneWnd()) pane->OnViewShown(show);
    }
    if (shown_) SetPanesVisible(*shown_, show);
    for (const CPaneFrame* const frame : GetPaneFrames()) {
        CPaneWnd* const pane = frame->GetCurrentPaneWnd();
        if (pane && pane->IsReady()) pane->OnViewShownReady(show);
    }
}

bool CPageViewWnd::AreTabsShown() const
{
    const CMainFrame* const main = GetMainFrame();
    return model_->showTab && !(main && main->IsFullScreenNoToolbar());
}

CRect CPageViewWnd::GetLayoutRect() const
{
    CRect rect = GetClientRect();
    if (AreTabsShown()) rect.left = std::min(kTabBarWidth + kTabGap, rect.right);
    return rect;
}

// Pages in the background get their size when they are shown.
void CPageViewWnd::LayOut()
{
    tabBar_->MoveWindow({0, 0, kTabBarWidth, GetClientRect().bottom});
    tabBar_->ShowWindow(AreTabsShown());
    if (shown_) shown_->MoveWindow(GetLayoutRect());
    Invalidate();
}

void CPageViewWnd::OnColorsChanged()
{
    tabBar_->SetColors(GetOwnerColorSet(*this));
    if (shown_) shown_->Invalidate();
    Invalidate();
}

void CPageViewWnd::OnEraseBkgnd(CDC& dc)
{
    const CColorSet& colors = GetOwnerColorSet(*this);
    const CRect page = GetLayoutRect();
    dc.FillSolidRect({0, 0, page.left, page.bottom}, colors.GetColor(color::PageBorder));
    if (shown_) return;
    dc.FillSolidRect(page, colors.GetColor(color::Ground));
    const CColorText color(dc, colors.GetColor(color::Text));
    dc.DrawText(CString(text::PageNotShown), page, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
}

int CPageViewWnd::GetPaneCount() const { return static_cast<int>(GetPaneFrames().size()); }

CPaneFrame* CPageViewWnd::GetPaneFrame(int index) const { return shown_ ? shown_->GetPaneFrame(index) : nullptr; }

std::vector<CPaneFrame*> CPageViewWnd::GetPaneFrames() const
{
    return shown_ ? shown_->GetFrames() : std::vector<CPaneFrame*>();
}

CPaneFrame* CPageViewWnd::GetActivePaneFrame() const { return shown_ ? shown_->GetActiveFrame() : nullptr; }

CPaneWnd* CPageViewWnd::GetActivePaneWnd() const
{
    const CPaneFrame* const frame = GetActivePaneFrame();
    return frame ? frame->GetCurrentPaneWnd() : nullptr;
}

bool CPageViewWnd::IsSplitterTracking() const { return shown_ && shown_->IsTracking(); }

std::vector<CCmdTarget*> CPageViewWnd::GetSubTargets()
{
    if (CPaneFrame* const frame = GetActivePaneFrame()) return {frame};
    return {};
}

bool CPageViewWnd::ActivatePaneFrameOf(CPaneFrame& frame)
{
    const int place = shown_ ? shown_->FindPlace(frame) : -1;
    if (place < 0) return false;
    if (&frame == GetActivePaneFrame()) return true;
    if (IsPaneMaximized()) return false;
    GetActivePaneFrame()->Invalidate();
    shown_->GetPage().activePane = place;
    SetPageModified(PageChange::View);
    OnActiveFrameChanged();
    return true;
}

void CPageViewWnd::OnActiveFrameChanged()
{
    CPaneFrame& frame = *GetActivePaneFrame();
    frame.Invalidate();
    // A web page has boxes of its own, and the click has gone to one of them.
    if (IsInActiveChild() && frame.GetCurrentPaneDescriptor()->mode != pane::User) OfferKeyboard(frame);
    if (const CMainFrame* const main = GetMainFrame()) main->GetToolMgr().TrackActivePane();
}

void CPageViewWnd::OnSetFocus()
{
    if (CPaneFrame* const frame = GetActivePaneFrame()) frame->SetFocus();
}

bool CPageViewWnd::PreTranslateMessage(const Msg& msg)
{
    TellAutoPlay(msg);
    const CPaneWnd* const pane = GetActivePaneWnd();
    if (pane && pane->WantsKeyMessage(msg)) return false;
    if (const auto* const pressed = msg.Get(WM_KEYDOWN); pressed && OnKey(std::get<Key>(*pressed))) return true;
    return CChildViewWnd::PreTranslateMessage(msg);
}

bool CPageViewWnd::OnKey(const Key& key)
{
    const CPaneWnd* const pane = GetActivePaneWnd();
    if (!pane || key.held.control || key.held.alt) return false;
    const bool isInControl = dynamic_cast<CControl*>(GetFocus()) != nullptr;
    if (!isInControl && IsEditing()) return false; // a form of a web page has a way round of its own
    if (key.code == VK_TAB && !IsPaneMaximized()) {
        ActivateNextFrame(key.held.shift ? -1 : 1);
        return true;
    }
    if (isInControl || key.code != VK_SLASH) return false;
    PostMessage(pane->GetSafeHwnd(), WM_CONTEXTMENU(pane->GetWindowRect().TopLeft()));
    return true;
}

void CPageViewWnd::ActivateNextFrame(int step)
{
    const int count = GetPaneCount();
    ActivatePaneFrameOf(*GetPaneFrame((GetCurrentPage()->activePane + step + count) % count));
}

bool CPageViewWnd::OnFunctionKey(const Key& key)
{
    CPaneWnd* const pane = GetActivePaneWnd();
    const CPaneWnd::HotKey answer = pane ? pane->OnHotKey(key.code) : CPaneWnd::HotKey::PassOn;
    return answer == CPaneWnd::HotKey::PassOn ? HandleFunctionKey(key) : answer == CPaneWnd::HotKey::Taken;
}

bool CPageViewWnd::HandleCodeInput(const CString& code)
{
    CPaneWnd* const pane = GetActivePaneWnd();
    if (!pane) return false;
    if (pane->HandleShortcut(code)) return true;
    const std::optional<int> value = CFreqCodeMap(CodeFamily::PaneKinds).Lookup(code);
    if (!value || model_->system || !IsPaneKindOffered(*value + 1)) return false;
    GetActivePaneFrame()->SelectMode(*value + 1);
    return true;
}

bool CPageViewWnd::Run(CDialog& dialog)
{
    const HWND window = GetSafeHwnd();
    return dialog.DoModal() == DialogResult::Ok && FromHandle(window);
}

bool CPageViewWnd::Confirm(const CString& question, const CString& title, unsigned buttons)
{
    const HWND window = GetSafeHwnd();
    const DialogResult answer = ShowMessage(this, question, title, buttons | MB_ICONEXCLAMATION);
    return (answer == DialogResult::Yes || answer == DialogResult::Ok) && FromHandle(window);
}

bool CPageViewWnd::CheckTabLimit(int added)
{
    if (added <= 0 || model_->CheckTabLimit(added)) return true;
    kyShowErrMessage(this);
    return false;
}
