/*
 * Turns the program's paths into real places on disk and does the file work there. GetPlaces is
 * the core: a path in the program's folder stands for two places, the user's copy in the writable
 * folder and the installed file behind it. Reading goes through FindPath, which prefers the user's
 * copy; writing goes through MakePath, which first makes the folders and copies an installed file
 * over, so that the change lands in the copy. The chosen and the used folder are shared by all
 * threads under one lock.
 */
#include "core/File.h"
#include "core/Library.h"
#include "core/WritableFolder.h"

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <mutex>
#include <unistd.h>

namespace fs = std::filesystem;

namespace
{
std::mutex folderLock;
CString chosenFolder;
CString usedFolder; // this program has found or left something in it

CString GetUsualFolder()
{
    std::error_code error;
    static const CString program = fs::read_symlink("/proc/self/exe", error).filename(); // an update may change it
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return CString(data) + "/" + program;
    if (const char* home = std::getenv("HOME"); home && *home) return CString(home) + "/.local/share/" + program;
    return fs::temp_directory_path(error) / (program + std::to_string(getuid()));
}

bool Exists(const fs::path& path)
{
    std::error_code error;
    return fs::exists(path, error);
}

// With one kind of slash, a root, and without "..".
fs::path ToPlainPath(const CString& path)
{
    fs::path plain = Replace(path, "\\", "/");
    if (plain.is_relative()) plain = GetProgramFolder() / plain;
    plain = plain.lexically_normal();
    // A path that ends in a slash has no file name; parent_path then takes the slash away, so
    // "/a/b/" and "/a/b" become the same.
    return plain.has_filename() ? plain : plain.parent_path();
}

// The part below the folder, in any letter case; false for a path outside it.
bool GetPathBelow(const fs::path& folder, const fs::path& path, fs::path& below)
{
    auto part = path.begin();
    // Whole names are compared, so "/data/app2/x" is not below "/data/app", while "/data/APP/x/y"
    // is and leaves "x/y". The folder itself leaves an empty rest.
    for (const fs::path& wanted : folder) {
        if (part == path.end() || CompareNoCase(part->native(), wanted.native()) != 0) return false;
        ++part;
    }
    below.clear();
    for (; part != path.end(); ++part)
        below /= *part;
    return true;
}

CString FindName(const fs::path& folder, const CString& name)
{
    std::error_code error;
    // The exact spelling wins where several differ only in letter case. Without a match the name
    // stays as it was given, so a new file can be made under it.
    if (!Exists(folder / name)) {
        for (const auto& entry : fs::directory_iterator(folder, error)) {
            if (CompareNoCase(entry.path().filename().native(), name) == 0) return entry.path().filename();
        }
    }
    return name;
}

// With the names that exist, as far as they do.
fs::path MatchNames(const fs::path& folder, const fs::path& below)
{
    // Joining an empty path would add a slash at the end, hence the folder alone.
    if (Exists(folder / below)) return below.empty() ? folder : folder / below;
    fs::path matched = folder;
    for (const fs::path& name : below)
        matched /= FindName(matched, name);
    return matched;
}

// The first place holds the user's own files, the second the installed ones.
std::vector<fs::path> GetPlaces(const CString& path)
{
    const fs::path plain = ToPlainPath(path);
    fs::path below;
    // This comes before the program's folder because the writable one may lie inside it; its files
    // then have one place and not two.
    if (GetPathBelow(GetWritableFolder(), plain, below)) return {MatchNames(GetWritableFolder(), below)};
    if (GetPathBelow(GetProgramFolder(), plain, below))
        return {MatchNames(GetWritableFolder(), below), MatchNames(GetProgramFolder(), below)};
    return {MatchNames("/", plain.relative_path())};
}

bool IsOwn(const fs::path& place)
{
    fs::path below;
    return GetPathBelow(GetWritableFolder(), place, below);
}

// Also one that is not there.
bool IsEmpty(const CString& folder)
{
    std::error_code error;
    return fs::directory_iterator(folder, error) == fs::directory_iterator();
}

bool IsUsed(const CString& folder)
{
    const std::scoped_lock guard(folderLock);
    return usedFolder == folder;
}

void MakeFolders(const fs::path& folder)
{
    std::error_code error;
    if (IsOwn(folder)) {
        // A folder made now would fill the place of the one that has vanished, and
        // IsWritableFolderAway could no longer tell that it is gone.
        if (IsWritableFolderAway()) return;
        if (!IsUsed(GetWritableFolder())) MakeWritableFolder();
    }
    fs::create_directories(folder, error);
}

FileInfo ToInfo(const fs::path& path)
{
    std::error_code error;
    FileInfo info;
    info.name = path.filename();
    info.isFolder = fs::is_directory(path, error);
    const auto size = fs::file_size(path, error);
    // On an error, as for a folder, file_size returns the largest number there is, which must not
    // pass for a size.
    info.size = error ? 0 : static_cast<std::int64_t>(size);
    const auto changed = std::chrono::file_clock::to_sys(fs::last_write_time(path, error));
    if (!error) info.changed = CTime(std::chrono::floor<std::chrono::seconds>(changed).time_since_epoch().count());
    return info;
}

// "*" and "?" alone are special.
bool Matches(std::string_view name, std::string_view pattern)
{
    constexpr auto kNone = std::string_view::npos;
    std::size_t at = 0, wanted = 0, star = kNone, afterStar = 0;
    while (at < name.size()) {
        if (wanted < pattern.size() && pattern[wanted] == '*') {
            // The star stands for nothing at first, and its place is kept. On a later mismatch it
            // takes in one more character and the rest of the pattern is tried again: with "a*c"
            // and "abcc" it grows from "" to "b", and to "bc" when a character is left over.
            star = wanted++;
            afterStar = at;
        } else if (wanted < pattern.size() && (pattern[wanted] == '?' || pattern[wanted] == name[at])) {
            ++wanted;
            ++at;
        } else if (star != kNone) {
            wanted = star + 1;
            at = ++afterStar;
        } else {
            return false;
        }
    }
    // The name is used up, so whatever remains of the pattern may only be stars, which can stand
    // for nothing.
    return pattern.find_first_not_of('*', wanted) == kNone;
}
} // namespace

