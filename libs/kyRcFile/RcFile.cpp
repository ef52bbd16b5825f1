/*
 * Serves system files from three places: changes that still wait for the disk, then the customer's
 * copies, then the shipped container. A save is noted as waiting first, and writing it runs
 * PutCopy beside the calling thread. Writers hold `changing` throughout and `lock` only for
 * moments, so readers, who take `lock`, get the copies from memory meanwhile. Changing the folder
 * or region takes both locks and opens the copies anew.
 */
#include "kyRcFile/RcFile.h"

#include "core/File.h"
#include "core/Log.h"
#include "core/Thread.h"
#include "core/WaitingFiles.h"
#include "core/WritableFolder.h"
#include "kyRcFile/Container.h"

#include <map>
#include <mutex>

namespace
{
constexpr const char* kShippedContainer = "kyCommon.dll";

struct Package {
    std::mutex changing; // the copies: kept as long as the disk takes, and locked before the other one
    std::mutex lock;     // all below
    CString region;
    CString folder;
    CDatabase shipped;
    CDatabase copies;
    bool hasCopies = false; // their database is open
    CDatabase former; // the copies as they were: their file can't be read while it is written to, or its disk is away
    // While this is true, `copies` belongs to the thread that changes it, which uses it without
    // holding `lock`.
    bool isChanging = false;
    std::map<CString, CString> bases; // what waits under a path was made from

    CString GetCopiesPath() const { return folder + "\\KySysFileSQLite" + region + ".db"; }
    // No file has this path; it is the key under which a change waits and its base is kept.
    CString GetCopyPath(const CString& name) const { return GetCopiesPath() + "\\" + name; } // while it waits

    // Takes `lock` itself, so a caller who holds it already must not come here. An unknown copy
    // has an empty base.
    CString GetBase(const CString& copy)
    {
        const std::scoped_lock guard(lock);
        return bases[copy];
    }

    void SetBase(const CString& copy, const CString& base)
    {
        const std::scoped_lock guard(lock);
        bases[copy] = base;
    }

    // The file is made with the first copy.
    void OpenCopies()
    {
        copies.Close();
        // A missing file isn't made here; NeedCopies does that at the first save.
        hasCopies = !folder.empty() && FileExists(GetCopiesPath()) && CreateContainer(copies, GetCopiesPath());
        Remember();
    }

    // What could only be read when it was opened stays so, though its folder may take changes by now.
    bool Reopen()
    {
        const std::scoped_lock guard(lock);
        copies.Close();
        return hasCopies = CreateContainer(copies, GetCopiesPath());
    }

    // False when the snapshot fails. CCopiesChange then leaves isChanging false, and nothing is
    // written.
    bool Remember() { return former.OpenInMemory() && (!hasCopies || copies.CopyTo(former)); }

    // Another program may have made the file since, or put another one in its place.
    void FollowCopies()
    {
        if (!hasCopies || copies.IsReplaced()) OpenCopies();
    }

