/*
 * Asks the customer for a name, for the order of the groups, or for the place of a new bookmark,
 * and keeps the answer for the caller to fetch after OK. Nothing here saves to the bookmark file.
 * Typed names pass TakeName, which refuses a bad one and leaves the dialog open.
 */
#include "links/bookmarks/BookmarkDialogs.h"

#include "links/PageListDlg.h"
#include "resources/dialogs/Bookmarks.h"
#include "resources/texts/Bookmarks.h"

namespace
{
struct ModeTexts {
    TextId caption;
    TextId prompt;
};
// Indexed by the value of Mode, so the rows must stand in the order of its enumerators:
// RenameGroup is 4 and gets RenameBookmarkBar.
constexpr ModeTexts kModes[] = {
    {text::NewBookmarkBar, text::EnterBarName},
    {text::NewBookmark, text::EnterBookmarkName},
    {text::NewBookmarkFolder, text::EnterFolderName},
    {text::RenameBookmark, text::EnterBookmarkName},
    {text::RenameBookmarkBar, text::EnterBarName},
    {text::RenameBookmarkFolder, text::EnterFolderName},
};

std::vector<CString> GetNames(const BookmarkGroups& groups)
{
    std::vector<CString> names;
    for (const CBookmarkItem& group : groups)
        names.push_back(group.text);
    return names;
}

// True: the name holds. Else he was told why, and goes on typing.
bool TakeName(CDialog& dialog, CEdit& edit, CString& name)
{
    // Trimmed before the check, so a name of mere blanks counts as empty and is refused.
    const CString typed = Trim(edit.GetWindowText());
    if (!CheckBookmarkName(dialog, typed)) {
        edit.SetFocus();
        return false;
    }
    name = typed;
    return true;
}
} // namespace

CBookmarkNameDlg::CBookmarkNameDlg(CWnd* owner, CString name, Mode mode)
    : CDialog(dialog::BookmarkName::Id, owner), name_(std::move(name)), mode_(mode),
      prompt_(this, dialog::BookmarkName::Prompt), edit_(this, dialog::BookmarkName::Name)
{
}

CBookmarkNameDlg::~CBookmarkNameDlg() = default;

bool CBookmarkNameDlg::OnInitDialog()
{
    const ModeTexts& texts = kModes[static_cast<int>(mode_)];
    SetWindowText(texts.caption);
    prompt_.SetWindowText(texts.prompt);
    edit_.SetWindowText(name_);
    edit_.SetFocus();
    edit_.SelectAll();
    return false;
}

void CBookmarkNameDlg::OnOK()
{
    if (TakeName(*this, edit_, name_)) CDialog::OnOK();
}

CBookmarkBarOrderDlg::CBookmarkBarOrderDlg(CWnd* owner, const BookmarkGroups& groups, int selected)
    : CReorderDlg(dialog::BookmarkOrder::Id, owner, GetNames(groups), selected)
{
}

BookmarkGroups CBookmarkBarOrderDlg::Reorder(const BookmarkGroups& groups) const
{
    BookmarkGroups ordered;
    // The index refers to the list given to the constructor, so the caller must pass the same
    // groups here.
    for (const Entry& entry : GetEntries())
        ordered.push_back(groups[entry.formerIndex]);
    return ordered;
}

// The group itself is the folder until another is chosen, so OK without a choice puts the bookmark
// on its top level.
CAddBookmarkDlg::CAddBookmarkDlg(CWnd* owner, CBookmarkItem& group, CString name)
    : CDialog(dialog::AddBookmark::Id, owner), group_(group), folder_(&group), name_(std::move(name)),
      edit_(this, dialog::AddBookmark::Name), tree_(this, dialog::AddBookmark::Folders)
{
    On(dialog::AddBookmark::Folders, TVN_SELCHANGED, &CAddBookmarkDlg::OnFolderChosen);
}

CAddBookmarkDlg::~CAddBookmarkDlg() = default;

bool CAddBookmarkDlg::OnInitDialog()
{
    const HTREEITEM root = AddFolder(group_, {});
    tree_.Expand(root);
    tree_.SelectItem(root);
    // The proposal is unused in the whole group, not just in one folder: "C" becomes "C(1)" if a
    // bookmark in some subfolder is called "C".
    edit_.SetWindowText(
        MakeUnusedName(name_, [this](const CString& name) { return BookmarkTextExists(name, group_); }));
    edit_.SetFocus();
    edit_.SelectAll();
    return false;
}

HTREEITEM CAddBookmarkDlg::AddFolder(CBookmarkItem& folder, HTREEITEM parent)
{
    const HTREEITEM item = tree_.InsertItem(folder.text, 0, parent);
    ShowPageImage(tree_, item, true);
    // Points into the vectors of the group; adding or removing items while the dialog is open
    // could leave it dangling.
    folders_[item.value] = &folder;
    for (CBookmarkItem& below : folder.items)
        if (below.IsFolder()) AddFolder(below, item);
    return item;
}

void CAddBookmarkDlg::OnFolderChosen(HTREEITEM item)
{
    // An item without an entry leaves the former choice, so folder_ is never null.
    if (const auto folder = folders_.find(item.value); folder != folders_.end()) folder_ = folder->second;
}

void CAddBookmarkDlg::OnOK()
{
    if (TakeName(*this, edit_, name_)) CDialog::OnOK();
}
