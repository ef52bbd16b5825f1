/*
 * Turns page models and links into XML and back, for files on disk and for system pages known by
 * name. LoadPages and WritePageFile do the conversion for both. Files go through ReadDocument and
 * WriteDocument, which record why something failed; system pages are read with kyRcLoadFile and
 * written by StoreSystemPage, which merges drawings and reports a failure itself. The last
 * functions work on paths alone: they let links and titles follow a rename, and make file names
 * from titles.
 */
#include "pages/PageFiles.h"

#include "KYLog/KYLog.h"
#include "base/Placeholders.h"
#include "base/UserFolders.h"
#include "core/Damage.h"
#include "core/File.h"
#include "kyCommon/ErrorState.h"
#include "kyRcFile/RcFile.h"
#include "model/FileErrors.h"
#include "model/Page.h"
#include "model/PageDrawings.h"
#include "model/PageLink.h"
#include "program/StoreNotice.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Settings.h"
#include "symbols/StockMgr.h"

namespace
{
constexpr int kLinkVersion = 100;
constexpr const char* kPageRoot = "Page";
constexpr const char* kLinkRoot = "Link";
constexpr std::string_view kPageScheme = "page://";

ListManagers GetListManagers()
{
    CStockMgr* const stocks = GetStockMgr();
    if (!stocks) return {};
    return {.lists = stocks->GetSymbolListMgr(), .titles = stocks->GetTitleMgr()};
}

// Empty on a failure.
CXmlNode ReadDocument(const CString& path)
{
    CString bytes;
    FileError error{};
    if (!ReadFile(path, bytes, &error)) {
        kySetFileError(error);
        MainLog.Info("file open error: %s errorcode:%s", path, kyGetErrString());
        return {};
    }
    const CXmlNode root = ReadXml(bytes);
    if (!root) {
        kySetErrCode(text::BadFile);
        MainLog.Info("xmlDoc.LoadFile() fail: %s", path);
    }
    return root;
}

// The caller chooses how the file is written: NoteLinkFile passes ReplaceUnflushed, the others
// keep ReplaceFile.
bool WriteDocument(const CString& path, std::string_view bytes, decltype(&ReplaceFile) write = &ReplaceFile)
{
    FileError error{};
    if (write(path, bytes, &error)) return true;
    kySetFileError(error);
    return false;
}

std::unique_ptr<PageModel> LoadPages(const CXmlNode& root, PagePlace from, const CString& title)
{
    auto pages = std::make_unique<PageModel>();
    // An empty root means that reading failed; both callers have set the error code by then.
    if (!root || !pages->Load({root, CAttrSet::Use::Read}, from, GetListManagers())) return nullptr;
    // Gives the title to tabs stored without a name. WritePageFile does the reverse with the
    // arguments swapped.
    pages->RenamePages({}, title);
    return pages;
}

bool ReplacePath(CString& link, const CString& from, const CString& to)
{
    const std::size_t start = MakeLower(link).starts_with(kPageScheme) ? kPageScheme.size() : 0;
    const std::size_t end = start + from.size();
    if (CompareNoCase(link.substr(start, from.size()), from) != 0) return false;
    if (end < link.size() && link[end] != '\\' && link[end] != '?') return false; // "Stocks 2" is another page
    link.replace(start, from.size(), to);
    return true;
}

CString WriteLink(const CString& link)
{
    CXmlNode root = MakeXml(kLinkRoot);
    root.SetAttribute("Version", kLinkVersion);
    root.AppendChild("Param").SetAttribute("Url", CollapsePlaceholders(link));
    return WriteXml(root);
}

std::optional<CString> GetLinkFromXml(const CXmlNode& root)
{
    const CString link = root.SelectSingleNode("Param").GetAttribute("Url");
    // The temporary CPageLink only checks that the link can be parsed. What is returned is the
    // stored text with its placeholders expanded.
    if (root.GetInt("Version") == kLinkVersion && CPageLink().Parse(link)) return ExpandPlaceholders(link);
    kySetErrCode(text::BadLinkFile);
    return {};
}

std::optional<CString> ReadStoredBytes(const CString& systemName, const CString& path)
{
    CString bytes;
    // The system name goes before the path; with neither, nothing counts as stored.
    const bool isStored = systemName.empty() ? !path.empty() && ReadFile(path, bytes) : kyRcLoadFile(systemName, bytes);
    return isStored ? std::optional(bytes) : std::nullopt;
}

// With whatever another program has drawn on the page since.
CString TakeOthersDrawings(const CString& before, const CString& now, const CString& bytes)
{
    const CXmlNode page = ReadXml(bytes);
    // A set that cannot be read counts as one without drawings, so the merge can still run.
    const auto read = [](const CString& set) { return ReadDrawings(ReadXml(set)).value_or(PageDrawings()); };
    // Only the drawings are merged; the rest of the page comes from bytes. If the result cannot be
    // written into the page, bytes are returned as they came.
    return WriteDrawings(page, TakeEdits(read(bytes), read(before), read(now))) ? WriteXml(page) : bytes;
}

void StoreSystemPage(const CString& name, const CString& bytes)
{
    // An empty path means that the page was not taken, which is told at once; otherwise StoreSoon
    // gets the path.
    const CString path = kyRcNoteSysFile(name, bytes, &TakeOthersDrawings);
    if (path.empty()) TellNotStored(text::PageSettings);
    else StoreSoon(path, text::PageSettings);
}

// As a file of its own, which he can find. He is told by its name whether some of it can be read. False: the disk
// refuses it, and the copy has to stay where it is.
bool KeepDamagedCopy(const CString& name, const CString& bytes, bool isReadable)
{
    const char* const kind = isReadable ? "KySysFileSQLite" : "KySysPage";
    const CString path = Format("%s\\%s-%s.kyp", GetUserDataFolder(), kind, name);
    // KeepDamaged needs the file that ReplaceFile has just written. If either fails,
    // LoadSystemPage leaves the stored page alone.
    if (!ReplaceFile(path, bytes) || KeepDamaged(path).empty()) return false;
    if (CStockMgr* const stocks = GetStockMgr()) stocks->TellFileTroubles();
    return true;
}
} // namespace

