/*
 * Wraps POSIX file calls and turns errno into a small set of errors. A replacement is written
 * under a name of its own beside the target, flushed if wanted and renamed over it, so readers
 * find either the old contents or the new. An open file passes the results of its operations
 * through one function that keeps the last error; writers take a lock first and give up at once
 * when another has it.
 */
#include "core/File.h"

#include "core/OwnFile.h"
#include "core/Thread.h"

#include <atomic>
#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{
FileError ToError(int code)
{
    switch (code) {
    case 0: return FileError::None;
    case ENOENT:
    case ENOTDIR: return FileError::NotFound;
    case EACCES:
    case EPERM:
    case EISDIR:
    case EROFS: return FileError::AccessDenied;
    // flock reports this when another holds the file; Lock sets it too for a deleted one.
    case EWOULDBLOCK: return FileError::InUse;
    case ENOSPC:
    case EDQUOT:
    case EFBIG: return FileError::DiskFull;
    case EIO: return FileError::Damaged;
    default: return FileError::Other;
    }
}

bool WriteAll(int file, std::string_view bytes)
{
    while (!bytes.empty()) {
        const ssize_t written = ::write(file, bytes.data(), bytes.size());
        // An interrupted call has written nothing and is repeated; a partial one goes on behind
        // what was taken, so after 4 of 10 bytes 6 remain.
        if (written < 0 && errno != EINTR) return false;
        bytes.remove_prefix(static_cast<std::size_t>(std::max<ssize_t>(written, 0)));
    }
    return true;
}

enum class Flush { Yes, No };

// A rename lasts only when its folder was flushed too.
void FlushFolder(const CString& path)
{
    const int folder = ::open(GetFolderOf(path).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return;
    ::fsync(folder);
    ::close(folder);
}

bool WriteNew(const CString& path, std::string_view contents, Flush flush)
{
    const int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    if (file < 0) return false;
    const bool written = WriteAll(file, contents) && (flush == Flush::No || ::fsync(file) == 0);
    // close may overwrite errno, yet the caller wants the reason why the writing failed.
    const int code = errno;
    const bool closed = ::close(file) == 0;
    if (!written) errno = code;
    return written && closed;
}

FileError WriteOver(const CString& path, std::string_view contents, Flush flush)
{
    static std::atomic<unsigned> counter;
    const CString place = MakePath(path);
    // The process id keeps two programs apart, the counter two threads. It lies in the same folder
    // because rename can't cross file systems.
    const CString beside = Format("%s%s%d-%u", place, kUnfinished, ::getpid(), ++counter);
    if (!WriteNew(beside, contents, flush) || ::rename(beside.c_str(), place.c_str()) != 0) {
        // Read before unlink, which may change errno.
        const FileError error = ToError(errno);
        ::unlink(beside.c_str());
        return error;
    }
    if (flush == Flush::Yes) FlushFolder(place);
    return FileError::None;
}

// Whoever had it until now may have deleted it: what is written to it would lie nowhere.
bool Lock(int file)
{
    struct stat status {
    };
    if (::flock(file, LOCK_EX | LOCK_NB) != 0 || ::fstat(file, &status) != 0) return false;
    if (status.st_nlink == 0) errno = EWOULDBLOCK;
    return status.st_nlink > 0;
}
} // namespace

bool ReadFile(const CString& path, CString& contents, FileError* error)
{
    CFile file;
    bool read = file.Open(path, CFile::Mode::Read);
    if (read) {
        CString bytes;
        char buffer[64 * 1024];
        // Zero comes at the end and after a failure alike; the error below tells them apart, and
        // only a complete read touches the caller's contents.
        while (const std::size_t size = file.Read(buffer, sizeof(buffer)))
            bytes.append(buffer, size);
        read = file.GetError() == FileError::None;
        if (read) contents = std::move(bytes);
    }
    if (error) *error = file.GetError();
    return read;
}

// With copies: what the caller has given may be changed while he waits.
bool ReplaceFile(const CString& path, std::string_view contents, FileError* error)
{
    // This lives on the caller's stack, so RunBeside must not return before the work is done.
    FileError result{};
    RunBeside([&result, path = path, bytes = CString(contents)] { result = WriteOver(path, bytes, Flush::Yes); });
    if (error) *error = result;
    return result == FileError::None;
}

bool ReplaceUnflushed(const CString& path, std::string_view contents, FileError* error)
{
    const FileError result = WriteOver(path, contents, Flush::No);
    if (error) *error = result;
    return result == FileError::None;
}

CFile::~CFile() { CFile::Close(); }

bool CFile::Open(const CString& path, Mode mode)
{
    CFile::Close();
    const CString place = mode == Mode::Read ? FindPath(path) : MakePath(path);
    file_ = ::open(place.c_str(), (mode == Mode::Read ? O_RDONLY : O_RDWR | O_CREAT) | O_CLOEXEC, 0666);
    bool opened = file_ >= 0 && (mode == Mode::Read || Lock(file_));
    // Emptied only by the writer who has it for himself.
    if (opened && mode == Mode::Create) opened = ::ftruncate(file_, 0) == 0;
    Answer(opened);
    // Not through Close, whose own answer would replace the reason for the failure.
    if (!opened && file_ >= 0) ::close(std::exchange(file_, -1));
    return opened;
}

std::size_t CFile::Read(void* target, std::size_t size)
{
    std::size_t count = 0;
    while (count < size) {
        const ssize_t read = ::read(file_, static_cast<char*>(target) + count, size - count);
        if (read < 0 && errno == EINTR) continue;
        // The end of the file counts as a success, so error_ is None there.
        if (!Answer(read >= 0) || read == 0) break;
        count += static_cast<std::size_t>(read);
    }
    return count;
}

bool CFile::Write(std::string_view bytes) { return Answer(WriteAll(file_, bytes)); }
void CFile::Seek(std::int64_t place) { Answer(::lseek(file_, place, SEEK_SET) >= 0); }
std::int64_t CFile::GetPosition() const { return std::max<std::int64_t>(::lseek(file_, 0, SEEK_CUR), 0); }

std::int64_t CFile::GetLength() const
{
    struct stat status {
    };
    return ::fstat(file_, &status) == 0 ? status.st_size : 0;
}

bool CFile::Close()
{
    if (file_ < 0) return true;
    const bool reached = (::fcntl(file_, F_GETFL) & O_ACCMODE) == O_RDONLY || ::fsync(file_) == 0;
    // close stands first, so that it happens even when the flush has failed.
    return Answer(::close(std::exchange(file_, -1)) == 0 && reached);
}

bool CFile::Answer(bool success)
{
    // errno holds only until the next call, so this must come right after the one it judges.
    error_ = success ? FileError::None : ToError(errno);
    return success;
}
