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
    if (GetFolderOf(file_.GetPath()) != GetFolder()) {
        Leave();
        file_.Take(GetFolder() + "\\");
    }
    file_.Seek(0);
    file_.Write(Format("%06d,%06d", counts.armed, counts.unanswered));
}

void CArmedCount::Leave()
{
    if (!file_.GetPath().empty() && !isKept_) DeleteFile(file_.GetPath());
    file_.Close();
}

TouchCounts CArmedCount::TakeLost()
{
    TouchCounts lost;
    for (const FileInfo& file : ListFiles(GetFolder() + "\\*")) {
        const CString path = GetFolder() + "\\" + file.name;
        CFile lock;
        CString counts;
        if (!lock.Open(path, CFile::Mode::Change) || !ReadFile(path, counts)) continue;
        const std::vector<CString> numbers = Split(counts, ",");
        if (!numbers.empty()) lost.armed += ToInt(numbers[0]);
        if (numbers.size() > 1) lost.unanswered += ToInt(numbers[1]);
        DeleteFile(path);
    }
    return lost;
}
