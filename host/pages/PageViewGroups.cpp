// How the customer chooses which places, and which pages, follow each other's symbol.
#include "pages/PageViewWnd.h"

#include "frame/MainFrame.h"
#include "kyUtil/DialogGuard.h"
#include "model/Page.h"
#include "pages/SyncPanesDlg.h"
#include "panes/PaneFrame.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Pages.h"
#include "ui/MessageBox.h"

void CPageViewWnd::HandleGroups()
{
    using Me = CPageViewWnd;
    On(cmd::LinkPanes, &Me::LinkPanes).When(&Me::CanLinkPanes);
    On(cmd::UnlinkPanes, &Me::UnlinkPanes).When([this] { return CanLinkPanes() && IsActivePaneLinked(); });
    On(cmd::ShowLinks, &Me::ToggleGroupMarks).When([this] { return !IsPaneMaximized(); }).Checked([this] {
        return GetMainFrame()->IsShowSync();
    });
    // CanEditPages also keeps this off while the set rotates.
    On(cmd::LinkPages, &Me::ToggleLinkPages).When(&Me::CanEditPages).Checked([this] { return model_->syncSymbol; });
}

// One pane alone has no other to follow it, hence the need for two.
bool CPageViewWnd::CanLinkPanes() const { return !model_->lock && !IsPaneMaximized() && GetPaneCount() > 1; }

bool CPageViewWnd::IsActivePaneLinked() const
{
    const CPaneWnd* const pane = GetActivePaneWnd();
    return pane && pane->GetPaneDescriptor()->syncID != kNoSync;
}

void CPageViewWnd::LinkPanes()
{
    CSingleDBChecker guard;
    if (!guard.Check(this)) return;
    // A linked pane keeps its group, say 3, and the dialog works on that one; an unlinked pane
    // starts with a free ID. If FindFreeSyncID answers kNoSync, no ID is left and the dialog does
    // not open.
    const int own = GetActivePaneWnd()->GetPaneDescriptor()->syncID;
    const int group = own == kNoSync ? GetCurrentPage()->FindFreeSyncID() : own;
    if (group == kNoSync) {
        ShowMessage(this, text::NoFreeGroup, MB_ICONEXCLAMATION);
        return;
    }

    // The main window may go while the dialog runs, so it is held by a WndPtr and tested before
    // the marks are set back.
    const WndPtr<CMainFrame> main(GetMainFrame());
    const bool showedGroups = main->IsShowSync();
    if (!showedGroups) ToggleGroupMarks();
    CSyncPanesDlg dialog(*this, group);
    const bool isStillOpen = Run(dialog);
    if (main) main->SetShowSync(showedGroups);
    if (isStillOpen) PruneLoneSyncIDs();
}

void CPageViewWnd::UnlinkPanes()
{
    // If A and B are a group of two and A leaves, B keeps an ID that nobody shares; the pruning
    // that follows is there for B.
    GetActivePaneWnd()->GetPaneDescriptor()->syncID = kNoSync;
    PruneLoneSyncIDs();
}

void CPageViewWnd::PruneLoneSyncIDs()
{
    GetCurrentPage()->ClearLoneSyncIDs();
    SetPageModified(PageChange::Content);
    for (CPaneFrame* const frame : GetPaneFrames())
        frame->Invalidate();
}

void CPageViewWnd::ToggleGroupMarks()
{
    CMainFrame& main = *GetMainFrame();
    main.SetShowSync(!main.IsShowSync());
    for (CPaneFrame* const frame : GetPaneFrames())
        frame->Invalidate();
}

void CPageViewWnd::ToggleLinkPages()
{
    // Both texts are picked before the flip, so they speak of what is about to happen.
    const TextId question = model_->syncSymbol ? text::UnlinkPages : text::LinkPages;
    const TextId title = model_->syncSymbol ? text::UnlinkPagesTitle : text::LinkPagesTitle;
    if (!Confirm(question, title, MB_OKCANCEL)) return;
    model_->syncSymbol = !model_->syncSymbol;
    // The old common symbol goes in both directions. After linking, the active pane's symbol is
    // spread by OnSetSymbol, whose SyncAllPages stores it here again; after unlinking nothing is
    // sent.
    model_->symbol.clear();
    SetPageModified(PageChange::Content);
    if (const CString symbol = GetSymbolText(); model_->syncSymbol && !symbol.empty()) OnSetSymbol(symbol);
}
