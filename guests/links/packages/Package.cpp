/*
 * Keeps many files in one store of keys and values, and finds places for them when they are
 * unpacked. WritePackage numbers the entries from 0 and ReadPackage follows the same keys, so the
 * two must change together. For unpacking, FindPlace checks a name from the package,
 * MakeUniquePath steps aside for what is there, and WriteNewFile writes.
 */
#include "links/packages/Package.h"

#include "core/File.h"
#include "kySSFile/SSFile.h"

#include <algorithm>

namespace
{
// These names and those passed to GetKey are the file format. With others, packages that customers
// already have could not be read.
constexpr const char* kStore = "Test";
constexpr const char* kCount = "FileHeadFileCount";

// GetKey("FileName", 2) gives "FileContentFileName_2".
CString GetKey(const char* name, int index) { return Format("FileContent%s_%d", name, index); }

int UnpackInt(const ISSFile& store, const CString& key)
{
    CString bytes;
    // A missing number or one of another length counts as 0, so a damaged count gives a package
    // without entries.
    if (!store.Read(key, bytes) || bytes.size() != 4) return 0;
    std::uint32_t value = 0;
    // Goes from the last byte to the first, as PackInt puts the lowest first. The cast keeps a
    // byte above 127 from being extended with ones over the higher bits.
    for (auto byte = bytes.rbegin(); byte != bytes.rend(); ++byte)
        value = value << 8 | static_cast<unsigned char>(*byte);
    return static_cast<int>(value);
}

CString GetText(const ISSFile& store, const CString& key)
{
    CString text;
    store.Read(key, text);
    return text;
}

bool IsPlainName(const CString& name)
{
    constexpr std::string_view kForbidden = ":*?\"<>|";
    // As unsigned, since letters above 127 can be negative as plain char and would pass for
    // control characters.
    const bool hasControls = std::ranges::any_of(name, [](unsigned char letter) { return letter < ' '; });
    return !name.empty() && name != "." && name != ".." && name.find_first_of(kForbidden) == CString::npos &&
           !hasControls;
}
} // namespace

CString PackInt(int value)
{
    CString bytes;
    // The lowest byte comes first: 300 becomes 2C 01 00 00.
    for (int shift = 0; shift < 32; shift += 8)
        bytes += static_cast<char>(value >> shift);
    return bytes;
}

bool WritePackage(const CString& path, const std::vector<PackageEntry>& entries)
{
    std::shared_ptr<ISSFile> store;
    if (!ssFileOpen(path, kStore, 0, kSSFileCreate, store)) return false;
    store->Write(kCount, PackInt(static_cast<int>(entries.size())));
    for (int index = 0; const PackageEntry& entry : entries) {
        store->Write(GetKey("FileName", index), entry.name);
        store->Write(GetKey("FileExt", index), PackInt(entry.isLink ? 1 : 0));
        store->Write(GetKey("VizFileName", index), entry.linkName);
        // Without contents the key is left out, so that reading can tell an entry without contents
        // from an empty file.
        if (entry.contents) store->Write(GetKey("FileText", index), *entry.contents);
        ++index;
    }
    return store->Close();
}

std::optional<std::vector<PackageEntry>> ReadPackage(const CString& path)
{
    std::shared_ptr<ISSFile> store;
    if (!ssFileOpen(path, kStore, 0, kSSFileRead, store) || !store->HasKey(kCount)) return {};
    std::vector<PackageEntry> entries;
    const int count = UnpackInt(*store, kCount);
    for (int index = 0; index < count; ++index) {
        PackageEntry& entry = entries.emplace_back("UnNamed");
        // The count is not to be relied on. If it says 1,000 and three entries are there, the loop
        // ends at the fourth, which remains as "UnNamed" without contents.
        if (!store->HasKey(GetKey("FileName", index))) break; // what it counts need not be there
        entry.name = GetText(*store, GetKey("FileName", index));
        entry.isLink = UnpackInt(*store, GetKey("FileExt", index)) == 1;
        entry.linkName = GetText(*store, GetKey("VizFileName", index));
        if (CString contents; store->Read(GetKey("FileText", index), contents)) entry.contents = std::move(contents);
    }
    return entries;
}

std::optional<CString> FindPlace(const CString& folder, const CString& name)
{
    // Both slashes separate, so "a/b.kyp" becomes a\b.kyp below the folder. "..\b.kyp" and
    // "C:\b.kyp" give none, for the dots and the colon.
    const std::vector<CString> parts = Split(Replace(name, "/", "\\"), "\\");
    if (parts.empty() || !std::ranges::all_of(parts, IsPlainName)) return {};
    return folder + "\\" + Join(parts, "\\");
}

bool IsFreePath(const CString& path) { return !FileExists(path) && !FolderExists(path); }

std::optional<CString> MakeUniquePath(const CString& path, const std::function<bool(const CString&)>& serves)
{
    constexpr int kMost = 100;
    if (serves(path)) return path;
    const CString name = GetNameOf(path);
    // Only the name is searched, so a dot in a folder does no harm, and the added dot serves names
    // that have none. "a.b.kyp" is split at the first dot and becomes "a(1).b.kyp".
    const CString stem = Left(path, static_cast<int>(path.size() - name.size())) + Left(name, Find(name + ".", "."));
    const CString extension = Mid(path, static_cast<int>(stem.size()));
    for (int number = 1; number <= kMost; ++number) {
        const CString next = Format("%s(%d)%s", stem, number, extension);
        if (serves(next)) return next;
    }
    return {};
}

bool WriteNewFile(const CString& path, const CString& contents)
{
    return !FileExists(path) && CreateDirectory(GetFolderOf(path)) && ReplaceFile(path, contents);
}