CString GetWritableFolder()
{
    const std::scoped_lock guard(folderLock);
    return chosenFolder.empty() ? GetUsualFolder() : chosenFolder;
}

void SetWritableFolder(const CString& folder)
{
    const std::scoped_lock guard(folderLock);
    chosenFolder = folder;
}

// What lies there concerns nobody else on this machine. A folder that came back from a backup may stand open.
void MakeWritableFolder()
{
    std::error_code error;
    const CString folder = GetWritableFolder();
    fs::create_directories(folder, error);
    fs::permissions(folder, fs::perms::owner_all, error);
    const bool isUsed = !IsEmpty(folder);
    // Locked only here, since GetWritableFolder above takes the same lock and a thread can't take
    // it twice.
    const std::scoped_lock guard(folderLock);
    // A folder without contents is not noted as used; else a new one would at once count as away.
    usedFolder = isUsed ? folder : CString();
}

bool IsWritableFolderAway()
{
    const CString folder = GetWritableFolder();
    return IsUsed(folder) && IsEmpty(folder);
}

CString FindPath(const CString& path)
{
    const auto places = GetPlaces(path);
    // With a single place, front and back are the same. With two, the installed path is the answer
    // even when neither file exists.
    return Exists(places.front()) ? places.front() : places.back();
}

