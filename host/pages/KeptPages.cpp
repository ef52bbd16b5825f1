#include "pages/KeptPages.h"

#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "core/OwnFile.h"
#include "core/WaitingFiles.h"
#include "kyCommon/ErrorState.h"
#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/PageFiles.h"
#include "resources/texts/Pages.h"

namespace
{
bool IsUntitled(const CString& name)
{
    const CString pattern = text::Untitled;
    return name.starts_with(pattern.substr(0, pattern.find('%')));
}

// Among his pages, under the title that he has seen, or else the next one. Another program may end at the same time,
// with such pages too. Where it is, or empty.
CString PutPage(const CString& folder, CString title, const std::function<bool(const CString& path)>& put)
{
    if (!IsUntitled(title)) title = MakeUntitledTitle();
    for (;; title = MakeUntitledTitle()) {
        const CString path = Format("%s\\%s.%s", folder, title, CString(text::PageExtension));
        if (put(path)) return path;
        if (!FileExists(path)) return {};
    }
}

// What a full disk refuses gets its name once there is room.
CString KeepCopy(const PageModel& pages, const CString& title)
{
    const std::optional<CString> bytes = WritePageFile(pages, PagePlace::User, title);
    if (!bytes) return {};
    const CString folder = GetUserPageFolder();
    const auto write = [folder, title](const CString& page) {
        return PutPage(folder, title, [&page](const CString& path) { return WriteNewFile(path, page); });
    };
    const CString path = write(*bytes);
    const auto writeLater = [write](const CString& page) { return !write(page).empty(); };
    if (path.empty()) NoteWaitingFile(folder + "\\" + MakeUntitledTitle(), *bytes, writeLater);
    return path;
}

// Whether he has still to say what becomes of the page that is shown: only then is it kept beside his others.
bool IsUndecided(CkyDoc& document) { return !document.SaveSilently() && !document.IsAnswered(); }

// What has no file yet gets one, and so does what he wants to be asked about before it is written over another.
void KeepShownPage(CkyDoc& document)
{
    if (!IsUndecided(document)) return;
    const CString path = KeepCopy(*document.GetPageModel(), document.GetTitle());
    if (!path.empty()) document.OnSaveDocument(path); // its tabs get the name too
}

void KeepLeftPages(const CNavHistory& history)
{
    while (const std::optional<int> steps = history.FindUnsaved()) {
        CNavRecord& left = *history.GetRecord(*steps);
        if (const std::unique_ptr<PageModel> pages = left.LoadKeptPages()) KeepCopy(*pages, left.title);
        left.isUnsaved = false;
    }
}
} // namespace

void KeepPages(CkyDoc& document)
{
    KeepShownPage(document);
    KeepLeftPages(document.GetHistory());
}

std::vector<CString> StorePages(CkyDoc& document)
{
    std::vector<CString> unsaved(1);
    const bool isWork = document.IsNewPage() || document.GetModifiedLevel() == ModifiedLevel::Major;
    if (!isWork && GetSysParam().savesPages) document.SaveSilently(); // lists and symbols
    if (isWork && IsUndecided(document))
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
    return PutPage(GetUserPageFolder(), first ? first->name : CString(), [&](const CString& path) {
        if (first && IsUntitled(first->name)) {
            first->name.clear();
            SavePageFile(file, *pages, PagePlace::User); // a full disk leaves it the other one
        }
        return MoveToFreeName(file, path);
    });
}
