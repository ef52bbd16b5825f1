#include "pages/KeptPages.h"

#include "KYLog/KYLog.h"
#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/PageFiles.h"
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

bool SaveUnasked(CkyDoc& document)
{
    if (document.IsNewPage()) return document.GetPageModel()->AreAllPagesEmpty() || document.IsSystemPage();
    if (document.AutoSave()) return true;
    const bool isMinor = document.GetModifiedLevel() == ModifiedLevel::Minor;
    return !GetSysParam().savesPages && (document.IsSystemPage() || (isMinor && document.DoFileSave()));
}

// What has no file yet gets one, and so does what he wants to be asked about before it is written over another.
void KeepShownPage(CkyDoc& document)
{
    if (!document.GetCurrentPage() || SaveUnasked(document)) return;
    if (!document.OnSaveDocument(MakeUnusedPath())) MainLog.Error("The page \"%s\" can't be kept", document.GetTitle());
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

void KeepPages(CkyDoc& document)
{
    KeepShownPage(document);
    KeepLeftPages(document.GetHistory());
}
