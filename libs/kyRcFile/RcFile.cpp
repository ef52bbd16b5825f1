#include "kyRcFile/RcFile.h"

#include "core/File.h"
#include "core/Log.h"
#include "core/Thread.h"
#include "core/WaitingFiles.h"
#include "kyRcFile/Container.h"

#include <map>
#include <mutex>

namespace
{
constexpr const char* kShippedContainer = "kyCommon.dll";

struct Package {
    std::mutex lock; // the copies' database changes with customer and region
    CString region;
    CString folder;
    CDatabase shipped;
    CDatabase copies;
    bool hasCopies = false;           // their database is open
    std::map<CString, CString> bases; // what waits under a path was made from

    CString GetCopiesPath() const { return folder + "\\KySysFileSQLite" + region + ".db"; }
    CString GetCopyPath(const CString& name) const { return GetCopiesPath() + "\\" + name; } // while it waits

    // The file is made with the first copy.
    void OpenCopies()
    {
        copies.Close();
        hasCopies = !folder.empty() && FileExists(GetCopiesPath()) && CreateContainer(copies, GetCopiesPath());
    }

    // Another program may have made the file since, or put another one in its place.
    void FollowCopies()
    {
        if (!hasCopies || copies.IsReplaced()) OpenCopies();
    }

    bool NeedCopies()
    {
        if (!hasCopies) hasCopies = !folder.empty() && CreateContainer(copies, GetCopiesPath());
        return hasCopies;
    }
};

Package& GetPackage()
{
    static Package package;
    return package;
}

// Whoever writes a copy has the lock for as long as the disk takes. The windows' thread answers and paints meanwhile.
std::unique_lock<std::mutex> Lock(Package& package)
{
    if (IsWorkingBeside()) RunBeside([] {});
    return std::unique_lock(package.lock);
}

CString GetName(Package& package, unsigned id)
{
    const auto rows = package.shipped.Query("SELECT name FROM files WHERE id=?", {std::int64_t{id}});
    return rows.empty() ? CString() : rows[0][0];
}

bool PutMerged(CDatabase& copies, const CString& name, const CString& contents, const FileMerge& merge, CString& base)
{
    CString now;
    if (!copies.Execute("BEGIN IMMEDIATE")) return false;
    const bool isOther = merge && GetFile(copies, name, now) && now != base;
    const CString merged = isOther ? merge(base, now, contents) : contents;
    if (!PutFile(copies, name, merged) || !copies.Execute("COMMIT")) {
        copies.Execute("ROLLBACK");
        return false;
    }
    base = contents; // of what may have come to wait meanwhile
    return true;
}

// Those copies may be of a customer who has left.
bool PutCopy(const CString& path, const CString& name, const CString& contents, const FileMerge& merge)
{
    Package& package = GetPackage();
    const std::scoped_lock guard(package.lock);
    CString& base = package.bases[path + "\\" + name];
    if (path == package.GetCopiesPath()) {
        package.FollowCopies();
        return package.NeedCopies() && PutMerged(package.copies, name, contents, merge, base);
    }
    CDatabase copies;
    return CreateContainer(copies, path) && PutMerged(copies, name, contents, merge, base);
}

bool DeleteCopies(const CString& condition, std::initializer_list<DbValue> values)
{
    Package& package = GetPackage();
    const std::scoped_lock guard(package.lock);
    return !package.copies.Query("DELETE FROM files" + condition + " RETURNING id", values).empty();
}

// Each change waits for the disk.
bool IsDoneBeside(const std::function<bool()>& change)
{
    bool isDone = false;
    RunBeside([&] { isDone = change(); });
    return isDone;
}
} // namespace

bool kyRCFileInit(const CString& region)
{
    Package& package = GetPackage();
    const auto guard = Lock(package);
    package.region = region;
    package.OpenCopies();
    if (OpenContainer(package.shipped, kShippedContainer)) return true;
    LogLine(Format("System files are missing: \"%s\" can't be read", kShippedContainer));
    return false;
}

void kyRCSetPath(const CString& userDataFolder)
{
    Package& package = GetPackage();
    const auto guard = Lock(package);
    package.folder = userDataFolder;
    package.OpenCopies();
}

bool kyRcLoadFile(const CString& name, CString& contents)
{
    Package& package = GetPackage();
    if (const CString* const waiting = FindWaitingFile(package.GetCopyPath(name))) {
        contents = *waiting;
        return true;
    }
    const auto guard = Lock(package);
    package.FollowCopies();
    return GetFile(package.copies, name, contents) || GetFile(package.shipped, name, contents);
}

bool kyRcLoadShippedFile(const CString& name, CString& contents)
{
    Package& package = GetPackage();
    const auto guard = Lock(package);
    return GetFile(package.shipped, name, contents);
}

bool kyRcSaveSysFile(const CString& name, const CString& contents, CString& error)
{
    const CString path = kyRcNoteSysFile(name, contents);
    if (!path.empty() && WriteWaitingFile(path)) return true;
    error = path.empty() ? "no customer's folder yet" : GetPackage().copies.GetError();
    return false;
}

CString kyRcNoteSysFile(const CString& name, const CString& contents, const FileMerge& merge)
{
    Package& package = GetPackage();
    if (package.folder.empty()) return {};
    const CString path = package.GetCopyPath(name);
    if (CString base; merge && !FindWaitingFile(path) && kyRcLoadFile(name, base)) {
        const auto guard = Lock(package);
        package.bases[path] = base;
    }
    NoteWaitingFile(path, contents, [copies = package.GetCopiesPath(), name, merge](const CString& bytes) {
        return IsDoneBeside([&] { return PutCopy(copies, name, bytes, merge); });
    });
    return path;
}

bool kyRcDoResetSysFileByName(const CString& name)
{
    const bool hasWaited = ForgetWaitingFile(GetPackage().GetCopyPath(name));
    return IsDoneBeside([&] { return DeleteCopies(" WHERE name=?", {name}); }) || hasWaited;
}

bool kyRcDoResetSysFileAll()
{
    Package& package = GetPackage();
    bool hasWaited = false;
    for (const DbRow& shipped : package.shipped.Query("SELECT name FROM files"))
        hasWaited |= ForgetWaitingFile(package.GetCopyPath(shipped[0]));
    return IsDoneBeside([] { return DeleteCopies({}, {}); }) || hasWaited;
}

int kyRcIsLoadFromRC() { return 1; }

void kyRcGetRWFileArr(std::vector<unsigned>& ids)
{
    Package& package = GetPackage();
    const auto guard = Lock(package);
    ids.clear();
    for (const DbRow& copy : package.copies.Query("SELECT name FROM files ORDER BY id")) {
        for (const DbRow& shipped : package.shipped.Query("SELECT id FROM files WHERE name=?", {copy[0]}))
            ids.push_back(static_cast<unsigned>(ToInt(shipped[0])));
    }
}

CString kyRcMapIDToFileName(unsigned id)
{
    Package& package = GetPackage();
    const auto guard = Lock(package);
    return GetName(package, id);
}

bool kyRcLoadSysFile(unsigned id, CString& contents)
{
    Package& package = GetPackage();
    const auto guard = Lock(package);
    return GetFile(package.shipped, GetName(package, id), contents);
}

bool kyRcLoadRWFile(unsigned id, CString& contents)
{
    Package& package = GetPackage();
    const auto guard = Lock(package);
    return GetFile(package.copies, GetName(package, id), contents);
}
