/*
 * Reads the bookmark file into a tree of items, writes it back, and answers questions about names
 * and links in that tree. If no file can be loaded, the groups are made from the configuration
 * plus five empty ones. Callers work on their own copy and hand it back to SaveBookmarkGroups;
 * nothing is cached here, so each load sees the file as it is then.
 */
#include "links/bookmarks/Bookmarks.h"

#include "base/UserFolders.h"
#include "core/File.h"
#include "kyUtil/UserFile.h"
#include "menus/Configuration.h"
#include "menus/MenuReader.h"
#include "pages/FolderList.h"
#include "pages/PageFiles.h"
#include "resources/texts/Bookmarks.h"
#include "resources/texts/Services.h"
#include "symbols/StockMgr.h"
#include "ui/MessageBox.h"

#include <algorithm>

namespace
{
constexpr int kVersion = 1;
constexpr int kMaxNameLength = 61;
constexpr TextId kFirstGroups[] = {
    text::BookmarkBar1, text::BookmarkBar2, text::BookmarkBar3, text::BookmarkBar4, text::BookmarkBar5};

// What lacks a name or a link is left out; a group is there whatever it lacks. The file may have come from somebody
// else, so it cannot be endlessly deep.
std::vector<CBookmarkItem> ReadItems(const CXmlNode& parent, int levels = 30)
{
    std::vector<CBookmarkItem> items;
    // A group starts with 30 levels and each folder passes on one less, so the thirtieth nested
    // folder is still kept, but empty.
    if (levels == 0) return items;
    for (const CXmlNode& node : parent.GetChildren()) {
        const bool isFolder = CompareNoCase(node.GetName(), "FOLDER") == 0;
        CBookmarkItem item{.text = node.GetAttribute(isFolder ? "Name" : "Text"),
                           .link = isFolder ? CString() : node.GetAttribute("Url"),
                           .items = {}};
        // A bookmark without a link must not get through: IsFolder goes by the empty link and
        // would take it for a folder.
        if (item.text.empty() || (!isFolder && item.link.empty())) continue;
        if (isFolder) item.items = ReadItems(node, levels - 1);
        items.push_back(std::move(item));
    }
    return items;
}

BookmarkGroups ReadGroups(const CXmlNode& root)
{
    BookmarkGroups groups;
    for (const CXmlNode& group : root.GetChildren())
        groups.push_back({.text = group.GetAttribute("Name"), .link = {}, .items = ReadItems(group)});
    return groups;
}

// Menus mark letters by "&", so a caption has the wide one.
void WriteItems(CXmlNode parent, const std::vector<CBookmarkItem>& items)
{
    for (const CBookmarkItem& item : items) {
        CXmlNode node = parent.AppendChild(item.IsFolder() ? "FOLDER" : "ITEM");
        if (item.IsFolder()) {
            node.SetAttribute("Name", item.text);
            WriteItems(node, item.items);
        } else {
            // Only the text of a bookmark is changed; names of folders and groups keep their "&".
            // "R&D" thus comes back from the file as "R＆D".
            node.SetAttribute("Text", Replace(item.text, "&", CString(text::WideAmpersand)));
            node.SetAttribute("Url", item.link);
        }
    }
}

bool WriteGroups(const BookmarkGroups& groups)
{
    const CXmlNode root = MakeXml("BOOKMARK");
    for (const CBookmarkItem& group : groups) {
        CXmlNode node = CXmlNode(root).AppendChild("CATEGORY");
        node.SetAttribute("Name", group.text);
        WriteItems(node, group.items);
    }
    return SaveXmlFile(GetBookmarkFilePath(), root, kVersion);
}

// Those of the customer's own variant of the configuration go before the common ones.
CXmlNode GetSystemBookmarkXml()
{
    const CXmlNode configuration = LoadAppConfigXml();
    const CXmlNode own = FindVariant(configuration).SelectSingleNode("BOOKMARK");
    return own ? own : configuration.SelectSingleNode("BOOKMARK");
}

// They are his own from now on.
BookmarkGroups MakeFirstGroups()
{
    BookmarkGroups groups = ReadGroups(GetSystemBookmarkXml());
    for (const TextId name : kFirstGroups)
        groups.push_back({.text = name, .link = {}, .items = {}});
    return groups;
}
} // namespace

CString GetBookmarkFilePath() { return GetUserDataFolder() + "\\BookMark.xml"; }

BookmarkGroups LoadBookmarkGroups()
{
    FileTrouble trouble = FileTrouble::None;
    const CXmlNode root = LoadUserFile(GetBookmarkFilePath(), kVersion, trouble);
    GetStockMgr()->TellFileTrouble(trouble, text::BookmarksFile);
    // A file that loads but has no groups gives an empty list, so the first groups don't return
    // after he has deleted all of his.
    if (root) return ReadGroups(root);
    const BookmarkGroups groups = MakeFirstGroups();
    // A file that could not be loaded but still stands there is not overwritten with the first
    // groups.
    if (!FileExists(GetBookmarkFilePath())) WriteGroups(groups);
    return groups;
}

bool SaveBookmarkGroups(const BookmarkGroups& groups, CWnd* owner)
{
    if (WriteGroups(groups)) return true;
    ShowMessage(owner, text::BookmarksNotSaved, MB_ICONEXCLAMATION);
    return false;
}

std::optional<int> FindBookmarkGroup(const BookmarkGroups& groups, const CString& name)
{
    // If two groups have the same name, the first is found.
    const auto found =
        std::ranges::find_if(groups, [&](const CBookmarkItem& each) { return CompareNoCase(each.text, name) == 0; });
    return found == groups.end() ? std::nullopt : std::optional(static_cast<int>(found - groups.begin()));
}

// Compares the names of bookmarks alone. A folder is searched but its own name does not count, so
// a bookmark may be called like a folder.
bool BookmarkTextExists(const CString& text, const CBookmarkItem& folder)
{
    return std::ranges::any_of(folder.items, [&text](const CBookmarkItem& item) {
        return item.IsFolder() ? BookmarkTextExists(text, item) : CompareNoCase(item.text, text) == 0;
    });
}

bool FollowRename(BookmarkGroups& items, const CString& from, const CString& to)
{
    bool isChanged = false;
    // Goes on after the first hit, since several bookmarks may lead to the same page.
    for (CBookmarkItem& item : items)
        if (item.IsFolder() ? FollowRename(item.items, from, to) : FollowRename(item.link, from, to)) isChanged = true;
    return isChanged;
}

bool CheckBookmarkName(CWnd& owner, const CString& name)
{
    // A name of exactly 61, as MbLength counts, is still accepted.
    const bool isTooLong = MbLength(name) > kMaxNameLength;
    // Empty and too long names get their message below; for the others IsValidName decides.
    if (!name.empty() && !isTooLong) return IsValidName(owner, name);
    ShowMessage(&owner, isTooLong ? text::BookmarkNameTooLong : text::BookmarkNoName, MB_ICONEXCLAMATION);
    return false;
}
