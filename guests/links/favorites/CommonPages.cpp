/*
 * Keeps the common pages as a list in one XML file of the user's data folder and lets a dialog
 * edit a copy of it. LoadCommonPages hands out the pages that are still there, while a rename
 * works on the unfiltered list, so that storing it doesn't drop the others. The dialog writes
 * nothing itself: its caller takes the pages after OK and passes them to SaveCommonPages.
 */
#include "links/favorites/CommonPages.h"

#include "base/Placeholders.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "kyUtil/UserFile.h"
#include "links/bookmarks/Bookmarks.h"
#include "model/PageLink.h"
#include "pages/FolderList.h"
#include "pages/PageFiles.h"
#include "resources/dialogs/Pages.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Services.h"
#include "symbols/StockMgr.h"
#include "ui/MessageBox.h"

namespace
{
constexpr int kVersion = 1;

CString GetPath() { return GetUserDataFolder() + "\\CommonPage.xml"; }

// A link that doesn't parse counts as there, since it gives no path to look up. Otherwise a name
// from GetRcFileName or a file at the path is enough.
bool IsThere(const CommonPage& page)
{
    CPageLink link;
    const CString key = ExpandPlaceholders(page.link);
    return !link.Parse(key) || !GetRcFileName(link.GetUrlPath()).empty() || FileExists(link.GetUrlPath());
}

CString MakeLink(const CString& path)
{
    CPageLink link;
    link.SetFromParts(LinkKind::Page, path);
    return CollapsePlaceholders(link.GetUrl());
}

std::vector<CommonPage> ReadCommonPages()
{
    FileTrouble trouble = FileTrouble::None;
    const CXmlNode root = LoadUserFile(GetPath(), kVersion, trouble);
    GetStockMgr()->TellFileTrouble(trouble, text::CommonPagesFile);
    std::vector<CommonPage> pages;
    for (const CXmlNode& node : root.GetChildren()) {
        CommonPage page{.name = node.GetAttribute("Name"), .link = node.GetAttribute("Url")};
        // An entry without a name or a link is skipped, so the next save also removes it from the
        // file.
        if (!page.name.empty() && !page.link.empty()) pages.push_back(std::move(page));
    }
    return pages;
}
} // namespace

std::vector<CommonPage> LoadCommonPages()
{
    std::vector<CommonPage> pages = ReadCommonPages();
    // Filter first, then cut: of 22 stored pages with 3 gone, 19 remain. Cutting first could leave
    // only 17.
    std::erase_if(pages, [](const CommonPage& page) { return !IsThere(page); });
    if (std::ssize(pages) > kMaxCommonPages) pages.resize(kMaxCommonPages);
    return pages;
}

bool FollowRenameInCommonPages(const CString& from, const CString& to)
{
    std::vector<CommonPage> pages = ReadCommonPages();
    bool isChanged = false;
    for (CommonPage& page : pages)
        if (FollowRename(page.link, from, to)) isChanged = true;
    return !isChanged || SaveCommonPages(pages);
}

bool SaveCommonPages(const std::vector<CommonPage>& pages)
{
    CXmlNode root = MakeXml("COMMONUSEPAGE");
    for (int index = 0; const CommonPage& page : pages) {
        CXmlNode node = root.AppendChild("PAGE");
        node.SetAttribute("Index", index++);
        node.SetAttribute("Url", page.link);
        node.SetAttribute("Name", page.name);
    }
    return SaveXmlFile(GetPath(), root, kVersion);
}

CCommonPageDlg::CCommonPageDlg(CWnd* owner, std::vector<CommonPage> pages)
    : CPageListDlg(dialog::CommonPages::Id, owner), pages_(std::move(pages))
{
}

CCommonPageDlg::~CCommonPageDlg() = default;

bool CCommonPageDlg::OnInitDialog()
{
    ShowAvailable(ListPageFiles(GetUserPageFolder(), text::PageExtension));
    for (const CommonPage& page : pages_)
        Insert(page.name, page.link);
    return CPageListDlg::OnInitDialog();
}

void CCommonPageDlg::OnOK()
{
    // The tree's order becomes the order of the menu. After Cancel pages_ keeps what the
    // constructor got.
    pages_.clear();
    for (const HTREEITEM item : GetChosen().GetChildItems())
        pages_.push_back({.name = GetChosen().GetItemText(item), .link = GetLink(item)});
    CPageListDlg::OnOK();
}

void CCommonPageDlg::AddPage(const PageNode& page)
{
    // Checked before the insertion: with 20 pages there, the 21st is refused.
    if (std::ssize(GetChosen().GetChildItems()) >= kMaxCommonPages) {
        ShowMessage(this, text::TooManyCommonPages, MB_ICONEXCLAMATION);
        return;
    }
    const CString name =
        MakeUnusedName(page.name, [this](const CString& each) { return IsNameTaken({}, each, false); });
    GetChosen().SelectItem(Insert(name, MakeLink(page.link)));
}

bool CCommonPageDlg::AcceptsName(HTREEITEM item, const CString& name)
{
    if (!IsValidName(*this, name)) return false;
    if (!IsNameTaken({}, name, false, item)) return true;
    ShowMessage(this, text::CommonPageSameName, MB_ICONEXCLAMATION);
    return false;
}

TextId CCommonPageDlg::GetNoNameText() const { return text::CommonPageNoName; }
