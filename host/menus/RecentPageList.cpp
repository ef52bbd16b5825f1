#include "menus/RecentPageList.h"

#include "KYLog/KYLog.h"
#include "base/Placeholders.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "kyCommon/ErrorState.h"
#include "model/PageLink.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "pages/LinkQuery.h"
#include "pages/PageFiles.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Quotes.h"

#include <algorithm>

namespace
{
constexpr const char* kCount = "Count";
constexpr const char* kEntry = "Recent%d";

CString GetEntryPath(const CString& title)
{
    return GetUserRecentPath() + "\\" + MakeFileName(title) + "." + CString(text::LinkExtension);
}

// Another page of that name, in another folder, keeps its entry.
CString FindEntryPath(const CkyDoc& document)
{
    const CString usual = GetEntryPath(document.GetTitle());
    const CString& page = document.GetLinkPath();
    const std::optional<CString> link = FileExists(usual) ? GetDocOriUrlFromFile(usual) : std::nullopt;
    CPageLink known;
    if (page.empty() || !link || !known.Parse(ExpandPlaceholders(*link)) ||
        CompareNoCase(known.GetUrlPath(), page) == 0)
        return usual;
    if (!FileExists(known.GetUrlPath())) return usual;
    return GetEntryPath(Format("%s (%s)", document.GetTitle(), GetNameOf(GetFolderOf(page))));
}

bool IsWorthRemembering(const CkyDoc& document)
{
    // Reports and their menus, which other bars lead to.
    constexpr int kFirstReportModule = 8;
    constexpr int kLastReportModule = 16;
    const int module = document.GetModuleNumber().value_or(-1);
    if (module == kStartModule || (module >= kFirstReportModule && module <= kLastReportModule)) return false;
    return !document.IsNewPage() && !document.GetTitle().empty() && document.GetTitle() != CString(text::Loading);
}

// Other main windows have lists of their own, so a file stays when it leaves this one.
void PruneFolder(const CString& folder, const CString& newest)
{
    std::vector<FileInfo> files = ListFiles(folder + "\\*.*");
    std::erase_if(files, [&newest](const FileInfo& each) { return each.isFolder || each.name == newest; });
    std::ranges::stable_sort(files, {}, &FileInfo::changed);
    for (int place = 0; place < std::ssize(files) + 1 - CRecentPageList::kMostFiles; ++place)
        DeleteFile(folder + "\\" + files[place].name);
}
} // namespace

CRecentPageList::CRecentPageList(CMainFrame& frame) : frame_(frame)
{
    using Me = CRecentPageList;
    On(cmd::OpenRecentPage, &Me::Open).When(&Me::HasEntry);
    On(WM_ADDRECENTPAGE, &Me::AddDocument);
    On(WM_PAGERENAMED, &Me::OnPageRenamed);
    On(WM_INITCOMMANDSPOPUP, &Me::BuildMenu);
}

void CRecentPageList::Load()
{
    const CSettingsKey& settings = frame_.GetRegConfig();
    paths_.clear();
    for (int place = 0; place < std::min(settings.GetInt(kCount), kMostEntries); ++place) {
        const CString path = settings.GetText(Format(kEntry, place));
        if (!path.empty()) paths_.push_back(ExpandPlaceholders(path));
    }
}

void CRecentPageList::Save() const
{
    CSettingsKey settings = frame_.GetRegConfig();
    for (int place = 0; HasEntry(place); ++place)
        settings.Set(Format(kEntry, place), CollapsePlaceholders(paths_[place]));
    settings.Set(kCount, static_cast<int>(paths_.size()));
}

void CRecentPageList::AddDocument(const CkyDoc& document)
{
    if (!IsWorthRemembering(document)) return;
    const CString path = FindEntryPath(document);
    if (!NoteLinkFile(path, GetPresentLink(document)))
        return MainLog.Warn("A recent page can't be noted: %s", kyGetErrString());
    RemoveKey(path);
    paths_.insert(paths_.begin(), path);
    if (HasEntry(kMostEntries)) paths_.pop_back();
    PruneFolder(GetUserRecentPath(), GetNameOf(path));
}

// The file with the old name stays for other main windows, which find their page by it.
void CRecentPageList::OnPageRenamed(const CString& from, const CString& to)
{
    for (CString path : std::exchange(paths_, {})) {
        std::optional<CString> link = FileExists(path) ? GetDocOriUrlFromFile(path) : std::nullopt;
        const CString renamed = GetEntryPath(FollowTitle(GetFileTitle(path), from, to));
        if (link && FollowRename(*link, from, to) && NoteLinkFile(renamed, *link)) path = renamed;
        if (std::ranges::count(paths_, path) == 0) paths_.push_back(path);
    }
}

void CRecentPageList::RemoveKey(const CString& key)
{
    std::erase_if(paths_, [&key](const CString& path) { return CompareNoCase(path, key) == 0; });
}

// A copy, for the list changes meanwhile.
void CRecentPageList::Open(int place) { frame_.GetLinks().OpenDocumentLink(CString(paths_[place])); }

// Without any, the item that keeps their place stays, and is grey.
void CRecentPageList::BuildMenu(CMenu& menu, CommandId)
{
    CMenu::Items& items = menu.GetItems();
    const auto isRecent = [](const CMenu::Item& item) {
        return item.command.value >= cmd::OpenRecentPage.first && item.command.value <= cmd::OpenRecentPage.last;
    };
    const auto first = std::ranges::find_if(items, isRecent);
    if (first == items.end() || paths_.empty()) return;
    auto at = items.erase(first, std::find_if_not(first, items.end(), isRecent));
    for (int place = 0; HasEntry(place); ++place) {
        const CString caption = Format("&%d %s", place + 1, EscapeMenuText(GetFileTitle(paths_[place])));
        at = items.insert(at, {.caption = caption, .command = {cmd::OpenRecentPage.first + place}}) + 1;
    }
}
