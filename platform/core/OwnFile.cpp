/*
 * Gives a file its name only while that name is free. WriteNewFile writes beside the target, under
 * a name with its process id, and lets MoveToFreeName put the whole file in place;
 * DeleteUnfinishedFiles clears what is left of such writing after a day.
 */
#include "core/OwnFile.h"

#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <unistd.h>

bool MoveToFreeName(const CString& from, const CString& to)
{
    const CString source = MakePath(from), target = MakePath(to);
    // Test and rename are one step in the kernel, so a name can't be taken in between. In the
    // fallback link keeps the rule, as it fails when the target exists.
    if (::renameat2(AT_FDCWD, source.c_str(), AT_FDCWD, target.c_str(), RENAME_NOREPLACE) == 0) return true;
    // Other machines' disks may not know such a move.
    return errno == EINVAL && ::link(source.c_str(), target.c_str()) == 0 && ::unlink(source.c_str()) == 0;
}

bool WriteNewFile(const CString& path, std::string_view contents)
{
    const CString beside = Format("%s%s%d", path, kUnfinished, ::getpid());
    if (ReplaceFile(beside, contents) && MoveToFreeName(beside, path)) return true;
    DeleteFile(beside);
    return false;
}

void DeleteUnfinishedFiles()
{
    namespace fs = std::filesystem;
    const auto oldest = fs::file_time_type::clock::now() - std::chrono::days(1);
    std::error_code error;
    for (fs::recursive_directory_iterator file(GetWritableFolder(), error), end; file != end; file.increment(error)) {
        const CString name = file->path().filename();
        const std::size_t mark = name.rfind(kUnfinished);
        // Only digits and minus signs may follow the mark: "a.txt.new-123" qualifies,
        // "a.new-b.txt" doesn't.
        if (mark == name.npos || name.find_first_not_of("0123456789-", mark + kUnfinished.size()) != name.npos)
            continue;
        if (file->last_write_time(error) < oldest) fs::remove(file->path(), error);
    }
}
