#include "trade/touch/ArmedCount.h"

#include "base/UserFolders.h"

namespace
{
CString GetFolder() { return GetUserDataFolder() + "\\Touched"; }
} // namespace

// It writes in place, without a wait for the disk.
void CArmedCount::Set(const TouchCounts& counts)
{
    if (isKept_) return;
    if (GetFolderOf(file_.GetPath()) != GetFolder() || owner_ != counts.owner) {
        Leave();
        file_.Take(GetFolder() + "\\");
        owner_ = counts.owner;
    }
    file_.Seek(0);
    file_.Write(Format("%06d,%06d,%s,%s", counts.armed, counts.unanswered, owner_.service, owner_.user));
}

void CArmedCount::Leave()
{
    if (!file_.GetPath().empty() && !isKept_) DeleteFile(file_.GetPath());
    file_.Close();
}

TouchCounts CArmedCount::TakeLost(const std::function<bool(const TouchOwner& owner)>& isThere)
{
    TouchCounts lost;
    for (const FileInfo& file : ListFiles(GetFolder() + "\\*")) {
        const CString path = GetFolder() + "\\" + file.name;
        CFile lock;
        CString counts;
        if (!lock.Open(path, CFile::Mode::Change) || !ReadFile(path, counts)) continue;
        std::vector<CString> parts = Split(counts, ",");
        parts.resize(4);
        const TouchOwner owner{parts[2], parts[3]};
        if (!isThere(owner)) continue;
        lost.armed += ToInt(parts[0]);
        lost.unanswered += ToInt(parts[1]);
        if (!owner.user.empty()) lost.owner = owner;
        DeleteFile(path);
    }
    return lost;
}
