/*
 * Loads and stores a customer's file, with a state that still waits for the disk taking precedence
 * over the file itself. Before a file that is damaged, newer or could not be read is replaced, it
 * gets another name. Where that fails, its path stays in a set, and WriteUserFile refuses to write
 * there until it has succeeded.
 */
#include "kyUtil/SaveUserFile.h"

#include "core/File.h"
#include "core/Log.h"
#include "core/Thread.h"
#include "core/WritableFolder.h"

#include <set>

namespace
{
std::set<CString> unkept; // could not get their other names yet
CCriticalSection keeping; // them: what need not hold him up is written by another thread
} // namespace

CXmlNode LoadUserFile(const CString& path, int version, FileTrouble& trouble)
{
    if (const CString* const waiting = FindWaitingFile(path)) return ReadXml(*waiting);
    if (IsWritableFolderAway()) {
        const std::scoped_lock guard(keeping);
        unkept.insert(path); // what is written later knows nothing of it
    }
    if (!FileExists(path)) return {};
    const CXmlNode root = LoadXmlFile(path, version);
    // A newer file is still returned as far as it was read; only the trouble tells of it.
    if (root.GetInt("Version") > version) trouble = FileTrouble::Newer;
    if (root) return root;
    trouble = FileTrouble::Damaged;
    if (FileExists(path)) KeepUserFile(path); // it can't even be opened, but the next save would replace it
    return {};
}

bool SaveUserFile(const CString& path, CXmlNode root, int version)
{
    KeepNewerFile(path, version);
    root.SetAttribute("Version", version);
    return SaveUserFile(path, WriteXml(root));
}

bool ReadUserFile(const CString& path, CString& contents)
{
    const CString* const waiting = FindWaitingFile(path);
    if (waiting) contents = *waiting;
    return waiting || ReadFile(path, contents);
}

bool SaveUserFile(const CString& path, const CString& contents, const FileStorer& store)
{
    return WriteOrWait(
        path, contents, [path](const CString& bytes) { return WriteUserFile(path, bytes); }, store);
}

bool WriteUserFile(const CString& path, const CString& contents)
{
    if (IsWritableFolderAway()) return false;
    {
        const std::scoped_lock guard(keeping);
        // KeepUserFile enters the same lock again, which this thread already holds. It removes the
        // path from the set if it succeeds, hence the second look.
        if (unkept.contains(path)) KeepUserFile(path);
        if (unkept.contains(path)) return false;
    }
    return ReplaceFile(path, contents);
}

void KeepUserFile(const CString& path)
{
    const std::scoped_lock guard(keeping);
    const CString kept = KeepAside(path);
    // An empty name is a failure only if the file is still there; without a file there is nothing
    // to keep.
    if (kept.empty() && FileExists(path)) unkept.insert(path);
    else unkept.erase(path);
    LogLine(Format("\"%s\" is damaged, of a newer version or unread. It was kept as \"%s\".", path, kept));
}

void KeepNewerFile(const CString& path, int version)
{
    CString former;
    if (ReadFile(path, former) && ReadXml(former).GetInt("Version") > version) KeepUserFile(path);
}
