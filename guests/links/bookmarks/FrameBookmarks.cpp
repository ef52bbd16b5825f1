/*
 * Connects the bookmark commands of a main window with its bar and the shared file. groups_ is the
 * copy that the bar shows, and FindItem turns a command number into an entry of it or of an open
 * pop-up. Changes don't touch groups_: they load the file, edit a copy and save it, and then
 * ReloadEverywhere makes the logged-in main windows load it anew. Each window remembers the number
 * of its group in its configuration, and that number is what a reload goes by.
 */
#include "links/bookmarks/FrameBookmarks.h"

#include "base/Placeholders.h"
#include "core/Merge.h"
#include "frame/GuestMessages.h"
#include "frame/LinkOpener.h"
#include "frame/LinkTexts.h"
#include "frame/MainFrame.h"
#include "kyUtil/DialogGuard.h"
#include "links/KeepPage.h"
#include "links/bookmarks/BookmarkBarSetupDlg.h"
#include "links/bookmarks/BookmarkDialogs.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "pages/LinkQuery.h"
#include "program/FrameMgr.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Bookmarks.h"
#include "symbols/SymbolResolution.h"
#include "ui/MessageBox.h"

namespace
{
const FramePart<CFrameBookmarks> record;

constexpr const char* kSection = "BMBar";
constexpr const char* kLastGroup = "LastGroup";

// Earlier versions stored links with marks in place of these letters.
CString UnescapeLink(CString link)
{
    constexpr std::pair<const char*, const char*> kMarks[] = {
        {"&amp;", "&"}, {"&quot;", "\""}, {"&apos;", "'"}, {"&lt;", "<"}, {"&gt;", ">"}};
    for (const auto& [mark, letter] : kMarks)
        link = Replace(link, mark, letter);
    return link;
}
} // namespace

CFrameBookmarks::CFrameBookmarks(CMainFrame& frame) : frame_(frame)
{
    using Me = CFrameBookmarks;
    On(cmd::OpenBookmark, &Me::OpenOnBar).When(&Me::IsOnBar);
    On(cmd::OpenBookmarkOfFolder, &Me::OpenInPopup);
    On(WM_INITCOMMANDSPOPUP, &Me::OnInitPopup);
    On(WM_EXPLAINCOMMAND, &Me::Explain);
    On(WM_PAGERENAMED, &Me::OnPageRenamed);
    // It is there whenever he may arrange the others.
    On(cmd::ShowBookmarks, &Me::ToggleBar)
        .When([this] { return frame_.GetCommandFace(cmd::CustomizeBars).IsEnabled(); })
        .Checked([this] { return bar_.IsShown(); });
    On(cmd::BookmarkGroups, &Me::OnGroupChosen);
    On(cmd::AddBookmark, &Me::AddPage).When(&Me::HasGroup);
    On(cmd::NewBookmarkGroup, &Me::AddGroup);
    On(cmd::RenameBookmarkGroup, &Me::RenameGroup).When(&Me::HasGroup);
    On(cmd::DeleteBookmarkGroup, &Me::DeleteGroup).When(&Me::HasGroup);
    On(cmd::OrderBookmarkGroups, &Me::OrderGroups).When(&Me::HasGroup);
    On(cmd::EditBookmarks, &Me::EditGroup).When(&Me::HasGroup);
    On(cmd::SetUpBookmarks, &Me::EditGroup).When(&Me::HasGroup);
}

CFrameBookmarks::~CFrameBookmarks() = default;

// The bar is created hidden. Until it is shown, HasGroup keeps the commands that need a group
// switched off.
bool CFrameBookmarks::OnFrameCreate()
{
    if (!bar_.Create(frame_)) return false;
    frame_.AddBar(bar_, CControlBar::Side::Top);
    frame_.ShowControlBar(bar_, false);
    return true;
}

void CFrameBookmarks::LoadBookmarkBarState() { ShowGroup(frame_.GetRegConfig().GetKey(kSection).GetInt(kLastGroup)); }