CString MakePath(const CString& path)
{
    static std::mutex oneAtATime; // two spellings of one new folder must not become two folders
    const std::scoped_lock guard(oneAtATime);
    const auto places = GetPlaces(path);
    const fs::path& own = places.front();
    // Outside the writable folder there is no second place, and missing folders are not made.
    if (!IsOwn(own)) return own;

    std::error_code error;
    MakeFolders(own.parent_path());
    // With a single place, back is the file just found missing, so nothing is copied.
    if (!Exists(own) && fs::is_regular_file(places.back(), error)) {
        // The copy gets its final name only when it is whole. One that was broken off keeps the
        // ending and is overwritten by the next try.
        const fs::path copy = own.native() + ".copy";
        fs::copy_file(places.back(), copy, fs::copy_options::overwrite_existing, error);
        if (!error) fs::rename(copy, own, error);
    }
    return own;
}

CString GetFolderOf(std::string_view path)
{
    // Cuts off the name and the slash before it: "a/b.txt" has 7 characters, 5 of them the name,
    // which leaves 7 - 5 - 1 = 1, the "a".
    return Left(path, static_cast<int>(path.size() - GetNameOf(path).size()) - 1);
}

// Without a slash find_last_of gives npos, and npos + 1 is 0, so the whole text is the name.
CString GetNameOf(std::string_view path) { return CString(path.substr(path.find_last_of("/\\") + 1)); }

bool GetFileInfo(const CString& path, FileInfo& info)
{
    const CString place = FindPath(path);
    if (!Exists(place)) return false;
    info = ToInfo(place);
    return true;
}

bool FileExists(const CString& path)
{
    FileInfo info;
    return GetFileInfo(path, info) && !info.isFolder;
}

bool FolderExists(const CString& path)
{
    FileInfo info;
    return GetFileInfo(path, info) && info.isFolder;
}

std::vector<FileInfo> ListFiles(const CString& pattern)
{
    const CString wanted = MakeLower(GetNameOf(pattern));
    std::map<CString, FileInfo> found;
    for (const fs::path& place : GetPlaces(GetFolderOf(pattern))) {
        std::error_code error;
        for (const auto& entry : fs::directory_iterator(place, error)) {
            const CString name = MakeLower(entry.path().filename().native());
            // emplace keeps the first entry of a key, and the user's place is searched first, so
            // his file hides an installed one of that name in any letter case. "*.*" takes names
            // without a dot too, which Matches would refuse.
            if (wanted == "*.*" || Matches(name, wanted)) found.emplace(name, ToInfo(entry.path()));
        }
    }
    std::vector<FileInfo> files;
    for (auto& [name, info] : found)
        files.push_back(std::move(info));
    return files;
}

bool CreateDirectory(const CString& path)
{
    std::error_code error;
    const CString place = MakePath(path);
    MakeFolders(place);
    return fs::is_directory(place, error);
}

bool DeleteFile(const CString& path)
{
    // Only the first place is touched: an installed file stays, and is found again once the user's
    // copy is gone.
    const CString place = GetPlaces(path).front();
    return ::unlink(place.c_str()) == 0;
}

bool DeleteFolder(const CString& path)
{
    const fs::path place = GetPlaces(path).front();
    fs::path below;
    // An empty rest means the writable folder itself, which must not be removed as a whole.
    if (!GetPathBelow(GetWritableFolder(), place, below) || below.empty()) return false;
    std::error_code error;
    return fs::is_directory(place, error) && fs::remove_all(place, error) > 0 && !error;
}

bool CopyFile(const CString& from, const CString& to)
{
    CString contents;
    return ReadFile(from, contents) && ReplaceFile(to, contents);
}

bool MoveFile(const CString& from, const CString& to)
{
    std::error_code error;
    fs::rename(MakePath(from), MakePath(to), error);
    // The source goes only after the copy has succeeded, so a failure leaves it where it was.
    return !error || (CopyFile(from, to) && DeleteFile(from)); // to another disk
}

CString KeepAside(const CString& path)
{
    const CString dated = path + CTime::GetCurrentTime().Format(".kept-%Y%m%d-%H%M%S");
    CString name = dated;
    // A second file kept within the same second gets "-2" at its end, a third "-3".
    for (int number = 2; FileExists(name); ++number)
        name = Format("%s-%d", dated, number);
    return MoveFile(path, name) ? name : CString();
}
