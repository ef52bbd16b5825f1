/*
 * Decides what each workspace shows first and remembers it for the next time. RestoreLastPages
 * fills waiting_ from the window's settings; after an optional question, ShowFirstPage opens the
 * page of the active workspace, and OpenWorkspaceHome takes the others out of waiting_ one at a
 * time. Shown pages and changes of workspace start a timer that leads to SaveLastPages, which
 * writes nothing until isRestored_ is set. A slot without a waiting page gets the start page from
 * the system parameters, or else from the configuration.
 */
#include "frame/StartPages.h"

#include "bars/MainStatusBar.h"
#include "base/LoginInfo.h"
#include "base/Placeholders.h"
#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "base/WindowSettings.h"
#include "core/File.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "frame/ReopenPagesDlg.h"
#include "kyCommon/ErrorState.h"
#include "menus/RecentPageList.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "pages/LinkQuery.h"
#include "pages/PageFiles.h"
#include "program/Customer.h"
#include "program/FrameMgr.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Pages.h"

namespace
{
constexpr const char* kLastLink = "LastUrl%d";
constexpr const char* kLastTitle = "LastUrlTitle%d";
constexpr const char* kLastWorkspace = "LastWS"; // of his own
constexpr const char* kLastInFront = "LastInFront";

// Looks on the disk only for a path that ends in the page extension. Other text, an empty one
// included, never counts as missing, and text that does not parse as a link is taken as a path
// itself.
bool NamesMissingFile(const CString& text)
{
    const CString expanded = ExpandPlaceholders(text);
    CPageLink link;
    const CString path = link.Parse(expanded) ? link.GetUrlPath() : expanded;
    return MakeLower(path).ends_with("." + CString(text::PageExtension)) && !FileExists(path);
}

TitledLink Describe(const CkyDoc& document)
{
    // Links are kept in collapsed form and expanded again just before they are opened.
    return {document.GetTitle(), CollapsePlaceholders(GetPresentLink(document))};
}

// What lies behind a new page. One with something on it has a name by the end, unless he does not want to keep it.
TitledLink FindPageBefore(const CkyDoc& newPage)
{
    // Goes back by -1, -2 and so on until there is no record. Entries with the new page's own link
    // are passed over, so several new pages in a row do not hide the one before them.
    for (int steps = -1; const CNavRecord* const left = newPage.GetHistory().GetRecord(steps); --steps)
        if (left->link != newPage.GetLink().GetUrl()) return {left->title, CollapsePlaceholders(left->link)};
    return {};
}

TitledLink ReadLastPage(const CSettingsKey& window, int slot)
{
    return {window.GetText(Format(kLastTitle, slot)), window.GetText(Format(kLastLink, slot))};
}

// An empty page is written as well and so clears what the slot had.
void StoreLastPage(CSettingsKey window, int slot, const TitledLink& page)
{
    window.Set(Format(kLastLink, slot), page.link);
    window.Set(Format(kLastTitle, slot), page.title);
}
} // namespace

// Both may have an "@" of their own.
TitledLink ReadOwnStartPage(const CString& text)
{
    const std::size_t mark = text.rfind('@', text.find("://"));
    if (mark == CString::npos) return {.link = text};
    return {.title = text.substr(0, mark), .link = text.substr(mark + 1)};
}

CString WriteOwnStartPage(const TitledLink& page) { return page.title + "@" + page.link; }

TitledLink GetDefaultStartPage(const CMenuConfig& config, int slot)
{
    const std::optional<CModuleMap> pages = config.GetModule(moduleid::StartPages);
    const CModuleNode* const page = pages ? pages->GetItemOrFirst(slot) : nullptr;
    return page ? TitledLink{page->name, page->link} : TitledLink();
}

CStartPages::CStartPages(CMainFrame& frame) : frame_(frame)
{
    On(WM_OPENSTARTPAGE, &CStartPages::OnOpenStartPage);
    On(cmd::ReopenPages, &CStartPages::ReopenChosenPages);
    On(WM_ANOTHERCUSTOMER, &CStartPages::SaveLastPages);
    On(WM_PAGERENAMED, &CStartPages::OnPageRenamed);
    On(WM_PAGESHOWN, &CStartPages::SaveSoon);
    On(WM_CHILDACTIVATED, &CStartPages::OnChildActivated);
}

void CStartPages::RestoreLastPages()
{
    const bool restores = GetSysParam().restoresPages;
    // A save that comes due while the question is still open must not replace the stored pages.
    isRestored_ = false;
    for (int slot = 0; slot < kWorkspaceCount; ++slot) {
        const TitledLink last = ReadLastPage(frame_.GetRegConfig(), slot);
        // Pages whose file is gone are dropped here, so the question does not offer them.
        waiting_[slot] = restores && !NamesMissingFile(last.link) ? last : TitledLink();
    }
    const bool hasAny = std::ranges::any_of(waiting_, [](const TitledLink& page) { return !page.link.empty(); });
    if (hasAny && GetSysParam().showsStartScreen) asking_.StartOnce(0);
    else ShowFirstPage();
}

