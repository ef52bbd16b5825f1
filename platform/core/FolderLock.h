// Two programs on one writable folder (core/File.h) may save the same file in the same moment. Whoever adds his changes
// to what stands there holds this from the first look until the file is replaced, and opens no dialog meanwhile. All
// threads of a program hold it together.
#pragma once

class CFolderLock
{
public:
    CFolderLock();
    ~CFolderLock();
    CFolderLock(const CFolderLock&) = delete;
    CFolderLock& operator=(const CFolderLock&) = delete;
};
