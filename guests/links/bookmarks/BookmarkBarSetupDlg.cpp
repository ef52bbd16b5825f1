/*
 * Edits the entries of one bookmark group. The left tree shows either the user's own page files or
 * the pages of one top menu, as the source box says; the right tree starts with the group's items.
 * Additions, moves and renames touch only that tree until OnOK reads it back into groups_, so
 * cancelling leaves the group as it was. New entries go through FindPlace, which picks the folder
 * and keeps it within its limit.
 */
#include "links/bookmarks/BookmarkBarSetupDlg.h"

#include "base/Placeholders.h"
#include "base/UserFolders.h"
#include "frame/MainFrame.h"
#include "links/bookmarks/BookmarkDialogs.h"
#include "menus/MenuBuilder.h"
#include "pages/PageFiles.h"
#include "program/FrameMgr.h"
#include "resources/commands/Frame.h"
#include "resources/dialogs/Bookmarks.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Bookmarks.h"
#include "resources/texts/Pages.h"
#include "ui/Bitmap.h"
#include "ui/MessageBox.h"

namespace
{
using Control = dialog::BookmarkSetup;

constexpr int kOwnPages = -1; // the source that is none of the menus

// Links hold for another customer and another folder too.
std::vector<PageNode> WithLinks(std::vector<PageNode> pages)
{
    for (PageNode& page : pages) {
        page.below = WithLinks(std::move(page.below));
        if (!page.link.empty()) page.link = CollapsePlaceholders(GetDocOriUrlFromFile(page.link).value_or(CString()));
    }
    // Done after the children have been filtered, so a folder whose entries have all dropped out
    // goes too.
    std::erase_if(pages, [](const PageNode& page) { return page.link.empty() && page.below.empty(); });
    return pages;
}

// Mirrors the menu, with popups as folders. An item whose command is not in the table has no link
// and is left out.
std::vector<PageNode> ListMenuPages(const CMenu& menu, const CMenuCommandTable& links)
{
    std::vector<PageNode> pages;
    for (const CMenu::Item& item : menu.GetItems()) {
        if (item.popup) {
            pages.push_back(
                {.name = RemoveMenuMarks(item.caption), .link = {}, .below = ListMenuPages(*item.popup, links)});
        } else if (const CMenuCommandTable::Entry* const entry = links.Lookup(item.command)) {
            pages.push_back({.name = entry->explanation.empty() ? entry->caption : entry->explanation,
                             .link = entry->link,
                             .below = {}});
        }
    }
    return pages;
}
} // namespace

// The group number must be a valid index into groups, as it is used without a check.
CBookmarkBarSetupDlg::CBookmarkBarSetupDlg(CMainFrame* frame, BookmarkGroups groups, int group)
    : CPageListDlg(Control::Id, frame), frame_(*frame), groups_(std::move(groups)), group_(group),
      sources_(this, Control::Source)
{
    On(Control::Source, CBN_SELCHANGE, &CBookmarkBarSetupDlg::ShowSource);
    On(Control::NewFolder, &CBookmarkBarSetupDlg::AddFolder);
}

CBookmarkBarSetupDlg::~CBookmarkBarSetupDlg() = default;

bool CBookmarkBarSetupDlg::OnInitDialog()
{
    constexpr int kNewFolder = 2;
    if (!groups_[group_].text.empty()) SetWindowText(GetWindowText() + " - " + groups_[group_].text);
    GetDlgItem(Control::NewFolder)->SetBitmap(CImageList(bitmap::FileButtons).GetImage(kNewFolder));
    sources_.AddString(text::OwnPages, kOwnPages);
    // Each menu's place is kept as item data; counting from 0, it never meets kOwnPages, which is
    // -1.
    int place = 0;
    for (const CMenuConfigItem& menu : frame_.GetFrameManager().GetMenuConfig().GetTopMenus())
        sources_.AddString(menu.text, place++);
    sources_.SetCurSel(0);
    // Called directly, since on Windows a selection set by code sends no CBN_SELCHANGE.
    ShowSource();
    ShowItems(groups_[group_].items, {});
    // Last, so that the base class sets the buttons for trees that are already filled.
    return CPageListDlg::OnInitDialog();
}

