/*
 * Keeps an owner's counts of touch orders in a file that outlives a crash. Set takes the file and
 * overwrites it, and Leave deletes it unless Keep came first. TakeLost adds up by owner what other
 * runs left, and deletes each file it has counted.
 */
#include "trade/touch/ArmedCount.h"

#include "base/UserFolders.h"

namespace
{
CString GetFolder() { return GetUserDataFolder() + "\\Touched"; }
} // namespace

// It writes in place, without a wait for the disk.
void CArmedCount::Set(const TouchOwner& owner, const TouchCounts& counts)
{
    if (isKept_) return;
    if (GetFolderOf(file_.GetPath()) != GetFolder()) {
        Leave();
        file_.Take(GetFolder() + "\\");
    }
    file_.Seek(0);
    // Six digits keep the length steady: 000009 fully covers 000010.
    file_.Write(Format("%06d,%06d,%s,%s", counts.armed, counts.unanswered, owner.service, owner.user));
}

void CArmedCount::Leave()
{
    if (!file_.GetPath().empty() && !isKept_) DeleteFile(file_.GetPath());
    file_.Close();
}

std::map<TouchOwner, TouchCounts> CArmedCount::TakeLost(const std::function<bool(const TouchOwner& owner)>& isThere)
{
    std::map<TouchOwner, TouchCounts> lost;
    for (const FileInfo& file : ListFiles(GetFolder() + "\\*")) {
        const CString path = GetFolder() + "\\" + file.name;
        CFile lock;
        CString counts;
        if (!lock.Open(path, CFile::Mode::Change) || !ReadFile(path, counts)) continue;
        std::vector<CString> parts = Split(counts, ",");
        // A file with the two counts alone gets an empty owner here, not a read past the end.
        parts.resize(4);
        const TouchOwner owner{parts[2], parts[3]};
        if (!isThere(owner)) continue;
        lost[owner].armed += ToInt(parts[0]);
        lost[owner].unanswered += ToInt(parts[1]);
        DeleteFile(path);
    }
    return lost;
}