    // The caller holds `lock` for as long as he uses the result. isChanging has to be asked first,
    // since FollowCopies could close the database beneath the writer.
    CDatabase& GetCopies()
    {
        if (isChanging || IsWritableFolderAway()) return former;
        FollowCopies();
        return copies;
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

// For another customer or region. The windows' thread answers and paints while it waits for the disk.
std::scoped_lock<std::mutex, std::mutex> AwaitChanges(Package& package)
{
    if (IsWorkingBeside()) RunBeside([] {});
    // Both mutexes are taken together without a deadlock. The caller must keep the result in a
    // named variable, or they are free again at once.
    return std::scoped_lock(package.changing, package.lock);
}

// While it lives, others read the copies as they were.
class CCopiesChange
{
public:
    // `changing` stays locked for the object's whole life, `lock` just during the snapshot. When
    // the disk is away, isChanging stays false, so users must ask it before they write.
    explicit CCopiesChange(Package& package) : package_(package), guard_(package.changing)
    {
        const std::scoped_lock guard(package.lock);
        if (IsWritableFolderAway()) return;
        package.FollowCopies();
        package.isChanging = package.Remember();
    }
    // The new snapshot is complete before guard_ lets the next writer in, because members go after
    // this body.
    ~CCopiesChange()
    {
        const std::scoped_lock guard(package_.lock);
        package_.isChanging = false;
        if (!IsWritableFolderAway()) package_.Remember();
    }
    CCopiesChange(const CCopiesChange&) = delete;
    CCopiesChange& operator=(const CCopiesChange&) = delete;

private:
    Package& package_;
    const std::scoped_lock<std::mutex> guard_;
};

// Needs `lock`. An unknown id gives an empty name.
CString GetName(Package& package, unsigned id)
{
    const auto rows = package.shipped.Query("SELECT name FROM files WHERE id=?", {std::int64_t{id}});
    return rows.empty() ? CString() : rows[0][0];
}

bool PutMerged(CDatabase& copies, const CString& name, const CString& contents, const FileMerge& merge,
               const CString& base)
{
    CString now;
    // The write lock is taken before reading, so no other program can store between the comparison
    // and the save.
    if (!copies.Execute("BEGIN IMMEDIATE")) return false;
    // Merges just when the stored text is no longer the one the change was made from. With base
    // "A", "AC" stored and "ABD" to save, all three go to merge; with "A" still stored, "ABD"
    // simply replaces it.
    const bool isOther = merge && GetFile(copies, name, now) && now != base;
    if (PutFile(copies, name, isOther ? merge(base, now, contents) : contents) && copies.Execute("COMMIT")) return true;
    copies.Execute("ROLLBACK");
    return false;
}

// Those copies may be of a customer who has left.
bool PutCopy(const CString& path, const CString& name, const CString& contents, const FileMerge& merge)
{
    Package& package = GetPackage();
    const CCopiesChange change(package);
    if (!package.isChanging) return false; // their disk is away, or another program keeps them to itself
    // The customer or region may have changed since the file was noted. Holding `changing` keeps
    // both as they are until this is done.
    const bool isHis = path == package.GetCopiesPath();
    CDatabase others;
    CDatabase& copies = isHis ? package.copies : others;
    const CString copy = path + "\\" + name;
    if (isHis ? !package.NeedCopies() : !CreateContainer(others, path)) return false;
    const auto put = [&] { return PutMerged(copies, name, contents, merge, package.GetBase(copy)); };
    // A failed write to the current customer's copies is tried once more on a newly opened
    // database, which helps when the old one could just be read. Another customer's was opened a
    // moment ago and gets one try.
    if (!put() && (!isHis || !package.Reopen() || !put())) return false;
    package.SetBase(copy, contents); // of what may have come to wait meanwhile
    return true;
}

// The condition brings its own leading " WHERE"; an empty one deletes all copies. RETURNING gives
// a row for each deleted file, so no rows means that there was nothing to delete.
bool DeleteCopies(const CString& condition, std::initializer_list<DbValue> values)
{
    Package& package = GetPackage();
    const CCopiesChange change(package);
    return package.isChanging &&
           !package.copies.Query("DELETE FROM files" + condition + " RETURNING id", values).empty();
}

// Each change waits for the disk.
bool IsDoneBeside(const std::function<bool()>& change)
{
    // The job writes to this local variable, so RunBeside must not come back before the job has
    // ended.
    bool isDone = false;
    RunBeside([&] { isDone = change(); });
    return isDone;
}
} // namespace

bool kyRCFileInit(const CString& region)
{
    Package& package = GetPackage();
    const auto guard = AwaitChanges(package);
    package.region = region;
    package.OpenCopies();
    // The answer is about the shipped container alone; the copies are open by then either way.
    if (OpenContainer(package.shipped, kShippedContainer)) return true;
    LogLine(Format("System files are missing: \"%s\" can't be read", kShippedContainer));
    return false;
}

void kyRCSetPath(const CString& userDataFolder)
{
    Package& package = GetPackage();
    const auto guard = AwaitChanges(package);
    package.folder = userDataFolder;
    package.OpenCopies();
}

bool kyRcLoadFile(const CString& name, CString& contents)
{
    Package& package = GetPackage();
    // What waits is newer than both databases, and is found without waiting for `lock`.
    if (const CString* const waiting = FindWaitingFile(package.GetCopyPath(name))) {
        contents = *waiting;
        return true;
    }
    const std::scoped_lock guard(package.lock);
    return GetFile(package.GetCopies(), name, contents) || GetFile(package.shipped, name, contents);
}

bool kyRcLoadShippedFile(const CString& name, CString& contents)
{
    Package& package = GetPackage();
    const std::scoped_lock guard(package.lock);
    return GetFile(package.shipped, name, contents);
}

bool kyRcSaveSysFile(const CString& name, const CString& contents, CString& error)
{
    const CString path = kyRcNoteSysFile(name, contents);
    // After a failed write the text stays noted, so kyRcLoadFile goes on giving it.
    if (!path.empty() && WriteWaitingFile(path)) return true;
    error = path.empty() ? "no customer's folder yet" : GetPackage().copies.GetError();
    return false;
}

CString kyRcNoteSysFile(const CString& name, const CString& contents, const FileMerge& merge)
{
    Package& package = GetPackage();
    if (package.folder.empty()) return {};
    const CString path = package.GetCopyPath(name);
    // The base is taken at the first of several waiting changes. Noting "AB" and then "ABD" over
    // "A" keeps "A", which is what the other program started from too.
    if (CString base; merge && !FindWaitingFile(path) && kyRcLoadFile(name, base)) package.SetBase(path, base);
    // The path of the copies is fixed now, so a later change of customer can't send this text to
    // someone else's.
    NoteWaitingFile(path, contents, [copies = package.GetCopiesPath(), name, merge](const CString& bytes) {
        return IsDoneBeside([&] { return PutCopy(copies, name, bytes, merge); });
    });
    return path;
}

bool kyRcDoResetSysFileByName(const CString& name)
{
    // The waiting text goes first; otherwise it could be written after the deletion and bring the
    // copy back.
    const bool hasWaited = ForgetWaitingFile(GetPackage().GetCopyPath(name));
    // The deletion stands before hasWaited so that it runs in both cases.
    return IsDoneBeside([&] { return DeleteCopies(" WHERE name=?", {name}); }) || hasWaited;
}

bool kyRcDoResetSysFileAll()
{
    Package& package = GetPackage();
    bool hasWaited = false;
    // Waiting files are found by the shipped names, and |= forgets them all, even after the first
    // hit.
    for (const DbRow& shipped : package.shipped.Query("SELECT name FROM files"))
        hasWaited |= ForgetWaitingFile(package.GetCopyPath(shipped[0]));
    return IsDoneBeside([] { return DeleteCopies({}, {}); }) || hasWaited;
}

int kyRcIsLoadFromRC() { return 1; }

void kyRcGetRWFileArr(std::vector<unsigned>& ids)
{
    Package& package = GetPackage();
    const std::scoped_lock guard(package.lock);
    ids.clear();
    for (const DbRow& copy : package.GetCopies().Query("SELECT name FROM files ORDER BY id")) {
        // The ids are those of the shipped container, since a copy has another id in its own.
        // Copies without a shipped file are left out.
        for (const DbRow& shipped : package.shipped.Query("SELECT id FROM files WHERE name=?", {copy[0]}))
            ids.push_back(static_cast<unsigned>(ToInt(shipped[0])));
    }
}

CString kyRcMapIDToFileName(unsigned id)
{
    Package& package = GetPackage();
    const std::scoped_lock guard(package.lock);
    return GetName(package, id);
}

bool kyRcLoadSysFile(unsigned id, CString& contents)
{
    Package& package = GetPackage();
    const std::scoped_lock guard(package.lock);
    return GetFile(package.shipped, GetName(package, id), contents);
}

// False when there is no copy: neither the shipped file nor a waiting change stands in for it.
bool kyRcLoadRWFile(unsigned id, CString& contents)
{
    Package& package = GetPackage();
    const std::scoped_lock guard(package.lock);
    return GetFile(package.GetCopies(), GetName(package, id), contents);
}
