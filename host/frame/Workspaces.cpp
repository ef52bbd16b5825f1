#include "frame/Workspaces.h"

#include "RvProxy/Reload.h"
#include "bars/MainStatusBar.h"
#include "base/Placeholders.h"
#include "base/SysParam.h"
#include "frame/ActivePane.h"
#include "frame/AutoPlay.h"
#include "frame/GuestMessages.h"
#include "frame/LinkOpener.h"
#include "frame/LinkTexts.h"
#include "frame/MainFrame.h"
#include "frame/StartPages.h"
#include "kyRcFile/RcFile.h"
#include "model/Page.h"
#include "pages/ChildFrame.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "pages/KeptPages.h"
#include "pages/PageViewWnd.h"
#include "pages/View.h"
#include "panes/PaneMessages.h"
#include "panes/PaneWnd.h"
#include "panes/SymbolCause.h"
#include "panes/ToolMgr.h"
#include "panes/ToolWnd.h"
#include "panes/Turning.h"
#include "program/FrameMgr.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Pages.h"
#include "services/MgrNelm.h"
#include "ui/MessageBox.h"

std::vector<CkyDoc*> FindOthersWithPage(const CkyDoc& document)
{
    std::vector<CkyDoc*> others;
    for (int index = 0; const CMainFrame* const frame = GetFrameMgr()->GetMainFrame(index); ++index) {
        for (int slot = 0; slot < kWorkspaceCount; ++slot) {
            CkyDoc* const other = frame->GetWorkspaces().GetDocument(slot);
            if (other && other != &document && CompareNoCase(other->GetLinkPath(), document.GetLinkPath()) == 0)
                others.push_back(other);
        }
    }
    return others;
}

CWorkspaces::CWorkspaces(CMainFrame& frame) : frame_(frame), template_(frame)
{
    using Me = CWorkspaces;
    On(cmd::SwitchWorkspace, &Me::Select);
    On(cmd::SelectWorkspaceTab, &Me::Select).Checked(&Me::IsActive);
    On(cmd::SelectTabByKey, &Me::Select);
    On(cmd::OpenPageByKey, &Me::SelectByPageKey);
    On(cmd::Refresh, &Me::Refresh);
    On(cmd::EscapeStep, &Me::StepBack);
    On(cmd::CopyPage, &Me::CopyPage).When([this] {
        return ShowsPage() && !GetActiveChildDocument()->GetCurrentPage()->IsOnePicture();
    });
    On(cmd::ResetSystemPages, [] { kyRcDoResetSysFileAll(); }).When(&Me::ShowsSystemPage);
    On(cmd::OpenReportWorkspace, [this] { Select(kReportSlot); }).When([this] { return IsSlotAvailable(kReportSlot); });
    On(cmd::SelectTradeTab, [this] { Select(kTradeSlot); }).When([this] { return IsSlotAvailable(kTradeSlot); });
    On(cmd::OpenSpecialWorkspace, [this] { Select(kFirstWebSlot); }).When([this] {
        return IsSlotAvailable(kFirstWebSlot);
    });
    On(WM_OPENINGPAGE, &Me::OnOpeningPage);
    On(WM_CHILDACTIVATED, &Me::OnChildActivated);
    On(WM_PAGETITLECHANGED, &Me::OnTitleChanged);
    On(WM_PAGERENAMED, &Me::OnPageRenamed);
    On(WM_SETSYMBOL, &Me::OnSetSymbol);
    On(WM_SETSYMBOLLIST, &Me::OnSetSymbolList);
}

// What they held is not saved: the folders are another customer's by now, and its owner's pages were kept before.
bool CWorkspaces::OpenEmpty()
{
    for (int slot = 0; slot < kSlotCount; ++slot) {
        if (CkyDoc* const former = GetDocument(slot)) former->SetModifiedLevel(ModifiedLevel::None);
        CkyDoc* const document = template_.OpenInChildQuietly(kModuleStartLink, slot, CPageDocTemplate::Recent::Skip);
        if (!document) return false;
        document->GetHistory().Clear();
    }
    previous_ = kNoSlot;
    return ActivateChildFrame(0);
}

CChildFrame* CWorkspaces::FindChildFrame(int slot) const { return slot < 0 ? nullptr : template_.FindChildFrame(slot); }

CkyDoc* CWorkspaces::GetDocument(int slot) const
{
    const CChildFrame* const child = FindChildFrame(slot);
    return child ? &child->GetDocument() : nullptr;
}

CkyView* CWorkspaces::GetActivePageView() const
{
    const CkyDoc* const document = GetActiveChildDocument();
    return document ? document->GetView() : nullptr;
}