// Takes the name from the old list in groups_ and looks for it in the file, which has been saved
// by now. It must therefore run before ShowGroup replaces groups_. If B of "A B C" is shown and A
// was deleted, B is found at 0 and that is stored. A group that is gone gives 0 too.
void CFrameBookmarks::SaveLastBookmarkGroup()
{
    const int chosen = bar_.GetChosenGroup();
    const CString name = chosen >= 0 && chosen < std::ssize(groups_) ? groups_[chosen].text : CString();
    frame_.GetRegConfig().GetKey(kSection).Set(kLastGroup, FindBookmarkGroup(LoadBookmarkGroups(), name).value_or(0));
}

void CFrameBookmarks::ShowGroup(int group)
{
    const CFrameWnd::LayoutPause pause(frame_);
    // These point into groups_, so they must go before the list is replaced.
    inPopups_.clear();
    groups_ = LoadBookmarkGroups();
    // A stored number may lie beyond a list that has become shorter; the first group is shown
    // then.
    bar_.Show(groups_, group >= 0 && group < std::ssize(groups_) ? group : 0);
}

void CFrameBookmarks::ReloadEverywhere(const CFrameMgr& manager, Change change)
{
    // Windows that are not logged in are passed over; BeginSession loads their state later.
    const auto forEach = [&manager](void (CFrameBookmarks::*act)()) {
        for (int index = 0; index < manager.GetMainFrameCount(); ++index) {
            CMainFrame& frame = *manager.GetMainFrame(index);
            if (frame.IsLoggedIn()) (frame.FindPart<CFrameBookmarks>()->*act)();
        }
    };
    // Only for Order are the groups looked up by name. After a rename the old name would not be
    // found and the window would jump to the first group, so Contents keeps the stored number.
    if (change == Change::Order) forEach(&CFrameBookmarks::SaveLastBookmarkGroup);
    forEach(&CFrameBookmarks::LoadBookmarkBarState);
}

// --- Entries

const CBookmarkItem* CFrameBookmarks::FindItem(CommandId command) const
{
    // Gives a pointer to the element, or null if the command lies outside the range or behind the
    // last entry. For the pop-ups the elements are pointers themselves, hence the second
    // dereference below.
    const auto findIn = [command](const auto& items, CommandRange range) {
        const int place = command.value - range.first;
        return place >= 0 && place < std::ssize(items) && command.value <= range.last ? &items[place] : nullptr;
    };
    if (const auto* const inPopup = findIn(inPopups_, cmd::OpenBookmarkOfFolder)) return *inPopup;
    const int group = bar_.GetChosenGroup();
    return group >= 0 && group < std::ssize(groups_) ? findIn(groups_[group].items, cmd::OpenBookmark) : nullptr;
}

void CFrameBookmarks::Explain(CommandId command, CString& text)
{
    // An unknown command leaves the text as it came.
    if (const CBookmarkItem* const item = FindItem(command)) text = item->text;
}

void CFrameBookmarks::OpenBookmark(CommandId command)
{
    const CBookmarkItem* const item = FindItem(command);
    // A folder has no link to open; its menu is filled by OnInitPopup.
    if (!item || item->IsFolder()) return;
    CString link = UnescapeLink(item->link);
    const CString typed = frame_.GetSymbolInput().GetSymbolText();
    // Three cases: a link with the menu symbol gets the typed symbol, or an empty one if that
    // isn't found; a link with the brokerage mark stays as it is; in the others the placeholders
    // are expanded. The page context is added to all of them.
    if (Find(link, kMenuSymbol) >= 0) link = FillMenuSymbol(link, LookUpTypedSymbol(typed).value_or(CString()));
    else if (Find(link, kBrokerageMark) < 0) link = ExpandPlaceholders(link);
    frame_.OpenLink(frame_.GetLinks().AppendPageContext(link));
}

// A folder of the bar begins anew; those within it go on, because their items are all there until the first one closes.
void CFrameBookmarks::OnInitPopup(CMenu& menu, CommandId opener)
{
    // An opener of 0 stands for no command, so such a menu is not touched.
    const CBookmarkItem* const folder = opener.value ? FindItem(opener) : nullptr;
    if (!folder || !folder->IsFolder()) return;
    // For a folder on the bar the numbering starts at 0 again. If it has two entries, they get
    // places 0 and 1, and a folder opened inside it continues at 2, so the commands of the outer
    // menu still find their entries. The folder itself lies in groups_ and outlives the clearing.
    if (opener.value <= cmd::OpenBookmark.last) inPopups_.clear();
    Fill(menu, *folder);
}

