/*
 * Fills a toolbar with a group box, the bookmark menu, an add button and one button for each entry
 * of the shown group. Show rebuilds everything from its arguments. An entry's place links its
 * command id, its button and its name in names_, which the tool tips read. Choosing a group
 * changes nothing here: it only posts a command to the owner, which can read the choice and call
 * Show again.
 */
#include "links/bookmarks/BookmarkBar.h"

#include "resources/commands/Pages.h"
#include "resources/menus/Bars.h"
#include "resources/menus/Frame.h"
#include "resources/pictures/Strips.h"
#include "ui/Font.h"

namespace
{
constexpr ControlId<CComboBox> kGroups{cmd::BookmarkGroups.value};
constexpr int kMaxLength = 61, kCutLength = 60;
constexpr int kShownLength = 16;
constexpr const char* kWidestGroup = "國國國國國國國國";
constexpr int kArrowAndEdges = 30;
} // namespace

CString CutBookmarkName(const CString& name)
{
    // A name of length 16 stays whole; from 17 on it is cut and ends in dots.
    return MbLength(name) > kShownLength ? MbCutAtLeast(name, kShownLength) + "..." : name;
}

std::optional<ToolTip> CTipComboBox::OnToolHitTest(CPoint at)
{
    const CString name = GetCurSel() < 0 ? CString() : GetLBText(GetCurSel());
    // The box's own tip appears only if the text and the room for arrow and edges exceed the
    // width; otherwise the base class decides.
    if (GetTextExtent(GetFont(), name).cx + kArrowAndEdges <= GetClientRect().Width())
        return CComboBox::OnToolHitTest(at);
    return ToolTip{GetClientRect(), name};
}

CBookmarkBar::CBookmarkBar() { On(kGroups, CBN_SELENDOK, &CBookmarkBar::OnGroupChosen); }

CBookmarkBar::~CBookmarkBar() = default;

bool CBookmarkBar::Create(CWnd& frame)
{
    return CToolBar::Create(frame, toolbar::Bookmarks.value, LoadString(toolbar::Bookmarks.value));
}

void CBookmarkBar::Show(const BookmarkGroups& groups, int shown)
{
    constexpr int kHeight = 22;
    RemoveAll();
    names_.clear();
    // Measured in the current font, so the box's width follows it.
    const int width = GetTextExtent(GetFont(), kWidestGroup).cx + kArrowAndEdges;
    if (groups_.Create(*this, {.kind = ControlKind::DropDownList, .id = kGroups.value, .rect = {0, 0, width, kHeight}}))
        Add({.window = &groups_});
    for (const CBookmarkItem& group : groups)
        groups_.AddString(group.text);
    groups_.SetCurSel(shown);
    Add({.command = cmd::BookmarkMenu, .kind = BarItem::Kind::Popup, .menu = CMenu(menu::Bookmarks)});
    Add({.command = cmd::AddBookmark});
    Add({});

    const CImageList pictures(bitmap::Bookmarks);
    constexpr int kBookmark = 2, kFolder = 3;
    // A group number past the end gives an empty list, so the bar then has no entries. The
    // conditional yields a copy, which lives as long as the loop.
    for (const CBookmarkItem& item : shown < std::ssize(groups) ? groups[shown].items : std::vector<CBookmarkItem>()) {
        const int place = static_cast<int>(names_.size());
        if (place == kMaxBookmarks) break; // the ids behind are those of the buttons before
        // A length of 61 is kept, 62 is cut to 60. The caption is shortened further from this
        // name, while the tip shows it as stored here.
        names_.push_back(MbLength(item.text) > kMaxLength ? MbCut(item.text, kCutLength) : item.text);
        Add({.command = {cmd::OpenBookmark.first + place},
             .kind = item.IsFolder() ? BarItem::Kind::Popup : BarItem::Kind::Button,
             .show = BarItem::Show::Both,
             .caption = EscapeMenuText(CutBookmarkName(names_.back())),
             .picture = pictures.GetImage(item.IsFolder() ? kFolder : kBookmark)});
    }
    Refresh();
}

// The owner may fill the bar anew, so the box must have said its last word before.
void CBookmarkBar::OnGroupChosen()
{
    if (GetOwner()) PostMessage(GetOwner()->GetSafeHwnd(), WM_COMMAND(cmd::BookmarkGroups));
}

std::optional<ToolTip> CBookmarkBar::OnToolHitTest(CPoint at)
{
    for (int place = 0; place < std::ssize(names_); ++place) {
        // The same sum as in Show, so the place found here is also the index into names_.
        const CRect rect = GetItemRect({cmd::OpenBookmark.first + place});
        if (rect.Contains(at)) return ToolTip{rect, names_[place]};
    }
    return CToolBar::OnToolHitTest(at);
}
