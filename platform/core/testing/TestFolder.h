// A folder for one test. The program writes there as long as the object lives; then everything in it is deleted.
#pragma once

#include "core/Text.h"

class CTestFolder
{
public:
    CTestFolder();
    ~CTestFolder();
    CTestFolder(const CTestFolder&) = delete;
    CTestFolder& operator=(const CTestFolder&) = delete;

    const CString& GetPath() const { return path_; }

private:
    CString path_;
};
