#include "core/OwnFile.h"

#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <unistd.h>

bool MoveToFreeName(const CString& from, const CString& to)
{
    const CString source = MakePath(from), target = MakePath(to);
    if (::renameat2(AT_FDCWD, source.c_str(), AT_FDCWD, target.c_str(), RENAME_NOREPLACE) == 0) return true;
    // Other machines' disks may not know such a move.
    return errno == EINVAL && ::link(source.c_str(), target.c_str()) == 0 && ::unlink(source.c_str()) == 0;
}

bool WriteNewFile(const CString& path, std::string_view contents)
{
    const CString beside = Format("%s.new-%d", path, ::getpid());
    if (ReplaceFile(beside, contents) && MoveToFreeName(beside, path)) return true;
    DeleteFile(beside);
    return false;
}