// A menu offers here what it offers there.
void CBookmarkBarSetupDlg::ShowSource()
{
    const int place = static_cast<int>(sources_.GetItemData(sources_.GetCurSel()));
    if (place == kOwnPages) return ShowAvailable(WithLinks(ListPageFiles(GetUserPageFolder(), text::PageExtension)));
    CMenuCommandTable links(cmd::OpenTopMenuLink);
    const std::vector<CMenuConfigItem>& menus = frame_.GetFrameManager().GetMenuConfig().GetTopMenus();
    // The menus are read anew each time, so a place noted when the box was filled may now lie past
    // their end.
    if (place >= std::ssize(menus)) return ShowAvailable({});
    // The builder and ListMenuPages share one table by reference. It is read only after Build has
    // returned, so commands entered during the build are found.
    ShowAvailable(ListMenuPages(CMenuBuilder(frame_, links).Build(menus[place].items), links));
}

void CBookmarkBarSetupDlg::ShowItems(const std::vector<CBookmarkItem>& items, HTREEITEM parent)
{
    for (const CBookmarkItem& item : items) {
        const HTREEITEM shown = Insert(item.text, item.link, parent);
        ShowItems(item.items, shown);
        // Only after the children are in, as a tree item without any has nothing to expand.
        GetChosen().Expand(shown);
    }
}

// The reverse of ShowItems: an empty parent stands for the top level, and the order in the tree
// becomes the order stored.
std::vector<CBookmarkItem> CBookmarkBarSetupDlg::ReadItems(HTREEITEM parent) const
{
    std::vector<CBookmarkItem> items;
    for (const HTREEITEM item : GetChosen().GetChildItems(parent))
        items.push_back({.text = GetChosen().GetItemText(item), .link = GetLink(item), .items = ReadItems(item)});
    return items;
}

void CBookmarkBarSetupDlg::OnOK()
{
    groups_[group_].items = ReadItems({});
    CPageListDlg::OnOK();
}

std::optional<CBookmarkBarSetupDlg::Place> CBookmarkBarSetupDlg::FindPlace()
{
    const HTREEITEM selected = GetChosen().GetSelectedItem();
    const bool isBookmark = selected && !IsFolder(selected);
    // With a bookmark selected, the new entry goes right behind it in the same folder; with a
    // folder selected, to the end of that folder; with nothing selected, to the end of the top
    // level.
    const Place place{.folder = isBookmark ? GetChosen().GetParentItem(selected) : selected,
                      .after = isBookmark ? selected : HTREEITEM()};
    // The limit holds for each folder by itself and counts its subfolders along with its
    // bookmarks.
    if (std::ssize(GetChosen().GetChildItems(place.folder)) < kMaxBookmarks) return place;
    ShowMessage(this, text::TooManyBookmarks, MB_ICONEXCLAMATION);
    return {};
}

void CBookmarkBarSetupDlg::AddPage(const PageNode& page)
{
    const std::optional<Place> place = FindPlace();
    if (!place) return;
    // A page taken twice into one folder thus gets a different name instead of being refused,
    // unlike a new folder, whose typed name must be free.
    const CString name =
        MakeUnusedName(page.name, [&](const CString& each) { return IsNameTaken(place->folder, each, false); });
    GetChosen().SelectItem(Insert(name, page.link, place->folder, place->after));
}

void CBookmarkBarSetupDlg::AddFolder()
{
    CBookmarkNameDlg dialog(this, {}, CBookmarkNameDlg::Mode::NewFolder);
    if (dialog.DoModal() != DialogResult::Ok) return;
    const std::optional<Place> place = FindPlace();
    if (!place) return;
    // Counts the level the new folder would have: 1 at the top, where place->folder is empty, and
    // 2 inside a top folder.
    int level = 1;
    for (HTREEITEM each = place->folder; each; each = GetChosen().GetParentItem(each))
        ++level;
    const bool isTaken = IsNameTaken(place->folder, dialog.GetName(), true);
    if (level > kMaxFolderLevels || isTaken) {
        // If both rules are broken, the message about the name is shown.
        ShowMessage(this, isTaken ? text::BookmarkBarSameName : text::TooManyFolderLevels, MB_ICONEXCLAMATION);
        return;
    }
    GetChosen().SelectItem(Insert(dialog.GetName(), {}, place->folder, place->after));
    // Needed here because this does not pass through OnAdd, which does it for pages.
    UpdateButtons();
}

bool CBookmarkBarSetupDlg::AcceptsName(HTREEITEM item, const CString& name)
{
    if (!CheckBookmarkName(*this, name)) return false;
    // The item itself is excepted, so a change of case alone is accepted.
    if (!IsNameTaken(GetChosen().GetParentItem(item), name, IsFolder(item), item)) return true;
    ShowMessage(this, text::BookmarkBarSameName, MB_ICONEXCLAMATION);
    return false;
}

TextId CBookmarkBarSetupDlg::GetNoNameText() const { return text::BookmarkNoName; }
