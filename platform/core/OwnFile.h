// Several programs may run on one folder. Each has a file of its own there, which is locked until it ends: one that can
// be opened for a change was left by a program that has crashed.
#pragma once

#include "core/File.h"

// Of several programs that want a name at the same time one gets it, and what stands there is a whole file. False: the
// name is taken, or the disk refuses it.
bool MoveToFreeName(const CString& from, const CString& to);
bool WriteNewFile(const CString& path, std::string_view contents);

// A file is written beside the one that it will replace, under its name with this and some numbers.
inline constexpr std::string_view kUnfinished = ".new-";
// Those of programs that were killed while they wrote. One of today may still be written.
void DeleteUnfinishedFiles();

class COwnFile : public CFile
{
public:
    // "before0after", or the next number that is free.
    void Take(const CString& before, const CString& after = {})
    {
        int program = 0;
        do
            path_ = Format("%s%d%s", before, program++, after);
        while (FileExists(path_) || !TakePath());
    }
    const CString& GetPath() const { return path_; }

private:
    // Another program may just have made it, and left something in it.
    bool TakePath() { return Open(path_, Mode::Change) ? GetLength() == 0 : GetError() != FileError::InUse; }

    CString path_;
};
