/*
 * Fills the favorites menu and the common pages of a main window when they are opened, and runs
 * their commands. Favorites come from a cached folder listing that a watcher on another thread
 * marks as outdated; common pages are read from their file each time. Menu items carry command
 * ids, which lead back to a link through commands_ for favorites and through the place in the list
 * for common pages. When a page is renamed, both kinds of links are rewritten.
 */
#include "links/favorites/FrameFavorites.h"

#include "KYSProxy/KYSProxy.h"
#include "base/Placeholders.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "frame/GuestMessages.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "kyCommon/ErrorState.h"
#include "kyUtil/DialogGuard.h"
#include "links/KeepPage.h"
#include "links/favorites/CommonPages.h"
#include "links/favorites/FavoriteDialogs.h"
#include "links/help/HelpPane.h"
#include "menus/MainMenus.h"
#include "model/PageNumbers.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "pages/PageFiles.h"
#include "program/StoreNotice.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Services.h"
#include "resources/texts/Settings.h"
#include "ui/MessageBox.h"

namespace
{
const FramePart<CFrameFavorites> record;

// Only where they stand themselves, not a menu around them.
bool HoldsFavorites(const CMenu& menu)
{
    return std::ranges::any_of(menu.GetItems(),
                               [](const CMenu::Item& item) { return item.command.value == cmd::AddFavorite.value; });
}
} // namespace

CFrameFavorites::CFrameFavorites(CMainFrame& frame) : frame_(frame), commands_(cmd::OpenFavorite)
{
    using Me = CFrameFavorites;
    On(WM_INITCOMMANDSPOPUP, &Me::OnInitPopup);
    On(WM_EXPLAINCOMMAND, &Me::Explain);
    On(WM_PAGERENAMED, &Me::OnPageRenamed);
    On(cmd::AddFavorite, &Me::AddFavorite);
    On(cmd::OrganizeFavorites, &Me::OrganizeFavorites);
    On(cmd::OpenFavoritesPage, &Me::OpenFavoritesPage);
    On(cmd::OpenFavorite, &Me::OpenFavorite);
    On(cmd::EditCommonPages, &Me::EditCommonPages);
    On(cmd::OpenCommonPage, &Me::OpenCommonPage);
    watcher_.SetListener(*this);
}

// The watcher calls OnFolderChanged on this object from its own thread, so it has to stop before
// the members go.
CFrameFavorites::~CFrameFavorites() { watcher_.Stop(); }

void CFrameFavorites::BeginSession()
{
    // The folder has to exist and the path has to be set before the watcher starts. The flag makes
    // the first menu of the session list the folder anew, whatever an earlier session left in
    // favorites_.
    CreateDirectory(GetUserFavoriteFolder());
    isOutdated_ = true;
    watcher_.SetPath(GetUserFavoriteFolder());
    watcher_.Start();
}

void CFrameFavorites::Explain(CommandId command, CString& text)
{
    if (const CMenuCommandTable::Entry* const entry = commands_.Lookup(command)) text = entry->explanation;
}

// --- Menus

void CFrameFavorites::OnInitPopup(CMenu& menu, CommandId opener)
{
    if (HoldsFavorites(menu)) BuildFavouritesMenu(menu);
    else if (opener.value == cmd::OpenPagesMenu.value) AppendCommonPages(menu);
}

void CFrameFavorites::BuildFavouritesMenu(CMenu& menu)
{
    // The flag is cleared before the folder is read. A change during the listing sets it again,
    // and the next opening reads once more; cleared afterwards, that change would be lost.
    if (isOutdated_.exchange(false)) favorites_ = ListPageFiles(GetUserFavoriteFolder(), text::LinkExtension);
    // The ids are given out anew for each opening, even if the cached listing is still good.
    commands_.Clear();
    menu.AppendSeparator();
    Append(menu, favorites_);
}

void CFrameFavorites::Append(CMenu& menu, const std::vector<PageNode>& pages)
{
    for (const PageNode& page : pages) {
        const CString caption = EscapeMenuText(page.name);
        // An empty link marks a folder, which becomes a popup filled by the same method. A page
        // for which the table returns command 0 gets no item.
        if (page.link.empty()) {
            Append(menu.AppendPopup(caption), page.below);
        } else if (const CommandId command = commands_.Add({page.link, page.name, page.name}); command.value) {
            menu.Append(caption, command);
        }
    }
}

