#include "trade/touch/ArmedCount.h"

#include "base/UserFolders.h"

namespace
{
CString GetFolder() { return GetUserDataFolder() + "\\Touched"; }
} // namespace

// It writes in place, without a wait for the disk.
void CArmedCount::Set(int count)
{
    if (isKept_) return;
    if (GetFolderOf(file_.GetPath()) != GetFolder()) {
        Leave();
        file_.Take(GetFolder() + "\\");
    }
    file_.Seek(0);
    file_.Write(Format("%06d", count));
}

void CArmedCount::Leave()
{
    if (!file_.GetPath().empty() && !isKept_) DeleteFile(file_.GetPath());
    file_.Close();
}

int CArmedCount::TakeLost()
{
    int lost = 0;
    for (const FileInfo& file : ListFiles(GetFolder() + "\\*")) {
        const CString path = GetFolder() + "\\" + file.name;
        CFile lock;
        CString count;
        if (!lock.Open(path, CFile::Mode::Change) || !ReadFile(path, count)) continue;
        lost += ToInt(count);
        DeleteFile(path);
    }
    return lost;
}