void CFrameBookmarks::Fill(CMenu& menu, const CBookmarkItem& folder)
{
    constexpr int kBookmark = 2, kFolder = 3;
    const CImageList pictures(bitmap::Bookmarks);
    for (const CBookmarkItem& item : folder.items) {
        // The number follows from the present size, so it must be taken before the entry is
        // pushed. FindItem subtracts the same first value to get back to the place.
        const CommandId command{cmd::OpenBookmarkOfFolder.first + static_cast<int>(inPopups_.size())};
        // When the range of commands is used up, the remaining entries are left out of the menu.
        if (command.value > cmd::OpenBookmarkOfFolder.last) return;
        inPopups_.push_back(&item);
        const CString caption = EscapeMenuText(CutBookmarkName(item.text));
        // The pop-up of a folder is appended without entries; they come when it opens and its
        // command arrives in OnInitPopup.
        if (item.IsFolder()) menu.AppendPopup(caption, command);
        else menu.Append(caption, command);
        menu.GetItems().back().picture = pictures.GetImage(item.IsFolder() ? kFolder : kBookmark);
    }
}

// --- Changes

void CFrameBookmarks::ToggleBar()
{
    frame_.ShowControlBar(bar_, !bar_.IsShown());
    frame_.GetToolBars().SaveState();
}

bool CFrameBookmarks::HasGroup() const { return bar_.IsShown() && bar_.GetChosenGroup() >= 0; }

// Compares with the list just loaded and not with groups_, because the shown number may lie beyond
// the end of a file that was changed elsewhere.
bool CFrameBookmarks::HasShownGroup(const BookmarkGroups& groups) const
{
    const int shown = bar_.GetChosenGroup();
    return shown >= 0 && shown < std::ssize(groups);
}

void CFrameBookmarks::OnGroupChosen()
{
    const int chosen = bar_.GetChosenGroup();
    // Stored before the groups are shown, so that a later reload comes back to this choice.
    frame_.GetRegConfig().GetKey(kSection).Set(kLastGroup, chosen);
    ShowGroup(chosen);
    frame_.SetFocus();
}

// Another window, or another machine of his, may have changed the groups while he was asked.
void CFrameBookmarks::Save(const BookmarkGroups& before, const BookmarkGroups& groups, Change change)
{
    // Three states meet here: the file as it was before the edit, his edited copy, and the file as
    // it is now, matched by their texts. So a group that another window added while a dialog was
    // open is kept beside his own change.
    const BookmarkGroups merged = MergeEdits(before, groups, LoadBookmarkGroups(), &CBookmarkItem::text);
    if (SaveBookmarkGroups(merged, &frame_)) ReloadEverywhere(frame_.GetFrameManager(), change);
}

void CFrameBookmarks::AddPage()
{
    const CkyDoc* const page = GetPageToKeep(frame_, text::SavePageForBookmark);
    if (!page) return;
    // Taken before the dialog opens, so the bookmark leads to the page that was in front when he
    // gave the command. OpenBookmark expands the placeholders again.
    const CString link = CollapsePlaceholders(GetPresentLink(*page));
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;

    // Must stay untouched, because Save compares against it. The dialog works within the other
    // copy, which must not change while it is open.
    const BookmarkGroups before = LoadBookmarkGroups();
    BookmarkGroups groups = before;
    if (!HasShownGroup(groups)) return;
    const int shown = bar_.GetChosenGroup();
    CAddBookmarkDlg dialog(&frame_, groups[shown], page->GetTitle());
    if (dialog.DoModal() != DialogResult::Ok) return;
    // The limit counts what lies directly in the chosen folder, subfolders included, while the
    // name must be new in the whole group.
    const bool isFull = std::ssize(dialog.GetFolder().items) >= kMaxBookmarks;
    if (isFull || BookmarkTextExists(dialog.GetName(), groups[shown])) {
        ShowMessage(&frame_, isFull ? text::TooManyBookmarks : text::BookmarkBarSameName, MB_ICONEXCLAMATION);
        return;
    }
    // May move the items of that folder in memory, so other folder pointers of the dialog must not
    // be used after this.
    dialog.GetFolder().items.push_back({.text = dialog.GetName(), .link = link, .items = {}});
    Save(before, groups, Change::Contents);
}

