#include "pages/KeptPages.h"

#include "base/UserFolders.h"
#include "core/File.h"
#include "kyUtil/SaveUserFile.h"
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

void KeepCopy(const PageModel& pages)
{
    if (const std::optional<CString> bytes = WritePageFile(pages, PagePlace::User))
        SaveUserFile(MakeUnusedPath(), *bytes);
}

// What has no file yet gets one, and so does what he wants to be asked about before it is written over another.
void KeepShownPage(CkyDoc& document)
{
    if (document.SaveSilently()) return;
    if (!document.OnSaveDocument(MakeUnusedPath())) KeepCopy(*document.GetPageModel());
}

void KeepLeftPages(const CNavHistory& history)
{
    while (const std::optional<int> steps = history.FindUnsaved()) {
        CNavRecord& left = *history.GetRecord(*steps);
        if (const std::unique_ptr<PageModel> pages = left.LoadKeptPages()) KeepCopy(*pages);
        left.isUnsaved = false;
    }
}

} // namespace

void KeepPages(CkyDoc& document)
{
    KeepShownPage(document);
    KeepLeftPages(document.GetHistory());
}
