/*
 * Runs a dialog with two trees, the pages on offer and the list made from them. Each tree item
 * carries as its data an index, into pages_ on the left and into links_ on the right, and an empty
 * link marks a folder. Adding goes from OnAdd to the derived class's AddPage, which can put the
 * page into the right tree with Insert. Whatever changes a selection or a position must end in
 * UpdateButtons, since the buttons' state is what keeps moves within their bounds.
 */
#include "links/PageListDlg.h"

#include "resources/dialogs/Bookmarks.h"
#include "resources/pictures/Strips.h"
#include "ui/Bitmap.h"
#include "ui/MessageBox.h"
#include "ui/TreeImages.h"

namespace
{
using Control = dialog::BookmarkSetup;
} // namespace

void ShowPageImage(CTreeCtrl& tree, HTREEITEM item, bool isFolder)
{
    constexpr int kPage = 2, kFolder = 3, kOpenFolder = 4;
    // Loaded at the first call and then shared by all trees that use this function.
    static const CImageList pictures(bitmap::Bookmarks);
    SetTreeImage(
        tree, item, pictures.GetImage(isFolder ? kFolder : kPage), pictures.GetImage(isFolder ? kOpenFolder : kPage));
}

CPageListDlg::CPageListDlg(DialogId id, CWnd* owner)
    : CXTResizeDialog(id, owner), available_(this, Control::Available), chosen_(this, Control::Bookmarks),
      add_(this, Control::Add), up_(this, Control::Up), down_(this, Control::Down), rename_(this, Control::Rename),
      delete_(this, Control::Delete)
{
    using Me = CPageListDlg;
    On(Control::Add, &Me::OnAdd);
    On(Control::Available, TVN_DBLCLK, &Me::OnDoubleClick);
    On(Control::Available, TVN_SELCHANGED, &Me::OnSelected);
    On(Control::Bookmarks, TVN_SELCHANGED, &Me::OnSelected);
    On(Control::Bookmarks, TVN_ENDLABELEDIT, &Me::OnNameEdited);
    On(Control::Up, [this] { Move(-1); });
    On(Control::Down, [this] { Move(1); });
    On(Control::Rename, [this] { chosen_.EditLabel(chosen_.GetSelectedItem()); });
    On(Control::Delete, &Me::Delete);
}

CPageListDlg::~CPageListDlg() = default;

bool CPageListDlg::OnInitDialog()
{
    const CImageList arrows(bitmap::ListButtons), changes(bitmap::FileButtons);
    constexpr int kUp = 3, kDown = 4, kDelete = 1, kRename = 3;
    up_.SetBitmap(arrows.GetImage(kUp));
    down_.SetBitmap(arrows.GetImage(kDown));
    delete_.SetBitmap(changes.GetImage(kDelete));
    rename_.SetBitmap(changes.GetImage(kRename));
    // In a template that can grow, both trees share the room.
    SetResize({.left = 0, .top = 0, .right = 0.5, .bottom = 1}, {Control::Available.value});
    SetResize({.left = 0.5, .top = 0, .right = 1, .bottom = 1}, {Control::Bookmarks.value});
    SetResize({.left = 0.5, .top = 0.5, .right = 0.5, .bottom = 0.5}, {Control::Add.value});
    SetResize(kTopRight, {Control::Up.value, Control::Down.value, Control::Rename.value, Control::Delete.value});
    SetResize(kBottomRight, {Control::Ok.value, Control::Cancel.value});
    // A derived dialog may fill the trees before it calls this method, so the buttons are matched
    // to them here.
    UpdateButtons();
    return true;
}

// --- Those that there are

void CPageListDlg::ShowAvailable(const std::vector<PageNode>& pages)
{
    // Items go before pages_, because their data are indexes into it and a selection handler
    // running meanwhile would look them up there.
    available_.DeleteAllItems();
    pages_.clear();
    ShowAvailable(pages, {});
    UpdateButtons();
}

void CPageListDlg::ShowAvailable(const std::vector<PageNode>& pages, HTREEITEM parent)
{
    for (const PageNode& page : pages) {
        // Stored without its children, which get entries of their own in the recursion. The index
        // is therefore the size after the push less one: 0 for the first page, 1 for its first
        // child.
        pages_.push_back({.name = page.name, .link = page.link, .below = {}});
        const HTREEITEM item = available_.InsertItem(page.name, std::ssize(pages_) - 1, parent);
        ShowPageImage(available_, item, page.link.empty());
        ShowAvailable(page.below, item);
    }
}