void CFrameFavorites::AppendCommonPages(CMenu& menu) const
{
    CMenu pages;
    for (int place = 0; const CommonPage& page : LoadCommonPages()) {
        // The customer counts from 1, the commands from 0: the second page shows "(&2)" and has
        // the id OpenCommonPage.first + 1.
        pages.Append(Format("(&%d) %s", place + 1, EscapeMenuText(page.name)), {cmd::OpenCommonPage.first + place});
        ++place;
    }
    pages.AppendSeparator();
    // Built apart and inserted as a block, the pages keep their order and stand before what the
    // menu already holds.
    menu.GetItems().insert(menu.GetItems().begin(), pages.GetItems().begin(), pages.GetItems().end());
}

void CFrameFavorites::OnPageRenamed(const CString& from, const CString& to)
{
    bool isStored = FollowRenameInCommonPages(from, to);
    for (const CString& path : GetPaths(ListPageFiles(GetUserFavoriteFolder(), text::LinkExtension))) {
        std::optional<CString> link = GetDocOriUrlFromFile(path);
        // Only links that the rename concerns are written back. A failed one doesn't stop the
        // loop, so the other favorites are still updated and one message at the end covers them
        // all.
        if (link && FollowRename(*link, from, to) && !SaveLinkFile(path, *link)) isStored = false;
    }
    if (!isStored) TellNotStored(text::PageSettings);
}

// --- Favorites

void CFrameFavorites::AddFavorite()
{
    const WndPtr<CMainFrame> frame(&frame_);
    CkyDoc* const page = GetPageToKeep(frame_, text::ConfirmSaveForFavorite);
    if (!page) return;
    CAddFavoriteDlg dialog(&frame_, MakeFileName(page->GetTitle()));
    // While the dialog runs, the window may be destroyed or another page may become active. The
    // frame pointer is tested before frame_ is used again, and the page before it is written.
    if (!dialog.RunAlone() || !frame || frame_.GetActiveChildDocument() != page) return;
    kyResetErrCode();
    if (!page->WriteLinkFile(dialog.GetPath())) frame_.GetLinks().ShowOpenError(text::SaveLinkFailed, dialog.GetPath());
    else if (const std::optional<int> number = dialog.GetPageNumber()) GiveNumber(*number, dialog.GetPath());
    frame_.FindPart<CFrameHelp>()->GetPanes().GetContent().Refill(HelpTab::Favorites);
}

void CFrameFavorites::GiveNumber(int number, const CString& path)
{
    GetPageNumbers().SetUserEntry(number, path);
    // Others hear of the change only after the table is saved, since they could not find it in the
    // file before.
    if (GetPageNumbers().Save()) KYSCall(ProgramEvent::PageNumbersChanged);
    else ShowMessage(&frame_, Format(text::NotSaved, CString(text::PageNumber)), MB_ICONEXCLAMATION);
}

void CFrameFavorites::OrganizeFavorites()
{
    const WndPtr<CMainFrame> frame(&frame_);
    COrganizeFavoriteDlg(&frame_).RunAlone();
    // The window may have gone while the dialog was open, so frame_ is used only if the pointer
    // still holds.
    if (frame) frame_.FindPart<CFrameHelp>()->GetPanes().GetContent().Refill(HelpTab::Favorites);
}

void CFrameFavorites::OpenFavoritesPage()
{
    frame_.GetMenus().Reload(); // their folders are modules of the configuration
    frame_.OpenLink(MakeModuleLink(moduleid::Favorites));
}

void CFrameFavorites::OpenFavorite(int place)
{
    const CMenuCommandTable::Entry* const entry = commands_.Lookup({cmd::OpenFavorite.first + place});
    if (entry) frame_.OpenLink(CString(entry->link));
}

// --- Common pages

void CFrameFavorites::EditCommonPages()
{
    // The guard lives until the method ends, so it spans both the dialog and the save.
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;
    // The dialog starts from the filtered list. Saving after OK therefore also removes the pages
    // whose files are gone.
    CCommonPageDlg dialog(&frame_, LoadCommonPages());
    if (dialog.DoModal() == DialogResult::Ok && !SaveCommonPages(dialog.GetPages()))
        ShowMessage(&frame_, text::CommonPagesNotSaved, MB_ICONEXCLAMATION);
}

void CFrameFavorites::OpenCommonPage(int place)
{
    const std::vector<CommonPage> pages = LoadCommonPages();
    // The place counts in the same filtered list that the menu shows. It is read anew here and may
    // have become shorter, so a place past its end does nothing.
    if (place < std::ssize(pages)) frame_.OpenLink(ExpandPlaceholders(pages[place].link));
}
