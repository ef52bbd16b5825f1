/*
 * Keeps a count in a numbered file that stays open while it is in use. Set rewrites the count,
 * Leave deletes the file unless it is to be kept, and TakeLost adds up and deletes the files left
 * behind that it can open.
 */
#include "trade/touch/ArmedCount.h"

#include "base/UserFolders.h"

namespace
{
CString GetFolder() { return GetUserDataFolder() + "\\Touched"; }
} // namespace

// It writes in place, without a wait for the disk.
void CArmedCount::Set(int count)
{
    const CString folder = GetFolder();
    if (isKept_) return;
    if (GetFolderOf(path_) != folder) {
        Leave();
        int program = 0;
        do
            path_ = Format("%s\\%d", folder, program++);
        while (!file_.Open(path_, CFile::Mode::Create) && file_.GetError() == FileError::InUse);
    }
    // Six digits overwrite the old ones fully, for counts up to 999999: 12 after 345 puts 000012
    // over 000345.
    file_.Seek(0);
    file_.Write(Format("%06d", count));
}

void CArmedCount::Leave()
{
    if (!path_.empty() && !isKept_) DeleteFile(path_);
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