void CPageListDlg::OnAdd()
{
    const HTREEITEM selected = available_.GetSelectedItem();
    if (!selected) return;
    // A reference into pages_, so AddPage must not refill the left tree while it still uses the
    // page.
    const PageNode& page = pages_[available_.GetItemData(selected)];
    // The button is disabled for folders, but a double click comes here as well.
    if (!page.link.empty()) AddPage(page);
    UpdateButtons();
}

// --- Those that he has taken

HTREEITEM CPageListDlg::Insert(const CString& name, const CString& link, HTREEITEM parent, HTREEITEM after)
{
    // Entries stay when their item is deleted, because taking one out would shift the indexes that
    // the other items hold.
    links_.push_back(link);
    const HTREEITEM item = chosen_.InsertItem(name, std::ssize(links_) - 1, parent);
    ShowPageImage(chosen_, item, link.empty());
    // The new item stands at the end and is moved by the difference: with after at place 1 and the
    // item at 4, 1 + 1 - 4 = -2 brings it to place 2.
    if (after) chosen_.MoveItem(item, GetPlace(after) + 1 - GetPlace(item));
    return item;
}

const CString& CPageListDlg::GetLink(HTREEITEM item) const { return links_[chosen_.GetItemData(item)]; }

int CPageListDlg::GetPlace(HTREEITEM item) const
{
    const std::vector<HTREEITEM> beside = chosen_.GetChildItems(chosen_.GetParentItem(item));
    return static_cast<int>(std::ranges::find(beside, item) - beside.begin());
}

bool CPageListDlg::IsNameTaken(HTREEITEM parent, const CString& name, bool isFolder, HTREEITEM except) const
{
    // Case is ignored, and a folder and a page may share a name. When renaming, except leaves out
    // the item itself, which would otherwise clash with its own name.
    return std::ranges::any_of(chosen_.GetChildItems(parent), [&](HTREEITEM each) {
        return each != except && IsFolder(each) == isFolder && CompareNoCase(chosen_.GetItemText(each), name) == 0;
    });
}

void CPageListDlg::Move(int by)
{
    if (const HTREEITEM selected = chosen_.GetSelectedItem()) chosen_.MoveItem(selected, by);
    // A move keeps the selection but changes its place, so Up or Down may have to be switched at
    // an end.
    UpdateButtons();
}

void CPageListDlg::Delete()
{
    const HTREEITEM selected = chosen_.GetSelectedItem();
    if (!selected) return;
    const std::vector<HTREEITEM> beside = chosen_.GetChildItems(chosen_.GetParentItem(selected));
    const int place = GetPlace(selected), last = static_cast<int>(beside.size()) - 1;
    // Chosen before the deletion, while the item's neighbours can still be found from it: the next
    // one, else the one before, else the parent. Of three items, deleting place 0 or 1 selects the
    // one behind, deleting place 2 selects place 1.
    const HTREEITEM next = place < last ? beside[place + 1]
                           : place > 0  ? beside[place - 1]
                                        : chosen_.GetParentItem(selected);
    chosen_.DeleteItem(selected);
    chosen_.SelectItem(next);
    UpdateButtons();
}

bool CPageListDlg::OnNameEdited(HTREEITEM item, const CString& text)
{
    const CString name = Trim(text);
    if (name.empty()) ShowMessage(this, GetNoNameText(), MB_ICONEXCLAMATION);
    return !name.empty() && AcceptsName(item, name);
}

void CPageListDlg::UpdateButtons()
{
    const HTREEITEM page = available_.GetSelectedItem();
    const HTREEITEM selected = chosen_.GetSelectedItem();
    const int last = static_cast<int>(chosen_.GetChildItems(chosen_.GetParentItem(selected)).size()) - 1;
    // A folder on the left can be selected but not added.
    add_.EnableWindow(page && !pages_[available_.GetItemData(page)].link.empty());
    up_.EnableWindow(selected && GetPlace(selected) > 0);
    down_.EnableWindow(selected && GetPlace(selected) < last);
    rename_.EnableWindow(static_cast<bool>(selected));
    delete_.EnableWindow(static_cast<bool>(selected));
}