// Not on top of another dialog; that of the login is still open at first.
void CStartPages::AwaitFreeWindow()
{
    constexpr int kNextTry = 1'000;
    // A modal dialog disables its owner. Each try starts the timer for the next one, until the
    // window is free or StopAsking ends it.
    if (!frame_.IsWindowEnabled()) return asking_.StartOnce(kNextTry);
    PostMessage(frame_.GetSafeHwnd(), WM_COMMAND(cmd::ReopenPages));
}

// The login of another customer ends the question, and what waits by then is that one's.
void CStartPages::ReopenChosenPages()
{
    // Copied before DoModal, which handles messages: the window may be closed or the login changed
    // when it returns, and waiting_ must then be left alone.
    const CString customer = GetLoginInfo().userName;
    CReopenPagesDlg dialog(&frame_, waiting_);
    dialog.DoModal();
    if (!frame_.GetSafeHwnd() || CompareNoCase(GetLoginInfo().userName, customer) != 0) return;
    // After Cancel no slot is chosen, so nothing stays waiting and the workspaces begin with their
    // start pages.
    for (int slot = 0; slot < kWorkspaceCount; ++slot)
        if (!dialog.IsChosen(slot)) waiting_[slot] = {};
    ShowFirstPage();
}

void CStartPages::ShowFirstPage()
{
    CWorkspaces& workspaces = frame_.GetWorkspaces();
    const CSettingsKey& settings = frame_.GetRegConfig();
    const bool restores = GetSysParam().restoresPages;
    // Read before a page is opened, because from OpenWorkspaceHome on a save may write this key
    // anew.
    const int inFront = settings.GetInt(kLastInFront, kNoSlot);
    // OpenWorkspaceHome fills the active workspace, so the last one has to come up first.
    if (restores) workspaces.ActivateChildFrame(settings.GetInt(kLastWorkspace));
    UpdateWorkspaceTabTitles();
    OpenWorkspaceHome();
    if (restores) workspaces.ReturnTo(inFront);
}

void CStartPages::SaveLastPages()
{
    if (!isRestored_) return;
    for (int slot = 0; slot < kWorkspaceCount; ++slot)
        StoreLastPage(frame_.GetRegConfig(), slot, GetPageToRemember(slot));
    CSettingsKey settings = frame_.GetRegConfig();
    settings.Set(kLastWorkspace, frame_.GetWorkspaces().GetLastPageSlot());
    settings.Set(kLastInFront, frame_.GetWorkspaces().GetSlotToReturnTo());
    frame_.GetRecentPages().Save();
}

void CStartPages::OnPageRenamed(const CString& from, const CString& to)
{
    // The result tells whether the link was affected; stored records are written back only then.
    const auto follow = [&](TitledLink& page) {
        if (!FollowRename(page.link, from, to)) return false;
        page.title = FollowTitle(page.title, from, to);
        return true;
    };
    for (TitledLink& page : waiting_)
        follow(page);
    // Those of windows that are closed too.
    for (const CString& window : GetUserSettings({}).GetKeyNames()) {
        const CSettingsKey settings = GetWindowSettings(ToInt(window), GetUserFolderName());
        // Only names that are plain numbers belong to windows: "07" is read as 7, which gives "7"
        // and so does not match.
        if (window != std::to_string(ToInt(window)) || !settings.Exists()) continue;
        for (int slot = 0; slot < kWorkspaceCount; ++slot)
            if (TitledLink last = ReadLastPage(settings, slot); follow(last)) StoreLastPage(settings, slot, last);
    }
    UpdateWorkspaceTabTitles();
}

// The usual start page is not remembered, so that a new configuration can bring another one.
TitledLink CStartPages::GetPageToRemember(int slot) const
{
    const CkyDoc* const document = frame_.GetWorkspaces().GetDocument(slot);
    if (!document) return {};
    // A start module means that the workspace is still empty, so its waiting page is stored again
    // for next time.
    if (document->IsStartModule()) return waiting_[slot].link.empty() ? GetUnseenPage(slot) : waiting_[slot];
    const TitledLink usual = GetDefaultStartPage(frame_.GetFrameManager().GetMenuConfig(), slot);
    // With Own, an empty record would bring back the customer's own start page instead of the
    // usual one he had open, so there the link is kept.
    const bool startsUsually = GetSysParam().startPages[slot] != StartPage::Own;
    const TitledLink shown = document->IsNewPage() ? FindPageBefore(*document) : Describe(*document);
    return startsUsually && CompareNoCase(shown.link, usual.link) == 0 ? TitledLink() : shown;
}

