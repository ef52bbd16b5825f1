/*
 * Packs pages and favorites for another customer and unpacks them below his folders. A link to a
 * common place travels as an address without contents, while a link to a page of one's own travels
 * as that page, marked as a link. Unpack tells the two apart by whether there are contents, and
 * makes the link file anew. An entry that fails does not stop the others, but goes by name into
 * the list returned.
 */
#include "links/packages/PagePackage.h"

#include "base/Placeholders.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "links/packages/Package.h"
#include "model/PageLink.h"
#include "pages/PageFiles.h"
#include "resources/texts/Pages.h"

namespace
{
// Links that lead to the same place for everybody, as a package names them.
struct CommonPlace {
    const char* scheme;
    const char* start;
};
constexpr CommonPlace kCommonPlaces[] = {{"page://", "[Kyro.RCFILE]"},
                                         {"https://", "[Kyro.HTMLSERVER]"},
                                         {"http://", "[Kyro.HTMLSERVER]"},
                                         {"", "module://"}};

CString GetPathBelow(const CString& path, const CString& folder)
{
    // The added backslash keeps a folder such as Page2 from counting as below Page. A path from
    // elsewhere is reduced to its bare name.
    return path.starts_with(folder + "\\") ? path.substr(folder.size() + 1) : GetNameOf(path);
}

bool IsLinkFile(const CString& path)
{
    return MakeLower(path).ends_with("." + MakeLower(CString(text::LinkExtension)));
}

std::optional<PackageEntry> PackPage(const CString& path)
{
    CString contents;
    if (!ReadFile(path, contents)) return {};
    return PackageEntry{.name = GetPathBelow(path, GetUserPageFolder()), .contents = std::move(contents)};
}

// One that leads to a page of his own takes that page along.
std::optional<PackageEntry> PackLink(const CString& path)
{
    const std::optional<CString> address = GetDocOriUrlFromFile(path);
    if (!address) return {};
    // Compared with its placeholders in place, since an expanded address may differ from one
    // machine to another.
    const CString collapsed = CollapsePlaceholders(*address);
    std::optional<PackageEntry> entry;
    for (const auto& [scheme, start] : kCommonPlaces) {
        if (collapsed.starts_with(CString(scheme) + start)) {
            entry = PackageEntry{.name = Mid(collapsed, Find(collapsed, start))};
            break;
        }
    }
    CPageLink link;
    // Not a common place, so the address is expanded to find the page file. Links of another kind
    // give none and are reported as failed.
    if (!entry && link.Parse(ExpandPlaceholders(*address)) && link.GetKind() == LinkKind::Page)
        entry = PackPage(link.GetUrlPath());
    if (!entry) return {};
    entry->isLink = true;
    entry->linkName = GetPathBelow(path, GetUserFavoriteFolder());
    return entry;
}

// The link of an entry without contents; empty when it leads nowhere that everybody has.
CString GetCommonLink(const CString& name)
{
    for (const auto& [scheme, start] : kCommonPlaces)
        if (name.starts_with(start)) return scheme + name;
    return {};
}

bool CreateLinkFile(const CString& link, const CString& linkName)
{
    const std::optional<CString> place = FindPlace(GetUserFavoriteFolder(), linkName);
    // The name comes from the package, so it must be that of a link file. Otherwise any kind of
    // file could be put among the favorites.
    const std::optional<CString> path = place && IsLinkFile(*place) ? MakeUniquePath(*place) : std::nullopt;
    return path && CreateDirectory(GetFolderOf(*path)) && SaveLinkFile(*path, link);
}

CString MakeLinkName(const CString& path) { return GetFileTitle(path) + "." + CString(text::LinkExtension); }

bool Unpack(const PackageEntry& entry, const CString& target)
{
    // Only an address has come, so no page file is written. A start that is not in the table makes
    // the entry fail.
    if (entry.isLink && !entry.contents) {
        const CString link = GetCommonLink(entry.name);
        return !link.empty() &&
               CreateLinkFile(link, entry.linkName.empty() ? MakeLinkName(entry.name) : entry.linkName);
    }
    const std::optional<CString> place = FindPlace(target, entry.name);
    const std::optional<CString> path = place ? MakeUniquePath(*place) : std::nullopt;
    if (!path || !entry.contents || !WriteNewFile(*path, *entry.contents)) return false;
    if (!entry.isLink) return true;
    CPageLink link;
    // Built from the path really used. If a.kyp was taken and the page went to a(1).kyp, the link
    // leads to the new page and not to the one that was there before.
    link.SetFromParts(LinkKind::Page, *path);
    // If this fails, the page stays where it was written, though the entry is reported as failed.
    return CreateLinkFile(link.GetUrl(), entry.linkName.empty() ? MakeLinkName(*path) : entry.linkName);
}
} // namespace

std::optional<FailedEntries> WritePagePackage(const CString& package, const std::vector<CString>& files)
{
    std::vector<PackageEntry> entries;
    FailedEntries failed;
    for (const CString& file : files) {
        if (auto entry = IsLinkFile(file) ? PackLink(file) : PackPage(file)) entries.push_back(std::move(*entry));
        else failed.push_back(GetNameOf(file));
    }
    // If no file could be packed, no package is written, and the caller gets none instead of a
    // list of names.
    if (entries.empty() || !WritePackage(package, entries)) return {};
    return failed;
}

std::optional<FailedEntries> ReadPagePackage(const CString& package, const CString& target)
{
    const std::optional<std::vector<PackageEntry>> entries = ReadPackage(package);
    if (!entries) return {};
    FailedEntries failed;
    for (const PackageEntry& entry : *entries)
        if (!Unpack(entry, target)) failed.push_back(entry.name);
    return failed;
}
