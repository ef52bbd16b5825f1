// Files and folders. A path may have both slashes and any letter case; one without a root lies below the program
// folder. That folder is read-only: one writable folder for each user lies over it with the same names beneath. What
// is written goes there, and what is read is the user's own file or else the installed one.
#pragma once

#include "core/Time.h"

enum class FileError { None, NotFound, AccessDenied, InUse, DiskFull, Damaged, Other };

CString GetWritableFolder();
void SetWritableFolder(const CString& folder); // empty: the usual one again

// For libraries that open files themselves. Where an existing file lies, or where it would be written:
CString FindPath(const CString& path);
// the folders on the way are there afterwards, and so is a copy of an installed file.
CString MakePath(const CString& path);

// The parts before and after the last slash of either kind; the folder has no slash at its end.
CString GetFolderOf(std::string_view path);
CString GetNameOf(std::string_view path);

struct FileInfo {
    CString name;
    std::int64_t size = 0;
    CTime changed;
    bool isFolder = false;
};

bool GetFileInfo(const CString& path, FileInfo& info);
bool FileExists(const CString& path); // a folder is no file
bool FolderExists(const CString& path);

// "folder\*.kyp" with "*" and "?"; "*.*" is every name. Folders too, in the order of their names.
std::vector<FileInfo> ListFiles(const CString& pattern);

bool CreateDirectory(const CString& path); // with all folders above it; true when it is there afterwards
bool DeleteFile(const CString& path);      // an installed file cannot be deleted and shows again
bool DeleteFolder(const CString& path);    // with all that is in it; only one within the writable folder
bool CopyFile(const CString& from, const CString& to);
bool MoveFile(const CString& from, const CString& to); // over an existing one

bool ReadFile(const CString& path, CString& contents, FileError* error = nullptr);

// Writes beside the file, flushes and renames: a full disk or a crash leaves the old file whole.
bool ReplaceFile(const CString& path, std::string_view contents, FileError* error = nullptr);
// The same without a wait for the disk, for what he would hardly miss: a power cut may cost the file.
bool ReplaceUnflushed(const CString& path, std::string_view contents, FileError* error = nullptr);

// Gives a damaged file another name, so that nothing in it is lost when a new one is written. The name, or empty.
CString KeepAside(const CString& path);

class CFile
{
public:
    enum class Mode { Read, Change, Create }; // Create empties an existing file; writers keep other writers out

    CFile() = default;
    CFile(const CFile&) = delete;
    CFile& operator=(const CFile&) = delete;
    ~CFile();

    bool Open(const CString& path, Mode mode);
    FileError GetError() const { return error_; } // why the last operation failed

    // Fewer bytes than asked for at the end of the file.
    std::size_t Read(void* target, std::size_t size);
    bool Write(std::string_view bytes);
    void Seek(std::int64_t place);
    std::int64_t GetPosition() const;
    std::int64_t GetLength() const;
    bool Close(); // false when written bytes did not reach the disk

private:
    bool Answer(bool success);

    int file_ = -1;
    FileError error_ = FileError::None;
};