CChildViewWnd* CWorkspaces::GetActiveContent() const
{
    const CkyDoc* const document = GetActiveChildDocument();
    return document ? document->GetContentWindow() : nullptr;
}

int CWorkspaces::GetActiveChildIndex() const
{
    const CChildFrame* const child = template_.FindChildFrame(kActiveSlot);
    return child ? child->GetChildIndex() : kNoSlot;
}

bool CWorkspaces::ActivateChildFrame(int slot)
{
    CChildFrame* const child = FindChildFrame(slot);
    if (!child || !IsSlotAvailable(slot)) return false;
    awaited_ = kNoSlot;
    if (IsActive(slot)) return true;
    CToolMgr& tools = frame_.GetToolMgr();
    if (tools.GetActiveToolKind() != kInspectorTool) tools.SetActiveTool(kPointerTool);
    frame_.MDIActivate(*child);
    tools.TrackActivePane();
    return true;
}

bool CWorkspaces::SwitchWorkspace(int slot)
{
    if (IsActive(slot) || !IsSlotAvailable(slot)) return IsActive(slot);
    previous_ = GetActiveChildIndex();
    frame_.GetAutoPlay().StopAutoPlay();
    ActivateChildFrame(slot);
    if (frame_.IsLoggedIn()) frame_.GetStartPages().OpenWorkspaceHome();
    return true;
}

void CWorkspaces::ReturnTo(int slot)
{
    if (!SwitchWorkspace(slot)) awaited_ = slot;
}

// --- Special workspaces

TabKind CWorkspaces::GetPageTabKind(int slot) const
{
    if (!frame_.GetStatusBar().HasPageTab(slot)) return TabKind::None;
    if (slot < kWorkspaceCount) return TabKind::Page;
    return slot == kReportSlot ? TabKind::Report : slot == kTradeSlot ? TabKind::Trade : TabKind::Web;
}

void CWorkspaces::ShowSlotTab(int slot, const CString& caption, const CString& link)
{
    specialLinks_.at(slot) = link;
    frame_.GetStatusBar().AddPageTab(slot, caption);
    frame_.GetStatusBar().SelectPageTab(GetActiveChildIndex());
    if (slot != awaited_) return;
    awaited_ = kNoSlot;
    const CSymbolChange change(SymbolCause::Automatic);
    if (MayChangeByItself(frame_)) SwitchWorkspace(slot);
}

void CWorkspaces::RemoveSlotTab(int slot)
{
    if (slot < kWorkspaceCount || !IsSlotAvailable(slot)) return;
    if (IsActive(slot)) {
        ActivateChildFrame(lastPageSlot_);
        awaited_ = slot;
    }
    frame_.GetStatusBar().RemovePageTab(slot);
    frame_.GetStatusBar().SelectPageTab(GetActiveChildIndex());
    if (const CChildViewWnd* const content = GetDocument(slot)->GetContentWindow(); content && content->OutlastsLogin())
        return;
    template_.OpenInChildQuietly(kModuleStartLink, slot, CPageDocTemplate::Recent::Skip);
    GetDocument(slot)->GetHistory().Clear();
}

void CWorkspaces::OfferSpecialWorkspaces()
{
    const CMenuConfig& config = frame_.GetFrameManager().GetMenuConfig();
    const auto offer = [this](int slot, TextId caption, const CString& link) {
        if (!link.empty() && frame_.GetLinks().CanOpenLink(ExpandPlaceholders(link))) ShowSlotTab(slot, caption, link);
        else RemoveSlotTab(slot);
    };
    const std::vector<CModuleNode> reports = config.GetModule(GetReportMenuId()).value_or(CModuleMap()).items;
    const auto report = std::ranges::find_if(reports, IsForThisLogin, &CModuleNode::accountFlag);
    offer(kReportSlot, text::Reports, IsNelmVerifyOn() && report != reports.end() ? report->link : CString());
    int id = 0;
    for (const TextId caption : {text::FundOrders, text::OwnFinances, text::WealthManagement}) {
        offer(kFirstWebSlot + id, caption, config.GetHomeUrl(id));
        ++id;
    }
}

void CWorkspaces::RemoveSpecialWorkspaces()
{
    for (int slot = kWorkspaceCount; slot < kSlotCount; ++slot)
        RemoveSlotTab(slot);
}

bool CWorkspaces::OpenSpecialWorkspacePage(int slot)
{
    const CString link = ExpandPlaceholders(specialLinks_.at(slot));
    if (!template_.OpenInChild(link, slot, CPageDocTemplate::Recent::Skip)) return false;
    GetDocument(slot)->GetHistory().Clear();
    return true;
}

// No page takes the place of the trade screen.
void CWorkspaces::OnOpeningPage()
{
    awaited_ = kNoSlot;
    if (IsActive(kTradeSlot)) UsePageWorkspace();
}

