/*
 * Connects the page commands of a main window with their dialogs, and keeps the user's page
 * numbers on pages that were renamed. The number dialogs and the rename message are handled in any
 * case; the commands for new and saved pages only where the settings let pages be edited, and then
 * only while the active tab is no report.
 */
#include "pages/PageFileCommands.h"

#include "base/AppSettings.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "model/PageNumbers.h"
#include "pages/DocumentMessages.h"
#include "pages/PageDialogs.h"
#include "pages/PageFiles.h"
#include "pages/PageNumberDlg.h"
#include "program/StoreNotice.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Settings.h"

CPageFileCommands::CPageFileCommands(CMainFrame& frame) : frame_(frame)
{
    On(cmd::PageNumbers, [this] { CPageNumberDlg(&frame_).RunAlone(); });
    On(cmd::PageNumberList, [this] { CPageNumberListDlg(&frame_).RunAlone(); });
    On(WM_PAGERENAMED, &CPageFileCommands::OnPageRenamed);
    if (!GetAppSettings().editsPages) return;
    On(cmd::NewPage, &CPageFileCommands::NewPage).When(&CPageFileCommands::MayLeavePage);
    On(cmd::OpenPage, &CPageFileCommands::OpenPage).When(&CPageFileCommands::MayLeavePage);
}

bool CPageFileCommands::MayLeavePage() const
{
    const CWorkspaces& workspaces = frame_.GetWorkspaces();
    return workspaces.GetPageTabKind(workspaces.GetActiveChildIndex()) != TabKind::Report;
}

void CPageFileCommands::NewPage()
{
    CNewPageDlg dialog(&frame_);
    if (!dialog.RunAlone()) return;
    // Follows the dialog, so that cancelling leaves the workspace as it is, and precedes
    // NewFromLayout, which puts the page into the slot that is active by then.
    frame_.GetWorkspaces().UsePageWorkspace();
    frame_.GetWorkspaces().GetTemplate().NewFromLayout(dialog.GetLayout());
}

void CPageFileCommands::OpenPage()
{
    COpenPageDlg dialog(&frame_);
    if (!dialog.RunAlone()) return;
    frame_.GetWorkspaces().UsePageWorkspace();
    frame_.OpenLink(dialog.GetPath());
}

void CPageFileCommands::OnPageRenamed(const CString& from, const CString& to)
{
    CPageNoTable& numbers = GetPageNumbers();
    bool isChanged = false;
    for (int number = kFirstUserPageNumber; number < kPageNumberCount; ++number) {
        CString link = numbers.GetLink(number);
        // The link is a copy that FollowRename changes only when it returns true. Numbers without
        // an entry of the user are passed over.
        if (!numbers.HasUserEntry(number) || !FollowRename(link, from, to)) continue;
        numbers.SetUserEntry(number, link);
        isChanged = true;
    }
    // One save for the whole loop, and none when no number led to the renamed page.
    if (isChanged && !numbers.Save()) TellNotStored(text::PageSettings);
}