void CFrameBookmarks::AddGroup()
{
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;
    CBookmarkNameDlg dialog(&frame_, {}, CBookmarkNameDlg::Mode::NewGroup);
    if (dialog.DoModal() != DialogResult::Ok) return;
    // Loaded only after the dialog has closed, so the new group joins the present list and no
    // merge is needed.
    BookmarkGroups groups = LoadBookmarkGroups();
    const bool isFull = std::ssize(groups) >= kMaxBookmarkGroups;
    if (isFull || FindBookmarkGroup(groups, dialog.GetName())) {
        ShowMessage(&frame_, isFull ? text::TooManyBookmarkBars : text::BookmarkBarSameName, MB_ICONEXCLAMATION);
        return;
    }
    groups.push_back({.text = dialog.GetName(), .link = {}, .items = {}});
    if (!SaveBookmarkGroups(groups, &frame_)) return;
    // The new group is the last one: with five before it, its number is 5. It is stored before the
    // reload, so this window shows it, while the other windows keep their numbers.
    frame_.GetRegConfig().GetKey(kSection).Set(kLastGroup, static_cast<int>(groups.size()) - 1);
    ReloadEverywhere(frame_.GetFrameManager(), Change::Contents);
}

void CFrameBookmarks::RenameGroup()
{
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;
    const BookmarkGroups before = LoadBookmarkGroups();
    BookmarkGroups groups = before;
    if (!HasShownGroup(groups)) return;
    const int shown = bar_.GetChosenGroup();
    CBookmarkNameDlg dialog(&frame_, groups[shown].text, CBookmarkNameDlg::Mode::RenameGroup);
    // The same name is no change. Without this test the group would be found under its own name
    // and refused as a duplicate.
    if (dialog.DoModal() != DialogResult::Ok || CompareNoCase(dialog.GetName(), groups[shown].text) == 0) return;
    if (FindBookmarkGroup(groups, dialog.GetName())) {
        ShowMessage(&frame_, text::BookmarkBarSameName, MB_ICONEXCLAMATION);
        return;
    }
    groups[shown].text = dialog.GetName();
    Save(before, groups, Change::Contents);
}

void CFrameBookmarks::DeleteGroup()
{
    // A copy, since groups_ may be reloaded while the question is open. The group is then looked
    // up by this name in the fresh file, and nothing happens if it is gone.
    const CString name = groups_[bar_.GetChosenGroup()].text;
    if (ShowMessage(&frame_, text::ConfirmDelete, MB_YESNO | MB_ICONQUESTION) != DialogResult::Yes) return;
    const BookmarkGroups before = LoadBookmarkGroups();
    const std::optional<int> group = FindBookmarkGroup(before, name);
    if (!group) return;
    BookmarkGroups groups = before;
    groups.erase(groups.begin() + *group);
    // The groups behind the deleted one move up, so the windows must find theirs by name.
    Save(before, groups, Change::Order);
}

void CFrameBookmarks::OrderGroups()
{
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;
    const BookmarkGroups groups = LoadBookmarkGroups();
    CBookmarkBarOrderDlg dialog(&frame_, groups, bar_.GetChosenGroup());
    // Reorder needs the very list that the dialog was made with, because it picks by the former
    // indexes.
    if (dialog.DoModal() == DialogResult::Ok) Save(groups, dialog.Reorder(groups), Change::Order);
}

void CFrameBookmarks::EditGroup()
{
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;
    const BookmarkGroups groups = LoadBookmarkGroups();
    if (!HasShownGroup(groups)) return;
    CBookmarkBarSetupDlg dialog(&frame_, groups, bar_.GetChosenGroup());
    if (dialog.DoModal() == DialogResult::Ok) Save(groups, dialog.GetGroups(), Change::Contents);
}

void CFrameBookmarks::OnPageRenamed(const CString& from, const CString& to)
{
    // Works on the file and not on groups_, as the links in all groups count. Without a link to
    // that page nothing is saved or reloaded.
    BookmarkGroups groups = LoadBookmarkGroups();
    if (FollowRename(groups, from, to) && SaveBookmarkGroups(groups, GetActiveWindow()))
        ReloadEverywhere(frame_.GetFrameManager(), Change::Contents);
}