// The special ones are emptied with his login, and a new page would go with them.
void CWorkspaces::UsePageWorkspace()
{
    if (GetPageTabKind(GetActiveChildIndex()) != TabKind::Page) ActivateChildFrame(lastPageSlot_);
}

// --- Commands

void CWorkspaces::AutoSaveAll()
{
    for (int slot = 0; slot < kWorkspaceCount; ++slot)
        if (CkyDoc* const document = GetDocument(slot)) document->AutoSave();
}

void CWorkspaces::KeepAllPages() const
{
    for (int slot = 0; slot < kWorkspaceCount; ++slot)
        if (CkyDoc* const document = GetDocument(slot)) KeepPages(*document);
}

// A page had the first choice. With the second keyboard these keys are those of pages alone.
void CWorkspaces::SelectByPageKey(int slot)
{
    const CkyDoc* const document = GetActiveChildDocument();
    const bool isModule = document && !document->GetPageModel() && !document->IsStartModule();
    if (!isModule || !GetSysParam().hasSlashKeys) SwitchWorkspace(slot);
}

void CWorkspaces::Refresh()
{
    const CkyView* const view = GetActivePageView();
    if (!view) return;
    const HWND page = view->GetSafeHwnd();
    SendMessageToDescendants(page, WM_CANCELMODE());
    SendMessageToDescendants(page, WM_RELOAD());
    RvReloadQuotes(); // panes let go of their symbols, but those in other windows do not
}

// Escape undoes one thing at a time. A screen without any bar has no other way out that he could see.
void CWorkspaces::StepBack()
{
    auto* const chart = dynamic_cast<CToolWnd*>(frame_.GetToolMgr().GetPane());
    if (chart && chart->IsToolDragging()) return SendMessage(chart->GetSafeHwnd(), WM_CANCELMODE());
    if (CPaneWnd* const pane = GetActivePaneWnd(frame_); pane && pane->CancelToolMode()) return;
    const auto* const page = dynamic_cast<const CPageViewWnd*>(GetActiveContent());
    if (page && page->IsPaneMaximized()) frame_.ExecuteCommand(cmd::EnlargePane);
    else if (SendMessage(frame_.GetSafeHwnd(), WM_PUTAWAY())) return;
    else if (frame_.GetAutoPlay().IsPlaying()) frame_.GetAutoPlay().StopAutoPlay();
    else if (frame_.IsFullScreenNoToolbar()) frame_.ExecuteCommand(cmd::FullScreenAlone);
    else if (IsActive(kTradeSlot)) UsePageWorkspace(); // as he has left it
    else PostMessage(frame_.GetSafeHwnd(), WM_COMMAND(cmd::GoBack));
}

// The copy of a system page is the customer's own, which he can change and save.
void CWorkspaces::CopyPage()
{
    const CkyDoc& document = *GetActiveChildDocument();
    PageModel copy = *document.GetPageModel();
    copy.system = false;
    copy.RenamePages(document.GetTitle(), {});
    UsePageWorkspace();
    if (!template_.NewFromPageModel(copy)) ShowMessage(&frame_, text::NewPageFailed, MB_ICONEXCLAMATION);
}

bool CWorkspaces::ShowsPage() const
{
    const CkyDoc* const document = GetActiveChildDocument();
    return document && document->GetCurrentPage();
}

bool CWorkspaces::ShowsSystemPage() const { return ShowsPage() && GetActiveChildDocument()->IsSystemPage(); }

void CWorkspaces::OnChildActivated(int slot)
{
    if (GetPageTabKind(slot) == TabKind::Page) lastPageSlot_ = slot;
    if (IsSlotAvailable(slot)) frame_.GetToolBars().SetPlain(slot >= kWorkspaceCount);
    frame_.GetStatusBar().SelectPageTab(slot);
    frame_.OnUpdateFrameTitle();
}

void CWorkspaces::OnTitleChanged(int slot, const CString& title)
{
    if (slot < kWorkspaceCount) frame_.GetStatusBar().SetPageTabCaption(slot, title);
}

// What he changes on such a page would otherwise be saved under the old name, beside it.
void CWorkspaces::OnPageRenamed(const CString& from, const CString& to)
{
    for (int slot = 0; slot < kWorkspaceCount; ++slot)
        if (CkyDoc* const page = GetDocument(slot)) page->FollowRename(from, to);
}

bool CWorkspaces::OnSetSymbol(const CString& symbol) { return frame_.GetSymbolInput().SetSymbolOnPage(symbol); }

bool CWorkspaces::OnSetSymbolList(const CListID& list) { return frame_.GetSymbolInput().SetListOnPage(list); }
