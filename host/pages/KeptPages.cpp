#include "pages/KeptPages.h"

#include "base/UserFolders.h"
#include "core/OwnFile.h"
#include "kyCommon/ErrorState.h"
#include "kyUtil/SaveUserFile.h"
#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/PageFiles.h"
#include "resources/texts/Pages.h"

namespace
{
CString MakePagePath(const CString& title)
{
    return Format("%s\\%s.%s", GetUserPageFolder(), title, CString(text::PageExtension));
}

bool IsUntitled(const CString& name)
{
    const CString pattern = text::Untitled;
    return name.starts_with(pattern.substr(0, pattern.find('%')));
}

// For a page that has none: under the title that he has seen, or else the next one. An empty file keeps it for whatever
// the caller writes there: another program may end at the same time, with such pages too.
CString ClaimPagePath(const CString& title = {})
{
    CString path = MakePagePath(IsUntitled(title) ? title : MakeUntitledTitle());
    while (!ClaimFile(path) && FileExists(path))
        path = MakePagePath(MakeUntitledTitle());
    return path;
}

void KeepCopy(const PageModel& pages)
{
    const std::optional<CString> bytes = WritePageFile(pages, PagePlace::User);
    if (!bytes) return;
    const CString path = ClaimPagePath();
    if (!SaveUserFile(path, *bytes)) DeleteFile(path); // it comes there as soon as there is room
}

// What has no file yet gets one, and so does what he wants to be asked about before it is written over another.
void KeepShownPage(CkyDoc& document)
{
    if (document.SaveSilently()) return;
    const CString path = ClaimPagePath(document.GetTitle());
    if (document.OnSaveDocument(path)) return;
    DeleteFile(path);
    KeepCopy(*document.GetPageModel());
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

// Small changes come with each symbol, and are saved when he leaves the page.
std::vector<CString> StorePages(CkyDoc& document)
{
    std::vector<CString> unsaved(1);
    const bool isWork = document.IsNewPage() || document.GetModifiedLevel() == ModifiedLevel::Major;
    if (isWork && !document.SaveSilently())
        unsaved[0] = WritePageFile(*document.GetPageModel(), PagePlace::User).value_or(CString());
    const CNavHistory& history = document.GetHistory();
    for (int steps = -CNavHistory::kCapacity; steps <= CNavHistory::kCapacity; ++steps) {
        const CNavRecord* const left = steps == 0 ? nullptr : history.GetRecord(steps);
        const std::unique_ptr<PageModel> pages = left && left->isUnsaved ? left->LoadKeptPages() : nullptr;
        if (pages) unsaved.push_back(WritePageFile(*pages, PagePlace::User).value_or(CString()));
    }
    kyResetErrCode();
    return unsaved;
}

// A page that had no name bears that of its file, as after an orderly end.
CString TakeStoredPage(const CString& file)
{
    const std::unique_ptr<PageModel> pages = LoadPageFile(file);
    PageData* const first = pages && !pages->pages.empty() ? &*pages->pages.front() : nullptr;
    const CString path = ClaimPagePath(first ? first->name : CString());
    if (first && IsUntitled(first->name) && first->name != GetFileTitle(path)) {
        first->name = GetFileTitle(path);
        SavePageFile(file, *pages, PagePlace::User); // a full disk leaves it the other one
    }
    if (MoveFile(file, path)) return path;
    DeleteFile(path);
    return {};
}