std::unique_ptr<PageModel> ReadPages(std::string_view bytes, PagePlace from, const CString& title)
{
    const CXmlNode root = ReadXml(bytes);
    // LoadPages returns null for an empty root without giving a reason, so the reason is set here.
    if (!root) kySetErrCode(text::BadFile);
    return LoadPages(root, from, title);
}

std::optional<CString> WritePageFile(const PageModel& pages, PagePlace to, const CString& title)
{
    // A copy, because taking the title off the tabs changes the model and the caller's is const.
    PageModel stored = pages;
    stored.RenamePages(title, {});
    CAttrSet root(MakeXml(kPageRoot), CAttrSet::Use::Write);
    if (stored.Save(root, to, GetListManagers())) return WriteXml(root.GetNode());
    kySetErrCode(text::WritePageFailed);
    return {};
}

std::unique_ptr<PageModel> LoadPageFile(const CString& path)
{
    return LoadPages(ReadDocument(path), PagePlace::User, GetFileTitle(path));
}

bool SavePageFile(const CString& path, const PageModel& pages, PagePlace form)
{
    // The bytes are complete before the file is touched, so a model that cannot be written leaves
    // the old file in place.
    const std::optional<CString> bytes = WritePageFile(pages, form, GetFileTitle(path));
    return bytes && WriteDocument(path, *bytes);
}

std::unique_ptr<PageModel> LoadSystemPage(const CString& name)
{
    CString bytes;
    if (!kyRcLoadFile(name, bytes)) {
        kySetErrCode(text::BadSystemName);
        return nullptr;
    }
    std::unique_ptr<PageModel> pages = ReadPages(bytes, PagePlace::Package);
    // Returns at once when no tab was lost. Otherwise the damaged bytes must be saved elsewhere
    // before anything below replaces them; without that copy the caller gets what could be read,
    // or null, and the store is not changed.
    if ((pages && pages->CountLostTabs() == 0) || !KeepDamagedCopy(name, bytes, pages != nullptr)) return pages;
    // The readable rest takes the place of the damaged page. When nothing was readable, the page
    // is reset and loaded anew.
    if (pages) SaveSystemPageCopy(name, *pages);
    else if (kyRcDoResetSysFileByName(name)) return LoadSystemPage(name); // now the shipped one
    return pages;
}