// A workspace that he did not look at this time still begins with its last page next time.
TitledLink CStartPages::GetUnseenPage(int slot) const
{
    // SaveLastPages writes every slot. Handing back the stored record keeps it; with the other
    // settings it is cleared.
    return GetSysParam().startPages[slot] == StartPage::Last ? ReadLastPage(frame_.GetRegConfig(), slot) : TitledLink();
}

TitledLink CStartPages::GetWorkspaceStartLink(int slot) const
{
    TitledLink chosen;
    switch (GetSysParam().startPages[slot]) {
    case StartPage::Usual: break;
    case StartPage::Last: chosen = ReadLastPage(frame_.GetRegConfig(), slot); break;
    case StartPage::Own: chosen = ReadOwnStartPage(GetSysParam().startLinks[slot]); break;
    }
    // A choice that is empty or names a missing file falls back to the configuration, so the
    // result has no link only if that has none either.
    if (!chosen.link.empty() && !NamesMissingFile(chosen.link)) return chosen;
    return GetDefaultStartPage(frame_.GetFrameManager().GetMenuConfig(), slot);
}

void CStartPages::UpdateWorkspaceTabTitles()
{
    for (int slot = 0; slot < kWorkspaceCount; ++slot) {
        const CkyDoc* const document = frame_.GetWorkspaces().GetDocument(slot);
        if (!document || !document->IsStartModule()) continue;
        // Has to prefer the waiting page just as OpenWorkspaceHome does, or the tab would name
        // another page than the one that opens.
        const TitledLink page = waiting_[slot].link.empty() ? GetWorkspaceStartLink(slot) : waiting_[slot];
        frame_.GetStatusBar().SetPageTabCaption(slot, page.title);
    }
}

void CStartPages::OpenWorkspaceHome()
{
    // Set before the early returns, so saving also begins when the active workspace already has a
    // page.
    isRestored_ = true;
    const CkyDoc* const document = frame_.GetActiveChildDocument();
    if (!document || !document->IsStartModule()) return;
    const int slot = frame_.GetActiveChildIndex();
    if (slot >= kWorkspaceCount) return OnOpenStartPage(slot);
    // Taken out before it is opened, so a page that fails is tried once and the start page
    // follows.
    const TitledLink last = std::exchange(waiting_[slot], {});
    CkyDoc* const reopened =
        last.link.empty() ? nullptr : frame_.GetLinks().OpenDocumentLink(ExpandPlaceholders(last.link), kOpenUnasked);
    if (!reopened) OpenWorkspaceStart(slot);
    // Where several links share a page, only the one by which he came named it rightly.
    else if (reopened->GetPageModel() && !reopened->IsNewPage() && !last.title.empty())
        reopened->SetTitleAndHistory(last.title);
    kyResetErrCode(); // the log has it
}

// One of his own that is damaged must not leave him with an empty window.
bool CStartPages::OpenWorkspaceStart(int slot)
{
    const auto open = [this](const CString& link) {
        return !link.empty() && frame_.GetLinks().OpenDocumentLink(ExpandPlaceholders(link), kOpenUnasked);
    };
    const CString chosen = GetWorkspaceStartLink(slot).link;
    const CString usual = GetDefaultStartPage(frame_.GetFrameManager().GetMenuConfig(), slot).link;
    // Where the choice already fell back to the usual page, both links are equal and a second try
    // is spared.
    return open(chosen) || (usual != chosen && open(usual));
}

void CStartPages::OnOpenStartPage(int slot)
{
    if (!frame_.GetWorkspaces().ActivateChildFrame(slot)) return;
    if (slot >= kWorkspaceCount) {
        if (!frame_.GetWorkspaces().OpenSpecialWorkspacePage(slot))
            frame_.GetLinks().ShowOpenError(text::OpenLinkFailed, frame_.GetStatusBar().GetPageTabCaption(slot));
        return;
    }
    const TitledLink page = GetWorkspaceStartLink(slot);
    // No link means that neither the customer nor the configuration names a page. A failure is
    // told here because OpenWorkspaceStart opens quietly.
    if (page.link.empty()) frame_.OpenLink(kNewPageLink);
    else if (!OpenWorkspaceStart(slot)) frame_.GetLinks().ShowOpenError(text::OpenLinkFailed, page.title);
}

std::optional<TitledLink> CStartPages::GetActivePageLinkAndTitle() const
{
    const CkyDoc* const document = frame_.GetActiveChildDocument();
    if (!document || document->IsNewPage() || document->IsStartModule()) return std::nullopt;
    if (frame_.GetActiveChildIndex() >= kWorkspaceCount) return std::nullopt;
    return document->GetWebAddress().empty() ? std::optional(Describe(*document)) : std::nullopt;
}
