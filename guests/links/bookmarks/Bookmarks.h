// The customer's bookmarks: groups, each with bookmarks and folders, in one file that all main windows share. The first
// one is made of the groups that the configuration offers.
#pragma once

#include "core/Text.h"

#include <optional>

class CWnd;

struct CBookmarkItem {
    CString text;
    CString link;                     // none: a folder, or a group
    std::vector<CBookmarkItem> items; // of a folder or a group

    bool IsFolder() const { return link.empty(); }
    friend bool operator==(const CBookmarkItem&, const CBookmarkItem&) = default;
};
using BookmarkGroups = std::vector<CBookmarkItem>;

inline constexpr int kMaxBookmarkGroups = 20;
inline constexpr int kMaxBookmarks = 30; // directly in a group or a folder
inline constexpr int kMaxFolderLevels = 3;

CString GetBookmarkFilePath();
BookmarkGroups LoadBookmarkGroups();
bool SaveBookmarkGroups(const BookmarkGroups& groups, CWnd* owner); // false: he was told that nothing has changed

// No letter case counts in any name.
std::optional<int> FindBookmarkGroup(const BookmarkGroups& groups, const CString& name);
bool BookmarkTextExists(const CString& text, const CBookmarkItem& folder); // on any level
// Whatever leads to a page that was renamed (pages/PageFiles.h) keeps its text. False: nothing does.
bool FollowRename(BookmarkGroups& items, const CString& from, const CString& to);

// A name that he has typed. False: he was told what is wrong with it.
bool CheckBookmarkName(CWnd& owner, const CString& name);
// "name(1)", "name(2)" and so on, as long as the name is taken.
template <class IsTaken>
CString MakeUnusedName(const CString& name, IsTaken isTaken)
{
    CString unused = name;
    for (int number = 1; isTaken(unused); ++number)
        unused = Format("%s(%d)", name, number);
    return unused;
}