bool SaveSystemPageCopy(const CString& name, const PageModel& pages)
{
    // A system page never opens with one place enlarged.
    PageModel copy = pages;
    for (const Owned<PageData>& page : copy.pages)
        page->zoom = false;
    const std::optional<CString> bytes = WritePageFile(copy, PagePlace::User);
    if (bytes) StoreSystemPage(name, *bytes);
    // True says that the pages could be turned into XML. Trouble with storing them is told by
    // StoreSystemPage and does not show here.
    return bytes.has_value();
}

CXmlNode ReadStoredPage(const CString& systemName, const CString& path)
{
    return ReadXml(ReadStoredBytes(systemName, path).value_or(CString()));
}

bool WriteStoredPage(const CString& systemName, const CString& path, const CXmlNode& page)
{
    if (systemName.empty()) return WriteDocument(path, WriteXml(page));
    // Gives no result to pass on, so a system page returns true even when it was not stored; the
    // user has been told then.
    StoreSystemPage(systemName, WriteXml(page));
    return true;
}

std::size_t GetStoredPageMark(const CString& systemName, const CString& path)
{
    const std::optional<CString> bytes = ReadStoredBytes(systemName, path);
    if (!bytes) return 0;
    const CXmlNode page = ReadXml(*bytes);
    // Drawings are left out, so drawing on a page keeps its mark. Bytes that are no XML are hashed
    // as they are, and 0 stands for nothing stored.
    return std::hash<CString>()(page ? GetTextWithoutDrawings(page) : *bytes);
}

bool SaveLinkFile(const CString& path, const CString& link) { return WriteDocument(path, WriteLink(link)); }

bool NoteLinkFile(const CString& path, const CString& link)
{
    return WriteDocument(path, WriteLink(link), &ReplaceUnflushed);
}

std::optional<CString> GetDocOriUrlFromFile(const CString& path)
{
    const CXmlNode root = ReadDocument(path);
    if (!root) return {};
    // The root's name decides, not the extension. A link file yields the link inside it, a page
    // file a link to its own path.
    if (root.GetName() == kLinkRoot) return GetLinkFromXml(root);
    if (root.GetName() != kPageRoot) {
        kySetErrCode(text::BadDocument);
        return {};
    }
    CPageLink link;
    link.SetFromParts(LinkKind::Page, path);
    return link.GetUrl();
}

// What is stored has placeholders.
bool FollowRename(CString& link, const CString& from, const CString& to)
{
    // The second attempt starts from an unchanged link, since ReplacePath alters it only on
    // success.
    return ReplacePath(link, from, to) || ReplacePath(link, CollapsePlaceholders(from), CollapsePlaceholders(to));
}

CString FollowTitle(const CString& title, const CString& from, const CString& to)
{
    // A title follows only if it equals the old file name without the extension. After the rename
    // of a folder, from ends in the folder's name, so titles normally stay.
    return title + "." + CString(text::PageExtension) == GetNameOf(from) ? GetFileTitle(to) : title;
}

CString GetFileTitle(const CString& path)
{
    const CString name = GetNameOf(path);
    // Cuts at the last dot: "a.b.kyp" gives "a.b". Without a dot, rfind returns npos and substr
    // keeps the whole name.
    return name.substr(0, name.rfind('.'));
}

CString MakeFileName(const CString& title)
{
    constexpr int kMaxLength = 120; // leaves room for an extension when each Chinese character takes three bytes
    CString name = Trim(MbCut(title, kMaxLength));
    for (char& letter : name) {
        // The cast matters where char is signed: bytes of Chinese letters would be negative there,
        // count as less than a space and be replaced. "a/b:c" becomes "a_b_c".
        if (static_cast<unsigned char>(letter) < ' ' || kForbiddenInFileNames.find(letter) != CString::npos)
            letter = '_';
    }
    // Turns ".." into "_.", which no longer means the parent folder.
    if (name.starts_with('.')) name.front() = '_';
    return name.empty() ? "_" : name;
}

// A name is valid when MakeFileName has nothing to change. An empty one is not, as it would become
// "_".
bool IsValidKYFileName(const CString& name) { return name == MakeFileName(name); }
