#include "pages/PageFileCommands.h"

#include "base/AppSettings.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "pages/PageDialogs.h"
#include "pages/PageNumberDlg.h"
#include "resources/commands/Pages.h"

CPageFileCommands::CPageFileCommands(CMainFrame& frame) : frame_(frame)
{
    On(cmd::PageNumbers, [this] { CPageNumberDlg(&frame_).RunAlone(); });
    On(cmd::PageNumberList, [this] { CPageNumberListDlg(&frame_).RunAlone(); });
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
