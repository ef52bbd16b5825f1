// The end that the system orders: it waits for no answer, so nobody can be asked what becomes of his pages.
#include "program/SystemEnd.h"

#include "KYLog/KYLog.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/PageFiles.h"
#include "program/FrameMgr.h"
#include "resources/texts/Pages.h"

namespace
{
CString MakeUnusedPath()
{
    CString path;
    do
        path = Format("%s\\%s.%s", GetUserPageFolder(), MakeUntitledTitle(), CString(text::PageExtension));
    while (FileExists(path));
    return path;
}

// What has no file yet gets one, and so does what he wants to be asked about before it is written over another.
void KeepShownPage(CkyDoc& document)
{
    if (!document.GetCurrentPage() || document.IsSystemPage()) return;
    const bool isSaved = document.IsNewPage()
                             ? document.GetPageModel()->AreAllPagesEmpty()
                             : document.GetModifiedLevel() != ModifiedLevel::Major || document.AutoSave();
    if (!isSaved && !document.OnSaveDocument(MakeUnusedPath()))
        MainLog.Error("The page \"%s\" can't be kept", document.GetTitle());
}

void KeepLeftPages(const CNavHistory& history)
{
    while (const std::optional<int> steps = history.FindUnsaved()) {
        CNavRecord& left = *history.GetRecord(*steps);
        const std::unique_ptr<PageModel> pages = left.LoadKeptPages();
        if (!pages || !SavePageFile(MakeUnusedPath(), *pages, PagePlace::User))
            MainLog.Error("The page \"%s\" can't be kept", left.title);
        left.isUnsaved = false;
    }
}

} // namespace

void KeepPages(const CMainFrame& frame)
{
    for (int slot = 0; slot < kWorkspaceCount; ++slot) {
        CkyDoc* const document = frame.GetWorkspaces().GetDocument(slot);
        if (!document) continue;
        KeepShownPage(*document);
        KeepLeftPages(document->GetHistory());
    }
}

namespace
{
class CSystemEnd : public CProgramPart
{
public:
    explicit CSystemEnd(CFrameMgr& manager) : manager_(manager) { On(WM_ENDSESSION, &CSystemEnd::EndProgram); }

private:
    void EndProgram()
    {
        if (manager_.IsClosingAll()) return;
        for (int index = 0; const CMainFrame* const frame = manager_.GetMainFrame(index); ++index)
            KeepPages(*frame);
        manager_.CloseAllMainFrames();
    }

    CFrameMgr& manager_;
};
const ProgramPart<CSystemEnd> record;
} // namespace
